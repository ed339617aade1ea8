// The times beside a day's tasks. A press on one opens its picker.

import { useHandFontId } from '../../text/use-hand-font.ts'
import { memo, type PointerEvent, useEffect, useMemo, useState } from 'react'
import { DailyPageGeometry as P, TIME_LOG_LAYOUT as L, timePillRect } from '../../../core/daily/layout.ts'
import { hexWithAlpha, PAPER_INK } from '../../../core/page/colours.ts'
import { fitTextWidth } from '../../../core/lettering/print-text.ts'
import type { Rect } from '../../../core/base/rect.ts'
import { extNamespace } from '../../../core/records/ext-bag.ts'
import type { DayKey, Task } from '../../../core/records/types.ts'
import { partnerTaskIds, dayTaskLayout, withNormalisedRows } from '../../../core/tasks/rows.ts'
import { timeLogText } from '../../../core/time-log/texts.ts'
import { readTimeLogEntry, timeLogKey, timeLogNamespaceOf, timeRangeText } from '../../../core/time-log/time-log.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useTaskFitMode } from '../../../store/device/task-fit.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { keyCodeOf } from '../../../ui/input/key-code.ts'
import { editedTaskId } from '../../../store/edit-keys.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import { usePaperView } from '../../frame/page-context.ts'
import { PageDrawing, rectStyle } from '../../frame/page-drawing.tsx'
import { centredBaseline } from '../../ruling/grid-label.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { AlignedSvgText } from '../../text/paper-text.tsx'
import { TimePicker } from './picker.tsx'
import { dailyPageTasks } from '../../calendar-link/state.ts'

const WEIGHT = 500
/**
 * The width that a time is fitted into, in the units of the page drawing.
 */
const LABEL_ROOM = 156
const { x0, x1, size, sep, minScale } = L.time

export interface TimeLogLabelsProps {
  readonly day: DayKey
  readonly accent: string
  readonly interactive: boolean
}

/**
 * Two layers share the same rows: the drawing paints times and dashes, and when interactive a
 * button lies over each written task to take hover and press. Both place themselves from the
 * grid's top, the row and the pitch, so a change to one must be made to the other. A press sets
 * the picked task, which brings up the pill and the picker.
 */
export const TimeLogLabels = memo(function TimeLogLabels({ day, accent, interactive }: TimeLogLabelsProps) {
  // Rows come from measured text, so a face that arrives late has to lay them out anew.
  useFontsVersion()
  const stored = usePlannerStore((planner) => planner.day(day))
  const records = usePlannerStore((planner) => extNamespace(planner.data, timeLogNamespaceOf(day)))
  const mode = useTaskFitMode()
  const inviting = usePaperView().mode === 'live'
  const ordered = useMemo(() => withNormalisedRows(stored), [stored])
  const tasks = dailyPageTasks(ordered.tasks, usePaperView().mode !== 'live').shown
  const partner = usePlannerStore((planner) => partnerTaskIds(planner.data.ext))
  // The items stand in the order of the tasks, and the code below pairs them by index. Tasks must
  // not be filtered or sorted between here and there.
  const layout = dayTaskLayout(tasks, mode, 'daily', partner, useHandFontId())
  const [hovered, setHovered] = useState<string | null>(null)
  const [picked, setPicked] = useState<{ task: string; anchor: Rect } | null>(null)

  const pitch = P.taskPitch(layout.rows)
  // Times shrink with the tasks, but not below 0.7 of their size: a scale of 0.5 still gives 0.7,
  // a scale of 0.9 gives 0.9.
  const nominal = size * Math.max(0.7, layout.scale)
  const rows = tasks.flatMap((task, index) => {
    // A task that got no place in the layout has no row, and so neither a time nor a button.
    const item = layout.items[index]
    if (!item) return []
    const entry = readTimeLogEntry(records[timeLogKey(day, task.id)])
    // Without an entry the range stays empty, which the drawing below takes as a task without a
    // time.
    return [{ task, row: item.row, range: entry && timeRangeText(entry).replace('–', sep) }]
  })
  // Only tasks with text get a button, and only they keep their rows from counting as free.
  const written = rows.filter(({ task }) => task.text.trim() !== '')
  // A wrapped task takes all its rows, so that no dashes appear beside its second line. The rows
  // hold the same task objects as the list, which is why indexOf finds them.
  const covered = new Set(written.flatMap(({ row, task }) => coveredRows(row, layout.items[tasks.indexOf(task)]!.span)))
  const free = Array.from({ length: layout.rows }, (_, row) => row).filter((row) => !covered.has(row))

  // A press hands over its button. The key and the step to the next task know only the id and look
  // the button up, passing over copies of the page inside an inert part. Without a button nothing
  // opens.
  const open = (task: string, anchor?: Element | null) => {
    const button = anchor ?? document.querySelector(`[data-tlog-time="${task}"]:not([inert] *)`)
    if (!button) return
    endEdit()
    // The sides are copied one by one because a DOMRect keeps them as getters, which spreading
    // would leave behind.
    const { x, y, width, height } = button.getBoundingClientRect()
    setPicked({ task, anchor: { x, y, width, height } })
  }
  // Listens in the capture phase, so the shortcut is seen before the field that is being written
  // in. The function it calls may be an older one: it uses nothing of a particular drawing but the
  // state setter, which stays the same.
  useEffect(() => {
    if (!interactive) return
    // While a task is written its time is a key away.
    const onKey = (event: KeyboardEvent) => {
      const task = editedTaskId(day, editStore.getState().key)
      // Compared by key code, since Alt may turn the letter into another character. With Ctrl or
      // Meta held, or with no task of this day being edited, the key goes on untouched.
      if (keyCodeOf(event) !== 'KeyT' || !event.altKey || event.ctrlKey || event.metaKey || task === null) return
      event.preventDefault()
      event.stopPropagation()
      open(task)
    }
    addEventListener('keydown', onKey, true)
    return () => removeEventListener('keydown', onKey, true)
  }, [interactive, day])

  // Goes by the order of the written tasks, so blank ones are passed over. After the last there is
  // no id and nothing opens.
  const next = (task: Task | undefined) => {
    const at = written.findIndex((row) => row.task.id === task?.id)
    const following = written[at + 1]?.task.id
    // The next picker opens once this one has let go of the focus.
    if (following) setTimeout(() => open(following))
  }
  // Looked up at each drawing, so the picker gets the task as it is now and goes away when the
  // task does.
  const pickedTask = tasks.find((task) => task.id === picked?.task)
  return (
    <>
      <PageDrawing>
        {rows.map(({ task, row, range }) => {
          // The middle of the task's first row, also when it spans several: row 2 lies 2.5 pitches
          // below the grid's top.
          const middle = P.gridTop + (row + 0.5) * pitch
          if (range) return <TimeLabel key={task.id} text={range} middle={middle} size={nominal} />
          if (!inviting || !task.text.trim()) return null
          // Under the pointer the button shows its hint in this very place, so the dashes make
          // way.
          return hovered === task.id ? null : <NoTime key={task.id} middle={middle} size={nominal} />
        })}
        {inviting && free.map((row) => <NoTime key={row} middle={P.gridTop + (row + 0.5) * pitch} size={nominal} />)}
        {pickedTask && <PickedPill row={rows.find(({ task }) => task === pickedTask)?.row} {...{ pitch, accent }} />}
      </PageDrawing>
      {interactive &&
        written.map(({ task, row, range }) => (
          <button
            key={task.id}
            type="button"
            data-tlog-time={task.id}
            className="qm-ui"
            aria-label={
              range
                ? timeLogText('a11y.time', { task: task.text, range })
                : timeLogText('a11y.noTime', { task: task.text })
            }
            title={range ?? timeLogText('timeHint')}
            style={{
              ...rectStyle({ x: x0, y: P.gridTop + row * pitch, width: x1 - x0, height: pitch }),
              ...hintStyle,
              fontSize: nominal * 0.9,
            }}
            onPointerEnter={(event: PointerEvent) => event.pointerType !== 'touch' && setHovered(task.id)}
            onPointerLeave={() => setHovered(null)}
            onClick={(event) => open(task.id, event.currentTarget)}
          >
            {!range && hovered === task.id && (
              <>
                <KitIcon name="clock" size={nominal} />
                {timeLogText('timeHint')}
              </>
            )}
          </button>
        ))}
      {picked && pickedTask && (
        <TimePicker
          key={pickedTask.id}
          day={day}
          task={pickedTask}
          tasks={tasks}
          anchor={picked.anchor}
          accent={accent}
          onClose={() => setPicked(null)}
          onNext={() => next(pickedTask)}
        />
      )}
    </>
  )
})

/** What a pointer over a task without a time sees. */
const hintStyle = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  gap: 5,
  color: PAPER_INK.soft,
  fontWeight: WEIGHT,
  cursor: 'pointer',
} as const

/**
 * Row 2 with a span of 3 gives 2, 3 and 4.
 */
const coveredRows = (row: number, span: number) => Array.from({ length: span }, (_, more) => row + more)

/** As large as fits; letters that the table lacks are taken as half as wide as high. */
function TimeLabel({ text, middle, size: most }: { text: string; middle: number; size: number }) {
  // Widths are shares of the font size. Thirteen letters that the table lacks count as 0.56 × 13 =
  // 7.28, and 156 / 7.28 allows a size of about 21.4.
  const width = fitTextWidth(text, WEIGHT) ?? 0.56 * text.length
  // The lower bound wins over the fit, so a very long time may run wider than its room rather than
  // become unreadably small.
  const fitted = Math.max(minScale * most, Math.min(most, LABEL_ROOM / width))
  const place = { x: (x0 + x1) / 2, baseline: centredBaseline(middle, fitted), align: 0.5 }
  return <AlignedSvgText text={text} {...place} size={fitted} weight={WEIGHT} />
}

function NoTime({ middle, size: nominal }: { middle: number; size: number }) {
  // The dashes have a fixed text, so they are set a tenth smaller without being fitted.
  const small = nominal * 0.9
  const place = { x: (x0 + x1) / 2, baseline: centredBaseline(middle, small), align: 0.5 }
  return <AlignedSvgText text={`--:--${sep}--:--`} {...place} size={small} weight={400} fill={PAPER_INK.faint} />
}

function PickedPill({ row, pitch, accent }: { row: number | undefined; pitch: number; accent: string }) {
  // The picked task may have no row in the layout, and then there is nothing to frame.
  if (row === undefined) return null
  // The corner radius is taken out because an SVG rect knows it as rx; the rest is spread as it
  // is.
  const { r, ...rect } = timePillRect(P.gridTop + row * pitch, pitch)
  return <rect {...rect} rx={r} fill={hexWithAlpha(accent, 0.1)} stroke={accent} strokeWidth={2} />
}

// One day of the week: its head, its task lines, its timetable and what became of them.

import { memo, type MouseEvent } from 'react'
import { remembered } from '../../core/base/produce.ts'
import { hexWithAlpha, paletteColour } from '../../core/page/colours.ts'
import { WEEKLY_GEOMETRY as G, type WeeklyColumn } from '../../core/weekly/layout.ts'
import { hiddenDayTags } from '../../core/page-plan/hidden-day-texts.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey } from '../../core/records/types.ts'
import { doneOfMarked } from '../../core/tasks/marks.ts'
import { withNormalisedRows } from '../../core/tasks/rows.ts'
import { translate } from '../../core/texts/translate.ts'
import { countedMinutes } from '../../core/timetable/day-options.ts'
import { isUnderVeil, weekDayState, weekLines } from '../../core/weekly/days.ts'
import { weekText } from '../../core/weekly/texts.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { showToast } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { useEditedTask, useIsWritingOn } from '../../ui/state/editing.ts'
import { usePaperColour } from '../frame/page-context.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { useSteadyRows } from '../tasks/steady-rows.ts'
import { useShownSlots } from '../timetable/stroke-draft.ts'
import { PaperText } from '../text/paper-text.tsx'
import { DayHead } from './day-head.tsx'
import { DropMarks } from './drag-marks.tsx'
import type { OpenWeekMenu } from './week-menu.ts'
import { FreeWeekLines, WeekTaskRow } from './week-task-row.tsx'
import { WeeklyTimetable } from './weekly-timetable.tsx'
import { weekLinesPlace } from './writing.ts'

/**
 * `memo` compares these by identity, so a column is spared a render only while `g` and `openMenu`
 * stay the same objects.
 */
export interface WeekDayColumnProps {
  readonly day: DayKey
  /** The left edge of the column on the page. */
  readonly x: number
  readonly g: WeeklyColumn
  /** Whether the day shows its timetable, which leaves it fewer lines. */
  readonly timetable: boolean
  /**
   * False leaves out the free lines, the drop marks and the hint of the veil. True alone does not
   * make a day writable, since its state has a say too.
   */
  readonly interactive: boolean
  readonly openMenu: OpenWeekMenu
}

/**
 * Wrapped once for the module, not inside the component, so that what it remembers outlasts a
 * render and serves all the columns.
 */
const orderedDay = remembered(withNormalisedRows)
/**
 * Measured from the top of the column, like `G.footRule` itself, with two units to spare below
 * that rule.
 */
const height = G.footRule + 2
/** A veil also covers the frame of the column. */
const frameRoom = 2

export const WeekDayColumn = memo(function WeekDayColumn(props: WeekDayColumnProps) {
  const { day, x, g, timetable, interactive, openMenu } = props
  const planner = usePlanner()
  const tasks = usePlannerStore((planner) => orderedDay(planner.day(day)).tasks)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  // The theme of the day goes first; only null or undefined falls back to the default of the
  // planner.
  const { accent } = usePlannerStore((planner) =>
    paletteColour(planner.day(day).theme ?? planner.data.prefs.defaultTheme),
  )
  const known = usePlannerStore((planner) => weekDayState(planner.data, day, planner.activeBook() ?? null))
  // A day that is being written on counts as open whatever the records say, so no veil falls over
  // the field in use.
  const state = useIsWritingOn(day) ? 'open' : known
  // Rows, free lines and timetable follow this stricter flag. The head and the drop marks get
  // plain `interactive`, so they still respond on a day under a veil.
  const writable = interactive && !isUnderVeil(state)
  // The printed column rules its lines with the same `G.lines`, so rows and rules agree in number.
  const count = G.lines(timetable)
  const { shown, more } = weekLines(tasks, count)
  // One object serves both the head and the veil below, so they explain the day and bring it back
  // in the same way.
  const veil = useVeil(day, state, interactive, openMenu)
  const paper = usePaperColour()
  // The key is the task, not the line, so a task that moves keeps its row and the state in it.
  // Only the last line is given `more`: with 8 lines that is index 7, and the others get 0. A task
  // whose pen is not found passes undefined.
  const rows = shown.map((task, line) => (
    <WeekTaskRow
      key={task.id}
      day={day}
      task={task}
      line={line}
      lines={count}
      more={line === count - 1 ? more : 0}
      g={g}
      pen={pens.find(({ id }) => id === task.cat)}
      accent={accent}
      interactive={writable}
      openMenu={openMenu}
    />
  ))
  const steady = useSteadyRows(rows, useEditedTask(day))

  // Order matters here: the veils come last and so lie over rows and timetable. The veil of a
  // skipped day starts below the head, which stays within reach, while the one for a day outside
  // covers the head as well. The wrapper of the lines has `display: contents`, so it carries
  // handlers without a box of its own and the rows are still placed from the column.
  return (
    <div
      data-week-day={day}
      data-week-lines={count}
      style={{ position: 'absolute', left: x, top: G.colTop, width: g.width, height }}
    >
      <DayHead
        day={day}
        g={g}
        accent={accent}
        state={state}
        interactive={interactive}
        veil={veil}
        openMenu={openMenu}
      />
      <div {...(writable && weekLinesPlace(planner, day, count))} style={{ display: 'contents' }}>
        {writable && <FreeWeekLines day={day} g={g} from={shown.length} to={count} />}
        {steady}
      </div>
      {interactive && <DropMarks day={day} lines={count} width={g.width} accent={accent} />}
      {timetable && <WeeklyTimetable day={day} cellW={g.cellW} accent={accent} interactive={writable} />}
      {timetable ? <PaintedTime day={day} g={g} accent={accent} /> : <DoneCount day={day} g={g} accent={accent} />}
      {isUnderVeil(state) && state !== 'outside' && (
        <div
          data-skipped-day={day}
          title={veil.hint}
          onPointerDown={(event) => event.stopPropagation()}
          onClick={veil.explain}
          onContextMenu={veil.openMenu}
          style={{
            position: 'absolute',
            inset: `${G.dayHeadH}px ${-frameRoom}px 0`,
            background: hexWithAlpha(paper, state === 'veiled' ? 0.55 : 0.78),
          }}
        />
      )}
      {state === 'outside' && (
        <div
          title={interactive ? weekText('outside') : undefined}
          onClick={(event) => {
            // Keeps the click from the handlers of the elements around the column.
            event.stopPropagation()
            tellWhoTypesOn(weekText('outside'))
          }}
          onContextMenu={(event) => event.preventDefault()}
          style={{ position: 'absolute', inset: -frameRoom, background: hexWithAlpha(paper, 0.78) }}
        />
      )}
    </div>
  )
})

export interface DayVeil {
  readonly hint: string | undefined
  /** At once on the touch forms, which have no tooltips; elsewhere to whoever means to write there. */
  readonly explain: () => void
  /** Brings the day back. */
  readonly openMenu: (event: MouseEvent) => void
}

/**
 * Chooses between two sets of words and actions: a day that is `off` speaks through its hidden day
 * tags and is shown again in the planner, any other state uses the texts for skipped days and is
 * restored with its journal.
 */
function useVeil(
  day: DayKey,
  state: ReturnType<typeof weekDayState>,
  interactive: boolean,
  openMenu: OpenWeekMenu,
): DayVeil {
  const planner = usePlanner()
  const off = state === 'off'
  // A function, so the handlers read the planner as it is at the moment of the event. `getState`
  // does not subscribe, so a change there does not by itself render the column again.
  const tags = () => hiddenDayTags(planner.getState().data, day)
  const hint = () => (off ? tags().hint : weekText('skippedHint'))
  // A tooltip needs three things at once: an interactive page, a form that is not touch, and a day
  // under a veil. Otherwise `title` stays undefined and the browser shows none.
  return {
    hint: interactive && !isTouchForm() && isUnderVeil(state) ? hint() : undefined,
    explain: () => {
      if (isTouchForm()) showToast(off ? tags().touchHint : weekText('skippedTouchHint'))
      else tellWhoTypesOn(hint())
    },
    // The default is prevented before the check, so the browser's own menu stays away on a page
    // that is not interactive too.
    openMenu: (event) => {
      event.preventDefault()
      if (!interactive) return
      const item: MenuItem = off
        ? { label: tags().writeThisDay, onSelect: () => void planner.setDayShown(day, true) }
        : {
            label: weekText('restore'),
            // The module is loaded only when the item is chosen. Nothing waits for the promise, so
            // the menu handler returns at once and the day comes back a little later.
            onSelect: () => void import('../tools/page-work.ts').then((work) => work.restoreDayWithJournal(day)),
          }
      // The place is given in viewport coordinates, as the event has them, not in units of the
      // page.
      openMenu({ kind: 'day', x: event.clientX, y: event.clientY, items: [item] })
    },
  }
}

interface FootProps {
  readonly day: DayKey
  readonly g: WeeklyColumn
  readonly accent: string
}

const figure = { role: 'hand', size: 40 } as const

/** The painted time, which follows a stroke while it is drawn. */
function PaintedTime({ day, g, accent }: FootProps) {
  const slots = useShownSlots(day)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  // Split below into hours and padded minutes: 125 gives 2 and 05. The pens go in as well, so a
  // change to them can change the total without a new stroke.
  const minutes = countedMinutes(slots, pens)
  // A total of zero leaves the slots blank instead of printing 0 and 00.
  if (minutes === 0) return null
  // Both figures stand on the middle of the hour slot; the minute slot gives only its place
  // across. They are anchored at the right edge, so a second digit grows to the left.
  const middle = g.hourSlot.y + g.hourSlot.height / 2
  return (
    <PageDrawing>
      <PaperText {...figure} x={g.hourSlot.x + g.hourSlot.width} y={middle} anchor="trailing" fill={accent}>
        {String(Math.floor(minutes / 60))}
      </PaperText>
      <PaperText {...figure} x={g.minuteSlot.x + g.minuteSlot.width} y={middle} anchor="trailing" fill={accent}>
        {String(minutes % 60).padStart(2, '0')}
      </PaperText>
    </PageDrawing>
  )
}

function DoneCount({ day, g, accent }: FootProps) {
  // Read without the ordering of rows, which a count does not need. Tasks that found no line in
  // the column are counted too.
  const tasks = usePlannerStore((planner) => planner.day(day).tasks)
  const { done, marked } = doneOfMarked(tasks)
  // Without marked tasks there is nothing to measure against, so the slot stays empty instead of
  // showing 0 / 0.
  if (marked === 0) return null
  // Renamed to `room` so that it does not hide the `height` of the module.
  const { x, y, width, height: room } = g.countSlot
  // With the role of an image the group is read out as its translated label, not as a circle and a
  // slash.
  return (
    <PageDrawing>
      <g role="img" aria-label={translate('완료 {done} / {marked}', { done, marked })}>
        <PaperText {...figure} x={x + width / 2} y={y + room / 2} anchor="center" fill={accent}>
          {`○ ${done} / ${marked}`}
        </PaperText>
      </g>
    </PageDrawing>
  )
}

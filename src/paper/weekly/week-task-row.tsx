// The task lines of a day's column.

import { memo, type MouseEvent } from 'react'
import { normaliseHex, PAPER_INK } from '../../core/page/colours.ts'
import { WEEKLY_GEOMETRY as G, type WeeklyColumn } from '../../core/weekly/layout.ts'
import type { Category, DayKey, Task } from '../../core/records/types.ts'
import { repeatingTaskOfTask } from '../../core/repeats/repeating-tasks.ts'
import { dayLabelWithWeekday } from '../../core/page-work/date-texts.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { weekText } from '../../core/weekly/texts.ts'
import { openOwnPage } from '../../store/nav/open.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { keepFocusPress } from '../../ui/input/press.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { taskEditKey } from '../../store/edit-keys.ts'
import { endEdit, useIsEditing } from '../../ui/state/editing.ts'
import { usePageScale, usePaperView } from '../frame/page-context.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { CalendarTaskLabel } from '../calendar-link/label.tsx'
import { ReminderBell } from '../reminders/bell.tsx'
import { MarkButton, MarkSign } from '../tasks/mark-button.tsx'
import type { TaskMenuAsk } from '../tasks/menu/popup.tsx'
import { RepeatIcon, TaskDetailMark } from '../tasks/row-signs.tsx'
import { TaskLinkDots, useBellPlace } from '../tasks/sharing/link-dots.tsx'
import { TaskLine } from '../tasks/task-line.tsx'
import { writeTaskAfterLast } from '../tasks/row-editing.ts'
import { cycleTaskMark } from '../tasks/task-ref.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { PaperText } from '../text/paper-text.tsx'
import { measureText } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import { startWeekTaskDrag } from './drag.ts'
import type { OpenWeekMenu } from './week-menu.ts'
import { weekLineArrows, writeAnotherTask, writeNextTask, writeTaskAbove } from './writing.ts'

/**
 * One line of a day's column as its parent hands it down. The row keeps no state of its own: what
 * is being edited is looked up by key, and changes go to the planner.
 */
export interface WeekTaskRowProps {
  readonly day: DayKey
  readonly task: Task
  /**
   * Counted from the top of the column. It gives both the height of the text and the box of the
   * mark, so the two stay level.
   */
  readonly line: number
  /** Lines of the column. */
  readonly lines: number
  /** Tasks below the last line. */
  readonly more: number
  /**
   * Measures of this column. A task's text runs from the shared `G.textX` to this column's own
   * `textEnd`.
   */
  readonly g: WeeklyColumn
  /**
   * Undefined for a task without a highlighter: the coloured bar is then left out, and the strip
   * over it offers to pick one.
   */
  readonly pen: Category | undefined
  readonly accent: string
  /**
   * False for a page that is only looked at: the mark is then a plain sign, and the signs beside
   * the text, the highlighter strip and the press on the pill are left out.
   */
  readonly interactive: boolean
  readonly openMenu: OpenWeekMenu
}

/**
 * Full size of a task's letters on the page. A long text is written at a fraction of it.
 */
const textSize = 28
/** Screen pixels below which letters are no longer made smaller to show more of a long text. */
const readable = 9.5
/**
 * Given to the dots themselves and to the place of the bell, which must reckon with dots of the
 * same size.
 */
const linkDot = 4.6
/** The pill that counts the tasks below the last line takes its room from the text. */
const pillRoom = 42

/**
 * Drawn again when a prop or something it subscribes to changes. The memo compares props by
 * identity, so `g`, `pen` and `openMenu` must stay the same objects between draws of the column,
 * or each typed letter would draw all its rows.
 */
export const WeekTaskRow = memo(function WeekTaskRow(props: WeekTaskRowProps) {
  const hand = useHand()
  const { day, task, line, lines, more, g, pen, accent, interactive, openMenu } = props
  // Called for the redraw alone. The fit below is measured with the fonts at hand and must be
  // taken again when they change.
  useFontsVersion()
  const planner = usePlanner()
  const fieldKey = taskEditKey(day, task.id)
  // A page that is only looked at may show the same task under the same key, and must not open a
  // field for it.
  const editing = useIsEditing(fieldKey) && interactive
  const y = G.taskY(line)
  // With tasks hidden below, 42 units go to the pill, so a text on that line is shrunk or cut
  // earlier.
  const width = g.textEnd - G.textX - (more ? pillRoom : 0)
  const scale = usePageScale()
  // Printed letters are sharp enough at any size that a screen shows.
  const least = usePaperView().mode === 'print' ? 0 : readable / (textSize * scale)
  // Smallest share of the full size, kept from 0.45 to 0.75. At scale 1 the limit is 9.5 / 28 =
  // 0.34 and is raised to 0.45; at 0.5 it is 9.5 / 14 = 0.68 and stands; at 0.4 it would be 0.85
  // and is held at 0.75. Print starts from 0 and so gets 0.45.
  const smallest = Math.min(Math.max(least, 0.45), 0.75)
  // The text is first made smaller, down to `smallest`, and cut if that is not enough. The
  // handwriting is passed along because the same words differ in width from hand to hand.
  const written = TextFit.oneLineFit(task.text, textSize, width - 6, smallest, hand.id)
  const box = g.box(line)
  // Shared by the button and the plain sign below, so a mark looks the same whether or not it can
  // be pressed.
  const sign = { task, box, accent, lineWidth: box.width * 0.133 }

  // The one way from this row to its menus. `MarkButton` calls it directly, the mouse handlers go
  // through `menuAt`. `from` is left out, not set to undefined, when there is no element.
  const ask = (kind: TaskMenuAsk['kind'], x: number, top: number, from?: Element) =>
    openMenu({ kind: 'task', day, ask: { kind, id: task.id, x, y: top, ...(from && { from }) } })
  // Makes a handler for one kind of menu. Preventing the default keeps the browser's own menu away
  // on a right click. `currentTarget` is read while the event is handled, since React clears it
  // afterwards.
  const menuAt = (kind: TaskMenuAsk['kind']) => (event: MouseEvent) => {
    event.preventDefault()
    ask(kind, event.clientX, event.clientY, event.currentTarget)
  }

  // Right clicks on the text bubble up to here too, after `TaskLine` has opened its own menu. The
  // check for the mark keeps them from opening a second one.
  const onMenu = (event: MouseEvent) => {
    // A right click on the mark; its long press comes from the mark itself.
    if (!isTouchForm() && (event.target as Element).closest('[data-task-mark]')) menuAt('marks')(event)
  }

  return (
    <div data-week-task={task.id} data-week-line={line} style={{ display: 'contents' }} onContextMenu={onMenu}>
      {pen && (
        <PageDrawing>
          <rect x={G.tickX} y={y + 11} width={4} height={17} rx={1.6} fill={normaliseHex(pen.hex)} />
        </PageDrawing>
      )}
      <TaskLine
        label={taskText('line', { date: dayLabelWithWeekday(day) })}
        value={task.text}
        onChange={(text) => planner.setTaskText(day, task.id, text)}
        lines={[written.line]}
        fieldKey={fieldKey}
        x={G.textX}
        y={y}
        width={g.width - G.pad - G.textX}
        wrapWidth={width}
        fontSize={textSize * written.scale}
        editFontSize={textSize * Math.max(written.scale, 0.6)}
        pitch={G.taskH}
        oneLine
        highlight={task.mark === 1 ? pen?.hex : undefined}
        strike={task.cx}
        fullText={written.truncated ? task.text : undefined}
        interactive={interactive}
        editing={editing}
        onPointerDown={(event) => startWeekTaskDrag(event, planner, day, task.id)}
        onContextMenu={menuAt('task')}
        writeBeside={(after) => writeAnotherTask(planner, day, after, lines)}
        keys={{
          // Goes to the next task, or to a new one while the column has fewer than `lines`. In a
          // full column it ends the edit with a notice.
          onSubmit: () => writeNextTask(planner, day, task.id, lines),
          // A column has no blank lines: whoever types on does so in this one.
          onBlank: () => {},
          // On the first task there is none above, and the field stays as it is.
          rubOut: () => void writeTaskAbove(planner, day, task.id),
          ...weekLineArrows(planner, day, task.id, lines),
        }}
      />
      {interactive && <TaskNotes day={day} task={task} y={y} end={g.textEnd} bell={more ? 8 : 11} />}
      {interactive && (
        <div
          className="wk-pen"
          data-category-cell=""
          title={pen ? taskText('penHelp', { name: pen.name }) : taskText('penPick')}
          onMouseDown={(event) => event.preventDefault()}
          onClick={menuAt('pens')}
          style={{ left: G.tickX - 8, top: y, width: G.textX - G.tickX + 8, height: G.taskH }}
        />
      )}
      {more > 0 && <MorePill day={day} more={more} x={g.textEnd - 20} y={y + 17.5} interactive={interactive} />}
      <TaskLinkDots day={day} id={task.id} box={box} dot={linkDot} />
      {interactive ? (
        <MarkButton {...sign} pitch={G.taskH} onCycle={() => cycleTaskMark({ planner, day, task })} onMenu={ask} />
      ) : (
        <MarkSign {...sign} />
      )}
    </div>
  )
})

/**
 * What the signs of one row need. They are drawn on interactive pages alone.
 */
interface TaskNotesProps {
  readonly day: DayKey
  readonly task: Task
  readonly y: number
  /** Where the text ends. */
  readonly end: number
  /**
   * Size asked for the bell: 8 beside the pill, otherwise 11. `useBellPlace` has the last word on
   * it.
   */
  readonly bell: number
}

/** Small signs for what a task carries beside its text. */
function TaskNotes({ day, task, y, end, bell }: TaskNotesProps) {
  // Looks the repeat up in the whole planner but returns a boolean, so the signs are drawn again
  // when the answer changes and not at each edit.
  const repeats = usePlannerStore((planner) => repeatingTaskOfTask(planner.data, day, task.id) !== null)
  // Takes the same pitch and dot size as `TaskLinkDots`, so that bell and dots share out the same
  // line.
  const place = useBellPlace(day, task.id, { pitch: G.taskH, dot: linkDot, size: bell })
  // Left of the highlighter's bar. The repeat sign has this place first; the detail mark then
  // moves 10 further left, which is the width of one sign.
  const sign = { x: G.tickX - 10.5, y: y + G.taskH - 12.5, size: 10 }
  return (
    <>
      {repeats && <RepeatIcon {...sign} of={taskEditKey(day, task.id)} />}
      {task.dt && <TaskDetailMark {...sign} x={sign.x - (repeats ? 10 : 0)} day={day} id={task.id} />}
      {task.cl && <CalendarTaskLabel task={task} x={end - 60} y={y + 1} width={60} fontSize={8.5} align="right" />}
      {task.rm && <ReminderBell task={task} x={end + 7.6 - place.size} y={y + place.top} size={place.size} />}
    </>
  )
}

/**
 * The pill is placed by its middle in both directions.
 */
interface MorePillProps {
  readonly day: DayKey
  readonly more: number
  /** Its middle. */
  readonly x: number
  /**
   * Its middle as well: the pill is 21 high and starts 10.5 above.
   */
  readonly y: number
  readonly interactive: boolean
}

/**
 * Draws the pill on the page and lays an element of the same size over it to take the press, since
 * the drawing itself has no handler.
 */
function MorePill({ day, more, x, y, interactive }: MorePillProps) {
  const text = `+${more}`
  // Grows with the number, with 7 units free on either side of it. The measured size and weight
  // must match those of the `PaperText` below, or the number sits badly in its pill.
  const width = measureText(text, 'print', 12.5, 700) + 14
  const left = x - width / 2
  return (
    <>
      <PageDrawing>
        <rect
          x={left}
          y={y - 10.5}
          width={width}
          height={21}
          rx={10.5}
          fill={PAPER_INK.pen}
          fillOpacity={0.1}
          stroke={PAPER_INK.pen}
          strokeOpacity={0.55}
          strokeWidth={1.1}
        />
        <PaperText x={x} y={y} anchor="center" role="print" size={12.5} weight={700} fill={PAPER_INK.pen}>
          {text}
        </PaperText>
      </PageDrawing>
      {interactive && (
        <div
          role="button"
          data-week-more=""
          title={weekText('more', { more })}
          onClick={() => {
            // The open field is closed while its page is still there; only then does the day's own
            // page open.
            endEdit()
            openOwnPage(day)
          }}
          style={{ position: 'absolute', left, top: y - 10.5, width, height: 21, cursor: 'pointer' }}
        />
      )}
    </>
  )
}

/**
 * The stretch of a column that has no tasks on it.
 */
interface FreeWeekLinesProps {
  readonly day: DayKey
  readonly g: WeeklyColumn
  /** The first free line, and the one after the last. */
  readonly from: number
  readonly to: number
}

/** A press on any free line starts a task after the last one. */
export const FreeWeekLines = memo(function FreeWeekLines({ day, g, from, to }: FreeWeekLinesProps) {
  // Stays above the early return, as React needs the same hooks at each draw.
  const planner = usePlanner()
  // Also keeps the share of height below from being divided by zero.
  if (from >= to) return null
  return (
    <div
      data-free-lines=""
      onMouseDown={(event) => keepFocusPress(event, () => writeTaskAfterLast(planner, day, 'press'))}
      style={{
        position: 'absolute',
        left: G.tickX - 8,
        top: G.taskY(from),
        width: g.width - G.pad - G.tickX + 8,
        height: G.taskY(to) - G.taskY(from),
        cursor: 'text',
      }}
    >
      {/* A finger is drawn from a large area to a small field. */}
      {Array.from({ length: to - from }, (_, line) => (
        <div key={line} style={{ height: `${100 / (to - from)}%` }} />
      ))}
    </div>
  )
})

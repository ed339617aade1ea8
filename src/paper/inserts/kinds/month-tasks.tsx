// The tasks of a month with their due dates, under a small calendar that shows where they fall.

import { memo, useCallback, useMemo, useState } from 'react'
import { type Rect, rectXYWH } from '../../../core/base/rect.ts'
import { DAY_COLUMN } from '../../../core/inserts/day-boxes.ts'
import { type InsertTask, monthTaskItems } from '../../../core/inserts/insert-tasks.ts'
import {
  type DueDot,
  dueLabel,
  duePickerStart,
  monthTaskCount,
  monthTaskDday,
  monthTaskDots,
  monthTaskText,
  MTASK_LAYOUT as L,
} from '../../../core/inserts/month-tasks.ts'
import { insertKindName, insertText } from '../../../core/inserts/texts.ts'
import type { MonthGrid } from '../../../core/monthly/layout.ts'
import { PAPER_INK, weekdayInk } from '../../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M } from '../../../core/page/regions.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { monthLabel } from '../../../core/texts/dates.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { MonthCalendarPicker } from '../../../ui/controls/month-calendar.tsx'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { PopoverOrSheet } from '../../../ui/overlays/popovers.tsx'
import { endEdit } from '../../../ui/state/editing.ts'
import { useToday } from '../../../ui/state/today.ts'
import { usePaperView } from '../../frame/page-context.ts'
import { PageDrawing, rectStyle } from '../../frame/page-drawing.tsx'
import { centredBaseline } from '../../ruling/grid-label.tsx'
import { dot, dotRun } from '../../ruling/rule-path.ts'
import { LABEL_LEFT, type Ruler } from '../ruler.ts'
import { InsertLabel } from '../ruling.tsx'
import type { InsertProps, ShownInsert } from '../shown-insert.ts'
import { MonthHeading, monthOfInsert, ruleCalendar, useHiddenDays } from '../spans.tsx'
import { deleteTaskItem, InsertTaskRows, progressItem, sendItem, taskRowRegion, useInsertTask } from '../task-row.tsx'
import { type InsertKindRow, regionOfField } from './kind.ts'
import './month-tasks.css'

/**
 * Joins a calendar of one month to rows of tasks with due dates. The pills are ruled from the same
 * rectangles that place their labels and buttons, so print and controls agree. MonthTaskInsert
 * holds the id of the task whose date is being picked: a row's menu or its due button sets it, and
 * the matching Due opens the panel. A choice goes through setDue to the planner's inserts, while
 * Progress reads the tasks from the planner store to draw the count and the dots.
 */
export const monthTasksKind: InsertKindRow = {
  head: 'MONTHLY TASKS',
  lines(ruler, page) {
    const { top, pitch, count, mediumEvery } = regionOfField(page.form, 'row')
    // cellRect divides the same L.calendar span, so numbers and dots sit in the ruled cells only
    // while both read these bounds.
    ruleCalendar(ruler, monthOfInsert(page), L.calendar.top, L.calendar.bottom)
    ruler.label('TASKS', LABEL_LEFT, L.labelBaseline)
    ruler.label('DUE', L.pill.x + L.pill.width / 2, L.labelBaseline, { align: 0.5 })
    ruler.label('D-DAY', M.right, L.labelBaseline, { align: 1 })
    // Runs one past the last row to close the table at the bottom; that extra line gets no pill.
    for (let row = 0; row <= count; row++) {
      ruler.across(row % count === 0 ? 'heavy' : row % mediumEvery! === 0 ? 'medium' : 'hair', top + pitch * row)
      if (row < count) ruleDuePill(ruler, duePillRect(page, row))
    }
  },
  Body: MonthTaskInsert,
  spokenName(page) {
    const { month } = monthOfInsert(page)
    return `${insertKindName('mtask')}, ${monthLabel(Number(month.slice(0, 4)), Number(month.slice(5)))}`
  },
}

/**
 * Centres the pill in its row: a pitch of 60 and a height of 36 leave 12 above and below. Both the
 * ruling and Due use it, which keeps the label inside the dotted outline.
 */
function duePillRect(page: ShownInsert, row: number): Rect {
  const { top, pitch } = taskRowRegion(page, row)
  return rectXYWH(L.pill.x, top + (pitch - L.pill.height) / 2, L.pill.width, L.pill.height)
}

/**
 * Traces the outline in dots: two straight edges between the centres of the round ends, then a
 * half circle at each end.
 */
function ruleDuePill(ruler: Ruler, { x, y, width, height }: Rect): void {
  const { spacing, dot: size } = L.pill
  const r = height / 2
  const [left, right] = [x + r, x + width - r]
  // Fits a whole number of gaps into the half circle, close to the spacing of the straight edges.
  // A radius of 18 with a spacing of 6 gives 9.42, hence 9 steps.
  const steps = Math.round((Math.PI * r) / spacing)
  for (const edge of [y, y + height]) ruler.shape('dots', dotRun([left, edge, right, edge], spacing, size))
  // Skips step 0 and the last step, since those points are the ends of the straight edges and are
  // dotted already.
  for (let step = 1; step < steps; step++) {
    // The angle runs from the top edge to the bottom one. Halfway, out and down both equal r, the
    // outermost point of the pill.
    const [out, down] = [r * Math.sin((Math.PI * step) / steps), r - r * Math.cos((Math.PI * step) / steps)]
    ruler.shape('dots', dot(left - out, y + down, size / 2) + dot(right + out, y + down, size / 2))
  }
}

function MonthTaskInsert({ page }: InsertProps) {
  const grid = useMemo(() => monthOfInsert(page), [page])
  // One id for the whole sheet means at most one task is being picked for. It names the task and
  // not the row, so the choice stays with the task if its row changes.
  const [picking, setPicking] = useState<string | null>(null)
  // setPicking keeps its identity between renders, so the empty dependency list is sound and the
  // rows receive the same menu function each time.
  const menu = useCallback((shown: ShownInsert, task: InsertTask) => rowMenu(shown, task, setPicking), [])
  // Rows are counted from the form, not from the tasks, so an empty row gets a Due as well and can
  // show the placeholder in its pill.
  const rows = Array.from({ length: regionOfField(page.form, 'row').count }, (_, row) => row)
  return (
    <>
      <Calendar page={page} grid={grid} />
      <Progress page={page} grid={grid} />
      <InsertTaskRows page={page} menu={menu} />
      {rows.map((row) => (
        <Due key={row} page={page} row={row} month={grid.month} picking={picking} setPicking={setPicking} />
      ))}
    </>
  )
}

/** `pick` takes the id of the task whose date is to be chosen. */
function rowMenu(page: ShownInsert, task: InsertTask, pick: (id: string) => void): MenuItem[] {
  // Sending to the due day and clearing the date appear only when there is a date. Picking is
  // disabled for blank text, matching Due, which gives such a task no button to anchor the panel.
  const { text, due } = task
  return [
    progressItem(page, task),
    sendItem(page, insertText('toToday'), todayKey(), text),
    ...(due ? [sendItem(page, monthTaskText('toDue'), due, text)] : []),
    { label: `${monthTaskText('duePick')}…`, disabled: !text.trim(), onSelect: () => pick(task.id) },
    ...(due ? [{ label: monthTaskText('dueClear'), onSelect: () => setDue(page, task, null) }] : []),
    { kind: 'separator' },
    deleteTaskItem(page, task),
  ]
}

/**
 * A null due date is how a date is cleared; ns and id together address the task within the book.
 */
const setDue = ({ planner, bookId }: ShownInsert, { ns, id }: InsertTask, due: DayKey | null) =>
  planner.inserts.setInsertTaskDue(bookId, ns, id, due)

interface CalendarProps extends InsertProps {
  readonly grid: MonthGrid
}

/**
 * Row height depends on the number of weeks: a span of 300 gives 60 with five rows and 50 with
 * six. Index 9 falls in the second row, third column.
 */
function cellRect({ rows }: MonthGrid, index: number): Rect {
  const { top, bottom } = L.calendar
  const height = (bottom - top) / rows
  return rectXYWH(M.left + DAY_COLUMN * (index % 7), top + height * Math.floor(index / 7), DAY_COLUMN, height)
}

/**
 * Memoised on page and grid, so opening or closing a date panel, which renders the parent again,
 * does not redraw the numbers. Whatever depends on the tasks belongs in Progress for the same
 * reason.
 */
const Calendar = memo(function Calendar({ page, grid }: CalendarProps) {
  const hidden = useHiddenDays(grid.cells.map(({ key }) => key))
  const today = useToday()
  // Today's ring is drawn in the live view only. On a neighbouring month's day it fades along with
  // the number, as both share the group's opacity.
  const inviting = usePaperView().mode === 'live'
  const { dx, dy, size } = L.number
  return (
    <PageDrawing>
      <MonthHeading month={grid.month} page={page} />
      {grid.cells.map(({ key, inMonth, weekday }, index) => {
        const { x, y } = cellRect(grid, index)
        // Without its leading zero the text length also centres the ring, which counts a digit as
        // 0.58 of the size: at size 20 the centre lies 5.8 right of the number's start for 7, and
        // 11.6 for 17.
        const number = String(Number(key.slice(8)))
        return (
          <g key={key} opacity={inMonth && !hidden[index] ? undefined : 0.4}>
            {key === today && inviting && (
              <circle
                cx={x + dx + (number.length * size * 0.58) / 2}
                cy={y + dy + size * 0.6}
                r={L.todayRing.radius}
                fill="none"
                stroke={page.accent}
                strokeWidth={L.todayRing.width}
              />
            )}
            <InsertLabel
              text={number}
              x={x + dx}
              baseline={y + dy + size * 0.705 + 3}
              size={size}
              weight={600}
              fill={weekdayInk(weekday)}
            />
          </g>
        )
      })}
    </PageDrawing>
  )
})

/** What follows from all rows together: the count of those done, and the dots of the calendar. */
function Progress({ page, grid }: CalendarProps) {
  const tasks = usePlannerStore((planner) => monthTaskItems(planner.data, page.pageId))
  // Keyed by day, and looked up for the whole grid below without an inMonth test, so this result
  // alone decides which cells get dots.
  const dots = monthTaskDots(tasks, grid.month, useToday())
  const { done, total } = monthTaskCount(tasks)
  return (
    <PageDrawing>
      {total > 0 && (
        <InsertLabel text={`DONE ○ ${done} / ${total}`} x={M.right} align={1} {...L.done} fill={PAPER_INK.soft} />
      )}
      {grid.cells.map(
        ({ key }, index) =>
          dots.has(key) && <DueDots key={key} day={key} dots={dots.get(key)!} cell={cellRect(grid, index)} />,
      )}
    </PageDrawing>
  )
}

/**
 * Done tasks are hollow and the others filled. The hollow circle's radius is 1 smaller because its
 * stroke of 2 reaches 1 outwards, which makes both kinds equally large.
 */
function DueDots({ day, dots, cell }: { day: DayKey; dots: readonly DueDot[]; cell: Rect }) {
  const { radius, dx, step, above, most, moreSize } = L.dots
  // One place is given up for the overflow count. With room for 4, four dots are all shown, while
  // six become three dots and +3; the count therefore starts at +2.
  const shown = dots.length > most ? dots.slice(0, most - 1) : dots
  // Measured up from the bottom of the cell, so the dots keep their distance from the lower line
  // whether the month has five rows or six.
  const cy = cell.y + cell.height - above
  const xOf = (at: number) => cell.x + dx + step * at
  return (
    <g data-due-dots={day}>
      {shown.map((state, at) =>
        state === 'done' ? (
          <circle key={at} cx={xOf(at)} cy={cy} r={radius - 1} fill="none" stroke={PAPER_INK.soft} strokeWidth={2} />
        ) : (
          <circle key={at} cx={xOf(at)} cy={cy} r={radius} fill={state === 'late' ? PAPER_INK.red : PAPER_INK.print} />
        ),
      )}
      {shown.length < dots.length && (
        <InsertLabel
          text={`+${dots.length - shown.length}`}
          x={xOf(shown.length) - radius}
          baseline={centredBaseline(cy, moreSize)}
          size={moreSize}
          fill={PAPER_INK.soft}
        />
      )}
    </g>
  )
}

interface DueProps extends InsertProps {
  readonly row: number
  readonly month: string
  /** The task whose date is being chosen. */
  readonly picking: string | null
  /**
   * Takes an id to open that task's panel and null to close it.
   */
  readonly setPicking: (id: string | null) => void
}

/**
 * Stacks the printed date and day count, a button over the pill, and the panel with the calendar.
 * A row without a task has only the first layer, and there just the placeholder in the live view.
 */
function Due({ page, row, month, picking, setPicking }: DueProps) {
  const task = useInsertTask(page, row)
  const today = useToday()
  const inviting = usePaperView().mode === 'live'
  // The element is kept in state, not in a ref, because its arrival has to cause a render: the
  // panel needs it as an anchor. When the button goes away this becomes null and the panel is no
  // longer rendered.
  const [button, setButton] = useState<HTMLElement | null>(null)
  const pill = duePillRect(page, row)
  const { top, pitch } = taskRowRegion(page, row)
  const middle = pill.y + pill.height / 2
  // Falsy without a task or without a date, which leads to the faint placeholder and the label
  // that says there is no due date.
  const label = task?.due && dueLabel(task.due, month)
  const dday = task && monthTaskDday(task, today)
  const inks = { late: PAPER_INK.red, today: PAPER_INK.red, soon: page.accent, later: PAPER_INK.print }
  // Shared by the calendar and the clear button, the latter passing null. The panel is closed
  // before the date is stored. The task is certain to exist here, since the panel is rendered only
  // with one.
  const choose = (due: DayKey | null) => {
    setPicking(null)
    setDue(page, task!, due)
  }
  // The button is larger than the pill: it takes the full row pitch and adds the reach on both
  // sides, so a pill 120 wide with a reach of 10 can be pressed across 140.
  return (
    <>
      <PageDrawing>
        {(label || inviting) && (
          <InsertLabel
            text={label || L.pill.empty}
            x={pill.x + pill.width / 2}
            align={0.5}
            baseline={centredBaseline(middle, L.pill.size)}
            size={L.pill.size}
            fill={label ? PAPER_INK.print : PAPER_INK.faint}
          />
        )}
        {dday && (
          <InsertLabel
            text={dday.text}
            x={L.dday.right}
            align={1}
            baseline={centredBaseline(middle, L.dday.size)}
            size={L.dday.size}
            weight={600}
            fill={inks[dday.tone]}
          />
        )}
      </PageDrawing>
      {page.live && task?.text.trim() && (
        <button
          ref={setButton}
          type="button"
          className="dp-press"
          style={rectStyle(rectXYWH(pill.x - L.pill.reach, top, pill.width + 2 * L.pill.reach, pitch))}
          title={monthTaskText('duePick')}
          aria-haspopup="dialog"
          aria-expanded={picking === task.id}
          aria-label={label ? monthTaskText('due', { date: label }) : monthTaskText('noDue')}
          onClick={() => {
            // Any text edit still open is ended before the panel takes over.
            endEdit()
            setPicking(task.id)
          }}
          onContextMenu={(event) => page.openMenu(event, rowMenu(page, task, setPicking))}
        />
      )}
      {button && task && picking === task.id && (
        <PopoverOrSheet
          anchor={button.getBoundingClientRect()}
          width={268}
          label={monthTaskText('duePick')}
          onClose={() => setPicking(null)}
        >
          <div className="due-panel">
            <h2>{monthTaskText('duePick')}</h2>
            <MonthCalendarPicker
              value={task.due ?? null}
              from={duePickerStart(task.due, month, today)}
              accent={page.accent}
              onChange={choose}
            />
            {task.due && (
              <KitButton kind="plain" small onClick={() => choose(null)}>
                {monthTaskText('dueClear')}
              </KitButton>
            )}
          </div>
        </PopoverOrSheet>
      )}
    </>
  )
}

// What a press on a day of the month does: it opens the day or begins an event, and its menu and its "+" add a task there.

import { memo, type MouseEvent, useCallback, useState } from 'react'
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import { weekdayLongNames } from '../../core/calendar/date-texts.ts'
import { civilOfKey } from '../../core/calendar/day-key.ts'
import type { MonthCell, MonthFacts } from '../../core/monthly/facts.ts'
import { MONTH_CELL_LAYOUT as C, monthCellRect, type MonthGrid } from '../../core/monthly/layout.ts'
import { eventText, monthText } from '../../core/monthly/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { addTaskEditKey } from '../../store/edit-keys.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { BEGINS_WRITING } from '../../ui/input/press.ts'
import { type MenuItem, PopupMenu } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, useIsEditing } from '../../ui/state/editing.ts'
import { openDDays } from '../ddays/open.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { openDayToWrite } from '../tasks/row-editing.ts'
import { AddTaskField } from './add-task.tsx'
import { newMonthEvent } from './events/open.ts'

interface CellPressesProps {
  readonly facts: MonthFacts
  /**
   * Decides what a press begins, which menu opens and whether a task can be added in the cell.
   */
  readonly look: 'todo' | 'events'
  readonly accent: string
  /** Where cells are too small to write in: the place and the size of the line in which a task is added. */
  readonly addLine?: { readonly box: Rect; readonly size: number } | undefined
}

export function CellPresses({ facts: { grid, cells }, look, accent, addLine }: CellPressesProps) {
  const planner = usePlanner()
  // One menu serves all cells, so opening it on another day replaces the one before. Null means
  // closed.
  const [menu, setMenu] = useState<{ x: number; y: number; items: MenuItem[] } | null>(null)
  // The function stays the same while the month, the look and the planner do. Opening the menu
  // renders this component again, and a new function each time would make every memoised cell
  // render with it.
  const openMenu = useCallback(
    ({ clientX: x, clientY: y, screenY }: MouseEvent, day: DayKey) => {
      // Shared by both menus: it comes second after adding an event, and first where tasks are
      // shown. The menu is placed by the client position, while `openDDays` is given the screen
      // position.
      const open = { label: monthText('open'), onSelect: () => openDayToWrite(planner, day) }
      const items =
        look === 'events'
          ? [{ label: eventText('add'), onSelect: () => newMonthEvent(planner, day) }, open]
          : [
              open,
              { label: monthText('addTask'), onSelect: () => beginEdit(addTaskEditKey(grid.month, day)) },
              { label: monthText('attachDDay'), onSelect: () => openDDays(day, screenY) },
            ]
      setMenu({ x, y, items })
    },
    [grid.month, look, planner],
  )
  return (
    <>
      {cells.map((cell, index) => (
        <CellPress key={cell.key} {...{ grid, index, cell, look, accent, addLine, openMenu }} />
      ))}
      {menu && <PopupMenu {...menu} dim={isTouchForm()} onClose={() => setMenu(null)} />}
    </>
  )
}

/**
 * A cell gets its own part of the facts instead of the whole, so that memo can compare what
 * concerns this one day.
 */
interface CellPressProps extends Omit<CellPressesProps, 'facts'> {
  readonly grid: MonthGrid
  readonly index: number
  readonly cell: MonthCell
  readonly openMenu: (event: MouseEvent, day: DayKey) => void
}

const PLUS = { size: 30, right: 10, bottom: 44 }

const CellPress = memo(function CellPress({ grid, index, cell, look, accent, addLine, openMenu }: CellPressProps) {
  const planner = usePlanner()
  const { key: day, inBook, layout } = cell
  // Another look of the month shows no tasks.
  const adding = useIsEditing(addTaskEditKey(grid.month, day)) && look === 'todo'
  // In page units. The field for a task lies inside the div of the cell, so the corner of the cell
  // is taken off the place of `addLine`: a box at 500 in a cell that begins at 420 stands at 80.
  const rect = monthCellRect(grid, index)
  const line = Math.min(layout.lines.length, layout.room - 1)
  const help = look === 'events' ? eventText('add') : monthText(isTouchForm() ? 'helpTouch' : 'help')
  return (
    <div
      className="mp-cell"
      data-month-press={day}
      style={rectStyle(rect)}
      onContextMenu={(event) => {
        // In a text field the browser's own menu stays, with its paste and spelling entries.
        if (isEditableTarget(event.target)) return
        event.preventDefault()
        event.stopPropagation()
        // Days outside the book open no menu, but the browser's menu has already been held back
        // for them too, so the whole grid behaves alike.
        if (inBook) openMenu(event, day)
      }}
    >
      <button
        type="button"
        className="mp-press"
        style={{ inset: 0 }}
        disabled={!inBook}
        data-resting={adding || undefined}
        aria-label={spokenCell(cell)}
        title={inBook && !adding ? help : undefined}
        // A task that is being added keeps the focus through a press beside it in its own cell.
        data-begins-writing={adding ? '' : undefined}
        onMouseDown={(event) => (adding || event.button !== 0) && event.preventDefault()}
        {...(look === 'events' && BEGINS_WRITING)}
        onClick={() => {
          // While a task is being written here, a press beside the field must not open the day.
          // The mouse down is prevented as well, because its default would take the focus out of
          // the field before the click arrives.
          if (adding) return
          hapticFeedback.tap()
          // Events are begun on the month itself, whereas in the look with tasks the press opens
          // the day for writing.
          if (look === 'events') newMonthEvent(planner, day)
          else openDayToWrite(planner, day)
        }}
      />
      {inBook && look === 'todo' && !adding && !isTouchForm() && (
        <button
          type="button"
          className="mp-plus"
          tabIndex={-1}
          aria-label={monthText('addTask')}
          title={monthText('addTask')}
          style={{
            right: PLUS.right,
            bottom: PLUS.bottom,
            width: PLUS.size,
            height: PLUS.size,
            backgroundColor: accent,
          }}
          {...BEGINS_WRITING}
          onClick={() => beginEdit(addTaskEditKey(grid.month, day), 'press')}
        />
      )}
      {adding && (
        <AddTaskField
          month={grid.month}
          day={day}
          accent={accent}
          size={addLine?.size ?? C.tasks.size}
          box={
            addLine
              ? { ...addLine.box, x: addLine.box.x - rect.x, y: addLine.box.y - rect.y }
              : rectXYWH(16, C.tasks.top + C.tasks.pitch * line, rect.width - 26, C.tasks.pitch)
          }
        />
      )}
    </div>
  )
})

/**
 * The name of the day is built from the inside out, and what else matters is added after commas.
 * Of several D-days the first one is spoken.
 */
function spokenCell({ key, weekday, today, tasks, ddays, layout }: MonthCell): string {
  // The year is skipped. A key that cannot be read gives zeros here instead of an error in the
  // destructuring.
  const [, month, day] = civilOfKey(key) ?? [0, 0, 0]
  // Weekday 7 takes entry 0 of the names and 1 to 6 keep their own number, so the list has to
  // begin with the day that is numbered 7 here.
  const date = monthText('day', { month, day, weekday: weekdayLongNames()[weekday % 7]! })
  const shown = today ? monthText('today', { date }) : date
  // The words for today are already inside `shown`, so a day that is today and has tasks gets
  // both.
  const name = tasks.length ? monthText('dayWithTasks', { date: shown, n: tasks.length }) : shown
  // A missing title and a false `dayOff` are filtered out, so no stray commas are read.
  return [name, ddays[0]?.title, layout.dayOff && 'DAY OFF'].filter(Boolean).join(', ')
}

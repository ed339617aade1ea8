// One row of a list on an inserted page: its text, and the box for its mark.

import { memo, type MouseEvent } from 'react'
import { insetRect, type Rect, rectXYWH } from '../../core/base/rect.ts'
import { canSendToDay } from '../../core/edits/move.ts'
import { hiddenTasks, type InsertTask, insertTaskAt, insertTasksOf } from '../../core/inserts/insert-tasks.ts'
import { INSERT_LIMITS } from '../../core/inserts/kinds.ts'
import { insertMarkName, insertText } from '../../core/inserts/texts.ts'
import { taskMarkPath } from '../../core/lettering/hand-shapes.ts'
import { rowMarkCentre } from '../../core/lettering/ruled-text.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M, type WritingRegion } from '../../core/page/regions.ts'
import type { DayKey } from '../../core/records/types.ts'
import { MARK } from '../../core/tasks/marks.ts'
import { progressText } from '../../core/tasks/menu-texts.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { insertEditKey } from '../../store/edit-keys.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import type { MenuAction, MenuItem } from '../../ui/overlays/menus.tsx'
import { showUndoable } from '../../ui/overlays/toast.ts'
import { beginEdit } from '../../ui/state/editing.ts'
import { RuledTextField } from '../fields/ruled-field.tsx'
import { rectStyle } from '../frame/page-drawing.tsx'
import { ProgressNumber } from '../tasks/mark-button.tsx'
import { progressMenuItems } from '../tasks/menu/items.ts'
import { useHand } from '../text/use-hand-font.ts'
import { regionOfField } from './kinds/kind.ts'
import { linePlace, useMakingWay } from './make-way.ts'
import type { InsertProps, ShownInsert } from './shown-insert.ts'
import { useToldHidden } from './told-hidden.ts'
import { tellIfMonthFull } from './writing.ts'
import '../daily/daily.css'

interface InsertTaskRowProps extends InsertProps {
  readonly row: number
  readonly menu: (page: ShownInsert, task: InsertTask) => readonly MenuItem[]
}

/**
 * Undefined while the row is empty. The row is looked up by its number, so the same row can show
 * another task after a change of the data.
 */
export const useInsertTask = ({ pageId }: ShownInsert, row: number): InsertTask | undefined =>
  usePlannerStore((planner) => insertTaskAt(planner.data, pageId, row))

/** A row of the form's list. */
export function taskRowRegion({ form }: ShownInsert, row: number): WritingRegion {
  const list = regionOfField(form, 'row')
  // A region of one line, moved down by whole pitches: with a list top of 300 and a pitch of 40,
  // row 2 gets the top 380. Everything else, the mark's box included, is taken over from the list.
  return { ...list, top: list.top + list.pitch * row, count: 1 }
}

/**
 * Kept outside the component because useToldHidden has it among the dependencies of its effect. A
 * function made anew at each render would take the notice down and put it up again each time.
 */
const hiddenTitle = (n: number) => insertText('hiddenTasks', { n })

/** All rows of the form's list. */
export function InsertTaskRows({ page, menu }: Omit<InsertTaskRowProps, 'row'>) {
  useToldHidden(page, hiddenTasks, hiddenTitle)
  return Array.from({ length: regionOfField(page.form, 'row').count }, (_, row) => (
    <InsertTaskRow key={row} page={page} row={row} menu={menu} />
  ))
}

/**
 * How far the mark's button reaches past the box on either side, in units of the page. A box of 24
 * gets a button 48 wide, which is as tall as the whole row.
 */
const BOX_REACH = 12

const InsertTaskRow = memo(function InsertTaskRow({ page, row, menu }: InsertTaskRowProps) {
  const { planner, bookId, pageId, live } = page
  const task = useInsertTask(page, row)
  const region = taskRowRegion(page, row)
  const { cx, size } = region.box!
  // Centred on `cx` across and on the height that rowMarkCentre gives for the hand in use, so the
  // box follows the writing when the hand changes. The form's `row` field must have a `box`, or
  // the line above throws.
  const box = rectXYWH(cx - size / 2, region.top + rowMarkCentre(region, useHand(), size) - size / 2, size, size)
  // Undefined on an empty row, so the field gets no handler there and the event goes on to
  // whatever listens further up.
  const openMenu = task && ((event: MouseEvent) => page.openMenu(event, menu(page, task)))
  const keyOf = (line: number) => insertEditKey(pageId, `task${line}`)
  const rows = Array.from({ length: regionOfField(page.form, 'row').count }, (_, line) => line)
  // Reads the store when it is called, not at render, so rows that were filled in the meantime are
  // passed over. The search starts below `from`: with rows 0, 1 and 3 filled, it gives row 2 from
  // row 1. Passing -1 searches from the top, and null means that no row is free from there on.
  const nextFree = (from = row) => {
    const { data } = planner.getState()
    const next = rows.find((line) => line > from && !insertTaskAt(data, pageId, line))
    return next === undefined ? null : keyOf(next)
  }
  const { made, noteTyped, newLine } = useMakingWay({
    fieldKey: keyOf(row),
    value: task?.text ?? '',
    record: task?.id,
    // Finds where the task with this id stands now. Null leaves the writer here, as the task still
    // has this row. If it has another row, the edit follows it there. If it is not among the
    // page's tasks, the edit goes to the next free row below, then to the first free one from the
    // top, and stays put when the list is full.
    moveOn(id) {
      const moved = insertTasksOf(planner.getState().data, pageId).find((each) => each.id === id)
      if (moved?.row === row) return null
      const next = moved ? keyOf(moved.row) : (nextFree() ?? nextFree(-1))
      if (next) beginEdit(next)
      return next
    },
  })
  // The task that was made by typing here goes before the one that the row shows now. The field's
  // value and the row that is written to both come from it, so another task that takes this row is
  // neither shown to the writer nor overwritten. Without such a task it is simply the row's own.
  const own = usePlannerStore(({ data }) => made && insertTasksOf(data, pageId).find(({ id }) => id === made)) || task
  return (
    <div data-line="" {...(live && linePlace(keyOf(row), () => nextFree()))}>
      <TaskBox box={box} task={task} />
      <RuledTextField
        value={own?.text ?? ''}
        fieldKey={keyOf(row)}
        slots={{ ...region, cell: rectXYWH(M.left, region.top, M.right - M.left, region.pitch) }}
        max={INSERT_LIMITS.taskText}
        interactive={live}
        oneLine
        fitOneLine
        label={insertText('taskRow', { n: row + 1 })}
        onChange={(text) => {
          noteTyped(text)
          writeTaskRow(page, own?.row ?? row, text)
        }}
        newLine={newLine}
        nextKey={(written) => (!written ? nextFree() : row + 1 < rows.length ? keyOf(row + 1) : null)}
        {...(openMenu && { onContextMenu: openMenu })}
      />
      {live && task && (
        <button
          type="button"
          className="dp-press"
          style={rectStyle(rectXYWH(box.x - BOX_REACH, region.top, size + 2 * BOX_REACH, region.pitch))}
          aria-label={`${task.text}, ${insertMarkName(`${task.mark}`)}`}
          onClick={() => planner.inserts.cycleTaskMark(bookId, task.ns, task.id)}
          onContextMenu={openMenu}
        />
      )}
    </div>
  )
})

/**
 * Progress goes before a mark: a task with `pr` shows its number even at 0 percent, and its mark
 * is then not drawn. An empty row keeps just the dashed box.
 */
function TaskBox({ box, task }: { box: Rect; task: InsertTask | undefined }) {
  // The svg itself is placed at the box, so shapes in it count from 0. For a box of 24,
  // `inside(3)` runs from 3 to 21 both ways, wherever the box stands on the page.
  const inside = (by: number) => insetRect({ ...box, x: 0, y: 0 }, by, by, by, by)
  return (
    <svg aria-hidden width={box.width} height={box.height} style={{ ...rectStyle(box), overflow: 'visible' }}>
      <rect {...inside(1.2)} rx={3} fill="none" stroke={PAPER_INK.dot} strokeWidth={2.4} strokeDasharray="3 4" />
      {task?.pr !== undefined ? (
        <ProgressNumber percent={task.pr} box={inside(3)} accent={PAPER_INK.red} />
      ) : (
        task &&
        task.mark !== MARK.none && (
          <path
            d={taskMarkPath(task.mark, inside(2))}
            fill="none"
            stroke={PAPER_INK.red}
            strokeWidth={3.4}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        )
      )}
    </svg>
  )
}

/** An empty text deletes the row's task. */
function writeTaskRow({ planner, bookId, where }: ShownInsert, row: number, text: string): void {
  // Asked for at each write and not kept from the render, because the first writing turns a
  // promised page into a stored one and the place changes with it.
  const { ref, pageId } = where()
  tellIfMonthFull(planner.inserts.writeTask(bookId, ref, row, text, { id: pageId }))
}

// Rows of a task's menu

/** The text becomes a task of the day; where it came from it stays. */
export function sendItem({ planner, bookId }: ShownInsert, label: string, day: DayKey, text: string): MenuAction {
  const state = planner.getState()
  // Settled when the menu is built, from the state of that moment. Blank text cannot be sent, nor
  // can anything go to a day that canSendToDay turns down.
  const disabled = !text.trim() || !canSendToDay(state.data, state.activeBook() ?? null, day)
  return {
    label,
    disabled,
    onSelect() {
      // The day may have changed since the menu opened, so the result counts here too: when
      // nothing was sent, no message claims that it was.
      if (!planner.inserts.sendToDay(bookId, day, text)) return
      const said = day === todayKey() ? insertText('sentToToday') : insertText('sentToDay', { day: dayLabel(day) })
      showUndoable(said, said)
    },
  }
}

export function progressItem({ planner, bookId }: ShownInsert, task: InsertTask): MenuItem {
  // One setter for the whole submenu: its rows pass a percentage, and the last argument below
  // passes null for none.
  const set = (percent: number | null) => planner.inserts.taskProgress(bookId, task.ns, task.id, percent)
  return {
    kind: 'submenu',
    label: progressText('menu'),
    nest: true,
    items: progressMenuItems(task, set, () => set(null)),
  }
}

export function deleteTaskItem(page: ShownInsert, { row }: InsertTask): MenuAction {
  // Takes the same way as clearing the row's text by hand, so there is a single path by which a
  // list row loses its task.
  return { label: insertText('deleteTask'), danger: true, onSelect: () => writeTaskRow(page, row, '') }
}

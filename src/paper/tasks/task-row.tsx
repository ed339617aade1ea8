// One task of a day: its highlighter, its text and its mark.

import { memo, type MouseEvent, type PointerEvent, useMemo } from 'react'
import { dailyFaceKind, DailyPageGeometry as P, type DailyFace } from '../../core/daily/layout.ts'
import { insetRect } from '../../core/base/rect.ts'
import type { Category, DayKey, Task } from '../../core/records/types.ts'
import { dayLabelWithWeekday } from '../../core/page-work/date-texts.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import type { RowItem } from '../../core/lettering/text-fit.ts'
import { type PlannerStore, usePlanner } from '../../store/planner-store.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { taskEditKey } from '../../store/edit-keys.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { useIsEditing } from '../../ui/state/editing.ts'
import type { TaskKeyOptions } from '../fields/key-machine.ts'
import { CategoryCell, CategoryTag } from './category-cell.tsx'
import { MarkButton, MarkSign } from './mark-button.tsx'
import type { TaskMenuAsk, TaskMenuKind } from './menu/popup.tsx'
import { useHandFontId } from '../text/use-hand-font.ts'
import { startTaskDrag } from './reorder/drag.ts'
import { TaskLift } from './reorder/lift.tsx'
import {
  caretAtRowEdge,
  enterNextTaskRow,
  moveEditToRow,
  penOfTask,
  taskMoveInfo,
  writeNewTask,
  writtenTaskSize,
} from './row-editing.ts'
import { RepeatIcon, rowCorner, RowSigns } from './row-signs.tsx'
import { startMultiSelect } from './select/selection.ts'
import { TaskLinkDots } from './sharing/link-dots.tsx'
import { usePartnerShimmer } from './partner-tasks.ts'
import { TaskLine } from './task-line.tsx'
import { cycleTaskMark } from './task-ref.ts'

/**
 * Turns one item of the day's layout into places on the page and gives them to the parts of the
 * row: highlighter cell, text, signs and mark. Changes to the text and the mark go straight to the
 * planner and come back as a new task from the parent, while menus are asked for through the
 * parent, which holds the open one. A page that is only looked at gets the same drawing without
 * the parts that can be pressed. The comparison at the end lets rows that came out unchanged skip
 * their render.
 */
export interface DailyTaskRowProps {
  readonly day: DayKey
  readonly face: DailyFace
  readonly task: Task
  /**
   * Where the layout put the task: its first row, how many it takes, the lines of its text and how
   * far its font shrinks.
   */
  readonly item: RowItem
  /**
   * Belongs to the whole page, unlike the fit of the item, which is the task's own.
   */
  readonly scale: number
  /**
   * The number of rows on the page, from which the pitch and the size of the mark's box follow.
   */
  readonly rows: number
  /** Empty rows right below the task. */
  readonly freeRows: number
  /**
   * Undefined where no highlighter was found for the task; the cell then offers to pick one.
   */
  readonly pen: Category | undefined
  /** Whether the name of the highlighter stands beside the task: once for each group. */
  readonly named: boolean
  /** A rule writes the task again on other days. */
  readonly repeats: boolean
  readonly accent: string
  readonly boxShift: number
  readonly interactive: boolean
  readonly openMenu: (ask: TaskMenuAsk) => void
}

export const DailyTaskRow = memo(function DailyTaskRow(props: DailyTaskRowProps) {
  const { day, face, task, item, scale, rows, freeRows, pen, named, repeats, accent, boxShift, interactive, openMenu } =
    props
  const { id } = task
  const planner = usePlanner()
  const handId = useHandFontId()
  const fieldKey = taskEditKey(day, id)
  // The hook stands first so that it runs in every render. A page that is only looked at keeps the
  // written text, even while the same task is being written elsewhere.
  const editing = useIsEditing(fieldKey) && interactive
  const shimmerLabel = usePartnerShimmer(id)
  // The handlers know the task by its id and not by its row, so they still fit after it has moved,
  // and the object can stay the same while the text changes.
  const keys = useMemo(
    (): TaskKeyOptions => ({
      onSubmit: () => enterNextTaskRow(planner, day, id),
      onBlank: () => enterNextTaskRow(planner, day, id),
      canMove: (down, field) => caretAtRowEdge(planner, day, id, down, field),
      move: (down) => moveEditToRow(planner, day, id, down),
      // Rubbing out goes where moving up goes.
      rubOut: () => moveEditToRow(planner, day, id, false),
      // The fit mode is read at the press, so a change of it needs no new handlers.
      step: (down) => void planner.stepTask(day, id, down, taskFitMode()),
    }),
    [planner, day, id],
  )

  const pitch = P.taskPitch(rows)
  const top = P.gridTop + item.row * pitch
  const place = P.box(item.row, rows)
  // One hundredth of the width comes off each side: 0.4 for a box 40 wide.
  const trim = 0.01 * place.width
  // Shared by the drawn sign and the button, and its box by the link dots, so that they stand
  // alike on both kinds of page.
  const sign = {
    task,
    box: insetRect({ ...place, x: place.x + boxShift }, trim, trim, trim, trim),
    accent,
    lineWidth: 5.6 * scale,
  }

  // Makes a handler for one kind of menu. The event is stopped so that no handler further out
  // answers it too, and the element is read at once, because React clears it after the handler.
  const menuAt = (kind: TaskMenuKind) => (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    openMenu({ kind, id, x: event.clientX, y: event.clientY, from: event.currentTarget })
  }
  // A drag from the text moves the task alone; one from the highlighter cell may take the group.
  const dragBy = (whole: boolean) => (event: PointerEvent<HTMLElement>) =>
    startTaskDrag(event, {
      planner,
      day,
      height: item.span * pitch,
      // Asked for as a function, so whether the task heads its group is looked up in the planner
      // then and not at the render.
      subject: () => ({ kind: whole && taskMoveInfo(planner, day, id)?.isGroupHead ? 'group' : 'task', id }),
    })

  // Built once for both kinds of page. Its font size is the page's scale times the task's own fit:
  // 0.9 and 0.8 leave 0.72 of the full size. The size for writing is passed just while the field
  // is open, and the band of the highlighter appears with mark 1 alone, whatever pen the task has.
  const line = (
    <TaskLine
      label={taskText('line', { date: dayLabelWithWeekday(day) })}
      value={task.text}
      onChange={(text) => planner.setTaskText(day, id, text)}
      lines={item.lines}
      fieldKey={fieldKey}
      x={P.taskTextX}
      y={top}
      width={P.leftEnd + boxShift - P.taskTextX}
      wrapWidth={P.taskWrapWidthFor(face)}
      fontSize={P.taskFont * scale * item.fit}
      {...(editing && { editFontSize: writtenTaskSize(task.text, item, props, dailyFaceKind(face), handId) })}
      pitch={pitch}
      freeRows={freeRows}
      oneLine={item.oneLine ?? false}
      highlight={task.mark === 1 ? pen?.hex : undefined}
      strike={task.cx}
      shimmerLabel={interactive ? shimmerLabel : undefined}
      fullText={item.truncated ? task.text : undefined}
      interactive={interactive}
      editing={editing}
      onPointerDown={dragBy(false)}
      onContextMenu={menuAt('task')}
      writeBeside={(after) => writeNewTask(planner, day, item.row, undefined, penOfTask(planner, day, after))}
      keys={keys}
    />
  )
  // Leaves 3 units above and below at full scale, so a pitch of 30 gives a tag 24 high. It keeps
  // to the first row of a task that takes several.
  const tag = pen && named && (
    <CategoryTag name={pen.name} top={top + 3 * scale} height={pitch - 6 * scale} scale={scale} />
  )
  const repeatIcon = repeats && <RepeatIcon {...rowCorner(top, pitch, scale)} of={fieldKey} />
  const linkDots = <TaskLinkDots day={day} id={id} box={sign.box} dot={9 * scale} />
  if (!interactive)
    return (
      <>
        {tag}
        {repeatIcon}
        {line}
        {linkDots}
        <MarkSign {...sign} />
      </>
    )
  // While the task is written the picking is left off, so that a press with Ctrl in the field
  // stays one on its text.
  return (
    <TaskLift day={day} id={id} {...(editing ? {} : pickByCtrl(planner, day, id))}>
      {tag}
      {repeatIcon}
      <CategoryCell
        row={item.row}
        span={item.span}
        pitch={pitch}
        scale={scale}
        named={pen !== undefined}
        title={penHelp(pen, repeats)}
        onChoose={menuAt('pens')}
        onPointerDown={dragBy(true)}
      />
      <RowSigns day={day} task={task} top={top} pitch={pitch} scale={scale} face={face} repeats={repeats} />
      {line}
      {linkDots}
      <MarkButton
        {...sign}
        pitch={pitch}
        rows={item.span}
        onCycle={() => cycleTaskMark({ planner, day, task })}
        onMenu={(kind, x, y, from) => openMenu({ kind, id, x, y, from })}
      />
    </TaskLift>
  )
}, sameRow)

/**
 * The help for repeats follows on a second line, in the words for touch or for a mouse.
 */
function penHelp(pen: Category | undefined, repeats: boolean): string {
  const help = pen ? taskText('penHelp', { name: pen.name }) : taskText('penPick')
  return repeats ? `${help}\n${taskText(isTouchForm() ? 'repeatHelpTouch' : 'repeatHelp')}` : help
}

/** With Ctrl held a press picks the task, before its parts see it. */
function pickByCtrl(planner: PlannerStore, day: DayKey, id: string) {
  // The Meta key counts as well, as on a Mac. Other buttons pass, so a menu can still be opened
  // with Ctrl held.
  const isPick = (event: MouseEvent) => !isTouchForm() && event.button === 0 && (event.ctrlKey || event.metaKey)
  // Both handlers run in the capture phase, so stopping the event here keeps it from the text, the
  // cell and the mark. The answer tells whether it was taken.
  const take = (event: MouseEvent) => {
    if (!isPick(event)) return false
    event.preventDefault()
    event.stopPropagation()
    return true
  }
  return {
    // The browser then sends no mouse event for the press.
    onPointerDownCapture: (event: PointerEvent) => {
      if (event.pointerType === 'mouse' && take(event)) startMultiSelect(planner, day, id)
    },
    // A click still follows a pointer press whose default was prevented. Without this it would
    // reach the mark button and change the mark of the task just picked.
    onClickCapture: (event: MouseEvent) => void take(event),
  }
}

/** The layout is made anew with every character; most rows of it come out as they were. */
function sameRow(a: DailyTaskRowProps, b: DailyTaskRowProps): boolean {
  // Props other than the item are compared by identity. A function made anew in each render of the
  // parent would therefore draw every row again; the setter passed for the menu stays the same.
  return (Object.keys(a) as (keyof DailyTaskRowProps)[]).every((name) =>
    name === 'item' ? sameItem(a.item, b.item) : a[name] === b[name],
  )
}

/**
 * Compares what the row draws from its item. A further field that the drawing uses has to be added
 * here, or the row would keep its old look when just that field changes.
 */
function sameItem(a: RowItem, b: RowItem): boolean {
  // The lengths are compared before the lines: going through one line alone would find it equal to
  // the first of two and miss the second.
  return (
    a === b ||
    (a.row === b.row &&
      a.fit === b.fit &&
      a.span === b.span &&
      a.oneLine === b.oneLine &&
      a.truncated === b.truncated &&
      a.lines.length === b.lines.length &&
      a.lines.every((line, index) => line === b.lines[index]))
  )
}

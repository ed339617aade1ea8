// While tasks are picked together, each row of the day is a check box.
import { DailyPageGeometry as P, type DailyFace } from '../../../core/daily/layout.ts'
import { hexWithAlpha } from '../../../core/page/colours.ts'
import type { DayKey, Task } from '../../../core/records/types.ts'
import { taskText } from '../../../core/tasks/menu-texts.ts'
import type { RowLayout } from '../../../core/lettering/text-fit.ts'
import { usePlanner } from '../../../store/planner-store.ts'
import { toggleTaskSelection, useMultiSelect } from './selection.ts'

/** The tasks of the day that are picked; null while there is nothing to pick. */
export function usePickedTasks(day: DayKey): readonly string[] | null {
  const planner = usePlanner()
  // Both planner and day have to match, so the same date in another planner gets no check boxes.
  // An empty list differs from null: the day is still in picking mode, with nothing ticked.
  return useMultiSelect(({ picked }) => (picked?.planner === planner && picked.day === day ? picked.ids : null))
}

/**
 * `tasks` and `layout.items` belong together by index, so both must come from the same list in the
 * same order.
 */
interface TaskSelectVeilProps {
  readonly ids: readonly string[]
  readonly face: DailyFace
  readonly tasks: readonly Task[]
  readonly layout: RowLayout
  readonly accent: string
  readonly boxShift: number
}

export function TaskSelectVeil({ ids, face, tasks, layout, accent, boxShift }: TaskSelectVeilProps) {
  const { scale, rows } = layout
  const pitch = P.taskPitch(rows)
  // Reaches to the end of the left part or of the text, whichever lies further right, and
  // `boxShift` is added to that. If the two are 300 and 280 wide and the shift is 10, the veil is
  // 310 wide.
  const width = Math.max(P.leftEnd - P.left, P.taskTextX - P.left + P.taskTextWidthFor(face)) + boxShift
  // Handed to the selection with each click: with Shift held, it cuts the range between the last
  // touched task and this one out of this list.
  const order = tasks.map(({ id }) => id)
  // Preventing the default of a mouse press keeps the focus where it is and stops a Shift click
  // from marking text.
  return (
    <div
      data-select-veil=""
      onMouseDown={(event) => event.preventDefault()}
      style={{ position: 'absolute', left: P.left, top: P.gridTop, width, height: rows * pitch, zIndex: 6 }}
    >
      {tasks.map(({ id, text }, index) => {
        const item = layout.items[index]
        // A task without a place in the layout gets no box, though it remains in `order`.
        if (!item) return null
        const picked = ids.includes(id)
        // The box covers all rows of its task: from row 3 over 2 rows at a pitch of 40 it starts
        // at 120 and is 80 high. A picked one is tinted with the accent at about 12 percent and
        // framed at 40 percent, so the text beneath stays readable.
        return (
          <div
            key={id}
            role="checkbox"
            aria-checked={picked}
            aria-label={text.trim() || taskText('emptyTask')}
            data-select-task={id}
            onClick={(event) => toggleTaskSelection(id, { range: event.shiftKey, order })}
            style={{
              position: 'absolute',
              left: 0,
              top: item.row * pitch,
              width,
              height: item.span * pitch,
              borderRadius: 6 * scale,
              cursor: 'pointer',
              ...(picked && {
                background: hexWithAlpha(accent, 0x1f / 255),
                boxShadow: `inset 0 0 0 ${Math.max(2, 3 * scale)}px ${hexWithAlpha(accent, 0x66 / 255)}`,
              }),
            }}
          >
            <CheckDot picked={picked} accent={accent} pitch={pitch} scale={scale} />
          </div>
        )
      })}
    </div>
  )
}

/**
 * Has no handler of its own: a click on it bubbles to the row's box, which does the toggling.
 */
function CheckDot({ picked, accent, pitch, scale }: { picked: boolean; accent: string; pitch: number; scale: number }) {
  // Follows the row height up to a limit. At scale 1 a pitch of 50 gives 31, while a pitch of 80
  // would give 49.6 and is held at 46.
  const size = Math.min(0.62 * pitch, 46 * scale)
  // Centred in the first row of the task, also when the task covers several.
  return (
    <svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      style={{
        position: 'absolute',
        left: 10 * scale,
        top: (pitch - size) / 2,
        borderRadius: '50%',
        background: picked ? accent : '#fff',
        ...(!picked && { border: `${Math.max(1.5, 3 * scale)}px solid rgba(60,51,87,0.45)` }),
      }}
    >
      {picked && (
        <path
          d="M6.5 12.5l3.8 3.8 7.4-8"
          fill="none"
          stroke="#fff"
          strokeWidth={3.2}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      )}
    </svg>
  )
}

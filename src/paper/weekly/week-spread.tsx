// The days of a week side by side, with the goal and the stars of the week above them.

import { memo, useCallback, useEffect, useMemo, useState } from 'react'
import { weekDays, weekKeyOf } from '../../core/calendar/weeks.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { weekColumns } from '../../core/weekly/layout.ts'
import { showsTasksSide } from '../../core/page-plan/faces.ts'
import { shownWeekDays } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { placeOfEditKey } from '../../store/edit-keys.ts'
import { useLiveDays } from '../../store/nav/live-days.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { keepWritingKeys } from '../../ui/input/focus.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { usePartByPart } from '../../ui/part-by-part.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { editStore, endEdit, whileShown } from '../../ui/state/editing.ts'
import { installFieldTidying } from '../daily/tidy.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { usePaperView } from '../frame/page-context.ts'
import { acquirePageLongPress } from '../gestures/long-press.ts'
import { TaskPopup } from '../tasks/menu/popup.tsx'
import { WeeklyColumnArt } from './column-art.tsx'
import { WeekDayColumn } from './day-column.tsx'
import { DragChip } from './drag-marks.tsx'
import { useWeekTaskDrag } from './drag.ts'
import { WeeklyGoal, WeeklyStars, WeekYear } from './week-head.tsx'
import type { WeekMenu } from './week-menu.ts'
import './weekly.css'

/**
 * Lays out one week and owns what its days share. The given day is reduced to the key of its week,
 * from which the days follow; flags from the planner then decide which columns are shown and which
 * carry a timetable, and the art and the day columns work from the same ones. One menu at most is
 * open: columns hand theirs up through `openMenu`. Edits, presses and stars work only while the
 * page is live, and edits of the week end with its showing.
 */
export interface WeekSpreadProps {
  /** Any day of the week. */
  readonly week: DayKey
  /** False for a page that is only looked at. */
  readonly interactive?: boolean
}

/**
 * Flags travel as text, '1011' for true, false, true, true. Texts compare by value, so a selector
 * that answers one reports no change when the flags are the same, while a new array would differ
 * each time.
 */
const flags = (text: string) => Array.from(text, (flag) => flag === '1')
const flagText = (values: readonly boolean[]) => values.map(Number).join('')

export const WeekSpread = memo(function WeekSpread({ week, interactive = true }: WeekSpreadProps) {
  const start = useWeekStart()
  const live = usePaperView().mode === 'live' && interactive
  // A `week` that is not a day key falls back to the week of today. With the start of the week
  // taken into account, all days of one week give the same key.
  const monday = weekKeyOf(isDayKey(week) ? week : todayKey(), start)
  const days = useMemo(() => weekDays(monday, start), [monday, start])
  const timetables = usePlannerStore(({ data }) => flagText(days.map((day) => showsTasksSide(data, day))))
  // On touch forms all seven days are shown, whatever is hidden in the planner.
  const shown = usePlannerStore(({ data, activeBook }) =>
    isTouchForm() ? '1111111' : flagText(shownWeekDays(data, days, activeBook())),
  )
  // The layout is worked out again only when a flag has changed, so the column art keeps the same
  // `columns` object between other redraws.
  const columns = useMemo(() => weekColumns(flags(shown)), [shown])
  const timetableFlags = useMemo(() => flags(timetables), [timetables])
  const [menu, openMenu] = useState<WeekMenu | null>(null)
  const closeMenu = useCallback(() => openMenu(null), [])
  // The number of days drawn so far: a column is mounted only once its position is below it, and
  // the art gets the same number to keep step.
  const drawn = usePartByPart(days.length)
  // A plain boolean, so the spread redraws when a drag appears and ends, not at each move. An open
  // menu is left out of the page meanwhile.
  const dragging = useWeekTaskDrag(({ active }) => active?.shown ?? false)

  useLiveDays(days, live)
  // What the call returns serves as the effect's cleanup, so the tidying lasts as long as the
  // spread is mounted.
  useEffect(installFieldTidying, [])
  // Held only while the page is live, and released by the returned function when that ends.
  useEffect(() => (live ? acquirePageLongPress() : undefined), [live])
  useEffect(() => {
    // Writing on a week ends when its page is turned.
    if (live) return whileShown(`weekly ${monday}`, () => endEditsOfWeek(monday, days))
  }, [live, monday, days])

  return (
    <div data-week={monday} style={{ position: 'absolute', inset: 0 }} onKeyDown={keepWritingKeys}>
      <Boundary name="week art">
        <WeeklyColumnArt columns={columns} timetables={timetableFlags} weekStart={start} drawn={drawn} />
      </Boundary>
      <Boundary name="week head">
        <WeekYear days={days} />
        <WeeklyGoal week={monday} interactive={live} />
        <WeeklyStars week={monday} interactive={live} />
      </Boundary>
      {days.map(
        (day, position) =>
          columns.shown[position] &&
          position < drawn && (
            <Boundary key={position} name="day of the week">
              <WeekDayColumn
                day={day}
                x={columns.x(position)}
                g={columns.g}
                timetable={timetableFlags[position] ?? true}
                interactive={live}
                openMenu={openMenu}
              />
            </Boundary>
          ),
      )}
      {live && <DragChip />}
      {menu && !dragging && <OpenMenu menu={menu} onClose={closeMenu} />}
    </div>
  )
})

/**
 * The kind decides which of the two popups fits; only a day's menu carries a place and ready-made
 * items.
 */
function OpenMenu({ menu, onClose }: { menu: WeekMenu; onClose: () => void }) {
  if (menu.kind === 'task') return <TaskPopup inWeek day={menu.day} ask={menu.ask} onClose={onClose} />
  return <PopupMenu x={menu.x} y={menu.y} items={menu.items} dim={isTouchForm()} onClose={onClose} />
}

/**
 * An edit may belong to the week itself, such as its goal, or to one of its days, so both are
 * compared. An edit placed elsewhere, or without a place, goes on undisturbed.
 */
function endEditsOfWeek(monday: DayKey, days: readonly DayKey[]): void {
  const day = placeOfEditKey(editStore.getState().key)
  if (day !== undefined && (day === monday || days.includes(day))) endEdit()
}

// What the open page shows, as far as the camera's aim depends on it.
import { weekDays } from '../../../core/calendar/weeks.ts'
import { dayFaceOf, showsTasksSide } from '../../../core/page-plan/faces.ts'
import { weeklyLookOfSlot } from '../../../core/page-plan/looks.ts'
import { clampSlot } from '../../../core/timetable/slots.ts'
import type { ShownPaper } from '../../../core/touch/camera-aims.ts'
import type { ShownFace } from '../../../core/touch/camera-pose.ts'
import { nowLineMinutes } from '../../../paper/ruling/now-line.tsx'
import { todayKey } from '../../../store/nav/moves.ts'
import { currentPos, navStore, useNav } from '../../../store/nav/nav-store.ts'
import { weekStartDay } from '../../../store/nav/position.ts'
import { shownInsert } from '../../../store/nav/shown-insert.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { isWritingOn } from '../../../ui/state/editing.ts'
import { getTimetableClock } from '../../../ui/state/timetable-clock.ts'

/**
 * An insert goes before the day's own face, because it is what lies open. Faces other than tasks
 * and tlog count as 'daily'.
 */
function shownFace(): ShownFace {
  const insert = shownInsert()
  if (insert) return insert.kind === 'ledger' ? 'ledger' : 'insert'
  const face = dayFaceOf(plannerStore.getState().data, navStore.getState().day)
  return face === 'tasks' || face === 'tlog' ? face : 'daily'
}

export function useShownFace(): ShownFace {
  // shownFace reads the nav store by itself, and the planner store does not tell of its changes.
  // Without this subscription a turned page could keep the face of the one before.
  useNav((nav) => nav)
  return usePlannerStore(() => shownFace())
}

function showsHours(): boolean {
  const { kind, week, slot = 0 } = currentPos()
  const { data } = plannerStore.getState()
  // Any kind but the weekly one is judged by its face, so an insert has no hours even on a day
  // that has a timetable.
  if (kind !== 'weekly') return ['daily', 'tlog'].includes(shownFace())
  if (weeklyLookOfSlot(data.ext, slot) !== 'todo') return false
  // One day of the week that passes is enough.
  return weekDays(week, weekStartDay()).some((day) => showsTasksSide(data, day))
}

/** Whether the page has a timetable or a time log. */
export function useShowsHours(): boolean {
  useNav((nav) => nav)
  return usePlannerStore(showsHours)
}

/** Nine o'clock, as a stored row. */
const USUAL_ROW = 3
/**
 * Six cells of ten minutes make a row, so this is the first cell of row 3: 3 × 6 = 18.
 */
const USUAL_CELL = 18

/**
 * A snapshot of the stores and the clock. It subscribes to nothing, so it has to be called again
 * after a change.
 */
export function shownPaper(): ShownPaper {
  const { day, slot } = navStore.getState()
  const planner = plannerStore.getState()
  const clock = getTimetableClock()
  const minutes = nowLineMinutes(day, new Date(), clock)
  const now = minutes === null ? null : clampSlot(minutes / 10)
  // A negative pen marks an unpainted slot. The index is turned into its displayed place before
  // the smallest is taken, as stored order need not be the order on the page.
  const painted = planner.day(day).slots.flatMap((pen, stored) => (pen >= 0 ? [clock.displaySlot(stored)] : []))
  // logCell takes the present first, then the topmost painted cell, then the usual one: with cells
  // 30 and 42 painted and no present on the page it is 30. The present may be cell 0, which ??
  // keeps.
  return {
    face: shownFace(),
    sheet: weeklyLookOfSlot(planner.data.ext, slot) === 'diary' ? 'diary' : 'todo',
    hours: showsHours(),
    nowRow: now === null ? null : Math.floor(now / 6),
    usualRow: clock.displayRow(USUAL_ROW),
    logCell: now ?? (painted.length > 0 ? Math.min(...painted) : USUAL_CELL),
  }
}

/** The column of the day that was open last, else today's. */
export function firstWeekColumn(): number {
  const { day, week } = navStore.getState()
  const days = weekDays(week, weekStartDay())
  // If neither day lies in this week, indexOf gives -1, which becomes the first column.
  return Math.max(0, days.indexOf(days.includes(day) ? day : todayKey()))
}

/** Whether somebody writes on another day of the week than that column's. */
export const isWritingBeside = (col: number): boolean =>
  weekDays(navStore.getState().week, weekStartDay()).some((day, at) => at !== col && isWritingOn(day))

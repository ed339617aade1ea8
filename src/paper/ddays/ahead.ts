// A D-day that stands on every day does so on pages that are not in sight. What becomes of it there is told.
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { dayOfStamp } from '../../core/calendar/local-dates.ts'
import { ddayName, ddayRepeatRule, ddayShowsOnDays, MAX_DDAYS, savedDDayOf } from '../../core/ddays/ddays.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DayKey, DDay } from '../../core/records/types.ts'
import { dayWithWeekday } from '../../core/texts/dates.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { openedDayOf, plannerStore } from '../../store/planner-store.ts'
import { undoAction } from '../../ui/overlays/toast.ts'
import { taskToast } from '../tasks/task-toast.ts'

/** Later days are opened with what stands on these. */
const DAYS_AHEAD = 7

/** The days from today on where it is to stand by itself, as they are once they are opened. */
function daysAhead(saved: DDay) {
  if (!ddayShowsOnDays(saved)) return []
  const [planner, today] = [plannerStore.getState(), todayKey()]
  const last = ddayRepeatRule(saved) ? null : dayOfStamp(saved.date)
  return Array.from({ length: DAYS_AHEAD }, (_, n) => addDaysToKey(today, n))
    .filter((day) => last === null || day <= last)
    .map((day) => {
      const ddays = openedDayOf(planner, day, today)?.ddays ?? []
      return { day, ddays, hasIt: ddays.some(({ source }) => source === saved.id) }
    })
}

/** Right after the step that it tells of. The one that is to go can go from all days. */
function tellOfDays(message: string, toGo: DDay | undefined, onGone = () => {}): void {
  const run = () => removeSavedDDay(toGo!.id) && onGone()
  const action = toGo && { label: ddayText('removeNamed', { name: ddayName(toGo) }), run }
  const notice = plannerStore.pushNotice({ level: 'info', message, ...(action && { action }) })
  const stop = undoAction().onGone(() => {
    stop()
    plannerStore.dismissNotice(notice)
  })
}

/** Others may have taken its room. */
function fullDayFor(saved: DDay) {
  const full = daysAhead(saved).find(({ ddays, hasIt }) => !hasIt && ddays.length >= MAX_DDAYS)
  if (!full) return null
  const names = { name: ddayName(saved), join: full.ddays.map(ddayName).join(', ') }
  return { ...full, said: ddayText('noRoomAhead', { ...names, date: dayWithWeekday(full.day), n: MAX_DDAYS }) }
}

/** For one that was just made on that day, such as where another was taken off to make room: on the next ones that still stands. */
export function tellFullDays(day: DayKey, id: string): void {
  const { data, day: dayOf } = plannerStore.getState()
  const { ddays } = dayOf(day)
  const copy = ddays.find((each) => each.id === id)
  const saved = copy && savedDDayOf(data, copy)
  const full = saved && fullDayFor(saved)
  if (!full) return
  const here = new Set(ddays.map(({ source }) => source))
  const notHere = full.ddays.filter(({ source }) => !here.has(source)).flatMap((each) => savedDDayOf(data, each) ?? [])
  // The next one in the list may take that room.
  tellOfDays(full.said, notHere[0], () => tellFullDays(day, id))
}

/** For whoever has the list before them. Null where it stands on each day on which it should. */
export function fullDayText(id: string): string | null {
  const saved = plannerStore.getState().data.prefs.ddays.find((dday) => dday.id === id)
  return (saved && fullDayFor(saved)?.said) ?? null
}

/** Takes a D-day off this day only. Whoever has mistyped it means all days. */
export function detachDDay(day: DayKey, dday: DDay): void {
  const saved = savedDDayOf(plannerStore.getState().data, dday)
  plannerStore.removeDDay(dday.id, day)
  if (saved && daysAhead(saved).some(({ hasIt }) => hasIt))
    tellOfDays(ddayText('staysAhead', { name: ddayName(saved) }), saved)
}

/** From the list, and with it from the days where it stands by itself. */
export function removeSavedDDay(id: string): boolean {
  const removed = plannerStore.getState().data.prefs.ddays.find((dday) => dday.id === id)
  if (!removed) return false
  plannerStore.removeLibraryDDay(id)
  taskToast(plannerStore, ddayText('removed', { name: ddayName(removed) }), { undo: true, glyph: 'flag' })
  return true
}

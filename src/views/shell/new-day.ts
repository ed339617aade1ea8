// A window that was left open overnight: when its owner comes back, it goes on to the new day.
import { getBridge } from '../../bridge/current.ts'
import { sameJson } from '../../core/base/same.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { bookHasDay } from '../../core/calendar/period.ts'
import { isSkipped } from '../../core/page-plan/hidden-days.ts'
import { dayHasWriting } from '../../core/page-plan/written-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { nowLineMinutes } from '../../paper/ruling/now-line.tsx'
import {
  activePlanner,
  applyPosition,
  currentPos,
  navStore,
  setOtherDay,
  setTodayNotice,
} from '../../store/nav/nav-store.ts'
import { clampPositionToBook, todayKey, todayPositionOf } from '../../store/nav/moves.ts'
import { goToday } from '../../store/nav/open.ts'
import { positionKey } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { isInUse } from '../../ui/input/focus.ts'
import { HAND_MS, openUnasked } from '../../ui/input/unasked-page.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { editStore } from '../../ui/state/editing.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'

/** Today, and the day before while its timetable still runs: whoever works at night goes on writing there. */
function daysOfNow(): readonly DayKey[] {
  const today = todayKey()
  const before = addDaysToKey(today, -1)
  return nowLineMinutes(before, new Date(), getTimetableClock()) === null ? [today] : [today, before]
}

/**
 * Only from a page that was of a day of now and is none any more, and never while something is being done there. The press that brings the
 * window to the front is for the page that was seen: that stays until its owner comes back once more.
 */
export function followToday(): () => void {
  /** When the page was opened, or last seen. */
  let seen = daysOfNow()
  let timer: ReturnType<typeof setTimeout>
  const turn = () => {
    const [before, now] = [seen, daysOfNow()]
    if (sameJson(now, before) || editStore.getState().key !== null || isInUse()) return
    const open = () => {
      seen = now
      const at = currentPos()
      // Nobody has asked for yesterday: a week that lies open leads to today's page again.
      if (at.kind === 'weekly' && before.includes(at.day)) applyPosition({ ...at, day: todayKey() })
      const isOver = before.some(shows) && !now.some((day) => bookHasDay(activePlanner(), day) && shows(day))
      // Also where it leads nowhere: that tells of a planner that is over.
      if (isOver) goToday()
      return isOver
    }
    void openUnasked(open).then((isLeft) => isLeft && (seen = before))
  }
  const comeBack = () => {
    clearTimeout(timer)
    timer = setTimeout(turn, HAND_MS)
  }
  const stay = () => clearTimeout(timer)
  const onPress = (press: PointerEvent) => isForPage(press) && stay()
  addEventListener('focus', comeBack)
  addEventListener('pointerdown', onPress, true)
  const stops = [
    navStore.subscribe(() => void (seen = daysOfNow())),
    getBridge().app?.onResume(comeBack),
    lockStateStore.subscribe(({ locked }) => locked || comeBack()),
    stay,
    () => removeEventListener('focus', comeBack),
    () => removeEventListener('pointerdown', onPress, true),
  ]
  return () => stops.forEach((stop) => stop?.())
}

/** Whether the page of that day lies open, perhaps beside the one where somebody has written last, or behind a folded window. */
function shows(day: DayKey): boolean {
  const key = positionKey(todayPositionOf(currentPos(), activePlanner(), day))
  return document.querySelector(`[data-page-pos^="${key}"]:not([inert]:not(main) *)`) !== null
}

/** What answers a press on paper shows that by the pointer. */
const isForPage = ({ button, target }: PointerEvent): boolean =>
  (target as Element).closest('[data-page-pos]') !== null &&
  (button !== 0 || getComputedStyle(target as Element).cursor !== 'auto')

/** Told of once: a timetable that begins in the evening runs through the whole next day. */
let toldNight: DayKey | null = null

/** Where today, or a day that was pressed, cannot be shown, or where today opens while last night's sheet still runs, a notice says so. */
export function tellOfOtherDays(): () => void {
  const tell = async (asked: DayKey, shown: DayKey) => (await import('./other-day.ts')).tellOfOtherDay(asked, shown)
  const stops = [
    setOtherDay(tell),
    setTodayNotice(async ({ kind, day }) => {
      const today = todayKey()
      if (kind !== 'daily') return
      if (day === today) {
        const running = daysOfNow()[1]
        if (!running || running === toldNight || !isWritten(running)) return
        toldNight = running
        return tell(running, today)
      }
      if (isSkipped(plannerStore.getState().data, today)) return tell(today, day)
      const { firstTodayNotice } = await import('../../store/nav/today-notice.ts')
      const notice = firstTodayNotice(day)
      if (notice !== null) showInfo(notice)
    }),
  ]
  return () => stops.forEach((stop) => stop())
}

function isWritten(day: DayKey): boolean {
  const page = clampPositionToBook({ kind: 'daily', day, week: day, front: null }, activePlanner())
  return page.day === day && dayHasWriting(plannerStore.getState().data, day)
}

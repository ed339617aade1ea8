// A window that was left open overnight: when its owner comes back, it goes on to the new day.
import { getBridge } from '../../bridge/current.ts'
import { isSkipped } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { activePlanner, currentPos, navStore, setOtherDay, setTodayNotice } from '../../store/nav/nav-store.ts'
import { todayKey, todayPositionOf } from '../../store/nav/moves.ts'
import { goToday } from '../../store/nav/open.ts'
import { positionKey } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { isInUse } from '../../ui/input/focus.ts'
import { HAND_MS, openUnasked } from '../../ui/input/unasked-page.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { editStore } from '../../ui/state/editing.ts'

/**
 * Only from the page that was today's, and never while something is being done there. The press that brings the window to the front is for the
 * page that was seen: that stays until its owner comes back once more.
 */
export function followToday(): () => void {
  /** When the page was opened, or the last day on which it was seen as today's. */
  let seen = todayKey()
  let timer: ReturnType<typeof setTimeout>
  const turn = () => {
    const [before, today] = [seen, todayKey()]
    if (today === before || editStore.getState().key !== null || isInUse()) return
    const open = () => {
      seen = today
      const wasToday = shows(before)
      // Also where it leads nowhere: that tells of a planner that is over.
      if (wasToday) goToday()
      return wasToday
    }
    void openUnasked(open, () => void (seen = before))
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
    navStore.subscribe(() => void (seen = todayKey())),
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

/** Where going to today, or to a day that was pressed, cannot show it, the reason comes as a notice. */
export function tellOfOtherDays(): () => void {
  const tell = async (asked: DayKey, shown: DayKey) => (await import('./other-day.ts')).tellOfOtherDay(asked, shown)
  const stops = [
    setOtherDay(tell),
    setTodayNotice(async ({ kind, day }) => {
      const today = todayKey()
      if (kind !== 'daily' || day === today) return
      if (isSkipped(plannerStore.getState().data, today)) return tell(today, day)
      const { firstTodayNotice } = await import('../../store/nav/today-notice.ts')
      const notice = firstTodayNotice(day)
      if (notice !== null) showInfo(notice)
    }),
  ]
  return () => stops.forEach((stop) => stop())
}

// A window that was left open overnight: when its owner comes back, it goes on to the new day.
import { setTodayNotice, currentPos } from '../../store/nav/nav-store.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { goToday } from '../../store/nav/open.ts'
import { weekOf } from '../../store/nav/position.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { editStore } from '../../ui/state/editing.ts'

/** Only from the page that was today's, and never while something is being written. */
export function followToday(): () => void {
  let today = todayKey()
  const onFocus = () => {
    const before = today
    today = todayKey()
    if (today === before || editStore.getState().key !== null) return
    const { kind, day, week, front } = currentPos()
    if (front === null && (kind === 'weekly' ? week === weekOf(before) : day === before)) goToday()
  }
  addEventListener('focus', onFocus)
  return () => removeEventListener('focus', onFocus)
}

/** Where going to today cannot show today, the reason comes as a notice. */
export function showTodayNotice(): () => void {
  setTodayNotice(async ({ kind, day }) => {
    if (kind !== 'daily' || day === todayKey()) return
    const { firstTodayNotice } = await import('../../store/nav/today-notice.ts')
    const notice = firstTodayNotice(day)
    if (notice !== null) showInfo(notice)
  })
  return () => setTodayNotice(null)
}

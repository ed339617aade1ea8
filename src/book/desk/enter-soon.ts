// The way to the desk from a menu: from a page that cannot tilt it leads over the day's page.
import { navStore } from '../../store/nav/nav-store.ts'
import { openDay } from '../../store/nav/open.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { deskTilt } from './tilt.ts'

const RETRY = { everyMs: 120, times: 12 }

export function enterDeskSoon(): 'now' | 'after' | 'no' {
  if (deskTilt.enter()) return 'now'
  const { day, front } = navStore.getState()
  if (!front && sharedStore.getState().kind !== 'monthly') return 'no'
  openDay(day)
  const retry = (left: number) => {
    if (left > 0) setTimeout(() => deskTilt.enter() || retry(left - 1), RETRY.everyMs)
  }
  retry(RETRY.times)
  return 'after'
}

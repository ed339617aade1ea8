// Partners' plans in the planner window. Nearly nobody has one, so all but this waits for a link or for such a planner.
import { getBridge } from '../../bridge/current.ts'
import { isPlanLink } from '../../core/partner/links.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { guardPartnerTasks } from '../../paper/tasks/partner-tasks.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { hasOlderLinks } from '../../store/partner/device.ts'
import { planLinks } from '../../store/partner/plan-links.ts'
import { sharedSettingsStore } from '../../store/shared/settings.ts'
import { openedForPartnerLink } from '../../store/tours/tutorial-flags.ts'
import { holdForPlan } from './flow-store.ts'

const LAUNCH_HOLD_MS = 20_000

/** The id of a plan's planner is derived from its code. */
export const mayBePartners = ({ id, isSample }: BookEntry): boolean => !isSample && id[14] === '5'

const failed = (error: unknown) => console.error('[partner] failed', error)

/** From before anything is drawn, or the first run would begin. */
const endLaunchHold = openedForPartnerLink() ? holdForPlan() : () => {}

export function servePartnerPlans(): () => void {
  const { addLinks, snap } = getBridge()
  if (snap.active) return () => {}
  setTimeout(endLaunchHold, LAUNCH_HOLD_MS)

  function receive(link: string): void {
    if (!isPlanLink(link)) return
    const release = holdForPlan()
    endLaunchHold()
    import('./receive.ts')
      .then(({ receivePlanLink }) => receivePlanLink(link))
      .catch(failed)
      .finally(release)
  }

  let polling = false
  function pollOnceNeeded(): void {
    const { status, library } = plannerStore.getState()
    const hasLinks = planLinks().size > 0 || hasOlderLinks()
    if (polling || status !== 'ready' || !(hasLinks || library.books.some(mayBePartners))) return
    polling = true
    import('./polling.ts').then(({ startPartnerPolling }) => startPartnerPolling()).catch(failed)
  }

  pollOnceNeeded()
  const stops = [
    plannerStore.subscribe((now, before) => {
      if (now.library !== before.library || now.status !== before.status) pollOnceNeeded()
    }),
    sharedSettingsStore.subscribe(pollOnceNeeded),
    addLinks?.on(receive),
    guardPartnerTasks(
      (page) => void import('./open-page.ts').then(({ openPartnerPage }) => openPartnerPage(page)).catch(failed),
    ),
  ]
  return () => stops.forEach((stop) => stop?.())
}

// Tells the usage statistics what only the shell knows: which view is looked at, and the id that synced devices share.
import { plannerPickerStore } from '../../book/shelf/planner-picker.ts'
import { usageCount, usageFirstUse, usageStage, usageView } from '../../core/usage/usage.ts'
import { setStatsUserIdProvider } from '../../online/usage/identity.ts'
import { startTracking } from '../../online/usage/tracking.ts'
import { shownInsert } from '../../store/nav/shown-insert.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { currentSyncController } from '../../sync/hooks.ts'
import { galleryListOpen, galleryOpenStore } from '../../ui/state/gallery.ts'

/**
 * Reports which view is in front and which inserts get opened, from the moment startCounting is
 * called until the function it returns is called. One check reads all the stores afresh and runs
 * on a change in any of them, comparing with what the last check saw.
 */
const VIEWS = { daily: 'day', weekly: 'week', monthly: 'month' }

/** Answers what ends it. */
export function startCounting(): () => void {
  setStatsUserIdProvider((epoch) => currentSyncController()?.statsUserId(epoch) ?? null)
  const stops = [startTracking(), startUsageNav()]
  return () => stops.forEach((stop) => stop())
}

function startUsageNav(): () => void {
  let inGallery = galleryListOpen()
  let lastInsert: string | null = null
  function check(): void {
    // Counts only the step from closed to open. A gallery that is already open at the start is not
    // counted.
    if (galleryListOpen() && !inGallery) {
      usageStage('gallery', 'open')
      usageFirstUse('gallery')
    }
    inGallery = galleryListOpen()
    usageView(inGallery ? 'gallery' : plannerPickerStore.getState().open ? 'shelf' : VIEWS[sharedStore.getState().kind])
    const insert = shownInsert()
    // Store changes while the same page stays open count once. Closing the insert resets
    // lastInsert to null, so reopening that page counts again.
    if (insert?.page && insert.page !== lastInsert) usageCount(`insert.open/${insert.kind}`)
    lastInsert = insert?.page ?? null
  }
  // Reports the view that is open at the start, before any store changes.
  check()
  const stops = [navStore, sharedStore, galleryOpenStore, plannerPickerStore].map((store) => store.subscribe(check))
  return () => stops.forEach((stop) => stop())
}

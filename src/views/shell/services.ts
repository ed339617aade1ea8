// What runs for as long as the planner window shows its shell. A service lies with its subject and is one line here.
import { getBridge } from '../../bridge/current.ts'
import { followNewsTurns } from '../../online/news/turns.ts'
import { servePartnerPlans } from '../../online/partner/service.ts'
import { followCovers } from '../../paper/cover/pictures/service.ts'
import { closePicker } from '../../book/shelf/planner-picker.ts'
import { onBookmarkJump } from '../../paper/bookmarks/state.ts'
import { scopeTyping } from '../../paper/fields/typing-steps.ts'
import { followPens } from '../../paper/pens/follow-pens.ts'
import { installInkListeners } from '../../paper/ink/listeners.ts'
import { servePhotos } from '../../paper/photos/service.ts'
import { startReminders } from '../../paper/reminders/service.ts'
import { watchRetyping } from '../../paper/repeats/retyping.ts'
import { writeRepeats } from '../../paper/repeats/service.ts'
import { serveStickerBook } from '../../paper/stickers/service.ts'
import { startSharing } from '../../paper/tasks/sharing/service.ts'
import { installVersionHistoryMenu } from '../../paper/tools/version-history.ts'
import { followPrintCollect } from '../../print/collect.ts'
import { saveBeforeClosing } from '../../store/files/closing.ts'
import { startRedateJournal } from '../../store/journal/keeper.ts'
import { startNavSync, startWeeklyLookGuard } from '../../store/nav/sync.ts'
import { watchAppReady } from '../../store/shared/app-ready.ts'
import { featureOn } from '../../store/shared/features.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { followSharedSettings } from '../../store/shared/settings.ts'
import { holdPenListeners } from '../../ui/input/pen-mode.ts'
import { closeGalleryWithPlanner } from '../../ui/state/gallery.ts'
import { paperToolsMirror } from '../../ui/state/paper-tools.ts'
import { listenCommands } from '../commands/listen.ts'
import { followShelf } from '../keys/shelf.ts'
import { followMorph } from '../main/chrome/morph.ts'
import { followSpreadWish, startSpreadMemoLink } from '../main/spread/spread-link.ts'
import { installWheelTurns } from '../keys/navigation.ts'
import { installShortcuts } from '../keys/shortcuts.ts'
import { startLockWiring } from '../lock/lock-wiring.ts'
import { startHostDrawings } from './host-questions.tsx'
import { followToday, showTodayNotice } from './new-day.ts'
import { startUsageStats } from './usage.ts'

/** Starts a service and answers what stops it, unless it runs for as long as the window. */
type Service = () => (() => void) | void

const services: readonly Service[] = [
  saveBeforeClosing,
  listenCommands,
  startHostDrawings,
  startReminders,
  startSharing,
  startLockWiring,
  scopeTyping,
  writeRepeats,
  watchRetyping,
  linkCalendar,
  showTodayNotice,
  startNavSync,
  startRedateJournal,
  followPens,
  followCovers,
  followSharedSettings,
  holdPenListeners,
  installInkListeners,
  paperToolsMirror,
  whenIdle(async () => (await import('../../paper/ledger/tools/mirror.ts')).ledgerToolsMirror),
  startWeeklyLookGuard,
  publishMirror,
  followMorph,
  followSpreadWish,
  startSpreadMemoLink,
  followShelf,
  closeGalleryWithPlanner,
  () => onBookmarkJump(closePicker),
  followToday,
  installShortcuts,
  installWheelTurns,
  installVersionHistoryMenu,
  serveStickerBook,
  servePhotos,
  followPrintCollect,
  servePartnerPlans,
  followNewsTurns,
  startUsageStats,
  linkDeskPads,
  watchAppReady,
]

function linkDeskPads(): ReturnType<Service> {
  if (getBridge().deskpads)
    return whenIdle(async () => (await import('../../paper/pads/desktop/link.ts')).startDeskPadsLink)()
}

function linkCalendar(): ReturnType<Service> {
  if (featureOn('deviceCalendar'))
    return whenIdle(async () => (await import('../../paper/calendar-link/service.ts')).startDeviceCalendarLink)()
}

/** A row for a service that the first page does not need: its code is fetched once the window is idle. */
export function whenIdle(load: () => Promise<Service>): Service {
  return () => {
    let stop: ReturnType<Service>
    let stopped = false
    const waiting = requestIdleCallback(
      () =>
        void load()
          .then((start) => void (stop = stopped ? undefined : start()))
          .catch((error: unknown) => console.error('[shell] a late service did not start', error)),
      { timeout: 2000 },
    )
    return () => {
      stopped = true
      cancelIdleCallback(waiting)
      if (stop) stop()
    }
  }
}

/** Starts them in order and answers what stops them all. One that fails does not keep the others from running. */
export function startServices(): () => void {
  const stops = services.flatMap((start) => {
    try {
      return start() ?? []
    } catch (error) {
      console.error(`[shell] ${start.name} did not start`, error)
      return []
    }
  })
  return () => {
    for (const stop of stops.reverse()) stop()
  }
}

// What runs for as long as the planner window shows its shell. A service lies with its subject and is one line here.
import { getBridge } from '../../bridge/current.ts'
import { leftOut } from '../../bridge/left-out.ts'
import { servePartnerPlans } from '../../online/partner/service.ts'
import { closePicker } from '../../book/shelf/planner-picker.ts'
import { onBookmarkJump } from '../../paper/bookmarks/state.ts'
import { endEditWithPlanner } from '../../paper/fields/leaving.ts'
import { followTab } from '../../paper/fields/reading-order.ts'
import { saveWhileTyping, scopeTyping } from '../../paper/fields/typing-steps.ts'
import { followPens } from '../../paper/pens/follow-pens.ts'
import { installInkListeners } from '../../paper/ink/listeners.ts'
import { showReminders } from '../../paper/reminders/state.ts'
import { writeRepeats } from '../../paper/repeats/service.ts'
import { followDayOfWeek } from '../../paper/weekly/last-day.ts'
import { saveBeforeClosing, setLettersArrive } from '../../store/files/closing.ts'
import { startNavSync, startWeeklyLookGuard } from '../../store/nav/sync.ts'
import { watchAppReady, whenAppReady } from '../../store/shared/app-ready.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { featureOn } from '../../store/shared/features.ts'
import { sendMirror } from '../../store/shared/send-mirror.ts'
import { followSharedSettings, sharedSettingsStore } from '../../store/shared/settings.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { bringPages, inputArrives } from '../../ui/input/gate.ts'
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
import { closeWithPage } from './close-with-page.ts'
import { followToday, tellOfOtherDays } from './new-day.ts'
import { syncPaletteHold } from './palette-hold.ts'

/** Starts a service and answers what stops it, unless it runs for as long as the window. */
type Service = () => (() => void) | void

/**
 * They start from top to bottom and stop from bottom to top. Some rows are made by calls to
 * afterFirstPage and whenIdle while the module loads, which works because both are function
 * declarations. As constants further down they would not exist yet at this point.
 */
const services: readonly Service[] = [
  saveBeforeClosing,
  () => setLettersArrive(inputArrives),
  listenCommands,
  afterFirstPage(async () => (await import('./host-questions.tsx')).startHostDrawings),
  showReminders,
  afterFirstPage(async () => (await import('../../paper/reminders/service.ts')).startReminders),
  // It goes through every day of the planner, and reads the others.
  afterFirstPage(async () => (await import('../../paper/tasks/sharing/service.ts')).startSharing),
  startLockWiring,
  scopeTyping,
  saveWhileTyping,
  endEditWithPlanner,
  closeWithPage,
  afterFirstPage(async () => (await import('../../paper/gestures/let-go.ts')).letGoWithPlanner),
  // It names what it brings back, which is nothing for the cover of a lock.
  afterFirstPage(
    async () => (await import('../../paper/timetable/cut-notes.ts')).bringBackCutNotes,
    () => whenStarted().then(whenAppReady),
  ),
  () => bringPages({ isComing: plannerStore.changesPlanner }),
  writeRepeats,
  afterFirstPage(async () => (await import('../../paper/repeats/retyping.ts')).watchRetyping),
  linkCalendar,
  tellOfOtherDays,
  afterFirstPage(async () => (await import('./ended-planner.ts')).followEndedPlanner),
  tellAfterCrashes,
  startNavSync,
  afterFirstPage(async () => (await import('../../store/journal/keeper.ts')).startRedateJournal),
  afterFirstPage(async () => (await import('../../paper/tools/show-restored.ts')).showWhatIsRestored),
  followPens,
  afterFirstPage(async () => (await import('../../paper/pens/pen-question.ts')).askAnew),
  afterFirstPage(async () => (await import('../../paper/cover/pictures/service.ts')).followCovers),
  followSharedFile,
  afterFirstPage(async () => () => void tellDamagedSettings()),
  holdPenListeners,
  installInkListeners,
  paperToolsMirror,
  syncPaletteHold,
  whenIdle(async () => (await import('../../paper/ledger/tools/mirror.ts')).ledgerToolsMirror),
  startWeeklyLookGuard,
  mirrorPlanner,
  followMorph,
  followSpreadWish,
  startSpreadMemoLink,
  followShelf,
  closeGalleryWithPlanner,
  () => onBookmarkJump(closePicker),
  followToday,
  followTab,
  followDayOfWeek,
  afterFirstPage(async () => (await import('../../paper/fields/pasted-lines.ts')).followPastes),
  installShortcuts,
  installWheelTurns,
  afterFirstPage(async () => (await import('../../paper/tools/version-history.ts')).installVersionHistoryMenu),
  afterFirstPage(async () => (await import('../../paper/stickers/service.ts')).serveStickerBook),
  afterFirstPage(async () => (await import('../../paper/photos/service.ts')).servePhotos),
  afterFirstPage(async () => (await import('../../print/collect.ts')).followPrintCollect),
  afterFirstPage(async () => (await import('../main/open-page-name.ts')).followOpenPage),
  servePartnerPlans,
  afterFirstPage(async () => (await import('../../online/news/turns.ts')).followNewsTurns),
  afterFirstPage(async () => (await import('./usage.ts')).startUsageStats),
  linkDeskPads,
  watchAppReady,
]

/**
 * Whether the file could be read is known only once following it has begun, so the question comes
 * after that promise. The words of the notice are fetched only when they are needed. It answers
 * nothing, so it cannot be stopped.
 */
function followSharedFile(): void {
  void followSharedSettings().then(async () => {
    if (!sharedSettingsStore.getState().unreadable) return
    const { sharedNotice } = await import('../../store/files/load-notice.ts')
    plannerStore.pushNotice(sharedNotice())
  })
}

/**
 * It answers a promise, which is no way to stop a service. Its row therefore wraps it and drops
 * the answer, or afterFirstPage would keep the promise and try to call it on closing.
 */
async function tellDamagedSettings(): Promise<void> {
  if (!(await getBridge().storage.settingsDamaged())) return
  const { settingsNotice } = await import('../../store/files/load-notice.ts')
  plannerStore.pushNotice(settingsNotice())
}

/**
 * sendMirror starts at once and is handed a promise for the counting, whose code is fetched only
 * after the start. The mirror thus does not wait for that code to begin.
 */
function mirrorPlanner(): ReturnType<Service> {
  return sendMirror(whenStarted().then(async () => (await import('../../store/shared/publish-mirror.ts')).mirrorCounts))
}

/**
 * whenIdle makes a service, and the second pair of brackets starts it, so its stop is passed on.
 * Where the bridge has no desk pads nothing is fetched and there is nothing to stop.
 */
function linkDeskPads(): ReturnType<Service> {
  if (getBridge().deskpads)
    return whenIdle(async () => (await import('../../paper/pads/desktop/link.ts')).startDeskPadsLink)()
}

/**
 * The feature is asked for when the services start and not while the module loads, which is why
 * this is a function and not a plain whenIdle row.
 */
function linkCalendar(): ReturnType<Service> {
  if (featureOn('deviceCalendar'))
    return whenIdle(async () => (await import('../../paper/calendar-link/service.ts')).startDeviceCalendarLink)()
}

/**
 * The list is read at the start and bound to the late service, which takes no arguments of its
 * own. An empty list fetches no code.
 */
function tellAfterCrashes(): ReturnType<Service> {
  const out = leftOut()
  if (out.length > 0) return afterFirstPage(async () => (await import('./left-out.ts')).tellLeftOut.bind(null, out))()
}

/** A row for a service that the first page does not need: it starts right behind that page. */
function afterFirstPage(load: () => Promise<Service>, wait: () => Promise<unknown> = whenStarted): Service {
  // The stop is handed out before the service exists, so it has to work at either time. Called
  // early, it sets the flag, and the code that arrives later is not started. Called late, it
  // passes the call on to the service's own stop, if that gave one.
  return () => {
    let stop: ReturnType<Service>
    let stopped = false
    // One catch covers the waiting, the fetching and the start itself. startServices cannot do it,
    // as its try block has long been left by the time one of these fails.
    wait()
      .then(load)
      .then((start) => void (stop = stopped ? undefined : start()))
      .catch((error: unknown) => console.error('[shell] a late service did not start', error))
    return () => {
      stopped = true
      if (stop) stop()
    }
  }
}

/** A row for a service that nobody waits for: its code is fetched once the window is idle. */
export function whenIdle(load: () => Promise<Service>): Service {
  // A busy window might not be idle for long, so after 2000 ms the callback is due all the same.
  // That time begins only after whenStarted, since the function is passed on and not called here.
  const idle = () => new Promise((done) => requestIdleCallback(done, { timeout: 2000 }))
  return afterFirstPage(load, () => whenStarted().then(idle))
}

/** Starts them in order and answers what stops them all. One that fails does not keep the others from running. */
export function startServices(): () => void {
  // A service without a stop answers an empty list, which flatMap drops, so what is left are
  // functions that can be called. The same goes for one that throws.
  const stops = services.flatMap((start) => {
    try {
      return start() ?? []
    } catch (error) {
      console.error(`[shell] ${start.name} did not start`, error)
      return []
    }
  })
  return () => {
    // The last one started stops first, so a service can still count on those above it while it
    // ends.
    for (const stop of stops.reverse()) stop()
  }
}

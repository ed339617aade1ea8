// The bridge of the phone app. There is no host process: every service is an object in this page, over the shell's components.
import { HOUR_MS } from '../../core/base/waits.ts'
import type { Bridge } from '../../bridge/contract.ts'
import { readLanguageChoice, storeLanguageChoice, systemLanguages } from '../../bridge/language.ts'
import { currentLanguage, translate } from '../../core/texts/translate.ts'
import { AppSettings } from '../../services/data/app-settings.ts'
import { PendingWork } from '../../services/data/pending.ts'
import { PlannerFiles } from '../../services/data/planners.ts'
import { UndoJournal } from '../../services/data/undo-journal.ts'
import { LinkQueue } from '../../services/links/handed-over.ts'
import { offerPowerSave } from '../../store/device/book3d.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setFeatureFlags } from '../../store/shared/features.ts'
import { followLockSource, whenUnlocked } from '../../store/shared/lock.ts'
import { openWidgetLink } from '../widgets/open-link.ts'
import { refreshWidgets } from '../widgets/refresh.ts'
import { isPlanLink, onAppUrlOpen } from './app-links.ts'
import { phoneCalendar } from './calendar.ts'
import { answerOf, logAs, pageClock, send } from './calls.ts'
import { checkText as check } from './check.ts'
import { nativeFileApi } from './files.ts'
import { phoneHaptics } from './haptics.ts'
import { phoneAppLock } from './lock.ts'
import { oneWindow } from './one-window.ts'
import { phoneNews, phonePartner, phoneUsage } from './online.ts'
import { QuillmoorNative, QuillmoorWidgets } from './plugins.ts'
import { trackPressed } from './pressed.ts'
import { phoneLinks } from './previews.ts'
import { phonePrint } from './print.ts'
import { phoneReminders } from './reminders.ts'
import { phoneQrScanner, stopAllScans } from './scanner.ts'
import { phoneClipboard, phoneShare } from './sharing.ts'
import { appInfoOf, openWindowsOutside, phoneShell } from './shell.ts'
import { ensureFolders, phoneStorage } from './storage.ts'
import { phoneSync } from './sync.ts'
import { mirrorSafeArea, phoneApp, phoneKeyboard, phoneNetwork, phoneSystem } from './system.ts'

/**
 * Counted from the start of the page, so a reload begins the six hours anew, after the backup that
 * each start makes at once.
 */
const BACKUP_EVERY_MS = 6 * HOUR_MS

/** Rejects when the shell does not say where the planners lie. */
export async function createPhoneBridge(): Promise<Bridge> {
  mirrorSafeArea()
  trackPressed()
  // Nearly all below needs this answer, so a call that fails here rejects the whole start instead
  // of being swallowed as `send` and `answerOf` do.
  const info = await QuillmoorNative.info()
  if (!info?.filesDir) throw new Error('the app has no folder')
  // Either sign is enough: a debug build, or an app id that ends in ".qa". `String` keeps an
  // absent id from throwing.
  const qaBuild = info.debug === true || String(info.appId).endsWith('.qa')
  if (qaBuild) setFeatureFlags(true, { hold: ['deviceCalendar'] })
  offerPowerSave(() => QuillmoorNative.powerSave())
  openWindowsOutside()

  // The folder serves only to spell out full paths; the calls to the shell pass paths relative to
  // it.
  const files = nativeFileApi(QuillmoorNative, info.filesDir)
  const pending = new PendingWork()
  const print = phonePrint()
  // The three do not depend on each other and run side by side, but all must be done before the
  // services below are built. If settings or folders fail, the start fails; a shell without a lock
  // only leaves `lock` undefined.
  const [settings, lock] = await Promise.all([
    AppSettings.load(files, pending),
    phoneAppLock(() => {
      // Runs each time the lock goes from open to locked. That includes the first status, so it
      // can be called before this `await` is over; `print` must therefore exist already.
      stopAllScans()
      print.cancel()
    }),
    ensureFolders(files),
  ])
  const fileParts = { files, pending, check, now: pageClock.now }
  const planners = new PlannerFiles(fileParts)
  // The start does not wait for it; the first write does.
  const backUp = () => void planners.backups.backupNow().catch(logAs('[backup] failed'))
  backUp()
  pageClock.every(BACKUP_EVERY_MS, backUp)

  const app = phoneApp(info.sdkInt)
  const reminders = phoneReminders()
  const storage = phoneStorage(planners, fileParts, settings)
  const { deleteBook } = storage
  // The former method is taken out first, or this one would call itself. The empty list replaces
  // the book's reminders only once the deletion has succeeded; a failed one rejects and leaves
  // them alone. The caller waits for the deletion, not for the reminders.
  storage.deleteBook = (id) => deleteBook(id).then(() => send(reminders.schedule(id, [])))
  refreshWidgets({ storage, app, plugin: QuillmoorWidgets })

  // The link that started the app comes before the view follows the lock.
  followLockSource(lock)
  const planLinks = new LinkQueue()
  void onAppUrlOpen((link) => {
    // Links to /add/ or /plan/ on the product's site wait until the app is unlocked before they
    // join the queue. Any other link goes on at once, locked or not.
    if (isPlanLink(link)) void whenUnlocked().then(() => planLinks.add(link))
    else openWidgetLink(link, QuillmoorWidgets)
  })

  const facts = appInfoOf(info)
  const online = { info, app, settings, files }
  return {
    kind: 'phone',
    platform: 'android',
    version: facts.version,
    qaBuild,
    ...(info.debug && { qa: info.qa ?? '' }),
    storage,
    undoJournal: new UndoJournal(files, pending, check),
    ...oneWindow(settings),
    language: phoneLanguage(pending),
    updates: {
      check: async () => {},
      install: async () => {},
      // The one state is told during the call itself. Nothing follows it, so there is nothing to
      // unsubscribe from.
      onStatus(listener) {
        listener({ state: 'disabled', reason: translate('Google Play 에서 업데이트해요') })
        return () => {}
      },
    },
    snap: { active: false, list() {}, ready() {} },
    shell: { ...phoneShell(facts, planners), ...phoneUsage(online) },
    sync: phoneSync(files, pending, info),
    addLinks: {
      // The queue exists before any listener does, because the link that started the app may come
      // before the view asks for it. Unsubscribing sets the receiver to null and leaves the queue
      // itself in place.
      on(listener) {
        planLinks.deliverTo(listener)
        return () => planLinks.deliverTo(null)
      },
    },
    clipboard: phoneClipboard,
    links: phoneLinks(files),
    ...(lock && { lock }),
    reminders,
    print,
    news: phoneNews(online),
    partner: phonePartner(qaBuild),
    haptics: phoneHaptics(),
    app,
    keyboard: phoneKeyboard(),
    system: phoneSystem(),
    network: phoneNetwork(),
    accessibility: {
      // A failed call yields a record without the field, which counts as no screen reader.
      screenReader: async () => (await answerOf(QuillmoorNative.accessibility())).screenReader === true,
    },
    deviceFlags: {
      // Flags without a stored value are left out, so that a reader can tell "never set" from
      // false: asked for a and b with only a stored as false, it answers { a: false }.
      read: async (keys) =>
        Object.fromEntries(keys.map((key) => [key, settings.get(key)]).filter(([, value]) => value !== undefined)),
      write: async (patch) => void (await settings.set(patch)),
    },
    qr: phoneQrScanner(info.debug),
    share: phoneShare,
    calendar: phoneCalendar(),
  }
}

/**
 * Tells the shell the stored choice once at the start and again after each change. The shell's
 * answer is not awaited, and its failure changes nothing here.
 */
function phoneLanguage(pending: PendingWork): Bridge['language'] {
  const tellShell = () => send(QuillmoorNative.setLanguage({ lang: readLanguageChoice() }))
  tellShell()
  return {
    get: async () => ({ choice: readLanguageChoice(), shown: currentLanguage(), system: systemLanguages() }),
    async set(choice) {
      // Storing comes first, since `tellShell` reads the choice back from the store and would
      // otherwise pass on the old one.
      storeLanguageChoice(choice)
      tellShell()
    },
    async restart() {
      // What cannot be saved would go with the page; a notice says why it stays.
      if (!(await plannerStore.saveNow())) return
      // The save may leave file work still under way, and a reload would cut it off; so the page
      // goes only when that work has come to rest.
      await pending.idle()
      location.reload()
    },
  }
}

// The host from start to end, one step a line.
import '../core/texts/english.ts'
import { setLanguage, translate } from '../core/texts/translate.ts'
import { version } from '../core/program/version.ts'
import type { Clock } from '../services/clock.ts'
import { AppSettings } from '../services/data/app-settings.ts'
import { messageOf } from '../core/base/errors.ts'
import { HOUR_MS } from '../core/base/waits.ts'
import { PendingWork } from '../services/data/pending.ts'
import { PlannerFiles } from '../services/data/planners.ts'
import { createHostBridge } from './bridge/calls.ts'
import { ViewWindows } from './bridge/windows.ts'
import { checkText } from './data/check.ts'
import { DataFolder } from './data/folder.ts'
import { removeStaleTemporaries } from './data/write.ts'
import type { Desktop } from './desktop/contract.ts'
import { serveHandedOverLinks } from './links/handed-over.ts'
import { serveLinks } from './links/open.ts'
import { servePreviews } from './links/previews.ts'
import { serveAppLock } from './lock/app-lock.ts'
import { isAppLocked, runWhenUnlocked } from './lock/gate.ts'
import { serveNews } from './online/news.ts'
import { servePartner } from './online/partner.ts'
import { runPingTest, serveUsage } from './online/usage.ts'
import { serveDeskPads } from './pads/serve.ts'
import { runPdfTest } from './print/self-check.ts'
import { servePrint } from './print/serve.ts'
import { serveAppInfo } from './services/app-info.ts'
import { serveBus } from './services/bus.ts'
import { serveClipboard } from './services/clipboard.ts'
import { serveFiles } from './services/files.ts'
import type { Host } from './services/host.ts'
import { languageOfRun, serveLanguage } from './services/language.ts'
import { serveEditMenu, serveMenus } from './services/menus.ts'
import { serveReminders } from './services/reminders.ts'
import { serveSharedState } from './services/shared-state.ts'
import { serveStorage, serveSync } from './services/storage.ts'
import { serveUpdates } from './services/updates.ts'
import { takeSnapshots } from './snap/run.ts'
import { claimInstance, type Instance } from './start/instance.ts'
import { inTime, quitInOrder } from './start/quit.ts'
import { linkFromArgs, pdfTestFolder, readSwitches, snapFolder } from './start/switches.ts'
import { serveComposeWindow } from './windows/compose.ts'
import { needsOnboarding, serveOnboarding } from './windows/onboarding.ts'
import { servePlannerWindow } from './windows/planner.ts'
import { serveReadyThings } from './windows/ready.ts'
import { serveSettingsWindow } from './windows/settings.ts'

/**
 * One backup is made at the start as well, so a program started at 9:00 backs up at 9:00, 15:00
 * and 21:00.
 */
const backupMs = 6 * HOUR_MS
/** From the press to the moment in which the running program hears of it. */
const startTakesMs = 500

export interface HostSurroundings {
  /** The data folder's path. */
  dataFolder: string
  args: readonly string[]
  env: Readonly<Record<string, string | undefined>>
  clock: Clock
  /** From a launcher that has made the folder its own already. */
  claimed?: Instance
  /** Starts the window system once the folder is this program's own. */
  startDesktop(folder: DataFolder): Promise<Desktop>
}

/** Starts everything; ends once the planner window is open. Null when a host runs on this data folder already. */
export async function runHost({
  dataFolder,
  args,
  env,
  clock,
  claimed,
  startDesktop,
}: HostSurroundings): Promise<Desktop | null> {
  const pictures = snapFolder(args)
  const testedPdfs = pdfTestFolder(args)
  // Either folder makes this a trial run: settings are read only, the lock is not served, and the
  // run ends before backups begin or the planner opens.
  const snapshots = pictures !== null || testedPdfs !== null
  const folder = new DataFolder(dataFolder)
  // Nothing in the folder may be changed before it is claimed. Temporary files are cleared only
  // after that, because another host on the same folder might still be writing them.
  const instance = claimed ?? (await claimInstance(folder, args))
  if (!instance) return null
  await removeStaleTemporaries(folder.root, folder.books, folder.undo)

  // Settings and planners share this one record of unfinished writes, so quitting can wait for
  // both at once.
  const pending = new PendingWork()
  const settings = await AppSettings.load(folder.files, pending, { readOnly: snapshots })
  const planners = new PlannerFiles({ files: folder.files, pending, now: clock.now, check: checkText })
  const desktop = await startDesktop(folder)
  const { facts } = desktop.program
  // A trial run gets no system languages, so its result does not depend on the computer's. The
  // language is set before any service is served, because their texts are translated with it.
  const language = languageOfRun(env.QUILLMOOR_LANG, settings.get('language'), snapshots ? [] : facts.languages)
  setLanguage(language)

  const windows = new ViewWindows(desktop)
  // isAppLocked can be handed over before the lock exists: the gate starts open and follows the
  // lock once that is installed.
  const bridge = createHostBridge({ windows: () => windows.all(), snapshots, locked: isAppLocked })
  const host: Host = { desktop, bridge, windows, clock, folder, pending, settings, planners, language, env, snapshots }
  bridge.offer({
    kind: 'desktop',
    platform: facts.platform,
    version,
    qaBuild: false,
    'snap.active': ({ view }) => view === 'snap' || view === 'print',
  })
  serveStorage(host)
  serveSync(host)
  serveAppInfo(host)
  const copiedSecret = serveClipboard(host)
  serveMenus(host)
  const ready = serveReadyThings(host)
  serveFiles(host, ready)
  serveLinks(host)
  servePreviews(host)
  serveReminders(host, ready)
  const shared = serveSharedState(host)
  const bus = serveBus(host)
  const editMenu = serveEditMenu(host)
  // Links pass through the gate and then a queue, so one may be added before a planner window
  // exists.
  const links = serveHandedOverLinks(host)
  // Null in a trial run or where the system has no sign-in. That is why the lock is reached with
  // ?. further down, and the planner then gets no show function.
  const lock = await serveAppLock(host)
  const planner = servePlannerWindow(host, {
    // The clipboard is reached through a window.
    beforeGoing: () => copiedSecret.clear(),
    bus,
    shared,
    attach: editMenu.attach,
    show: lock?.showPlanner,
  })
  const deskPads = serveDeskPads(host, { bus, shared, planner, lock, ready, attach: editMenu.attach })
  const print = servePrint(host, editMenu.attach, ready)
  // Printing is served after the planner window, so its question about breaking off is added to
  // the planner here.
  planner.askBeforeClosing(print.mayBreakOff)
  const saveAll = async () => (await planner.saveAndClose()) === 'closed'
  serveUpdates(host, saveAll)
  serveLanguage(host, saveAll)
  serveSettingsWindow(host, bus)
  serveComposeWindow(host)
  const onboarding = serveOnboarding(host, planner)
  const switches = readSwitches(args)
  const news = serveNews(host)
  servePartner(host)
  const ping = serveUsage(host, switches.usageQa || env.QUILLMOOR_USAGE_QA === '1')
  await desktop.ready?.()
  // Views are served only after the services above have registered their calls, so a page does not
  // ask for one that is not there yet.
  desktop.serveViews(bridge)

  // A trial run stops in this block: it does its one job, ends the program and releases the
  // folder.
  if (snapshots || switches.pingTest) {
    const countFailures = async () => {
      if (pictures !== null) return takeSnapshots(pictures, { desktop, bridge, env })
      if (testedPdfs !== null) return runPdfTest(testedPdfs, host, print)
      return (await runPingTest(ping)) ? 0 : 1
    }
    // A trial that is broken off has failed.
    const brokenOff = new Promise<number>((done) => desktop.on('quitting', () => done(1)))
    const failed = await Promise.race([countFailures(), brokenOff])
    // The exit code only tells success from failure: 3 failures give 1, just as 1 does.
    await desktop.program.end(failed > 0 ? 1 : 0)
    await instance.release()
    return desktop
  }

  keepBackups(host)
  // The order matters: the planner's words are saved first, then the pending writes get their
  // time, and the folder is released last, so no other host can claim it while this one still
  // writes.
  const quit = quitInOrder([
    () => planner.saveAndClose(),
    () => inTime(print.runs.cancel(), clock),
    () => void deskPads?.end(),
    () => inTime(pending.idle(), clock),
    () => desktop.program.end(),
    () => instance.release(),
  ])
  /** Windows that are still coming up cannot open any more, and nothing has failed. */
  let leaves = false
  desktop.on('quitting', async ({ reason }) => {
    // Set before the wait, so that a start arriving meanwhile is turned away. If the planner stays
    // open, it is taken back and the program goes on.
    leaves = true
    // Only the end of the system's session cannot wait for words that the disk does not take.
    if (reason === 'session' || (await planner.saveAndClose()) !== 'stays') await quit()
    else leaves = false
  })
  // No window is left to ask or to keep open, so this goes straight to quitting.
  desktop.on('windowsGone', () => {
    leaves = true
    void quit()
  })
  registerProgram(desktop)

  /** What a start asks for; a tour can only begin in a planner that has loaded. */
  const open = (given: readonly string[]) => {
    // The link is only queued here. It reaches the planner once the app is unlocked and a window
    // listens.
    const link = linkFromArgs(given)
    if (link) links.queueAddLink(link)
    const { tour } = readSwitches(given)
    if (!tour) return
    const { type, payload } = tourMessages[tour]
    // Two waits follow each other: first for the page, then for the unlock. The planner window is
    // looked up only when both are over, so the message goes to the one that is open then.
    planner.whenLoaded(() => runWhenUnlocked(() => bus.tell(windows.of('main'), type, payload)))
  }
  const openAgain = (given: readonly string[]) => {
    const view = windows.of('main') ? 'main' : 'onboarding'
    // A program that is leaving, or has neither of the two windows, does not take the start over
    // and says so with false.
    if (leaves || planner.isClosing() || !windows.of(view)) return false
    // Whoever has gone on writing by then does not wait for it.
    const started = new Date(clock.now().getTime() - startTakesMs)
    // A start heard at 12:00:00.500 counts as pressed at 12:00:00.000. If the user is found to be
    // writing since then, the window is not brought up, but the link or tour is still handled
    // below.
    void ready.isWriting(started).then((writes) => writes || windows.bringUp(view))
    open(given)
    if (linkFromArgs(given)) onboarding.partnerLinkArrived()
    return true
  }
  // The lock engages before the arguments are read and a window opens. That way a link from the
  // command line waits for the unlock, and the planner is shown only with its cover drawn.
  lock?.start()
  open(args)
  const firstRun = await needsOnboarding(host, switches.onboarding)
  news.launch(firstRun)
  ping.start()
  // A first start normally shows the welcome. With a link in its arguments it opens the planner
  // instead, and while locked it opens the covered planner and leaves the welcome to the release.
  const openFirst = async () => {
    if (!firstRun) await planner.open()
    else if (linkFromArgs(args)) await planner.open({ partnerLink: true })
    else if (isAppLocked()) {
      // The welcome has no lock of its own, and shows the names of planners.
      await planner.open()
      runWhenUnlocked(() => void onboarding.open())
    } else await onboarding.open(true)
  }
  // A window that fails because the program is leaving is no error. Any other failure rejects
  // runHost.
  await openFirst().catch((error: unknown) => {
    if (!leaves) throw error
  })
  // Handed over only after the first window is open, because openAgain needs a planner or welcome
  // window to bring up and refuses without one.
  instance.onOpened(openAgain)
  return desktop
}

/**
 * The keys are the tour values that readSwitches gives, and each entry is the bus message that
 * begins that tour.
 */
const tourMessages = {
  full: { type: 'tour.start', payload: { kind: 'full' } },
  tutorials: { type: 'tour.openTutorials', payload: undefined },
}

function keepBackups({ clock, planners }: Host): void {
  // A failed backup is caught and only logged, so it neither stops the program nor the later ones.
  const backUp = () => {
    planners.backups.backupNow().catch((error: unknown) => console.warn(`[backup] failed: ${messageOf(error)}`))
  }
  backUp()
  clock.every(backupMs, backUp)
}

/** Tells the system how the installed program can be started. */
function registerProgram({ program }: Desktop): void {
  // A run from source or on another system registers nothing, so links and tasks are not tied to a
  // program that is not installed.
  if (!program.facts.packaged || program.facts.platform !== 'win32') return
  program.setLinkScheme('quillmoor')
  // The titles are fixed in the language of this run, so this must come after setLanguage. A
  // chosen task starts the program with its switch, which open() reads as the tour to begin.
  program.setTasks([
    {
      title: translate('플래너 둘러보기'),
      description: translate('일간 · 주간 · 월간 · 표지와 첫 장을 차례로 둘러봐요'),
      args: ['--tour'],
    },
    {
      title: translate('튜토리얼 모음'),
      description: translate('처음 안내와 플래너 둘러보기를 골라 다시 봐요'),
      args: ['--tutorials'],
    },
  ])
}

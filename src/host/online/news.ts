// The news on the desktop: it tells the planner window when the moment for a card may have come.
import type { NewsTurn } from '../../bridge/members/news.ts'
import { utf8Bytes } from '../../core/base/digest.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { isProductLink, PRODUCT_SITE } from '../../core/news/feed.ts'
import { DEMO_SEEN, demoNewsFeed } from '../../core/news/sample-feed.ts'
import { AWAY_MS, NewsService } from '../../services/news/service.ts'
import { plainRequests } from '../../services/publisher.ts'
import { isAppLocked, runWhenUnlocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'
import { peersOf } from './peers.ts'

/**
 * Eighty looks at the start and twenty after an unlock, at the pace below. The wait ends sooner
 * once the planner window is in front.
 */
const PAPER_AT_START_MS = 8000
const PAPER_AFTER_UNLOCK_MS = 2000
const LOOK_EVERY_MS = 100
const COVERING = ['settings', 'pdf', 'compose', 'onboarding'] as const

export interface NewsHost {
  /** Once, before the first window opens. */
  launch(firstRun: boolean): void
}

export function serveNews(host: Host): NewsHost {
  const { bridge, clock, desktop, folder, language, settings, snapshots, windows } = host
  const { feed, newsQuiet: quiet } = peersOf(host)
  const demo = () => utf8Bytes(JSON.stringify(demoNewsFeed(formatDayKey(clock.now()))))
  const service = new NewsService({
    request: plainRequests,
    clock,
    platform: 'win',
    lang: () => language,
    settings: quiet ? null : settings,
    feed: quiet || feed === null ? null : { address: feed, files: folder.files },
    ...(snapshots && { seed: { body: demo(), seen: DEMO_SEEN } }),
  })
  // Stays null on a first run, which opens its card directly. The first window to subscribe to
  // news.onTurn takes it, so a later subscriber does not get the turn of the start again.
  let launchTurn: Promise<NewsTurn> | null = null
  let awaySince: number | null = null
  let turnAfterUnlock = false

  service.subscribe(() => bridge.broadcast('news.onChange', []))
  bridge.serve({
    'news.onTurn'({ window }) {
      void launchTurn?.then((first) => bridge.push(window, 'news.onTurn', first))
      launchTurn = null
    },
    'news.open': (_, asker) => service.open(asker),
    'news.list': (_, asker) => service.list(asker),
    'news.markListSeen': (_, asker) => service.markListSeen(asker),
    'news.setFetchEnabled': (_, on) => service.setFetchEnabled(on),
    'news.openLink'(_, link) {
      if (!isProductLink(link)) console.warn(`[news] blocked a link that is not ${PRODUCT_SITE}…`)
      else if (!snapshots) desktop.outside.openAddress(link).catch(() => {})
    },
  })

  const shows = (view: (typeof COVERING)[number]) => windows.of(view)?.state().visible === true

  // A card needs a planner window that is seen and has the keyboard, with no lock and none of the
  // COVERING views over it.
  function paperFront(): boolean {
    const paper = windows.of('main')?.state()
    return !!paper && paper.visible && paper.focused && !paper.minimized && !isAppLocked() && !COVERING.some(shows)
  }

  async function whenPaperFront(waitMs: number): Promise<NewsTurn> {
    // It looks before it waits: a window already in front answers at once, and a waitMs of 0 means
    // no waiting at all.
    for (let waited = 0; waited < waitMs && !paperFront(); waited += LOOK_EVERY_MS)
      await new Promise<void>((look) => clock.after(LOOK_EVERY_MS, look))
    // Asked afresh, because the loop also ends when the time has run out; the answer is then
    // false.
    return { paperFront: paperFront() }
  }

  function afterUnlock(): void {
    // Several turns can meet the same lock, but one callback is enough. The flag drops before that
    // turn runs, so a new lock can register again.
    if (turnAfterUnlock) return
    turnAfterUnlock = true
    runWhenUnlocked(() => {
      turnAfterUnlock = false
      void turn(PAPER_AFTER_UNLOCK_MS)
    })
  }

  async function turn(waitMs = 0): Promise<void> {
    // The feed is refreshed before the planner is told, so that the card it then asks for can come
    // from the latest news.
    await service.refresh('open')
    // While the welcome is still up and unfinished, the first-run card is prepared and no turn is
    // pushed.
    if (shows('onboarding') && settings.get('onboardingDone') !== true) return void service.open({ firstRun: true })
    const paper = windows.of('main')
    if (!paper) return
    if (isAppLocked()) return afterUnlock()
    const now = await whenPaperFront(waitMs)
    // The window may have been destroyed during the wait.
    if (!paper.destroyed()) bridge.push(paper, 'news.onTurn', now)
  }

  // Keeps the earliest sign of leaving: a suspend at 10:00 and a screen lock at 10:05 both count
  // from 10:00.
  const away = () => void (awaySince ??= clock.now().getTime())

  function back(): void {
    // A resume with no focused window is not yet a return. awaySince stays, and the later focus
    // counts the whole absence.
    if (!desktop.windows.focused()) return
    const long = awaySince !== null && clock.now().getTime() - awaySince >= AWAY_MS
    // Cleared after short absences too, so that two of forty minutes do not add up to a long one.
    awaySince = null
    if (long) void turn()
  }

  function watchAbsence(): void {
    bridge.onWindow((window) => {
      window.on('focused', back)
      // The focus may be on its way to another window of the program.
      window.on('blurred', () => clock.after(0, () => desktop.windows.focused() ?? away()))
    })
    for (const leaving of ['suspend', 'screenLocked'] as const) desktop.on(leaving, away)
    for (const returning of ['resume', 'screenUnlocked'] as const) desktop.on(returning, back)
  }

  return {
    launch(firstRun) {
      if (quiet) return
      watchAbsence()
      service.refreshDaily()
      const refreshed = service.refresh('open')
      if (firstRun) return void service.open({ firstRun })
      // A locked start answers false at once, and afterUnlock pushes a turn of its own later.
      launchTurn = refreshed.then(() => {
        if (!isAppLocked()) return whenPaperFront(PAPER_AT_START_MS)
        afterUnlock()
        return { paperFront: false }
      })
    },
  }
}

// What a view sets up before it draws, in this order. A step that throws ends the start with the failure page.
import { leftOut } from '../../bridge/left-out.ts'
import { showsPlanner } from '../../bridge/view-names.ts'
import type { Bridge } from '../../bridge/contract.ts'
import { leaveOutPictures } from '../../core/images/stored.ts'
import { bookHandFont } from '../../core/lettering/current-font.ts'
import { holdUsageCalls } from '../../core/usage/usage.ts'
import { startTextMeasuring } from '../../paper/text/canvas-measurers.ts'
import { applyBookHandFont, startHandFontLoader } from '../../paper/text/hand-font-loader.ts'
import '../../paper/text/fonts.css'
import { followLockSource, lockStateStore } from '../../store/shared/lock.ts'
import { relayUsage } from '../../store/shared/usage-relay.ts'
import { loadSharedStore } from '../../store/shared/view-state.ts'
import { startStickerCatalog } from '../../store/stickers/catalog.ts'
import { startUntil } from '../../ui/after-start.ts'
import { holdPicturesFor } from '../../ui/first-need.tsx'
import { followCopies } from '../../ui/input/copying.ts'
import { keepEarlyKeys } from '../../ui/input/early-keys.ts'
import { followPresses, sharePresses } from '../../ui/input/gate.ts'
import { followWriting, isStillWriting } from '../../ui/input/still-writing.ts'
import { installTitleTooltips } from '../../ui/input/titles.ts'
import { installDesignTokens } from '../../ui/look/tokens.ts'
import { isTouchForm, watchViewport } from '../../ui/state/device.ts'
import { installLockKeyGuard } from '../lock/lock-keys.ts'
import { loadLetters } from './letters.ts'

export interface StartingView {
  /** The name in the window's address; an unknown one shows the planner. */
  readonly view: string
  readonly bridge: Bridge
}

export const startSteps: readonly ((starting: StartingView) => void | Promise<void>)[] = [
  ({ view }) => void loadLetters(view),
  function look() {
    installDesignTokens()
    // The desktop windows have one look, that of paper by day.
    if (!isTouchForm()) document.documentElement.dataset.theme = 'light'
    watchViewport()
  },
  function pictures() {
    if (leftOut().includes('pictures')) leaveOutPictures()
  },
  // Before anything is drawn: a locked planner must never show, not even for one frame.
  function lock({ view, bridge: { lock, kind } }) {
    followLockSource(lock)
    if (view !== 'main' || !lock || kind !== 'desktop') return
    installLockKeyGuard(window, {
      status: lockStateStore.getState,
      unlock: () => lock.unlock(),
      lockNow: () => lock.lockNow(),
    })
  },
  // Before anything else listens to keys.
  function pressesElsewhere({ view, bridge }) {
    if (bridge.kind === 'desktop') sharePresses(bridge.bus, view)
  },
  followWriting,
  followCopies,
  ({ bridge: { window } }) =>
    void window.onAskWriting?.((withinMs) => window.answerWriting?.(isStillWriting(withinMs))),
  followPresses,
  function earlyKeys({ view }) {
    if (showsPlanner(view)) keepEarlyKeys()
  },
  function titles({ bridge }) {
    if (bridge.kind === 'desktop') installTitleTooltips()
  },
  function usage({ view }) {
    if (showsPlanner(view)) holdUsageCalls()
    else relayUsage()
  },
  () => loadSharedStore(),
  startTextMeasuring,
  // Nothing waits for it but the pictures of pages.
  function publishedStickers({ view }) {
    if (!['rings', 'palette', 'traymenu'].includes(view)) holdPicturesFor(startStickerCatalog())
  },
  followPlanner,
  async function firstPageFirst({ view }) {
    if (showsPlanner(view)) startUntil((await import('../main/page-stands.ts')).pageStands)
  },
  // The view then draws the planner at once, and not an empty window before it.
  async function planner({ view, bridge }) {
    if (showsPlanner(view) && bridge.kind === 'desktop') void (await import('../main/load-planner.ts')).loadPlanner()
  },
  startHandFont,
  ({ view }) => loadLetters(view),
  async function tours({ view }) {
    if (!showsPlanner(view)) return
    if (isTouchForm()) void import('../tours/touch/install.ts').then(({ installGuideTour }) => installGuideTour())
    // Before the view is mounted: the host may ask for a tour from then on.
    else (await import('../tours/desktop/install.ts')).installPlannerTour()
  },
  async function readPlanner({ view, bridge }) {
    if (showsPlanner(view) && bridge.kind === 'desktop') await (await import('../main/load-planner.ts')).plannerIsRead()
  },
  function diagnostics() {
    if (new URLSearchParams(location.search).get('qa') === 'perf')
      void import('../diagnostics/perf.ts').then(({ installPerfQa }) => installPerfQa())
  },
]

/** The window that has a planner open writes in that planner's hand. No other needs the planner store. */
async function followPlanner({ view }: StartingView): Promise<void> {
  if (!showsPlanner(view)) return
  const { plannerStore } = await import('../../store/planner-store.ts')
  const follow = () => {
    void applyBookHandFont(bookHandFont(plannerStore.getState().data.ext))
  }
  follow()
  plannerStore.subscribe((now, before) => {
    if (now.data.ext !== before.data.ext) follow()
  })
}

/** The view draws only when its handwriting is there, or could not be loaded in time. */
async function startHandFont({ view }: StartingView): Promise<void> {
  try {
    await startHandFontLoader(view)
  } catch (error) {
    console.warn('[handFont] not started', error)
  }
}

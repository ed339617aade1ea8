// The planner window's life: it opens once its page has drawn, comes back after a crash, and saves before it closes.
import { leaveOutAfter } from '../../bridge/left-out.ts'
import type { Size } from '../../core/base/rect.ts'
import { spreadChangeOnDesk } from '../../core/window/spread-frames.ts'
import type { SharedState } from '../../services/shared-state.ts'
import type { DesktopWindow, ViewAddress } from '../desktop/contract.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import { type CloseGuard, guardClosing, type Outcome } from './close-guard.ts'
import { loaded as whenLoaded, showWhenLoaded } from './place.ts'
import { loadAgain, logViewEvents, viewAddress } from './view-loader.ts'
import { createWindowManager, type WindowManager } from './window-manager.ts'

const saveMs = 3000
const settingsMs = 1000
const mostReloads = 4
const reloadsWithinMs = 60_000
/** What only the planner's view sets and takes back; after a crash nobody would. */
const ownedByView = ['tour', 'paletteForceOpen', 'paletteHold', 'deskHome', 'padBar', 'paperTools', 'ledgerTools']

export interface PlannerOpening {
  /** It stays hidden until somebody shows it. */
  held?: boolean
  /** Opened for the link of a partner's plan. */
  partnerLink?: boolean
}

export interface PlannerWindow {
  open(how?: PlannerOpening): Promise<DesktopWindow>
  /** Runs the work once a planner window has loaded its page: now, or when the next one opens. */
  whenLoaded(work: () => void): void
  /** Lets the planner save and close; it stays when something could not be saved. */
  saveAndClose(): Promise<Outcome>
  /** It closes, unless something cannot be saved. */
  isClosing(): boolean
  /** Null where the planner's window is an ordinary one. */
  readonly manager: WindowManager | null
  /** Hears of each planner window, once its rings and its palette are on their way. */
  onOpen(listener: (window: DesktopWindow) => void): void
  /** `keep` is offered a window that a person closes, once it has saved; true leaves it open. */
  insteadOfClosing(keep: (window: DesktopWindow) => boolean): void
  /** `ask` puts a question to whoever would lose something by closing, and answers null when there is nothing to lose. */
  askBeforeClosing(ask: (window: DesktopWindow) => Promise<boolean> | null): void
}

interface Neighbours {
  bus: Bus
  shared: SharedState
  /** Further care that each planner window needs. */
  attach(window: DesktopWindow): void
  /** The planner has saved, and the program ends with its window: what still needs one. */
  beforeGoing?: () => Promise<void> | null
  show?(window: DesktopWindow, drawn: Promise<void>): void
}

export function servePlannerWindow(
  host: Host,
  { bus, shared, attach, beforeGoing, show = showWhenLoaded }: Neighbours,
): PlannerWindow {
  const { bridge, clock, desktop, windows } = host
  const guards = new WeakMap<DesktopWindow, CloseGuard>()
  let loaded = false
  const waiting: (() => void)[] = []
  const openListeners: ((window: DesktopWindow) => void)[] = []
  let keep = (_window: DesktopWindow) => false
  let agrees = (_window: DesktopWindow): Promise<boolean> | null => null
  let quitting = false

  /** The inside of a window that is no paper: it decides whether two pages fit. */
  let desk: Size | null = null
  function followDesk(): void {
    const change = spreadChangeOnDesk(shared.get(), desk)
    if (change) shared.set(change)
  }
  shared.onViewChange(followDesk)

  bridge.serve({
    'window.reportViewport'(_, width, height) {
      desk = { width, height }
      followDesk()
    },
    'window.minimize': ({ window }) => window.minimize(),
    'window.close'({ window }) {
      const guard = guards.get(window)
      // The planner calls this again when it has saved.
      if (!guard?.isAsked()) return window.close()
      if (!quitting && keep(window)) return guard.stay()
      const agreed = agrees(window)
      if (agreed) {
        // A person may take longer than a window has for closing, which then begins anew.
        const close = quitting ? () => desktop.program.quit() : () => window.close()
        guard.stay()
        return void agreed.then((closes) => closes && close())
      }
      const last = beforeGoing?.()
      if (last) void last.then(guard.done)
      else guard.done()
    },
    'window.isMaximized': ({ window }) => window.state().maximized,
    'window.toggleMaximize': ({ window }) => (window.state().maximized ? window.restore() : window.maximize()),
    'window.onMaximizedChange': () => {},
    'window.setKind': (_, kind) => shared.set({ kind, ...spreadChangeOnDesk({ ...shared.get(), kind }, desk) }),
    'window.stay': ({ window }) => guards.get(window)?.stay(),
    'window.saving': ({ window }) => guards.get(window)?.wait(),
    'shell.focusMain': () => windows.bringUp('main'),
  })
  bridge.offer({ 'palette.window': 'none' })
  // Where windows can lie on the desktop like paper, the planner's is its page.
  const paper = desktop.can.companions && !host.snapshots ? createWindowManager(host, shared, bus) : null

  function reloadAfterCrash(window: DesktopWindow, view: ViewAddress): void {
    let reloads: number[] = []
    /** Each came soon after the one before; on a slow computer a minute holds only two. */
    let inRow = 0
    window.on('gone', () => {
      const now = clock.now().getTime()
      inRow = now - (reloads.at(-1) ?? -Infinity) < reloadsWithinMs ? inRow + 1 : 1
      reloads = [...reloads.filter((time) => now - time < reloadsWithinMs), now]
      paper?.restarted()
      shared.set({ galleryOpen: false, spreadHold: false, spreadMemo: false, spreadMemoCount: 0 })
      shared.dropExt(ownedByView)
      const query: Record<string, string> = { ...view.query, ...leaveOutAfter(inRow) }
      // Whatever crashed it may have been the drawing of turning pages.
      if (reloads.length > 1) query.nocurl = '1'
      // The last page is one that needs nothing of the planner.
      if (reloads.length > mostReloads) query.failed = '1'
      if (reloads.length <= mostReloads + 1) loadAgain(clock, window, { ...view, query })
    })
  }

  /** What its forms hold has to be in the planner before that saves for the last time. It may stay, such as to ask about a code. */
  async function closeFirst(settings: DesktopWindow): Promise<void> {
    const isClosed = new Promise<void>((done) => settings.on('closed', () => done()))
    settings.close()
    let stop = () => {}
    const late = new Promise<void>((done) => (stop = clock.after(settingsMs, done)))
    await Promise.race([isClosed, late]).finally(stop)
  }

  return {
    async open({ held, partnerLink } = {}) {
      const view = viewAddress('main', partnerLink ? { plink: '1' } : {})
      const window = await desktop.windows.open({
        view,
        look: { background: '#FCFBF7' },
        ...paper?.opening(),
      })
      const guard = guardClosing(window, {
        clock,
        waitMs: saveMs,
        askPage() {
          const tell = () => bus.tell(window, 'window.closing')
          const settings = windows.of('settings')
          if (settings) void closeFirst(settings).then(tell)
          else tell()
        },
        late: () => window.destroy(),
      })
      guards.set(window, guard)
      window.on('loaded', () => {
        loaded = true
        for (const work of waiting.splice(0)) work()
      })
      window.on('closed', () => void (loaded = false))
      window.on('maximized', () => bridge.push(window, 'window.onMaximizedChange', true))
      window.on('unmaximized', () => bridge.push(window, 'window.onMaximizedChange', false))
      reloadAfterCrash(window, view)
      logViewEvents(window, 'main')
      attach(window)
      const drawn = paper?.attach(window) ?? whenLoaded(window)
      for (const listener of openListeners) listener(window)
      if (!held) show(window, drawn)
      return window
    },
    whenLoaded(work) {
      if (loaded) work()
      else waiting.push(work)
    },
    async saveAndClose() {
      const window = windows.of('main')
      const guard = window && guards.get(window)
      if (!guard) return 'closed'
      quitting = true
      const outcome = await guard.ask()
      if (outcome !== 'stays') return outcome
      quitting = false
      // Its notice says why.
      if (windows.isPutAway('main')) windows.bringUp('main')
      return outcome
    },
    isClosing() {
      const window = windows.of('main')
      return Boolean(window && guards.get(window)?.isAsked())
    },
    manager: paper,
    onOpen: (listener) => void openListeners.push(listener),
    insteadOfClosing: (next) => void (keep = next),
    askBeforeClosing: (next) => void (agrees = next),
  }
}

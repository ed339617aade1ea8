// Memo pads on the desktop: joins the column, the memo board, its key and the tray.
import { DESK_PAD_SIDE } from '../../core/pads/geometry.ts'
import { daysOfView } from '../../core/pads/on-page.ts'
import { quickMemoPressAction } from '../../core/pads/shortcut/board-rules.ts'
import { padText } from '../../core/pads/texts.ts'
import type { SharedState } from '../../services/shared-state.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { AppLock } from '../lock/app-lock.ts'
import { isAppLocked } from '../lock/gate.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import type { PlannerWindow } from '../windows/planner.ts'
import type { ReadyThings } from '../windows/ready.ts'
import { serveBoard } from './board.ts'
import { createColumn } from './column.ts'
import { serveFocusRing } from './focus-ring.ts'
import { createPadActs } from './pad-acts.ts'
import { createRequests } from './requests.ts'
import { serveQuickMemoSettings } from './settings.ts'
import { serveShortcut } from './shortcut.ts'
import { serveSide } from './side.ts'
import { serveTray } from './tray.ts'
import { createTypedTexts } from './typed-texts.ts'

/**
 * Builds the parts that keep memo pads beside the planner window and ties them together: the
 * settings, the requests and the texts come first, since the column's acts, the board, the side
 * and the key are made from them. Presses of the key and wishes from the tray and the settings
 * meet in `press`, which gathers the state of the windows into one decision and carries it out.
 * Watching the planner, the key and the tray begin only once a planner window opens.
 */
interface Neighbours {
  readonly bus: Bus
  readonly shared: SharedState
  readonly planner: PlannerWindow
  readonly lock: AppLock | null
  readonly ready: ReadyThings
  /** Further care that a window with fields needs. */
  readonly attach: (window: DesktopWindow) => void
}

/** Null where windows cannot stand beside the planner's. `end` writes the drafts and gives the keys back. */
export function serveDeskPads(host: Host, neighbours: Neighbours): { end(): Promise<void> } | null {
  const { bridge, desktop, windows } = host
  const { bus, shared, planner, lock, ready, attach } = neighbours
  const { manager } = planner
  if (!manager) return null
  const settings = serveQuickMemoSettings(host)
  const requests = createRequests(host, bus)
  const texts = createTypedTexts(host, requests)
  const column = createColumn(host, shared, manager)
  const parts = { column, requests, texts, acts: createPadActs(host, column, requests, texts) }
  // `press` uses `board` and `side`, which are made further down, so the tray must not call
  // `newPad` while it is still being built.
  const tray = serveTray(host, { settings, requests, ready, newPad: () => press(false) })
  const board = serveBoard(host, { ...parts, settings, attach, closed: () => void tray.askFirstClose() })
  const side = serveSide(host, parts, board)
  const shortcut = serveShortcut(host, settings, {
    pressed: () => press(true),
    changed: (window) => void tray.askLoginOnFirstChange(window),
  })
  serveFocusRing(host, column, manager)

  // True when the planner or the column has the keyboard, the page shows at least one day and a
  // new pad has room. A column narrower than a medium pad has none. Beside two pages neither
  // folding nor width counts, because the pad goes on the paper.
  function isAtDesk(): boolean {
    const layout = column.layout()
    if (!layout || !['main', 'deskside'].includes(desktop.windows.focused()?.view() ?? '')) return false
    const { page, today, pinOnly, collapsed } = layout.scene
    return daysOfView(page, today).length > 0 && (pinOnly || (!collapsed && layout.column.geo.W >= DESK_PAD_SIDE.m))
  }

  /** The tray and the settings only ever open the board. */
  function press(byKey: boolean): Promise<DesktopWindow | null> | void {
    const main = windows.of('main')
    const touring = Boolean(shared.get().ext.tour)
    // The action below takes `boardShown` and `atDesk` as false unless the key was pressed, so no
    // other caller can close the board or start a pad at the desk.
    const action = quickMemoPressAction({
      busy: touring || !main || windows.of('onboarding') !== null,
      boardShown: byKey && board.shown() !== null,
      locked: isAppLocked(),
      book: board.book(),
      atDesk: byKey && isAtDesk(),
      writingShortcutPad: side.writingShortcutPad(),
    })
    switch (action) {
      case 'ignore':
        // During the tour the press has no effect of its own; the planner is only told that the
        // key was used.
        return void (touring && byKey && bus.tell(main, 'tour.hotkey'))
      case 'waitForBook':
        // The words for it may follow at once.
        return new Promise((done) => board.whenKnown(() => done(press(byKey) ?? null)))
      case 'openBoard':
        return board.open()
      case 'closeBoard':
        return void board.close()
      case 'newDeskPad':
        // The planner makes the pad. What is returned here reaches `holdKeys`, which wants the
        // window that is about to have the keyboard; with undefined nothing is held.
        requests.post('newPad', { shortcut: true })
        // Beside two pages it comes on the paper.
        return column.layout()?.scene.pinOnly ? undefined : column.window.hasKeys()
      case 'endDeskWriting':
        return void side.endWriting()
      case 'unlockThenBoard':
        windows.bringUp('main')
        // Unlocking does not mean that the book is known yet, so the board waits for both, one
        // after the other.
        return void lock?.unlockThen(() => board.whenKnown(() => void board.open()))
      case 'cantRead':
        // A planner that is out of sight is left there; the balloon tells the same in either case.
        if (main?.state().visible) windows.bringUp('main')
        return tray.balloon(padText('cantRead'))
    }
  }

  const { transparent, shortcuts, loginItem } = desktop.can
  bridge.offer({
    'deskpads.window': transparent ? 'clear' : 'cut',
    'deskpads.can': { shortcut: shortcuts, tray: desktop.can.tray, login: loginItem },
  })
  bridge.serve({
    'deskpads.openBoard': ({ view }, pad, here) => (view === 'main' ? void board.open(pad, here) : press(false)),
    'deskpads.askKeepAlive': () => void tray.askFirstClose(),
    'deskpads.finishWriting': async () => void (await Promise.all([side.endWriting(), board.close(true)])),
  })
  planner.insteadOfClosing(tray.takePlanner)
  // This runs for each planner window that opens, so the starts must bear repeating. That of the
  // key drops what it has registered before it registers again.
  planner.onOpen((window) => {
    side.watch(window)
    board.watch(window)
    shortcut.start()
    tray.start()
  })
  // The system may not wait for the planner to save.
  desktop.on('quitting', ({ reason }) => void (reason === 'session' && texts.saveNow()))
  return {
    // Giving the keys back is not awaited; the promise covers only the drafts.
    end() {
      shortcut.stop()
      return texts.saveNow()
    },
  }
}

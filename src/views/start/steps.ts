// What a view sets up before it draws, in this order. A step that throws ends the start with the failure page.
import type { Bridge } from '../../bridge/contract.ts'
import { followLockSource, lockStateStore } from '../../store/shared/lock.ts'
import { loadSharedStore } from '../../store/shared/view-state.ts'
import { installTitleTooltips } from '../../ui/input/titles.ts'
import { installDesignTokens } from '../../ui/look/tokens.ts'
import { isTouchForm, watchViewport } from '../../ui/state/device.ts'
import { installLockKeyGuard } from '../lock/lock-keys.ts'

export interface StartingView {
  /** The name in the window's address; an unknown one shows the planner. */
  readonly view: string
  readonly bridge: Bridge
}

export const startSteps: readonly ((starting: StartingView) => void | Promise<void>)[] = [
  function look() {
    installDesignTokens()
    // The desktop windows have one look, that of paper by day.
    if (!isTouchForm()) document.documentElement.dataset.theme = 'light'
    watchViewport()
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
  function titles({ bridge }) {
    if (bridge.kind === 'desktop') installTitleTooltips()
  },
  () => loadSharedStore(),
]

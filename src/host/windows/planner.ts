// The planner window's life as far as its data goes: it saves before it closes.
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import type { SharedState } from '../services/shared-state.ts'
import { type CloseGuard, guardClosing } from './close-guard.ts'

const saveMs = 3000

export interface PlannerWindow {
  /** Takes care of a planner window from its opening on. */
  guard(window: DesktopWindow): void
  /** Lets the planner save and closes it. False when it did not manage to in time; the window is still open then. */
  saveAndClose(): Promise<boolean>
}

export function servePlannerWindow({ bridge, clock }: Host, bus: Bus, shared: SharedState): PlannerWindow {
  let planner: { window: DesktopWindow; guard: CloseGuard } | null = null

  bridge.serve({
    'window.minimize': ({ window }) => window.minimize(),
    'window.close'({ window }) {
      // The planner calls this when it has saved.
      if (planner?.window === window) planner.guard.done()
      else window.close()
    },
    'window.isMaximized': ({ window }) => window.state().maximized,
    'window.toggleMaximize': ({ window }) => (window.state().maximized ? window.restore() : window.maximize()),
    'window.onMaximizedChange': () => {},
    'window.setKind': (_, kind) => shared.set({ kind }),
  })

  return {
    guard(window) {
      const guard = guardClosing(window, {
        clock,
        waitMs: saveMs,
        askPage: () => bus.tell(window, 'window.closing'),
        late: () => window.destroy(),
      })
      planner = { window, guard }
      window.on('closed', () => {
        if (planner?.window === window) planner = null
      })
      window.on('maximized', () => bridge.push(window, 'window.onMaximizedChange', true))
      window.on('unmaximized', () => bridge.push(window, 'window.onMaximizedChange', false))
    },
    saveAndClose: async () => (planner ? planner.guard.ask() : true),
  }
}

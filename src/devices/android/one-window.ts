// What stands between the windows of a desktop, for an app that is one page.
import type { Bridge } from '../../bridge/contract.ts'
import type { BusMessage, SharedViewState } from '../../bridge/records.ts'
import { normalizePageKind } from '../../core/records/planner.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { AppSettings } from '../../services/data/app-settings.ts'
import { createSharedState } from '../../services/shared-state.ts'
import { announcer, send } from './calls.ts'
import { QuillmoorChrome } from './plugins.ts'
import { minimizeApp } from './system.ts'

/** Listeners hear of a change afterwards, as they do from a host: never in the middle of the call that made it. */
export function oneWindow(settings: AppSettings): Pick<Bridge, 'window' | 'palette' | 'shared' | 'bus'> {
  const states = announcer<[SharedViewState]>()
  const messages = announcer<[BusMessage]>()
  const shared = createSharedState(settings, () => queueMicrotask(() => states.tell(shared.get())))

  function turnTo(kind: PageKind): void {
    shared.set({ kind })
    send(QuillmoorChrome.orientation({ kind }))
  }

  function setKind(kind: PageKind): void {
    if (kind === shared.get().kind) return
    turnTo(kind)
    void settings.set({ pageKind: kind })
  }

  shared.set({ paperStrands: true })
  turnTo(normalizePageKind(String(settings.get('pageKind'))) ?? 'daily')
  return {
    window: {
      minimize: minimizeApp,
      close: minimizeApp,
      isMaximized: async () => false,
      onMaximizedChange: () => () => {},
      toggleMaximize() {},
      setKind: async (kind) => setKind(kind),
    },
    palette: { window: 'none', show() {}, hide() {}, setSize() {}, setFocusable() {} },
    shared: {
      get: async () => shared.get(),
      set(patch) {
        shared.setFromView(patch)
        if (patch.kind) setKind(patch.kind)
      },
      onChange: states.on,
    },
    bus: { post: (message) => queueMicrotask(() => messages.tell({ ...message, from: 'main' })), on: messages.on },
  }
}

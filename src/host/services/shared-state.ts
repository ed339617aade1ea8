// The bridge's way to the shared view state.
import { createSharedState, type SharedState } from '../../services/shared-state.ts'
import type { Host } from './host.ts'

/**
 * Views and host share one state: the object that answers the bridge is also returned, so a second
 * call would create another state over the same settings.
 */
export function serveSharedState({ bridge, settings }: Host): SharedState {
  const shared = createSharedState(settings, (state) => bridge.broadcast('shared.onChange', [state]))
  bridge.serve({
    'shared.initial': () => shared.get(),
    'shared.get': () => shared.get(),
    'shared.set': (_, patch) => shared.setFromView(patch),
    'shared.onChange': () => {},
  })
  return shared
}

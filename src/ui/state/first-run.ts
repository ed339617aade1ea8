// What the welcome of the touch forms and their sync settings tell each other.
import { createStore } from 'zustand/vanilla'
import type { JoinWay } from '../../core/first-run/steps.ts'
import { overlayStore } from './overlay-requests.ts'

interface FirstRunSignals {
  /** The welcome is showing to somebody who has no planner yet. */
  readonly up: boolean
  /** The welcome that is asked for is to be seen again from its beginning. */
  readonly replay: boolean
  /** A new record with every signal, also when it is the same way again. */
  readonly joined: { readonly how: JoinWay; readonly seq: number } | null
}

export const firstRunSignals = createStore<FirstRunSignals>(() => ({ up: false, replay: false, joined: null }))
export const firstRunIsUp = (): boolean => firstRunSignals.getState().up

export function signalJoined(how: JoinWay): void {
  firstRunSignals.setState(({ joined }) => ({ joined: { how, seq: (joined?.seq ?? 0) + 1 } }))
}

export function openFirstRunReplay(): void {
  firstRunSignals.setState({ replay: true })
  overlayStore.getState().closeSettings()
  overlayStore.getState().setOnboarding(true)
}

// This window's copy of the state that all windows share: page kind, tool, pen, where the palette stands.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import { sameJson } from '../../core/base/same.ts'
import { setPadScales } from '../../core/pads/geometry.ts'
import { sharedDefaults, type SharedViewState } from '../../bridge/records.ts'

export const sharedStore = createStore<SharedViewState>(() => sharedDefaults)
export const useShared = <T>(selector: (shared: SharedViewState) => T): T => useStore(sharedStore, selector)

let loading: Promise<void> | null = null

/** Follows the host's state from now on; ready when a first one is there. */
export function loadSharedStore(): Promise<void> {
  loading ??= (async () => {
    const { shared } = getBridge()
    const take = (state: SharedViewState | null) => {
      if (!state) return
      setPadScales(state.padFit ?? {})
      sharedStore.setState(state, true)
    }
    shared.onChange(take)
    const first = shared.initial?.()
    if (!first) return take(await shared.get())
    take(first)
    // It may have changed before the host knew that this view listens.
    void shared.get().then((now) => {
      if (sharedStore.getState() === first && !sameJson(now, first)) take(now)
    })
  })()
  return loading
}

/**
 * Changes the state here at once and in the other windows through the host. Of the bag `ext` a patch names only what it changes: what
 * came back from the host meanwhile may be older than what was told last, and would be told again.
 */
export function setSharedStore(patch: Partial<SharedViewState>): void {
  // Choosing a pen by hand ends the automatic choice.
  const whole = 'category' in patch && !('penAuto' in patch) ? { ...patch, penAuto: null } : patch
  sharedStore.setState(({ ext }) => ({ ...whole, ext: whole.ext ? { ...ext, ...whole.ext } : ext }))
  getBridge().shared.set(whole)
}

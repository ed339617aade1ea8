import { useStore } from 'zustand'
import type { StoreApi } from 'zustand/vanilla'

/** A hook that reads from one store: `useDevice((device) => device.insets)`. */
export function storeHook<State>(store: StoreApi<State>) {
  return <Part>(select: (state: State) => Part): Part => useStore(store, select)
}

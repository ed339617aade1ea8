// A wish to open the touch forms' decorating panel on a tab. It waits until the panel is there to take it.
import { createStore } from 'zustand/vanilla'
import type { DrawerTab } from './drawer-store.ts'

export const drawerAskStore = createStore<{ readonly ask: { readonly tab: DrawerTab } | null }>(() => ({ ask: null }))

export const askDrawer = (tab: DrawerTab): void => drawerAskStore.setState({ ask: { tab } })

export function takeDrawerAsk(): DrawerTab | null {
  const { ask } = drawerAskStore.getState()
  if (ask) drawerAskStore.setState({ ask: null })
  return ask?.tab ?? null
}

// Collapsing the palette and keeping it open, by its arrow and by key.
import { setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { combinationOf, type Key } from '../keys/key-rules.ts'

export const togglePaletteCollapsed = () =>
  setSharedStore({ paletteCollapsed: !sharedStore.getState().paletteCollapsed })

/** On some keyboards the backslash lies beside the left Shift. */
const keys = ['Ctrl+Backslash', 'Ctrl+IntlBackslash']

export function paletteKeys(event: Key & { readonly repeat: boolean }): boolean {
  if (!keys.includes(combinationOf(event))) return false
  if (!event.repeat) togglePaletteCollapsed()
  return true
}

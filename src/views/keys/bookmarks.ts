// Ctrl+B marks the page, B shows the list of bookmarks, and Ctrl+Alt with a digit goes to one.

import { usageFromUse } from '../../core/usage/usage.ts'
import { jumpToBookmark, toggleBookmarkHere } from '../../paper/bookmarks/operations.ts'
import { bookmarkUiStore, closeBookmarkUi, openBookmarkList } from '../../paper/bookmarks/state.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { combinationOf, isModalOpen } from './key-rules.ts'
import type { KeyRoute } from './shortcuts.ts'

/**
 * Held keys, presses in a field and a planner that can't be edited fall through to the next route;
 * true ends the walk there.
 */
export const bookmarkKeys: KeyRoute = (event) => {
  if (event.repeat || isEditableTarget(event.target) || !isEditable(plannerStore.getState())) return false
  const keys = combinationOf(event)
  // Only 1 to 9 match, and the index counts from 0: Ctrl+Alt+Digit3 captures "3" and jumps to 2.
  const place = /^Ctrl\+Alt\+(?:Digit|Numpad)([1-9])$/.exec(keys)?.[1]
  const lists = keys === 'KeyB' && !isTouchForm()
  // Closing is tested ahead of the modal check, so B still closes the list while a modal element
  // is up. The other commands stay behind that check.
  if (lists && bookmarkUiStore.getState().list) closeBookmarkUi()
  else if (isModalOpen()) return false
  else if (lists) openBookmarkList()
  else if (place) jumpToBookmark(Number(place) - 1)
  else if (keys === 'Ctrl+KeyB' && sharedStore.getState().ext.deskHome !== true) {
    usageFromUse('bookmark', 'shortcut')
    toggleBookmarkHere({ askName: true })
  } else return false
  return true
}

// Which of the bookmarks' panels are open in the planner window.

import { createStore } from 'zustand/vanilla'
import type { Rect } from '../../core/base/rect.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

interface BookmarkUi {
  /** Without an anchor a panel stands near the window's top right corner. */
  readonly list: { readonly anchor: Rect | null } | null
  readonly menu: { readonly id: string; readonly x: number; readonly y: number } | null
  readonly rename: { readonly id: string; readonly anchor: Rect | null } | null
}

const closed: BookmarkUi = { list: null, menu: null, rename: null }

export const bookmarkUiStore = createStore(() => closed)
export const useBookmarkUi = storeHook(bookmarkUiStore)

export const closeBookmarkUi = (): void => bookmarkUiStore.setState(closed)
export const openBookmarkList = (anchor: Rect | null = null): void =>
  bookmarkUiStore.setState({ ...closed, list: { anchor } })
export const openBookmarkMenu = (id: string, x: number, y: number): void =>
  bookmarkUiStore.setState({ menu: { id, x, y } })
export const openBookmarkRename = (id: string, anchor: Rect | null = null): void =>
  bookmarkUiStore.setState({ menu: null, rename: { id, anchor } })

export const jumpListeners = new Set<() => void>()

/** For what lies over the pages and must give way, even when the page is the open one. The answer ends it. */
export function onBookmarkJump(listener: () => void): () => void {
  jumpListeners.add(listener)
  return () => void jumpListeners.delete(listener)
}

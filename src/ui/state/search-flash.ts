// The spot that a search has jumped to, for the page that flashes it.
import { createStore } from 'zustand/vanilla'
import type { Rect } from '../../core/base/rect.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import type { FrontPage } from '../../store/nav/position.ts'
import { nowMs } from '../input/motion.ts'
import { storeHook } from './store-hook.ts'

export const SEARCH_FLASH_MS = 2400

export interface SearchFlashTarget {
  readonly kind: PageKind | 'front'
  readonly front?: FrontPage | null
  readonly day?: DayKey | null
  readonly slot?: number
}

/** A text on paper, by the name of its field, and where the words stand in it. */
export interface FoundText {
  readonly key: string
  readonly offset: number
}

export interface SearchHit {
  readonly target: SearchFlashTarget | null
  /** In units of the page; without one the whole page is meant. */
  readonly rect: Rect | null
  readonly at: number
  /** Its field shows it from there on where it has no room for all, until the page is left or the text is written. */
  readonly text: FoundText | null
}

export const searchFlashStore = createStore<SearchHit>(() => ({ target: null, rect: null, at: 0, text: null }))
export const useSearchFlash = storeHook(searchFlashStore)

export function flashSearchHit(target: SearchFlashTarget, rect: Rect | null, text: FoundText | null = null): void {
  searchFlashStore.setState({ target, rect, at: nowMs(), text })
}

// What the two-page spread of the desktop shows, for those who must know without drawing it. The open book keeps it true.
import { createStore } from 'zustand/vanilla'
import type { Rect } from '../../../core/base/rect.ts'
import { sameJson } from '../../../core/base/same.ts'
import type { SpreadPage } from '../../../core/pads/desk/records.ts'
import type { PageView } from '../../../core/pads/on-page.ts'
import type { BookLeafRef } from '../../../core/page-plan/leaves.ts'
import type { DayKey, PageKind } from '../../../core/records/types.ts'
import { usageSettingChanged } from '../../../core/usage/usage.ts'
import { applyPosition, currentPos } from '../../../store/nav/nav-store.ts'
import type { PagePosition } from '../../../store/nav/position.ts'
import { setSharedStore, sharedStore } from '../../../store/shared/view-state.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { setDeskSpreadFocus } from '../desk-link.ts'

export type SpreadSide = 'verso' | 'recto'
type Both<Value> = readonly [verso: Value, recto: Value]

export interface SpreadView {
  readonly types: Both<string | null>
  readonly dated: Both<DayKey | null>
  readonly inserts: Both<boolean>
  /** Of a page that is not stored yet, the id that it will get. */
  readonly insertIds: Both<string>
  readonly memo?: { readonly page: PageView; readonly days: readonly DayKey[] } | null
}

/** In a book of weeks or months `dated` holds the key of the week's Monday, or of the month. */
export interface OpenBookView extends SpreadView {
  readonly kind: PageKind
  readonly spread: number
  /** The spread of the back cover. */
  readonly last: number | null
  /** The kind of a promised page that is not written yet. */
  readonly insertBlanks: Both<string>
  readonly turning: boolean
  readonly slots?: Both<number>
}

export const deskSpreadView = createStore<{ readonly view: OpenBookView | null }>(() => ({ view: null }))
export const useDeskSpreadView = storeHook(deskSpreadView)
export const deskSpreadTurning = createStore(() => ({ on: false }))

/** From (x0, y0) to (x, y), in the pixels that the book is laid out in. */
export interface BookDrag {
  readonly axis: 'x' | 'y'
  readonly x0: number
  readonly y0: number
  readonly x: number
  readonly y: number
  /** The way to turn, when it began on a corner. */
  readonly zone?: 1 | -1
}

export interface BookFling {
  readonly axis: 'x' | 'y'
  readonly distance: number
  /** Pixels for each millisecond. */
  readonly v: number
}

/** Each answers whether it turned the book. */
export interface DeskSpreadHost {
  readonly drag: (drag: BookDrag) => boolean
  /** Null for a drag that was called off. */
  readonly release: (fling: BookFling | null) => void
  readonly dragging: () => boolean
  readonly turn: (dir: 1 | -1) => boolean
  readonly pageAt: (x: number, y: number) => BookLeafRef | null
  readonly focusAt: (x: number, y: number) => boolean
  readonly memoFocus: () => boolean
}

let host: DeskSpreadHost | null = null

export const deskSpreadHost = () => host

export function setDeskSpreadHost(next: DeskSpreadHost | null): void {
  host = next
  setDeskSpreadFocus(next?.focusAt ?? null)
}

export const deskSpreadMemoStore = createStore(() => ({ open: false }))
export const deskSpreadMemoOpen = () => deskSpreadMemoStore.getState().open

let beforeMemo: PagePosition | null = null

export function openDeskSpreadMemo(): boolean {
  if (deskSpreadMemoOpen() || !sharedStore.getState().spread) return false
  const position = currentPos()
  if (!host?.memoFocus()) return false
  beforeMemo = position
  deskSpreadMemoStore.setState({ open: true })
  usageSettingChanged('tablet_memo_view')
  return true
}

/** `restore` goes back to the page that was shown before the memo page opened. */
export function closeDeskSpreadMemo({ pressed = false, restore = false } = {}): void {
  const position = beforeMemo
  beforeMemo = null
  if (!deskSpreadMemoOpen()) return
  deskSpreadMemoStore.setState({ open: false })
  if (pressed) usageSettingChanged('tablet_memo_view')
  if (restore && position) applyPosition(position)
}

export function toggleDeskSpreadMemo(): void {
  if (!sharedStore.getState().spread) return
  if (deskSpreadMemoOpen()) closeDeskSpreadMemo({ pressed: true, restore: true })
  else openDeskSpreadMemo()
}

export function setSpreadMemoCount(count: number): void {
  if ((sharedStore.getState().spreadMemoCount ?? 0) !== count) setSharedStore({ spreadMemoCount: count })
}

export type SpreadRects = Readonly<Record<SpreadSide, Rect>>

export interface SpreadMemoFrame extends SpreadRects {
  readonly page: PageView
  readonly turning?: boolean
}

export const spreadMemoFrameStore = createStore<{ readonly shown: SpreadMemoFrame | null }>(() => ({ shown: null }))
export const spreadPageRectsStore = createStore<{ readonly rects: SpreadRects | null }>(() => ({ rects: null }))

// The book reports these with every drawing; each change is sent on to other windows.

export function setSpreadMemoFrame(shown: SpreadMemoFrame | null): void {
  if (!sameJson(shown, spreadMemoFrameStore.getState().shown)) spreadMemoFrameStore.setState({ shown })
}

export function setSpreadPageRects(rects: SpreadRects | null): void {
  if (!sameJson(rects, spreadPageRectsStore.getState().rects)) spreadPageRectsStore.setState({ rects })
}

export function spreadPageTakes(
  { types, dated, inserts, insertIds, memo }: SpreadView,
  rects: SpreadRects,
): SpreadPage[] {
  return (['verso', 'recto'] as const).map((side, index) => {
    const page = { side, rect: rects[side] }
    if (memo && side === 'verso') return { ...page, takes: null }
    if (types[index] === 'cover') return { ...page, takes: 'cover' }
    const at = inserts[index] ? insertIds[index] && `i:${insertIds[index]}` : dated[index] && `d:${dated[index]}`
    return at ? { ...page, takes: 'paper', at } : { ...page, takes: null }
  })
}

export function spreadPagesNow(): SpreadPage[] | null {
  const { view } = deskSpreadView.getState()
  const { rects } = spreadPageRectsStore.getState()
  return view && rects && spreadPageTakes(view, rects)
}

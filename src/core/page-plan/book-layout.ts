// What lies on the two sides of an open book, and which pages a turn moves.
import type { PageView } from '../pads/on-page.ts'
import type { PageSide } from '../page/rings.ts'
import type { PageKind } from '../records/types.ts'
import {
  type BookLeafRef,
  type BookSequence,
  clampSpread,
  isPageLeaf,
  pageAtLeaf,
  rectoLeafOf,
  versoLeafOf,
} from './leaves.ts'

export interface BookPage {
  readonly kind: PageKind
  /** The number of its leaf, which shifts when a day before it is hidden or added. */
  readonly P: number
  readonly leaf: BookLeafRef
  readonly side: PageSide
  /** Not the leaf itself but the memo page that faces it. */
  readonly memo?: PageView
}

/** The book as it is bound; further pages of one day side by side; or a page with its memo page. */
export type LeafLayout =
  | { readonly spread: number }
  | { readonly left: number; readonly right: number | null }
  | { readonly memo: PageView; readonly P: number }

export interface BookSides {
  readonly left: BookPage | null
  readonly right: BookPage | null
}

/** The blank paper beside a page of a pair that has no second one. It is no leaf of the book. */
export const FILLER_LEAF = -2

export function leafSides(book: BookSequence, layout: LeafLayout): BookSides {
  const page = (P: number, side: PageSide): BookPage | null => {
    const leaf: BookLeafRef | null = P === FILLER_LEAF ? { type: 'blank' } : pageAtLeaf(P, book)
    return leaf && { kind: book.kind, P, leaf, side }
  }
  if ('memo' in layout) {
    const right = page(layout.P, 'recto')
    return { left: right && { ...right, side: 'verso', memo: layout.memo }, right }
  }
  if ('left' in layout) return { left: page(layout.left, 'verso'), right: page(layout.right ?? FILLER_LEAF, 'recto') }
  const spread = clampSpread(layout.spread, book)
  return { left: page(versoLeafOf(spread), 'verso'), right: page(rectoLeafOf(spread), 'recto') }
}

export const pagesOf = ({ left, right }: BookSides): BookPage[] => [left, right].filter((page) => page !== null)

/** The two faces of the leaf that turns, and what comes out from under it; nothing does under a cover. */
export interface TurnPages {
  readonly front: BookPage
  readonly back: BookPage
  readonly revealed: BookPage | null
}

export function turnReveal(book: BookSequence, dir: number, from: LeafLayout, to: LeafLayout): TurnPages | null {
  const [now, next] = [leafSides(book, from), leafSides(book, to)]
  const [front, back, revealed] = dir > 0 ? [now.right, next.left, next.right] : [now.left, next.right, next.left]
  return front && back && { front, back, revealed }
}

export const pagesOfTurn = ({ front, back, revealed }: TurnPages): BookPage[] =>
  revealed ? [front, back, revealed] : [front, back]

const FARTHEST_STEP = 5

/** The next leaf that the window can be on. */
export function nearestUsableLeaf(book: BookSequence, from: number, dir: number): number | null {
  if (from < 0) return null
  for (let step = 1; step <= FARTHEST_STEP; step++) {
    const leaf = pageAtLeaf(from + step * dir, book)
    if (!leaf) return null
    if (isPageLeaf(leaf)) return from + step * dir
  }
  return null
}

/** Names a leaf by what it shows. */
export function leafKey(leaf: BookLeafRef): string {
  return leaf.type === 'dated' ? `d${leaf.index}${leaf.slot ? `:${leaf.slot}` : ''}` : leaf.type
}

/** Covers are stiff on both of their faces. */
export const isBoard = ({ type }: BookLeafRef): boolean =>
  type === 'cover' || type === 'insideCover' || type === 'insideBack' || type === 'backCover'

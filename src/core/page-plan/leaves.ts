// A planner as a bound book: which page lies on which leaf, and which leaves face each other. Leaves are counted from the
// cover, 0; even ones are right-hand sides. Spread s shows the leaves 2s - 1 and 2s; spread 0 is the cover alone.

import type { PageKind } from '../records/types.ts'

export type BookLeafRef =
  | { readonly type: 'cover' | 'insideCover' | 'motto' | 'blank' | 'insideBack' | 'backCover' }
  | {
      readonly type: 'dated'
      /** The day, week or month, counted from the start of the planner. */
      readonly index: number
      /** Which of its pages; absent for the own page. */
      readonly slot?: number
    }

export interface PageAt {
  readonly index: number
  readonly slot: number
}

/** Counts the dated pages of a book in which a day, week or month has several. */
export interface LeafPager {
  /** Null for a planner without an end. */
  readonly count: number | null
  at(page: number): PageAt
  of(index: number, slot: number): number
}

/** The pages of one kind in their order. */
export interface BookSequence {
  readonly kind: PageKind
  /** The index of the last page; null for a planner without an end. */
  readonly last: number | null
  /** Days that are left out, rising. */
  readonly hidden?: readonly number[]
  /** Counts in place of `hidden`. */
  readonly seq?: LeafPager
}

const [FIRST_LEAF, MOTTO_LEAF] = [3, 2]
const frontLeaves = ['cover', 'insideCover', 'motto'] as const

export function bookSequence(
  kind: PageKind,
  last: number | null,
  hiddenDays: readonly number[] = [],
  seq: LeafPager | null = null,
): BookSequence {
  if (seq) return { kind, last, seq }
  const counts = (index: number) => Number.isInteger(index) && index >= 0 && (last === null || index <= last)
  const hidden = kind === 'daily' ? [...new Set(hiddenDays.filter(counts))].toSorted((a, b) => a - b) : []
  return hidden.length > 0 ? { kind, last, hidden } : { kind, last }
}

/** The same number of pages for each week or month. */
export function spreadPager(lastIndex: number | null, per = 2): LeafPager {
  return {
    count: lastIndex === null ? null : (lastIndex + 1) * per,
    at: (page) => ({ index: Math.floor(Math.max(0, page) / per), slot: Math.max(0, page) % per }),
    of: (index, slot) => Math.max(0, index) * per + Math.min(per - 1, Math.max(0, slot)),
  }
}

/** How many hidden days come before this one. */
export function hiddenBefore(index: number, { hidden = [] }: BookSequence): number {
  let [low, high] = [0, hidden.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (hidden[middle]! < index) low = middle + 1
    else high = middle
  }
  return low
}

/** The day, week or month on a dated leaf. */
export function datedIndexOfLeaf(leaf: number, { hidden = [] }: BookSequence): number {
  let index = leaf - FIRST_LEAF
  for (const day of hidden) {
    if (day > index) break
    index++
  }
  return index
}

/** The leaf of the last dated page; null for a planner without an end. */
export function lastLeaf({ last, hidden = [], seq }: BookSequence): number | null {
  if (seq) return seq.count === null ? null : FIRST_LEAF + Math.max(0, seq.count - 1)
  return last === null ? null : FIRST_LEAF + last - hidden.length
}

export interface BackMatter {
  readonly blank: number | null
  readonly insideBack: number
  readonly backCover: number
}

/** A blank leaf comes in where the inside of the back cover would not be a right-hand side. */
export function backMatter(sequence: BookSequence): BackMatter | null {
  const last = lastLeaf(sequence)
  if (last === null) return null
  const blank = last % 2 === 0 ? last + 1 : null
  const insideBack = (blank ?? last) + 1
  return { blank, insideBack, backCover: insideBack + 1 }
}

export function leafCount(sequence: BookSequence): number | null {
  const back = backMatter(sequence)
  return back && back.backCover + 1
}

/** -1 for a leaf that the book does not have. A hidden day stands on the leaf of the next one that is shown. */
export function leafIndexOf(ref: BookLeafRef, sequence: BookSequence): number {
  if (ref.type === 'dated') {
    const { index, slot = 0 } = ref
    if (sequence.seq) return FIRST_LEAF + sequence.seq.of(index, slot)
    const leaf = FIRST_LEAF + index - hiddenBefore(index, sequence)
    const last = lastLeaf(sequence)
    return sequence.hidden && last !== null ? Math.min(last, Math.max(MOTTO_LEAF, leaf)) : leaf
  }
  if (ref.type === 'blank' || ref.type === 'insideBack' || ref.type === 'backCover')
    return backMatter(sequence)?.[ref.type] ?? -1
  return frontLeaves.indexOf(ref.type)
}

export function pageAtLeaf(leaf: number, sequence: BookSequence): BookLeafRef | null {
  if (!Number.isInteger(leaf) || leaf < 0) return null
  const front = frontLeaves[leaf]
  if (front) return { type: front }
  const last = lastLeaf(sequence)
  if (last === null || leaf <= last) {
    if (!sequence.seq) return { type: 'dated', index: datedIndexOfLeaf(leaf, sequence) }
    const { index, slot } = sequence.seq.at(leaf - FIRST_LEAF)
    return slot === 0 ? { type: 'dated', index } : { type: 'dated', index, slot }
  }
  const back = backMatter(sequence)
  const type = (['blank', 'insideBack', 'backCover'] as const).find((name) => back?.[name] === leaf)
  return type ? { type } : null
}

export const leafToSpread = (leaf: number): number => Math.floor((leaf + 1) / 2)
export const versoLeafOf = (spread: number): number => 2 * spread - 1
export const rectoLeafOf = (spread: number): number => 2 * spread

/** Monthly books open at their first month. */
export const firstSpread = ({ kind }: BookSequence): number => (kind === 'monthly' ? leafToSpread(FIRST_LEAF) : 0)

export function lastSpread(sequence: BookSequence): number | null {
  const leaf = sequence.kind === 'monthly' ? lastLeaf(sequence) : (backMatter(sequence)?.backCover ?? null)
  return leaf === null ? null : leafToSpread(leaf)
}

export function clampSpread(spread: number, sequence: BookSequence): number {
  return Math.min(lastSpread(sequence) ?? Infinity, Math.max(firstSpread(sequence), spread))
}

export function canStepSpread(spread: number, delta: number, sequence: BookSequence): boolean {
  const target = spread + delta
  return delta !== 0 && clampSpread(target, sequence) === target
}

export interface SpreadPages {
  readonly verso: BookLeafRef | null
  readonly recto: BookLeafRef | null
}

export function spreadPages(spread: number, sequence: BookSequence): SpreadPages {
  return {
    verso: spread === 0 ? null : pageAtLeaf(versoLeafOf(spread), sequence),
    recto: pageAtLeaf(rectoLeafOf(spread), sequence),
  }
}

/** So many spreads are drawn for a planner without an end. */
const OPEN_END = 120

/** The spreads that remain on each side. */
export function spreadRoom(spread: number, sequence: BookSequence): { readonly left: number; readonly right: number } {
  const monthly = sequence.kind === 'monthly'
  const left = monthly ? Math.max(0, spread - firstSpread(sequence)) : spread
  const count = monthly ? lastSpread(sequence) : leafCount(sequence)
  if (count === null) return { left, right: OPEN_END }
  return { left, right: Math.max(0, (monthly ? count : count / 2) - spread) }
}

/** How deep the pile of pages beside an open book is drawn, in pixels. */
export function stackDepth(spreads: number): number {
  return spreads > 0 ? Math.min(5, 0.8 + 4.2 * Math.sqrt(spreads / 180)) : 0
}

/** How many page edges show such a pile. */
export function stackEdgeCount(depth: number): number {
  return depth > 0 ? Math.min(5, Math.max(1, Math.round(depth / 1.25))) : 0
}

/** Whether the window can be on that leaf: covers have insides, and the book may end with blank paper. */
export function isPageLeaf(ref: BookLeafRef | null): ref is BookLeafRef {
  return ref?.type === 'cover' || ref?.type === 'motto' || ref?.type === 'dated'
}

export function sameLeaf(a: BookLeafRef | null, b: BookLeafRef | null): boolean {
  if (a?.type !== 'dated' || b?.type !== 'dated') return a !== null && a.type === b?.type
  return a.index === b.index && (a.slot ?? 0) === (b.slot ?? 0)
}

/** The page that a turn to this spread arrives at: of the two the one that comes first on the way. */
export function landingLeaf(spread: number, direction: number, sequence: BookSequence): BookLeafRef {
  const { verso, recto } = spreadPages(spread, sequence)
  const found = (direction > 0 ? [verso, recto] : [recto, verso]).find(isPageLeaf)
  // The planner's last day may be hidden, or have pages behind its own.
  return found ?? pageAtLeaf(lastLeaf(sequence) ?? FIRST_LEAF, sequence)!
}

/** The spread that shows a leaf. One without a page of its own stays open on the leaf that a turn there led to. */
export function spreadForLeaf(ref: BookLeafRef, currentSpread: number | null, sequence: BookSequence): number {
  const own = leafToSpread(leafIndexOf(ref, sequence))
  if (currentSpread !== null && currentSpread !== own) {
    const { verso, recto } = spreadPages(currentSpread, sequence)
    const arrived = !isPageLeaf(verso) && !isPageLeaf(recto) && sameLeaf(ref, landingLeaf(currentSpread, 1, sequence))
    if (arrived) return clampSpread(currentSpread, sequence)
  }
  return clampSpread(own, sequence)
}

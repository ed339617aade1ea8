// One stroke over a timetable, from the press to the lift: which cells it covers and what they look like meanwhile. The stored
// day is not touched before the lift; until then the stroke is drawn over it, and dragging back uncovers what lay beneath.

import { EMPTY_SLOT } from '../records/day.ts'
import type { SlotRange, TimetableClock } from './clock.ts'
import { clampSlot, slotRange, slotRangeText, SLOTS_PER_HOUR, type SlotWords } from './slots.ts'

export type TimetableToolWord = 'pen' | 'eraser' | 'note' | 'meal'

/** What a stroke is made with; it stays the same until the lift. */
export interface TimetableTool {
  readonly word: TimetableToolWord
  /** The highlighter pen. */
  readonly pen: number
  /** The marker that the marker tool places. */
  readonly marker: string
}

export interface TimetableStroke extends TimetableTool {
  readonly clock: TimetableClock
  /** Cells as they are shown: where the stroke began and where it is now. */
  readonly anchor: number
  readonly current: number
  /** The pointer has left the place of the press, so this is no tap. */
  readonly moved: boolean
  /** The value that the cells take; none are painted by notes and markers. */
  readonly paint: number | null
  /** Covers whole hours. */
  readonly hours: boolean
}

/** A pen clears its own colour where it begins on it. */
export function paintValue({ word, pen }: TimetableTool, under: number | undefined): number | null {
  if (word === 'note' || word === 'meal') return null
  return word === 'eraser' || under === pen ? EMPTY_SLOT : pen
}

export function startStroke(
  tool: TimetableTool,
  clock: TimetableClock,
  stored: Pick<readonly number[], 'at'>,
  slot: number,
  hours = false,
): TimetableStroke {
  const anchor = clampSlot(slot)
  const first = hours ? anchor - (anchor % SLOTS_PER_HOUR) : anchor
  const paint = paintValue(tool, stored.at(clock.storedSlot(first)))
  return { ...tool, clock, anchor, current: anchor, moved: false, paint, hours }
}

/** The shown cells that the stroke covers. A tapped marker takes an hour, as far as the page goes. */
export function strokeRange({ word, anchor, current, moved, hours }: TimetableStroke): SlotRange {
  if (word === 'meal' && !moved) return slotRange(anchor, anchor + SLOTS_PER_HOUR - 1)
  const [first, last] = slotRange(anchor, current)
  if (!hours) return [first, last]
  return [first - (first % SLOTS_PER_HOUR), last - (last % SLOTS_PER_HOUR) + SLOTS_PER_HOUR - 1]
}

export const isEraseStroke = (stroke: TimetableStroke): boolean => stroke.paint === EMPTY_SLOT

/** The day's cells with the stroke on them; the same list when it changes none. */
export function strokeAt(stored: readonly number[], stroke: TimetableStroke): readonly number[] {
  const { paint, clock } = stroke
  if (paint === null) return stored
  const [first, last] = strokeRange(stroke)
  let cells: number[] | null = null
  for (let shown = first; shown <= last; shown++) {
    const slot = clock.storedSlot(shown)
    if (stored[slot] !== paint) (cells ??= [...stored])[slot] = paint
  }
  return cells ?? stored
}

/**
 * The stored cells of a note or marker. What lies beyond the start of the stored day, 06:00 on a page that begins at another
 * hour, is the marker's `carry`; a note leaves it out.
 */
export function markerStroke(stroke: TimetableStroke): {
  anchor: number
  span: SlotRange
  carry: SlotRange | null
  /** It went on to a later time. */
  setsEnd: boolean
} {
  const { clock } = stroke
  const anchor = clock.storedSlot(stroke.anchor)
  const pieces = clock.storedPieces(strokeRange(stroke))
  const span = pieces.find(([first, last]) => first <= anchor && anchor <= last)!
  const carry = pieces.find((piece) => piece !== span) ?? null
  return { anchor, span, carry, setsEnd: stroke.moved && stroke.current > stroke.anchor }
}

/** What is said of a stroke while it is drawn. */
export function strokeWords(stroke: TimetableStroke): SlotWords {
  return slotRangeText(...strokeRange(stroke), stroke.clock)
}

export type StrokeKind = 'paint' | 'erase' | 'note' | 'meal'

export function strokeKind(stroke: TimetableStroke): StrokeKind {
  if (stroke.word === 'note' || stroke.word === 'meal') return stroke.word
  return isEraseStroke(stroke) ? 'erase' : 'paint'
}

/** How far a press may stray and still be a tap, in pixels. */
export const pressSlop = (pointerType: string): number => (pointerType === 'mouse' ? 3 : 8)

/** A pen that comes so far draws; until then a hasty tap may have strayed, and picks no letters either. */
export const PEN_DRAWS_PX = 16

export function movedBeyond(a: { x: number; y: number }, b: { x: number; y: number }, slop: number): boolean {
  return Math.hypot(b.x - a.x, b.y - a.y) > slop
}

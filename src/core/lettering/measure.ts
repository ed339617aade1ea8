// Which measurer each handwriting is measured with, and what it has measured so far.
// Canvases belong to the views: they hand their measurers in here. Without one the tables of the classic handwriting serve.

import { DEFAULT_HAND_FONT, type HandFontId } from './hand-fonts.ts'
import { builtinMeasure } from './advances.ts'
import type { Segments } from './breaks.ts'

/** Answers the width of a text in em. */
export type Measurer = (text: string) => number

/** A line as the positions of its start and its end in the text. */
export type LineRange = readonly [start: number, end: number]

export interface MeasureContext {
  readonly measurer: Measurer
  /** Widths by grapheme; single units go by their number. */
  readonly cache: Map<string | number, number>
  readonly wrapCache: Map<string, readonly LineRange[]>
}

const contextOver = (measurer: Measurer): MeasureContext => ({ measurer, cache: new Map(), wrapCache: new Map() })

const contexts = new Map<HandFontId, MeasureContext>()

export function contextOf(font: HandFontId): MeasureContext {
  let context = contexts.get(font)
  if (!context) contexts.set(font, (context = contextOver(builtinMeasure)))
  return context
}

/** Sets what the classic handwriting is measured with; everything measured before is forgotten. */
export function setDefaultMeasurer(measurer: Measurer = builtinMeasure): void {
  contexts.set(DEFAULT_HAND_FONT, contextOver(measurer))
}

/** The same for another handwriting, once its face has loaded. */
export function registerFontMeasurer(font: HandFontId, measurer: Measurer | null = builtinMeasure): void {
  if (font !== DEFAULT_HAND_FONT) contexts.set(font, contextOver(measurer ?? builtinMeasure))
}

/** Text whose words stay whole measures what the tables don't cover as one piece, which takes another measurer. */
let coveredMeasurer: (() => Measurer | null) | null = null
let derived: { base: MeasureContext; context: MeasureContext } | null = null

export function setCoveredMeasurer(make: (() => Measurer | null) | null): void {
  coveredMeasurer = make
  derived = null
}

export function measuredContextOf(font: HandFontId): MeasureContext {
  const base = contextOf(font)
  if (font !== DEFAULT_HAND_FONT) return base
  if (derived?.base !== base) {
    const measurer = coveredMeasurer?.()
    derived = { base, context: measurer ? contextOver(measurer) : base }
  }
  return derived.context
}

/**
 * Forgets every width. A view calls this when fonts finished loading: what was measured before came from the face that
 * stood in for the missing one.
 */
export function renewMeasures(): void {
  for (const [font, context] of contexts) contexts.set(font, contextOver(context.measurer))
  derived = null
}

/** The stops of a tab lie so many blanks apart, as in `fonts.css`: after Hangul that leaves two to six. */
export const TAB_BLANKS = 6

/** From a place in its line to the next stop, which is never so near that the words around it meet. */
function tabWidth(context: MeasureContext, from: number): number {
  const blank = context.measurer(' ')
  const stop = blank * TAB_BLANKS
  const left = stop - (from % stop)
  return left < blank / 2 ? left + stop : left
}

/**
 * Width in em of a segment that begins `from` the start of its line. Hangul that came in pieces is measured as the syllables it
 * shows.
 */
export function segmentWidth(context: MeasureContext, segments: Segments, index: number, from: number): number {
  const unit = segments.unit(index)
  if (unit === 0x09) return tabWidth(context, from)
  const key = unit < 0 ? segments.grapheme(index) : unit
  let width = context.cache.get(key)
  if (width === undefined) {
    width = context.measurer(segments.grapheme(index).normalize('NFC'))
    context.cache.set(key, width)
  }
  return width
}

// Printed words: their width from a fixed table, so that labels are laid out alike in every window, picture and print.

import { charCount } from '../base/text.ts'
import { cutToFit } from './cut.ts'
import { UI_FONT_ADVANCES, type PrintWeight } from './print-advances.ts'

export { UI_FONT_ADVANCES, type PrintWeight }

/** Weights that printed labels of the pages are drawn in. */
export const PRINT_WEIGHTS: Readonly<Record<PrintWeight, number>> = {
  regular: 400,
  medium: 500,
  demiBold: 700,
  bold: 800,
}

/** Height of a capital for a size of 1. */
export const PRINT_CAP_HEIGHT = 0.705

/** The row of the table that a numeric weight is measured with; 600 counts as medium. */
export function weightClassOf(weight: number): PrintWeight {
  if (weight >= 800) return 'bold'
  if (weight >= 700) return 'demiBold'
  return weight >= 500 ? 'medium' : 'regular'
}

/** Width in em, or null when the table lacks a character. */
export function fitTextWidth(text: string, weight: number): number | null {
  const { ascii, extra } = UI_FONT_ADVANCES[weightClassOf(weight)]
  let width = 0
  for (const char of text) {
    const advance = ascii[char.codePointAt(0)! - 32] ?? extra[char]
    if (advance === undefined) return null
    width += advance
  }
  return width
}

export interface TextPiece {
  readonly text: string
  readonly length: number
  /** What is stretched to reach the length. */
  readonly adjust: 'spacing' | 'spacingAndGlyphs'
}

/**
 * The text in pieces that each take an exact length; null when the table lacks a character. Dashes and "…" are other glyphs on some
 * machines, and must not push the letters apart.
 */
export function fitTextPieces(text: string, size: number, weight: number, tracking = 0): TextPiece[] | null {
  if (fitTextWidth(text, weight) === null) return null
  return text
    .split(/([—–]+|…)/)
    .filter(Boolean)
    .map((piece) => ({
      text: piece,
      length: fitTextWidth(piece, weight)! * size + tracking * Array.from(piece).length,
      adjust: /^[—–]/.test(piece) ? 'spacingAndGlyphs' : 'spacing',
    }))
}

/** The text as far as it fits a width, ending in "…" when it was cut; null when not even two letters of it would fit. */
export function cutToPrintWidth(text: string, width: number, size: number): string | null {
  const whole = text.trim()
  if (!whole || width <= 0) return null
  // A letter that the table lacks is as wide as a syllable.
  const fits = (part: string) =>
    Array.from(part).reduce((sum, char) => sum + (fitTextWidth(char, 600) ?? 1) * size, 0) <= width
  if (fits(whole)) return whole
  const part = cutToFit(whole, fits)
  return charCount(part) > 2 ? part : null
}

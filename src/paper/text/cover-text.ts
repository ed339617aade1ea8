// Widths of cover titles, which may be set in a handwriting or in one of the two Korean fonts of the system.

import { handFontOf, type HandFontId, INTERFACE_FONT } from '../../core/lettering/fonts.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import { canvasWidth, onFontsLoaded } from './canvas-measurers.ts'

/** Without a font a title follows the handwriting in use. */
export type CoverFont = HandFontId | 'sans' | 'serif' | undefined

/**
 * The scale turns a title's nominal size into its drawn size; the stack and weight alone decide
 * its width in em.
 */
interface SystemFont {
  readonly stack: string
  readonly scale: number
  readonly weight: number
}

const systemFonts: Readonly<Record<'sans' | 'serif', SystemFont>> = {
  sans: {
    stack: `'Malgun Gothic', 'Apple SD Gothic Neo', 'Noto Sans CJK KR', 'Noto Sans KR', ${INTERFACE_FONT}, sans-serif`,
    scale: 0.8,
    weight: 500,
  },
  serif: {
    stack:
      "'Batang', 'BatangChe', 'AppleMyungjo', 'Noto Serif CJK KR', 'Noto Serif KR', 'Nanum Myeongjo', 'Malgun Gothic', 'Noto Sans CJK KR', serif",
    scale: 0.8,
    weight: 400,
  },
}

/** The handwriting of a title; null for the fonts of the system. */
export function coverHandFont(font: CoverFont): HandFontId | null {
  return font === 'sans' || font === 'serif' ? null : (font ?? currentHandFontId())
}

/**
 * Without a font the current handwriting is looked up on each call, so a title changes its stack,
 * and with it its cache key, as soon as another handwriting is in use.
 */
function coverFontOf(font: CoverFont): SystemFont {
  if (font === 'sans' || font === 'serif') return systemFonts[font]
  const { stack, scale } = handFontOf(font ?? currentHandFontId())
  return { stack, scale, weight: 400 }
}

export const coverFontStack = (font: CoverFont): string => coverFontOf(font).stack
export const coverFontScale = (font: CoverFont): number => coverFontOf(font).scale
export const coverFontWeight = (font: CoverFont): number => coverFontOf(font).weight

const cacheLimit = 6000
const widths = new Map<string, number>()
let following = false

/** Width in em. */
export function measureTextWidth(text: string, font: CoverFont): number {
  if (text === '') return 0
  if (!following) {
    following = true
    // Widths taken while a face was missing belong to a fallback font and would otherwise stay in
    // the map.
    onFontsLoaded(() => widths.clear())
  }
  const { stack, weight } = coverFontOf(font)
  // Size is left out because widths are kept in em, so one entry serves a title at every size.
  const key = `${stack}\0${weight}\0${text}`
  let width = widths.get(key)
  if (width === undefined) {
    const measured = canvasWidth(`${weight} 100px ${stack}`, text)
    width = measured === null ? estimatedWidth(text) : measured / 100
    // The whole map is emptied when full, which keeps it at 6000 entries at most.
    if (widths.size >= cacheLimit) widths.clear()
    widths.set(key, width)
  }
  return width
}

/**
 * Rough em widths for use without a canvas: "가 a" gives 1 + 0.3 + 0.55 = 1.85.
 */
function estimatedWidth(text: string): number {
  let width = 0
  for (const char of text) width += char.codePointAt(0)! >= 0x1100 ? 1 : char === ' ' ? 0.3 : 0.55
  return width
}

/**
 * Two syllables of 1 em each in 'sans' at size 20 take 2 × 20 × 0.8 = 32.
 */
export function coverTextWidth(text: string, size: number, font: CoverFont): number {
  return measureTextWidth(text, font) * size * coverFontScale(font)
}

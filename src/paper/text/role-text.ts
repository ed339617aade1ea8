// Text on paper has one of four roles: handwriting, printed labels, stamps and the interface font. Here are the font, the width and
// the place of a text in its role.

import { cutToFit } from '../../core/lettering/cut.ts'
import { type HandFont, FONT_STACKS } from '../../core/lettering/fonts.ts'
import { fitTextWidth } from '../../core/lettering/print-text.ts'
import { stampTextWidth } from '../../core/lettering/stamp-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { canvasWidth, onFontsLoaded } from './canvas-measurers.ts'

export type TextRole = 'hand' | 'print' | 'stamp' | 'ui'
/** These look the same in every planner; for handwriting it must be said whose. */
type PrintedRole = Exclude<TextRole, 'hand'>

/** Weights of printed and stamped text; the figures of the daily grid are lighter than its words. */
export const TEXT_WEIGHTS = { regular: 400, mediumDigits: 500, medium: 600, demiBold: 700, bold: 800 } as const

export interface FontMetrics {
  readonly ascent: number
  readonly descent: number
  readonly gap: number
}

/** In em, for a size of 1. */
const FONT_METRICS: Readonly<Record<PrintedRole, FontMetrics>> = {
  print: { ascent: 1, descent: 0.366, gap: 0 },
  stamp: { ascent: 0.9668, descent: 0.2109, gap: 0 },
  ui: { ascent: 0.95, descent: 0.25, gap: 0 },
}

export function roleMetrics(role: TextRole, hand: HandFont): FontMetrics {
  if (role !== 'hand') return FONT_METRICS[role]
  if (hand.id === 'classic') return { ascent: 0.7998, descent: 0.2002, gap: 0 }
  return { ascent: hand.ascender, descent: -hand.descender, gap: 0 }
}

export const roleFamily = (role: TextRole, hand: HandFont): string => (role === 'hand' ? hand.stack : FONT_STACKS[role])

/** The size a text is drawn at: handwriting has a scale of its own. */
export const roleSize = (role: TextRole, size: number, hand: HandFont): number =>
  role === 'hand' ? size * hand.scale : size

export const codePointCount = (text: string): number => Array.from(text).length

const widths = new Map<string, number>()
let following = false

function measuredOnCanvas(font: string, text: string, size: number): number {
  if (!following) {
    following = true
    onFontsLoaded(() => widths.clear())
  }
  const key = `${font}\0${text}`
  let width = widths.get(key)
  if (width === undefined) widths.set(key, (width = canvasWidth(font, text) ?? text.length * size * 0.55))
  return width
}

/** Width in design units. Letters that the tables know never reach the canvas. */
export function measureText(text: string, role: PrintedRole, size: number, weight?: number, tracking?: number): number
export function measureText(
  text: string,
  role: TextRole,
  size: number,
  weight: number | undefined,
  tracking: number,
  hand: HandFont,
): number
export function measureText(
  text: string,
  role: TextRole,
  size: number,
  weight = 400,
  tracking = 0,
  hand?: HandFont,
): number {
  if (text === '') return 0
  const spacing = tracking * codePointCount(text)
  if (role === 'hand') return TextFit.width(text, size, hand!.id) + spacing
  const em = role === 'stamp' ? stampTextWidth(text) : role === 'print' ? fitTextWidth(text, weight) : null
  if (em !== null) return em * size + spacing
  return measuredOnCanvas(`${weight} ${size}px ${FONT_STACKS[role]}`, text, size) + spacing
}

export interface TextRun {
  readonly text: string
  readonly size: number
  readonly role?: TextRole
  readonly weight?: number
  readonly fill?: string
  readonly opacity?: number
}

/** Width of runs that stand on one line. */
export function measureRuns(
  runs: readonly TextRun[],
  role: TextRole,
  tracking: number,
  scale: number,
  hand: HandFont,
): number {
  return runs.reduce(
    (sum, run) => sum + measureText(run.text, run.role ?? role, run.size * scale, run.weight, tracking * scale, hand),
    0,
  )
}

/** The text, or as much of it as fits before "…"; never less than one character. */
export function ellipsizeToWidth(text: string, role: PrintedRole, size: number, width: number, weight?: number): string
export function ellipsizeToWidth(
  text: string,
  role: TextRole,
  size: number,
  width: number,
  weight: number,
  hand: HandFont,
): string
export function ellipsizeToWidth(
  text: string,
  role: TextRole,
  size: number,
  width: number,
  weight = 400,
  hand?: HandFont,
): string {
  const widthOf = (part: string) => measureText(part, role, size, weight, 0, hand!)
  if (widthOf(text) <= width) return text
  return cutToFit(text, (part) => widthOf(part) <= width, 1)
}

/** Shrinks in steps until the width at a scale is within the limit, at most to about half. */
export function shrinkToFit(limit: number, widthAt: (scale: number) => number): number {
  let scale = 1
  while (scale > 0.5 && widthAt(scale) > limit) scale *= 0.92
  return scale
}

/** Where the point that a text is placed by lies in its box: shares of its width and its height. */
export const svgAnchors = {
  leading: [0, 0.5],
  center: [0.5, 0.5],
  trailing: [1, 0.5],
  top: [0.5, 0],
  bottom: [0.5, 1],
  topLeading: [0, 0],
} as const

export type SvgAnchor = keyof typeof svgAnchors

/** The baseline that puts a share of the text's height at `y`. */
export function baselineFor(y: number, share: number, ascent: number, descent: number, gap = 0): number {
  return y - share * (ascent + descent + gap) + ascent
}

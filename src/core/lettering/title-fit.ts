// Fits a title into its box: the planner's name on the cover, headings of inserted pages.

import type { HandFontId } from './hand-fonts.ts'
import { cutToFit } from './cut.ts'
import { TextFit } from './text-fit.ts'
import { wrapWords } from './words.ts'
import { lineRangesKeepWords, measuredWidth, wrapKeepWords } from './wrap.ts'

const smallest = 0.4
const step = 0.94

const trimEnd = (line: string) => line.replace(/[\s\u0085]+$/, '')

export interface FittedTitle {
  readonly scale: number
  readonly lines: readonly string[]
  readonly truncated: boolean
}

/** At most two lines of whole words, shrunk first and then cut with "…". */
export function fitTwoLines(
  title: string,
  size: number,
  width: number,
  maxHeight: number,
  font: HandFontId,
): FittedTitle {
  const text = title.replaceAll('\t', ' ')
  const linesAt = (scale: number) => wrapKeepWords(text, size * scale, width, font)
  const fits = (scale: number) => {
    const count = linesAt(scale).length
    return count <= 2 && count * TextFit.lineHeight(size * scale, font) <= maxHeight
  }
  let scale = TextFit.fitScale(text, size, width, maxHeight, 2, smallest, font)
  while (scale > smallest && !fits(scale)) scale *= step
  scale = Math.max(scale, smallest)
  if (fits(scale)) return { scale, lines: linesAt(scale).map(trimEnd), truncated: false }

  const room = Math.floor(maxHeight / TextFit.lineHeight(size * scale, font) + 1e-9)
  const ranges = lineRangesKeepWords(text, size * scale, width, font)
  const last = Math.min(Math.max(room, 1), 2, ranges.length) - 1
  const whole = ranges.slice(0, last).map(({ location, length }) => trimEnd(text.slice(location, location + length)))
  const [rest] = text.slice(ranges[last]!.location).split(/[\n\v\f\r\u0085\u2028\u2029]/, 1)
  const end = cutToFit(rest!, (part) => measuredWidth(part, size * scale, font) <= width)
  return { scale, lines: [...whole, end], truncated: true }
}

/** The upper end when it fits, else the largest value near it that does. */
function largestScale(low: number, high: number, fits: (scale: number) => boolean): number {
  if (fits(high)) return high
  for (let halving = 0; halving < 18; halving++) {
    const middle = (low + high) / 2
    if (fits(middle)) low = middle
    else high = middle
  }
  return low
}

export interface TitleOptions {
  readonly maxLines?: number
  readonly minScale?: number
  readonly font: HandFontId
}

/** The largest title that takes no more than its lines; a title that is too long still shrinks into the height. */
export function fitTitleLines(
  text: string,
  size: number,
  width: number,
  height: number,
  { maxLines = 2, minScale = 0.45, font }: TitleOptions,
): { scale: number; lines: readonly string[] } {
  for (const breakInside of [false, true]) {
    const linesAt = (scale: number) => wrapWords(text, size * scale, width, breakInside, font)
    const fits = (scale: number) => (linesAt(scale)?.length ?? Infinity) <= maxLines
    if (!fits(minScale)) continue
    const scale = largestScale(minScale, 1, fits)
    return { scale, lines: linesAt(scale)! }
  }
  const linesAt = (scale: number) => wrapWords(text, size * scale, width, true, font)!
  const fits = (scale: number) => linesAt(scale).length * size * scale * 1.1 <= height
  const scale = largestScale(0.2, minScale, fits)
  return { scale, lines: linesAt(scale) }
}

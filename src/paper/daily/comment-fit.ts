// How large a day's comment is written so that it fits its box. The classic handwriting and the planner's own are both asked, so
// that a comment written in one of them still fits when the page is shown in the other.

import { DailyPageGeometry as P, headerBoxInner, paperHeaderGeometry } from '../../core/daily/layout.ts'
import { endLine } from '../../core/lettering/cut.ts'
import type { HandFontId } from '../../core/lettering/hand-fonts.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { wrapKeepWords } from '../../core/lettering/wrap.ts'

export const COMMENT_FIT = (() => {
  const box = headerBoxInner(P.commentBox)
  return { box, size: paperHeaderGeometry.commentFont, width: box.width - 16, height: box.height - 6, floor: 0.4 }
})()
const { size, width, height, floor } = COMMENT_FIT

/** The most lines a comment can have at its smallest. */
const commentLineLimit = Math.max(1, Math.floor(height / TextFit.lineHeight(size * floor, 'classic')))

const fitFonts = (own: HandFontId): HandFontId[] => (own === 'classic' ? ['classic'] : ['classic', own])

/** How many lines a comment takes. The empty line behind a trailing break counts while it is being written. */
export function commentLineCount(text: string, scale: number, countTrailingBreak: boolean, font: HandFontId): number {
  const extra = countTrailingBreak && /[\r\n]$/.test(text) ? 1 : 0
  return TextFit.wrap(text, size * scale, width, font).length + extra
}

function fits(text: string, scale: number, trailing: boolean, font: HandFontId): boolean {
  return commentLineCount(text, scale, trailing, font) * TextFit.lineHeight(size * scale, font) <= height + 1e-6
}

const fitsAtFloor = (text: string, own: HandFontId) => fitFonts(own).every((font) => fits(text, floor, true, font))

function scaleIn(text: string, editing: boolean, font: HandFontId): number {
  let scale = 1
  while (scale > floor && !fits(text, scale, editing, font)) scale *= 0.94
  return Math.max(scale, floor)
}

/** The scale of a comment, and its shortened text when it does not fit even at the smallest. */
export function commentFit(comment: string, editing: boolean, own: HandFontId): { text: string | null; scale: number } {
  const scale = Math.min(...fitFonts(own).map((font) => scaleIn(comment, editing, font)))
  if (editing || fitsAtFloor(comment, own)) return { text: null, scale }
  const lines = TextFit.wrap(comment, size * floor, width, 'classic')
  if (lines.length <= commentLineLimit) return { text: null, scale }
  const shown = lines.slice(0, commentLineLimit)
  shown.push(endLine(shown.pop()!, lines[commentLineLimit]))
  return { text: shown.join('\n'), scale }
}

/** The lines as they are drawn: words stay whole where there is room for that, and the lines are about equally long. */
export function commentLines(text: string, scale: number, font: HandFontId): { lines: string[]; keepWords: boolean } {
  const room = Math.max(1, Math.floor((height + 1e-6) / TextFit.lineHeight(size * scale, font)))
  const wrap = (within: number) => wrapKeepWords(text, size * scale, within, font)
  const whole = wrap(width)
  if (whole.length > room || whole.some((line) => TextFit.width(line.trimEnd(), size * scale, font) > width + 1))
    return { lines: TextFit.wrap(text, size * scale, width, font), keepWords: false }
  // The narrowest box that needs no further line balances them.
  let [narrow, wide] = [width / 4, width]
  for (let step = 0; step < 7 && whole.length > 1; step++) {
    const middle = (narrow + wide) / 2
    if (wrap(middle).length > whole.length) narrow = middle
    else wide = middle
  }
  return { lines: wrap(wide), keepWords: true }
}

/** Whether a change of the comment is taken over: line breaks only while they fit. Typing never stops, the text shrinks. */
export function acceptCommentChange(old: string, next: string, own: HandFontId): boolean {
  return !onlyBreaksAdded(old, next) || fitsAtFloor(next, own) || notLonger(next, old, own)
}

function notLonger(a: string, b: string, own: HandFontId): boolean {
  return fitFonts(own).every((font) => commentLineCount(a, floor, true, font) <= commentLineCount(b, floor, true, font))
}

function onlyBreaksAdded(old: string, next: string): boolean {
  if (old === next) return false
  let start = 0
  while (start < old.length && start < next.length && old[start] === next[start]) start++
  let end = 0
  const most = Math.min(old.length, next.length) - start
  while (end < most && old.at(-1 - end) === next.at(-1 - end)) end++
  return /^[\r\n]*$/.test(next.slice(start, next.length - end))
}

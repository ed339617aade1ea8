// Wraps a title word by word: white space parts words, and a word is broken only when that is allowed.

import type { HandFontId } from './hand-fonts.ts'
import { graphemesOf } from './breaks.ts'
import { contextOf } from './measure.ts'
import { widthIn } from './wrap.ts'

/** The lines at a drawn size; null when a word is wider than a line and must stay whole. */
export function wrapWords(
  text: string,
  size: number,
  width: number,
  breakInside: boolean,
  font: HandFontId,
): string[] | null {
  const context = contextOf(font)
  const fits = (line: string) => widthIn(context, line, size) <= width - 1
  const lines: string[] = []
  let line = ''
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const joined = line ? `${line} ${word}` : word
    if (fits(joined)) {
      line = joined
      continue
    }
    if (line) lines.push(line)
    line = word
    if (fits(word)) continue
    if (!breakInside) return null
    line = ''
    for (const grapheme of graphemesOf(word)) {
      if (line && !fits(line + grapheme)) {
        lines.push(line)
        line = ''
      }
      line += grapheme
    }
  }
  return line || !lines.length ? [...lines, line] : lines
}

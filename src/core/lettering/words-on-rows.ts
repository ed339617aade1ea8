// Where the words of a text stand on its rows, and where a press beside them still means it: elsewhere the paper is free.
import type { HandFontId } from './hand-fonts.ts'
import { alignedX, alignsOf, linesOnRows, type RuledRows } from './ruled-text.ts'
import { TextFit } from './text-fit.ts'
import { trimLineBreaks } from './wrap.ts'

/** The square of a grid: a new text begins in the pressed one, and so never on the last letters of its neighbour. */
const BEHIND_WORDS = 50.3

/** One line of words, as high as its letters. */
export interface Words {
  readonly x0: number
  readonly x1: number
  readonly y0: number
  readonly y1: number
}

export const touch = (a: Words, b: Words) => a.x0 < b.x1 && b.x0 < a.x1 && a.y0 < b.y1 && b.y0 < a.y1

export function wordsOf(text: string, al: string, rows: RuledRows, font: HandFontId): Words[] {
  const { left, width, top, pitch, fs } = rows
  const lines = linesOnRows(text, rows, font)
  const aligns = alignsOf(al, text.split('\n').length)
  return lines.map(({ location, length }, row) => {
    const line = trimLineBreaks(text.slice(location, location + length))
    // The last row may be empty, and waits for a letter.
    const least = row === lines.length - 1 ? fs / 4 : 0
    const long = Math.min(width, Math.max(least, TextFit.width(line, fs, font)))
    const x0 = alignedX(left, width, long, aligns[text.slice(0, location).split('\n').length - 1]!)
    const middle = top + (row + 0.5) * pitch
    return { x0, x1: x0 + long, y0: middle - fs / 2, y1: middle + fs / 2 }
  })
}

export const roomAround = ({ x0, x1, y0, y1 }: Words, pitch: number): Words => {
  const middle = (y0 + y1) / 2
  return { x0, x1: x1 + BEHIND_WORDS, y0: middle - pitch / 2, y1: middle + pitch / 2 }
}

/** Where a press means a text: on each of its lines and a little beyond, but not on the words of others. */
export function pressedRooms(
  text: string,
  al: string,
  rows: RuledRows,
  others: readonly Words[],
  font: HandFontId,
): Words[] {
  return wordsOf(text, al, rows, font).map((line) => {
    let { x0, x1, y0, y1 } = roomAround(line, rows.pitch)
    for (const other of others) {
      if (!touch({ x0, x1, y0, y1 }, other)) continue
      if (other.x0 >= line.x1) x1 = other.x0
      else if (other.x1 <= line.x0) x0 = other.x1
      else if (other.y0 >= line.y1) y1 = other.y0
      else if (other.y1 <= line.y0) y0 = other.y1
    }
    return { x0, x1, y0, y1 }
  })
}

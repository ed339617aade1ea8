// How free texts share a page. Each reaches as far to the right as it was placed, mostly to the end of the paper: it wraps before a
// neighbour that its words would run into, and before a photo that would hide them.
import type { TextBoxPlace } from '../inserts/attachments.ts'
import type { PageForm } from '../inserts/forms.ts'
import { TEXT_BOX_LIMITS } from '../inserts/text-boxes.ts'
import type { HandFontId } from '../lettering/hand-fonts.ts'
import type { RuledRows } from '../lettering/ruled-text.ts'
import { roomAround, touch, type Words, wordsOf } from '../lettering/words-on-rows.ts'
import { textBoxRuling } from './placing.ts'

export interface FreeText {
  readonly id: string
  readonly place: TextBoxPlace
  readonly text: string
  readonly al: string
}

interface LaidText {
  /** What its neighbours leave it. */
  readonly width: number
  readonly words: readonly Words[]
}

export type LaidTexts = ReadonlyMap<string, LaidText>

/** In its own width, unless a narrower one keeps it off the words of all others. */
function layBeside(
  { text, al }: Pick<FreeText, 'text' | 'al'>,
  own: RuledRows,
  others: readonly Words[],
  font: HandFontId,
  natural: LaidText = { width: own.width, words: wordsOf(text, al, own, font) },
): LaidText {
  for (let laid = natural; ;) {
    const met = others.filter((other) => laid.words.some((line) => touch(line, other)))
    if (met.length === 0) return laid
    const width = Math.min(...met.map(({ x0 }) => x0)) - own.fs / 2 - own.left
    if (width < 2 * own.fs) return natural
    laid = { width, words: wordsOf(text, al, { ...own, width }, font) }
    if (laid.words.length > own.count) return natural
  }
}

const rowsOf = (form: PageForm, place: TextBoxPlace): RuledRows => {
  const { region } = textBoxRuling(form, place)
  return { ...region, count: Math.min(region.count, TEXT_BOX_LIMITS.maxLines) }
}

const wordsBeside = (laid: LaidTexts, id: string): Words[] =>
  [...laid].flatMap(([other, { words }]) => (other === id ? [] : words))

/** From right to left, as each gives way to those on its right. */
export function layFreeTexts(
  form: PageForm,
  texts: readonly FreeText[],
  font: HandFontId,
  photos: readonly Words[] = [],
): LaidTexts {
  const all = texts.map((own) => ({ own, rows: rowsOf(form, own.place) }))
  const laid = new Map(all.map(({ own, rows }) => [own.id, layBeside(own, rows, [], font)]))
  laid.set('', { width: 0, words: photos })
  for (const { own, rows } of all.sort((a, b) => b.rows.left - a.rows.left))
    laid.set(own.id, layBeside(own, rows, wordsBeside(laid, own.id), font, laid.get(own.id)))
  return laid
}

/** Whether a text finds room for these words, and runs into no other that it has not met yet. */
export function hasRoomFor(
  form: PageForm,
  texts: readonly FreeText[],
  own: FreeText,
  words: string,
  font: HandFontId,
  photos: readonly Words[] = [],
): boolean {
  const rows = rowsOf(form, own.place)
  const laid = layFreeTexts(form, [...texts.filter(({ id }) => id !== own.id), own], font, photos)
  const now = laid.get(own.id)!.words
  const others = wordsBeside(laid, own.id).filter((other) => !now.some((line) => touch(line, other)))
  const next = layBeside({ ...own, text: words }, rows, others, font).words
  return next.length <= rows.count && !next.some((line) => others.some((other) => touch(line, other)))
}

/** How wide a text can be before its rows meet the words of another on their right. */
export function widthBeside(form: PageForm, laid: LaidTexts, id: string, place: TextBoxPlace): number {
  const { left, width, fs } = rowsOf(form, place)
  const own = laid.get(id)!.words
  const end = Math.max(...own.map(({ x1 }) => x1))
  const isNext = (other: Words) => other.x0 >= end && own.some((line) => touch({ ...line, x1: left + width }, other))
  const next = Math.min(left + width, ...wordsBeside(laid, id).flatMap((other) => (isNext(other) ? other.x0 - fs : [])))
  return Math.max(next, end) - left
}

/** The words of others that stand where a press would else mean this text. */
export function wordsNear(laid: LaidTexts, id: string, pitch: number): Words[] {
  const rooms = laid.get(id)!.words.map((line) => roomAround(line, pitch))
  return wordsBeside(laid, id).filter((other) => rooms.some((room) => touch(room, other)))
}

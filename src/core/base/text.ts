// Small rules about texts and numbers that many subjects share.
import { changesIn, isInWord, sharedEnds } from './text-changes.ts'

/** Characters as a person counts them in a limit: code points. */
export function charCount(text: string): number {
  let count = 0
  for (const _ of text) count++
  return count
}

/** The first `max` code points of the text. */
export function cutCharacters(text: string, max: number): string {
  if (text.length <= max) return text
  let end = 0
  let left = max
  for (const character of text) {
    if (left-- <= 0) break
    end += character.length
  }
  return text.slice(0, end)
}

/**
 * What a record takes in place of another text. One that has been longer since earlier days loses only what its person takes out: its field
 * lets it grow no more.
 */
export const cutAfter = (before: unknown, text: string, cut: (text: string) => string): string =>
  typeof before === 'string' && cut(before) !== before ? text : cut(text)

/** Other programs end some lines with signs that a field doesn't break at, as a page does. Each of them is one character. */
export const withPlainBreaks = (text: string): string => text.replace(/[\v\f\u0085\u2028\u2029]/g, '\n')

/**
 * A text for a single line; with `from`, only what follows there. Its lines stay apart: 500 above 700 is neither 500700 nor "500 700",
 * which is read so.
 */
export function withoutBreaks(text: string, from = 0): string {
  return text.replace(/[\r\n]+/g, (breaks, at: number) => {
    const kept = breaks.slice(0, Math.max(0, from - at))
    if (kept) return kept
    return /\d/.test(text.charAt(at - 1)) && /\d/.test(text.charAt(at + breaks.length)) ? '  ' : ' '
  })
}

export const linesOf = (text: string): string[] => withPlainBreaks(text).split(/\r\n?|\n/)

/**
 * What has come behind `before`, for a field that lacks rows for it: the blank lines that web pages and word processors put around and
 * between paragraphs give way to words. Breaks at its ends keep its words apart from those around.
 */
export function withoutBlankLines(came: string, before: string): string {
  const lines = linesOf(came)
  const isEnd = (at: number) => (at === 0 && /.$/.test(before)) || at === lines.length - 1
  return lines.filter((line, at) => line.trim() || isEnd(at)).join('\n')
}

/** Whether more than blanks and line breaks of a text is gone. */
export const losesWords = (text: string, kept: string): boolean =>
  kept.replace(/\s/g, '').length < text.replace(/\s/g, '').length

/**
 * What a field whose room is not counted in characters takes of what has come. Lines that find no row of their own go on in the last one.
 * Null when nothing that came fits.
 */
export function fitInserted(
  before: string,
  text: string,
  caret: number,
  fits: (text: string) => boolean,
): { readonly text: string; readonly caret: number } | null {
  let from = 0
  while (from < caret && text[from] === before[from]) from++
  const tail = text.slice(caret)
  /** The longest beginning of a text that still has room with the tail. */
  const longest = (head: string) => {
    const came = head.slice(from)
    let least = 0
    for (let most = charCount(came); least < most;) {
      const count = Math.ceil((least + most) / 2)
      if (fits(head.slice(0, from) + cutCharacters(came, count) + tail)) least = count
      else most = count - 1
    }
    return head.slice(0, from) + cutCharacters(came, least)
  }
  const [old, came] = [text.slice(0, from), text.slice(from, caret)]
  const head = old + (came.trim() ? withoutBlankLines(came, old) : came)
  const kept = longest(withoutBreaks(head, longest(head).length))
  return kept.length > from ? { text: kept + tail, caret: kept.length } : null
}

/** What a field shows, and where its caret stands. */
export interface CaretText {
  readonly text: string
  readonly caret: number
}

/**
 * How a field goes on once somebody else has written around its caret. In an empty line its person is about to write: it stays there,
 * though the other one has taken it out. The caret does not stay within a word that the other one is still writing.
 */
export function besideOthers(before: string, caret: number, text: string): CaretText {
  const start = before.slice(0, caret).lastIndexOf('\n') + 1
  const line = before.slice(start).split('\n', 1)[0]!
  if (!before) return { text, caret: text.length }
  if (text.startsWith(`${before.slice(0, start)}${line}\n`)) return { text, caret }
  const at = placeOfLine(text, line)
  if (at >= 0) return { text, caret: at + caret - start }
  const above = before.slice(0, start).replace(/\n+$/, '')
  if (!line.trim()) {
    const known = above.slice(above.lastIndexOf('\n') + 1)
    const end = placeOfLine(text, known)
    if (end >= 0) return belowLine(text, end + known.length, start - above.length)
  }
  const place = charCount(before.slice(0, caret))
  let moved = place
  const letters = [...before]
  for (const { at, count, letters: added } of changesIn(letters, [...text]))
    if (at < place) moved += added.length - Math.min(count, place - at)
    else if (at === place && isInWord(letters[at - 1]) && !isInWord(letters[at]))
      moved += charCount(/^\S*/.exec(added.join(''))![0])
  const to = cutCharacters(text, moved).length
  const isFree = `\n${text}\n`.startsWith('\n\n', to)
  return line.trim() || isFree ? { text, caret: to } : belowLine(text, `${text}\n`.indexOf('\n', to), 1)
}

/**
 * What stays selected once somebody else has written there: the next letter takes its place, with what has come into it. Of a line that is
 * selected as a whole that is all of it.
 */
export function selectedBesideOthers(before: string, start: number, end: number, text: string): [number, number] {
  if (start === 0 && end === before.length && !text.includes('\n')) return [0, text.length]
  const changes = changesIn([...before], [...text])
  const [from, to] = [start, end].map((offset) => {
    const place = charCount(before.slice(0, offset))
    let moved = place
    for (const { at, count, letters } of changes)
      if (at < place || (at === place && !count && offset === start))
        moved += letters.length - Math.min(count, place - at)
    return cutCharacters(text, moved).length
  }) as [number, number]
  return [from, Math.max(from, to)]
}

/**
 * Where a text goes on once a step in it was taken back or done again. That is mostly what was typed at the caret, and two lines may end
 * alike.
 */
export function caretAfterStep(before: string, caret: number, text: string): number {
  const [written, behind] = [before.slice(0, caret), before.slice(caret)]
  const head = text.slice(0, Math.max(0, text.length - behind.length))
  if (head + behind === text && (written.startsWith(head) || head.startsWith(written))) return head.length
  const letters = [...text]
  const [, end] = sharedEnds([...before], letters)
  return cutCharacters(text, letters.length - end).length
}

/** Where a line with words begins. */
const placeOfLine = (text: string, line: string) => (line.trim() ? `\n${text}\n`.indexOf(`\n${line}\n`) : -1)

/** The caret in that many empty lines below the one that ends there. */
function belowLine(text: string, end: number, rows: number): CaretText {
  const breaks = /^\n*/.exec(text.slice(end))![0].length
  const empty = end + breaks === text.length ? breaks : breaks - 1
  const missing = '\n'.repeat(Math.max(0, rows - empty))
  return { text: text.slice(0, end) + missing + text.slice(end), caret: end + rows }
}

/** At most `max` code units, never ending inside a character. */
export function cutCodeUnits(text: string, max: number): string {
  if (text.length <= max) return text
  const last = text.charCodeAt(max - 1)
  return text.slice(0, last >= 0xd800 && last < 0xdc00 ? max - 1 : max)
}

/** Without white space at its ends; the next-line character of old files counts as one. */
export function trimSpaces(text: string): string {
  return text.replace(/^[\s\u0085]+|[\s\u0085]+$/g, '')
}

/** The order of ids, keys and time stamps: by code unit, the same in every language. */
export function compareText(a: string, b: string): number {
  return a < b ? -1 : a > b ? 1 : 0
}

/** The nearest whole number, halves away from zero. */
export function roundHalfAway(value: number): number {
  return value < 0 ? -Math.round(-value) || 0 : Math.round(value)
}

export function pad2(value: number): string {
  return String(value).padStart(2, '0')
}

export function pad4(value: number): string {
  return String(value).padStart(4, '0')
}

/** 125 minutes are "2" hours and "05" minutes. */
export function splitMinutes(minutes: number): [hours: string, minutes: string] {
  return [String(Math.floor(minutes / 60)), pad2(minutes % 60)]
}

/** 125 minutes are "2H 05M". */
export function hoursMinutesHM(total: number): string {
  const [hours, minutes] = splitMinutes(total)
  return `${hours}H ${minutes}M`
}

// Short notes written into the cells of a timetable: whose a cell is, how much room a text takes, where it can go, and what a press means.
//
// A text belongs to the time for which it was written, and to no other: these are its own cells (`ownCells`). Its letters begin there and go
// on over free ones, up to the next text, badge or hour (`noteTextRoom`), without taking them. Where that is too little for them, they are
// written narrower, in its last ten minutes a little over its edge, then smaller as long as they can be read, and only then end in "…"
// (`fitWords`). Those last ten minutes have room for a word: more of them stand below one another, down to the next hour where that is free
// (`fitTwoRows`).
//  - Where one writes, a press on its own cells (`noteOfCell`) or on any of its letters means it, and one on any other cell begins a text at that
//    time. So does a drag over its letters. Whoever has just written it is on the way to the next time: a mouse picks it there as well, but
//    words that follow begin a text at the time that was pressed. Two people with twenty minutes each must never end up in one.
//  - Once it is picked, or opened again until something is typed, all cells that it covers are its (`coveredCells`).
//  - A pen or a marker is no writing: a press on any of its letters picks it.
//  - Moved or pasted, it keeps its minutes, and only the own cells of another are in its way.
//  - The eraser takes it with its own cells.
//  - Deleted where one writes, it leaves its time open for other words; undo brings it back.

import { clamp } from '../base/numbers.ts'
import { listOf } from '../base/pasted-cells.ts'
import type { Point } from '../base/rect.ts'
import { cutCharacters, losesWords } from '../base/text.ts'
import { mayBreakBefore, mayBreakKeepWords, Segments } from '../lettering/breaks.ts'
import type { HandFontId } from '../lettering/hand-fonts.ts'
import { TextFit } from '../lettering/text-fit.ts'
import type { DayKey, DayNote } from '../records/types.ts'
import { type SlotRange, standardClock, type TimetableClock } from './clock.ts'
import { markerKindOfNote, noteSpan } from './markers.ts'
import { rangesOverlap, SLOTS_PER_HOUR } from './slots.ts'

/** The size of the writing as a part of the row. */
export const NOTE_SIZE = 0.74
/** The most that one note takes. */
export const MAX_NOTE = 500

const columnOf = (slot: number) => slot % SLOTS_PER_HOUR
const rowOf = (slot: number) => Math.trunc(slot / SLOTS_PER_HOUR)
const lengthOf = ([first, last]: SlotRange) => last - first + 1

/** How many cells the letters of a text take. */
export type NoteMeasure = (text: string) => number

/** The stored cells that are a note's own: all of a marker's span, of a text those in the hour in which it begins. */
export function ownCells(note: DayNote): SlotRange {
  const [first, last] = noteSpan(note)
  return [first, note.kind === 'text' ? Math.min(last, first - columnOf(first) + SLOTS_PER_HOUR - 1) : last]
}

/** Cells of one hour as they are shown. */
export function displayBox(clock: TimetableClock, [first, last]: SlotRange): SlotRange {
  return [clock.displaySlot(first), clock.displaySlot(last)]
}

/** The first cell from which a note of so many cells fits the hour. */
function startFor(row: number, column: number, cells: number): number {
  return clamp(row, 0, 23) * SLOTS_PER_HOUR + clamp(column, 0, SLOTS_PER_HOUR - clamp(cells, 1, SLOTS_PER_HOUR))
}

function noteInTheWay(notes: readonly DayNote[], range: SlotRange, except?: string): DayNote | null {
  const others = notes.filter((note) => note.kind === 'text' && note.id !== except)
  return others.find((note) => rangesOverlap(ownCells(note), range)) ?? null
}

export interface NoteMovePlan {
  readonly span: SlotRange
  /** Another note is there. */
  readonly blocked: boolean
  readonly unchanged: boolean
}

/** Where a note comes to lie when it is moved by rows of the page and by columns. It never leaves its hour sideways. */
export function planNoteMove(
  note: DayNote,
  notes: readonly DayNote[],
  step: { readonly rows: number; readonly columns: number },
  clock: TimetableClock = standardClock,
): NoteMovePlan {
  const old = ownCells(note)
  const row = clamp(clock.displayRow(rowOf(old[0])) + step.rows, 0, 23)
  const start = startFor(clock.storedRow(row), columnOf(old[0]) + step.columns, lengthOf(old))
  const span: SlotRange = [start, start + lengthOf(old) - 1]
  return {
    span,
    blocked: noteInTheWay(notes, span, note.id) !== null,
    unchanged: span[0] === note.start && span[1] === note.end,
  }
}

/** A drag in whole cells; less than half a cell is none. */
export function cellSteps(dx: number, dy: number, cellW: number, rowH: number): { columns: number; rows: number } {
  const steps = (distance: number, size: number) => {
    const cells = size > 0 ? Math.abs(distance) / size : 0
    return cells < 0.5 ? 0 : Math.sign(distance) * Math.round(cells)
  }
  return { columns: steps(dx, cellW), rows: steps(dy, rowH) }
}

/**
 * Where a note is dropped: a little beside the hours still means them, and anywhere else it goes back to its time. What lies at their side is
 * another day where the page has several.
 */
export function dropPlace({ x, y }: Point, cellW: number, rowH: number): 'hours' | 'side' | 'elsewhere' {
  if (x < -cellW || x > (SLOTS_PER_HOUR + 0.5) * cellW) return 'side'
  return y < -rowH || y > 25 * rowH ? 'elsewhere' : 'hours'
}

// Pressing

export type NotePress =
  | { readonly kind: 'move' | 'select'; readonly note: string }
  /** Only ends what was picked. */
  | { readonly kind: 'swallow' }

export interface PressedAt {
  readonly pointerType: string
  /** The pressed cell as it is shown. */
  readonly slot: number
  /** The note that lies under the pointer. */
  readonly under: string | null
  /** "Text" is in hand. */
  readonly writes: boolean
  /** The picked note, when it belongs to this day. */
  readonly picked: { readonly note: string; readonly box: SlotRange } | null
  readonly pickedAnywhere: boolean
}

/** What a press does to the notes; null when it begins a stroke. */
export function classifyNotePress(press: PressedAt): NotePress | null {
  const { pointerType, slot, under, writes, picked, pickedAnywhere } = press
  if (picked && (isWithin(slot, picked.box) || under === picked.note)) return { kind: 'move', note: picked.note }
  if (under !== null && pointerType === 'mouse') return { kind: 'select', note: under }
  // What is typed after a press there must find a place.
  return pickedAnywhere && !writes ? { kind: 'swallow' } : null
}

// Copying

export interface NoteClip {
  readonly text: string
  /** How many cells the pasted note covers. */
  readonly cells: number
  /** Where it was copied; null for a text of another program. */
  readonly from: { readonly day: DayKey; readonly start: number } | null
  /** The text that it comes from is longer than a note. */
  readonly isCut?: boolean
}

export function noteClip(note: DayNote, day: DayKey): NoteClip {
  const own = ownCells(note)
  return { text: note.text, cells: lengthOf(own), from: { day, start: own[0] } }
}

/** A copied text as a clip: a note that was copied here comes back whole, the lines of anything else as one. */
export function noteClipFromText(text: string | null, clip: NoteClip | null): NoteClip | null {
  if (!text) return null
  if (clip?.text === text) return clip
  // It may be as long as a book.
  const line = cutCharacters(listOf(text.slice(0, 8 * MAX_NOTE)).join(' '), MAX_NOTE)
  return line ? { text: line, cells: 1, from: null, isCut: losesWords(text, line) } : null
}

export type PastePlan =
  | { readonly span: SlotRange }
  /** No cell is pointed at. */
  | { readonly refused: 'pointHint' }
  | { readonly refused: 'blocked'; readonly by: string }

/** Where a clip goes: to the pointed cell, or on a daily page to the time at which it was copied. */
export function planNotePaste(
  notes: readonly DayNote[],
  clip: NoteClip,
  target: { readonly page: 'daily' | 'weekly'; readonly at: number | null },
  clock: TimetableClock = standardClock,
): PastePlan {
  const from = target.at !== null ? clock.storedSlot(target.at) : target.page === 'daily' ? clip.from?.start : undefined
  if (from === undefined) return { refused: 'pointHint' }
  const start = startFor(rowOf(from), columnOf(from), clip.cells)
  const span: SlotRange = [start, start + clip.cells - 1]
  const other = noteInTheWay(notes, span)
  return other ? { refused: 'blocked', by: other.id } : { span }
}

// Long notes

/** Markers stand with a badge in their first cell, but for a sleep. */
const hasBadge = (note: DayNote) => ![null, 'sleep'].includes(markerKindOfNote(note))

/** How many rows a note may take: at most four, and none in which another one or a marker begins. */
export function noteRowsFree(note: DayNote, notes: readonly DayNote[], clock: TimetableClock = standardClock): number {
  const rowOfNote = (other: DayNote) => clock.displayRow(rowOf(noteSpan(other)[0]))
  const others = notes.filter((other) => other.id !== note.id && (other.kind === 'text' || hasBadge(other)))
  const taken = new Set(others.map(rowOfNote))
  const row = rowOfNote(note)
  let rows = 1
  while (rows < 4 && row + rows < 24 && !taken.has(row + rows)) rows++
  return rows
}

/** How many cells the first of two texts that begin in one cell takes before the other. */
const sharedCells = 2

/**
 * The cells of its hour that the text of a note may fill, as they are shown: from its own time up to the last one, to the next text or to the
 * badge of a marker. It stands aside only where a badge or another text begins in the same cell, as long as all have one.
 */
export function noteTextRoom(
  note: DayNote,
  notes: readonly DayNote[],
  clock: TimetableClock = standardClock,
): { slot: number; cells: number } {
  const slotOf = (other: DayNote) => clock.displaySlot(noteSpan(other)[0])
  const row = rowOf(slotOf(note))
  const end = (row + 1) * SLOTS_PER_HOUR
  // Two may begin in one cell, on two devices: they keep their order, whichever of them is asked for.
  const all = notes.some(({ id }) => id === note.id) ? notes : [note, ...notes]
  const inRow = all.filter((other) => rowOf(slotOf(other)) === row)
  const badges = inRow.filter(hasBadge).map(slotOf)
  const open = Array.from({ length: SLOTS_PER_HOUR }, (_, column) => end - SLOTS_PER_HOUR + column).filter(
    (slot) => !badges.includes(slot),
  )
  const texts = new Map<string, number>()
  const written = inRow.filter(({ kind }) => kind === 'text').toSorted((a, b) => slotOf(a) - slotOf(b))
  let free = 0
  for (const [index, text] of written.entries()) {
    const own = slotOf(text)
    const latest = open.at(index - written.length) ?? own
    const slot = Math.min(open.find((cell) => cell >= Math.max(own, free)) ?? latest, latest)
    texts.set(text.id, slot)
    const next = written[index + 1]
    free = slot + (next && slotOf(next) === own ? sharedCells : 1)
  }
  const slot = texts.get(note.id) ?? slotOf(note)
  return { slot, cells: Math.min(end, ...[...texts.values(), ...badges].filter((other) => other > slot)) - slot }
}

const isWithin = (slot: number, [first, last]: SlotRange) => first <= slot && slot <= last

/** The shown cells over which a text is seen to lie: as many as it takes, without those of the next one. */
export function coveredCells(
  note: DayNote,
  notes: readonly DayNote[],
  clock: TimetableClock,
  measure: NoteMeasure,
): SlotRange {
  const { slot, cells } = noteTextRoom(note, notes, clock)
  return [slot, slot + Math.min(cells, Math.max(lengthOf(ownCells(note)), measure(note.text))) - 1]
}

/** The text to which the time of a shown cell belongs: the one whose letters begin there, or that was written for it. */
export function noteOfCell(slot: number, notes: readonly DayNote[], clock: TimetableClock): DayNote | undefined {
  const texts = notes.filter(({ kind }) => kind === 'text')
  const firstOf = (note: DayNote) => clock.displaySlot(noteSpan(note)[0])
  const latest = Math.max(...texts.map(firstOf).filter((first) => first <= slot))
  return (
    texts.find((note) => noteTextRoom(note, notes, clock).slot === slot) ??
    texts.find((note) => firstOf(note) === latest && isWithin(slot, displayBox(clock, ownCells(note))))
  )
}

/**
 * Where whoever writes a text goes on in the hour above or below: with a text that stands there, or at the same minutes. Null at the edge of
 * the page.
 */
export function noteInNextHour(
  note: DayNote,
  notes: readonly DayNote[],
  clock: TimetableClock,
  down: boolean,
): DayNote | SlotRange | null {
  const slotOf = (other: DayNote) => clock.displaySlot(noteSpan(other)[0])
  const slot = slotOf(note) + (down ? SLOTS_PER_HOUR : -SLOTS_PER_HOUR)
  if (slot < 0 || slot >= 24 * SLOTS_PER_HOUR) return null
  const texts = notes
    .filter((other) => other.kind === 'text' && rowOf(slotOf(other)) === rowOf(slot))
    .toSorted((a, b) => slotOf(a) - slotOf(b))
  const stored = clock.storedSlot(slot)
  return texts.findLast((other) => slotOf(other) <= slot) ?? texts[0] ?? [stored, stored]
}

/** Where the next text begins once this one is written: at the same minutes of the next hour, unless another one stands before or in it. */
export function freeHourBehind(note: DayNote, notes: readonly DayNote[], clock: TimetableClock): SlotRange | null {
  const slotOf = (other: DayNote) => clock.displaySlot(noteSpan(other)[0])
  const isBehind = (other: DayNote) =>
    other.kind === 'text' && slotOf(other) > slotOf(note) && rowOf(slotOf(other)) === rowOf(slotOf(note))
  const next = notes.some(isBehind) ? null : noteInNextHour(note, notes, clock, true)
  return next && 'id' in next ? null : next
}

export interface LineFitter {
  width(text: string): number
  /** The lines of a text in a width. */
  wrap(text: string, width: number): readonly string[]
  /** As much of a text as one line holds, with "…" for the rest. */
  cut(text: string, width: number): string
  /** The part of the usual size at which two lines fit a row. */
  readonly smallest: number
  /** The part of it below which nobody can read them. */
  readonly legible: number
}

/** `least` is the smallest writing that can be read there. */
export const noteLineFitter = (size: number, font: HandFontId, rowH: number, least = 0): LineFitter => ({
  smallest: (0.41 * rowH) / size,
  legible: Math.min(1, least / size),
  width: (text) => TextFit.width(text, size, font),
  wrap: (text, width) => TextFit.wrap(text, size, width, font),
  cut: (text, width) => TextFit.oneLineFit(text, size, width, 1, font).line,
})

/**
 * Words that are too long for their room are written narrower, down to this part of their width, and then smaller, as anyone does who has ten
 * minutes' room on paper.
 */
const narrowest = 0.6
/** Two lines that need not be as narrow as that are written larger again, until they fill their row. */
const fullRow = 1.17

export interface FittedWords {
  /** One line, or several small ones. */
  readonly text: string
  /** Parts of the usual size and of the usual width. */
  readonly size: number
  readonly narrow: number
  /** What it takes of the room. */
  readonly width: number
}

/** The words as they are written in the room that a row has for them. Only what is left over ends in "…". */
export function fitWords(text: string, room: number, fitter: LineFitter): FittedWords {
  const words = fitSmall(text, room, fitter)
  if (words.size >= fitter.legible) return words
  // Not even two lines that fill the row can be read.
  const size = Math.max(Math.min(1, 1.25 * fitter.legible), room / (narrowest * fitter.width(text)))
  return written([fitter.cut(text, room / (narrowest * size))], size, room, fitter)
}

function written(lines: readonly string[], size: number, room: number, fitter: LineFitter): FittedWords {
  const needed = size * Math.max(...lines.map(fitter.width))
  return { text: lines.join('\n'), size, narrow: Math.min(1, room / needed), width: Math.min(needed, room) }
}

/** Never smaller than two lines. */
function fitSmall(text: string, room: number, fitter: LineFitter): FittedWords {
  const as = (lines: readonly string[], size: number) => written(lines, size, room, fitter)
  const one = room / fitter.width(text)
  if (one >= narrowest) return as([text], 1)
  // Two lines fill their row sooner than end in letters that nobody can read.
  const smallest = Math.max(fitter.smallest, Math.min(fitter.legible, fullRow * fitter.smallest))
  const least = narrowest * smallest
  const words = inTwo(text, mayBreakKeepWords)
  const halves = words ?? inTwo(text, mayBreakBefore)
  // One line reads better than two until its letters are about as narrow; one word, a little longer.
  const clear = (words ? 0.9 : 0.8) * fitter.smallest
  const two = halves ? room / Math.max(...halves.map(fitter.width)) : 0
  if (one >= Math.max(least, Math.min(clear, two))) return as([text], one / narrowest)
  if (halves && two >= least) return as(halves, Math.min(two / narrowest, fullRow * fitter.smallest))
  const most = room / least
  // Of one long word about as much stands on either line.
  const first = withoutBrokenWord(fitter.wrap(text, Math.min(most, 0.6 * fitter.width(text)))[0] ?? '', text)
  return as([first.trimEnd(), fitter.cut(text.slice(first.length).trimStart(), most)], smallest)
}

/** Short lines below one another are read more easily when they are smaller than when they are narrower than this. */
const narrowestBelow = 0.7

/** The words below one another, as large as they fit in two rows. Null where they are no larger than in one. */
export function fitTwoRows(text: string, room: number, fitter: LineFitter): FittedWords | null {
  const most = 4 * fullRow * fitter.smallest
  for (let size = 1; size > fullRow * fitter.smallest; size -= 0.05) {
    const width = room / (narrowestBelow * size)
    const lines = wordsInLines(text, width, fitter)
    if (lines.length === 1) return null
    if (lines.length * size <= most && lines.every((line) => fitter.width(line) <= width))
      return written(lines, size, room, fitter)
  }
  return null
}

/** A word that is wider than its line stands there whole. */
function wordsInLines(text: string, width: number, fitter: LineFitter): string[] {
  const lines: string[] = []
  for (const word of text.trim().split(/\s+/)) {
    const longer = `${lines.at(-1)} ${word}`
    if (lines.length && fitter.width(longer) <= width) lines[lines.length - 1] = longer
    else lines.push(word)
  }
  return lines
}

/** Broken next to the middle. */
function inTwo(text: string, mayBreak: typeof mayBreakBefore): [string, string] | null {
  const segments = new Segments(text)
  const distance = (index: number) => Math.abs(index - segments.count / 2)
  const places = Array.from({ length: segments.count }, (_, index) => segments.count - index)
  const [place] = places.filter((index) => mayBreak(segments, index)).toSorted((a, b) => distance(a) - distance(b))
  if (place === undefined) return null
  return [text.slice(0, segments.start(place)).trimEnd(), text.slice(segments.start(place))]
}

/** At most so many lines, the first of another width than the rest. What is left over stands on the last one. */
export function wrapNoteLines(
  text: string,
  firstWidth: number,
  width: number,
  maxLines: number,
  fitter: LineFitter,
): string[] {
  const lines: string[] = []
  let rest = text
  while (lines.length < maxLines - 1 && rest) {
    const room = lines.length ? width : firstWidth
    if (fitter.width(rest) <= room + 1e-7) break
    const words = withoutBrokenWord(fitter.wrap(rest, room)[0] ?? '', rest)
    const [word] = /^\s*\S* ?/.exec(rest)!
    // A word that is wider than its line is written as it fits there alone.
    const isTight = isBroken(words, rest) && narrowest * fitter.smallest * fitter.width(word.trim()) <= room
    const line = isTight ? word : words
    if (!line || line.length >= rest.length) break
    lines.push(line.replace(/^[ \t]+|[ \t]+$/g, ''))
    rest = rest.slice(line.length).replace(/^ +/, '')
  }
  return rest || !lines.length ? [...lines, rest] : lines
}

/** The line ends inside a word. */
function isBroken(line: string, rest: string): boolean {
  const next = rest[line.length]
  return next !== undefined && next !== ' ' && !line.endsWith(' ')
}

/** Cut back to its last space when the line ends inside a word. */
function withoutBrokenWord(line: string, rest: string): string {
  const space = line.lastIndexOf(' ')
  return isBroken(line, rest) && space > 0 ? line.slice(0, space + 1) : line
}

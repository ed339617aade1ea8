// Short notes written into the cells of a timetable: how much room one takes, where it can go, and what a press on it means.

import { clamp } from '../base/numbers.ts'
import { cutCharacters } from '../base/text.ts'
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

/** How many cells a note's text takes. */
export type NoteMeasure = (text: string) => number

export function noteTextCells(width: number, cellW: number, inset: number): number {
  return cellW > 0 && width > 0 ? Math.max(1, Math.ceil((inset + width - inset / 6) / cellW)) : 1
}

// Room. A note takes at least its span and its text, and stays within its hour.

const cellsOf = (span: SlotRange, textCells: number) => clamp(Math.max(lengthOf(span), textCells), 1, SLOTS_PER_HOUR)

function boxAt(first: number, cells: number): SlotRange {
  return [first, Math.min(first - columnOf(first) + SLOTS_PER_HOUR - 1, first + Math.max(1, cells) - 1)]
}

/** Those in which it shows: a marker in all of its span, words in the hour in which they begin. */
export function shownCells(note: DayNote): SlotRange {
  const span = noteSpan(note)
  return note.kind === 'text' ? boxAt(span[0], lengthOf(span)) : span
}

/** The stored cells that the note covers. */
export function noteBox(note: DayNote, measure: NoteMeasure): SlotRange {
  const span = noteSpan(note)
  return boxAt(span[0], cellsOf(span, measure(note.text)))
}

/** The same cells as they are shown. */
export function displayBox(clock: TimetableClock, [first, last]: SlotRange): SlotRange {
  return [clock.displaySlot(first), clock.displaySlot(last)]
}

/** The first cell from which a note of so many cells fits the hour. */
function startFor(row: number, column: number, cells: number): number {
  return clamp(row, 0, 23) * SLOTS_PER_HOUR + clamp(column, 0, SLOTS_PER_HOUR - clamp(cells, 1, SLOTS_PER_HOUR))
}

function noteInTheWay(
  notes: readonly DayNote[],
  range: SlotRange,
  measure: NoteMeasure,
  except?: string,
): DayNote | null {
  const others = notes.filter((note) => note.kind === 'text' && note.id !== except)
  return others.find((note) => rangesOverlap(noteBox(note, measure), range)) ?? null
}

export interface NoteMovePlan {
  readonly span: SlotRange
  readonly box: SlotRange
  /** Another note is there. */
  readonly blocked: boolean
  readonly unchanged: boolean
}

/** Where a note comes to lie when it is moved by rows of the page and by columns. It never leaves its hour sideways. */
export function planNoteMove(
  note: DayNote,
  notes: readonly DayNote[],
  step: { readonly rows: number; readonly columns: number },
  measure: NoteMeasure,
  clock: TimetableClock = standardClock,
): NoteMovePlan {
  const old = noteSpan(note)
  const cells = cellsOf(old, measure(note.text))
  const row = clamp(clock.displayRow(rowOf(old[0])) + step.rows, 0, 23)
  const start = startFor(clock.storedRow(row), columnOf(old[0]) + step.columns, cells)
  const length = Math.max(1, Math.min(lengthOf(old), SLOTS_PER_HOUR - columnOf(start)))
  const span: SlotRange = [start, start + length - 1]
  const box = boxAt(start, cells)
  return {
    span,
    box,
    blocked: noteInTheWay(notes, box, measure, note.id) !== null,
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

// Pressing

export type NotePress =
  | { readonly kind: 'move' | 'select'; readonly note: string }
  /** Only ends what was picked. */
  | { readonly kind: 'swallow' }

export interface PressedAt {
  readonly pointerType: string
  /** The pressed cell as it is shown. */
  readonly slot: number
  /** The note whose words lie under the pointer. */
  readonly under: string | null
  /** The picked note, when it belongs to this day. */
  readonly picked: { readonly note: string; readonly box: SlotRange } | null
  readonly pickedAnywhere: boolean
}

/** What a press does to the notes; null when it begins a stroke. */
export function classifyNotePress({ pointerType, slot, under, picked, pickedAnywhere }: PressedAt): NotePress | null {
  if (picked && picked.box[0] <= slot && slot <= picked.box[1]) return { kind: 'move', note: picked.note }
  if (under !== null && pointerType === 'mouse') return { kind: 'select', note: under }
  return pickedAnywhere ? { kind: 'swallow' } : null
}

// Copying

export interface NoteClip {
  readonly text: string
  /** How many cells the pasted note covers. */
  readonly cells: number
  /** Where it was copied; null for a text of another program. */
  readonly from: { readonly day: DayKey; readonly start: number } | null
}

export function noteClip(note: DayNote, measure: NoteMeasure, day: DayKey): NoteClip {
  const span = noteSpan(note)
  return { text: note.text, cells: cellsOf(span, measure(note.text)), from: { day, start: span[0] } }
}

/** A copied text as a clip: a note that was copied here comes back whole, of anything else the first line. */
export function noteClipFromText(text: string | null, clip: NoteClip | null, measure: NoteMeasure): NoteClip | null {
  if (!text) return null
  if (clip?.text === text) return clip
  // A line may be as long as a book.
  const [first = ''] = text.slice(0, 4 * MAX_NOTE).split(/[\r\n\u0085\u2028\u2029]/, 1)
  const line = cutCharacters(first.replace(/^[ \t]+|[ \t]+$/g, ''), MAX_NOTE)
  return line ? { text: line, cells: clamp(Math.trunc(measure(line)) || 1, 1, SLOTS_PER_HOUR), from: null } : null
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
  measure: NoteMeasure,
  clock: TimetableClock = standardClock,
): PastePlan {
  const from = target.at !== null ? clock.storedSlot(target.at) : target.page === 'daily' ? clip.from?.start : undefined
  if (from === undefined) return { refused: 'pointHint' }
  const cells = clamp(Math.trunc(clip.cells) || 1, 1, SLOTS_PER_HOUR)
  const start = startFor(rowOf(from), columnOf(from), cells)
  const span: SlotRange = [start, start + cells - 1]
  const other = noteInTheWay(notes, span, measure)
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

/** In fewer cells a long text is only "…": the next one gives way to it, and in an hour's last cell it begins earlier. */
const leastCells = 2

/**
 * The cells of its hour that the text of a note may fill, as they are shown: up to the last one, to the next text or to the badge of a
 * marker. Where a badge stands in its own cell, the text begins beside it.
 */
export function noteTextRoom(
  note: DayNote,
  notes: readonly DayNote[],
  clock: TimetableClock = standardClock,
  cellsOf: (text: string) => number = () => leastCells,
): { slot: number; cells: number } {
  const slotOf = (other: DayNote) => clock.displaySlot(noteSpan(other)[0])
  const row = rowOf(slotOf(note))
  const end = (row + 1) * SLOTS_PER_HOUR
  // Two may begin in one cell, on two devices: they keep their order, whichever of them is asked for.
  const all = notes.some(({ id }) => id === note.id) ? notes : [note, ...notes]
  const inRow = all.filter((other) => rowOf(slotOf(other)) === row)
  const badges = inRow.filter(hasBadge).map(slotOf)
  const texts = new Map<string, number>()
  const written = inRow.filter(({ kind }) => kind === 'text').toSorted((a, b) => slotOf(a) - slotOf(b))
  let free = 0
  for (const [index, text] of written.entries()) {
    const own = slotOf(text)
    const needed = Math.min(leastCells, cellsOf(text.text))
    const early = end - needed
    const next = Math.min(Math.max(badges.includes(own) ? own + 1 : own, free), end - written.length + index)
    const slot = next > early && early >= free && !badges.includes(early) ? early : next
    texts.set(text.id, slot)
    free = slot + needed
  }
  const slot = texts.get(note.id) ?? slotOf(note)
  return { slot, cells: Math.min(end, ...[...texts.values(), ...badges].filter((other) => other > slot)) - slot }
}

export interface LineFitter {
  width(text: string): number
  /** The lines of a text in a width. */
  wrap(text: string, width: number): readonly string[]
  /** As much of a text as one line holds, with "…" for the rest. */
  cut(text: string, width: number): string
}

export const noteLineFitter = (size: number, font: HandFontId): LineFitter => ({
  width: (text) => TextFit.width(text, size, font),
  wrap: (text, width) => TextFit.wrap(text, size, width, font),
  cut: (text, width) => TextFit.oneLineFit(text, size, width, 1, font).line,
})

/** At most so many lines, the first of another width than the rest. What is left over ends in "…" on the last one. */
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
    const [whole = '', ...more] = fitter.wrap(rest, room)
    if (!whole || !more.length) break
    const line = withoutBrokenWord(whole, rest)
    lines.push(line.replace(/^[ \t]+|[ \t]+$/g, ''))
    rest = rest.slice(line.length).replace(/^ +/, '')
  }
  if (!rest && lines.length) return lines
  const room = lines.length ? width : firstWidth
  return [...lines, fitter.width(rest) <= room + 1e-7 ? rest : fitter.cut(rest, room)]
}

/** Cut back to its last space when the line ends inside a word. */
function withoutBrokenWord(line: string, rest: string): string {
  const next = rest[line.length]
  const space = line.lastIndexOf(' ')
  return next === undefined || next === ' ' || line.endsWith(' ') || space <= 0 ? line : line.slice(0, space + 1)
}

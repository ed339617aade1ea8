// Notes written into the cells of a timetable: as text, as the field that writes them, and picked to be moved.

import { memo, useLayoutEffect, useRef, useState } from 'react'
import { clamp } from '../../core/base/numbers.ts'
import type { Point } from '../../core/base/rect.ts'
import type { HandFont } from '../../core/lettering/hand-fonts.ts'
import { caretIndexOnLine, wordAround } from '../../core/lettering/caret.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import { handBaselineNow, handFontSize } from '../../core/lettering/current-font.ts'
import type { SlotRange } from '../../core/timetable/clock.ts'
import type { RowStretch } from '../../core/timetable/marker-shapes.ts'
import {
  type FittedWords,
  fitTwoRows,
  fitWords,
  freeHourBehind,
  type LineFitter,
  MAX_NOTE,
  noteInNextHour,
  noteLineFitter,
  type NoteMeasure,
  noteRowsFree,
  noteTextRoom,
  wrapNoteLines,
} from '../../core/timetable/notes.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import { noteSpan } from '../../core/timetable/markers.ts'
import { SLOTS_PER_HOUR } from '../../core/timetable/slots.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { isEditableTarget, isOverlayOpen } from '../../ui/input/focus.ts'
import { isLetterKey } from '../../ui/input/key-code.ts'
import { tellUnseen } from '../../ui/input/limits.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, writing } from '../../ui/state/editing.ts'
import { clearNoteSelection, selectedNote } from '../../ui/state/selected-note.ts'
import { DailyFieldInput } from '../fields/daily-field.tsx'
import { BARE_FIELD, focusField } from '../fields/field-focus.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { writingPlace } from '../fields/reading-order.ts'
import { handStyleOf } from '../frame/page-drawing.tsx'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { useHand } from '../text/use-hand-font.ts'
import type { CellLook } from './look.ts'

interface NoteProps {
  readonly note: DayNote
  /** All notes and markers of the day. */
  readonly notes: readonly DayNote[]
  readonly look: CellLook
  /** The nominal size of the handwriting. */
  readonly size: number
}

const columnOf = (slot: number) => slot % SLOTS_PER_HOUR

/** How many cells the letters of a text take as they are drawn there. */
export const lettersMeasure =
  ({ look: { cellW, style }, size }: Pick<NoteProps, 'look' | 'size'>, hand: HandFont): NoteMeasure =>
  (text) =>
    Math.ceil((TextFit.width(text, size, hand.id) + style.noteX + 2) / cellW)

/** Only the hour's last ten minutes need the paper behind them: other words stay inside the timetable. */
const behindOf = ({ behind }: CellLook, column: number) => (column === SLOTS_PER_HOUR - 1 ? behind : 0)

/** Where the text of a note begins, and how wide it may be. */
function placeOf({ note, notes, look }: NoteProps) {
  const { cellW, rowH, style, clock } = look
  const { slot, cells } = noteTextRoom(note, notes, clock)
  const column = columnOf(slot)
  const row = (slot - column) / SLOTS_PER_HOUR
  const width = Math.max(cells * cellW - style.noteX - 2, cellW / 2)
  return { cells, row, x: column * cellW + style.noteX, y: row * rowH, width, behind: behindOf(look, column) }
}

interface WordsInRows extends FittedWords {
  /** How many they fill. */
  readonly rows: number
}

interface NoteLine extends WordsInRows {
  readonly row: number
  readonly x: number
}

/** Words that would get small there are written on over the edge, as on paper. */
function fitOverEdge(text: string, room: number, behind: number, fitter: LineFitter): FittedWords {
  const words = fitWords(text, room, fitter)
  const isAtEase = words.size === 1 && words.text === text
  return behind && !isAtEase ? fitWords(text, room + behind, fitter) : words
}

/** Whether no letter and no badge stands below an hour's last ten minutes. */
function isFreeBelow({ note, notes, look, size }: NoteProps, hand: HandFont, row: number): boolean {
  const { cellW, clock } = look
  const last = (row + 2) * SLOTS_PER_HOUR - 1
  return notes.every((other) => {
    const slot = clock.displaySlot(noteSpan(other)[0])
    if (other.id === note.id || Math.trunc(slot / SLOTS_PER_HOUR) !== row + 1) return true
    if (slot === last) return false
    if (other.kind !== 'text') return true
    const { x, width } = placeOf({ note: other, notes, look, size })
    const fitter = noteLineFitter(size, hand.id, look.rowH, look.least)
    return x + fitWords(other.text, width, fitter).width <= columnOf(last) * cellW
  })
}

/** Words that would get small in an hour's last ten minutes go on below them, where that is free. */
function fitLast(props: NoteProps, hand: HandFont, row: number, room: number, behind: number): WordsInRows {
  const { note, look, size } = props
  const fitter = noteLineFitter(size, hand.id, look.rowH, look.least)
  const words = fitOverEdge(note.text, room, behind, fitter)
  const goesOn = behind > 0 && words.size < 1 && row < 23 && isFreeBelow(props, hand, row)
  const below = goesOn ? fitTwoRows(note.text, room + behind, fitter) : null
  return below ? { ...below, rows: 2 } : { ...words, rows: 1 }
}

/** The lines of a note; long ones go on in the rows below when they wrap. */
function linesOf({ note, notes, look, size, wrap }: NoteProps & { wrap: boolean }, hand: HandFont): NoteLine[] {
  const { row, x, width, behind } = placeOf({ note, notes, look, size })
  const { cellW, clock, style } = look
  const below = SLOTS_PER_HOUR * cellW - style.noteX - 2
  const rows = wrap ? noteRowsFree(note, notes, clock) : 1
  const fitter = noteLineFitter(size, hand.id, look.rowH, look.least)
  const lines = wrapNoteLines(note.text, width + behind, below, rows, fitter)
  if (lines.length === 1) return [{ row, x, ...fitLast({ note, notes, look, size }, hand, row, width, behind) }]
  return lines.map((text, index) => {
    const words = index ? fitWords(text, below, fitter) : fitOverEdge(text, width, behind, fitter)
    return { row: row + index, rows: 1, x: index ? style.noteX : x, ...words }
  })
}

const isInRow = (line: NoteLine, row: number) => line.row <= row && row < line.row + line.rows

const lettersOf = (text: string) => text.replaceAll(/\s/g, '')
const isCut = ({ text }: DayNote, lines: readonly FittedWords[]) =>
  lettersOf(lines.map((line) => line.text).join('')) !== lettersOf(text)

/** Where the words of all notes stand, with a little room beside them. */
export function noteStretches(props: Omit<NoteProps, 'note'> & { wrap: boolean }, hand: HandFont): RowStretch[] {
  const texts = props.notes.filter((note) => note.kind === 'text' && note.text)
  const lines = texts.flatMap((note) => linesOf({ ...props, note }, hand))
  const gap = Math.max(props.look.style.noteX, 0.3 * props.size)
  return lines.flatMap(({ row, rows, x, width }) =>
    Array.from({ length: rows }, (_, below) => ({ row: row + below, x: x - gap, end: x + width + gap })),
  )
}

/** The text whose letters are seen at a point of the timetable. */
export function noteUnder(props: Omit<NoteProps, 'note'> & { wrap: boolean }, hand: HandFont, { x, y }: Point) {
  const row = Math.trunc(y / props.look.rowH)
  const isUnder = (line: NoteLine) => isInRow(line, row) && line.x <= x && x <= line.x + line.width
  return props.notes.find(
    (note) => note.kind === 'text' && note.text && linesOf({ ...props, note }, hand).some(isUnder),
  )
}

/** The place in a text that a point of the timetable means, as its words are drawn. */
export function noteCaretAt(props: NoteProps & { wrap: boolean }, hand: HandFont, { x, y }: Point): number {
  const { note, look, size } = props
  const lines = linesOf(props, hand)
  const line = lines.find((each) => isInRow(each, Math.trunc(y / look.rowH))) ?? lines[0]!
  // Small letters stand in several lines within their rows.
  const parts = line.text.replace(/…$/, '').split('\n')
  const down = (y / look.rowH - line.row) / line.rows
  const at = clamp(Math.trunc(down * parts.length), 0, parts.length - 1)
  const [part, before] = [parts[at]!, parts.slice(0, at).join('').length]
  const across = (x - line.x) / (line.size * line.narrow)
  return note.text.indexOf(part, before) + caretIndexOnLine(part, size, Infinity, across, hand.id)
}

/** What a double press there chooses; behind the words the place for the next ones. */
export function noteWordAt(props: NoteProps & { wrap: boolean }, hand: HandFont, at: Point) {
  const row = Math.trunc(at.y / props.look.rowH)
  const isOnWords = linesOf(props, hand).some((line) => isInRow(line, row) && at.x <= line.x + line.width)
  return isOnWords ? wordAround(props.note.text, noteCaretAt(props, hand, at)) : 'next'
}

/** Handwriting as it fits its room. */
export function wordsStyle({ text, size, narrow, width }: FittedWords, nominal: number, hand: HandFont) {
  const px = handFontSize(nominal * size, hand)
  const height = px * text.split('\n').length
  const squeezed = { transform: `scaleX(${narrow})`, transformOrigin: 'left', marginRight: width - width / narrow }
  return { ...handStyleOf(hand, px), height, ...(narrow < 1 && squeezed) }
}

interface TimetableNoteProps extends NoteProps {
  /** Long notes go on in the rows below. */
  readonly wrap: boolean
  /** The tooltip; none on a page that is only looked at. */
  readonly hint?: string | undefined
  /** Without it nobody writes there. */
  readonly editKey?: string | undefined
}

export const TimetableNote = memo(function TimetableNote(props: TimetableNoteProps) {
  const hand = useHand()
  const { note, look, size, hint, editKey } = props
  useFontsVersion()
  const { rowH } = look
  const lines = linesOf(props, hand)
  // Whoever cannot read the small letters points at them.
  const whole = hint && (isCut(note, lines) || lines.some((line) => line.size < 1)) ? note.text : undefined
  const title = whole ? `${whole}\n\n${hint}` : hint
  return lines.map(({ row, rows, x, ...words }, index) => {
    const letters = wordsStyle(words, size, hand)
    // Their own time is where they begin.
    const top = rows > 1 ? (row + 0.04) * rowH : (row + 0.5) * rowH - letters.height / 2
    const style = { position: 'absolute', left: x, top, ...letters } as const
    return index ? (
      <div key={index} style={{ ...style, pointerEvents: 'none' }}>
        {words.text}
      </div>
    ) : (
      <div key={index} data-note={note.id} {...(editKey && writingPlace(editKey))} title={title} style={style}>
        {words.text}
      </div>
    )
  })
})

/** The field of a note that is being written, exactly over its text. */
export function TimetableNoteText({ day, ...props }: NoteProps & { day: DayKey; wrap: boolean }) {
  const hand = useHand()
  const planner = usePlanner()
  const { note, look, size } = props
  const { clock } = look
  const [opened] = useState(note.text)
  const { cells, x, y } = placeOf(props)
  const px = handFontSize(size, hand)
  // Whoever writes sees the words at their full size, also over those beside them; but what can be pressed next stays in sight until then.
  const hour = SLOTS_PER_HOUR * look.cellW
  const width = cells * look.cellW - look.style.noteTrim
  const needed = TextFit.width(note.text, size, hand.id) + size / 2
  const earlier = Math.max(0, Math.floor((hour - needed) / look.cellW)) * look.cellW + look.style.noteX
  const hourOf = (other: DayNote) => Math.trunc(other.start / SLOTS_PER_HOUR)
  const isAlone = props.notes.every(
    (other) => other.id === note.id || other.kind !== 'text' || hourOf(other) !== hourOf(note),
  )
  const covers = needed > width && (isAlone || note.text !== opened)
  const write = (text: string) => {
    const isCutAs = (words: string) => {
      const next = { ...note, text: words }
      return isCut(next, linesOf({ ...props, note: next }, hand))
    }
    const grows = text.length > note.text.length
    // Words that are written for the first time are seen to end in "…".
    if (grows && isCutAs(writing.start ?? '') && isCutAs(text)) tellUnseen(writing.field as Element)
    planner.updateNoteText(day, note.id, text)
  }
  const hourBeside = (down: boolean) => noteInNextHour(note, planner.getState().day(day).notes, clock, down)
  const keys = {
    canMove: (down: boolean) => hourBeside(down) !== null,
    move(down: boolean) {
      const next = hourBeside(down)!
      beginEdit(noteEditKey(day, 'id' in next ? next.id : planner.addNote(day, next)))
    },
  }
  // Down the hours, as from line to line. An hour that was left free leads on through the page.
  const writeOn = () => {
    const { notes } = planner.getState().day(day)
    const words = notes.find(({ id }) => id === note.id)?.text
    const next = words?.trim() ? freeHourBehind(note, notes, clock) : null
    if (next) beginEdit(noteEditKey(day, planner.addNote(day, next)), 'key')
    return next !== null
  }
  const left = covers ? Math.min(x, earlier) : x
  return (
    <DailyFieldInput
      fieldKey={noteEditKey(day, note.id)}
      label={noteTexts('field', { time: clock.displayClock(clock.displaySlot(note.start)) })}
      max={MAX_NOTE}
      value={note.text}
      onChange={write}
      x={left}
      baseline={y + (look.rowH - px) / 2 + handBaselineNow(hand) * px}
      width={covers ? hour - left : width}
      size={size}
      covers={covers}
      keys={keys}
      writeOn={writeOn}
    />
  )
}

/**
 * Letters for the picked note go on in its text, or begin one at the next time. An input method composes only in a field that had the focus before the key went down, so
 * one that cannot be seen waits for them. All other keys stay the window's.
 */
function PickedNoteField({ day, note }: { day: DayKey; note: DayNote }) {
  const field = useRef<HTMLTextAreaElement>(null)
  const planner = usePlanner()
  const key = noteEditKey(day, note.id)
  useLayoutEffect(() => {
    if (!isOverlayOpen()) focusField(field.current!)
    const write = (event: KeyboardEvent) => {
      if (!(isLetterKey(event) || event.key === ' ') || isEditableTarget(event.target) || isOverlayOpen()) return
      event.stopPropagation()
      const next = selectedNote()?.next
      if (next === undefined) return beginEdit(key, 'key', 'next')
      clearNoteSelection()
      beginEdit(noteEditKey(day, planner.addNote(day, [next, next])), 'key')
    }
    addEventListener('keydown', write, true)
    return () => removeEventListener('keydown', write, true)
  }, [day, key, planner])
  return (
    <PaperField
      field={field}
      attributes={{ 'data-waiting-field': '', 'aria-label': note.text }}
      value={note.text}
      breaks={false}
      // What is pasted becomes a note of its own, and goes again here.
      onChange={() => {}}
      style={{ ...BARE_FIELD, position: 'absolute', inset: 0, opacity: 0, pointerEvents: 'none' }}
    />
  )
}

interface PickedNoteProps extends NoteProps {
  readonly day: DayKey
  /** The shown cells that it covers, or would after the drag. */
  readonly box: SlotRange
  readonly blocked: boolean
  readonly dragged: boolean
  readonly hint: string
}

export function PickedTimetableNote(props: PickedNoteProps) {
  const { day, note, look, size, box, blocked, dragged, hint } = props
  const hand = useHand()
  const { cellW, rowH, style, accent } = look
  const [first, last] = box
  const colour = blocked ? PAPER_INK.red : accent
  const { pad, noteX } = style
  const border = Math.max(1.5 * pad, 0.07 * rowH)
  useFontsVersion()
  // The box grows with its text, but not over the next note, nor over what lies beside the timetable.
  const column = columnOf(first)
  const { cells, behind } = dragged
    ? { cells: SLOTS_PER_HOUR - column, behind: behindOf(look, column) }
    : placeOf(props)
  const room = cells * cellW - noteX - pad - border
  const row = (first - column) / SLOTS_PER_HOUR
  const words = fitLast(props, hand, row, room, behind)
  return (
    <div
      data-note={note.id}
      data-note-picked=""
      title={isCut(note, [words]) ? `${note.text}\n\n${hint}` : hint}
      // The waiting field keeps the keys.
      onMouseDown={(event) => event.preventDefault()}
      style={{
        position: 'absolute',
        left: column * cellW + pad,
        top: row * rowH + pad,
        minWidth: (last - first + 1) * cellW - 2 * pad,
        maxWidth: cells * cellW + behind - 2 * pad,
        height: words.rows * rowH - 2 * pad,
        boxSizing: 'border-box',
        border: `${border}px ${blocked ? 'dashed' : 'solid'} ${colour}`,
        borderRadius: Math.min(4 * pad, 0.2 * rowH),
        background: `linear-gradient(${hexWithAlpha(colour, 0.1)} 0 0), ${hexWithAlpha(PAPER_INK.paper, 0.82)}`,
        boxShadow: dragged ? `0 ${2 * pad}px ${6 * pad}px rgba(43, 38, 56, 0.16)` : undefined,
        padding: `0 ${noteX}px 0 ${noteX - pad - border}px`,
        display: 'flex',
        alignItems: 'center',
        cursor: dragged ? 'grabbing' : 'grab',
      }}
    >
      <span style={{ ...wordsStyle(words, size, hand), opacity: blocked ? 0.4 : 1 }}>{words.text}</span>
      {!isTouchForm() && <PickedNoteField day={day} note={note} />}
    </div>
  )
}

/** Says beside a note why it cannot go there. */
export function TimetableNoteHint({ text, slot, look }: { text: string; slot: number; look: CellLook }) {
  const { cellW, rowH, style, clock } = look
  const row = Math.trunc(clock.displaySlot(slot) / SLOTS_PER_HOUR)
  const size = Math.max(10 * style.pad, 0.48 * rowH)
  return (
    <div
      role="status"
      data-note-hint=""
      style={{
        position: 'absolute',
        left: 3 * cellW,
        top: (row === 0 ? row + 1 : row - 1) * rowH + rowH / 2,
        transform: 'translate(-50%, -50%)',
        padding: `${size * 0.36}px ${size * 0.8}px`,
        borderRadius: size,
        color: '#fff',
        background: PAPER_INK.red,
        fontFamily: 'var(--qm-font)',
        fontSize: size,
        fontWeight: 600,
        lineHeight: 1.2,
        whiteSpace: 'nowrap',
        pointerEvents: 'none',
        zIndex: 6,
      }}
    >
      {text}
    </div>
  )
}

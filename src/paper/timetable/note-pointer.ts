// Presses on timetable notes. Each timetable asks here first; a press that means no note begins a stroke.

import type { Point } from '../../core/base/rect.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import {
  cellSteps,
  classifyNotePress,
  dropPlace,
  type NoteMovePlan,
  type NotePress,
  ownCells,
  planNoteMove,
} from '../../core/timetable/notes.ts'
import type { SlotRange } from '../../core/timetable/clock.ts'
import { movedBeyond, pressSlop } from '../../core/timetable/strokes.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { DOUBLE_PRESS } from '../../ui/input/gate.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { beginEdit, endEdit, isJustWritten } from '../../ui/state/editing.ts'
import { selectedNote, selectNote, showNoteHint } from '../../ui/state/selected-note.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'
import { caretUnderPress } from '../fields/caret-under-press.ts'
import type { noteWordAt } from './notes.tsx'
import type { Pointed, StrokePointer } from './stroke-pointer.ts'

export interface NoteSurface {
  readonly day: DayKey
  readonly planner: PlannerStore
  readonly stroke: StrokePointer
  readonly cellW: number
  readonly rowH: number
  /** The shown cells that a picked note covers. */
  cellsOf(note: DayNote): SlotRange
  /** A column of the week: a note dragged out of it needs the clipboard. */
  readonly weekly: boolean
  slotAt(at: Pick<Pointed, 'clientX' | 'clientY'>): number
  /** The id of the note whose time is pressed there. */
  ownerAt(at: Pointed): string | undefined
  /** Screen pixels for each unit of the page. */
  scale(): number
  /** What a double press there chooses in a note. */
  wordAt(note: DayNote, at: Pointed): ReturnType<typeof noteWordAt>
  /** A point of the window as units from the upper left corner of the cells. */
  placeOf(at: Pick<Pointed, 'clientX' | 'clientY'>): Point
  /** Also a press that lifts over the menu, which has opened beneath it, is told to the timetable. */
  capture(pointerId: number): void
  closeMenu(): void
}

/** A note on its way to another cell. */
export interface NoteDrag {
  readonly note: string
  readonly plan: NoteMovePlan
  /** It has moved by a cell at least, so the press is no tap. */
  readonly stepped: boolean
  readonly hint: string | null
}

interface HeldPress {
  means: NotePress
  readonly down: Pointed
  /** The press goes on from the long one that opened the note's menu. */
  readonly fromMenu: boolean
  dragging: boolean
  drag: NoteDrag | null
}

export class TimetableNotePointer {
  #surface: NoteSurface
  readonly #onDrag: (drag: NoteDrag | null) => void
  #press: HeldPress | null = null
  /** The last press that picked a text. */
  #picked: { readonly at: Pointed | null; readonly ms: number } = { at: null, ms: -Infinity }
  /** Where the pointer is that came down last, also one whose press means no text; null once it has lifted. */
  #pointer: Pointed | null = null

  constructor(surface: NoteSurface, onDrag: (drag: NoteDrag | null) => void) {
    this.#surface = surface
    this.#onDrag = onDrag
  }

  follow(surface: NoteSurface): void {
    this.#surface = surface
  }

  get pressing(): boolean {
    return this.#press !== null
  }

  get dragging(): boolean {
    return this.#press?.means.kind === 'move' && this.#press.dragging
  }

  /** For every press, also one that may not draw: held long enough, it can go on as a drag. */
  pressed(at: Pointed): void {
    this.#pointer = at
  }

  /** True when the press belongs to a note; `under` is the one that lies there. */
  down(at: Pointed, under: string | null, writes: boolean): boolean {
    const { day, slotAt } = this.#surface
    const selected = selectedNote()
    const own = selected?.day === day ? this.#note(selected.id) : undefined
    const means = classifyNotePress({
      pointerType: at.pointerType,
      slot: slotAt(at),
      under: under !== null && this.#note(under) ? under : null,
      writes,
      picked: own ? { note: own.id, box: this.#surface.cellsOf(own) } : null,
      pickedAnywhere: selected !== null,
    })
    if (!means) return false
    if (means.kind !== 'move') endEdit()
    this.#hold({ means, down: at, fromMenu: false, dragging: false, drag: null })
    return true
  }

  move(at: Pointed): boolean {
    if (this.#pointer?.pointerId === at.pointerId) this.#pointer = at
    const press = this.#press
    if (press?.down.pointerId !== at.pointerId) return false
    const { down } = press
    const [from, to] = [down, at].map(({ clientX: x, clientY: y }) => ({ x, y }))
    if (!press.dragging) {
      if (!movedBeyond(from!, to!, pressSlop(down.pointerType))) return true
      press.dragging = true
      if (press.fromMenu) this.#surface.closeMenu()
      // Where one writes, a note on top of those words would be none.
      const own = press.means.kind === 'select' && this.#surface.ownerAt(down) === press.means.note && press.means.note
      if (own && sharedStore.getState().tool === 'note') {
        this.select(own)
        press.means = { kind: 'move', note: own }
      }
    }
    const { means } = press
    if (means.kind === 'move') this.#drag(press, means.note, at)
    else {
      // A drag with a pen that begins on words, or any while another note is picked, paints from where it began.
      this.#release()
      endEdit()
      this.#surface.stroke.down(down)
      this.#surface.stroke.move(at)
    }
    return true
  }

  up(at: Pointed): boolean {
    const isTaken = this.move(at)
    this.#lifted(at)
    if (!isTaken) return false
    const press = this.#press
    // The last move made a stroke of it.
    if (!press) return false
    this.#release()
    const { means, drag } = press
    const { day, planner } = this.#surface
    if (means.kind === 'swallow') return true
    const note = this.#note(means.note)
    if (!note) return true
    if (means.kind === 'select') {
      selectNote({ day, id: note.id, next: this.#nextTime(note, at) })
      this.#picked = { at, ms: nowMs() }
    } else if (!drag?.stepped) {
      if (!press.fromMenu) beginEdit(noteEditKey(day, note.id), 'press', this.#caretFor(at, note))
    } else if (drag.plan.blocked) showNoteHint(note.id, noteTexts('blocked'))
    else {
      this.select(note.id)
      if (!drag.plan.unchanged) planner.moveNote(day, note.id, drag.plan.span)
      if (drag.hint) showNoteHint(note.id, drag.hint)
    }
    return true
  }

  cancel(at: Pointed): boolean {
    this.#lifted(at)
    if (this.#press?.down.pointerId !== at.pointerId) return false
    this.#release()
    return true
  }

  /** The long press that opened a note's menu goes on as a drag of that note. */
  longPress(id: string): void {
    if (!this.#note(id)) return
    const { means, dragging } = this.#press ?? {}
    const isMove = means?.kind === 'move' && means.note === id
    if (isMove && dragging) return
    if (!isMove) this.select(id)
    const down = this.#pointer
    // One that is not down would never lift.
    if (!down) return
    this.#surface.capture(down.pointerId)
    this.#hold({ means: { kind: 'move', note: id }, down, fromMenu: true, dragging: false, drag: null })
  }

  /** Whoever presses a picked text corrects it at that letter. A double press chooses the word that its first one has met. */
  #caretFor(at: Pointed, note: DayNote) {
    const shown = document.querySelector('[data-note-picked]')
    const first = this.#picked.at ?? at
    const isDouble =
      nowMs() - this.#picked.ms < DOUBLE_PRESS.ms &&
      !movedBeyond({ x: first.clientX, y: first.clientY }, { x: at.clientX, y: at.clientY }, DOUBLE_PRESS.px)
    if (isDouble) return this.#surface.wordAt(note, first)
    return shown ? caretUnderPress(at, shown, note.text) : 'next'
  }

  /** Whoever has just written a text may press the next time although its letters reach so far. */
  #nextTime(note: DayNote, at: Pointed): number | undefined {
    const { day, ownerAt, slotAt } = this.#surface
    const isNext = ownerAt(at) !== note.id && isJustWritten(noteEditKey(day, note.id))
    return isNext ? getTimetableClock().storedSlot(slotAt(at)) : undefined
  }

  select(id: string): void {
    selectNote({ day: this.#surface.day, id })
  }

  #note(id: string): DayNote | undefined {
    const { planner, day } = this.#surface
    const { notes } = planner.getState().day(day)
    return notes.find((note) => note.id === id && note.kind === 'text')
  }

  #drag(press: HeldPress, id: string, at: Pointed): void {
    const { day, planner, cellW, rowH, weekly, scale, placeOf } = this.#surface
    const note = this.#note(id)
    // Escape lets go of it where it stood.
    if (!note || selectedNote()?.id !== id) return this.#release()
    const u = scale()
    const [dx, dy] = [(at.clientX - press.down.clientX) / u, (at.clientY - press.down.clientY) / u]
    const step = cellSteps(dx, dy, cellW, rowH)
    const place = dropPlace(placeOf(at), cellW, rowH)
    const plan =
      place === 'hours'
        ? planNoteMove(note, planner.getState().day(day).notes, step, getTimetableClock())
        : { span: ownCells(note), blocked: false, unchanged: true }
    const stepped = press.drag?.stepped || place !== 'hours' || step.columns !== 0 || step.rows !== 0
    const isOtherDay = weekly && place === 'side'
    const elsewhere = isOtherDay ? noteTexts(at.pointerType === 'mouse' ? 'otherDay' : 'otherDayTouch') : null
    const hint = plan.blocked ? noteTexts('blocked') : elsewhere
    press.drag = { note: id, plan, stepped, hint: stepped ? hint : null }
    this.#onDrag(press.drag)
  }

  #lifted({ pointerId }: Pointed): void {
    if (this.#pointer?.pointerId === pointerId) this.#pointer = null
  }

  #hold(press: HeldPress): void {
    this.#press = press
    this.#onDrag(null)
  }

  #release(): void {
    this.#press = null
    this.#onDrag(null)
  }
}

// Press, drag and lift over a timetable, the same for the day, the week and the strip of a time log.

import { useEffect, useLayoutEffect, useState } from 'react'
import type { DayKey } from '../../core/records/types.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import type { SlotWords } from '../../core/timetable/slots.ts'
import {
  isEraseStroke,
  markerStroke,
  movedBeyond,
  pressSlop,
  startStroke,
  strokeWords,
  type TimetableStroke,
} from '../../core/timetable/strokes.ts'
import { type PlannerStore, usePlanner } from '../../store/planner-store.ts'
import { crossesHour, paintSlotEvents, type PaperSource } from '../../ui/input/events.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { beginEdit, endEdit } from '../../ui/state/editing.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'
import { timetableTool } from '../../ui/state/tool.ts'
import { tellStep } from '../tools/tell-step.ts'
import { strokeDraft, strokeDraftStore, type StrokeDraft, type StrokePress, tellStroke } from './stroke-draft.ts'

/** What the pointer did, from the browser or played again later. */
export type Pointed = Pick<PointerEvent, 'pointerId' | 'pointerType' | 'clientX' | 'clientY'>

export interface StrokeSurface {
  readonly surface: PaperSource
  readonly day: DayKey
  /** The shown cell under a point of the window. */
  slotAt(at: Pick<Pointed, 'clientX' | 'clientY'>): number
  /** Whether a press there paints whole hours. */
  paintsHours?(at: Pointed): boolean
  layer(): DOMRect | null
  /** The id of the note that a tap goes on with; a surface without notes has none. */
  noteAt?(at: Pick<Pointed, 'clientX' | 'clientY'>): string | undefined
  /** A cancelled pointer still places its note or marker and erases notes. */
  readonly keepsCancelled: boolean
}

export function useTimetableStroke(surface: StrokeSurface): StrokePointer {
  const planner = usePlanner()
  const [pointer] = useState(() => new StrokePointer(surface, planner))
  useLayoutEffect(() => pointer.follow(surface, planner))
  // A page that is turned during a stroke keeps what was painted, as when the pointer is cancelled.
  useEffect(() => () => pointer.leave(), [pointer, surface.day, planner])
  return pointer
}

/** Whether a pen paints or clears is up to what its person saw there. */
export const cellsAsSeen = (planner: PlannerStore, day: DayKey) => ({
  at: (slot: number) => planner.asSeen(({ days }) => days[day]?.slots[slot]),
})

interface OwnStroke {
  readonly press: StrokePress
  readonly surface: StrokeSurface
  readonly planner: PlannerStore
}

export class StrokePointer {
  #surface: StrokeSurface
  #planner: PlannerStore
  #own: OwnStroke | null = null

  constructor(surface: StrokeSurface, planner: PlannerStore) {
    this.#surface = surface
    this.#planner = planner
  }

  follow(surface: StrokeSurface, planner: PlannerStore): void {
    this.#surface = surface
    this.#planner = planner
  }

  down(at: Pointed): void {
    // One stroke at a time: another finger does not paint along.
    if (strokeDraft()) return
    endEdit()
    const [surface, planner] = [this.#surface, this.#planner]
    const { pointerId, pointerType, clientX: x, clientY: y } = at
    const { day } = surface
    const press = { pointerId, pointerType, x, y, surface: surface.surface, day, layer: () => surface.layer() }
    const tool = timetableTool(planner.getState().data.prefs.categories)
    const hours = surface.paintsHours?.(at) ?? false
    const stroke = startStroke(tool, getTimetableClock(), cellsAsSeen(planner, day), surface.slotAt(at), hours)
    this.#own = { press, surface, planner }
    const draft = { press, stroke }
    strokeDraftStore.setState({ draft })
    tellStroke('start', draft, at)
  }

  move(at: Pointed): void {
    const draft = this.#draftOf(at)
    if (!draft) return
    const { press, stroke } = draft
    const slot = this.#surface.slotAt(at)
    const moved = stroke.moved || movedBeyond(press, { x: at.clientX, y: at.clientY }, pressSlop(press.pointerType))
    const entered = slot !== stroke.current
    if (!entered && moved === stroke.moved) return
    const next = { press, stroke: { ...stroke, current: slot, moved } }
    strokeDraftStore.setState({ draft: next })
    if (entered) {
      const { surface: source, day, pointerType } = press
      const [prev, hour] = [stroke.current, crossesHour(stroke.current, slot)]
      paintSlotEvents.emit({ source, day, slot, prev, hour, pointerType })
    }
    if (entered || stroke.word === 'meal') tellStroke('move', next, at)
  }

  up(at: Pointed): void {
    this.move(at)
    if (this.#draftOf(at)) this.#finish(false, at)
  }

  cancel(at: Pointed): void {
    if (this.#draftOf(at)) this.#finish(true, at)
  }

  /** The surface goes away. */
  leave(): void {
    if (this.#own) this.#finish(true, { clientX: this.#own.press.x, clientY: this.#own.press.y })
  }

  /** Its stroke has left the cell where it began. */
  hasLeftAnchor(): boolean {
    const stroke = this.#draft()?.stroke
    return stroke !== undefined && stroke.current !== stroke.anchor
  }

  /** Its stroke, unless something took that back meanwhile. */
  #draft(): StrokeDraft | null {
    const draft = strokeDraft()
    return this.#own && draft?.press === this.#own.press ? draft : null
  }

  #draftOf(at: Pointed): StrokeDraft | null {
    return this.#own?.press.pointerId === at.pointerId ? this.#draft() : null
  }

  /** Writes the stroke before its draft goes: what was drawn never vanishes in between. */
  #finish(cancelled: boolean, at: Pick<Pointed, 'clientX' | 'clientY'>): void {
    const own = this.#own
    const draft = this.#draft()
    this.#own = null
    if (!draft || !own) return
    try {
      writeStroke(own, draft.stroke, cancelled)
    } finally {
      strokeDraftStore.setState({ draft: null })
      tellStroke(cancelled ? 'cancel' : 'end', draft, at)
    }
  }
}

function writeStroke(own: OwnStroke, stroke: TimetableStroke, cancelled: boolean): void {
  const { planner, surface } = own
  const { day, keepsCancelled } = surface
  const whole = !cancelled || keepsCancelled
  if (stroke.word === 'meal') {
    if (whole) planner.placeMarker(day, stroke)
  } else if (stroke.word === 'note') {
    if (whole) writeNote(own, stroke)
  } else {
    const countTexts = () =>
      planner
        .getState()
        .day(day)
        .notes.filter(({ kind }) => kind === 'text').length
    const before = countTexts()
    // The strip of a time log is for painting; erasing there must not take the notes that it shows.
    planner.paintStroke(day, stroke, isEraseStroke(stroke) && whole && surface.surface !== 'tlog')
    // A highlighter on its own colour rubs out what stands there, also for whoever meant to paint or to correct a word.
    if (stroke.word === 'pen' && countTexts() < before) tellRubbedOut(strokeWords(stroke))
  }
}

const tellRubbedOut = ({ start, end }: SlotWords) => tellStep(noteTexts('rubbedOut', { time: `${start}–${end}` }))

/** A tap on a note opens that one; anything else begins a new note. */
function writeNote({ planner, surface, press: { day, x, y } }: OwnStroke, stroke: TimetableStroke): void {
  const tapped = stroke.current === stroke.anchor
  const id = tapped ? surface.noteAt?.({ clientX: x, clientY: y }) : undefined
  beginEdit(noteEditKey(day, id ?? planner.addNote(day, markerStroke(stroke).span)), 'press', 'next')
}

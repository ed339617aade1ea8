// Gestures that several parts answer without knowing each other: the one that sees a gesture emits it, the others listen.
// Three of them also ask whether some listener takes the gesture over.
import type { Rect } from '../../core/base/rect.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { SlotWords } from '../../core/timetable/slots.ts'
import type { StrokeKind } from '../../core/timetable/strokes.ts'

type Listener<Event, Answer> = (event: Event) => Answer

export interface EventBus<Event, Answer = void> {
  /** Returns a function that removes the listener. */
  on(listener: Listener<Event, Answer>): () => void
  /** The answers, in the order in which the listeners were added. A listener that fails does not stop the others. */
  emit(event: Event): Answer[]
  readonly size: number
}

export function createEventBus<Event, Answer = void>(): EventBus<Event, Answer> {
  const listeners = new Set<Listener<Event, Answer>>()
  return {
    on(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    emit: (event) =>
      [...listeners].flatMap((listener) => {
        try {
          return [listener(event)]
        } catch (error) {
          console.error('[input] listener failed', error)
          return []
        }
      }),
    get size() {
      return listeners.size
    },
  }
}

export type PaperSource = 'daily' | 'weekly' | 'tlog'

interface Pointed {
  readonly clientX: number
  readonly clientY: number
  readonly pointerType: string
}

/** A paint stroke enters another cell of ten minutes. */
export interface PaintSlotEvent {
  readonly source: PaperSource
  readonly day: DayKey
  readonly slot: number
  readonly prev: number
  /** The new cell begins another hour. */
  readonly hour: boolean
  readonly pointerType: string
}

/** A stroke over a timetable, with the cells that it covers in words. */
export interface PaintStrokeEvent extends Pointed, SlotWords {
  readonly phase: 'start' | 'move' | 'end' | 'cancel'
  readonly source: PaperSource
  readonly day: DayKey
  readonly tool: StrokeKind
  /** Where the timetable lies on the screen. */
  readonly layer: Rect | null
}

export interface TargetedEvent extends Pointed {
  readonly target: EventTarget | null
}

export const paintSlotEvents = createEventBus<PaintSlotEvent>()
export const paintStrokeEvents = createEventBus<PaintStrokeEvent>()
/** Something else to write on is asked for, and takes the letters. */
export const typeAheadEvents = createEventBus<void>()
/** The open page is being left. */
export const leavePageEvents = createEventBus<void>()
/** Words are pasted where the next word has a place. A listener answers true when they are for what it shows instead. */
export const pasteEvents = createEventBus<string, boolean>()
/** Words were typed for something whose field has not come: its person has begun something else before. */
export const lostWordsEvents = createEventBus<void>()
/** A touch or pen press held still that opens a menu. */
export const longPressEvents = createEventBus<TargetedEvent>()
/** A pad or sticker is about to be lifted. A listener answers true when the press belongs to a gesture of its own. */
export const peelEvents = createEventBus<TargetedEvent & { readonly pointerId: number }, boolean>()
/** A menu is asked for on a cell of the timetable. */
export const slotMenuEvents = createEventBus<
  Pointed & { readonly source: PaperSource; readonly day: DayKey; readonly slot: number },
  boolean
>()

/** Whether some listener took the gesture over. */
export function isTaken<Event>(bus: EventBus<Event, boolean>, event: Event): boolean {
  return bus.emit(event).includes(true)
}

/** Whether two cells of ten minutes lie in different hours. */
export const crossesHour = (a: number, b: number) => Math.floor(a / 6) !== Math.floor(b / 6)

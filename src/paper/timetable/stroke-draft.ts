// The stroke that is being drawn over a timetable. Until the pointer lifts it is only shown: nothing of it is in the planner, so
// dragging back restores what was there, and giving it up leaves no trace.

import { useMemo } from 'react'
import { createStore } from 'zustand/vanilla'
import type { Rect } from '../../core/base/rect.ts'
import type { DayKey } from '../../core/records/types.ts'
import { strokeAt, strokeKind, strokeWords, type TimetableStroke } from '../../core/timetable/strokes.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { type PaperSource, paintStrokeEvents, type PaintStrokeEvent } from '../../ui/input/events.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

/** Where and with what the pointer went down. */
export interface StrokePress {
  readonly pointerId: number
  readonly pointerType: string
  readonly x: number
  readonly y: number
  readonly surface: PaperSource
  readonly day: DayKey
  /** Where the timetable lies on the screen now. */
  readonly layer: () => Rect | null
}

export interface StrokeDraft {
  readonly press: StrokePress
  readonly stroke: TimetableStroke
}

export const strokeDraftStore = createStore<{ readonly draft: StrokeDraft | null }>(() => ({ draft: null }))
const useDraft = storeHook(strokeDraftStore)

export const strokeDraft = (): StrokeDraft | null => strokeDraftStore.getState().draft

/** The stroke over this day. */
export const useStrokeOver = (day: DayKey): TimetableStroke | null =>
  useDraft(({ draft }) => (draft?.press.day === day ? draft.stroke : null))

/** The cells of a day as the person sees them: with the stroke that is being drawn. */
export function useShownSlots(day: DayKey): readonly number[] {
  const stored = usePlannerStore((planner) => planner.day(day).slots)
  const stroke = useStrokeOver(day)
  return useMemo(() => (stroke ? strokeAt(stored, stroke) : stored), [stored, stroke])
}

export function tellStroke(
  phase: PaintStrokeEvent['phase'],
  { press, stroke }: StrokeDraft,
  at: { readonly clientX: number; readonly clientY: number },
): void {
  if (!paintStrokeEvents.size) return
  const { surface: source, day, pointerType, layer } = press
  paintStrokeEvents.emit({
    ...strokeWords(stroke),
    phase,
    source,
    day,
    tool: strokeKind(stroke),
    pointerType,
    layer: layer(),
    clientX: at.clientX,
    clientY: at.clientY,
  })
}

/** Gives the stroke up without a trace: a menu or a gesture of two fingers takes its place. */
export function cancelStroke(): void {
  const draft = strokeDraft()
  if (!draft) return
  strokeDraftStore.setState({ draft: null })
  tellStroke('cancel', draft, { clientX: draft.press.x, clientY: draft.press.y })
}

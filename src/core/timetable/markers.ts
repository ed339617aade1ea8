// The markers placed on a timetable: meals, exercise, sleep, travel and a person's own. A placed marker is a note of the day.

import { remembered } from '../base/produce.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import type { DayKey, DayNote } from '../records/types.ts'
import { TimetableClock, type SlotRange } from './clock.ts'
import { slotRange, slotsOfRange } from './slots.ts'

export const BUILT_IN_MARKERS = ['meal', 'exercise', 'sleep', 'move'] as const
export type BuiltInMarker = (typeof BUILT_IN_MARKERS)[number]

export const isBuiltInMarker = (key: unknown): key is BuiltInMarker => BUILT_IN_MARKERS.includes(key as BuiltInMarker)
export const isCustomMarkerKey = (key: unknown): key is string => typeof key === 'string' && /^c-[0-9a-f]{8}$/.test(key)
export const isMarkerKey = (key: unknown): key is string => isBuiltInMarker(key) || isCustomMarkerKey(key)

/** The marker that a note shows; null for a written note. */
export function markerKindOfNote({ kind, mk }: Pick<DayNote, 'kind' | 'mk'>): string | null {
  if (kind !== 'meal') return null
  return isMarkerKey(mk) ? mk : 'meal'
}

/** The cells of a note, however damaged its record is. */
export const noteSpan = ({ start, end }: Pick<DayNote, 'start' | 'end'>): SlotRange => slotRange(start, end)

export function makeMarkerNote(key: string, [start, end]: SlotRange): Omit<DayNote, 'id'> {
  return { kind: 'meal', start, end, text: '', ...(key === 'meal' ? {} : { mk: key }) }
}

/**
 * A marker that begins where the stroke began is drawn anew, and doubles of it go; otherwise there is a new one. Only a stroke that goes on from
 * there says where it ends: a press on its picture, or a stroke to an earlier time, takes nothing off it.
 */
export function placeMarkerSpan(
  notes: readonly DayNote[],
  key: string,
  anchor: number,
  span: SlotRange,
  setsEnd: boolean,
): { readonly adjust: string; readonly span: SlotRange; readonly drop: readonly string[] } | 'add' {
  const standing = notes.filter((note) => markerKindOfNote(note) === key && noteSpan(note)[0] === anchor)
  const [first, ...others] = standing
  if (!first) return 'add'
  const end = setsEnd ? span[1] : Math.max(span[1], ...standing.map((note) => noteSpan(note)[1]))
  return { adjust: first.id, span: [span[0], end], drop: others.map((note) => note.id) }
}

/** Minutes by marker; a cell under two markers of one kind counts once. */
export const markerMinutes = remembered((notes: readonly DayNote[]): ReadonlyMap<string, number> => {
  const slots = new Map<string, Set<number>>(BUILT_IN_MARKERS.map((key) => [key, new Set()]))
  for (const note of notes) {
    const key = markerKindOfNote(note)
    if (key === null) continue
    const covered = slots.get(key) ?? new Set()
    for (const slot of slotsOfRange(noteSpan(note))) covered.add(slot)
    slots.set(key, covered)
  }
  return new Map([...slots].map(([key, covered]) => [key, covered.size * 10]))
})

/** From 18:00 of the day before to 18:00, in minutes from the midnight at the start of the day. */
const sleepNight = { from: -360, to: 1080 }

/** The sleep from last night to this morning, as the hours stand on pages that begin at this hour. */
export function countSleepMinutes(
  day: DayKey,
  startHour: number,
  notesOf: (day: DayKey) => readonly DayNote[] | null | undefined,
  skipped: (day: DayKey) => boolean = () => false,
): number {
  const clock = new TimetableClock(startHour)
  let minutes = 0
  for (const offset of [-2, -1, 0]) {
    const date = addDaysToKey(day, offset)
    const notes = skipped(date) ? null : notesOf(date)
    const asleep = new Set(
      notes?.filter((note) => markerKindOfNote(note) === 'sleep').flatMap((note) => slotsOfRange(noteSpan(note))),
    )
    for (const slot of asleep) {
      const at = offset * 1440 + clock.startHour * 60 + clock.displaySlot(slot) * 10
      if (sleepNight.from <= at && at < sleepNight.to) minutes += 10
    }
  }
  return minutes
}

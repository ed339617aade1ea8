// The cells of a day's timetable: 144 of ten minutes, six to an hour.

import { clamp } from '../base/numbers.ts'
import { SLOT_COUNT } from '../records/day.ts'
import { translate } from '../texts/translate.ts'
import { type SlotRange, standardClock, type TimetableClock } from './clock.ts'

export const SLOTS_PER_HOUR = 6
const LAST_SLOT = SLOT_COUNT - 1

export const clampSlot = (slot: number): number => clamp(Math.trunc(slot) || 0, 0, LAST_SLOT)

/** Two cells in either order as a range that lies within the day. */
export function slotRange(a: number, b: number): SlotRange {
  const [from, to] = [clampSlot(a), clampSlot(b)]
  return from < to ? [from, to] : [to, from]
}

export function slotsOfRange([first, last]: SlotRange): number[] {
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}

export function rangesOverlap(a: SlotRange, b: SlotRange): boolean {
  return a[0] <= b[1] && b[0] <= a[1]
}

/** The cell under a point of a timetable; outside of it the nearest one. */
export function slotAtPoint(x: number, y: number, cellWidth: number, rowHeight: number): number {
  const row = Math.min(Math.max(Math.trunc(y / rowHeight), 0), 23)
  const column = Math.min(Math.max(Math.trunc(x / cellWidth), 0), SLOTS_PER_HOUR - 1)
  return row * SLOTS_PER_HOUR + column
}

/** The stored cell that begins with a time such as "9:20"; 24:00 is midnight. */
export function slotOfClockText(text: string): number {
  const [hour = 0, minute = 0] = text.split(':').map((part) => Number.parseInt(part, 10) || 0)
  const row = hour >= 6 ? hour - 6 : hour + 18
  return Math.min(row * SLOTS_PER_HOUR + Math.trunc(minute / 10), SLOT_COUNT)
}

export function durationText(minutes: number): string {
  const [h, m] = [Math.floor(minutes / 60), minutes % 60]
  if (h === 0) return translate('{m}분', { m })
  return m === 0 ? translate('{h}시간', { h }) : translate('{h}시간 {m}분', { h, m })
}

/** A range of shown cells in words. */
export interface SlotWords {
  readonly from: number
  readonly to: number
  readonly start: string
  readonly end: string
  readonly minutes: number
  readonly duration: string
  /** "9:00 > 10:30 · 1시간 30분" */
  readonly label: string
}

export function slotRangeText(a: number, b: number, clock: TimetableClock = standardClock): SlotWords {
  const [from, to] = slotRange(a, b)
  const minutes = (to - from + 1) * 10
  const [start, end, duration] = [clock.displayClock(from), clock.displayClock(to + 1), durationText(minutes)]
  return { from, to, start, end, minutes, duration, label: `${start} > ${end} · ${duration}` }
}

/** Neighbouring cells of one hour with the same value. */
export interface PaintedRun {
  readonly row: number
  readonly first: number
  readonly last: number
  readonly value: number
}

/** The runs of all cells whose value passes the test. A run never crosses into the next hour. */
export function paintedRuns(slots: readonly number[], painted: (value: number) => boolean): PaintedRun[] {
  const runs: PaintedRun[] = []
  for (let row = 0; row * SLOTS_PER_HOUR < slots.length; row++)
    for (let first = 0; first < SLOTS_PER_HOUR;) {
      const value = slots[row * SLOTS_PER_HOUR + first]
      let last = first
      while (last < SLOTS_PER_HOUR - 1 && slots[row * SLOTS_PER_HOUR + last + 1] === value) last++
      if (value !== undefined && painted(value)) runs.push({ row, first, last, value })
      first = last + 1
    }
  return runs
}

/** Measures of a timetable's drawing in page units. Thin strokes keep their width on screen at every zoom. */
export function slotCellStyle(cellWidth: number, rowHeight: number, scale: number) {
  const s = scale > 0 && Number.isFinite(scale) ? scale : 1
  return {
    /** Free above and below a painted cell, as a part of the row. */
    inset: 0.14,
    pad: 1 / s,
    radius: Math.min(3, rowHeight * s * 0.18) / s,
    lineWidth: Math.max(1.3, rowHeight * s * 0.075) / s,
    icon: Math.min(rowHeight * 0.8, cellWidth * 0.92),
    arrowHead: Math.max(rowHeight * s * 0.24, 4) / s,
    shortest: 1 / s,
    pendingWidth: Math.max(1.2, rowHeight * s * 0.06) / s,
    pendingDash: 3 / s,
    pendingPad: 2 / s,
    noteX: 3 / s,
    noteTrim: 5 / s,
  }
}

export type SlotCellStyle = ReturnType<typeof slotCellStyle>

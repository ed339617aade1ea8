// The order in which a device shows the hours of a day. Stored cells always start at 06:00; a timetable page may start at
// another hour, which only turns the rows of the drawing.

import { clamp } from '../base/numbers.ts'
import { translate, translateInContext } from '../texts/translate.ts'

/** First and last cell, both included. */
export type SlotRange = readonly [first: number, last: number]

const rows = 24
const slots = 144
const storedStart = 6

const wrap = (value: number) => ((value % rows) + rows) % rows
const withinDay = (slot: number) => clamp(Math.trunc(slot) || 0, 0, slots - 1)

export class TimetableClock {
  /** The hour of stored row 0. */
  static readonly storedStart = storedStart
  /** The start hours that a menu offers first. */
  static readonly presets: readonly number[] = [6, 0]

  readonly startHour: number

  constructor(startHour: number = storedStart) {
    this.startHour = Number.isFinite(startHour) ? wrap(Math.trunc(startHour)) : storedStart
  }

  /** By how many rows the page is turned against the stored order. */
  get shift(): number {
    return (this.startHour - storedStart + rows) % rows
  }

  get isStandard(): boolean {
    return this.shift === 0
  }

  equals(other: TimetableClock): boolean {
    return this.startHour === other.startHour
  }

  storedRow(displayRow: number): number {
    return (wrap(displayRow) + this.shift) % rows
  }

  displayRow(storedRow: number): number {
    return (wrap(storedRow) - this.shift + rows) % rows
  }

  storedSlot(displaySlot: number): number {
    const slot = withinDay(displaySlot)
    return this.storedRow(Math.trunc(slot / 6)) * 6 + (slot % 6)
  }

  displaySlot(storedSlot: number): number {
    const slot = withinDay(storedSlot)
    return this.displayRow(Math.trunc(slot / 6)) * 6 + (slot % 6)
  }

  hour(displayRow: number): number {
    return (this.startHour + wrap(displayRow)) % rows
  }

  /** The hour on a twelve-hour face. */
  hourLabel(displayRow: number): string {
    return String(this.hour(displayRow) % 12 || 12)
  }

  /** The time at the boundary before a displayed cell: "6:30". */
  displayClock(boundary: number): string {
    const minutes = (((this.startHour * 60 + boundary * 10) % 1440) + 1440) % 1440
    return `${Math.trunc(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`
  }

  /** Where a stored range stands on the page, in stored order. */
  displayPieces(range: SlotRange): SlotRange[] {
    return pieces(range, (slot) => this.displaySlot(slot))
  }

  /** What a range on the page covers of the stored day, sorted. */
  storedPieces(range: SlotRange): SlotRange[] {
    return pieces(range, (slot) => this.storedSlot(slot)).toSorted((a, b) => a[0] - b[0])
  }

  /**
   * The one stored range that a drag stands for. Across the start of the stored day it keeps the side where the drag began,
   * unless the other way around the clock is shorter.
   */
  storedSpan(anchor: number, current: number): SlotRange {
    const from = this.storedSlot(anchor)
    const to = this.storedSlot(current)
    const shown: SlotRange = ordered(withinDay(anchor), withinDay(current))
    const parts = this.storedPieces(shown)
    const own = parts.find((part) => part[0] <= from && from <= part[1]) ?? [from, from]
    if (parts.length <= 1) return own
    const around = ordered(from, to)
    return around[1] - around[0] < shown[1] - shown[0] ? around : own
  }

  /** The rest of a marker's span beyond the stored day's end, or null. A tapped marker covers one hour. */
  markerCarry(anchor: number, current: number, moved: boolean): SlotRange | null {
    if (this.isStandard) return null
    if (!moved) {
      const beyond = this.storedSlot(anchor) + 5 - (slots - 1)
      return beyond > 0 ? [0, beyond - 1] : null
    }
    const parts = this.storedPieces(ordered(withinDay(anchor), withinDay(current)))
    const span = this.storedSpan(anchor, current)
    if (parts.length <= 1 || !parts.some((part) => same(part, span))) return null
    return parts.find((part) => !same(part, span)) ?? null
  }

  toDisplay<T>(stored: readonly T[]): T[] {
    return this.isStandard || stored.length !== slots
      ? [...stored]
      : stored.map((_, slot) => stored[this.storedSlot(slot)]!)
  }

  toStored<T>(displayed: readonly T[]): T[] {
    return this.isStandard || displayed.length !== slots
      ? [...displayed]
      : displayed.map((_, slot) => displayed[this.displaySlot(slot)]!)
  }

  /** A start hour in menus. */
  static title(hour: number): string {
    const h = wrap(Math.trunc(hour))
    if (h === storedStart) return translate('{h}시 (기본)', { h })
    return h === 0 ? translate('밤 12시 (0시)') : translate('{h}시', { h })
  }

  /** As it stands within a sentence. */
  get fromPhrase(): string {
    return translate('{name}부터', { name: spokenHour(this.startHour) })
  }

  /** What the timetable's heading says of the start hour; null for the standard one. */
  get startText(): string | null {
    if (this.isStandard) return null
    return this.startHour === 0 ? translate('밤 12시') : translate('{h}시', { h: this.startHour })
  }
}

export const standardClock = new TimetableClock()

function spokenHour(hour: number): string {
  if (hour === 0) return translateInContext('in a sentence', '밤 12시')
  if (hour === 12) return translate('정오')
  if (hour < 6) return translate('새벽 {h}시', { h: hour })
  if (hour < 12) return translate('아침 {h}시', { h: hour })
  return translate(hour < 18 ? '오후 {h}시' : '저녁 {h}시', { h: hour - 12 })
}

const ordered = (a: number, b: number): SlotRange => (a < b ? [a, b] : [b, a])
const same = (a: SlotRange, b: SlotRange) => a[0] === b[0] && a[1] === b[1]

/** Converts the cells of a range one by one and joins the neighbours again. */
function pieces(range: SlotRange, convert: (slot: number) => number): SlotRange[] {
  const [first, last] = ordered(withinDay(range[0]), withinDay(range[1]))
  const runs: [number, number][] = []
  for (let slot = first; slot <= last; slot++) {
    const at = convert(slot)
    const run = runs.at(-1)
    if (run && run[1] + 1 === at) run[1] = at
    else runs.push([at, at])
  }
  return runs
}

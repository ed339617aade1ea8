// The open planner as the gallery took it when it opened: its pages, where each leads, and its writing.

import type { WeekStartNumber } from '../../core/calendar/weeks.ts'
import { galleryEntries, type GalleryEntry, galleryEntryIndex } from '../../core/gallery/entries.ts'
import { type WrittenPage, writtenPages } from '../../core/gallery/search.ts'
import { shownDayFor } from '../../core/page-plan/hidden-days.ts'
import { pageKeyRange } from '../../core/page-plan/page-keys.ts'
import { pagesAroundDay } from '../../core/page-plan/sequence.ts'
import type { BookEntry, DayKey, PlannerData } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import type { GalleryTarget } from '../../store/nav/open.ts'
import { bookRange, type PagePosition, weekStartDay } from '../../store/nav/position.ts'
import { slicer } from '../../store/slices.ts'
import { nextIdle } from '../desk/idle.ts'

export class GalleryContents {
  readonly data: PlannerData
  readonly entries: readonly GalleryEntry[]
  /** The page that was in view. */
  readonly current: GalleryEntry
  readonly #book: BookEntry
  readonly #weekStart: WeekStartNumber = weekStartDay()
  readonly #reading: Iterator<WrittenPage | null>
  readonly #written: WrittenPage[] = []

  constructor(data: PlannerData, book: BookEntry, position: PagePosition) {
    this.data = data
    this.#book = book
    this.entries = galleryEntries(data, book, todayKey(), this.#weekStart)
    const day = position.kind === 'weekly' ? position.week : position.day
    this.current = this.entries[galleryEntryIndex(this.entries, this.#idAt(position), day)]!
    this.#reading = writtenPages(data, this.entries, this.#weekStart, todayKey(), book)
  }

  /** In the order of the book. What the pauses have not come to is read now; null stands for an empty page there. */
  *writtenPages(): Generator<WrittenPage | null, void> {
    for (let at = 0; at < this.#written.length || this.#readPage();) {
      const page = this.#written[at] ?? null
      if (page) at++
      yield page
    }
  }

  /**
   * Reads the writing once the gallery has come in, so that the first key finds it ready. While the small pages are drawn there is
   * hardly a pause, so it takes turns with them. Answers how to stop.
   */
  readAhead(): () => void {
    let stopped = false
    const prepare = async () => {
      await nextIdle()
      const slice = slicer()
      while (!stopped && this.#readPage()) if (slice.isUp()) await slice.next()
    }
    void prepare()
    return () => void (stopped = true)
  }

  /** False once all are read. */
  #readPage(): boolean {
    const { done, value } = this.#reading.next()
    if (value) this.#written.push(value)
    return !done
  }

  /** Null for a sheet at the front or back of a planner that shows no day to hang it on. */
  targetOf({ type, section, day, k }: GalleryEntry): GalleryTarget | null {
    if (type === 'cover' || type === 'motto') return { kind: 'front', front: type }
    if (day) return { kind: type === 'insert' ? 'daily' : type, day, slot: k }
    const sheets = this.#sheets(section === 'front' ? 'front' : 'back')
    return sheets && { kind: 'daily', day: sheets.day, slot: sheets.firstSlot + k }
  }

  #idAt({ kind, day, week, front, slot = 0 }: PagePosition): string {
    const further = slot ? `:${slot}` : ''
    if (kind === 'monthly') return `m:${day.slice(0, 7)}${further}`
    if (front) return front
    if (kind === 'weekly') return pageKeyRange(week, 'week', this.#weekStart).anchor + further
    const end = slot < 0 ? 'front' : 'back'
    const sheets = slot ? this.#sheets(end) : null
    const number = sheets?.day === day ? slot - sheets.firstSlot : -1
    return number >= 0 && number < sheets!.count ? `${end[0]}:${number}` : `d:${day}:${slot}`
  }

  /** The sheets at either end of the book are the outermost slots of its first and its last day. */
  #sheets(end: 'front' | 'back'): { day: DayKey; firstSlot: number; count: number } | null {
    const range = bookRange(this.#book)!
    const edge = end === 'front' ? range.start : range.end
    const day = edge && shownDayFor(this.data, this.#book, edge)
    if (!day) return null
    const { before, after } = pagesAroundDay(this.data, this.#book, day, this.#weekStart)
    const count = (end === 'front' ? before : after).filter(({ at }) => at.startsWith('b:')).length
    return { day, count, firstSlot: end === 'front' ? -before.length : after.length - count + 1 }
  }
}

/** What a page face is given for a target. */
export function positionOfTarget(target: GalleryTarget): PagePosition {
  if (target.kind === 'front') return { kind: 'daily', day: todayKey(), week: todayKey(), front: target.front }
  return { kind: target.kind, day: target.day, week: target.day, front: null, slot: target.slot ?? 0 }
}

// Which page takes a new pad or sticker.
import { weekDays, weekStartNumber } from '../../core/calendar/weeks.ts'
import { type InsertDays, insertDaysOf } from '../../core/inserts/day-boxes.ts'
import { ensurePlanPage, findInsertPage, type PageEntry, requestInsertPage } from '../../core/inserts/pages.ts'
import type { PageView } from '../../core/pads/on-page.ts'
import { monthPaperPage, type PaperPage, weeklyPaperPage } from '../../core/pads/paper-page.ts'
import { isSkippedButWritten, shownWeekDays } from '../../core/page-plan/hidden-days.ts'
import { monthCalendarOfSlot, monthPageCount, weeklyLookOfSlot, weekPageCount } from '../../core/page-plan/looks.ts'
import { insertAtSlot, pagesAroundDay, type PlanPage } from '../../core/page-plan/sequence.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { unnotedWeekStart } from '../../store/device/week-start.ts'
import { isEditable } from '../../store/kernel.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { type PagePosition, weekOf, weekStartDay } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { PlannerState } from '../../store/types.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { insertPageIdOf } from '../inserts/lookup.ts'

/** The open planner while it takes edits. */
export function readyBookId(state = plannerStore.getState()): string | null {
  return isEditable(state) ? state.dataOf : null
}

/** The day's, week's or month's own page at a position. */
export function datedPaperPage(planner: PlannerState, { kind, day, week, slot = 0 }: PagePosition): PaperPage {
  const { data } = planner
  if (kind === 'daily') return { kind, day }
  const weekStart = weekStartDay()
  const before = weekStartNumber(unnotedWeekStart())
  const unnoted = before !== weekStart && { unnoted: before }
  if (kind === 'monthly') {
    const calendar = monthCalendarOfSlot(data.ext, slot)
    return {
      ...monthPaperPage(day.slice(0, 7), slot, monthPageCount(data.ext)),
      weekStart,
      ...unnoted,
      ...(calendar && { calendar }),
    }
  }
  const days = weekDays(week, weekStart)
  const look = weeklyLookOfSlot(data.ext, slot)
  // Only a week of tasks leaves days out.
  const shown = look === 'todo' && !isTouchForm() ? shownWeekDays(data, days, planner.activeBook()) : undefined
  const page = { ...weeklyPaperPage(weekOf(week), slot, weekPageCount(data.ext), shown), ...unnoted }
  return look === 'diary' ? { ...page, cells: true } : page
}

/** Pages that a rule promises, by the id that the first pad on them will store them under. */
const promised = new Map<string, PlanPage>()

export function insertPaperPage(entry: PlanPage, id: string, days: InsertDays | undefined): PaperPage {
  if (!entry.page) promised.set(id, entry)
  return { kind: 'insert', id, anchor: entry.at, ...(entry.part === 2 && { part: 2 }), ...(days && { days }) }
}

/** Where the days stand on an inserted page that shows several. */
export function daysOnInsert(planner: PlannerState, entry: PageEntry): InsertDays | undefined {
  const calendar = { weekStart: weekStartDay(), unnoted: weekStartNumber(unnotedWeekStart('inserted')) }
  const book = planner.activeBook()
  return book && insertDaysOf(planner.data, entry, calendar, book)
}

/** The check before an item goes on an inserted page: a blank one is made by it, in the same step. */
export function prepareInsertPage(data: PlannerDraft, id: string, now: Date): boolean {
  if (findInsertPage(data, id)) return true
  const entry = promised.get(id)
  if (!entry || insertPageIdOf(data, entry) !== id) return false
  const made = ensurePlanPage(data, requestInsertPage(data, entry), now, id)
  return made.ok && made.id === id
}

/** The page in front, also a blank inserted one. None on the cover, the first page and under a veil. */
export function padPaperNow(): PaperPage | null {
  const planner = plannerStore.getState()
  const position = currentPos()
  const book = planner.activeBook()
  if (!book || (position.front && position.kind !== 'monthly')) return null
  if (position.kind !== 'daily') return datedPaperPage(planner, position)
  const { data } = planner
  const entry = insertAtSlot(pagesAroundDay(data, book, position.day, weekStartDay()), position.slot ?? 0)
  if (entry)
    return entry.unknownKind ? null : insertPaperPage(entry, insertPageIdOf(data, entry), daysOnInsert(planner, entry))
  return isSkippedButWritten(data, position.day) ? null : datedPaperPage(planner, position)
}

/** The same for the desk beside it, which also lies beside a page that takes nothing. */
export function pageViewNow(): PageView {
  const { kind, day, front } = currentPos()
  return padPaperNow() ?? (kind === 'daily' && !front ? { kind, day } : { kind: front === 'cover' ? front : 'other' })
}

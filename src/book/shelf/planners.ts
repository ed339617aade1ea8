// Naming, opening and reading the planners of the shelf.
import { readBookmarks } from '../../core/bookmarks/bookmarks.ts'
import { periodOf } from '../../core/calendar/period.ts'
import { type CoverDecoration, coverDecorations, type CoverDesign, coverDesignOf } from '../../core/cover/design.ts'
import { readCoverModel } from '../../core/cover/model.ts'
import { coverPhotoOf } from '../../core/cover/photo.ts'
import { writtenPagesAtBack } from '../../core/inserts/pages.ts'
import { compositionSummary, weekBaseFaces } from '../../core/page-plan/composition.ts'
import { writtenDays } from '../../core/page-plan/written-days.ts'
import { holdsWriting, writtenSpans } from '../../core/page-plan/written-planner.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { type CardPattern, cardPattern } from '../../core/shelf/card-facts.ts'
import type { WrittenPages } from '../../core/shelf/planner-form.ts'
import { plannerPeriodLabel } from '../../core/texts/planner-period.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { weekStartDay } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { requestCommand } from '../../ui/commands.ts'
import { holdPicker, releasePicker } from './planner-picker.ts'

export const sameBookId = (one: string | null | undefined, other: string | null | undefined): boolean =>
  Boolean(one && other) && one!.toUpperCase() === other!.toUpperCase()

/** The planner's name; with its period when another one is called the same. */
export function distinctBookName(entry: BookEntry, books: readonly BookEntry[]): string {
  const twin = books.some((book) => book.id !== entry.id && book.name.trim() === entry.name.trim())
  return twin ? `${entry.name} (${plannerPeriodLabel(entry)})` : entry.name
}

/** Answers true when the planner is the open one now. What went wrong is told by the store. */
export async function activateBookById(id: string): Promise<boolean> {
  const { ok } = await requestCommand('book.activate', { id })
  return ok && sameBookId(plannerStore.getState().library.activeID, id)
}

/** Does something that only the open planner can, after opening this one where it is another. The shelf stays meanwhile. */
export async function withActiveBook(id: string, action: () => void): Promise<void> {
  if (!sameBookId(plannerStore.getState().library.activeID, id)) {
    holdPicker()
    const opened = await activateBookById(id)
    releasePicker(0)
    if (!opened) return
  }
  action()
}

/** What a card shows of a planner without opening it. */
export interface BookCardSummary {
  readonly written: WrittenPages
  /** Also what lies on no page of its own. */
  readonly holdsWriting: boolean
  readonly pattern: CardPattern
  /** Null for a free cover, of which the card shows a picture. */
  readonly cover: CardCover | null
  readonly bookmarks: number
}

export interface CardCover extends CoverDesign {
  readonly photo: ReturnType<typeof coverPhotoOf>
  readonly items: readonly CoverDecoration[]
}

export function buildCardSummary(data: PlannerData): BookCardSummary {
  const week = { weekStart: weekStartDay(), today: todayKey() }
  const isFree = readCoverModel({ name: '', cover: 0, ext: data.ext }).mode === 'free'
  const days = writtenDays(data)
  const spans = writtenSpans(data, week.weekStart)
  return {
    written: { days, spans, back: writtenPagesAtBack(data) },
    holdsWriting: days.length > 0 || holdsWriting(data),
    bookmarks: readBookmarks(data).length,
    pattern: cardPattern(compositionSummary(data, week), weekBaseFaces(data, week)),
    cover: isFree ? null : { ...coverDesignOf(data), photo: coverPhotoOf(data), items: coverDecorations(data) },
  }
}

const kept = new Map<string, { readonly of: string; readonly summary: BookCardSummary }>()
let writes = 0
let watching = false

/** Planners that are not open are written by others at any time. */
function watchWrites(): void {
  if (watching) return
  watching = true
  plannerStore.subscribeBookWritten((id) => {
    writes++
    kept.delete(id.toUpperCase())
  })
  // The open planner is not kept, and has other days once it was written in.
  plannerStore.subscribeSaved((id) => kept.delete(id.toUpperCase()))
}

/** Null when the planner's file cannot be read. */
export async function cachedCardSummary(entry: BookEntry): Promise<BookCardSummary | null> {
  const { dataOf, data } = plannerStore.getState()
  if (sameBookId(dataOf, entry.id)) return buildCardSummary(data)
  watchWrites()
  const id = entry.id.toUpperCase()
  const { start, end } = periodOf(entry)
  const of = [todayKey(), entry.name, start, end ?? '', entry.cover].join('|')
  const known = kept.get(id)
  if (known?.of === of) return known.summary
  const before = writes
  const read = await plannerStore.peekBook(entry.id)
  if (!read) return null
  const summary = buildCardSummary(read)
  // What was written during the read is not in it: the next card reads again.
  if (writes === before) kept.set(id, { of, summary })
  return summary
}

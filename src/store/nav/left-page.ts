// A phone ends a program that nobody sees. Whoever comes back soon goes on at the page that was open, as if it had waited.
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { HOUR_MS } from '../../core/base/waits.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { normalizePageKind } from '../../core/records/planner.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { storedText, storeText } from '../device/device-choice.ts'
import { clampPositionToBook, todayKey } from './moves.ts'
import { activePlanner, currentPos } from './nav-store.ts'
import { type PagePosition, withSlot } from './position.ts'

const KEY = 'quillmoor:leftPage'

/** For a window that may never be seen again. */
export function rememberPage(): void {
  const book = activePlanner()
  if (book) storeText(KEY, JSON.stringify({ at: Date.now(), book: book.id, ...currentPos() }))
}

/** Null for whoever comes back much later, or on another day: the planner begins at today then. */
export function pageLeftIn(book: BookEntry): PagePosition | null {
  const left = jsonOrNull(storedText(KEY))
  if (!isRecord(left) || left.book !== book.id) return null
  const [at, kind] = [Number(left.at), normalizePageKind(left.kind)]
  if (!kind || !(Math.abs(Date.now() - at) < HOUR_MS) || formatDayKey(new Date(at)) !== todayKey()) return null
  const front: PagePosition['front'] = left.front === 'cover' || left.front === 'motto' ? left.front : null
  const page = { kind, day: String(left.day), week: String(left.week), front }
  return clampPositionToBook(withSlot(page, Number(left.slot) || 0), book)
}

// A shelf put together from the planner files themselves, when the list of planners is lost.
import { isDayKey } from '../../core/calendar/day-key.ts'
import { dayStartIso, parseDayKey, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { CATEGORY_PALETTE } from '../../core/page/colours.ts'
import { parseBookText } from '../../core/records/planner.ts'
import type { BookEntry, DayKey, Library, PlannerData } from '../../core/records/types.ts'
import { SeededIdGenerator } from '../../core/samples/seeded-ids.ts'
import { translate } from '../../core/texts/translate.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { FailureRecord, StorageAdapter } from '../types.ts'

const SAMPLE_COVER = 3

export interface FoundBook {
  readonly entry: BookEntry
  /** The last day that was written. */
  readonly last: DayKey
  /** Why its file could not be read. */
  readonly failure?: FailureRecord
}

/**
 * The planners of these files in order of their start. `known` are entries from elsewhere, by planner id. A `lost` list takes the
 * damaged ones as well, whose backups would otherwise belong to no planner; from a list that is there, their owner has taken them.
 */
export async function findBooks(
  storage: StorageAdapter,
  ids: readonly string[],
  now: Date,
  known: ReadonlyMap<string, BookEntry> = new Map(),
  lost = false,
): Promise<FoundBook[]> {
  const found: (FoundBook & { readonly known: BookEntry | undefined })[] = []
  for (const id of ids) {
    const { data, failure } = await readFound(storage, id)
    const listed = known.get(id.toUpperCase())
    if (!data && !(failure && lost)) continue
    const days = data ? [...Object.keys(data.days), ...Object.keys(data.weeks)].filter(isDayKey).sort() : []
    const today = dayStartIso(now)
    const first = days[0] ? dayStartIso(parseDayKey(days[0])!) : today
    const last = days.at(-1) ?? ''
    const entry = { id, name: '', start: first < today ? first : today, created: toIsoSeconds(now), cover: 0 }
    const sample = data && isSamplePlanner(data, last) ? { ...entry, ...sampleEntry(last) } : undefined
    found.push({ entry, last, known: listed ?? sample, ...(failure && { failure }) })
  }
  found.sort((a, b) => compare(a.entry.start, b.entry.start) || compare(a.entry.id, b.entry.id))
  const unnamed = found.filter((book) => !book.known)
  return found.map((book) => {
    const { last, known: listed, failure } = book
    const cover = CATEGORY_PALETTE[unnamed.indexOf(book) % CATEGORY_PALETTE.length]?.id ?? 0
    const alike = unnamed.filter((other) => !other.failure === !failure)
    const name = listed?.name ?? foundName(alike.indexOf(book) + 1, alike.length, failure !== undefined)
    const entry = { ...(listed ?? { ...book.entry, cover }), id: book.entry.id, name }
    return { last, entry, ...(failure && { failure: { ...failure, name } }) }
  })
}

function foundName(n: number, count: number, isDamaged: boolean): string {
  if (isDamaged) return count === 1 ? translate('상한 플래너') : translate('상한 플래너 {n}', { n })
  return count === 1 ? translate('되찾은 플래너') : translate('되찾은 플래너 {n}', { n })
}

/** The built-in sample makes its ids from its last day, and its D-days first. */
const isSamplePlanner = ({ prefs }: PlannerData, last: DayKey) =>
  prefs.ddays[0]?.id === new SeededIdGenerator(last).next()

const sampleEntry = (last: DayKey): Pick<BookEntry, 'name' | 'end' | 'cover' | 'isSample'> => ({
  name: translate('예시 플래너'),
  end: dayStartIso(parseDayKey(last)!),
  cover: SAMPLE_COVER,
  isSample: true,
})

/** Opens the planner that was written last, and a sample only when there is no other. */
export function shelfOf(found: readonly FoundBook[]): Library {
  const readable = found.filter((book) => !book.failure)
  const own = readable.filter((book) => !book.entry.isSample)
  const latest = (own.length ? own : readable).reduce<FoundBook | null>(
    (best, book) => (best && best.last >= book.last ? best : book),
    null,
  )
  return {
    books: found.map((book) => book.entry),
    ...(latest && { activeID: latest.entry.id }),
    sampleSeeded: true,
  }
}

interface FoundFile {
  readonly data?: PlannerData
  readonly failure?: FailureRecord
}

/** Neither for a file that has gone meanwhile. */
async function readFound(storage: StorageAdapter, id: string): Promise<FoundFile> {
  const failed = (error: string, quarantined: string | null): FoundFile => ({
    failure: { what: 'book', bookId: id, error, quarantined },
  })
  const file = await storage.readBook(id)
  if (file.status === 'missing') return {}
  if (file.status === 'unreadable') return failed(file.error, file.quarantined)
  try {
    return { data: parseBookText(file.text) }
  } catch (error) {
    return failed(messageOf(error), null)
  }
}

const compare = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0)

// A shelf put together from the planner files themselves, when the list of planners is lost.
import { isDayKey } from '../../core/calendar/day-key.ts'
import { dayStartIso, parseDayKey, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { CATEGORY_PALETTE } from '../../core/page/colours.ts'
import { parseBookText } from '../../core/records/planner.ts'
import type { BookEntry, DayKey, Library, PlannerData } from '../../core/records/types.ts'
import { SeededIdGenerator } from '../../core/samples/seeded-ids.ts'
import { translate } from '../../core/texts/translate.ts'
import type { StorageAdapter } from '../types.ts'

const SAMPLE_COVER = 3

export interface FoundBook {
  readonly entry: BookEntry
  /** The last day that was written. */
  readonly last: DayKey
}

/**
 * The planners whose files can be read, in order of their start. `known` are entries from elsewhere, by planner id: a `lost` list
 * takes those of damaged files too, whose backups would otherwise belong to no planner.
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
    const data = await readable(storage, id)
    const listed = known.get(id.toUpperCase())
    if (!data && !(lost && listed)) continue
    const days = data ? [...Object.keys(data.days), ...Object.keys(data.weeks)].filter(isDayKey).sort() : []
    const today = dayStartIso(now)
    const first = days[0] ? dayStartIso(parseDayKey(days[0])!) : today
    const last = days.at(-1) ?? ''
    const entry = { id, name: '', start: first < today ? first : today, created: toIsoSeconds(now), cover: 0 }
    const sample = data && isSamplePlanner(data, last) ? { ...entry, ...sampleEntry(last) } : undefined
    found.push({ entry, last, known: listed ?? sample })
  }
  found.sort((a, b) => compare(a.entry.start, b.entry.start) || compare(a.entry.id, b.entry.id))
  const unnamed = found.filter((book) => !book.known)
  return found.map((book) => {
    const { entry, last, known: listed } = book
    const at = unnamed.indexOf(book)
    const name = unnamed.length === 1 ? translate('되찾은 플래너') : translate('되찾은 플래너 {n}', { n: at + 1 })
    const cover = CATEGORY_PALETTE[at % CATEGORY_PALETTE.length]?.id ?? 0
    return { last, entry: listed ? { ...listed, id: entry.id } : { ...entry, name, cover } }
  })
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
  const own = found.filter((book) => !book.entry.isSample)
  const latest = (own.length ? own : found).reduce<FoundBook | null>(
    (best, book) => (best && best.last >= book.last ? best : book),
    null,
  )
  return {
    books: found.map((book) => book.entry),
    ...(latest && { activeID: latest.entry.id }),
    sampleSeeded: true,
  }
}

async function readable(storage: StorageAdapter, id: string): Promise<PlannerData | null> {
  const file = await storage.readBook(id)
  if (file.status !== 'ok') return null
  try {
    return parseBookText(file.text)
  } catch {
    return null
  }
}

const compare = (a: string, b: string): number => (a < b ? -1 : a > b ? 1 : 0)

// The planner's records as a merged state gives them. Building never fails: a malformed field has its default, a malformed item is
// skipped. Everything goes through the decoders of the files, so that no other device can put into a planner what they would refuse.
import { isUuid } from '../base/ids.ts'
import type { PlainRecord } from '../base/json.ts'
import { compareText } from '../base/text.ts'
import { MAX_CATEGORIES } from '../pens/pens.ts'
import { dayIsEmpty, decodeDay, EMPTY_SLOT, MEMO_COUNT } from '../records/day.ts'
import type { ExtNamespace } from '../records/ext-bag.ts'
import { decodeBookEntry } from '../records/library.ts'
import { decodePlannerData } from '../records/planner.ts'
import { isFlag, isText, isWhole } from '../records/reading.ts'
import type { BookEntry, Day, Prefs, Task, Week } from '../records/types.ts'
import { withRowsApart } from '../tasks/rows.ts'
import { DEFAULT_STAMP, type HlcStamp, isForAll } from './clock.ts'
import { isoTime, namedMembers } from './flatten.ts'
import { type ParsedKey, validItemId } from './keys.ts'
import { type FieldSchema, schemas, SLOT_FIELDS, SLOTS_PER_ROW } from './schema.ts'
import { type Fields, hasAny, isAlive, type Item, type RecordState, visibleIn } from './state.ts'

/**
 * A record's key picks the builder for its kind, and each builder only reads the merged state. A
 * field is a list whose first element is the value; `read` lets it through if it has the expected
 * type, and `extrasOf` collects the additional members stored under `x:`. Collections are filtered
 * and sorted by `visibleItems`, so that equal states give equal records on every device. Days,
 * preferences and books then pass through the decoders. `undefined` means that there is nothing to
 * show, and 'deleted' is answered for books alone.
 */
export type BuiltValue = Day | Week | Prefs | BookEntry | ExtNamespace | PlainRecord | 'deleted' | undefined

export function materialize(key: ParsedKey, state: RecordState): BuiltValue {
  // Handled apart because a book's id stands in the key and not in its fields.
  if (key.kind === 'book') return buildBook(key.bookId, state)
  return { day: buildDay, week: buildWeek, prefs: buildPrefs, ext: buildExt, lib: buildLib }[key.kind](state)
}

/** Tasks that met on one row both stay: the one that was added first keeps it, on every device, with the lines of whoever wrote it. */
export function buildDay(state: RecordState): Day | undefined {
  const { f } = state
  // A task without a row sorts behind all that have one; two such tasks tie and go by the order
  // field.
  const rowOf = (item: Item) => read(item.f, 'row', isWhole) ?? Number.MAX_SAFE_INTEGER
  const slots: number[] = []
  for (const name of SLOT_FIELDS) {
    const cells = read(f, name, Array.isArray)
    // Each name yields exactly `SLOTS_PER_ROW` cells, so a missing or short list cannot shift the
    // rows after it.
    for (let at = 0; at < SLOTS_PER_ROW; at++) slots.push(isWhole(cells?.[at]) ? cells[at] : EMPTY_SLOT)
  }
  // Extras are spread first and the named members after them, so an extra can never replace a
  // named one.
  const day = decodeDay({
    tasks: uuidItems(state, 'tasks', rowOf).map(([id, { f }]) => ({
      ...extrasOf(f, schemas.day.items.tasks),
      id,
      text: read(f, 'text', isText),
      mark: read(f, 'mark', isWhole),
      cat: read(f, 'cat', isWhole),
      carriedFrom: read(f, 'carriedFrom', isUuid),
      row: read(f, 'row', isWhole),
    })),
    notes: uuidItems(state, 'notes').map(([id, { f }]) => ({
      ...extrasOf(f, schemas.day.items.notes),
      id,
      kind: f.kind?.[0],
      start: read(f, 'start', isWhole),
      end: read(f, 'end', isWhole),
      text: read(f, 'text', isText),
    })),
    ddays: ddaysOf(state),
    slots,
    comment: read(f, 'comment', isText),
    memos: linesOf(f, 'm'),
    memoTags: linesOf(f, 'mt'),
    dayOff: read(f, 'dayOff', isFlag),
    theme: f.theme?.[0],
  })
  // The device is taken from the stamp in the state, by the task's id, since the decoded task is
  // not asked for it.
  const writerOf = ({ id }: Task) => deviceOf(state.c.tasks?.[id]?.a)
  return dayIsEmpty(day) ? undefined : withRowsApart(day, writerOf)
}

/** None of what came by itself. */
const deviceOf = (stamp: HlcStamp = DEFAULT_STAMP) => (isForAll(stamp) ? undefined : stamp.slice(16))

export function buildWeek({ f }: RecordState): Week | undefined {
  const week = {
    goal: read(f, 'goal', isText) ?? '',
    review: read(f, 'review', isText) ?? '',
    stars: read(f, 'stars', isWhole) || 0,
  }
  // A week with two empty texts and no stars counts as no week.
  return week.goal || week.review || week.stars ? week : undefined
}

/** What stays on each device has its default here. */
export function buildPrefs(state: RecordState): Prefs | undefined {
  if (state.x) return undefined
  // Only whole numbers in their one normal spelling: `7` and `-3` pass, `07`, `-0` and ten digits
  // do not, so two ids cannot become the same number. Filtering comes before the cut to
  // `MAX_CATEGORIES`, so a malformed id takes up no place.
  const pens = visibleItems(state, 'categories').filter(([id]) => /^(0|-?[1-9]\d{0,8})$/.test(id))
  const prefs = {
    ...extrasOf(state.f, namedMembers.prefs),
    categories: pens.slice(0, MAX_CATEGORIES).map(([id, { f }]) => ({
      id: Number(id),
      name: read(f, 'name', isText),
      hex: f.hex?.[0],
      counts: read(f, 'counts', isFlag),
    })),
    ddays: ddaysOf(state),
    defaultTheme: read(state.f, 'defaultTheme', isWhole),
    mottoText: read(state.f, 'mottoText', isText) || undefined,
    ddaysPerDay: true,
  }
  // Only `prefs` is handed over, and only `prefs` is taken from the answer.
  return decodePlannerData({ prefs }).prefs
}

/** Nothing while the state lacks the planner's first day or the moment when it was made. */
export function buildBook(bookId: string, { f, x }: RecordState): BookEntry | 'deleted' | undefined {
  // A deletion wins over whatever fields the state still holds.
  if (x) return 'deleted'
  // `end` may be missing; only the other two are required below.
  const [start, created, end] = ['start', 'created', 'end'].map((name) => isoTime(f[name]?.[0]))
  if (!start || !created) return undefined
  const named = { id: bookId, name: read(f, 'name', isText), cover: read(f, 'cover', isWhole), start, created, end }
  return decodeBookEntry({ ...extrasOf(f, namedMembers.book), ...named })
}

export function buildExt(state: RecordState): ExtNamespace | undefined {
  const items = state.c.i ?? {}
  const records: Record<string, PlainRecord> = {}
  // Sorted, as the names below are, so the result does not depend on the order in which the state
  // was filled.
  for (const id of Object.keys(items).sort()) {
    const { f } = items[id]!
    if (!validItemId(id) || !isAlive(items[id]!)) continue
    // A value of null marks a member that was taken out.
    const names = Object.keys(f).filter((name) => f[name]![0] !== null && name !== '__proto__')
    // All that it held was taken out.
    if (!names.length && hasAny(f)) continue
    // An item that has no fields at all gets this far and becomes an empty record.
    records[id] = Object.fromEntries(names.sort().map((name) => [name, f[name]![0]]))
  }
  return hasAny(records) ? records : undefined
}

/**
 * With no named members every `x:` field that holds a value comes out; without any the answer is
 * an empty record, not `undefined`.
 */
export const buildLib = (state: RecordState): PlainRecord => extrasOf(state.f, [])

/** In the order in which they are built; what the order field leaves out comes last, by age. */
export function visibleItems(
  state: RecordState,
  collection: string,
  sortKey?: (item: Item) => number,
): [string, Item][] {
  const order = read(state.f, `o:${collection}`, Array.isArray) ?? []
  // Reversed so that the first mention of a repeated id counts: in a, b, a the place of a is 0.
  const places = new Map(order.map((id, at) => [id, at] as const).toReversed())
  // One past the last place, so unlisted items follow all listed ones.
  const placeOf = (id: string) => places.get(id) ?? order.length
  const isVisible = visibleIn(state, collection)
  // Row, listed place, stamp and id are compared in turn. The id comes last because it alone is
  // sure to differ, which leaves no tie to the order of the object's keys.
  return Object.entries(state.c[collection] ?? {})
    .filter(([id, item]) => isVisible(id, item))
    .sort(
      ([oneId, one], [otherId, other]) =>
        (sortKey ? sortKey(one) - sortKey(other) : 0) ||
        placeOf(oneId) - placeOf(otherId) ||
        compareText(one.a, other.a) ||
        compareText(oneId, otherId),
    )
}

function uuidItems(state: RecordState, collection: string, sortKey?: (item: Item) => number): [string, Item][] {
  return visibleItems(state, collection, sortKey).filter(([id]) => isUuid(id))
}

function ddaysOf(state: RecordState): PlainRecord[] {
  return uuidItems(state, 'ddays').flatMap(([id, { f }]) => {
    const date = isoTime(f.date?.[0])
    const named = { id, date, title: read(f, 'title', isText), source: read(f, 'source', isUuid) }
    // An entry without a readable date is left out, as no default could stand for it.
    return date ? [{ ...extrasOf(f, schemas.day.items.ddays), ...named }] : []
  })
}

function linesOf(fields: Fields, prefix: string): string[] {
  // The first `MEMO_COUNT` lines have a field each, `m0`, `m1` and so on, and further ones lie
  // together in `m+`. What is not text becomes an empty line, so the others keep their places.
  const first = Array.from({ length: MEMO_COUNT }, (_, at) => fields[prefix + at]?.[0])
  return [...first, ...(read(fields, `${prefix}+`, Array.isArray) ?? [])].map((line) => (isText(line) ? line : ''))
}

/**
 * Missing and wrongly typed values look the same to the caller: `undefined`.
 */
function read<T>(fields: Fields, name: string, is: (value: unknown) => value is T): T | undefined {
  const value = fields[name]?.[0]
  return is(value) ? value : undefined
}

/**
 * `named` is a list of names or a schema, whose `defaults` hold them. The field `x:foo` becomes
 * the member `foo`, unless that name has its own field.
 */
function extrasOf(fields: Fields, named: readonly string[] | FieldSchema): PlainRecord {
  const isNamed = (name: string) => ('defaults' in named ? Object.hasOwn(named.defaults, name) : named.includes(name))
  const extras: Record<string, unknown> = {}
  for (const field in fields) {
    if (!field.startsWith('x:')) continue
    const name = field.slice(2)
    const [value] = fields[field]!
    // Assigning to `__proto__` would change the object's prototype instead of adding a member.
    if (value !== null && name !== '__proto__' && !isNamed(name)) extras[name] = value
  }
  return extras
}

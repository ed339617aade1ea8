// Lists to which several people add: the links of a day, the categories of a ledger, the payments ticked in a month, the cells painted in an
// hour of the timetable. Each entry counts by itself, and of two changes to one the later. The list stays a field like any other, which
// every version of the program reads. Beside it lies when each entry was changed.
import { isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { usualNameInEnglish } from '../ledger/categories.ts'
import { usualCategoriesOf } from '../ledger/records.ts'
import { DEFAULT_LEDGER_CATEGORIES } from '../ledger/words.ts'
import { EMPTY_SLOT } from '../records/day.ts'
import { putMembers, shareMembers } from './category-members.ts'
import { DEFAULT_STAMP, hadSeen, type HlcStamp, isYielding, stampForAll } from './clock.ts'
import { DATE_RE, type ParsedKey } from './keys.ts'
import { type FlatItem, type FlatValue, SLOT_FIELDS, SLOTS_PER_ROW } from './schema.ts'
import { fieldsAt, pathOf, type TextPlace, valueAt } from './text-places.ts'
import { bareTable, BESIDE, type Field, type Fields, type Item, isAlive, pickField, type RecordState } from './state.ts'

/** By namespace. */
const LISTS: Readonly<Record<string, readonly string[]>> = { lgr: ['cl', 'cats', 'paid'], links: ['links'] }

/** Beside the entries: the stamp of the list that they give. A later list was written without them. */
const GIVEN = '@'
/** Before the name of a cell that was painted over another device's: when that one was painted, which its painter had seen. */
const OVER = '<'

interface Side {
  readonly value: unknown
  readonly stamp: HlcStamp
  /** By name; null once it was taken out. */
  readonly entries: Fields
  /** Empty for a list that was only ever written whole. */
  readonly since: HlcStamp
}

type Entries = Readonly<Record<string, unknown>>

/** An hour of a day's timetable is a field of its own. */
const isHour = ({ coll, field }: TextPlace) => coll === undefined && SLOT_FIELDS.includes(field)

function listsIn(key: ParsedKey, delta: RecordState): TextPlace[] {
  if (key.kind === 'day') return SLOT_FIELDS.flatMap((field) => (delta.f[field] ? [{ field }] : []))
  const fields = key.kind === 'ext' && Object.hasOwn(LISTS, key.ns) ? LISTS[key.ns]! : []
  if (!fields.length) return []
  return Object.entries(delta.c.i ?? {}).flatMap(([item, { f }]) =>
    fields.filter((field) => f[field]).map((field) => ({ coll: 'i', item, field })),
  )
}

/** By what they are called; the same address may stand there twice. Painted cells have their place. */
function entriesOf(place: TextPlace, list: unknown): Entries {
  const entries = bareTable<unknown>()
  if (isHour(place)) {
    for (const [at, pen] of Array.isArray(list) ? list.entries() : []) if (pen !== EMPTY_SLOT) entries[at] = pen
    return entries
  }
  for (const entry of Array.isArray(list) ? list : []) {
    let name = `=${String(isRecord(entry) ? (entry.n ?? entry.u) : entry)}`
    while (name in entries) name = `=${name}`
    entries[name] = entry
  }
  return entries
}

/** Of a record that was removed: none. */
function holderOf(state: RecordState, place: TextPlace): Fields | undefined {
  if (place.coll === undefined) return state.f
  const owner = state.c[place.coll]?.[place.item!]
  return owner && isAlive(owner) ? owner.f : undefined
}

function sideOf(state: RecordState, place: TextPlace): Side {
  const [value, stamp = ''] = holderOf(state, place)?.[place.field] ?? []
  const { [GIVEN]: given, ...held } = state.c[BESIDE]?.[pathOf(place)]?.f ?? {}
  const since = given?.[1] ?? ''
  const list = entriesOf(place, value)
  // What lay beside a record that was removed for a while may be gone.
  const entries =
    stamp > since ? changed(held, thereIn(held), list, stamp) : { ...changed({}, {}, list, stamp), ...held }
  return { value, stamp, since, entries }
}

const thereIn = (entries: Fields): Entries =>
  Object.fromEntries(
    Object.entries(entries).flatMap(([name, [entry]]) =>
      entry === null || name.startsWith(OVER) ? [] : [[name, entry]],
    ),
  )

/** The entries after a list took the place of another one. */
function changed(entries: Fields, before: Entries, list: Entries, stamp: HlcStamp): Fields {
  const next: Fields = Object.assign(bareTable<Field>(), entries)
  for (const name in before) if (!(name in list)) next[name] = pickField(next[name], [null, stamp])
  for (const name in list)
    if (!sameJson(before[name], list[name])) next[name] = pickField(next[name], [list[name], stamp])
  return next
}

/** What a renamed category was first called. It is known by that, in either language. */
const knownBy = (entry: unknown) => isRecord(entry) && usualNameInEnglish(String(entry.f ?? entry.n))

/**
 * Two who stored their first lists in different languages have each usual category twice. The one that nobody has touched goes, and of two such
 * the Korean one, unless the ledger counts in won. Whatever else comes later, it is the same one.
 */
function inOneLanguage(entries: Fields, currency: unknown): void {
  const isUntouched = (name: string) => entries[name] !== undefined && isYielding(entries[name][1])
  const isGone = (name: string) => isUntouched(name) && entries[name]![0] === null
  const [ko, en] = [DEFAULT_LEDGER_CATEGORIES.ko, DEFAULT_LEDGER_CATEGORIES.en].map((names) =>
    names.map((name) => `=${name}`),
  ) as [string[], string[]]
  // Somebody may also have added a name of the other language to a list.
  if (!ko.some(isUntouched) || !en.some(isUntouched)) return
  for (const [at, name] of ko.entries()) {
    const both = currency === 'KRW' ? ([en[at]!, name] as const) : ([name, en[at]!] as const)
    const spare = both.every((each) => entries[each]) && both.find(isUntouched)
    if (spare && !both.some(isGone)) entries[spare] = [null, stampForAll(entries[spare]![1])]
    // Of three who began apart, each two may have kept another one.
    const [, stays] = both
    const usual = both.every(isGone) && usualCategoriesOf([{ n: stays.slice(1) }], null)
    if (usual) entries[stays] = [usual[at], stampForAll(entries[stays]![1])]
  }
}

/** In the order of that list. What it does not have comes behind, or where it stood under another name. */
function listOf(place: TextPlace, entries: Fields, value: unknown): unknown {
  if (isHour(place)) return Array.from({ length: SLOTS_PER_ROW }, (_, at) => entries[at]?.[0] ?? EMPTY_SLOT)
  const listed = entriesOf(place, value)
  const order = Object.entries(listed).map(([name, entry]) => ({ name, id: knownBy(entry) }))
  for (const name of Object.keys(entries).sort()) {
    if (name in listed) continue
    const id = knownBy(entries[name]![0])
    const before = id ? order.findLastIndex((other) => other.id === id) : -1
    order.splice(before < 0 ? order.length : before + 1, 0, { name, id })
  }
  const list = order.map(({ name }) => entries[name]?.[0] ?? null).filter((entry) => entry !== null)
  return list.length || (Array.isArray(value) && value.length) ? list : value
}

/** To be asked before the states are merged. The answer puts together what both have in their lists, and tells whether that changed one. */
export function listsToJoin(key: ParsedKey, state: RecordState, incoming: RecordState): () => boolean {
  const pairs = listsIn(key, incoming).flatMap((place) => {
    const [mine, theirs] = [sideOf(state, place), sideOf(incoming, place)]
    return mine.since || theirs.since ? [[place, mine, theirs] as const] : []
  })
  return () => {
    let hasChanged = false
    for (const [place, mine, theirs] of pairs) {
      const fields = holderOf(state, place)
      const [value, stamp] = fields?.[place.field] ?? []
      if (!fields || !stamp) continue
      const entries: Fields = Object.assign(bareTable<Field>(), mine.entries)
      for (const name in theirs.entries) entries[name] = pickField(entries[name], theirs.entries[name]!)
      if (place.field === 'cl') {
        putMembers(entries, state)
        inOneLanguage(entries, fields.cur?.[0])
      }
      const list = listOf(place, entries, value)
      const joint = sameJson(list, value) ? stamp : stampForAll(stamp)
      const f: Fields = Object.assign(bareTable<Field>(), entries, { [GIVEN]: [null, joint] })
      const beside = besideOf(state, place)
      if (joint === stamp && sameJson(beside.f, f)) continue
      fields[place.field] = [list, joint]
      beside.f = f
      hasChanged = true
    }
    return hasChanged
  }
}

function noteSeen(entries: Fields, held: Fields, shown: Entries, stamp: HlcStamp): void {
  for (const at in shown) {
    const [pen, since = ''] = held[at] ?? []
    const isOthers = pen === shown[at] && deviceOf(since) !== deviceOf(stamp) && hadSeen(stamp, since)
    if (isOthers && entries[at]![1] === stamp) entries[OVER + at] = [since, stamp]
  }
}

/** The cells painted by this device that another one, which had not seen them, has changed. To be asked before its write is merged. */
export function paintedOver(
  key: ParsedKey,
  state: RecordState,
  incoming: RecordState,
  node: string,
): [slot: number, pen: number][] {
  if (key.kind !== 'day') return []
  return listsIn(key, incoming).flatMap((place) => {
    const [mine, theirs] = [sideOf(state, place).entries, sideOf(incoming, place).entries]
    return Object.entries(mine).flatMap(([at, [pen, stamp]]): [number, number][] => {
      const [other, since] = theirs[at] ?? []
      const isOwn = typeof pen === 'number' && deviceOf(stamp) === node && !isYielding(stamp)
      const wasSeen = String(theirs[OVER + at]?.[0] ?? '') >= stamp
      return isOwn && since! > stamp && other !== pen && !wasSeen ? [[slotOf(place, at), pen]] : []
    })
  })
}

/** The pen of a cell, unless this device has changed that last. */
export function othersPen(state: RecordState, slot: number, node: string): unknown {
  const place = { field: SLOT_FIELDS[Math.floor(slot / SLOTS_PER_ROW)]! }
  const [pen, stamp] = sideOf(state, place).entries[slot % SLOTS_PER_ROW] ?? []
  return stamp && deviceOf(stamp) !== node ? pen : undefined
}

const deviceOf = (stamp: HlcStamp) => stamp.slice(16)
const slotOf = ({ field }: TextPlace, at: string) => SLOT_FIELDS.indexOf(field) * SLOTS_PER_ROW + Number(at)

const besideOf = ({ c }: RecordState, place: TextPlace): Item =>
  ((c[BESIDE] ??= bareTable())[pathOf(place)] ??= { a: DEFAULT_STAMP, f: bareTable() })

/** What was shown before there was a list. */
function usualIn(place: TextPlace, list: unknown, base: FlatValue): unknown {
  if (place.field !== 'cl' || !Array.isArray(list)) return undefined
  return usualCategoriesOf(list, valueAt(base, { ...place, field: 'cats' }))
}

/** What has its place on a day rather than a name of its own. The record goes once nothing is there. */
const placedIn = (key: ParsedKey, { id }: FlatItem): readonly string[] => {
  if (key.kind !== 'ext') return []
  if (key.ns.startsWith('tlog-')) return DATE_RE.test(id) ? ['memo'] : []
  return Object.hasOwn(LISTS, key.ns) ? LISTS[key.ns]! : []
}

/**
 * So such a record was removed by nobody: only what was in it has been taken out, as a page was moved or its last link deleted. What others have
 * added stays.
 */
function emptied(key: ParsedKey, delta: RecordState, base: FlatValue): TextPlace[] {
  return (base.c.i ?? []).flatMap((known) => {
    const { id: item, f: held } = known
    const d = delta.c.i?.[item]?.d
    const fields = d ? placedIn(key, known).filter((field) => (held[field] ?? null) !== null) : []
    if (!d || !fields.length) return []
    const f = bareTable<Field>()
    for (const field in held) f[field] = [Array.isArray(held[field]) ? [] : null, d]
    delta.c.i![item] = { a: '', f }
    return fields.flatMap((field) => (Array.isArray(held[field]) ? [{ coll: 'i', item, field }] : []))
  })
}

/** What an edit made here has changed in a list, of which the planner showed `base`, goes beside it; the list gets what others have added. */
export function shareLists(key: ParsedKey, state: RecordState, delta: RecordState, base: FlatValue): void {
  const lists = emptied(key, delta, base)
  for (const place of listsIn(key, delta)) {
    const fields = fieldsAt(delta, place)!
    const [value, stamp] = fields[place.field]!
    if (value === null) continue
    const isBack = fieldsAt(state, place) !== holderOf(state, place)
    const stored = valueAt(base, place)
    const { entries: held, since: given } = sideOf(state, place)
    // The first list that is stored holds the usual entries, too, which nobody has touched.
    const usual = stored ? undefined : usualIn(place, value, base)
    const before = usual ? changed(held, {}, entriesOf(place, usual), DEFAULT_STAMP) : held
    const known = stored ?? usual
    const entries = changed(before, isBack ? thereIn(before) : entriesOf(place, known), entriesOf(place, value), stamp)
    if (isHour(place)) noteSeen(entries, held, entriesOf(place, known), stamp)
    if (place.field === 'cl') {
      const [shown, list] = [known, value].map((each) => entriesOf(place, each)) as [Entries, Entries]
      shareMembers(state, delta, { entries: held, shown, list }, stamp)
      putMembers(entries, state, delta)
    }
    // Most hours are painted whole, and need nothing beside them.
    const isWhole = (cells: readonly Field[]) =>
      cells.length === SLOTS_PER_ROW && cells.every(([pen, at]) => pen !== null && at === stamp)
    if (isHour(place) && !given && isWhole(Object.values(entries))) continue
    fields[place.field] = [listOf(place, entries, value), stamp]
    besideOf(delta, place).f = Object.assign(bareTable<Field>(), entries, { [GIVEN]: [null, stamp] })
  }
  for (const place of lists) {
    const fields = fieldsAt(delta, place)!
    const [list, stamp] = fields[place.field]!
    if (sameJson(list, [])) fields[place.field] = [null, stamp]
  }
}

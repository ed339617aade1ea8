// Records with many members, such as all days or all namespaces. An edit notes which of them it wrote, so that whoever follows the
// planner looks at these few and not at the members of ten years.

/** A state of a table. It holds no table itself: keeping one keeps no planner in memory. */
export interface Version {
  readonly previous: Version | null
  /** The members in which it may differ from the previous one. */
  readonly written: readonly string[]
  /** How many came before it. */
  readonly depth: number
}

/** Fewer members are compared faster than their history is kept. */
const TABLE_MEMBERS = 64
/** From about so many members on, as in the days of three years, listing them costs more than copying them. */
const MANY_MEMBERS = 1000
/** A history then begins anew, so that it does not grow for as long as the program runs. */
const DEEPEST = 1000

const versions = new WeakMap<object, Version>()
/** Copies that are large enough to be given a history. */
const tables = new WeakSet<object>()
/** Of large copies, for as long as no member has come or gone: they need not be listed again. */
const keyLists = new WeakMap<object, readonly string[]>()

export function keysOf(table: object): readonly string[] {
  return keyLists.get(table) ?? Object.keys(table)
}

export function copyTable<Member>(table: Readonly<Record<string, Member>>): Record<string, Member> {
  const keys = keysOf(table)
  const copy = keys.length < MANY_MEMBERS ? { ...table } : copyByKeys(table, keys)
  if (keys.length >= TABLE_MEMBERS) tables.add(copy)
  return copy
}

function copyByKeys<Member>(table: Readonly<Record<string, Member>>, keys: readonly string[]): Record<string, Member> {
  // Without a prototype it fills faster, and "__proto__" is a name like any other.
  const copy = Object.create(null) as Record<string, Member>
  for (const key of keys) copy[key] = table[key]!
  keyLists.set(copy, keys)
  return Object.setPrototypeOf(copy, Object.prototype) as Record<string, Member>
}

/** A member of the copy has come or gone. */
export function forgetKeys(copy: object): void {
  keyLists.delete(copy)
}

/** The copy is finished, and differs from its base in these members at most. */
export function noteWritten(copy: object, base: object, written: Iterable<PropertyKey>): void {
  if (!tables.has(copy) || versions.has(copy)) return
  const previous = versionOf(base)
  if (previous.depth < DEEPEST)
    versions.set(copy, { previous, written: Array.from(written, String), depth: previous.depth + 1 })
}

/** The table with these members in place of its own. One that is undefined is taken away. */
export function withMembers<Member>(
  table: Readonly<Record<string, Member>>,
  members: ReadonlyMap<string, Member | undefined>,
): Readonly<Record<string, Member>> {
  if (members.size === 0) return table
  const copy = copyTable(table)
  for (const [key, member] of members) {
    if (member === undefined || !Object.hasOwn(copy, key)) forgetKeys(copy)
    if (member === undefined) delete copy[key]
    else copy[key] = member
  }
  noteWritten(copy, table, members.keys())
  return copy
}

/** Only for a table that is no longer changed in place. */
export function versionOf(table: object): Version {
  let version = versions.get(table)
  if (!version) versions.set(table, (version = { previous: null, written: [], depth: 0 }))
  return version
}

/** The members in which two states may differ; null when no edits are known to lead from one to the other. */
export function writtenBetween(one: Version, other: Version): ReadonlySet<string> | null {
  const written = new Set<string>()
  while (one !== other) {
    if (one.depth < other.depth) [one, other] = [other, one]
    if (!one.previous) return null
    for (const key of one.written) written.add(key)
    one = one.previous
  }
  return written
}

/** The keys whose members are not the same in both tables, in no particular order. */
export function editedKeys(one: Readonly<Record<string, unknown>>, other: Readonly<Record<string, unknown>>): string[] {
  if (one === other) return []
  const keys = writtenBetween(versionOf(one), versionOf(other)) ?? new Set([...keysOf(one), ...keysOf(other)])
  return [...keys].filter((key) => {
    const isThere = Object.hasOwn(one, key)
    return isThere !== Object.hasOwn(other, key) || (isThere && one[key] !== other[key])
  })
}

// Records with many members, such as all days or all namespaces. A copy holds only the members that edits wrote, and finds the others
// in the table it was made from; each edit notes which it wrote. So neither an edit nor whoever follows the planner goes through the
// members of ten years. Enumerating a copy is slower than a plain record: what runs with every edit takes `keysOf`.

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
/** A copy that differs in more of them is made whole again. */
const MOST_WRITTEN = 64
/** A history then begins anew, so that it does not grow for as long as the program runs. */
const DEEPEST = 1000

const versions = new WeakMap<object, Version>()
/** Copies that are large enough to be given a history. */
const tables = new WeakSet<object>()
/** Of large tables, for as long as no member has come or gone: they need not be listed again. */
const keyLists = new WeakMap<object, readonly string[]>()
const layers = new WeakMap<object, Layer>()

/**
 * A copy whose members are those of `whole`, but for the written ones. It answers like a plain record, except that it takes and loses
 * no member (see `withOpenKeys`), and that the descriptors of written members hold what stands in `whole`: enumerating would be
 * slower otherwise, and nobody reads a value from there.
 */
class Layer implements ProxyHandler<Table> {
  readonly whole: Table
  readonly written: Map<PropertyKey, unknown>

  constructor(whole: Table, written: Iterable<[PropertyKey, unknown]> = []) {
    this.whole = whole
    this.written = new Map(written)
  }

  get(whole: Table, key: PropertyKey): unknown {
    const value = this.written.get(key)
    return value === undefined && !this.written.has(key) ? whole[key as string] : value
  }

  set(whole: Table, key: PropertyKey, value: unknown): boolean {
    if (!Object.hasOwn(whole, key)) return false
    this.written.set(key, value)
    return true
  }

  defineProperty = () => false
  deleteProperty = () => false
  preventExtensions = () => false
  setPrototypeOf = () => false
}

type Table = Record<string, unknown>

/** The names of all members, in their order. */
export function keysOf(table: object): readonly string[] {
  return keyLists.get(layers.get(table)?.whole ?? table) ?? Object.keys(table)
}

export function entriesOf<Member>(table: Readonly<Record<string, Member>>): [key: string, member: Member][] {
  return keysOf(table).map((key) => [key, table[key]!])
}

/** A copy in which members may be replaced. For others to come and go, see `withOpenKeys`. */
export function copyTable<Member>(table: Readonly<Record<string, Member>>): Record<string, Member> {
  const below = layers.get(table)
  const whole = below?.whole ?? table
  const keys = keysOf(whole)
  if (keys.length < TABLE_MEMBERS) return { ...table }
  // What is frozen answers for nothing but its own members.
  const isWhole = (below?.written.size ?? 0) >= MOST_WRITTEN || !Object.isExtensible(whole)
  const copy = isWhole ? copyByKeys(table, keys) : copyOnto(whole, below?.written)
  keyLists.set(isWhole ? copy : whole, keys)
  tables.add(copy)
  return copy as Record<string, Member>
}

function copyOnto(whole: object, written?: Iterable<[PropertyKey, unknown]>): Table {
  const layer = new Layer(whole as Table, written)
  const copy = new Proxy(layer.whole, layer)
  layers.set(copy, layer)
  return copy
}

function copyByKeys(table: Readonly<Table>, keys: readonly string[]): Table {
  // Without a prototype it fills faster, and "__proto__" is a name like any other.
  const copy = Object.create(null) as Table
  const layer = layers.get(table)
  const whole = layer?.whole ?? table
  for (const key of keys) copy[key] = whole[key]
  for (const [key, value] of layer?.written ?? []) copy[key as string] = value
  return Object.setPrototypeOf(copy, Object.prototype) as Table
}

/** The copy to go on with when a member is about to come or go. */
export function withOpenKeys<Copy extends object>(copy: Copy): Copy {
  keyLists.delete(copy)
  if (!layers.has(copy)) return copy
  const whole = copyByKeys(copy as Table, keysOf(copy))
  tables.add(whole)
  return whole as Copy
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
  let copy = copyTable(table)
  for (const [key, member] of members) {
    if (member === undefined || !Object.hasOwn(copy, key)) copy = withOpenKeys(copy)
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

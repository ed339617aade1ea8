// What was read from the namespaces of a subject, kept with each of them: an edit has only its own month read again, however many
// years the planner holds.
import { groupBy, sameItems } from '../base/lists.ts'
import { remembered, settled } from '../base/produce.ts'
import { type Version, versionOf, writtenBetween } from '../base/tables.ts'
import {
  extBagOf,
  extEntries,
  type ExtEntry,
  extNames,
  extNamespace,
  type ExtNamespace,
  type HasExt,
} from './ext-bag.ts'
import type { ExtBag, ExtRecord } from './types.ts'

/**
 * One result for each namespace that matches, in the order of their names. The list itself stays the same object through edits of
 * other subjects, so what follows from all months can be `remembered` with it.
 */
export function perNamespace<Result>(
  names: RegExp,
  read: (entries: readonly ExtEntry[], ns: string) => Result,
): (data: HasExt) => readonly Result[] {
  const kept = new WeakMap<ExtNamespace, { readonly ns: string; readonly result: Result }>()
  function resultOf(ext: ExtBag, ns: string): Result {
    const records = extNamespace({ ext }, ns)
    let known = kept.get(records)
    if (known?.ns !== ns) {
      const entries = extEntries({ ext }, ns).map(([id, item]) => ({ ns, id, item }))
      kept.set(records, (known = { ns, result: read(entries, ns) }))
    }
    return known.result
  }
  let last: { version: Version; listed: readonly string[]; results: readonly Result[] } | undefined
  /** While the namespaces are the same ones as last time, only those that were written since are looked at. */
  function resultsOf(ext: ExtBag, listed: readonly string[]): readonly Result[] {
    const written = last?.listed === listed && writtenBetween(last.version, versionOf(ext))
    if (!written) return listed.map((ns) => resultOf(ext, ns))
    let { results } = last!
    for (const ns of written) {
      const at = names.test(ns) ? listed.indexOf(ns) : -1
      if (at >= 0) results = results.with(at, resultOf(ext, ns))
    }
    return results
  }
  const ofBag = remembered((ext: ExtBag) => {
    const listed = extNames({ ext }, names)
    const now = resultsOf(ext, listed)
    const results = last && sameItems(now, last.results) ? last.results : now
    last = { version: versionOf(ext), listed, results }
    return results
  })
  return (data) => ofBag(extBagOf(settled(data)))
}

/** Every answer is the same object while the subject's records are, so a view may select it. */
export interface NamespaceIndex<Item> {
  /** In the order of namespaces and ids. Cheap enough for every key press. */
  at(data: HasExt, key: string): readonly Item[]
  /** These two go through all months after an edit of the subject: not for what runs with every key press. */
  all(data: HasExt): readonly Item[]
  keys(data: HasExt): ReadonlySet<string>
}

/**
 * The records of a subject by a key, such as their page or their id. `read` answers null for a record to skip; what it makes of a
 * record stays the same object until that record changes. An item without a key is only among `all`.
 */
export function namespaceIndex<Item extends object>(
  names: RegExp,
  read: (entry: ExtEntry) => Item | null,
  keyOf: (item: Item) => string | null,
): NamespaceIndex<Item> {
  const kept = new WeakMap<ExtRecord, { readonly entry: ExtEntry; readonly item: Item | null }>()
  function itemOf(entry: ExtEntry): Item | null {
    let known = kept.get(entry.item)
    if (known?.entry.id !== entry.id || known.entry.ns !== entry.ns)
      kept.set(entry.item, (known = { entry, item: read(entry) }))
    return known.item
  }
  const monthsOf = perNamespace(names, (entries) => {
    const items = entries.map(itemOf).filter((item) => item !== null)
    return { items, byKey: groupBy(items, keyOf) }
  })
  type Months = ReturnType<typeof monthsOf>
  const answersOf = remembered<Months, Map<string, readonly Item[]>>(() => new Map())
  const all = remembered((months: Months) => months.flatMap(({ items }) => items))
  const keys = remembered(
    (months: Months) => new Set(months.flatMap(({ byKey }) => [...byKey.keys()].filter((key) => key !== null))),
  )
  const join = (earlier: readonly Item[] | undefined, here: readonly Item[] | undefined) =>
    earlier && here ? [...earlier, ...here] : (earlier ?? here)
  const joined = remembered((months: Months) => {
    const answers = new Map<string | null, readonly Item[] | undefined>()
    for (const { byKey } of months) for (const [key, here] of byKey) answers.set(key, join(answers.get(key), here))
    return answers
  })
  return {
    at(data, key) {
      const months = monthsOf(data)
      const answers = answersOf(months)
      let found = answers.get(key)
      if (found) return found
      if (answers.size >= MANY_KEYS) found = joined(months).get(key)
      else for (const { byKey } of months) found = join(found, byKey.get(key))
      answers.set(key, (found ??= NONE))
      return found
    },
    all: (data) => all(monthsOf(data)),
    keys: (data) => keys(monthsOf(data)),
  }
}

/** More than any page asks for. Whoever goes through the whole planner would otherwise look into every month for every day. */
const MANY_KEYS = 300

const NONE: readonly never[] = Object.freeze([])

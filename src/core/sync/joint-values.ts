// What is entered in a ledger's own records and in the lists of inserted pages: what a payment costs and when, budgets, goals, the day on which
// something is due. One place holds no two of them, so the later counts, and whoever entered the other one is told what it was, unless it had been seen: beside the values of a record lies when the one was
// entered whose place each took.
import type { PlainRecord } from '../base/json.ts'
import { LEDGER_NS } from '../ledger/records.ts'
import { budgetsLost, isBudgetLost } from './category-members.ts'
import { DEFAULT_STAMP, hadSeen, type HlcStamp, isYielding, stampAfter } from './clock.ts'
import type { ParsedKey } from './keys.ts'
import { type FlatValue, jsonEqual } from './schema.ts'
import { bareTable, BESIDE, type Field, type Fields, isAlive, type Item, itemsOf, type RecordState } from './state.ts'
import { asText, valueAt } from './text-places.ts'

const ENTERED = ['amt', 'every', 'on', 'from', 'to', 'off', 'cat', 'kind', 'mode', 'open', 'wb', 'mb', 'sg']
/** The day of a payment means nothing without its cycle. */
const SCHEDULE = ['every', 'on']
const pathOf = (item: string) => `i/${item}/<`
const deviceOf = (stamp: HlcStamp) => stamp.slice(16)

/** A line's words are joined with those of others; only what was brought into a group gives way as a whole. */
function enteredIn(key: ParsedKey, fields: Fields | undefined): readonly string[] {
  if (key.kind !== 'ext' || !fields) return []
  if (key.ns === LEDGER_NS) return ENTERED
  return key.ns.startsWith('ins-') && fields.k?.[0] === 'task' ? ['text', 'due'] : []
}

/** Before an edit made here is merged. `base` is what the planner showed. */
export function shareValues(key: ParsedKey, state: RecordState, delta: RecordState, base: FlatValue): void {
  for (const [item, { f }] of Object.entries(delta.c.i ?? {})) {
    const held = state.c.i?.[item]?.f
    const entered = enteredIn(key, held)
    const [, at] = (entered === ENTERED && (f.every ?? f.on)) || []
    for (const field of at ? SCHEDULE : []) {
      const since = held?.[field]?.[1] ?? ''
      const stamp = at! > since ? at! : stampAfter(since, deviceOf(at!))
      f[field] ??= [valueAt(base, { coll: 'i', item, field }) ?? null, stamp]
    }
    const over = bareTable<Field>()
    for (const field of entered.filter((each) => each !== 'text')) {
      const [value, since] = held?.[field] ?? []
      const stamp = f[field]?.[1]
      const isOthers = stamp && since && deviceOf(since) !== deviceOf(stamp)
      if (isOthers && jsonEqual(value, valueAt(base, { coll: 'i', item, field })) && hadSeen(stamp, since))
        over[field] = [since, stamp]
    }
    if (Object.keys(over).length) (delta.c[BESIDE] ??= bareTable<Item>())[pathOf(item)] = { a: DEFAULT_STAMP, f: over }
  }
}

/** A value that was entered here, and gives way to another. */
export interface LostEntry {
  readonly item: string
  readonly field: string
  /** Its record as it was here. */
  readonly record: PlainRecord
  /** This device brought it into the group. */
  readonly isBrought: boolean
}

const valuesOf = (fields: Fields): PlainRecord =>
  Object.fromEntries(Object.entries(fields).map(([name, [value]]) => [name, value]))

/** To be asked before another device's write is merged. The budget of a category has its name in `n`. */
export function entriesLost(key: ParsedKey, state: RecordState, incoming: RecordState, node: string): LostEntry[] {
  const isLedger = key.kind === 'ext' && key.ns === LEDGER_NS
  const budgets = (isLedger ? budgetsLost(state, incoming, node) : []).map(({ name, budget, isBrought }) => ({
    item: `=${name}`,
    field: 'b',
    record: { n: name, b: budget },
    isBrought,
  }))
  const entries = Array.from(itemsOf(incoming)).flatMap(([coll, item, { f }]): LostEntry[] => {
    const mine = coll === 'i' ? state.c.i?.[item]?.f : undefined
    const lost = enteredIn(key, mine).filter((field) => {
      const [value, stamp = ''] = mine![field] ?? []
      const [other, since = ''] = f[field] ?? []
      const seen = String(incoming.c[BESIDE]?.[pathOf(item)]?.f[field]?.[0] ?? '')
      const isOwn = (value ?? null) !== null && deviceOf(stamp) === node && since > stamp
      if (!isOwn || jsonEqual(value, other)) return false
      return field === 'text'
        ? isYielding(stamp) && !asText(other).includes(asText(value))
        : isYielding(stamp) || seen < stamp
    })
    const [first] = lost.filter((field) => SCHEDULE.includes(field))
    return lost
      .filter((field) => field === first || !SCHEDULE.includes(field))
      .map((field) => ({ item, field, record: valuesOf(mine!), isBrought: isYielding(mine![field]![1]) }))
  })
  return [...budgets, ...entries]
}

/** Whether it gave way in the end. */
export function isLost(state: RecordState, { item, field, record }: LostEntry, node: string): boolean {
  if (field === 'b') return isBudgetLost(state, { name: record.n, budget: record.b }, node)
  const owner = state.c.i?.[item]
  const [value, stamp = ''] = (owner && isAlive(owner) && owner.f[field]) || []
  return stamp !== '' && deviceOf(stamp) !== node && !jsonEqual(value, record[field])
}

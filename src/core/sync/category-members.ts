// Of a ledger's category its budget, its colour and whether it saves are changed apart: beside the list lies when each was, so that a new
// colour takes nobody's budget away.
import { isRecord } from '../base/json.ts'
import { sameJson } from '../base/same.ts'
import { DEFAULT_STAMP, hadSeen, type HlcStamp, isYielding } from './clock.ts'
import { bareTable, BESIDE, type Field, type Fields, type Item, type RecordState } from './state.ts'

const MEMBERS = ['b', 'c', 's']
const BUDGET = '/b'
const PATH = 'i/cfg/cl/<'
/** Before the name of a member that took the place of another device's: when that one was written, which its writer had seen. */
const OVER = '<'
const deviceOf = (stamp: HlcStamp) => stamp.slice(16)

type Entries = Readonly<Record<string, unknown>>

const membersIn = ({ c }: RecordState): Fields => c[BESIDE]?.[PATH]?.f ?? {}

/** What an edit made here has changed in the categories that the planner showed. `entries` are those that lie beside the list. */
export function shareMembers(
  state: RecordState,
  delta: RecordState,
  { entries, shown, list }: { readonly entries: Fields; readonly shown: Entries; readonly list: Entries },
  stamp: HlcStamp,
) {
  const held = membersIn(state)
  const f = bareTable<Field>()
  const noteSeen = (path: string, value: unknown) => {
    const [known, since = ''] = held[path] ?? []
    const isOthers = since && deviceOf(since) !== deviceOf(stamp) && sameJson(known, value ?? null)
    if (isOthers && hadSeen(stamp, since)) f[OVER + path] = [since, stamp]
  }
  for (const name in shown) {
    const [before, now] = [shown[name], list[name]]
    if (!isRecord(before)) continue
    if (!isRecord(now)) {
      noteSeen(name + BUDGET, before.b)
      continue
    }
    const [entry, since = ''] = entries[name] ?? []
    // By an earlier version of the program, or anew under the name of one that was deleted: what is known of that is no longer true.
    const isWrittenWhole = MEMBERS.every((each) => (held[`${name}/${each}`]?.[1] ?? '') < since)
    for (const member of MEMBERS) {
      const path = `${name}/${member}`
      if (!sameJson(before[member] ?? null, now[member] ?? null)) {
        f[path] = [now[member] ?? null, stamp]
        noteSeen(path, before[member])
      } else if (isWrittenWhole && held[path] && isRecord(entry)) f[path] = [entry[member] ?? null, since]
    }
  }
  if (Object.keys(f).length) (delta.c[BESIDE] ??= bareTable<Item>())[PATH] = { a: DEFAULT_STAMP, f }
}

/** Puts into the categories what was changed of each. One that was written since without that, as by an earlier version of the program, stays. */
export function putMembers(entries: Fields, ...states: readonly RecordState[]): void {
  const held: Fields = Object.assign(bareTable<Field>(), ...states.map(membersIn))
  for (const path in held) {
    const [name, member] = [path.slice(0, path.lastIndexOf('/')), path.slice(path.lastIndexOf('/') + 1)]
    const [entry, since = ''] = entries[name] ?? []
    const [value, stamp] = held[path]!
    const isKnown = stamp >= since || MEMBERS.some((each) => held[`${name}/${each}`]?.[1] === since)
    if (!isRecord(entry) || !isKnown || sameJson(entry[member] ?? null, value)) continue
    const { [member]: _, ...rest } = entry
    entries[name] = [value === null ? rest : { ...rest, [member]: value }, since]
  }
}

const categoriesIn = ({ c }: RecordState): Readonly<Record<string, unknown>>[] => {
  const list = c.i?.cfg?.f.cl?.[0]
  return Array.isArray(list) ? list.filter(isRecord) : []
}

export interface LostBudget {
  readonly name: string
  readonly budget: number
  /** This device brought it into the group. */
  readonly isBrought: boolean
}

/**
 * To be asked before another device's write is merged: the budgets set here for which another one counts, or whose category has gone, where
 * that was done by somebody who had not seen them.
 */
export function budgetsLost(state: RecordState, incoming: RecordState, node: string): LostBudget[] {
  const [mine, theirs] = [membersIn(state), membersIn(incoming)]
  const [, since = ''] = state.c.i?.cfg?.f.cl ?? []
  const isBrought = isYielding(since) && deviceOf(since) === node
  return categoriesIn(state).flatMap(({ n, b }): LostBudget[] => {
    if (typeof n !== 'string' || typeof b !== 'number') return []
    const path = `=${n}${BUDGET}`
    const [, stamp = ''] = mine[path] ?? []
    const [other, at = ''] = theirs[path] ?? []
    const wasSeen = String(theirs[OVER + path]?.[0] ?? '') >= stamp
    const [entry, removedAt = ''] = incoming.c[BESIDE]?.['i/cfg/cl']?.f[`=${n}`] ?? []
    const isGone = entry === null && removedAt > stamp
    const isLost = isBrought
      ? categoriesIn(incoming).some((each) => each.n === n && each.b !== b)
      : deviceOf(stamp) === node && !wasSeen && (isGone || (at > stamp && other !== b))
    return isLost ? [{ name: n, budget: b, isBrought }] : []
  })
}

export function isBudgetLost(
  state: RecordState,
  { name, budget }: Readonly<Record<'name' | 'budget', unknown>>,
  node: string,
): boolean {
  const category = categoriesIn(state).find(({ n }) => n === name)
  const [, stamp = ''] = membersIn(state)[`=${String(name)}${BUDGET}`] ?? []
  return !category || (category.b !== budget && deviceOf(stamp) !== node)
}

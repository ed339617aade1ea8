// Merging when ours moved something to another day, or replaced a repeating task's occurrence by a task of its own. What theirs
// changed in it then follows to its new place.
import { groupBy } from '../base/lists.ts'
import { sameJson } from '../base/same.ts'
import { editedKeys, withMembers } from '../base/tables.ts'
import { dayIsEmpty, emptyDay } from '../records/day.ts'
import type { Day, DayKey, ExtBag, ExtRecord, PlannerData, Task } from '../records/types.ts'
import { mergeBookData, mergeExtRecord, mergeFields } from './planner.ts'

type Days = Readonly<Record<DayKey, Day>>
type Collection = 'tasks' | 'notes' | 'ddays'
interface Item {
  readonly id: string
}

/** The ids of tasks that took another one's place on a day, or lost theirs to it. */
export type ReplacedIds = (day: DayKey) => ReadonlySet<string>

export interface TrackedMoves {
  readonly base: PlannerData
  readonly theirs: PlannerData
  /** Days of base or theirs that came out different. */
  readonly touched: readonly DayKey[]
}

/** The merge that follows what ours moved between days. */
export function mergeSnapshots(ours: PlannerData, base: PlannerData, theirs: PlannerData): PlannerData {
  if (ours === base) return theirs
  if (base === theirs) return ours
  const days = editedKeys(base.days, theirs.days)
  const moves = trackMoves(ours, base, theirs, days)
  return mergeBookData(ours, moves.base, moves.theirs, new Set([...days, ...moves.touched]))
}

/** Base and theirs as if they had always held things where ours holds them. `days` differ between base and theirs. */
export function trackMoves(
  ours: PlannerData,
  base: PlannerData,
  theirs: PlannerData,
  days: readonly DayKey[],
  replaced?: ReplacedIds,
): TrackedMoves {
  const baseDays = new DayTable(base.days)
  const theirDays = new DayTable(theirs.days)
  for (const name of ['tasks', 'notes', 'ddays'] as const) followMoves(ours.days, baseDays, theirDays, days, name)
  if (replaced) for (const day of days) followReplacement(ours.days, baseDays, theirDays, day, replaced(day))
  const [baseEvents, theirEvents] = followEvents(ours.ext, base.ext, theirs.ext)
  return {
    base: withExt(baseDays.inPlanner(base), baseEvents),
    theirs: withExt(theirDays.inPlanner(theirs), theirEvents),
    touched: [...new Set([...baseDays.touched, ...theirDays.touched])],
  }
}

/** Days in which some hold other things. */
class DayTable {
  readonly touched = new Set<DayKey>()
  days: Days

  constructor(days: Days) {
    this.days = days
  }

  items(day: DayKey, name: Collection): readonly Item[] {
    return itemsOn(this.days, day, name)
  }

  change(day: DayKey, name: Collection, items: readonly Item[]): void {
    this.touched.add(day)
    const record = { ...(this.days[day] ?? emptyDay()), [name]: items } as Day
    this.days = withMembers(this.days, new Map([[day, dayIsEmpty(record) ? undefined : record]]))
  }

  take(day: DayKey, name: Collection, id: string): Item | undefined {
    const items = this.items(day, name)
    const item = items.find((other) => other.id === id)
    if (item)
      this.change(
        day,
        name,
        items.filter((other) => other !== item),
      )
    return item
  }

  add(day: DayKey, name: Collection, item: Item): void {
    this.change(day, name, [...this.items(day, name), item])
  }

  inPlanner(planner: PlannerData): PlannerData {
    return this.touched.size ? { ...planner, days: this.days } : planner
  }
}

function itemsOn(days: Days, day: DayKey, name: Collection): readonly Item[] {
  return Object.hasOwn(days, day) ? days[day]![name] : []
}

const byId = <Each extends Item>(items: readonly Each[]) => new Map(items.map((item) => [item.id, item]))

/** On which one of these days each item stands. Items that stand on several are left out. */
function placesOf(days: Days, keys: readonly DayKey[], name: Collection, wanted?: ReadonlySet<string>) {
  const places = new Map<string, DayKey | null>()
  for (const day of keys)
    for (const { id } of itemsOn(days, day, name))
      if (!wanted || wanted.has(id)) places.set(id, places.has(id) ? null : day)
  return [...places].filter((place): place is [string, DayKey] => place[1] !== null)
}

function followMoves(ours: Days, base: DayTable, theirs: DayTable, days: readonly DayKey[], name: Collection): void {
  const kept = new Map(days.map((day) => [day, byId(itemsOn(ours, day, name))]))
  const left = new Map(placesOf(base.days, days, name).filter(([id, day]) => !kept.get(day)!.has(id)))
  // Only now is it worth looking through the whole planner, and there only where it is not as before.
  if (!left.size) return
  for (const [id, to] of placesOf(ours, editedKeys(ours, base.days), name, new Set(left.keys()))) {
    const from = left.get(id)!
    const item = itemsOn(ours, to, name).find((other) => other.id === id)!
    const before = base.take(from, name, id)!
    const now = theirs.take(from, name, id)
    base.add(to, name, item)
    if (now) theirs.add(to, name, mergeFields(item, before, now))
  }
}

const withExt = (planner: PlannerData, ext: ExtBag): PlannerData =>
  planner.ext === ext ? planner : { ...planner, ext }

/** An event goes to another month's records with its date. */
function followEvents(ours: ExtBag, base: ExtBag, theirs: ExtBag): [base: ExtBag, theirs: ExtBag] {
  const put = (ext: ExtBag, ns: string, id: string, event: ExtRecord | undefined) =>
    withMembers(ext, new Map([[ns, withMembers(ext[ns] ?? {}, new Map([[id, event]]))]]))
  for (const from of editedKeys(base, theirs).filter(isOfEvents))
    for (const [id, before] of Object.entries(base[from] ?? {})) {
      const now = theirs[from]?.[id]
      const to = now === before || ours[from]?.[id] ? undefined : Object.keys(ours).find(isPlaceOf(ours, id))
      if (to === undefined) continue
      const event = ours[to]![id]!
      base = put(put(base, from, id, undefined), to, id, event)
      theirs = put(theirs, from, id, undefined)
      if (now) theirs = put(theirs, to, id, mergeExtRecord(to)(event, before, now, id))
    }
  return [base, theirs]
}

const isOfEvents = (ns: string) => ns.startsWith('mev-')
const isPlaceOf = (ext: ExtBag, id: string) => (ns: string) => isOfEvents(ns) && ext[ns]![id] !== undefined

/** A task that stands on the line of one that is gone takes over what theirs did to that one. */
function followReplacement(
  ours: Days,
  base: DayTable,
  theirs: DayTable,
  day: DayKey,
  replaced: ReadonlySet<string>,
): void {
  const [our, before, now] = [ours, base.days, theirs.days].map(
    (days) => itemsOn(days, day, 'tasks') as readonly Task[],
  )
  if (!replaced.size || !our!.length || sameJson(before, now)) return
  const [ourIds, idsBefore, idsNow] = [our!, before!, now!].map(byId)
  const gone = before!.filter((task) => !ourIds!.has(task.id) && !sameJson(task, idsNow!.get(task.id)))
  const added = our!.filter((task) => !idsBefore!.has(task.id) && !idsNow!.has(task.id))
  for (const [task, successor] of pairsByRow(gone, added)) {
    if (!replaced.has(task.id) || !replaced.has(successor.id)) continue
    const swap = (table: DayTable, by: Task) =>
      table.change(
        day,
        'tasks',
        table.items(day, 'tasks').map((other) => (other.id === task.id ? by : other)),
      )
    const changed = idsNow!.get(task.id)
    swap(base, successor)
    if (changed) swap(theirs, mergeFields(successor, task, changed))
  }
}

/** Tasks that are alone on their line, with the one task that stands there instead. */
function pairsByRow(gone: readonly Task[], added: readonly Task[]): [gone: Task, added: Task][] {
  const [goneOn, addedOn] = [gone, added].map((tasks) => groupBy(tasks, ({ row }) => row))
  return gone.flatMap((task): [Task, Task][] => {
    const [successor, ...more] = addedOn!.get(task.row) ?? []
    const alone = task.row !== undefined && goneOn!.get(task.row)!.length === 1
    return alone && successor && !more.length ? [[task, successor]] : []
  })
}

/** The tasks of a day that an edit replaced by others on the same lines, where a repeating task is one of the two. */
export function replacedTaskIds(
  before: PlannerData,
  after: PlannerData,
  day: DayKey,
  isOccurrence: (data: PlannerData, taskId: string) => boolean,
): readonly string[] {
  const [old, now] = [before.days, after.days].map((days) => itemsOn(days, day, 'tasks') as readonly Task[])
  if (old === now) return []
  const missingIn = (tasks: readonly Task[]) => {
    const ids = byId(tasks)
    return ({ id }: Task) => !ids.has(id)
  }
  const repeats = (id: string) => isOccurrence(before, id) || isOccurrence(after, id)
  return pairsByRow(old!.filter(missingIn(now!)), now!.filter(missingIn(old!)))
    .filter((pair) => pair.some((task) => repeats(task.id)))
    .flatMap((pair) => pair.map((task) => task.id))
}

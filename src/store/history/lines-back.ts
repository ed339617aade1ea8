// Undo and redo in lists whose lines have a fixed place: one that was taken out comes back in the next free place, where somebody else has written
// in its own since.
import { sameJson } from '../../core/base/same.ts'
import { editedKeys } from '../../core/base/tables.ts'
import { freeTaskRow, insertTaskAt } from '../../core/inserts/insert-tasks.ts'
import { alignFieldKey } from '../../core/inserts/kinds.ts'
import { goesOnFrom } from '../../core/joint-text/goes-on-from.ts'
import { extNamespace, extPatch, extRecord, extSet } from '../../core/records/ext-bag.ts'
import { produce } from '../../core/base/produce.ts'
import type { PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { cellsOf, cellText, isShownPlace, type ListLine, listOfItem, placesOf } from '../../core/sync/list-lines.ts'

type List = Omit<ListLine, 'at'>
interface Cell {
  readonly item: string
  readonly field: string
  readonly isText: boolean
  readonly value: unknown
}
type Line = readonly Cell[]
/** By their places. */
type Lines = ReadonlyMap<number, Line>

function linesIn(data: PlannerData, ns: string, list: List): Lines {
  const lineAt = (at: number) =>
    cellsOf({ ...list, at })
      .flatMap((cell) => [cell, { ...cell, field: alignFieldKey(cell.field), isText: false }])
      .map((cell) => ({ ...cell, value: extRecord(data, ns, cell.item)?.[cell.field] }))
  return new Map(placesOf(list).map((at) => [at, lineAt(at)]))
}

const textsIn = (line: Line) => line.flatMap(({ value, isText }) => (isText ? cellText(value).trim() : []))
const isWritten = (line: Line) => textsIn(line).some(Boolean)
const isSame = (one: Line, other: Line) => one.every(({ value }, i) => sameJson(value, other[i]!.value))

/**
 * `merged` is what became of the `far` end of a step, now that its near one is no longer `old`. A line that was filled anew is another one, and stays
 * as it is; of a ledger's row that goes for whatever has changed there, as an amount never gets back the sign or the item of another one.
 */
export function bringLinesBack(merged: PlannerData, far: PlannerData, old: PlannerData, now: PlannerData): PlannerData {
  const changed = editedKeys(old.ext, now.ext).flatMap((ns) => {
    const lists = new Map<string, List>()
    for (const item of editedKeys(extNamespace(old, ns), extNamespace(now, ns))) {
      const list = listOfItem(ns, item)
      if (list) lists.set(`${list.list} ${list.page}`, list)
    }
    return [...lists.values()].flatMap((list) => {
      const { page } = list
      if (page && ![merged, old, now].every((data) => extRecord(data, ns, page))) return []
      const [left, ...ends] = [merged, far, old, now].map((data) => linesIn(data, ns, list)) as [
        Lines,
        Lines,
        Lines,
        Lines,
      ]
      const placed = linesBack(list, left, ...ends)
      return [...placed].flatMap(([at, line]) => (isSame(line, left.get(at)!) ? [] : [{ ns, to: left.get(at)!, line }]))
    })
  })
  const tasks = tasksBack(merged, old, now)
  if (!changed.length && !tasks.length) return merged
  return produce(merged, (record) => {
    const data = record as PlannerDraft
    for (const { ns, to, line } of changed) {
      const { item } = to[0]!
      // Each habit is a record of its own, and has the time at which it was written.
      if (!extRecord(data, ns, item)) extSet(data, ns, item, { t: extRecord(far, ns, line[0]!.item)?.t })
      extPatch(data, ns, item, Object.fromEntries(to.map(({ field }, i) => [field, line[i]!.value])))
    }
    for (const { ns, id } of tasks) extPatch(data, ns, id, { row: undefined })
    for (const { ns, id, page, row } of tasks) extPatch(data, ns, id, { row: freeTaskRow(data, page, row) ?? row })
  })
}

function linesBack(list: List, merged: Lines, before: Lines, then: Lines, now: Lines): Lines {
  const placed = new Map(merged)
  const leaving: number[] = []
  for (const [at, line] of now) {
    const [was, known] = [before.get(at)!, then.get(at)!]
    if (isSame(known, line) || isSame(known, was)) continue
    const isAnother = isWritten(was) && !isWritten(known) && isWritten(line)
    if (isAnother) leaving.push(at)
    if (isAnother || list.list === 'ledger') placed.set(at, line)
  }
  for (const at of leaving) {
    const line = before.get(at)!
    if (isThere(line, then, now)) continue
    const free = [...placed].flatMap(([place, each]) => (isWritten(each) ? [] : [place]))
    const to = free.find((place) => place > at && isShownPlace(list, place)) ?? free[0]
    if (to !== undefined) placed.set(to, line)
    // Words that find no place of their own share one; two amounts cannot.
    else if (list.list !== 'ledger') placed.set(at, merged.get(at)!)
  }
  return placed
}

/** Somebody who had not seen that it was taken out may have written on in it: then it is there, wherever it stands by now. */
function isThere(line: Line, then: Lines, now: Lines): boolean {
  const ends = (each: Line) => [textsIn(each)[0]!, textsIn(each).at(-1)!] as const
  const [words, amount] = ends(line)
  return [...now].some(([at, each]) => {
    const [first, last] = ends(each)
    return !sameJson(ends(each), ends(then.get(at)!)) && (words ? goesOnFrom(first, words) : last === amount)
  })
}

/** The tasks of inserted pages that come back where another one stands now. */
function tasksBack(merged: PlannerData, old: PlannerData, now: PlannerData) {
  return editedKeys(old.ext, now.ext).flatMap((ns) =>
    editedKeys(extNamespace(merged, ns), extNamespace(now, ns)).flatMap((id) => {
      const { k, in: page, row } = extRecord(merged, ns, id) ?? {}
      const isBack = k === 'task' && typeof page === 'string' && typeof row === 'number' && !extRecord(now, ns, id)
      return isBack && insertTaskAt(now, page, row) ? [{ ns, id, page, row }] : []
    }),
  )
}

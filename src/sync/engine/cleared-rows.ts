// Rows of a ledger that one person clears while another adds words to them. The words come back, and with them the amount that they are for.
import { SHEET_ROWS } from '../../core/ledger/rows.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { unemptied } from '../../core/sync/joint-lines.ts'
import { cellsOf, cellText } from '../../core/sync/list-lines.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import {
  bareTable,
  BESIDE,
  emptyState,
  type Fields,
  isAlive,
  itemsOf,
  type RecordState,
} from '../../core/sync/state.ts'
import { pathOf } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import { isUnheard, type RecordEntry } from './entry.ts'

export interface Row {
  /** The page that holds it. */
  readonly id: string
  readonly row: number
}

type Cells = Readonly<Record<string, unknown>>

/** With its page as it was before that: after a crash the planner may still show an older one. */
export interface ClearedRow extends Row {
  readonly before: Cells
}

const rows = Array.from({ length: SHEET_ROWS }, (_, row) => row)
const namesOf = ({ id, row }: Row) => cellsOf({ list: 'ledger', page: id, at: row }).map(({ field }) => field)
const valuesOf = (f: Fields): Cells => Object.fromEntries(Object.entries(f).map(([name, [value]]) => [name, value]))
const shownIn = (flat: FlatValue | undefined, id: string): Cells => flat?.c.i?.find((each) => each.id === id)?.f ?? {}

export const cellsAt = (f: Fields, row: Row): Fields =>
  Object.fromEntries(namesOf(row).flatMap((name) => (f[name] ? [[name, f[name]]] : [])))

/** Whether it had an amount that is gone by now, and has not moved to another row. */
function hasLostAmount({ row }: Row, before: Cells, now: Cells): boolean {
  const amount = cellText(before[`la${row}`])
  const isMoved = rows.some((at) => at !== row && now[`la${at}`] === amount && before[`la${at}`] !== amount)
  return amount !== '' && !cellText(now[`la${row}`]) && !isMoved
}

/** The rows whose words such a change takes out. */
function* rubbedOut({ pk }: RecordEntry, delta: RecordState): Generator<Row & { readonly stamp: string }> {
  if (pk.kind !== 'ext' || !pk.ns.startsWith('ins-')) return
  for (const [coll, id, { f }] of itemsOf(delta))
    for (const row of coll === 'i' ? rows : []) {
      const [value, stamp] = f[`li${row}`] ?? []
      if (stamp && !cellText(value)) yield { id, row, stamp }
    }
}

/** Those that an edit made here has cleared. */
export const clearedRows = (entry: RecordEntry, delta: RecordState, shown: FlatValue): Row[] =>
  [...rubbedOut(entry, delta)].filter((row) => {
    const before = shownIn(shown, row.id)
    return (
      cellText(before[`li${row.row}`]) && hasLostAmount(row, before, { ...before, ...valuesOf(delta.c.i![row.id]!.f) })
    )
  })

/** It must not go from under the fingers. */
function isWrittenIn({ memory: { target }, protectedForMs }: EngineCore, { key }: RecordEntry, row: Row): boolean {
  const isThere = target?.key === key && target.item === row.id && namesOf(row).includes(target.field ?? '')
  return isThere && protectedForMs > 0
}

/** Before another device's write is merged, which clears them: those with words of which it had not heard. */
export const unheardRows = (core: EngineCore, entry: RecordEntry, theirs: RecordState): ClearedRow[] =>
  [...rubbedOut(entry, theirs)].flatMap(({ id, row, stamp }) => {
    const { f = {} } = entry.state.c.i?.[id] ?? {}
    const [words, at = ''] = f[`li${row}`] ?? []
    if (!cellText(words) || !at.endsWith(core.table.clock.node)) return []
    const isUnseen = at > stamp || isUnheard(entry, at) || isWrittenIn(core, entry, { id, row })
    return isUnseen ? [{ id, row, before: valuesOf(f) }] : []
  })

/** After that write: the edit that brings them back as they were. */
export function keepClearedRows(
  core: EngineCore,
  entry: RecordEntry,
  _: RecordState,
  { rows: unheard }: { readonly rows: readonly ClearedRow[] },
): RecordState | null {
  const lost = unheard.filter((row) => {
    const item = entry.state.c.i?.[row.id]
    return item && isAlive(item) && hasLostAmount(row, row.before, valuesOf(item.f))
  })
  return lost.length ? withRows(core, entry, lost, ({ before }) => before) : null
}

/** The edit that brings a row back which was cleared here, unless somebody has written there since. */
export function rowBack(core: EngineCore, entry: RecordEntry, row: Row, fields: Fields): RecordState | null {
  const [amount, stamp = ''] = entry.state.c.i?.[row.id]?.f[`la${row.row}`] ?? []
  if (cellText(amount) || !stamp.endsWith(core.table.clock.node)) return null
  return withRows(core, entry, [row], () => valuesOf(fields))
}

function withRows<Back extends Row>(
  { table: { clock } }: EngineCore,
  { state }: RecordEntry,
  back: readonly Back[],
  cells: (row: Back) => Cells,
): RecordState {
  const delta = emptyState()
  const items = (delta.c.i = bareTable())
  for (const row of back)
    for (const name of namesOf(row)) {
      const value = cells(row)[name] ?? null
      if (value === (state.c.i![row.id]!.f[name]?.[0] ?? null)) continue
      const place = { coll: 'i', item: row.id, field: name }
      const stamp = clock.next()
      // With all that has been written there since.
      const words = unemptied(state, place, stamp)
      if (words) (delta.c[BESIDE] ??= bareTable())[pathOf(place)] = words.beside
      ;(items[row.id] ??= { a: '', f: bareTable() }).f[name] = [words?.line ?? value, stamp]
    }
  liftDelta(delta, state, clock.node)
  return delta
}

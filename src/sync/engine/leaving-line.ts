// A line of a month or a ledger in which somebody writes, and which has gone to another place, as somebody else was in its old one before.
// The planner shows it where it was until the caret goes along.
import { sameJson } from '../../core/base/same.ts'
import { type ListLine, listLineOf } from '../../core/sync/list-lines.ts'
import { listAsShown, placeNow } from '../../core/sync/joint-rows.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import type { RecordState } from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type RecordEntry } from './entry.ts'

export interface LeavingLine {
  readonly key: RecordKey
  readonly ns: string
  readonly line: ListLine
}

function writtenLine({ memory: { target } }: EngineCore, { key, pk }: RecordEntry): ListLine | null {
  return target?.key === key && pk.kind === 'ext' ? listLineOf(pk.ns, target.item ?? '', target.field ?? '') : null
}

/** After another device's write was merged. */
export function noteLeaving(core: EngineCore, entry: RecordEntry): void {
  const { memory } = core
  const line = writtenLine(core, entry)
  if (!line || memory.leaving || entry.pk.kind !== 'ext' || !entry.shadow) return
  const place = placeNow(entry.state, line, entry.shadow)
  if (place === null || place === line.at) return
  memory.leaving = { key: entry.key, ns: entry.pk.ns, line }
  core.emit({ type: 'makes-way', from: memory.leaving })
}

/** The state as the planner is to show it meanwhile. */
export function withLeaving({ memory }: EngineCore, entry: RecordEntry, shown: FlatValue): RecordState {
  const { leaving } = memory
  return leaving?.key === entry.key && isPartEntry(entry) ? listAsShown(entry.state, leaving.line, shown) : entry.state
}

/** Whether the caret is not there any more. */
export function hasLeft(core: EngineCore): boolean {
  const { leaving } = core.memory
  const entry = leaving && core.table.get(leaving.key)
  const now = entry && writtenLine(core, entry)
  return leaving !== null && !(now && sameJson(now, leaving.line))
}

// Lines of a month or a ledger that were begun here, and have gone to other places, as somebody else was in their old ones before. The planner
// shows them where they were until this is a step that Ctrl+Z takes back, and the caret has gone along.
import { sameJson } from '../../core/base/same.ts'
import { type ListLine, listLineOf } from '../../core/sync/list-lines.ts'
import { listsAsShown, movedLines } from '../../core/sync/joint-rows.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import type { RecordState } from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

export interface LeavingLines {
  readonly key: RecordKey
  readonly ns: string
  readonly lines: readonly ListLine[]
  /** That with the caret. */
  readonly written: ListLine | null
}

function writtenLine(
  { memory: { target } }: EngineCore,
  { key, pk }: Pick<RecordEntry, 'key' | 'pk'>,
): ListLine | null {
  return target?.key === key && pk.kind === 'ext' ? listLineOf(pk.ns, target.item ?? '', target.field ?? '') : null
}

/** After another device's write was merged, or an edit made here: what others have there may have come before that was heard of. */
export function noteLeaving(
  core: EngineCore,
  { key, pk, state, shadow, lines: known }: RecordEntry,
  change: RecordState,
): void {
  const { memory, host } = core
  if (memory.leaving || pk.kind !== 'ext' || !shadow || !host.readOpenBook(pk.bookId)) return
  const written = writtenLine(core, { key, pk })
  const lines = movedLines(pk.ns, state, change, { shown: { flat: shadow, known }, run: memory.run, written })
  if (!lines.length) return
  memory.leaving = { key, ns: pk.ns, lines, written: lines.find((line) => sameJson(line, written)) ?? null }
  core.emit({ type: 'makes-way', from: memory.leaving })
}

/** The state as the planner is to show it meanwhile. */
export function withLeaving({ memory }: EngineCore, entry: RecordEntry, shown: FlatValue): RecordState {
  const { leaving } = memory
  return leaving?.key === entry.key
    ? listsAsShown(entry.state, leaving.lines, { flat: shown, known: entry.lines })
    : entry.state
}

/** Whether the caret was in one of them, and is not there any more. */
export function hasLeft(core: EngineCore): boolean {
  const { leaving } = core.memory
  const entry = leaving && core.table.get(leaving.key)
  return !!entry && leaving.written !== null && !sameJson(writtenLine(core, entry), leaving.written)
}

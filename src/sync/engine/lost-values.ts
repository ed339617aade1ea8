// Two have written different values in one place of a line, such as the amount of a ledger's row, and neither had seen the other's. The later one
// counts, as everywhere. Whoever wrote the other one is told what it was.
import { lostFrom, type LostValue, valuesLost } from '../../core/sync/joint-rows.ts'
import type { RecordState } from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'
import { BEING_WRITTEN_MS } from './others-lines.ts'

/** Before another device's write is merged. */
export function noteLost(core: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  const { memory, table, timers } = core
  const lost = valuesLost(entry.pk, entry.state, theirs, table.clock.node)
  if (!lost.length) return
  for (const value of lost) memory.lost.set(`${entry.key} ${value.path} ${value.name}`, { entry, value })
  // Both may still be typing: in the end it may be the same value, or the one from here.
  if (core.hasTimers) timers.set('lost', BEING_WRITTEN_MS, () => tellLost(core))
}

function tellLost(core: EngineCore): void {
  const { lost } = core.memory
  const { node } = core.table.clock
  const texts = Array.from(lost.values(), ({ entry, value }) => lostFrom(entry.pk, entry.state, value, node))
  lost.clear()
  const told = texts.filter((text) => text !== null)
  if (told.length) core.emit({ type: 'lost', texts: told })
}

export interface Lost {
  readonly entry: RecordEntry
  readonly value: LostValue
}

// The parts of planners as their records have them. A long pull builds them ahead of the write that puts them there, so that they are
// stored while the next records come.
import { materialize } from '../../core/sync/build.ts'
import { flattenPart, type Part } from '../../core/sync/planner-parts.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'

/** Whether the planner shows this record. */
export const isShown = (core: EngineCore, entry: RecordEntry): entry is PartEntry =>
  isPartEntry(entry) && !entry.state.x && core.takesDrafts(entry.key)

export interface Built {
  readonly part: Part
  /** Of the entry that it was made of. */
  readonly rev: number
}

/** The file may hold it from now on. */
export function buildPart({ table, memory }: EngineCore, entry: PartEntry): Built {
  let built = memory.built.get(entry)
  if (built?.rev !== entry.rev) {
    built = { part: materialize(entry.pk, entry.state) as Part, rev: entry.rev }
    memory.built.set(entry, built)
  }
  table.expect(entry, flattenPart(entry.pk, built.part))
  return built
}

// Letters that were on their way here while their line was removed, such as a task on a day that was moved: whoever removed it had not
// seen them. They bring it back, unless it stands on another day now. Only the device that removed it does so, as it knows what it showed.
import type { HlcStamp } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import type { FlatValue } from '../../core/sync/schema.ts'
import {
  bareTable,
  emptyState,
  type Field,
  type Fields,
  isAlive,
  itemsOf,
  type RecordState,
} from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import { homeOf } from './moved-lines.ts'
import { isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'

/** Later letters come from a device that was without a line. There the later edit counts, also when it is a removal. */
const ON_THEIR_WAY_MS = 5000

export interface RemovedLine {
  readonly entry: RecordEntry
  readonly coll: string
  readonly id: string
  readonly field: 'text' | 'title'
  readonly at: number
  readonly fields: Fields
  /** What it said here. */
  text: unknown
  /** Of the newest of its writer's texts that is known. */
  seen: HlcStamp
  /** That text, while nobody has taken it in. */
  late?: string
}

const stillCrossing = ({ memory, now }: EngineCore) =>
  memory.removedLines.filter(({ at }) => Math.abs(now() - at) < ON_THEIR_WAY_MS)

/** Hears every edit made here, before it is merged. `shown` is what the planner held until then. */
export function noteRemovals(core: EngineCore, entry: RecordEntry, delta: RecordState, shown: FlatValue): void {
  if (entry.pk.kind !== 'day') return
  for (const [coll, id, { a, d }] of itemsOf(delta)) {
    const item = entry.state.c[coll]?.[id]
    const old = d && !a && shown.c[coll]?.find((each) => each.id === id)
    if (!item || !old || !isAlive(item)) continue
    const field = item.f.text ? 'text' : 'title'
    const text = old.f[field]
    const known = item.f[field]
    if (typeof text !== 'string' || !known) continue
    const line: RemovedLine = { entry, coll, id, field, at: core.now(), fields: { ...item.f }, text, seen: known[1] }
    core.memory.removedLines = [...stillCrossing(core), line]
    noteLate(line, known)
  }
}

/** Hears every write of another device. */
export function noteLateLetters(core: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  core.memory.removedLines = stillCrossing(core)
  for (const line of core.memory.removedLines) {
    const written = line.entry === entry && theirs.c[line.coll]?.[line.id]?.f[line.field]
    if (!written || written[1] <= line.seen) continue
    line.seen = written[1]
    noteLate(line, written)
  }
}

function noteLate(line: RemovedLine, [text]: Field): void {
  if (typeof text === 'string' && text.trim() && text !== line.text) line.late = text
}

/** Once all that was done here is merged: the edits that bring such lines back, each with its record. */
export function lateLetters(core: EngineCore): [PartEntry, RecordState][] {
  const { memory, table } = core
  return memory.removedLines.flatMap((line) => {
    const { entry, coll, id, field, fields, late } = line
    if (late === undefined || !isPartEntry(entry)) return []
    line.late = undefined
    // Its letters have gone there.
    if (homeOf(core, { bookId: entry.pk.bookId, coll, id })) return []
    line.text = late
    const now = table.clock.next()
    const f = bareTable<Field>()
    for (const name in fields) f[name] = [fields[name]![0], now]
    f[field] = [late, now]
    const delta = emptyState()
    delta.c[coll] = Object.assign(bareTable(), { [id]: { a: now, f } })
    liftDelta(delta, entry.state, table.clock.node)
    return [[entry, delta]]
  })
}

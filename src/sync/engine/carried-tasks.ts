// Tasks that one person carries on to a later day while another adds words to them: the copy there gets these words, too.
import { carryTaskId, isUuid } from '../../core/base/ids.ts'
import { mergeTexts } from '../../core/joint-text/merge-texts.ts'
import { mergeWords } from '../../core/joint-text/merge-words.ts'
import type { Mark } from '../../core/records/types.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { shareEdit } from '../../core/sync/joint-fields.ts'
import { bareTable, emptyState, type Fields, hasAny, isAlive, type RecordState } from '../../core/sync/state.ts'
import { asText } from '../../core/sync/text-places.ts'
import { isOpenMark } from '../../core/tasks/carry.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'
import { homeOf } from './moved-lines.ts'

/** Whoever was writing in it then goes on for as long as no pause is longer. */
const ON_THEIR_WAY_MS = 5000

const TEXTS = { text: mergeWords, 'x:dt': mergeTexts } as const

export interface CarriedTask {
  readonly entry: PartEntry
  readonly id: string
  /** The words that its copy was made of. */
  readonly before: Readonly<Record<keyof typeof TEXTS, string>>
}

/** Hears every edit made here. */
export function noteOwnMarks({ memory, now }: EngineCore, { pk }: RecordEntry, delta: RecordState): void {
  for (const id in pk.kind === 'day' ? delta.c.tasks : {}) if (delta.c.tasks![id]!.f.mark) memory.marked.set(id, now())
}

/**
 * Before another device's write is merged. Whoever marked the task last made its copy of the words that it had there. A draft does not say
 * whether its writer knew of that.
 */
export function noteCarried({ memory, now }: EngineCore, entry: RecordEntry, theirs: RecordState): void {
  if (entry.pk.kind !== 'day' || !isPartEntry(entry)) return
  for (const id in theirs.c.tasks) {
    const [mine, other] = [entry.state, theirs].map(({ c }) => c.tasks?.[id]?.f) as [Fields | undefined, Fields]
    if (!mine?.mark || !(other.text || (other['x:dt'] && !other.mark))) continue
    const isCrossing = !other.mark && Math.abs(now() - (memory.marked.get(id) ?? -Infinity)) < ON_THEIR_WAY_MS
    if (isCrossing) memory.marked.set(id, now())
    if (!isCrossing && (other.mark?.[1] ?? mine.mark[1]) === mine.mark[1]) continue
    const { mark, text, 'x:dt': dt } = other.mark && other.mark[1] > mine.mark[1] ? other : mine
    if (isOpenMark(mark![0] as Mark))
      memory.carried.push({ entry, id, before: { text: asText(text?.[0]), 'x:dt': asText(dt?.[0]) } })
  }
}

/** After that: the edits of such copies. Some come with a later record. */
export function carriedWords(core: EngineCore, isAllRead: boolean): [PartEntry, RecordState][] {
  const { memory, table } = core
  const edits: [PartEntry, RecordState][] = []
  const waiting: CarriedTask[] = []
  for (const carried of memory.carried) {
    const { entry, id, before } = carried
    const source = entry.state.c.tasks?.[id]
    const isSame = (name: string) => asText(source?.f[name]?.[0]) === before[name as keyof typeof TEXTS]
    if (!source || !isAlive(source) || !isUuid(id) || Object.keys(TEXTS).every(isSame)) continue
    const copy = { coll: 'tasks', id: carryTaskId(id) }
    const home = homeOf(core, entry, copy)
    if (!home) {
      waiting.push(carried)
      continue
    }
    const { f } = home.state.c.tasks![copy.id]!
    const changed: Fields = bareTable()
    for (const [name, merged] of Object.entries(TEXTS)) {
      const [known, now] = [f, source.f].map((fields) => asText(fields[name]?.[0])) as [string, string]
      const text = merged(known, before[name as keyof typeof TEXTS], now)
      if (text !== known) changed[name] = [text, table.clock.next()]
    }
    if (!hasAny(changed)) continue
    const delta = emptyState()
    delta.c.tasks = Object.assign(bareTable(), { [copy.id]: { a: '', f: changed } })
    liftDelta(delta, home.state, table.clock.node)
    const shown = { id: copy.id, f: Object.fromEntries(Object.entries(f).map(([name, [value]]) => [name, value])) }
    shareEdit(home.pk, home.state, delta, { base: { s: {}, c: { tasks: [shown] } }, known: [], run: memory.run })
    edits.push([home, delta])
  }
  memory.carried = isAllRead ? [] : waiting
  return edits
}

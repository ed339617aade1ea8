// Days whose page somebody else has moved, while others were writing there.
import { isRecord } from '../../core/base/json.ts'
import { SKIPPED } from '../../core/page-plan/hidden-days.ts'
import type { DayKey } from '../../core/records/types.ts'
import { type HlcStamp, isForAll } from '../../core/sync/clock.ts'
import { writtenIn } from '../../core/sync/joint-fields.ts'
import { dayKey, extKey } from '../../core/sync/keys.ts'
import { BESIDE, type Fields, isAlive, itemsOf } from '../../core/sync/state.ts'
import { isLongText } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

/**
 * Whether this device sees to it that what was left on the day follows its page: one of several does, that on which the last of it was written.
 * Null until all is there that came with the move.
 */
export function followsPage({ table }: EngineCore, bookId: string, day: DayKey): boolean | null {
  const [skipped, left] = [table.get(extKey(bookId, SKIPPED)), table.get(dayKey(bookId, day))]
  if (skipped?.live || left?.live) return null
  const mover = skipped?.state.c.i?.[day]?.a.slice(16)
  const others = table
    .ofBook(bookId)
    .flatMap((entry) => (entry === skipped ? [] : stampsOn(day, entry)))
    .filter((stamp) => !isForAll(stamp) && stamp.slice(16) !== mover)
  const last = others.reduce((latest, stamp) => (stamp > latest ? stamp : latest), '')
  return !last || last.endsWith(table.clock.node)
}

const stampsOf = (fields: Fields = {}) => Object.values(fields).map(([, stamp]) => stamp)

/** Of all that stands there or hangs on its page. */
function stampsOn(day: DayKey, { pk, state }: RecordEntry): HlcStamp[] {
  const isOnPage = (id: string, { at, loc }: Fields) =>
    id === day || [at?.[0], isRecord(loc?.[0]) && loc[0].at].includes(`d:${day}`)
  const isDay = pk.kind === 'day' && pk.date === day
  if (!isDay && pk.kind !== 'ext') return []
  const items = Array.from(itemsOf(state)).flatMap(([coll, id, item]) =>
    coll !== BESIDE && isAlive(item) && (isDay || isOnPage(id, item.f)) ? [item.a, ...stampsOf(item.f)] : [],
  )
  const fields = Object.keys(state.f).filter((name) => isDay && state.f[name]![0])
  // Whoever only took something out there has left nothing.
  const written = fields.flatMap((field) =>
    isLongText(pk, { field })
      ? writtenIn(state, { field })
      : [state.f[field]![1], ...stampsOf(state.c[BESIDE]?.[field]?.f)],
  )
  return [...items, ...written]
}

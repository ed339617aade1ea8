// The texts of a day that go along when its page is moved to another one.
import { SKIPPED } from '../../core/page-plan/hidden-days.ts'
import { extEntries } from '../../core/records/ext-bag.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { Left } from '../../core/sync/joint-fields.ts'
import { dayKey, extKey } from '../../core/sync/keys.ts'
import { isAlive, merge, type RecordState } from '../../core/sync/state.ts'
import { asText, isLongText } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

/** As they were before their last text was taken out. */
const MOST_DAYS = 20

/** Hears every edit made here, before it is merged. */
export function noteTextsLeaving({ memory: { emptied } }: EngineCore, entry: RecordEntry, delta: RecordState): void {
  const { pk, key, state } = entry
  const isLeaving = (field: string) =>
    isLongText(pk, { field }) && !asText(delta.f[field]![0]) && asText(state.f[field]?.[0]) !== ''
  if (pk.kind !== 'day' || !Object.keys(delta.f).some(isLeaving)) return
  emptied.delete(key)
  emptied.set(key, merge(state))
  if (emptied.size > MOST_DAYS) emptied.delete(emptied.keys().next().value!)
}

/** From where a text has come with its page. */
export function cameFrom({ table, memory }: EngineCore, { pk }: RecordEntry, data: PlannerData | undefined) {
  return (field: string, text: string): Left | undefined => {
    if (pk.kind !== 'day' || !data) return undefined
    // Where somebody else has moved the page before, what is left on the old day only follows: others have taken letters out there.
    const known = table.get(extKey(pk.bookId, SKIPPED))?.state.c.i
    const isMovedNow = (day: string) => !known?.[day] || !isAlive(known[day])
    const days = extEntries(data, SKIPPED).flatMap(([day, { to }]) => (to === pk.date && isMovedNow(day) ? [day] : []))
    const states = days.flatMap((day) => {
      const key = dayKey(pk.bookId, day)
      return [table.get(key)?.state, memory.emptied.get(key)].flatMap((state) => (state ? { day, state } : []))
    })
    return states.find(({ state }) => asText(state.f[field]?.[0]) === text)
  }
}

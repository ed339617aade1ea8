// Repeating tasks that people have taken to other days: each stays the one that its rule has for that time.
import { carryTaskId } from '../base/ids.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { isSkipped } from '../page-plan/hidden-days.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { DayKey, Task } from '../records/types.ts'
import { isStandIn, occurrenceIdOf, reachesDay, type RepeatingTask } from '../repeats/repeating-tasks.ts'

/** How far from its own day a task is still known as that of its rule. */
const NEAR_DAYS = 31

/**
 * Whether a task is what a rule has on that day: written there, in place of that one, or brought from a day that its rule or its page has left
 * since, moved or as a copy that was carried on. From a day that still repeats it, it comes on top of what repeats here.
 */
export function standsForDay(data: HasExt, day: DayKey, { id, text }: Task, rule: RepeatingTask): boolean {
  const known = id.toUpperCase()
  if (occurrenceIdOf(rule, day) === known || isStandIn(data, rule.id, day, id)) return true
  // Other words say something else, so both stay.
  if (text !== rule.text) return false
  for (let ahead = -NEAR_DAYS; ahead <= NEAR_DAYS; ahead++) {
    const own = addDaysToKey(day, ahead)
    if (reachesDay(rule, own) && !isSkipped(data, own)) continue
    let came = occurrenceIdOf(rule, own)
    for (let carried = ahead; came !== known && carried < 0; carried++) came = carryTaskId(came)
    if (came === known) return true
  }
  return false
}

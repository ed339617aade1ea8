// Drafts on their way out: small sealed changes that show on other devices long before the record is pushed.
import { parseStamp } from '../../core/sync/clock.ts'
import type { RecordKey } from '../../core/sync/keys.ts'
import { merge, type RecordState } from '../../core/sync/state.ts'
import type { EngineCore } from './core.ts'
import { bodyOf } from './group-keys.ts'
import { armPush } from './schedule.ts'

const MESSAGES = { atOnce: 20, perSecond: 20 }
const CHARACTERS = { atOnce: 196_608, perSecond: 98_304 }
const ENVELOPE_CHARACTERS = 16

/** Drafts of one record merge while they wait. */
export function queueDraft({ memory }: EngineCore, key: RecordKey, delta: RecordState): void {
  const waiting = memory.drafts.get(key)
  memory.drafts.set(key, waiting ? merge(waiting, delta) : delta)
}

export function sendDrafts(core: EngineCore): void {
  const { memory, bucket, counters, socket, group } = core
  if (!memory.drafts.size) return
  if (!core.isListenedTo || !socket || !group) return memory.drafts.clear()
  refill(core)
  const found = [...memory.drafts.keys()].filter((key) => core.table.get(key)?.foundAt !== undefined)
  for (const [key, delta] of memory.drafts) {
    if (bucket.messages < 1 || isClockAhead(core)) break
    if (found.includes(key)) continue
    // Stamped as it is sent: receivers take only rising stamps from one device.
    const q = core.table.clock.next()
    const draft = group.keys.sealDraft(bodyOf(key, delta), { gid: group.gid, from: group.deviceId, q })
    if (draft === null) {
      counters.tooLarge++
      memory.uncovered = true
      armPush(core)
    } else {
      const cost = draft.length + q.length + ENVELOPE_CHARACTERS
      if (bucket.characters < cost || !socket.sendDraft(draft, q)) break
      bucket.messages--
      bucket.characters -= cost
      counters.sent++
    }
    memory.drafts.delete(key)
  }
  if (found.length)
    core.table.flush().then(
      () => sendDrafts(core),
      () => {},
    )
  if (memory.drafts.size === found.length) return
  counters.deferred++
  if (core.hasTimers && !core.timers.has('send'))
    core.timers.set('send', core.timing.liveThrottleMs, () => sendDrafts(core))
}

/**
 * Another device's clock has pulled this one so far ahead that a start could give the same stamps again. A clock that the disk refuses
 * is kept beside the records.
 */
function isClockAhead({ table, now }: EngineCore): boolean {
  const { clock, storedClock, failing } = table
  if (failing || parseStamp(clock.last).t <= now()) return false
  return storedClock === null || clock.last >= storedClock
}

function refill(core: EngineCore): void {
  const { bucket } = core
  const now = core.now()
  const seconds = Math.max(0, now - bucket.filledAt) / 1000
  bucket.messages = Math.min(MESSAGES.atOnce, bucket.messages + seconds * MESSAGES.perSecond)
  bucket.characters = Math.min(CHARACTERS.atOnce, bucket.characters + seconds * CHARACTERS.perSecond)
  bucket.filledAt = now
}

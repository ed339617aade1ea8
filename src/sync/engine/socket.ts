// The engine's connection: keeping it up, the server's notices, and who else is there.
import type { PlainRecord } from '../../core/base/json.ts'
import { translate } from '../../core/texts/translate.ts'
import type { EngineCore } from './core.ts'
import { onDraft } from './inbox.ts'
import { doubtUnheard } from './entry.ts'
import { isSeq, type Presence, WS_CLOSE } from './protocol.ts'
import { armPush, disarmPush, firePush, kick, kickHeadPull, schedulePoll } from './schedule.ts'

const RECONNECT_MS = { first: 1000, longest: 60_000 }
const PUSH_AFTER_DEVICES_MS = 500

export function connectSocket(core: EngineCore): void {
  // A socket counts from the moment it is asked for, not only once it is open, so repeated calls
  // cannot make a second one. `dropSocket` has to clear the field before a new attempt can pass.
  if (!core.running || !core.group || core.socket) return
  core.socket = core.transport.openSocket(
    core.group,
    {
      onOpen() {
        core.isSocketOpen = true
        // Reset only by a connection that opened: attempts that fail before that go on doubling
        // the wait.
        core.reconnectMs = 0
        core.tellStatus()
        schedulePoll(core)
      },
      onMessage: (notice) => onNotice(core, notice),
      // `dropSocket` reads this time when it has to judge what was still dirty at the break.
      onHeard: () => (core.heardAt = core.now()),
      onClose: (code) => onClose(core, code),
    },
    { live: core.options.live, pings: core.hasTimers },
  )
}

/** Ends all that runs by itself. */
export function halt(core: EngineCore): void {
  // Comes first, because `connectSocket` returns once this is false: nothing set off by the steps
  // below can open a new connection.
  core.running = false
  core.timers.clearAll()
  core.memory.liveKeys.clear()
  disarmPush(core)
  dropSocket(core)
}

export function endAsRemoved(core: EngineCore): void {
  halt(core)
  core.setState('removed', translate('이 기기는 동기화 그룹에서 빠졌어요.'))
}

export function endAsGone(core: EngineCore, message = translate('동기화 그룹이 지워졌어요.')): void {
  halt(core)
  core.setState('group-gone', message)
}

function dropSocket(core: EngineCore): void {
  // Remembered before the flag is cleared, so that an attempt that never opened does not report a
  // lost connection.
  const wasOpen = core.isSocketOpen
  core.socket?.close()
  core.socket = null
  core.isSocketOpen = core.memory.isServerKnown = false
  for (const entry of core.table.where(({ dirty }) => dirty)) doubtUnheard(entry, core.heardAt)
  // Follows the clearing of socket and flag, since it tells the status itself when the presence
  // changes.
  setPresence(core, null)
  if (wasOpen) core.tellStatus()
}

function onClose(core: EngineCore, code: number): void {
  // These two endings are final. They return before the reconnect timer is set, and `halt` drops
  // the socket for them.
  if (code === WS_CLOSE.deviceRemoved) return endAsRemoved(core)
  if (code === WS_CLOSE.groupDeleted) return endAsGone(core)
  const wasOpen = core.isSocketOpen
  dropSocket(core)
  if (wasOpen) schedulePoll(core)
  // Two programs with one device's credentials would push each other out for ever.
  if (code === WS_CLOSE.replaced || !core.hasTimers) return
  // From 0 the doubling gives 0, so the first wait of 1000 ms applies. Then come 2000, 4000 and so
  // on to 32,000, and 64,000 is capped at 60,000.
  core.reconnectMs = Math.min(core.reconnectMs * 2 || RECONNECT_MS.first, RECONNECT_MS.longest)
  // The factor lies between 0.75 and 1.25, so a wait of 1000 ms becomes 750 to 1250. Devices cut
  // off together thus do not all return at the same moment.
  core.timers.set('reconnect', core.reconnectMs * (0.75 + Math.random() / 2), () => connectSocket(core))
}

function onNotice(core: EngineCore, notice: PlainRecord): void {
  const { peers, live, head, pairing } = notice
  if (notice.removed === true) endAsRemoved(core)
  else if (notice.deleted === true) endAsGone(core)
  else if ('draft' in notice) onDraft(core, notice)
  else if ('peers' in notice) {
    // A notice with unfit numbers, such as 2 peers of whom 3 are live, is dropped and the last
    // presence stays.
    if (isSeq(peers) && isSeq(live) && live <= peers) setPresence(core, { peers, live })
  } else if (typeof head === 'number') onHead(core, head)
  else if ('devices' in notice) onDevices(core)
  else if (typeof pairing === 'string')
    core.emit({ type: 'pairing', pairingId: pairing, status: String(notice.status) })
}

function onHead(core: EngineCore, head: number): void {
  // A late notice cannot lower it: 7 after 9 leaves 9.
  core.memory.highestHead = Math.max(core.memory.highestHead, head)
  if (core.state === 'offline') {
    // The server is back: there is no need to sit out a wait of minutes.
    core.retryAt = 0
    // Here the pull does not depend on the head, unlike below, where a head that is already known
    // starts nothing.
    kick(core, { pull: true, push: true })
  } else if (head > core.table.meta.head) kickHeadPull(core)
}

function onDevices(core: EngineCore): void {
  core.emit({ type: 'devices' })
  if (core.state !== 'quota') return
  // A group of several devices may get more room.
  core.retryAt = 0
  kick(core, { push: true }, PUSH_AFTER_DEVICES_MS)
}

function setPresence(core: EngineCore, presence: Presence | null): void {
  const before = core.presence
  // Null compares like a presence without numbers, so dropping a socket that had none announces
  // nothing.
  if (before?.peers === presence?.peers && before?.live === presence?.live) return
  core.presence = presence
  if (!core.isListenedTo) core.memory.drafts.clear()
  core.emit({ type: 'presence', presence })
  core.tellStatus()
  if (!core.memory.waiting) return
  // Whoever has just come has missed the drafts.
  if ((presence?.peers ?? 0) > (before?.peers ?? 0)) firePush(core)
  else armPush(core)
}

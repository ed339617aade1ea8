// When cycles run: soon after a change, when the server tells of one, now and then, and ever more rarely after failures.
import type { EngineCore, ScanHints, Wishes } from './core.ts'

const FIRST_RETRY_MS = 2000
const LONGEST_RETRY_MS = 300_000

/** Asks for a cycle. Wishes that come before it runs are joined; none runs before the wait after a failure is over. */
export function kick(core: EngineCore, { scan, pull, push, headPull }: Wishes, delayMs = 0): void {
  if (!core.running) return
  const { wishes, timers } = core
  if (scan) hintScan(core, scan)
  wishes.pull ||= pull
  wishes.push ||= push
  wishes.headPull ||= headPull
  if (!core.options.auto) return
  // A clock that was set back must not stretch the wait.
  const waitMs = Math.max(delayMs, Math.min(core.retryAt - core.now(), core.backOffMs))
  if (timers.leftMs('cycle') <= waitMs) return
  timers.set('cycle', waitMs, () => {
    // All that is asked for during a long one, such as a first import, is the work of one cycle after it.
    if (core.isCycleQueued) return
    core.isCycleQueued = true
    const { retryAt } = core
    void core.runCycle(() => {
      core.isCycleQueued = false
      // The one before it has failed: what is asked for waits as long.
      if (core.retryAt > retryAt) return {}
      const taken = core.wishes
      core.wishes = {}
      return taken
    })
  })
}

export function hintScan({ wishes }: EngineCore, hints: ScanHints): void {
  wishes.scan = hints === 'all' || wishes.scan === 'all' ? 'all' : new Set([...(wishes.scan ?? []), ...hints])
}

/** A burst of changes to one record becomes one write. */
export function requestPush(core: EngineCore): void {
  if (!core.hasTimers) return
  const now = core.now()
  core.memory.waiting = { first: core.memory.waiting?.first ?? now, last: now }
  armPush(core)
}

export function armPush(core: EngineCore): void {
  const { waiting } = core.memory
  if (!waiting || !core.hasTimers) return
  const [afterLastMs, afterFirstMs] = pushWaits(core)
  const dueAt = Math.min(waiting.last + afterLastMs, waiting.first + Math.max(afterFirstMs, afterLastMs))
  if (core.timers.dueAt('push') !== dueAt) core.timers.set('push', dueAt - core.now(), () => firePush(core))
}

/** Soon when somebody waits for the record; at leisure when nobody does, or when all have seen its drafts. */
function pushWaits({ presence, timing, memory }: EngineCore): [afterLastMs: number, afterFirstMs: number] {
  if (!presence) return [timing.unknownPushDelayMs, timing.unknownMaxWaitMs]
  if (presence.peers === 0) return [timing.alonePushDelayMs, timing.aloneMaxWaitMs]
  const isCovered = presence.live >= presence.peers
  if (isCovered && memory.uncovered) return [timing.pushDelayMs, 0]
  if (isCovered && !memory.extDrafted) return [timing.coveredPushDelayMs, 0]
  return [timing.oldPeerPushDelayMs, timing.oldPeerMaxWaitMs]
}

export function firePush(core: EngineCore): void {
  disarmPush(core)
  kick(core, { push: true })
}

export function disarmPush({ timers, memory }: EngineCore): void {
  timers.clear('push')
  memory.waiting = null
  memory.uncovered = memory.extDrafted = false
}

export function kickHeadPull(core: EngineCore): void {
  const { headPullDelayMs, minPullIntervalMs } = core.timing
  kick(core, { headPull: true }, Math.max(headPullDelayMs, leftOf(core, core.memory.lastPullAt, minPullIntervalMs)))
}

export function schedulePoll(core: EngineCore): void {
  if (!core.hasTimers) return
  core.timers.set('poll', core.isSocketOpen ? core.timing.safetyPollMs : core.timing.pollMs, () => {
    kick(core, { pull: true, push: true })
    schedulePoll(core)
  })
}

export function retryLater(core: EngineCore, waitMs?: number): void {
  core.backOffMs = waitMs ?? Math.min(Math.max(core.backOffMs * 2, FIRST_RETRY_MS), LONGEST_RETRY_MS)
  core.retryAt = core.now() + core.backOffMs
  // A cycle that was asked for meanwhile waits too.
  core.timers.clear('cycle')
  kick(core, { pull: true, push: true }, core.backOffMs)
}

/** What has been asked for since the failure no longer waits for the retry. */
export function endRetries(core: EngineCore): void {
  const isRetryAhead = core.backOffMs > 0 && core.timers.has('cycle')
  core.backOffMs = core.retryAt = 0
  if (isRetryAhead) kick(core, {})
}

/** Stores what live steps changed, a few times a second at most. */
export function scheduleLiveFlush(core: EngineCore): void {
  if (!core.running) return
  const waitMs = core.options.auto ? leftOf(core, core.lastLiveFlushAt, core.timing.liveFlushMs) : 0
  core.timers.throttle('flush', waitMs, () => {
    core.lastLiveFlushAt = core.now()
    core.table.flush().catch((error: unknown) => core.log('warn', 'live edits were not stored', error))
  })
}

/** What is left of a span that began then; never more than the span, whatever happened to the clock. */
export const leftOf = (core: EngineCore, since: number, spanMs: number): number =>
  Math.min(Math.max(since + spanMs - core.now(), 0), spanMs)

// Drafts of other devices. They show at once, but pushing them is their sender's business, unless the sender never does.
import type { PlainRecord } from '../../core/base/json.ts'
import { compareText } from '../../core/base/text.ts'
import { isStamp } from '../../core/sync/clock.ts'
import { dropBlankUpdates, stampPaths } from '../../core/sync/deltas.ts'
import { editTargetCovers, editTargetsOf } from '../../core/sync/edit-targets.ts'
import { bookKey, parseKey, type PartKey } from '../../core/sync/keys.ts'
import { dropWithoutLogs } from '../../core/sync/joint-fields.ts'
import { emptyState, isEmptyState, merge, mergeInto } from '../../core/sync/state.ts'
import { noteCarried } from './carried-tasks.ts'
import { entryOf, keepWritten } from './compare.ts'
import type { EngineCore } from './core.ts'
import type { PartEntry, RecordEntry } from './entry.ts'
import type { RecordBody } from './records.ts'
import { noteWritten } from './left-items.ts'
import { noteLost } from './lost-values.ts'
import { afterLive, showLive } from './live.ts'
import { isDeviceId } from './protocol.ts'
import { kick } from './schedule.ts'
import { writtenHere } from './written-on.ts'
import { noteOthersLines } from './others-lines.ts'

/**
 * Takes in what other devices are still typing. A message is checked and opened, its delta is
 * merged into the table and shown, and `entry.live` keeps the merged fragment with the time at
 * which each path came. A timer looks for entries whose drafts have waited too long and starts a
 * cycle; `adoptDrafts` then drops the live mark and marks the entry dirty.
 */
const DEVICES_REMEMBERED = 32
const ADOPT_CHECK_MS = 5000

export function onDraft(core: EngineCore, { draft, q, from }: PlainRecord): void {
  const { group, counters } = core
  const drop = (reason: string) => {
    counters.dropped++
    core.log('debug', `a draft was dropped (${reason})`)
  }
  if (typeof draft !== 'string' || !isStamp(q) || !isDeviceId(from)) return drop('shape')
  if (!core.options.live || !core.isLiveReady || !group) return drop('not-ready')
  if (from === group.deviceId) return drop('self')
  const seen = (core.table.meta.liveSeen ??= {})
  // Stamps of one sender have to rise: a draft with the same stamp as the last one, or an older
  // one, is dropped.
  if (q <= (seen[from] ?? '')) return drop('replay')
  let body: RecordBody
  try {
    body = group.keys.openDraft(draft, { gid: group.gid, from, q })
  } catch {
    return drop('open')
  }
  // Noted only once the draft has opened. Otherwise an unreadable message with a high stamp would
  // make the sender's real drafts count as replays.
  seen[from] = q
  const newestFirst = Object.keys(seen).sort((one, other) => compareText(seen[other]!, seen[one]!))
  // With 33 senders known, the one at index 32, whose stamp is the oldest, is forgotten. That
  // keeps the stored list from growing without end.
  for (const device of newestFirst.slice(DEVICES_REMEMBERED)) delete seen[device]
  counters.received++
  takeDraft(core, body, from)
}

function takeDraft(core: EngineCore, { k: key, s: delta }: RecordBody, from: string): void {
  const { table, memory } = core
  const known = table.get(key)
  const { bookId } = parseKey(key) as PartKey
  if (!core.takesDrafts(key) || table.get(bookKey(bookId))?.state.x || known?.blocked) return
  // The delta is trimmed in place here and in the next step, before an entry is asked for, so a
  // draft of which nothing remains leaves the table alone.
  dropBlankUpdates(delta, known?.state)
  if (known) dropWithoutLogs(known.pk, known.state, delta)
  if (isEmptyState(delta)) return
  const entry = entryOf(core, key) as PartEntry
  core.observe(delta)
  // These have to hear the delta before it is merged. `noteWritten`, for one, gathers words
  // written in removed items, which the merge drops.
  noteOthersLines(core, entry, delta)
  noteWritten(core, entry, delta)
  noteCarried(core, entry, delta)
  noteLost(core, entry, delta)
  // While the storage fails no draft is shown, and there is nothing to take back.
  const before = table.failing ? null : { state: merge(entry.state), rev: entry.rev }
  const written = writtenHere(core, entry, delta)
  if (!table.merge(entry, delta)) return afterLive(core)
  // The snapshot was taken before the merge, but is kept only when the merge took hold, so a draft
  // that changed nothing adds none.
  if (before) (entry.beforeDrafts ??= []).push(before)
  entry.apply = true
  entry.live ??= { fragment: emptyState(), times: new Map() }
  mergeInto(entry.live.fragment, delta)
  // A path that is typed in again gets a new time, so its wait starts over.
  for (const path of stampPaths(delta)) entry.live.times.set(path, core.now())
  armAdoption(core)
  keepWritten(core, entry, delta, written)
  showLive(core, entry)
  afterLive(core)
  const at = editTargetsOf(key, delta)
  const { target } = memory
  core.emit({
    type: 'remote-typing',
    from,
    at,
    editing: !!target && at.some((touched) => editTargetCovers(target, touched)),
  })
}

export function armAdoption(core: EngineCore): void {
  // One timer serves all drafted entries. It fires once and arms itself again while drafts remain,
  // which needs 'adopt' to be free again when the callback runs.
  if (!core.hasTimers || core.timers.has('adopt')) return
  core.timers.set('adopt', ADOPT_CHECK_MS, () => {
    const drafted = core.table.where(({ live }) => live)
    if (drafted.some((entry) => isDue(core, entry))) kick(core, { pull: true, push: true })
    if (drafted.length) armAdoption(core)
  })
}

/** What is overdue becomes this device's to push, with the stamps that it came with. */
export function adoptDrafts(core: EngineCore): void {
  for (const entry of core.table.where((entry) => isDue(core, entry))) {
    core.table.touch(entry, { live: undefined })
    // A removed or blocked entry loses its live mark all the same, but is not marked dirty.
    if (entry.state.x || entry.blocked) continue
    core.table.markDirty(entry)
    core.counters.adopted++
  }
}

/** Also when the clock was set back since it came: that may be by years. */
function isDue(core: EngineCore, { live }: RecordEntry): boolean {
  // One old path is enough. If `liveAdoptMs` were 10000, an entry with paths that came at 0 and
  // 8000 would be due at 10000, and the newer path would go along with it.
  return (
    live !== undefined && [...live.times.values()].some((at) => Math.abs(core.now() - at) >= core.timing.liveAdoptMs)
  )
}

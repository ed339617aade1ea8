// Edits of the open planner as they happen, before it is saved, and the field that is being typed in. No step here waits for
// anything while it changes the table, so they may run in the middle of a cycle.
import type { PlannerData } from '../../core/records/types.ts'
import { materialize } from '../../core/sync/build.ts'
import { type EditTarget, normalizeEditTarget, sameEditTarget } from '../../core/sync/edit-targets.ts'
import { cellsNow, type LineNow, placeNow } from '../../core/sync/joint-rows.ts'
import { bookKey, normalizeRecordKey, parseKey, type PartKey, type RecordKey } from '../../core/sync/keys.ts'
import { flattenPart, type Part, partOf, withOwnMembers, withParts } from '../../core/sync/planner-parts.ts'
import { sameFlat } from '../../core/sync/schema.ts'
import { showInMemory } from './apply.ts'
import { comparePart, takeLateLetters } from './compare.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry } from './entry.ts'
import { hasLeft, type LeavingLines } from './leaving-lines.ts'
import { sendDrafts } from './outbox.ts'
import { wouldVanish } from './scan.ts'
import { kick, leftOf, requestPush, scheduleLiveFlush } from './schedule.ts'

const RELEASE_MARGIN_MS = 20
/** A record that the open planner cannot take is written by a cycle, together with those that follow it. */
const APPLY_LATER_MS = 2000
/** A save waits for this many flushes at most, as drafts may keep coming, and no longer than a second. */
const FLUSHES_BEFORE_SAVE = 5
const FLUSHES_TAKE_MS = 500

/** `before` is the open planner as it was until this edit. */
export function liveEdit(core: EngineCore, edited: readonly string[], before?: PlannerData): void {
  const { memory } = core
  const keys = edited.flatMap((key) => normalizeRecordKey(key) ?? []).filter((key) => core.takesDrafts(key))
  if (memory.target && keys.includes(memory.target.key)) memory.keystroke = { target: memory.target, at: core.now() }
  if (!core.isLiveReady || !keys.length) return
  for (const key of keys) {
    if (before && !memory.liveKeys.has(key)) takeInEarlier(core, key, before)
    memory.liveKeys.add(key)
  }
  if (!core.options.auto) return liveTick(core)
  core.timers.throttle('tick', leftOf(core, core.lastTickAt, core.timing.liveThrottleMs), () => liveTick(core))
}

/** What another planner's page or window wrote here is in the file already: after a kill it would pass for newer than this edit. */
function takeInEarlier(core: EngineCore, key: RecordKey, value: PlannerData): void {
  const { table } = core
  const pk = parseKey(key) as PartKey
  const flat = flattenPart(pk, partOf(value, pk))
  const known = table.get(key)
  if (
    !isBookLive(core, pk.bookId) ||
    (known && (!known.shadow || sameFlat(pk.kind, known.shadow, flat) || wouldVanish(known, flat)))
  )
    return
  comparePart(core, key, { value, onDisk: false }, {})
}

/** A planner that is no longer open has been saved, and is left to the scan that follows. */
export function liveTick(core: EngineCore): void {
  const { host, table, memory } = core
  core.lastTickAt = core.now()
  const keys = [...memory.liveKeys]
  memory.liveKeys.clear()
  for (const key of core.isLiveReady ? keys : []) {
    const pk = parseKey(key) as PartKey
    const found = isBookLive(core, pk.bookId) && host.readOpenBook(pk.bookId)
    const known = table.get(key)
    if (!found || (known && wouldVanish(known, flattenPart(pk, partOf(found.value, pk))))) continue
    core.bumpBook(pk.bookId)
    comparePart(core, key, found, { live: true })
    const entry = table.get(key)
    if (entry?.apply) showLive(core, entry as PartEntry)
  }
  afterLive(core)
}

function isBookLive({ table, memory }: EngineCore, bookId: string): boolean {
  const own = table.get(bookKey(bookId))
  return own?.shadow !== undefined && !own.state.x && !memory.deletedHints.has(bookId)
}

export function showLive(core: EngineCore, entry: PartEntry): void {
  const { bookId } = entry.pk
  // What the engine cannot store must not reach the file: after a restart it would pass for an edit made here.
  const mayShow = !core.table.failing && !entry.state.x && isBookLive(core, bookId)
  if (mayShow && core.host.applyLive(bookId, (found) => showInMemory(core, [entry], found)))
    core.emit({ type: 'applied', books: [bookId], library: false, live: true })
  else kick(core, {}, APPLY_LATER_MS)
}

export function afterLive(core: EngineCore): void {
  for (const entry of takeLateLetters(core)) showLive(core, entry)
  if (core.memory.localChange) requestPush(core)
  core.memory.localChange = false
  if (core.table.isBehind) scheduleLiveFlush(core)
  sendDrafts(core)
  noteHeld(core)
}

/** Where lines stand now that make way, with the last letters; without those that are gone. */
export function whereNow(core: EngineCore, { key, lines }: LeavingLines): LineNow[] {
  liveTick(core)
  const entry = core.table.get(key)
  // Others may have stood where these go.
  if (entry?.apply) showLive(core, entry as PartEntry)
  const { state, shadow, lines: known } = entry ?? {}
  // The planner goes on showing them where they were, and would show them twice.
  if (core.table.failing) return []
  return lines.flatMap((from) => {
    const at = state && shadow ? placeNow(state, from, { flat: shadow, known }) : null
    const line = { ...from, at: at ?? from.at }
    return line.at === from.at ? [] : [{ from, line, cells: cellsNow(state!, line) }]
  })
}

/** The caret is with its line, or somewhere else: the old places are the others' now. */
export function standAside(core: EngineCore): void {
  const { leaving } = core.memory
  const entry = leaving && core.table.get(leaving.key)
  // What went along is no line that has yet to leave.
  if (entry) liveTick(core)
  core.memory.leaving = null
  if (!entry) return
  entry.apply = true
  showLive(core, entry as PartEntry)
  afterLive(core)
}

/** Before a save, so that the file never holds what the engine has not stored. */
export async function flushLive(core: EngineCore): Promise<void> {
  let stop: ReturnType<typeof setTimeout>
  const late = new Promise<'late'>((resolve) => {
    stop = setTimeout(resolve, FLUSHES_TAKE_MS, 'late')
  })
  const flushing = flushWhatComes(core)
  try {
    if ((await Promise.race([flushing, late])) === 'late') await core.table.keepMeanwhile()
  } finally {
    clearTimeout(stop!)
  }
}

async function flushWhatComes(core: EngineCore): Promise<void> {
  for (let flushes = 0; flushes < FLUSHES_BEFORE_SAVE; flushes++) {
    liveTick(core)
    try {
      await core.table.flush()
    } catch (error) {
      // What the database refuses is kept beside it. What came meanwhile is not yet.
      if (core.table.hasNews && flushes < FLUSHES_BEFORE_SAVE - 1) continue
      takeBackDrafts(core)
      throw error
    }
    if (!isStorageBehind(core)) return
  }
}

/** The planner is saved all the same. Drafts leave it until they are stored: after a restart they would pass for edits made here. */
function takeBackDrafts(core: EngineCore): void {
  const { host, table } = core
  liveTick(core)
  for (const entry of [...table.ahead].filter(isPartEntry)) {
    const { pk } = entry
    // A field that is held shows neither state, and is being typed in.
    if (!entry.beforeDrafts?.length || entry.held || !isBookLive(core, pk.bookId)) continue
    host.applyLive(pk.bookId, (found) => {
      const { value } = found
      // What another window wrote into it was told to nobody.
      comparePart(core, entry.key, found, { live: true })
      const before = entry.beforeDrafts?.[0]
      if (!before) return value
      const current = partOf(value, pk)
      const part = withOwnMembers(pk, materialize(pk, before.state) as Part, current)
      const flat = flattenPart(pk, part)
      if (sameFlat(pk.kind, flat, flattenPart(pk, current))) return value
      table.moveShadow(entry, flat, false)
      entry.apply = true
      core.bumpBook(pk.bookId)
      kick(core, {}, APPLY_LATER_MS)
      return withParts(value, [[pk, part]])
    })
  }
}

export const isStorageBehind = ({ memory, table }: EngineCore): boolean => memory.liveKeys.size > 0 || table.isBehind

/** The open planner is about to be written as it is now. Later edits may be stored here before that write has ended. */
export function noteSaving(core: EngineCore, bookId: string, value: PlannerData): void {
  const { table } = core
  if (!table.meta.imported || core.memory.isMeeting || !isBookLive(core, bookId)) return
  core.bumpBook(bookId)
  for (const entry of aheadOf(core, bookId)) {
    const flat = flattenPart(entry.pk, partOf(value, entry.pk))
    // A record that is about to get its first value, or may have lost all it had, is the cycle's to decide.
    if (!entry.shadow || wouldVanish(entry, flat)) continue
    // Letters that came since the last flush are in the file before they are stored.
    comparePart(core, entry.key, { value, onDisk: false }, {})
    table.expect(entry, flat)
  }
  afterLive(core)
}

/** The file holds this now, and none of the earlier values any more. */
export function noteSaved(core: EngineCore, bookId: string, data: PlannerData): void {
  for (const entry of aheadOf(core, bookId)) {
    const { pk, shadow, pend, unsure, apply } = entry
    if (unsure || !shadow) continue
    const flat = flattenPart(pk, partOf(data, pk))
    const at = pend!.findIndex((known) => known && sameFlat(pk.kind, known, flat))
    if (!apply && sameFlat(pk.kind, shadow, flat)) core.table.moveShadow(entry, shadow, true)
    else if (at > 0) core.table.touch(entry, { pend: pend!.slice(at) })
  }
  scheduleLiveFlush(core)
}

const aheadOf = ({ table }: EngineCore, bookId: string): PartEntry[] =>
  [...table.ahead].filter(isPartEntry).filter(({ pk }) => pk.bookId === bookId)

export function setEditing(core: EngineCore, given: EditTarget | null): void {
  const { memory } = core
  const normal = normalizeEditTarget(given)
  const target = normal && core.takesDrafts(normal.key) ? normal : null
  const before = memory.target
  if (sameEditTarget(before, target)) return
  memory.target = target
  if (hasLeft(core)) core.emit({ type: 'makes-way', from: { ...memory.leaving!, written: null } })
  if (before) releaseHeld(core, before.key)
  noteHeld(core)
}

/** Tells when the field begins or ceases to hold back another device's text, and sees to its release. */
export function noteHeld(core: EngineCore): void {
  const { memory, table, timers } = core
  const held = memory.target && table.get(memory.target.key)?.held ? memory.target : null
  if (!held || core.protectedForMs === 0) timers.clear('release')
  else if (core.hasTimers && !timers.has('release'))
    timers.set('release', core.protectedForMs + RELEASE_MARGIN_MS, () => {
      if (core.protectedForMs === 0) releaseHeld(core, held.key)
      noteHeld(core)
    })
  if (sameEditTarget(held, memory.heldTarget)) return
  memory.heldTarget = held
  core.emit({ type: 'held', at: held })
}

function releaseHeld(core: EngineCore, key: RecordKey): void {
  const entry = core.table.get(key)
  if (!entry?.held) return
  core.table.touch(entry, { held: false, apply: true })
  core.memory.liveKeys.add(key)
  liveTick(core)
  if (entry.apply) kick(core, {})
}

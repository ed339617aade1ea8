// One record against the planner: what differs from its shadow is an edit, and what differs from its state is still to be shown.
import { defaultPrefs } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { buildBook, buildLib, materialize } from '../../core/sync/build.ts'
import { type StampSource, ZeroClock } from '../../core/sync/clock.ts'
import { liftDelta } from '../../core/sync/deltas.ts'
import { diffFlat } from '../../core/sync/diff.ts'
import { protectedState } from '../../core/sync/edit-targets.ts'
import { flattenBook, flattenLib, flattenPrefs } from '../../core/sync/flatten.ts'
import { shareEdit } from '../../core/sync/joint-fields.ts'
import { shareRows } from '../../core/sync/joint-rows.ts'
import { bookKey, parseKey, type PartKey, type RecordKey, type RecordKind } from '../../core/sync/keys.ts'
import { isWrittenCell } from '../../core/sync/list-lines.ts'
import { madeFrom, nearestOf } from '../../core/sync/made-from.ts'
import { flattenPart, type Part, partOf, withOwnMembers } from '../../core/sync/planner-parts.ts'
import { EMPTY_FLAT, type FlatValue, sameFlat } from '../../core/sync/schema.ts'
import {
  bareTable,
  emptyState,
  isAlive,
  isEmptyState,
  itemsOf,
  mergeInto,
  type RecordState,
} from '../../core/sync/state.ts'
import { isAmount, isLine, isLongText } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import { isPartEntry, type PartEntry, type RecordEntry } from './entry.ts'
import { queueDraft } from './outbox.ts'
import { requestPush } from './schedule.ts'
import type { Found } from './types.ts'
import { carriedWords, noteOwnMarks } from './carried-tasks.ts'
import { noteLeaving, withLeaving } from './leaving-lines.ts'
import { lateWords, noteRemovals } from './left-items.ts'
import { arrivals, notePlaced, originIn } from './moved-lines.ts'
import { cameFrom, noteTextsLeaving } from './moved-texts.ts'
import { inOneHome } from './one-home.ts'
import { firstStamp, keepWrittenOn, type Written } from './written-on.ts'

export interface Comparing {
  readonly onDisk: boolean
  /** The edit was seen being made. */
  readonly live?: boolean
  /** Of the first import: "real" founds the group's values, "zero" yields to them. */
  readonly importing?: 'real' | ZeroClock
  /** The planner that the part is of. */
  readonly data?: PlannerData
}

export function comparePart(
  core: EngineCore,
  key: RecordKey,
  found: Found<PlannerData>,
  how: Omit<Comparing, 'onDisk'>,
): void {
  const pk = (core.table.get(key)?.pk ?? parseKey(key)) as PartKey
  const part = partOf(found.value, pk)
  compare(core, key, flattenPart(pk, part), { ...how, onDisk: found.onDisk, data: found.value }, part)
}

export function compare(core: EngineCore, key: RecordKey, flat: FlatValue, how: Comparing, part?: Part): void {
  let entry = core.table.get(key)
  if (!entry) {
    // What holds nothing but defaults needs no record.
    const { kind } = parseKey(key)!
    if (sameFlat(kind, blankOf(kind), flat)) return
    entry = Object.assign(core.table.entry(key), { shadow: blankOf(kind) })
  }
  if (absorb(core, entry, flat, how)) reconcile(core, entry, flat, part)
}

const DEFAULT_PREFS = flattenPrefs(defaultPrefs())
export const blankOf = (kind: RecordKind): FlatValue => (kind === 'prefs' ? DEFAULT_PREFS : EMPTY_FLAT)

/** For what another device has written. A record that is new here was nowhere when the planner was looked at: what it has there by now is an edit. */
export function entryOf({ table }: EngineCore, key: RecordKey): RecordEntry {
  const isNew = !table.get(key)
  const entry = table.entry(key)
  if (isNew && isPartEntry(entry) && table.get(bookKey(entry.pk.bookId))?.shadow) entry.shadow = blankOf(entry.pk.kind)
  return entry
}

/** Takes the planner's value into the state. False when it is just what it was known to be. */
export function absorb(core: EngineCore, entry: RecordEntry, flat: FlatValue, how: Comparing): boolean {
  const { table, memory } = core
  const { kind } = entry.pk
  if (entry.state.x) {
    if (core.mayBeDeleted(entry)) return false
    table.touch(entry, { state: emptyState(), shadow: blankOf(kind), pend: undefined, unsure: false })
  }
  const wasUnsure = entry.unsure
  if (wasUnsure) chooseShadow(core, entry, flat)
  const { shadow, texts: known = [] } = entry
  if (shadow && sameFlat(kind, shadow, flat)) {
    // From now on it is known by identity.
    entry.shadow = flat
    if (how.onDisk && entry.pend) table.moveShadow(entry, flat, true)
    return wasUnsure
  }
  const clock = clockFor(core, shadow, how)
  const isOwnClock = clock === table.clock
  const mayCome = isOwnClock && !how.importing
  const come = shadow && mayCome ? arrivals(core, entry, { ...how, base: shadow, flat }) : undefined
  const hasCome = come !== undefined && !isEmptyState(come.delta)
  if (hasCome) takeEdit(core, entry, come.delta)
  const base = come?.base ?? shadow
  const written = memory.target?.key === entry.key ? memory.target : null
  const origin = how.importing ? undefined : originIn(core, entry, how.data)
  const seed = how.importing === 'real'
  const takesWords = (coll: string, item: string, field: string) =>
    [isLine, isLongText, isAmount].some((isText) => isText(entry.pk, { coll, item, field }, entry.state)) ||
    (entry.pk.kind === 'ext' && isWrittenCell(entry.pk.ns, item, field))
  const delta = diffFlat(kind, base, flat, clock, { state: entry.state, seed, written, takesWords, origin })
  table.moveShadow(entry, flat, how.onDisk)
  // What nobody told of, such as an edit from another window, may have been saved since.
  if (!how.onDisk && !how.live) table.expect(entry, flat)
  if (hasCome && !how.live) entry.foundAt = entry.rev
  if (isEmptyState(delta)) return true

  if (isOwnClock && base && !entry.apply && !wasUnsure) keepRows(delta, entry.state, flat, clock)
  if (isOwnClock) {
    liftDelta(delta, entry.state, table.clock.node)
    const { node } = table.clock
    const edited = { base: base ?? flatOf(entry), known: entry.lines, run: memory.run, node }
    if (!how.importing) shareRows(entry.pk, entry.state, delta, edited)
    // What was never looked at is no edit: it would double what others know of the same text.
    if (base) {
      const run = { run: memory.run, isApart: !core.isListenedTo, unheard: entry.unheard }
      const edited = { base, known, came: cameFrom(core, entry, how.data), ...run }
      table.noteTexts(entry, entry.texts, shareEdit(entry.pk, entry.state, delta, edited))
      noteTextsLeaving(core, entry, delta)
    }
    if (base) noteRemovals(core, entry, delta, { shown: base, data: how.data })
    noteOwnMarks(core, entry, delta)
  }
  takeEdit(core, entry, delta, isOwnClock)
  if (isOwnClock && !how.importing) noteLeaving(core, entry, delta)
  if (!how.live) entry.foundAt = entry.rev
  return true
}

export function takeEdit(core: EngineCore, entry: RecordEntry, delta: RecordState, isOwnClock = true): void {
  if (isOwnClock && !core.isListenedTo) entry.unheard ??= firstStamp(delta)
  notePlaced(core, entry, delta)
  core.table.take(entry, delta)
  keepBesideDrafts(entry, delta)
  core.table.markDirty(entry)
  core.memory.localChange = true
  if (isOwnClock && core.isListenedTo && core.takesDrafts(entry.key)) {
    queueDraft(core, entry.key, delta)
    core.memory.extDrafted ||= entry.pk.kind === 'ext'
  } else core.memory.uncovered = true
}

/** After another device's write: what was just written here may not have been known there. */
export function keepWritten(core: EngineCore, entry: RecordEntry, theirs: RecordState, written: Written): void {
  for (const delta of keepWrittenOn(core, entry, written)) {
    takeEdit(core, entry, delta)
    entry.apply = true
    requestPush(core)
  }
  noteLeaving(core, entry, theirs)
}

/** Answers the records that such letters went into. */
export function takeLateLetters(core: EngineCore, isAllRead = false): readonly PartEntry[] {
  const taken = new Set<PartEntry>()
  const take = ([entry, delta]: [PartEntry, RecordState]) => {
    if (isEmptyState(delta)) return
    takeEdit(core, entry, delta)
    entry.apply = true
    taken.add(entry)
  }
  for (const edit of lateWords(core, isAllRead)) take(edit)
  carriedWords(core, isAllRead).forEach(take)
  if (isAllRead) for (const edit of inOneHome(core)) take(edit)
  return [...taken]
}

/** What is written into an item that only a draft has brought would go with that draft, so it can no longer be taken back. */
function keepBesideDrafts(entry: RecordEntry, delta: RecordState): void {
  entry.beforeDrafts &&= entry.beforeDrafts.filter(({ state }) => {
    mergeInto(state, delta)
    return [...itemsOf(delta)].every(
      ([coll, id]) => isAlive(state.c[coll]![id]!) === isAlive(entry.state.c[coll]![id]!),
    )
  })
}

/** A value that was never looked at, and that nobody was seen writing, may be any age: it only fills in what the group lacks. */
function clockFor(
  { table: { clock } }: EngineCore,
  base: FlatValue | undefined,
  { importing, live }: Comparing,
): StampSource {
  if (importing instanceof ZeroClock) return importing
  return base || live ? clock : new ZeroClock(clock.node)
}

/** What the planner's value was made from, of those that may have reached the file. */
export function chooseShadow({ table }: EngineCore, entry: RecordEntry, flat: FlatValue): void {
  if (entry.shadow) table.expect(entry, entry.shadow)
  const { kind } = entry.pk
  const candidates = entry.pend ?? [entry.shadow ?? null]
  const known = candidates.map((value) => value ?? blankOf(kind))
  const isUnseen = candidates[known.indexOf(nearestOf(kind, known, flat))] === null
  table.touch(entry, { shadow: isUnseen ? undefined : madeFrom(kind, known, flat), unsure: false })
}

/** A task that had to make way on its row stands elsewhere only by the rules. Once the tasks are edited, it is to stay there. */
function keepRows(delta: RecordState, state: RecordState, flat: FlatValue, clock: StampSource): void {
  const changed = delta.c.tasks
  if (!changed) return
  for (const { id, f } of flat.c.tasks ?? []) {
    const known = state.c.tasks?.[id]
    if (known && isAlive(known) && known.f.row?.[0] !== f.row)
      (changed[id] ??= { a: '', f: bareTable() }).f.row ??= [f.row, clock.next()]
  }
}

/** Marks the record when the planner does not show what its state holds. */
export function reconcile(core: EngineCore, entry: RecordEntry, flat: FlatValue, part?: Part): void {
  if (entry.apply || entry.state.x) return
  const shown = isPartEntry(entry) ? flattenPart(entry.pk, partToShow(core, entry, part)) : flatToShow(entry)
  if (shown && !sameFlat(entry.pk.kind, shown, flat)) core.table.touch(entry, { apply: true })
}

/** Of a planner's own record or the shared settings; nothing while it cannot be built. */
export function flatToShow({ pk, state }: RecordEntry): FlatValue | undefined {
  if (pk.kind === 'lib') return flattenLib(buildLib(state))
  const book = buildBook(pk.bookId, state)
  return typeof book === 'object' ? flattenBook(book) : undefined
}

/** The part as the state has it, but for the field that is being written in. `built` spares building it again. */
export function partToShow(core: EngineCore, entry: PartEntry, current: Part, built?: { readonly part: Part }): Part {
  const { key, pk } = entry
  const { target } = core.memory
  const isTyping = core.protectedForMs > 0
  const shown = flattenPart(pk, current)
  const now = withLeaving(core, entry, shown)
  const state = target?.key === key ? protectedState(now, pk.kind, target, shown, isTyping) : now
  const held = state !== now
  if (held !== entry.held) core.table.touch(entry, { held })
  return withOwnMembers(pk, built && state === entry.state ? built.part : (materialize(pk, state) as Part), current)
}

const flatOf = ({ pk, state }: RecordEntry): FlatValue =>
  pk.kind === 'ext' ? flattenPart(pk, materialize(pk, state) as Part) : EMPTY_FLAT

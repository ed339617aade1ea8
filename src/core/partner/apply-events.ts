// Writes the person's study at a partner into the planner: marks, painted cells and times. What the person changed is never touched.
import { type Draft, settled } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { isDayKey } from '../calendar/day-key.ts'
import { editDayRecord } from '../edits/day.ts'
import { effectivePens } from '../pens/pens.ts'
import { EMPTY_SLOT } from '../records/day.ts'
import { extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import type { DayKey, PlannerDraft, Task } from '../records/types.ts'
import { MARK } from '../tasks/marks.ts'
import { PARTNER_ITEMS } from '../tasks/partner-locks.ts'
import { timeLogEntryOf, timeLogKey, timeLogNamespaceOf } from '../time-log/time-log.ts'
import { signedTitle } from './day-words.ts'
import { eventCells, isStamp, localDayOf, type PartnerEvent, type Span, spanTimeRange } from './events.ts'
import { EVENT_ITEM, partnerBookId, taskIdOfItem } from './ids.ts'
import { partnerLinkOf } from './link.ts'
import { isPartnerMark, PARTNER_MARKS, type PartnerMark } from './marks.ts'
import { kindCategory } from './pens.ts'
import { TaskFinder } from './task-finder.ts'

/**
 * An event of any other kind or status is skipped before its key is marked, so it leaves nothing
 * behind.
 */
const KINDS = ['lecture', 'quiz', 'other']
const STATUSES = ['completed', 'progress', 'reverted']

/**
 * What all events of one call share. The finder and the pens come from the planner as it stood
 * before the first event, so whatever an event adds has to be told to the finder for the next
 * ones.
 */
interface Batch {
  readonly data: PlannerDraft
  readonly book: string
  readonly finder: TaskFinder
  readonly pens: ReadonlySet<number>
  readonly tzMin: number
}

/** One event with what its key left before, and what it leaves now. */
interface Step {
  readonly event: PartnerEvent
  readonly last: Partial<PartnerMark>
  readonly next: PartnerMark
}

/** Whether any of them was new. `tzMin` is how far local time is ahead of UTC. */
export function applyPartnerEvents(data: PlannerDraft, events: readonly PartnerEvent[], tzMin: number): boolean {
  const before = settled(data)
  const link = partnerLinkOf(before)
  if (!link) return false
  const pens = new Set(effectivePens(before).map(({ id }) => id))
  const batch = { data, book: partnerBookId(link.c), finder: new TaskFinder(before), pens, tzMin }
  let changed = false
  for (const event of events) {
    if (!KINDS.includes(event.kind) || !STATUSES.includes(event.status)) continue
    const stored = settled(extRecord(data, PARTNER_MARKS, event.key))
    const last = isPartnerMark(stored) ? stored : null
    // Stamps have one fixed form in UTC, so comparing them as texts compares times. A repeat has
    // the same time and an older state that comes late has a smaller one: both are skipped, and
    // applying the same events again changes nothing.
    if (last && event.at <= last.at) continue
    // The new mark starts almost empty and replaces the old one whole. What must outlive this
    // event, such as cells, spans and `done`, is carried over from `last` by the steps that
    // follow; a reverted event carries none of these over.
    applyEvent(batch, { event, last: last ?? {}, next: { s: event.status, at: event.at, pm: false } })
    changed = true
  }
  return changed
}

/**
 * The order matters: the task is found or made first, the steps between fill `next`, and only then
 * is it stored. noteSpans has to run before writeTime, which reads `next.ss`.
 */
function applyEvent(batch: Batch, step: Step): void {
  const { data, finder } = batch
  const { event, last, next } = step
  const id = taskOfEvent(batch, step)
  const day = id === undefined ? undefined : finder.dayOf(id)
  // Taken from the draft, because markTask and takeBack assign to it directly.
  const task = day === undefined ? undefined : data.days[day]?.tasks.find((other) => other.id === id)
  if (id !== undefined) next.t = id
  if (event.status === 'reverted') takeBack(data, task, last)
  else {
    markTask(task, step, id === undefined ? undefined : finder.itemOf(id)?.n)
    paintCells(batch, step, task?.cat)
    noteSpans(step)
  }
  // This runs for a reverted event too: its `next` has no spans, so the time that the partner
  // wrote is removed.
  if (task) writeTime(batch, step, day!, task.id)
  extSet(data, PARTNER_MARKS, event.key, next)
  finder.noteMark(event.key, next)
}

/** An event that belongs to no task gets one of its own. */
function taskOfEvent({ data, book, finder, tzMin }: Batch, { event, last }: Step): string | undefined {
  const key = EVENT_ITEM + event.key
  // In order of preference: the task that this key had before, the task of the plan's item, and
  // one made for this event earlier. Only when none of them names a task is the title tried.
  const named = [last, extRecord(data, PARTNER_ITEMS, event.itemId ?? ''), extRecord(data, PARTNER_ITEMS, key)]
  // Without a date the local day of the start counts: 16:30 UTC with a `tzMin` of 540 is 01:30 on
  // the next day.
  const day = event.date ?? (event.startedAt && localDayOf(event.startedAt, tzMin))
  const found =
    named.map((record) => record?.t).find((t) => typeof t === 'string') ??
    (event.title === undefined ? undefined : finder.byTitle(event.title, day))
  if (found !== undefined || event.status === 'reverted' || !isDayKey(day)) return found
  // The id follows from the planner's id and the event's key, so two devices that apply the same
  // event make one and the same task.
  const task = taskIdOfItem(book, key)
  const text = signedTitle(event.kind, event.title ?? '')
  appendTask(data, day, { id: task, text, mark: MARK.none })
  extSet(data, PARTNER_ITEMS, key, { t: task, d: day, ty: event.kind, auto: true })
  finder.noteTask({ key, task, day, text })
  return task
}

export function appendTask(data: PlannerDraft, day: DayKey, task: Task): void {
  // The row is set last and replaces any that the task brought along. It is one more than that of
  // the last task in the list: 5 after 4, and 0 on an empty day.
  editDayRecord(data, day, ({ tasks }) => tasks.push({ ...task, row: (tasks.at(-1)?.row ?? -1) + 1 }))
}

/**
 * Once the person has chosen another mark it differs from `mk`, and the partner has no more say
 * over it.
 */
const stillPartners = (task: Task, { pm, mk }: Partial<PartnerMark>) => pm === true && task.mark === mk

function takeBack(data: PlannerDraft, task: Draft<Task> | undefined, last: Partial<PartnerMark>): void {
  // Progress is reset only where the partner had set it too.
  if (task && stillPartners(task, last)) Object.assign(task, { mark: MARK.none }, last.pr && { pr: -1 })
  for (const cell of cellsOf(last)) {
    const [day, slot] = cell.split('/') as [DayKey, string]
    // A cell is cleared only while it holds the pen recorded for it: "day/57" with pen 3 stays if
    // slot 57 now holds 4.
    if (isDayKey(day) && last.cat !== undefined && data.days[day]?.slots[Number(slot)] === last.cat)
      editDayRecord(data, day, ({ slots }) => (slots[Number(slot)] = EMPTY_SLOT))
  }
}

export const cellsOf = ({ c }: { readonly c?: unknown }): string[] =>
  Array.isArray(c) ? c.filter((cell) => typeof cell === 'string') : []

function markTask(task: Draft<Task> | undefined, { event, last, next }: Step, itemCount: unknown): void {
  // The event's own count goes before the item's. Zero is passed over, so the division below never
  // has it as divisor.
  const planned = [event.planned, itemCount].find((count): count is number => typeof count === 'number' && count > 0)
  const solved = event.kind === 'quiz' && (event.solved ?? -1) >= 0 ? event.solved : undefined
  if (solved !== undefined) Object.assign(next, { sv: solved }, planned && { pl: planned })
  // Rounded down, so that 199 of 200 gives 99 and not yet 100; 5 of 4 is held at 100.
  const progress = task && solved !== undefined && planned ? Math.min(100, Math.floor((100 * solved) / planned)) : null
  // Where there are counts they outweigh the status: a quiz reported as completed with 7 of 10
  // solved gives 70 and only a partial mark.
  const complete = progress === null ? event.status === 'completed' : progress === 100
  const completeBefore = last.done === true || last.s === 'completed'
  if (complete || completeBefore) next.done = true
  if (!task) return
  // The claim on the mark moves to the new record. Without it stillPartners would fail, and a
  // later revert could not take the mark back.
  if (completeBefore && !complete) {
    // Going through it once more does not undo that it was done.
    for (const name of ['pm', 'mk', 'pr', 'sv', 'pl'] as const)
      if (last[name] !== undefined) Object.assign(next, { [name]: last[name] })
  } else if (task.mark === MARK.none || stillPartners(task, last)) {
    // Reached only with an empty mark or the partner's own. With a mark of the person's, `pm`
    // stays false and a revert leaves the task's mark alone.
    task.mark = complete ? MARK.done : MARK.partial
    Object.assign(next, { pm: true, mk: task.mark }, progress !== null && { pr: true })
    if (progress !== null) task.pr = progress
  }
}

/**
 * Without both ends, or with an end not after its start, the event adds neither cells nor time.
 */
const spanOf = ({ startedAt, endedAt }: PartnerEvent): Span | null =>
  startedAt && endedAt && endedAt > startedAt ? [startedAt, endedAt] : null

function paintCells({ data, pens, tzMin }: Batch, { event, last, next }: Step, ownPen: number | undefined): void {
  const { kind } = event
  const span = spanOf(event)
  const painted: string[] = []
  let pen: number | null = null
  if (span && (kind === 'lecture' || kind === 'quiz'))
    for (const { date, slot } of eventCells(span, tzMin)) {
      // The task's own pen is used if it was among the planner's pens, else the one for the kind.
      // It is looked for only once there is a cell to paint.
      pen ??= ownPen !== undefined && pens.has(ownPen) ? ownPen : kindCategory(data, kind)
      // A day without a record counts as empty. Cells that hold anything are passed over, which
      // also keeps a repeated span from listing its cells twice.
      if (pen === null || !isDayKey(date) || (data.days[date]?.slots[slot] ?? EMPTY_SLOT) !== EMPTY_SLOT) continue
      editDayRecord(data, date, ({ slots }) => (slots[slot] = pen!))
      painted.push(`${date}/${slot}`)
    }
  // One mark has one pen for all its cells, and takeBack compares each cell with it. If the pen
  // has changed, the list therefore begins anew with the cells just painted.
  const cat = painted.length ? pen! : last.cat
  const c = [...(cat === last.cat ? cellsOf(last) : []), ...painted]
  if (c.length && cat !== undefined) Object.assign(next, { c, cat })
}

/**
 * Spans add up over the events of one key, so a quiz done in two sittings keeps both. The filter
 * gives a new array, and the push does not touch `last`.
 */
function noteSpans({ event, last, next }: Step): void {
  const isSpan = (span: unknown) => Array.isArray(span) && span.length === 2 && span.every(isStamp)
  const spans: Span[] = Array.isArray(last.ss) ? last.ss.filter(isSpan) : []
  const span = spanOf(event)
  if (span && !spans.some((other) => sameJson(other, span))) spans.push(span)
  if (spans.length) next.ss = spans
}

function writeTime({ data, tzMin }: Batch, { last, next }: Step, day: DayKey, task: string): void {
  const written = timeLogEntryOf(data, day, task)
  // An entry that differs from what was last written is the person's. Returning leaves `next.tm`
  // unset, so later events will not match it either.
  if (written && !sameJson(written, last.tm)) return
  const [ns, key] = [timeLogNamespaceOf(day), timeLogKey(day, task)]
  // Local spans of 09:00 to 09:20 and 13:00 to 13:30 fill five cells, which gives 540 to 590.
  const range = spanTimeRange(next.ss ?? [], tzMin)
  if (!range) return extRemove(data, ns, key)
  next.tm = range
  // Other fields of the record are kept; only the range is replaced.
  if (!sameJson(written, range)) extSet(data, ns, key, { ...settled(extRecord(data, ns, key)), ...range })
}

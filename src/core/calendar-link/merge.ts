// One pass that brings linked tasks and their events into step. It touches neither: it answers what is to be done on each side.
import { groupBy } from '../base/lists.ts'
import { compareText } from '../base/text.ts'
import type { DayKey } from '../records/types.ts'
import {
  type CalendarEvent,
  calendarLinkId,
  calendarMarkOf,
  type DeviceOp,
  eventEndDay,
  eventFingerprint,
  eventKey,
  eventTimeText,
  linkEventMark,
  linkNoteLine,
  otherSource,
} from './events.ts'
import { type CalendarLink, isLiveLink } from './links.ts'
import type { CalendarLinks, LinkedTask, LinkedTasks } from './records.ts'

/** What is missing counts as deleted only after this time: an undo may bring it back, or it is on its way between two places. */
export const MISSING_MS = 60_000
const FEWEST_FOR_MASS_VANISH = 3

export type PlannerOp = { readonly link: string } & (
  | { readonly op: 'markUnlinked' | 'removeTask' }
  | { readonly op: 'setTask' | 'importTask'; readonly title: string; readonly day: DayKey; readonly label: string }
)

export interface DeleteQuestion {
  readonly link: string
  readonly eid: string
  readonly title: string
}

export interface CalendarLogEntry {
  readonly at: number
  /** Empty when it is about a whole calendar. */
  readonly link: string
  readonly what:
    | 'massVanishSkipped'
    | 'duplicateRemoved'
    | 'taskDeleted'
    | 'calendarDeleted'
    | 'taskWon'
    | 'eventWon'
    | 'twinMerged'
  /** The text that gave way. */
  readonly lost?: string
}

type StampedTask = LinkedTask & { readonly changedMs?: number }

export interface MergeInput {
  readonly links: CalendarLinks
  readonly tasks: ReadonlyMap<string, StampedTask>
  readonly events: readonly CalendarEvent[]
  /** The days that were read, both included. */
  readonly from: DayKey
  readonly to: DayKey
  readonly now: number
  /** Calendars: those that were read without failure, that may be imported, and whose lease this device holds. */
  readonly readable: readonly string[]
  readonly confirmed: readonly string[]
  readonly held: readonly string[]
  readonly writeTo: string | null
  /** When something was first missed: an event under its link's id, a task under "t:" and that. */
  readonly missing: ReadonlyMap<string, number>
}

export interface MergeResult {
  readonly links: Map<string, CalendarLink>
  readonly deviceOps: DeviceOp[]
  readonly plannerOps: PlannerOp[]
  readonly questions: DeleteQuestion[]
  readonly log: CalendarLogEntry[]
  readonly missing: Map<string, number>
}

interface Pass {
  readonly input: MergeInput
  readonly out: MergeResult
  note(link: string, what: CalendarLogEntry['what'], lost?: string): void
}

export function mergeCalendarEvents(input: MergeInput): MergeResult {
  const out: MergeResult = {
    links: new Map(),
    deviceOps: [],
    plannerOps: [],
    questions: [],
    log: [],
    missing: new Map(),
  }
  const note: Pass['note'] = (link, what, lost) =>
    void out.log.push({ at: input.now, link, what, ...(lost !== undefined && { lost }) })
  const pass = { input, out, note }

  const sorted = input.events.toSorted((a, b) => compareText(a.eid, b.eid))
  const byMark = groupBy(sorted, calendarMarkOf)
  const unmarked = byMark.get(null) ?? []
  const byKey = groupBy(unmarked, eventKey)
  const linked = [...input.links.values()]
    .sort((a, b) => compareText(a.id, b.id))
    .map((link) => ({ link, events: byMark.get(link.id) ?? byKey.get(link.key) ?? [] }))

  // A calendar that has lost half of its events at once is more likely to be loading than to have been cleared.
  const doubtful = new Set<string>()
  const expected = linked.filter(({ link }) => link.st === 'on' && inWindow(input, link.d))
  for (const [source, all] of groupBy(expected, ({ link }) => link.src)) {
    if (all.length < FEWEST_FOR_MASS_VANISH || all.filter(({ events }) => !events.length).length * 2 < all.length)
      continue
    doubtful.add(source)
    note('', 'massVanishSkipped')
  }

  for (const { link, events } of linked) out.links.set(link.id, reconcile(pass, link, events, doubtful.has(link.src)))

  const seen = new Set(linked.flatMap(({ events }) => events.map(({ eid }) => eid)))
  const known = linked.flatMap(({ events }) => events.slice(0, 1))
  const fresh = [...byKey].sort(([a], [b]) => compareText(a, b)).flatMap(([, events]) => events)
  importEvents(
    pass,
    fresh.filter(({ eid }) => !seen.has(eid)),
    known,
  )
  return out
}

const inWindow = ({ from, to }: MergeInput, day: DayKey) => day >= from && day <= to

/** Answers the link as it is afterwards. */
function reconcile(pass: Pass, link: CalendarLink, events: readonly CalendarEvent[], doubtful: boolean): CalendarLink {
  const { input, out, note } = pass
  const mayWrite = input.held.includes(link.src) || (link.st === 'new' && input.writeTo !== null)
  if (!isLiveLink(link) || !mayWrite) return link
  const [event, ...extra] = events
  // When a sent event is made to repeat, every instance carries its mark.
  for (const { eid } of link.own ? extra.filter(({ recurring }) => !recurring) : []) {
    out.deviceOps.push({ op: 'remove', link: link.id, eid, why: 'duplicate' })
    note(link.id, 'duplicateRemoved')
  }
  const task = input.tasks.get(link.id)
  if (!task) return withoutTask(pass, link, event)
  // It is being rubbed out. Passed on, the blank would cost the event its title before anybody was asked.
  if (!task.text.trim() && task.text !== link.t) return link
  return event ? withBoth(pass, link, task, event) : withoutEvent(pass, link, task, doubtful)
}

function isMissingForGood({ input, out }: Pass, key: string): boolean {
  const since = input.missing.get(key) ?? input.now
  if (input.now - since >= MISSING_MS) return true
  out.missing.set(key, since)
  return false
}

function withoutTask(pass: Pass, link: CalendarLink, event: CalendarEvent | undefined): CalendarLink {
  if (!isMissingForGood(pass, `t:${link.id}`)) return link
  pass.note(link.id, 'taskDeleted', link.t)
  if (event && !link.own) {
    pass.out.questions.push({ link: link.id, eid: event.eid, title: event.title })
    return { ...link, st: 'ask' }
  }
  if (event) pass.out.deviceOps.push({ op: 'remove', link: link.id, eid: event.eid, why: 'taskDeleted' })
  return { ...link, st: 'dropped' }
}

function withoutEvent(pass: Pass, link: CalendarLink, task: LinkedTask, doubtful: boolean): CalendarLink {
  const { input, out } = pass
  const { id } = link
  if (link.st === 'new') {
    if (input.writeTo === null) return link
    const { text: title, day } = task
    out.deviceOps.push({ op: 'create', link: id, title, day, notes: linkNoteLine(id), mark: linkEventMark(id) })
    return { ...link, st: 'on', own: true, src: input.writeTo, t: title, d: day }
  }
  if (doubtful || !inWindow(input, link.d) || !input.readable.includes(link.src)) {
    const since = input.missing.get(id)
    if (since !== undefined) out.missing.set(id, since)
    return link
  }
  if (!isMissingForGood(pass, id)) return link
  pass.note(id, 'calendarDeleted', task.text)
  out.plannerOps.push({ op: task.touched ? 'markUnlinked' : 'removeTask', link: id })
  return { ...link, st: task.touched ? 'unlinked' : 'dropped' }
}

function withBoth(
  { input, out, note }: Pass,
  before: CalendarLink,
  task: StampedTask,
  event: CalendarEvent,
): CalendarLink {
  const { id, own } = before
  const { eid } = event
  // The event was made by a run that could not note it, or for an earlier link: nothing was ever agreed with it.
  const found = before.st === 'new'
  const link: CalendarLink = {
    ...before,
    ...(found && { st: 'on', src: event.src }),
    rep: event.recurring === true,
    al: event.hasAlarm === true && !own,
  }
  if (own && event.hasAlarm) out.deviceOps.push({ op: 'stripAlarm', link: id, eid })

  const taskChanged = found || link.t !== task.text || link.d !== task.day
  const eventChanged = found || link.t !== event.title || link.d !== event.day
  const timeChanged = link.tm !== (event.time ?? null) || link.ed !== eventEndDay(event)
  const agree = task.text === event.title && task.day === event.day
  const pull = (): CalendarLink => {
    if (taskChanged && !agree) note(id, 'eventWon', task.text)
    out.plannerOps.push({ op: 'setTask', link: id, title: event.title, day: event.day, label: eventTimeText(event) })
    return { ...link, ...takenFrom(event) }
  }
  const push = (): CalendarLink => {
    if (eventChanged) note(id, 'taskWon', event.title)
    out.deviceOps.push({ op: 'update', link: id, eid, title: task.text, day: task.day })
    return { ...link, t: task.text, d: task.day }
  }

  // Writing into one instance would split the series.
  if (link.rep || !taskChanged) return eventChanged || timeChanged ? pull() : link
  if (!eventChanged) return push()
  if (agree) return { ...link, t: task.text, d: task.day }
  return (task.changedMs ?? input.now) >= (event.modifiedMs ?? input.now) ? push() : pull()
}

const takenFrom = (event: CalendarEvent) => ({
  t: event.title,
  d: event.day,
  tm: event.time ?? null,
  ed: eventEndDay(event),
})

function importEvents(
  { input, out, note }: Pass,
  fresh: readonly CalendarEvent[],
  known: readonly CalendarEvent[],
): void {
  const byFingerprint = new Map(known.map((event) => [eventFingerprint(event), event]))
  for (const event of fresh) {
    if (!inWindow(input, event.day) || !input.confirmed.includes(event.src)) continue
    const key = eventKey(event)
    const id = calendarLinkId(key)
    if (out.links.has(id)) continue
    const twin = byFingerprint.get(eventFingerprint(event))
    if (twin && otherSource(twin, event)) {
      note(id, 'twinMerged')
      continue
    }
    byFingerprint.set(eventFingerprint(event), event)
    const { src, via, title, day } = event
    const flags = { rep: event.recurring === true, al: event.hasAlarm === true }
    out.links.set(id, { id, key, own: false, src, via, ...takenFrom(event), st: 'on', ...flags })
    out.plannerOps.push({ op: 'importTask', link: id, title, day, label: eventTimeText(event) })
  }
}

/** Tasks that came in for one event by way of two calendars, perhaps on two devices. Touched ones are never among them. */
export function findCalendarDuplicates(links: CalendarLinks, tasks: LinkedTasks): string[] {
  const imported = [...links.values()].filter(({ id, own, st }) => !own && st === 'on' && tasks.has(id))
  return [...groupBy(imported, ({ t, d, tm, ed }) => JSON.stringify([t, d, tm, ed])).values()]
    .filter((group) => group.some((link) => otherSource(link, group[0]!)))
    .flatMap((group) => {
      const untouched = group.map(({ id }) => id).filter((id) => !tasks.get(id)!.touched)
      return untouched.sort().slice(untouched.length === group.length ? 1 : 0)
    })
    .sort()
}

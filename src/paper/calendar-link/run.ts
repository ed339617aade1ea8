// One run of the calendar link: reads the chosen calendars, merges, writes to the device and at last to the planner. The device
// answers slowly, so after each wait the run makes sure that its planner is still the open one.
import type { CalendarService, DeviceCalendar } from '../../bridge/members/calendar.ts'
import { groupBy } from '../../core/base/lists.ts'
import { addToCalendarLog, calendarLog, renewLeases, writeMerge } from '../../core/calendar-link/edits.ts'
import {
  type CalendarEvent,
  calendarLinkId,
  calendarMarkOf,
  calendarSourceId,
  countNewEvents,
  eventKey,
  isUsableEvent,
} from '../../core/calendar-link/events.ts'
import { isCalendarOn } from '../../core/calendar-link/links.ts'
import { type CalendarLogEntry, mergeCalendarEvents, type MergeInput } from '../../core/calendar-link/merge.ts'
import { calendarLinks, leaseFree, leaseOf, type LinkedTasks, linkedTasks } from '../../core/calendar-link/records.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { editedTaskId, placeOfEditKey } from '../../store/edit-keys.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { editStore } from '../../ui/state/editing.ts'
import { calendarChoice, calendarLeaseDevice, type CalendarSettings } from './device.ts'
import { deviceCalendarStore } from './state.ts'

const DAYS_BACK = 30
const DAYS_AHEAD = 180

/** What the runs of one planner hand on, for as long as the window lives. */
interface Memory {
  missing: ReadonlyMap<string, number>
  /** Since when each task has read as it does. */
  stamps: ReadonlyMap<string, { readonly signature: string; readonly at: number }>
  /** What the last run logged. A twin is found again by every run, and a write of the log starts the next. */
  logged: ReadonlySet<string>
  /** Entries of a run that changed the device but did not get to write the planner. */
  unwritten: readonly CalendarLogEntry[]
}

const memories = new Map<string, Memory>()

/** These tell of something that the run does in the planner, and are untrue when that was left undone. */
const isAboutPlanner = ({ what }: CalendarLogEntry) => what === 'eventWon' || what === 'calendarDeleted'
const signatureOf = ({ link, what, lost }: CalendarLogEntry) => JSON.stringify([link, what, lost])

/** Answers whether something is missing that a later run will take for deleted. */
export async function syncOpenPlanner(service: CalendarService, now: number): Promise<boolean> {
  const book = plannerStore.getState().dataOf
  const isWanted = () => {
    const state = plannerStore.getState()
    return isEditable(state) && state.dataOf === book && isCalendarOn(state.data)
  }
  if (book === null || !isWanted()) return false
  const access = await service.status()
  deviceCalendarStore.setState({ access })
  if (access !== 'granted') return false
  const choice = calendarChoice(book).get()
  const reading = await readCalendars(service, choice, formatDayKey(new Date(now)))
  if (!isWanted()) return false

  if (!memories.has(book))
    memories.set(book, { missing: new Map(), stamps: new Map(), logged: new Set(), unwritten: [] })
  const memory = memories.get(book)!
  const { data: read } = plannerStore.getState()
  const device = calendarLeaseDevice()
  const input = mergeInputOf(read, reading, choice, memory, device, now)
  showPreview(book, reading.toRead, input)
  const merged = mergeCalendarEvents(input)
  memory.missing = merged.missing

  const stored = new Set(calendarLog(read).flatMap((entry) => (entry.lost === undefined ? signatureOf(entry) : [])))
  const news = merged.log.filter((entry) => !memory.logged.has(signatureOf(entry)) && !stored.has(signatureOf(entry)))
  memory.unwritten = [...memory.unwritten, ...news.filter((entry) => !isAboutPlanner(entry))]
  memory.logged = new Set(merged.log.filter((entry) => !isAboutPlanner(entry)).map(signatureOf))

  const spared = new Set<string>()
  const byCalendar = groupBy(merged.deviceOps, (op) =>
    op.op === 'create' ? choice.write! : reading.calendarOf.get(op.eid)!,
  )
  for (const [calendar, batch] of byCalendar) {
    for (const link of (await service.apply(calendar, batch)).failed) spared.add(link)
    if (!isWanted()) return false
  }

  // The text under the pen is not replaced, even before its first letter has changed.
  const { key } = editStore.getState()
  const written = editedTaskId(placeOfEditKey(key) ?? '', key)
  if (written && merged.plannerOps.some(({ link }) => link === written)) spared.add(written)

  let left = new Set<string>()
  const accepted = plannerStore.applyLinked((data) => {
    left = writeMerge(data, read, input, merged, spared)
    renewLeases(
      data,
      input.held.filter((source) => leaseFree(leaseOf(data, source), device, now)),
      device,
      now,
    )
    addToCalendarLog(data, [
      ...memory.unwritten,
      ...news.filter((entry) => isAboutPlanner(entry) && !left.has(entry.link)),
    ])
  })
  if (!accepted) return false
  memory.unwritten = []
  const questions = merged.questions
    .filter(({ link }) => !left.has(link))
    .map((question) => ({ ...question, book, calendar: reading.calendarOf.get(question.eid)! }))
  if (questions.length) deviceCalendarStore.setState(({ askDelete }) => ({ askDelete: [...askDelete, ...questions] }))
  return merged.missing.size > 0
}

type Reading = Awaited<ReturnType<typeof readCalendars>>

const sourceOf = ({ account, title }: DeviceCalendar) => calendarSourceId(account, title)

async function readCalendars(service: CalendarService, { read, write }: CalendarSettings, today: DayKey) {
  const [from, to] = [addDaysToKey(today, -DAYS_BACK), addDaysToKey(today, DAYS_AHEAD)]
  // The one that is written to is read as well, or its events would be made again and again.
  const chosen = (await service.calendars()).filter(({ id }) => read.includes(id) || id === write)
  const events: CalendarEvent[] = []
  const calendarOf = new Map<string, string>()
  const failed = new Set<string>()
  /** The links of events that make no sense: those are still there, and must not count as deleted. */
  const damaged = new Set<string>()
  for (const calendar of chosen) {
    const src = sourceOf(calendar)
    try {
      for (const given of await service.events(calendar.id, from, to)) {
        const event = { ...given, src, via: 'cc' }
        if (isUsableEvent(event)) {
          events.push(event)
          calendarOf.set(event.eid, calendar.id)
        } else damaged.add(calendarMarkOf(event) ?? calendarLinkId(eventKey(event)))
      }
    } catch (error) {
      console.warn('[calendar] one calendar could not be read', error)
      failed.add(src)
    }
  }
  const writeTo = chosen.find(({ id, writable }) => id === write && writable)
  return {
    from,
    to,
    events,
    calendarOf,
    damaged,
    readable: chosen.map(sourceOf).filter((source) => !failed.has(source)),
    toRead: chosen.filter(({ id }) => read.includes(id)).map(sourceOf),
    toWrite: writeTo ? sourceOf(writeTo) : null,
  }
}

function mergeInputOf(
  data: PlannerData,
  { from, to, events, damaged, readable, toRead, toWrite }: Reading,
  choice: CalendarSettings,
  memory: Memory,
  device: string,
  now: number,
): MergeInput {
  const held = readable.filter((source) => leaseFree(leaseOf(data, source), device, now))
  return {
    links: new Map([...calendarLinks(data)].filter(([id]) => !damaged.has(id))),
    tasks: stamped(linkedTasks(data), memory, now),
    events,
    from,
    to,
    now,
    readable,
    held,
    confirmed: choice.confirmed.filter((source) => toRead.includes(source)),
    writeTo: toWrite !== null && held.includes(toWrite) ? toWrite : null,
    missing: memory.missing,
  }
}

/** A task does not store when it was changed; the first run that sees a change is near enough. */
function stamped(tasks: LinkedTasks, memory: Memory, now: number): MergeInput['tasks'] {
  memory.stamps = new Map(
    Array.from(tasks, ([id, { text, day }]) => {
      const signature = `${text}|${day}`
      const before = memory.stamps.get(id)
      return [id, before?.signature === signature ? before : { signature, at: now }]
    }),
  )
  return new Map(Array.from(tasks, ([id, task]) => [id, { ...task, changedMs: memory.stamps.get(id)!.at }]))
}

function showPreview(
  book: string,
  toRead: readonly string[],
  { events, links, confirmed, from, to }: MergeInput,
): void {
  const calendars = toRead.filter((source) => !confirmed.includes(source))
  const count = countNewEvents(
    events.filter(({ src }) => calendars.includes(src)),
    links,
    from,
    to,
  )
  deviceCalendarStore.setState({ preview: count ? { book, count, calendars } : null })
}

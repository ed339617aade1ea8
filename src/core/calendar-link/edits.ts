// What the calendar link writes into a planner. None of it is a step that can be undone.
import { isRecord } from '../base/json.ts'
import { type Draft, settled } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { DAY_MS } from '../base/waits.ts'
import { deleteTaskIn, editDayRecord, editTask, takeTaskTo, taskOn } from '../edits/day.ts'
import { extPatch, extRecord, extSet, type HasExt } from '../records/ext-bag.ts'
import type { Day, DayKey, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { addTaskAtRow, partnerTaskIds } from '../tasks/rows.ts'
import { linkEventMark } from './events.ts'
import { type CalendarLink, DEVICE_CALENDAR_NS, EVENT_GONE, isLiveLink, type LinkState } from './links.ts'
import {
  type CalendarLogEntry,
  findCalendarDuplicates,
  type MergeInput,
  type MergeResult,
  type PlannerOp,
} from './merge.ts'
import { calendarLinks, leaseId, leaseOf, linkedTasks, untouchedImportIds } from './records.ts'

const { links: LINKS, settings: SETTINGS } = DEVICE_CALENDAR_NS
const LOG_LENGTH = 30

const setLinkState = (data: PlannerDraft, id: string, st: LinkState) => extPatch(data, LINKS, id, { st })
const dropLabel = (data: PlannerDraft, day: DayKey, id: string) =>
  editTask(data, day, id, (task) => void delete task.cl)

export function setCalendarOn(data: PlannerDraft, on: boolean): void {
  extSet(data, SETTINGS, 'cfg', { ...settled(extRecord(data, SETTINGS, 'cfg') ?? {}), on })
}

/** The next run makes its event. A task has one alert, so its reminder goes. */
export function linkTaskIn(data: PlannerDraft, day: DayKey, id: string): void {
  const t = taskOn(data, day, id)?.text
  if (t === undefined) return
  const link: CalendarLink = {
    id,
    key: linkEventMark(id),
    own: true,
    src: '',
    via: null,
    t,
    d: day,
    tm: null,
    ed: null,
    st: 'new',
  }
  extSet(data, LINKS, id, { ...link })
  editTask(data, day, id, (task) => {
    task.cl = ''
    delete task.rm
  })
}

/** Task and event both stay. */
export function dropLinkIn(data: PlannerDraft, id: string): void {
  const day = linkedTasks(data).get(id)?.day
  if (day) dropLabel(data, day, id)
  setLinkState(data, id, 'dropped')
}

export function turnOffCalendarIn(data: PlannerDraft, imports: 'keep' | 'remove'): void {
  const links = calendarLinks(data)
  const tasks = linkedTasks(data, links)
  const removed = new Set(imports === 'remove' ? untouchedImportIds(links, tasks) : [])
  for (const [id, { day }] of tasks) (removed.has(id) ? deleteTaskIn : dropLabel)(data, day, id)
  for (const link of links.values()) if (isLiveLink(link)) setLinkState(data, link.id, 'off')
  setCalendarOn(data, false)
}

/**
 * Writes what a pass found. The device has taken its time since the planner was `read`: a task or link that changed meanwhile is
 * left to the next run, and so are those in `spared`. Answers the ids of all that were left.
 */
export function writeMerge(
  data: PlannerDraft,
  read: PlannerData,
  input: MergeInput,
  merged: MergeResult,
  spared: ReadonlySet<string>,
): Set<string> {
  const now = settled<PlannerData>(data)
  const tasks = linkedTasks(now, merged.links)
  const hasChanged = (id: string) => {
    const record = extRecord(now, LINKS, id)
    // A record that the pass did not know is a damaged one, or has just come from another device.
    if (!input.links.has(id)) return record !== null
    const [task, then] = [tasks.get(id), input.tasks.get(id)]
    const sameTask = task?.day === then?.day && task?.text === then?.text && task?.touched === then?.touched
    return !sameTask || !sameJson(record, extRecord(read, LINKS, id))
  }
  const left = new Set([...merged.links.keys()].filter((id) => spared.has(id) || hasChanged(id)))
  const links = new Map([...merged.links].filter(([id]) => !left.has(id)))

  for (const op of merged.plannerOps) if (links.has(op.link)) applyCalendarOp(data, op, tasks.get(op.link)?.day)
  for (const [id, link] of links) if (!sameJson(link, input.links.get(id))) extSet(data, LINKS, id, { ...link })
  for (const id of findCalendarDuplicates(links, input.tasks)) {
    // It stands on one of the two, as the pass may just have moved it.
    for (const day of [tasks.get(id)!.day, links.get(id)!.d]) deleteTaskIn(data, day, id)
    setLinkState(data, id, 'dropped')
  }
  return left
}

/** `on` is the day that holds the link's task. */
function applyCalendarOp(data: PlannerDraft, op: PlannerOp, on: DayKey | undefined): void {
  const { link: id } = op
  if (op.op === 'importTask') {
    const task = { id, text: op.title, mark: 0, cl: op.label } as const
    if (on === undefined) editDayRecord(data, op.day, (record) => onFirstFreeRow(data)(record, task))
    return
  }
  if (on === undefined) return
  if (op.op === 'removeTask') deleteTaskIn(data, on, id)
  if (op.op === 'markUnlinked') editTask(data, on, id, (task) => void (task.cl = EVENT_GONE))
  if (op.op !== 'setTask') return
  editTask(data, on, id, (task) => void Object.assign(task, { text: op.title, cl: op.label }))
  if (on === op.day) return
  takeTaskTo(data, on, id, op.day, onFirstFreeRow(data))
}

const onFirstFreeRow = (data: PlannerDraft) => (record: Draft<Day>, task: Task) =>
  void addTaskAtRow(record, task, -1, 'wrap', 'daily', partnerTaskIds(data.ext))

/** Once a day is enough: every write is a change that all devices fetch. */
export function renewLeases(data: PlannerDraft, sources: readonly string[], device: string, now: number): void {
  for (const source of sources) {
    const { dev, at } = leaseOf(data, source)
    if (dev !== device || now - at > DAY_MS) extSet(data, SETTINGS, leaseId(source), { dev: device, at: now })
  }
}

export function calendarLog(data: HasExt): CalendarLogEntry[] {
  const entries = extRecord(settled(data), SETTINGS, 'log')?.l
  return Array.isArray(entries) ? entries.filter((entry): entry is CalendarLogEntry => isRecord(entry)) : []
}

export function addToCalendarLog(data: PlannerDraft, entries: readonly CalendarLogEntry[]): void {
  if (entries.length) extSet(data, SETTINGS, 'log', { l: [...calendarLog(data), ...entries].slice(-LOG_LENGTH) })
}

// What the demo planners write on their days and weeks: tasks, D-days, painted hours, links, goals.
import { occurrenceTaskId } from '../../base/ids.ts'
import { mondayOfKey } from '../../calendar/day-key.ts'
import { stampOfDay } from '../../calendar/local-dates.ts'
import { ddayTargetIso } from '../../ddays/ddays.ts'
import { emptyDay } from '../../records/day.ts'
import { extSet } from '../../records/ext-bag.ts'
import type { DayDraft, DayKey, DDay, Mark, RepeatRule, Task } from '../../records/types.ts'
import { markOccurrenceMade, REPEATING_TASKS } from '../../repeats/repeating-tasks.ts'
import { SAMPLE_MARKS, SAMPLE_PEN_KEYS, type SampleMark, type SampleText } from '../sample-text.ts'
import { type Demo, demoTime, setUpTime } from './demo.ts'

export const EVERY_DAY = [1, 2, 3, 4, 5, 6, 7]
export const WORKDAYS = [1, 2, 3, 4, 5]

export const demoDay = ({ data }: Demo, day: DayKey): DayDraft => (data.days[day] ??= emptyDay())

// Tasks

export type DemoMark = SampleMark | 'open'
export type DemoTask<Pen extends string> = readonly [
  ...SampleText,
  pen: Pen,
  mark: DemoMark,
  more?: Pick<Task, 'pr' | 'cx'>,
]

const markOf = (mark: DemoMark): Mark => (mark === 'open' ? 0 : SAMPLE_MARKS[mark])

/** By the days after the first. */
export type DemoDayTasks = ReadonlyMap<number, readonly DemoTask<keyof typeof SAMPLE_PEN_KEYS>[]>

export function addDemoDayTasks(demo: Demo, tasks: DemoDayTasks): void {
  for (const [index, rows] of tasks) addDemoTasks(demo, demo.day(index), SAMPLE_PEN_KEYS, rows)
}

function appendTask(demo: Demo, day: DayKey, task: Task): void {
  const { tasks } = demoDay(demo, day)
  tasks.push({ ...task, row: tasks.length })
}

/**
 * Writes the tasks that were moved on from the day before, which are done by now, and then the day's own that are not among them.
 * Answers those that move on again.
 */
export function addDemoTasks<Pen extends string>(
  demo: Demo,
  day: DayKey,
  pens: Readonly<Record<Pen, number>>,
  rows: readonly DemoTask<Pen>[],
  moved: readonly Task[] = [],
): Task[] {
  for (const { id, text, cat } of moved)
    appendTask(demo, day, { id: demo.newId(), text, cat, mark: SAMPLE_MARKS.done, carriedFrom: id })
  const own = rows
    .filter(([korean, english]) => !moved.some(({ text }) => text === demo.say([korean, english])))
    .map(([korean, english, pen, mark, more]) => ({
      id: demo.newId(),
      text: demo.say([korean, english]),
      mark: markOf(mark),
      cat: pens[pen],
      ...more,
    }))
  for (const task of own) appendTask(demo, day, task)
  return own.filter(({ mark }) => mark === SAMPLE_MARKS.moved)
}

/** Answers what writes the task under the others of a day. */
export function addDemoRepeat(
  demo: Demo,
  words: SampleText,
  cat: number,
  weekdays: readonly number[],
  start: DayKey,
): (day: DayKey, mark: DemoMark) => void {
  const [id, text] = [demo.newId(), demo.say(words)]
  const rule: RepeatRule = { freq: 'weekly', on: [...weekdays], start }
  extSet(demo.data, REPEATING_TASKS, id, { text, cat, rule, created: setUpTime(demo) })
  return (day, mark) => {
    appendTask(demo, day, { id: occurrenceTaskId(id, day), text, cat, mark: markOf(mark) })
    markOccurrenceMade(demo.data, id, day)
  }
}

// D-days

export function addDemoDDay(demo: Demo, title: SampleText, day: DayKey, rep?: RepeatRule): DDay {
  const dday = { id: demo.newId(), title: demo.say(title), date: stampOfDay(day), ...(rep && { rep: { ...rep } }) }
  demo.data.prefs.ddays.push(dday)
  return dday
}

/** Answers the id of the copy. */
export function copyDemoDDay(demo: Demo, saved: DDay, day: DayKey): string {
  const id = demo.newId()
  demoDay(demo, day).ddays.push({ id, title: saved.title, date: ddayTargetIso(saved, day), source: saved.id })
  return id
}

// The timetable

/** 19.5 is half past seven in the evening. */
const demoSlotOf = (hours: number): number => Math.round((hours - 6) * 6)

export function paintDemoSlots({ slots }: DayDraft, from: number, until: number, pen: number): void {
  slots.fill(pen, demoSlotOf(from), demoSlotOf(until))
}

export function addDemoMeal(demo: Demo, day: DayKey, hour: number): void {
  const start = demoSlotOf(hour)
  demoDay(demo, day).notes.push({ id: demo.newId(), kind: 'meal', start, end: start + 5, text: '' })
}

export function addDemoTimeNote(demo: Demo, day: DayKey, hour: number, text: SampleText): void {
  const start = demoSlotOf(hour)
  demoDay(demo, day).notes.push({ id: demo.newId(), kind: 'text', start, end: start, text: demo.say(text) })
}

// Memos and links

export type DemoMemo = readonly [text: SampleText, tag?: SampleText]

export function setDemoMemos(demo: Demo, day: DayKey, memos: readonly DemoMemo[]): void {
  const record = demoDay(demo, day)
  for (const [index, [text, tag]] of memos.entries()) {
    record.memos[index] = demo.say(text)
    record.memoTags[index] = tag ? demo.say(tag) : ''
  }
}

/** Without an address it is a line of text. Opening a page asks its addresses for a preview, so they lead nowhere. */
export type DemoLink = readonly [...SampleText, address?: `https://${string}.example/${string}`]

export function setDemoLinks(demo: Demo, day: DayKey, items: readonly DemoLink[]): void {
  const at = demoTime(day, 9, 30).getTime()
  const links = items.map(([korean, english, address]) => {
    const text = demo.say([korean, english])
    return address ? { u: address, at, t: text } : { u: text, at }
  })
  extSet(demo.data, 'links', day, { links, linksMigrated: 1 })
}

// Weeks

export interface DemoWeek {
  readonly goal: SampleText
  readonly review?: SampleText
  readonly stars: number
  /** The line under the days of its week plan. */
  readonly plan: SampleText
}

/**
 * The Mondays of the days, each with its words; the last words serve every later week. Whatever weekday a planner starts on, only
 * the first day of each seven is sure to lie in the week of the same number, so a review tells of nothing later than that.
 */
export function demoWeeks<Week>(days: readonly DayKey[], words: readonly Week[]): Map<DayKey, Week> {
  const mondays = [...new Set(days.map(mondayOfKey))]
  return new Map(mondays.map((monday, index) => [monday, words[index] ?? words.at(-1)!]))
}

export function setDemoWeeks({ data, say }: Demo, weeks: ReadonlyMap<DayKey, DemoWeek>): void {
  for (const [monday, { goal, review, stars }] of weeks)
    data.weeks[monday] = { goal: say(goal), review: review ? say(review) : '', stars }
}

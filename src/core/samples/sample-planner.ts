// Builds the sample planner: fourteen written days that end today, so that a new owner and the tours have pages to look at.
import { addDays, daysBetween, formatDayKey, mondayOf, startOfDay, toIsoSeconds } from '../calendar/local-dates.ts'
import { emptyDay, MEMO_COUNT, SLOT_COUNT } from '../records/day.ts'
import { emptyPlannerData, localizedDefaultCategories, setMotto } from '../records/planner.ts'
import type { BookEntry, DayDraft, DDay, PlannerData, Task } from '../records/types.ts'
import { groupByCategory, placeNewTask } from '../tasks/rows.ts'
import { slotOfClockText } from '../timetable/slots.ts'
import {
  type DayScript,
  SAMPLE_DAYS,
  SAMPLE_DDAYS,
  SAMPLE_MOTTO,
  SAMPLE_NAME,
  SAMPLE_NOW_TIME,
  SAMPLE_TODAY_COMMENT,
  SAMPLE_WEEK_NOTES,
  type SampleDDay,
} from './fortnight.ts'
import { SAMPLE_MARKS, SAMPLE_PEN_KEYS, say } from './sample-text.ts'
import { SeededIdGenerator } from './seeded-ids.ts'

/**
 * Changing this also moves the window in `SAMPLE_DAYS`: the highest index used is 7 + `DAYS` - 1,
 * which for fourteen days is 20.
 */
const DAYS = 14
const COVER = 3

/** Every build on one local day gives the same records; `id` is the planner's own. */
export function buildSamplePlanner(
  today: Date,
  id: string,
  created: Date,
): { readonly book: BookEntry; readonly data: PlannerData } {
  const last = startOfDay(today)
  // Both ends count, so the start lies 13 days back: for 11 March 2026 it is 26 February.
  const start = addDays(last, 1 - DAYS)
  // The seed is the day key without the hour, which keeps ids equal all day and changes them on
  // the next.
  const ids = new SeededIdGenerator(formatDayKey(last))
  const data = emptyPlannerData()
  // The D-days draw the first three ids. Moving this call below the days would change the ids of
  // the whole planner.
  const ddays = sampleDDays(last, ids)
  // The preferences get copies, so that editing them does not reach into the objects that
  // `writeDay` still reads.
  Object.assign(data.prefs, {
    categories: localizedDefaultCategories(),
    ddaysPerDay: true,
    ddays: Object.values(ddays).map((dday) => ({ ...dday })),
  })
  setMotto(data.prefs, say(SAMPLE_MOTTO))

  // The last day takes the script of its own weekday in the third week.
  const offset = isoWeekday(last)
  let carried: Task[] = []
  for (let index = 0; index < DAYS; index++) {
    // On a Wednesday the offset is 3, so the days take scripts 3 to 16, and 16 is again a
    // Wednesday when 0 is a Monday. On a Sunday they take 7 to 20.
    const script = SAMPLE_DAYS[offset + index]!
    const written = writeDay(script, { isToday: index === DAYS - 1, carried, ddays, ids })
    data.days[formatDayKey(addDays(start, index))] = written.day
    // Days must be written from first to last, since each one hands its moved tasks to the next.
    carried = written.next
  }
  // The first Monday can lie before the planner starts, so a week that is only partly covered gets
  // its notes too.
  for (let monday = mondayOf(start); monday <= last; monday = addDays(monday, 7)) {
    // Counts weeks in the scripts, from the later of Monday and start. For 11 March, the Mondays
    // 23 February, 2 March and 9 March give 3/7, 7/7 and 14/7, so weeks 0, 1 and 2. Without the
    // clamp, the first would count from before the start.
    const week = Math.trunc((offset + daysBetween(start, monday > start ? monday : start)) / 7)
    const { goal, review, stars } = SAMPLE_WEEK_NOTES[week]!
    data.weeks[formatDayKey(monday)] = { goal: say(goal), review: say(review), stars }
  }
  return {
    book: {
      id,
      name: say(SAMPLE_NAME),
      start: toIsoSeconds(start),
      end: toIsoSeconds(last),
      cover: COVER,
      created: toIsoSeconds(created),
      isSample: true,
    },
    data,
  }
}

/** 1 (Monday) to 7 (Sunday). */
const isoWeekday = (date: Date) => date.getDay() || 7

/**
 * Shifts each date to a fitting weekday, never backwards. From Wednesday 11 March 2026, the
 * deadline falls on Sunday 15 and goes to Monday 16; the exam goes from Thursday 26 to Sunday 29;
 * the trip goes from Wednesday 8 April to Friday 10. In `12 - weekday` the result stays positive,
 * so the remainder is 0 to 6.
 */
function sampleDDayDate(key: SampleDDay, today: Date): Date {
  const first = addDays(today, { deadline: 4, exam: 15, trip: 28 }[key])
  const weekday = isoWeekday(first)
  if (key === 'exam') return addDays(first, 7 - weekday)
  if (key === 'trip') return addDays(first, (12 - weekday) % 7)
  return weekday > 5 ? addDays(first, 8 - weekday) : first
}

/**
 * The properties are evaluated in the order written, which fixes the id that each D-day receives.
 */
function sampleDDays(today: Date, ids: SeededIdGenerator): Record<SampleDDay, DDay> {
  const make = (key: SampleDDay): DDay => ({
    id: ids.next(),
    title: say(SAMPLE_DDAYS[key]),
    date: toIsoSeconds(sampleDDayDate(key, today)),
  })
  return { deadline: make('deadline'), exam: make('exam'), trip: make('trip') }
}

interface DayContext {
  readonly isToday: boolean
  /** Copies of the tasks that were moved on from the day before. */
  readonly carried: readonly Task[]
  readonly ddays: Readonly<Record<SampleDDay, DDay>>
  readonly ids: SeededIdGenerator
}

/** The order in which ids are drawn is part of the result. */
function writeDay(script: DayScript, { isToday, carried, ddays, ids }: DayContext): { day: DayDraft; next: Task[] } {
  const day = emptyDay()
  day.dayOff = script.dayOff ?? false

  const own: Task[] = []
  const next: Task[] = []
  for (const [korean, english, pen, mark, when] of script.tasks) {
    // On the last day, late tasks are still to be done, and a moved one has no next day to go to,
    // so both stay open with mark 0.
    const isOpen = isToday && (when === 'late' || mark === 'moved')
    const words = { text: say([korean, english]), cat: SAMPLE_PEN_KEYS[pen] }
    const task: Task = { id: ids.next(), ...words, mark: isOpen ? 0 : SAMPLE_MARKS[mark] }
    own.push(task)
    // The copy draws its id right after the original and points back to it by `carriedFrom`. It
    // arrives as done, so it is not moved on a second time.
    if (task.mark === SAMPLE_MARKS.moved)
      next.push({ id: ids.next(), ...words, mark: SAMPLE_MARKS.done, carriedFrom: task.id })
  }
  // The rows are set first, with gaps for the carried tasks; only then does `placeNewTask` find
  // the lines left for them.
  day.tasks = withRows(groupByCategory(own), carried, script.blankBefore)
  for (const task of carried) placeNewTask(day, task)

  // `until` is the first slot that is no longer written. Whatever starts there or later is
  // dropped, and paint that crosses it is cut short.
  const until = isToday ? slotOfClockText(SAMPLE_NOW_TIME) : SLOT_COUNT
  const hasBegun = ([start]: readonly [string, ...unknown[]]) => slotOfClockText(start) < until
  for (const [start, end, pen] of script.paint.filter(hasBegun))
    day.slots.fill(SAMPLE_PEN_KEYS[pen], slotOfClockText(start), Math.min(slotOfClockText(end), until))
  // A note's `end` is its last slot, whereas the end of a `fill` is the slot after, hence the 1
  // taken off.
  const meals = script.meals.filter(hasBegun).map(([start, end]) => ({
    id: ids.next(),
    kind: 'meal' as const,
    start: slotOfClockText(start),
    end: slotOfClockText(end) - 1,
    text: '',
  }))
  const notes = (script.notes ?? []).filter(hasBegun).map(([time, korean, english]) => {
    const slot = slotOfClockText(time)
    return { id: ids.next(), kind: 'text' as const, start: slot, end: slot, text: say([korean, english]) }
  })
  day.notes = [...meals, ...notes]

  const comment = isToday ? SAMPLE_TODAY_COMMENT : script.comment
  if (comment) day.comment = say(comment)
  // Extra memos are cut off, and places without one keep what `emptyDay` put there.
  for (const [index, [tag, text]] of (script.memos ?? []).slice(0, MEMO_COUNT).entries()) {
    day.memoTags[index] = say(tag)
    day.memos[index] = say(text)
  }
  if (script.theme !== undefined) day.theme = script.theme
  // Each day holds its own copy with a new id; `source` leads back to the planner's D-day.
  day.ddays = (script.ddays ?? []).map((key) => {
    const { id: source, title, date } = ddays[key]
    return { id: ids.next(), title, date, source }
  })
  return { day, next }
}

/** Gives the tasks their lines and leaves room under a highlighter's last task for those that were carried to it. */
function withRows(tasks: readonly Task[], carried: readonly Task[], blankBefore?: number): Task[] {
  // Needs tasks grouped by highlighter, or one that came twice would get its room twice. With
  // categories 0, 0, 1 and one carried task of category 0, the rows are 0, 1 and 3, and row 2
  // stays free. `blankBefore` skips one more line ahead of the task at that index.
  let row = 0
  return tasks.map((task, index) => {
    if (index === blankBefore) row++
    const placed = { ...task, row: row++ }
    if (tasks[index + 1]?.cat !== task.cat) row += carried.filter(({ cat }) => cat === task.cat).length
    return placed
  })
}

// Seven weeks of plausible use, so that a planner shown from memory looks lived in: six drawn by lot, then one written by hand.
import { randomUuid } from '../base/ids.ts'
import { produce } from '../base/produce.ts'
import { congruentialDraws } from '../base/random.ts'
import { sameJson } from '../base/same.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { formatDayKey, mondayOf, stampOfDay } from '../calendar/local-dates.ts'
import { MAX_DDAYS } from '../ddays/ddays.ts'
import { dayIsEmpty, emptyDay } from '../records/day.ts'
import { DEFAULT_CATEGORIES, emptyPlannerData, localizedDefaultCategories } from '../records/planner.ts'
import type { DayDraft, DDay, Mark, PlannerData } from '../records/types.ts'
import { SAMPLE_MARKS, SAMPLE_PEN_KEYS, say } from './sample-text.ts'
import { DRAWN_TASKS, FULL_DAY, SAMPLE_WEEK, SAMPLE_WEEK_DAYS, type SampleWeekDay } from './sample-weeks-words.ts'

/**
 * Another seed gives six other weeks, and so other previews.
 */
const SEED = 0xc0ffeen
const DRAWN_WEEKS = 6
/**
 * Repeats are weights: three of the six places are mark 1, so about half of the drawn tasks are
 * done.
 */
const DRAWN_MARKS: readonly Mark[] = [1, 1, 1, 2, 3, 4]
/** 21:00, from which no drawn day is painted. */
const EVENING_SLOT = 90
/**
 * Counted from Monday as 0, so the full day is a Tuesday.
 */
const FULL_DAY_INDEX = 1

const isWeekend = (index: number) => index >= 5

/** Any two dates of one week, Monday to Sunday, give the same planner but for its ids. `base` stays as it is. */
export function makeSampleWeeks(
  reference: Date,
  base: PlannerData = emptyPlannerData(),
  newId: () => string = randomUuid,
): PlannerData {
  const monday = formatDayKey(mondayOf(reference))
  return produce(base, (data) => {
    // Asking for a day also creates it when it is missing; one that the base already has is taken
    // up and written over in part.
    const dayAt = (offset: number) => (data.days[addDaysToKey(monday, offset)] ??= emptyDay())
    // Only untouched default categories are put into the current language; a base with categories
    // of its own keeps them.
    if (sameJson(base.prefs.categories, DEFAULT_CATEGORIES)) data.prefs.categories = localizedDefaultCategories()

    // One sequence serves all the weeks, so each day depends on every draw before it.
    const draw = congruentialDraws(SEED)
    for (let week = 1; week <= DRAWN_WEEKS; week++)
      for (let index = 0; index < 7; index++) {
        // Week 1 is the one just before: its Monday is at -7, and that of week 6 at -42. As the
        // nearest week is drawn first, a different number of weeks would leave the nearer ones
        // unchanged.
        const day = dayAt(index - 7 * week)
        drawDay(day, isWeekend(index), draw, newId)
        // A weekend can draw no task, no paint and no theme. `dayAt` has created the day by then,
        // so it has to be taken out again.
        if (dayIsEmpty(day)) delete data.days[addDaysToKey(monday, index - 7 * week)]
      }

    data.weeks[monday] = { goal: say(SAMPLE_WEEK.goal), review: say(SAMPLE_WEEK.review), stars: 4 }
    // Wednesday of next week: from Monday 2 March it is 11 March. The review, at 23 days, falls on
    // Wednesday 25 March.
    const launch = { id: newId(), title: say(SAMPLE_WEEK.launch), date: stampOfDay(addDaysToKey(monday, 9)) }
    const review = { id: newId(), title: say(SAMPLE_WEEK.quarter), date: stampOfDay(addDaysToKey(monday, 23)) }
    data.prefs.ddays.push(launch, review)
    for (const [index, script] of SAMPLE_WEEK_DAYS.entries()) {
      writeDay(dayAt(index), script, newId)
      copyDDays(dayAt(index), isWeekend(index) ? [launch] : [launch, review], newId)
    }
    writeMargins(dayAt(FULL_DAY_INDEX), newId)
  })
}

/** The order of the draws is part of the result. */
function drawDay(day: DayDraft, weekend: boolean, draw: (below: number) => number, newId: () => string): void {
  // A weekend day gets 0 to 2 tasks, a working day 3 to 6. Within each task, text, mark and
  // category are drawn in the order of the properties, so reordering them changes the result.
  day.tasks = Array.from({ length: weekend ? draw(3) : 3 + draw(4) }, (_, row) => ({
    id: newId(),
    text: say(DRAWN_TASKS[draw(DRAWN_TASKS.length)]!),
    mark: DRAWN_MARKS[draw(DRAWN_MARKS.length)]!,
    cat: draw(7),
    row,
  }))
  let start = 2 + draw(4)
  // 0 to 2 blocks at weekends, else 4 to 7. Each is 3 to 12 slots long, with 0 to 4 free slots
  // after it.
  for (let blocks = weekend ? draw(3) : 4 + draw(4); blocks > 0; blocks--) {
    const length = 3 + draw(10)
    // Six times in ten the pen is 0; otherwise a second draw picks one of seven, which can be 0
    // again. A block that would start after the evening bound paints nothing, but still uses its
    // draws.
    day.slots.fill(draw(10) < 6 ? 0 : draw(7), start, Math.min(start + length, EVENING_SLOT))
    start += length + draw(5)
  }
  // One day in four has a theme. The second draw happens only then, so later days depend on this
  // outcome too.
  if (draw(4) === 0) day.theme = draw(9)
}

function writeDay(day: DayDraft, { tasks, paint, theme }: SampleWeekDay, newId: () => string): void {
  day.tasks = tasks.map(([korean, english, pen, mark], row) => ({
    id: newId(),
    text: say([korean, english]),
    mark: mark ? SAMPLE_MARKS[mark] : 0,
    cat: SAMPLE_PEN_KEYS[pen],
    row,
  }))
  for (const [first, last, pen] of paint) day.slots.fill(SAMPLE_PEN_KEYS[pen], first, last + 1)
  // A day from the base may have a theme already, so a script without one must remove it.
  if (theme === undefined) delete day.theme
  else day.theme = theme
}

function writeMargins(day: DayDraft, newId: () => string): void {
  day.notes = [
    { id: newId(), kind: 'meal', start: 36, end: 41, text: '' },
    { id: newId(), kind: 'text', start: 20, end: 23, text: say(FULL_DAY.note) },
    { id: newId(), kind: 'meal', start: 75, end: 79, text: '' },
  ]
  day.comment = say(FULL_DAY.comment)
  // Tags and texts are matched by index, so both lists get an empty third place.
  day.memoTags = [...FULL_DAY.memos.map(([tag]) => say(tag)), '']
  day.memos = [...FULL_DAY.memos.map(([, text]) => say(text)), '']
}

/**
 * Stops at `MAX_DDAYS`, counting those that the day had before. Each copy has its own id and names
 * the original in `source`.
 */
function copyDDays(day: DayDraft, ddays: readonly DDay[], newId: () => string): void {
  for (const { id: source, title, date } of ddays)
    if (day.ddays.length < MAX_DDAYS) day.ddays.push({ id: newId(), title, date, source })
}

// Draws inserted pages and months of a full planner and measures it; see `inserts.bench.ts`.

import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { addMonthsToKey } from '../../core/calendar/months.ts'
import type { PageRequest } from '../../core/inserts/pages.ts'
import type { DayKey, ExtRecord, PageKind } from '../../core/records/types.ts'
import { addTaskEditKey, insertEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { beginEdit } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { waitPaperFonts } from '../text/font-waits.ts'
import '../text/fonts.css'

/** A note after every day; 30 events, a full task list and a month plan in every month. */
async function open(years: number, look: 'todo' | 'events' = 'todo') {
  // Pages, tasks and events lie in one record for each month, such as `ins-2026-03` and
  // `mev-2026-03`, which the loop creates when it meets the first day of a month.
  const { entry, data, day: middle } = fullPlanner(years)
  const ext: Record<string, Record<string, ExtRecord>> = { looks: { pages: { m: look } } }
  for (const [day, { memos, tasks }] of Object.entries(data.days)) {
    const [month, date] = [day.slice(0, 7), Number(day.slice(8))]
    const pages = (ext[`ins-${month}`] ??= {})
    const { text } = tasks[0]!
    pages[day] = { k: 'note', at: `d:${day}`, pos: 'after', t: '1', text: memos.join('\n') }
    // The first of a month also gets the task list and the month plan. Their ids are the kind
    // followed by the month, which is how the tasks below and `othersDrawn` find them.
    for (const k of date === 1 ? ['mtask', 'mplan'] : []) pages[k + month] = { k, at: `d:${day}`, pos: 'after', t: k }
    // Days 1 to 15 fill rows 0 to 14, one task each. The 5th gives row 4, due five days later on
    // the 10th.
    if (date <= 15)
      pages[`task${day}`] = {
        k: 'task',
        in: `mtask${month}`,
        text,
        mark: 0,
        row: date - 1,
        due: addDaysToKey(day, date),
      }
    // An event lasts one to three days and takes one of six colours: that of the 5th ends on the
    // 7th, since 5 % 3 is 2, and has colour 5.
    if (date <= 30) (ext[`mev-${month}`] ??= {})[day] = { text, s: day, e: addDaysToKey(day, date % 3), c: date % 6 }
  }
  plannerStore.useMemoryBook(entry, { ...data, ext })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // `flushSync` makes React finish the drawing before the call returns; without it the clock in
  // `medianMs` would stop too early.
  const draw = (kind: PageKind, day: DayKey, slot = 0) =>
    flushSync(() => root.render(<PageFace kind={kind} day={day} week={day} front={null} slot={slot} />))
  // Waits for parts that load on first need and for the fonts, so that neither falls into a
  // measurement that follows.
  const show: (...page: Parameters<typeof draw>) => Promise<void> = async (...page) => {
    draw(...page)
    await partsLoaded()
    await waitPaperFonts()
  }
  const first = `${middle.slice(0, 7)}-01`
  const request = (page: string, k: string): PageRequest => ({ page, k, at: `d:${first}`, pos: 'after' })
  return { book: entry.id, first, month: first.slice(0, 7), draw, show, request }
}

/** The median of many, each from the action until the page is laid out. A clock of tenths needs `repeats` for small ones. */
async function medianMs(action: (step: number) => void, repeats = 1): Promise<number> {
  const times: number[] = []
  for (let step = 0; step < 60; step++) {
    await new Promise(requestAnimationFrame)
    const start = performance.now()
    for (let again = 0; again < repeats; again++) {
      // The number runs on through the repeats: with five of them, step 2 passes 10 to 14. No two
      // writes of a measurement are then alike.
      action(step * repeats + again)
      // Asking for a rectangle forces the browser to lay the page out at once, inside the measured
      // time.
      document.body.getBoundingClientRect()
    }
    times.push((performance.now() - start) / repeats)
  }
  // Of 60 sorted times, index 30 is the upper of the two in the middle.
  return times.toSorted((a, b) => a - b)[30]!
}

export async function keyInNote(years: number): Promise<number> {
  const { book, first, show, request } = await open(years)
  await show('daily', first, 1)
  // The field is opened for editing and its typing scope set first, so that the measured writes
  // run as they do under somebody's hands.
  const key = insertEditKey(first, 'text')
  flushSync(() => beginEdit(key))
  plannerStore.setTypingScope(key)
  const text = '오늘 적어 둘 것 '.repeat(20)
  return medianMs(
    (step) => flushSync(() => plannerStore.inserts.writeField(book, request(first, 'note'), 'text', text + step)),
    5,
  )
}

/** Round and round the same months in each planner: others may have another week. */
async function leafMonths(years: number, look: 'todo' | 'events'): Promise<number> {
  // The steps go from four months before July 2025 to four after it: step 0 draws March, step 8
  // November, and step 9 starts again at March.
  const { draw, show } = await open(years, look)
  const first = '2025-07-01'
  await show('monthly', first)
  return medianMs((step) => draw('monthly', addMonthsToKey(first, (step % 9) - 4)))
}

export const nextMonth = (years: number) => leafMonths(years, 'todo')
export const nextEventMonth = (years: number) => leafMonths(years, 'events')

/**
 * Gives a ratio, not a time, so the speed of the machine largely cancels out. Weeks run from 20
 * before the first of the month to 19 after it.
 */
export async function monthAgainstWeek(years: number): Promise<number> {
  const { first, draw, show } = await open(years)
  await show('weekly', first)
  const week = await medianMs((step) => draw('weekly', addDaysToKey(first, 7 * ((step % 40) - 20))))
  await show('monthly', first)
  return (await medianMs((step) => draw('monthly', addMonthsToKey(first, (step % 9) - 4)))) / week
}

/** A build may number the names that stand twice in it. */
async function timesDrawn(names: readonly string[], action: () => void): Promise<number> {
  // The ending is cut off before comparing, so `MonthDayCell2` and `MonthDayCell$1` both count as
  // `MonthDayCell`.
  const drawn = await componentsDrawnBy(() => flushSync(action))
  return drawn.filter((name) => names.includes(name.replace(/\$?\d+$/, ''))).length
}

export async function cellsDrawn(years: number): Promise<number> {
  const { first, month, show } = await open(years)
  await show('monthly', first)
  const cells = (action: () => void) => timesDrawn(['MonthDayCell'], action)
  // A check of the counter itself: a new task must draw its cell. Without it, a renamed component
  // would give 0 and look like a good result.
  if (!(await cells(() => plannerStore.addTaskToDay(first, 'a')))) throw new Error('cells are not counted')
  // Opens the add field of the first, which the `insertText` command below then types into.
  flushSync(() => beginEdit(addTaskEditKey(first.slice(0, 7), first)))
  const cell = document.querySelector('[data-month-press]')!
  const actions = [
    () => document.execCommand('insertText', false, 'a'),
    () => plannerStore.runMonthPlanOp(month, { k: 'goal', i: 1, text: 'a' }, true),
    () => plannerStore.runMonthPlanOp(month, { k: 'habitDay', i: 1, d: 3, on: true }),
    () => ['pointerover', 'mouseover'].map((type) => cell.dispatchEvent(new PointerEvent(type, { bubbles: true }))),
  ]
  let drawn = 0
  // One action at a time, each waited for, so that no drawing is counted for two of them.
  for (const action of actions) drawn += await cells(action)
  return drawn
}

export async function othersDrawn(years: number): Promise<number> {
  const { book, first, month, show, request } = await open(years)
  const { writeField, writeTask } = plannerStore.inserts
  const keys = [
    () => writeField(book, request(`mplan${month}`, 'mplan'), 'c5', 'a'),
    () => writeTask(book, request(`mtask${month}`, 'mtask'), 3, 'a'),
  ]
  let others = 0
  for (const [at, key] of keys.entries()) {
    // The month plan stands in slot 2 and the task list in slot 3, in the order of `keys`.
    await show('daily', first, 2 + at)
    const drawn = await timesDrawn(['InsertRuling', 'RuledTextField'], key)
    if (!drawn) throw new Error('the written field is not counted')
    // The written field has to be drawn and is taken off: a count of 1 adds nothing, while a
    // ruling drawn along with it makes 2 and adds 1.
    others += drawn - 1
  }
  return others
}

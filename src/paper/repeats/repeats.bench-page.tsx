// Measures repeats in a full planner; see `repeats.bench.ts`.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { MemoryCalendar } from '../../../tests/memory-calendar.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { setCalendarOn } from '../../core/calendar-link/edits.ts'
import { calendarSourceId } from '../../core/calendar-link/events.ts'
import { calendarLinks } from '../../core/calendar-link/records.ts'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import { parseDayKey } from '../../core/calendar/local-dates.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import { REPEATING_TASKS } from '../../core/repeats/repeating-tasks.ts'
import { taskEditKey } from '../../store/edit-keys.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { beginEdit, endEdit } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { calendarChoice } from '../calendar-link/device.ts'
import { runCalendarSync } from '../calendar-link/service.ts'
import { DDayOverlayHost } from '../ddays/host.tsx'
import { PageFace } from '../page-face.tsx'
import { waitPaperFonts } from '../text/font-waits.ts'
import '../text/fonts.css'
import { RepeatFlowHost } from './flow-host.tsx'
import { closeRepeatFlow, repeatFlowStore } from './flow.ts'
import { watchRetyping } from './retyping.ts'
import { writeRepeats } from './service.ts'

/**
 * Puts the real page with its overlay hosts on top of a planner in memory and exports measurements
 * that return milliseconds, ratios or numbers of writes. All but the import start from `open`,
 * which loads a filled planner anew, adds rules and D-days if wanted and shows a day. `timeOf`
 * repeats a step on it and takes the median. They share this one root and `plannerStore`, so they
 * have to run one after another.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')))
/**
 * `flushSync` has the page in the document when this returns, so callers can go on to measure or
 * query it.
 */
const show = (day: DayKey, kind: PageKind = 'daily') =>
  flushSync(() =>
    root.render(
      <>
        <PageFace kind={kind} day={day} week={mondayOfKey(day)} front={null} interactive />
        <DDayOverlayHost />
        <RepeatFlowHost />
      </>,
    ),
  )

/** The rules begin after today, so that the measured day holds the same tasks with and without them. */
async function open(years: number, withRules = true) {
  const { entry, data, day } = fullPlanner(years)
  const { end: _end, ...endless } = entry
  plannerStore.useMemoryBook(endless, data)
  // The day after the later of the two: a planner day in the past gives tomorrow, one in the
  // future gives the day after it.
  const start = addDaysToKey(todayKey() > day ? todayKey() : day, 1)
  // The days run from 1 to 28 and begin again: n = 27 gives 28, n = 28 gives 1. No rule names a
  // day that some month lacks.
  const ruleOf = (n: number) => ({ freq: 'monthly' as const, on: [(n % 28) + 1], start })
  for (let n = 0; withRules && n < 50; n++)
    plannerStore.applyLinked((draft) =>
      extSet(draft, REPEATING_TASKS, randomUuid(), { text: `${n}`, rule: ruleOf(n), created: '' }),
    )
  // Every second D-day repeats: the 15 odd ones get a rule, the 15 even ones null.
  for (let n = 0; withRules && n < 30; n++)
    plannerStore.addLibraryDDay(`${n}`, addDaysToKey(start, n), n % 2 ? ruleOf(n) : null)
  show(day)
  await waitPaperFonts()
  return { day, start, task: plannerStore.getState().day(day).tasks[0]!.id }
}

// Both run once as the page loads, ahead of the measurements, so what they set off is part of the
// times.
writeRepeats()
watchRetyping()

/** The median of many, each until it is laid out and what it set off has run. */
async function timeOf(work: (step: number) => void, undo = () => {}): Promise<number> {
  const times: number[] = []
  // An odd number of rounds, so that the sorted times have a middle one, at index 15.
  for (let step = 0; step < 31; step++) {
    // Each round starts in a fresh frame, and waiting for it is not part of the time.
    await new Promise(requestAnimationFrame)
    const start = performance.now()
    // The clock of a page is coarse; a few in a row make up for that.
    for (let again = 0; again < 4; again++) {
      // Comes before the work, also the first time, and is measured with it. For the sheet and the
      // editor a time is therefore that of closing and opening.
      flushSync(undo)
      // Numbers the steps from 0 to 123 without a repetition, so `typed` can give a different text
      // each time.
      flushSync(() => work(step * 4 + again))
      await Promise.resolve()
      // Asking for a box makes the browser finish the layout now; otherwise that cost would fall
      // outside the measured time.
      document.body.getBoundingClientRect()
    }
    times.push((performance.now() - start) / 4)
  }
  return times.toSorted((a, b) => a - b)[15]!
}

/**
 * One to twelve letters in turn: step 11 gives twelve, step 12 gives one. Neighbouring steps
 * differ in length, so no step sets the text that is already there.
 */
const typed = (step: number) => 'a'.repeat((step % 12) + 1)

async function keyInTask(years: number, withRules: boolean): Promise<number> {
  const { day, task } = await open(years, withRules)
  beginEdit(taskEditKey(day, task))
  const time = await timeOf((step) => plannerStore.setTaskText(day, task, typed(step)))
  // Ends the edit before the next `open` puts another planner in place.
  endEdit()
  return time
}

export async function keyWithRules(years: number): Promise<number> {
  // By turns, so that a busy moment of the machine does not fall on one side.
  const ratios: number[] = []
  // Each round divides a time with rules by one without, so 1 means that the rules cost nothing.
  // The result is the middle one of five such ratios.
  for (let round = 0; round < 5; round++) ratios.push((await keyInTask(years, true)) / (await keyInTask(years, false)))
  return ratios.toSorted((a, b) => a - b)[2]!
}

/** In the dearest one: a D-day that stands on every day is renamed in the list as well. */
export async function keyInDDay(years: number): Promise<number> {
  // Measured first, because the `open` below replaces the planner it ran on.
  const inTask = await keyInTask(years, true)
  const { day, start } = await open(years)
  // Clears the day, so that the row found below belongs to the D-day added next.
  for (const { id } of plannerStore.getState().day(day).ddays) plannerStore.removeDDay(id, day)
  const id = plannerStore.addDDay(day, { title: 'a', date: addDaysToKey(start, 9) })!
  // Rendered at once, since the next line already looks for the input in the document.
  flushSync(() => overlayStore.getState().openDDay(day))
  document.querySelector<HTMLElement>('[data-dday-row] input')!.focus()
  return (await timeOf((step) => plannerStore.editDDay(id, day, { title: typed(step) }))) / inTask
}

export async function writesByTyping(years: number): Promise<number> {
  const { day, task } = await open(years)
  beginEdit(taskEditKey(day, task))
  let calls = 0
  // Counts in place of writing. It is put in after `open`, so calls made while the planner was
  // being set up are left out.
  Object.assign(plannerStore, { materialize: () => calls++ })
  await timeOf((step) => plannerStore.setTaskText(day, task, typed(step)))
  return calls
}

export async function openingSheet(years: number): Promise<number> {
  const { day } = await open(years)
  const { openDDay, close } = overlayStore.getState()
  return timeOf(() => openDDay(day), close)
}

export async function openingEditor(years: number): Promise<number> {
  const { day, task } = await open(years)
  const place = { book: plannerStore.getState().dataOf, day, taskId: task, anchor: new DOMRect(99, 99, 1, 1) }
  return timeOf(() => repeatFlowStore.setState({ open: { ...place, kind: 'create' } }), closeRepeatFlow)
}

async function changesByShowing(day: DayKey): Promise<number> {
  let changes = 0
  // Only updates that replace `data` count; a change elsewhere in the state, such as of the view,
  // keeps the same object.
  const stop = plannerStore.subscribe((now, before) => void (changes += Number(now.data !== before.data)))
  show(day, 'weekly')
  await partsLoaded()
  // Gives writes that come with a delay time to arrive before the counting stops.
  await new Promise((done) => setTimeout(done, 300))
  stop()
  return changes
}

export async function changesForNewWeek(years: number): Promise<number> {
  const changes = await changesByShowing(addDaysToKey((await open(years)).start, 14))
  // The rules cover the days 1 to 28 of a month, so any week has some to write. A count of zero
  // means that the writing did not run, and it must not pass for a good result.
  if (!changes) throw new Error('Nothing was written into the week')
  return changes
}

export async function changesForKnownWeek(years: number): Promise<number> {
  const { start } = await open(years)
  // The week is shown, then the next one, and only the return to the first is counted. What the
  // first showing wrote is thus there already.
  for (const days of [14, 21]) await changesByShowing(addDaysToKey(start, days))
  return changesByShowing(addDaysToKey(start, 14))
}

export async function importing(years: number): Promise<number> {
  const { entry, data, day } = fullPlanner(years)
  const calendar = new MemoryCalendar().install()
  // On the days after the planner's last, which are as empty in a small one as in a large one.
  const first = addDaysToKey(Object.keys(data.days).sort().at(-1) ?? day, 1)
  // 500 events on 170 days: the first 160 days get three each, the last ten get two.
  for (let n = 0; n < 500; n++) calendar.add(`${n}`, addDaysToKey(first, n % 170))
  calendarChoice(entry.id).set({ read: ['home'], write: null, confirmed: [calendarSourceId('me@example.org', 'Home')] })
  const times: number[] = []
  for (let round = 0; round < 11; round++) {
    // The same data is loaded for every round, so each import begins without the links of the one
    // before. The clock starts only after that.
    plannerStore.useMemoryBook(entry, data)
    plannerStore.applyLinked((draft) => setCalendarOn(draft, true))
    const start = performance.now()
    await runCalendarSync(() => parseDayKey(first)!.getTime())
    times.push(performance.now() - start)
    // An import that stopped early would look fast, so a round with any other number of links
    // fails instead of giving a time.
    if (calendarLinks(plannerStore.getState().data).size !== 500) throw new Error('Not all events came in')
  }
  return times.toSorted((a, b) => a - b)[5]!
}

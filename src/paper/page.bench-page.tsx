// Draws pages of a full planner and measures it; see `page.bench.ts`.

import { componentsDrawnBy } from '../../tests/drawn-components.ts'
import { fullPlanner, withDeskPads, withSameDaysNow } from '../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { formatDayKey } from '../core/calendar/local-dates.ts'
import type { DayKey, PageKind } from '../core/records/types.ts'
import { plannerStore } from '../store/planner-store.ts'
import { buildBoardModel } from './pads/desk/requests.ts'
import { buildPadSnapshot } from './pads/desktop/publish.ts'
import { applyTextRequest } from './pads/desktop/texts.ts'
import { readyBookId } from './pads/page-in-front.ts'
import { PageFace } from './page-face.tsx'
import './text/fonts.css'
import { waitPaperFonts } from './text/font-waits.ts'

/**
 * Mounts a page over a generated planner and reports either how long a change takes or how many
 * components it draws. `open` loads the planner into the one shared `plannerStore` and renders
 * into a new root; the measuring functions then change the store or show another day. Timed rounds
 * wait for a frame, draw synchronously and read a rectangle, so that layout falls inside the time.
 * Because the store is shared, two measurements must not overlap.
 */
async function open(years: number, kind: PageKind = 'daily', planner = fullPlanner(years)) {
  const { entry, data, day } = planner
  plannerStore.useMemoryBook(entry, data)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // `flushSync` finishes the drawing before `show` returns; without it the callers would stop
  // their clocks too early.
  const show = (shown: DayKey) =>
    flushSync(() => root.render(<PageFace kind={kind} day={shown} week={shown} front={null} />))
  show(day)
  // Fonts that arrived later would lay the page out again in the middle of a measurement.
  await waitPaperFonts()
  return { day, show }
}

const nextFrame = () => new Promise(requestAnimationFrame)

export const leafing = (years: number) => leafingIn('daily', years)
export const leafingWeeks = (years: number) => leafingIn('weekly', years)

/** Milliseconds from the wish for the next page until it is laid out; the median of many pages. */
async function leafingIn(kind: PageKind, years: number): Promise<number> {
  const { day, show } = await open(years, kind)
  // A weekly page moves seven days a step, so each step shows another week: step 3 is 21 days on.
  const days = kind === 'weekly' ? 7 : 1
  const times: number[] = []
  for (let step = 1; step <= 40; step++) {
    await nextFrame()
    const start = performance.now()
    show(addDaysToKey(day, step * days))
    // Reading the rectangle forces the pending layout, which would otherwise happen after the
    // clock stops.
    document.body.getBoundingClientRect()
    times.push(performance.now() - start)
  }
  // Of 40 sorted times, index 20 is the upper of the two middle ones.
  return times.toSorted((a, b) => a - b)[20]!
}

/** Milliseconds that one typed character takes. */
export async function typing(years: number): Promise<number> {
  const { type } = await openTask(years)
  const times: number[] = []
  for (let step = 0; step < 40; step++) {
    await nextFrame()
    const start = performance.now()
    type()
    document.body.getBoundingClientRect()
    times.push(performance.now() - start)
  }
  return times.toSorted((a, b) => a - b)[20]!
}

/** Opens today. The days around it are the same ones in each planner, so that only the planner's size differs. */
function openToday(years: number) {
  const planner = fullPlanner(years)
  // Both the data and the day are replaced, so the page opens on the current date rather than the
  // planner's own day.
  return open(years, 'daily', { ...planner, data: withSameDaysNow(planner.data), day: formatDayKey(new Date()) })
}

/** The median of many times, until the page is laid out. The first ones only warm up. */
async function usual(rounds: number, act: (round: number) => void): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    await nextFrame()
    const start = performance.now()
    flushSync(() => act(round))
    document.body.getBoundingClientRect()
    times.push(performance.now() - start)
  }
  // The first fifth is cut before sorting, while the times are still in order of rounds. Of 60
  // rounds 48 remain and index 24 is taken; of 13 rounds `slice(2.6)` drops two, leaving 11 and
  // index 5.
  const later = times.slice(rounds / 5).toSorted((a, b) => a - b)
  return later[later.length >> 1]!
}

/**
 * The day must have at least one task, or reading `id` throws.
 */
const taskOn = (day: DayKey) => plannerStore.getState().day(day).tasks[0]!.id

export async function key(years: number): Promise<number> {
  const { day } = await openToday(years)
  const task = taskOn(day)
  // Lengths run from 1 to 12 and start over, so no round stores the same text as the round before
  // it.
  return usual(60, (round) => plannerStore.setTaskText(day, task, 'a'.repeat(1 + (round % 12))))
}

/** Until the windows beside the planner can be told. */
export async function padKey(years: number): Promise<number> {
  const planner = fullPlanner(years)
  const day = formatDayKey(new Date())
  await open(years, 'daily', { ...planner, data: withDeskPads(planner), day })
  const [bookId, id] = [readyBookId()!, `pad ${day}`]
  // The snapshot and the board model are built inside the timed step, so their cost counts as part
  // of the key.
  const time = await usual(60, (round) => {
    applyTextRequest({ bookId, id, text: 'a'.repeat(1 + (round % 12)), since: 0, done: false })
    buildPadSnapshot()
    buildBoardModel()
  })
  // Round 59 is the last, and 1 + 59 % 12 gives 12 letters. Any other text means the requests did
  // not reach the pad and the times measured something else.
  if (buildBoardModel().day[0]?.text !== 'a'.repeat(12)) throw new Error('The pad has not taken the keys.')
  return time
}

export async function tick(years: number): Promise<number> {
  const { day } = await openToday(years)
  const task = taskOn(day)
  // Alternates 1 and 0, so each round after the first changes the mark again.
  return usual(60, (round) => void plannerStore.setMark(day, task, round % 2 ? 0 : 1))
}

export async function stroke(years: number): Promise<number> {
  const { day } = await openToday(years)
  return usual(60, (round) => {
    const { slots } = plannerStore.getState().day(day)
    // Each round takes the next even slot, from 0 to 118, and moves its value one on, with 5 going
    // back to 0. `with` throws beyond the end, so the day needs at least 119 slots.
    plannerStore.setSlots(day, slots.with(2 * round, (slots[2 * round]! + 1) % 6))
  })
}

export async function undo(years: number): Promise<number> {
  const { day } = await openToday(years)
  // Makes 60 differing changes beforehand, one for each of the 60 timed undo calls.
  for (let step = 0; step < 60; step++) plannerStore.setComment(day, `${step}`)
  return usual(60, () => void plannerStore.undo())
}

export async function turn(years: number): Promise<number> {
  const { day, show } = await openToday(years)
  // Goes backwards from yesterday, so every round shows a day not yet shown here.
  return usual(13, (round) => show(addDaysToKey(day, -1 - round)))
}

export async function drawnByTyping(years: number): Promise<number> {
  const { type } = await openTask(years)
  // The first call replaces the task's own text with one letter; the counted one only lengthens it
  // from `a` to `aa`.
  type()
  return (await componentsDrawnBy(type)).length
}

export async function drawnByLeafing(years: number): Promise<number> {
  const { day, show } = await open(years)
  return (await componentsDrawnBy(() => show(addDaysToKey(day, 1)))).length
}

async function openTask(years: number) {
  const { day } = await open(years)
  const { id } = plannerStore.getState().day(day).tasks[0]!
  let text = ''
  return {
    type() {
      // Grows to 13 letters, then the next call empties it, so the text changes on every call and
      // stays short.
      text = text.length > 12 ? '' : `${text}a`
      flushSync(() => plannerStore.setTaskText(day, id, text))
    },
  }
}

// Draws pages of a full planner and measures it; see `page.bench.ts`.

import { componentsDrawnBy } from '../../tests/drawn-components.ts'
import { fullPlanner } from '../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import type { DayKey, PageKind } from '../core/records/types.ts'
import { plannerStore } from '../store/planner-store.ts'
import { PageFace } from './page-face.tsx'
import './text/fonts.css'
import { waitPaperFonts } from './text/font-waits.ts'

async function open(years: number, kind: PageKind = 'daily') {
  const { entry, data, day } = fullPlanner(years)
  plannerStore.useMemoryBook(entry, data)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (shown: DayKey) =>
    flushSync(() => root.render(<PageFace kind={kind} day={shown} week={shown} front={null} />))
  show(day)
  await waitPaperFonts()
  return { day, show }
}

const nextFrame = () => new Promise(requestAnimationFrame)

export const leafing = (years: number) => leafingIn('daily', years)
export const leafingWeeks = (years: number) => leafingIn('weekly', years)

/** Milliseconds from the wish for the next page until it is laid out; the median of many pages. */
async function leafingIn(kind: PageKind, years: number): Promise<number> {
  const { day, show } = await open(years, kind)
  const days = kind === 'weekly' ? 7 : 1
  const times: number[] = []
  for (let step = 1; step <= 40; step++) {
    await nextFrame()
    const start = performance.now()
    show(addDaysToKey(day, step * days))
    document.body.getBoundingClientRect()
    times.push(performance.now() - start)
  }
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

export async function drawnByTyping(years: number): Promise<number> {
  const { type } = await openTask(years)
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
      text = text.length > 12 ? '' : `${text}a`
      flushSync(() => plannerStore.setTaskText(day, id, text))
    },
  }
}

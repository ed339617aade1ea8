/*
 * Checks that a repeating task appears on days without a record of their own, and that looking at
 * them writes nothing. A planner in memory gets one task repeated from today on; then day, week
 * and month faces, a printed sheet and the text search are asked for it. The store is shared by
 * the whole file, so the planner has to be opened before anything is drawn.
 */
import { flushSync } from 'react-dom'
import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { runAtOnce } from '../core/desk/steps.ts'
import { galleryEntries } from '../core/gallery/entries.ts'
import { searchWrittenText, writtenPages } from '../core/gallery/search.ts'
import { WindowPrintDocument } from './sheets/document.tsx'
import { todayKey } from '../store/nav/moves.ts'
import { plannerStore } from '../store/planner-store.ts'
import { bookEntry, plannerWith } from '../store/testing.ts'
import { PageFace } from '../paper/page-face.tsx'
import { pagesDrawn } from '../paper/picture/drawn.ts'

const today = todayKey()
/**
 * One day on each side of the start of the repeat: the first must lack the task, the second must
 * show it.
 */
const [yesterday, nextWeek] = [addDaysToKey(today, -1), addDaysToKey(today, 7)]
const entry = bookEntry(1)

/**
 * Weekly on all seven weekdays amounts to daily, and nothing falls before today.
 */
const everyDay = { freq: 'weekly', on: [1, 2, 3, 4, 5, 6, 7], start: today } as const

function openPlanner(): void {
  plannerStore.useMemoryBook(entry, plannerWith(''))
  const task = plannerStore.addTask(today, 0)
  plannerStore.setTaskText(today, task, 'water')
  // `as const` makes the list of weekdays readonly, so a fresh array is passed.
  plannerStore.createRepeat(today, task, { ...everyDay, on: [...everyDay.on] }, [], today)
  plannerStore.addLibraryDDay('harvest', addDaysToKey(today, 30))
}

/**
 * `flushSync` commits the render before `pagesDrawn` looks at the place; the text is read once
 * that has settled.
 */
async function textOf(what: ReactNode): Promise<string> {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  onTestFinished(() => root.unmount())
  flushSync(() => root.render(what))
  await pagesDrawn(place)
  return place.textContent
}

const still = (kind: 'daily' | 'weekly' | 'monthly', day: string) => (
  <PageFace kind={kind} day={day} week={day} front={null} interactive={kind === 'monthly'} />
)

test('a day that nobody has opened shows what repeats, wherever it is looked at, and stays unwritten', async () => {
  openPlanner()
  // Taken after the setup and before the first drawing, for the identity check at the end.
  const { data } = plannerStore.getState()
  const opened = await textOf(still('daily', nextWeek))
  expect([opened.includes('water'), opened.includes('harvest')]).toEqual([true, true])
  expect(await textOf(still('daily', yesterday))).not.toContain('water')
  // The week around today + 7 begins on today + 1 at the earliest, so all seven days lie after the
  // start.
  expect((await textOf(still('weekly', nextWeek))).match(/water/g)).toHaveLength(7)
  // The month of today + 62 begins no earlier than today + 32, so the repeat covers it whole; the
  // shortest has 28 days, hence more than 27.
  expect((await textOf(still('monthly', addDaysToKey(today, 62)))).match(/water/g)!.length).toBeGreaterThan(27)
  const sheet = {
    token: 1,
    layout: 'dailyA4',
    cutGuides: false,
    today,
    sheets: [[{ day: nextWeek }]],
    onRendered: () => {},
  } as const
  expect(await textOf(<WindowPrintDocument store={plannerStore} {...sheet} />)).toContain('water')
  const pages = writtenPages(data, galleryEntries(data, entry, today, 1), 1, today, entry)
  // Of the days to come the next one alone: others would hide what is looked for.
  const found = runAtOnce(searchWrittenText(pages, 'water')).hits.map(({ entry: { day } }) => day)
  expect(found).toEqual([today, addDaysToKey(today, 1)])
  // `toBe` compares the object itself: even an equal copy put in its place would fail.
  expect(plannerStore.getState().data).toBe(data)
})

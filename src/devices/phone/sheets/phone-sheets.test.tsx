/*
 * Drives the phone's sheets and the card for a skipped day through their stores, then checks both
 * the document and the stores. show mounts the two on a planner in memory and opens 11 March 2026.
 * flushSync has React finish rendering before the next line looks at the page; polls are left for
 * what takes time, such as a sheet sliding out.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { samplePlanner } from '../../../paper/sample-planner.ts'
import { skipDayWithJournal } from '../../../paper/tools/page-work.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { publishMirror } from '../../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { openSheet, phoneUiStore } from '../../../ui/state/phone-ui.ts'
import { PhoneSheets } from './phone-sheets.tsx'
import { dailyHeadTopStore, SkippedDayCard } from './skipped-day-card.tsx'

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]

function show(): void {
  const { entry, data } = samplePlanner('ko')
  // The start is moved to 10 March, so the month on show also has days from before the planner.
  plannerStore.useMemoryBook({ ...entry, start: '2026-03-10T00:00:00Z' }, data)
  sharedStore.setState({ kind: 'daily' })
  navStore.getState().set({ day: '2026-03-11' })
  const stop = publishMirror()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() =>
    root.render(
      <>
        <PhoneSheets />
        <SkippedDayCard />
      </>,
    ),
  )
  // The phone's state outlives the root, so the asked sheet and the tucked buttons are put back
  // for the next test.
  onTestFinished(() => {
    root.unmount()
    stop()
    phoneUiStore.setState(phoneUiStore.getInitialState())
  })
}

test('the calendar goes to a day of the planner, and to no other', async () => {
  show()
  flushSync(() => openSheet('date'))
  // The buttons are the days of March in order, so index n is day n + 1: 8 is the 9th, one day too
  // early for this planner, and 19 is the 20th.
  const days = all('.qm-month-days > button')
  days[8]!.click()
  expect([navStore.getState().day, phoneUiStore.getState().sheet]).toEqual(['2026-03-11', 'date'])
  flushSync(() => days[19]!.click())
  // The day has changed already, but the sheet is still in the document in its closing state. The
  // poll below waits until it is gone.
  expect([navStore.getState().day, all('.qm-sheet.closing').length]).toEqual(['2026-03-20', 1])
  await expect.poll(() => all('.qm-sheet')).toEqual([])
})

test('the planner menu offers what the head bar has no room for', () => {
  show()
  // Opens the menu for a kind of page, with both head bar flags set or both cleared, and returns
  // the texts of its rows in order.
  const rows = (kind: 'daily' | 'weekly', tucked: boolean) => {
    flushSync(() => {
      sharedStore.setState({ kind })
      phoneUiStore.setState({ sheet: 'book', headerTuck: { gallery: tucked, extras: tucked } })
    })
    return all('.tb-item').map((row) => row.textContent)
  }
  // A day with nothing tucked away gives the common rows. further leaves these out, so the lists
  // below hold just what the kind or the flags add.
  const always = rows('daily', false)
  const further = (kind: 'daily' | 'weekly', tucked: boolean) =>
    rows(kind, tucked).filter((row) => !always.includes(row))
  expect(further('daily', true)).toEqual(['이미지로 공유…', '페이지 모아보기'])
  expect(further('weekly', false)).toEqual(['이번 주를 이미지로 공유…'])
  expect(further('weekly', true)).toEqual(['이번 주를 이미지로 공유…', 'D-day — 오늘에 붙이기', '페이지 모아보기'])
  // The menu has no closing phase, unlike the sheets, so it can be checked at once.
  flushSync(() => openSheet(null))
  expect(all('[role="menu"]')).toEqual([])
})

test('a skipped day that was written on elsewhere is restored from its card', async () => {
  show()
  // Taken before the skip, to serve as the pages written elsewhere.
  const { days } = plannerStore.getState().data
  skipDayWithJournal('2026-03-11')
  const { entry } = samplePlanner('ko')
  // Joins the data after the skip with the pages from before it: the day still counts as skipped,
  // yet has its tasks again.
  flushSync(() => plannerStore.useMemoryBook(entry, { ...plannerStore.getState().data, days }))
  // The store has a top only while the card is up, so null stands for no card here and after the
  // restoring.
  await expect.poll(() => dailyHeadTopStore.getState().top).not.toBeNull()
  all('.ph-skipped > button')[0]!.click()
  await expect.poll(() => [all('.ph-skipped'), dailyHeadTopStore.getState().top]).toEqual([[], null])
  // Restoring has to keep the tasks that came with the reloaded pages.
  expect(plannerStore.getState().day('2026-03-11').tasks).toEqual(days['2026-03-11']!.tasks)
})

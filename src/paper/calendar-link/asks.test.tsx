/*
 * Plays the calendar link through the real page in a browser, with a `MemoryCalendar` in place of
 * the device. `begin` opens a planner in memory, stores its calendar choice, renders a daily page
 * beside `CalendarAskHost` and then starts the link. The tests edit through the store or the page,
 * answer the questions by their buttons, and poll what the calendar holds, because the runs are
 * asynchronous.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { MemoryCalendar } from '../../../tests/memory-calendar.ts'
import { calendarSourceId } from '../../core/calendar-link/events.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setFeatureFlags } from '../../store/shared/features.ts'
import { bookEntry, bookId, plannerWith } from '../../store/testing.ts'
import { PageFace } from '../page-face.tsx'
import { saveCalendarSettings } from './actions.ts'
import { CalendarAskHost } from './asks.tsx'
import { runCalendarSync, startDeviceCalendarLink, turnOnDeviceCalendar } from './service.ts'

const today = todayKey()
/**
 * Reads the store again at each call, so a test sees the tasks as they are by then.
 */
const tasks = () => plannerStore.getState().day(today).tasks
const press = (name: string) => page.getByRole('button', { name, exact: true }).click()

/**
 * The order counts: the flag, the calendar and the settings must stand before the link starts and
 * is turned on.
 */
async function begin(): Promise<MemoryCalendar> {
  setFeatureFlags(true)
  const calendar = new MemoryCalendar().install()
  plannerStore.useMemoryBook(bookEntry(1), plannerWith(''))
  // The source is confirmed beforehand, so events come in without a preview to accept.
  saveCalendarSettings(bookId(1), {
    read: ['home'],
    write: 'home',
    confirmed: [calendarSourceId('me@example.org', 'Home')],
  })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() =>
    root.render(
      <>
        <PageFace kind="daily" day={today} week={today} front={null} interactive />
        <CalendarAskHost />
      </>,
    ),
  )
  const stop = startDeviceCalendarLink()
  onTestFinished(() => {
    stop()
    root.unmount()
    setFeatureFlags(false)
  })
  await turnOnDeviceCalendar()
  return calendar
}

test('a task with a reminder is sent after a question, and its event follows it by itself', async () => {
  const calendar = await begin()
  const id = plannerStore.addTask(today, 0)
  flushSync(() => plannerStore.setTaskText(today, id, 'call'))
  // The reminder is what makes sending a question; its answer clears `rm`, as checked below.
  plannerStore.setReminder(today, id, '2099-01-01T09:00')
  await userEvent.click(document.querySelector('[data-task-line]')!, { button: 'right' })
  await page.getByRole('menuitem', { name: '캘린더에 보내기' }).click()
  await press('미리 알림 지우고 보내기')
  const titles = () => Array.from(calendar.stored.values(), ({ title }) => title)
  await expect.poll(titles).toEqual(['call'])
  expect(tasks()[0]!.rm).toBeUndefined()
  // No run is asked for here: the changed text has to reach the event through the started link.
  plannerStore.setTaskText(today, id, 'call back')
  await expect.poll(titles).toEqual(['call back'])
})

test('events beyond the lines are listed apart; deleted tasks are asked about one by one, and only in their planner', async () => {
  const calendar = await begin()
  // In a replacement string `$&` stands for the match, so these titles show whether a text is put
  // in literally. With 15 lines on the page, 18 events leave 3 for the pill.
  for (let n = 0; n < 18; n++) calendar.add(`$& ${n}`, today)
  await expect.element(page.getByRole('button', { name: '+3개' })).toBeVisible()
  expect(document.querySelectorAll('[data-task-line]')).toHaveLength(15)

  for (const { id } of tasks().slice(0, 2)) plannerStore.deleteTask(today, id)
  await runCalendarSync()
  // A clock one minute ahead lets this run take for deleted what the run before found missing.
  await runCalendarSync(() => Date.now() + 60_000)
  const question = page.getByText(/^‘\$& \d+’ 할 일을 지웠어요/)
  await expect.element(question).toBeVisible()
  // Kept so that the first planner can be opened again with its links after the switch.
  const { data } = plannerStore.getState()
  plannerStore.useMemoryBook(bookEntry(2), plannerWith(''))
  await expect.element(question).not.toBeInTheDocument()
  plannerStore.useMemoryBook(bookEntry(1), data)
  // Two tasks were deleted, so two questions follow one another. The first answer keeps its event
  // and the second removes it: 18 - 1 = 17.
  await press('일정은 남기기')
  await press('일정도 지우기')
  await expect.poll(() => calendar.stored.size).toBe(17)
})

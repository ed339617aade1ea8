/*
 * Mounts a daily page in its time log form in a real browser, works it by keyboard and pointer,
 * and compares the result with the planner store. Before each test a sample planner is put in
 * memory, its day is switched to the time log and the page is rendered; afterwards any edit is
 * ended and the page taken down. The tests go through the time picker first, then the memo, then
 * the strip with its notes and strokes. Because they share one global store, each relies on that
 * fresh start.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { timeLogEntryOf, timeLogMemo } from '../../../core/time-log/time-log.ts'
import { openDay } from '../../../store/nav/open.ts'
import { startNavSync } from '../../../store/nav/sync.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { setSharedStore } from '../../../store/shared/view-state.ts'
import { closeFloating } from '../../../ui/overlays/floating.tsx'
import { endEdit } from '../../../ui/state/editing.ts'
import { PageFace } from '../../page-face.tsx'
import { sampleDay as day, samplePlanner } from '../../sample-planner.ts'

let root: Root
/**
 * Read anew at each call, since a day kept in a variable would go on showing the state before a
 * change.
 */
const record = () => plannerStore.getState().day(day)
const timeOf = (task: number) => timeLogEntryOf(plannerStore.getState().data, day, record().tasks[task]!.id)
const openTime = (task: number) => {
  const button = document.querySelector<HTMLElement>(`[data-tlog-time="${record().tasks[task]!.id}"]`)!
  // Flushed, so that the picker is in the document when the next line looks for it.
  flushSync(() => button.click())
}
/**
 * A locator, not an element: it is looked up at each use and so finds the field again after the
 * picker moves to another task.
 */
const field = () => page.getByRole('textbox', { name: '시간' })

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  // A day with timetable notes keeps its page.
  for (const note of record().notes) plannerStore.removeNote(day, note.id)
  plannerStore.swapPage(day, 'tlog')
  root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<PageFace kind="daily" day={day} week={day} front={null} scale={0.5} />))
})
afterEach(() => {
  // Ended while the page is still mounted, so that no open edit is carried into the next test.
  endEdit()
  root.unmount()
})

test('times are typed from task to task, each as one step', async () => {
  // A start alone is refused with a request for the end, and the picker stays open for the second
  // try. 9-10:30 is then kept as minutes of the day, 540 to 630.
  openTime(0)
  await userEvent.fill(field(), '9')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('alert')).toHaveTextContent('끝 시간도 적어 주세요')
  await userEvent.fill(field(), '9-10:30')
  await userEvent.keyboard('{Tab}')
  // The next task goes on where the last one ended.
  await expect.element(field()).toHaveAttribute('placeholder', '10:30–11:30')
  // Nothing was typed for the second task, so Enter takes the suggested hour from the placeholder,
  // 630 to 690.
  await userEvent.keyboard('{Enter}')
  await expect.element(field()).not.toBeInTheDocument()
  expect([timeOf(0), timeOf(1)]).toEqual([
    { s: 540, e: 630 },
    { s: 630, e: 690 },
  ])
  // One step back takes away the second time and leaves the first, so the two were not stored as
  // one change.
  plannerStore.undo()
  expect([timeOf(0), timeOf(1)]).toEqual([{ s: 540, e: 630 }, null])

  // A new time takes the place of the old one.
  openTime(0)
  // Typed without emptying the field first: the old time has to give way to the first key, or both
  // would run together.
  await userEvent.keyboard('13-14{Enter}')
  expect(timeOf(0)).toEqual({ s: 780, e: 840 })
})

test('what cannot be read is told by each way on, makes no time, and moves no button', async () => {
  openTime(0)
  const button = (name: string) =>
    [...document.querySelectorAll<HTMLElement>('.tl-picker .kit-btn')].find((each) => each.textContent === name)!
  // The message must find its place without pushing the buttons, so their offset is compared
  // before and after it appears.
  const doneTop = () => button('완료').offsetTop
  const top = doneTop()
  for (const way of ['+1시간', '완료']) {
    // The second text replaces the first, so the press meets 25:00. Neither may raise the message
    // while it is being typed; that waits for the button.
    for (const typed of ['2', '25:00']) await userEvent.fill(field(), typed)
    await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
    button(way).click()
    await expect.element(page.getByRole('alert')).toHaveTextContent('시간을 읽지 못했어요')
    expect([doneTop(), timeOf(0)]).toEqual([top, null])
  }
  await userEvent.keyboard('{Escape}')
})

test('closing an untouched picker keeps a time that would read differently, and Escape stores nothing', async () => {
  const { id } = record().tasks[0]!
  // The end is smaller than the start, a pair that typing need not give back. It is set directly
  // in the store, and Enter on the untouched field has to leave both numbers alone.
  plannerStore.setTaskTime(day, id, { s: 1260, e: 600 })
  openTime(0)
  await expect.element(field()).toHaveValue('21:00–10:00')
  await userEvent.keyboard('{Enter}')
  await expect.element(field()).not.toBeInTheDocument()
  expect(timeOf(0)).toEqual({ s: 1260, e: 600 })
  openTime(1)
  await userEvent.fill(field(), '1-2')
  // The reading is shown before anything is stored, which proves that Escape has a valid time to
  // throw away.
  await expect.element(page.getByText('오전 1:00 – 오전 2:00')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(field()).not.toBeInTheDocument()
  expect(timeOf(1)).toBeNull()
})

test('the picker outlasts another window, and the lock takes only a time that was typed', async () => {
  // All three rounds use the same task, so the one that stores a time must come last: the first
  // two expect to find none. The second types a time and clears it again, which counts as nothing
  // typed.
  for (const [typed, stored] of [
    [[], null],
    [['14:00-15:30', ''], null],
    [['14:00-15:30'], { s: 840, e: 930 }],
  ] as const) {
    openTime(1)
    await expect.element(field()).toBeInTheDocument()
    for (const text of typed) await userEvent.fill(field(), text)
    // Sent to the window itself, as when another window comes to the front. The picker must stay
    // and keep the focus; closeFloating is what ends it.
    dispatchEvent(new Event('blur'))
    await expect.element(field()).toHaveFocus()
    closeFloating()
    await expect.element(field()).not.toBeInTheDocument()
    expect(timeOf(1)).toEqual(stored)
  }
})

test('the memo is written on the row that was pressed, and ends with its third', async () => {
  const memo = page.getByRole('textbox', { name: 'MEMO' })
  const written = () => timeLogMemo(plannerStore.getState().data, day)
  const { height } = memo.element().getBoundingClientRect()
  // Pressed at half height, on the second of three rows. The newline in front of the word in the
  // result is the empty first row.
  await userEvent.click(memo, { position: { x: 20, y: height / 2 } })
  // The first Enter opens the third row, the second finds no further one and adds nothing. Ending
  // the edit drops the empty row at the end but keeps the one in front, which holds the word in
  // its place.
  await userEvent.keyboard('둘{Enter}{Enter}')
  expect(written()).toBe('\n둘\n')
  endEdit()
  expect(written()).toBe('\n둘')
})

test('a day that its memo keeps a time log stays one while the words are replaced', async () => {
  // The sync starts at once and hands back its stop, which runs when this test is over.
  onTestFinished(startNavSync())
  openDay(day)
  plannerStore.swapPage(day, 'daily')
  for (const slot of [0, 1, 2]) plannerStore.setDayLink(plannerStore.getState().dataOf!, day, 'daily', slot, '')
  flushSync(() => plannerStore.setTlogMemo(day, '토너'))
  await userEvent.click(page.getByRole('textbox', { name: 'MEMO' }))
  // The memo is empty for a moment between deleting and typing. If the page changed its form then,
  // the new word would have no field to go to.
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}비누')
  expect(timeLogMemo(plannerStore.getState().data, day)).toBe('비누')
})

test('what is written on the timetable in the week stands at its time, and painting there leaves it', () => {
  plannerStore.setTlogMemo(day, '토너')
  flushSync(() => {
    for (const [start, text] of [
      [18, '치과'],
      [21, '미사'],
      [21, '합창'],
    ] as const)
      plannerStore.updateNoteText(day, plannerStore.addNote(day, [start, start]), text)
  })
  const strip = document.querySelector<HTMLElement>('[data-timetable]')!
  const { top, height } = strip.getBoundingClientRect()
  // The words on the strip are found by their title. Dividing by the measured height cancels the
  // half scale of the page and gives the cell in which each begins.
  const written = () =>
    [...strip.querySelectorAll('[title]')].map((note) => [
      note.textContent,
      Math.round(((note.getBoundingClientRect().top - top) / height) * 144),
    ])
  // The last two are both noted at 21; the later one is moved two cells down so that both can be
  // read.
  const shown = [
    ['치과', 18],
    ['미사', 21],
    ['합창', 23],
  ]
  expect(written()).toEqual(shown)
  setSharedStore({ tool: 'eraser' })
  // A scripted event has no active pointer behind it, and the browser's own method would throw for
  // its id.
  strip.setPointerCapture = () => {}
  // Near the right edge, so over the cells and not the hour labels. The button is left out because
  // it defaults to 0, the one the strip accepts. The height of 18.5 is the middle of the cell
  // where the first note stands.
  const at = { pointerId: 7, pointerType: 'mouse', bubbles: true, clientX: strip.getBoundingClientRect().right - 5 }
  for (const type of ['pointerdown', 'pointerup'])
    flushSync(() => {
      strip.dispatchEvent(new PointerEvent(type, { ...at, clientY: top + (18.5 * height) / 144 }))
    })
  expect(written()).toEqual(shown)
})

test('beside its hours the strip is painted by whole hours', () => {
  setSharedStore({ tool: 'pen', category: 2 })
  const strip = document.querySelector<HTMLElement>('[data-timetable]')!
  strip.setPointerCapture = () => {}
  const { left, top, height } = strip.getBoundingClientRect()
  const point = (type: string, cell: number) => {
    const clientY = top + ((cell + 0.5) * height) / 144
    // Three pixels from the left edge is on the hour labels, where the stroke goes by whole hours.
    const init = { pointerId: 7, pointerType: 'mouse', button: 0, bubbles: true, clientX: left + 3, clientY }
    flushSync(() => void strip.dispatchEvent(new PointerEvent(type, init)))
  }
  const before = record().slots
  point('pointerdown', 110)
  point('pointermove', 115)
  point('pointerup', 115)
  // Cells 110 and 115 lie in two neighbouring hours, 108 to 113 and 114 to 119, so all twelve
  // cells are filled. A single undo then gives back the slots from before the stroke.
  expect(record().slots.slice(108, 120)).toEqual(Array(12).fill(2))
  plannerStore.undo()
  expect(record().slots).toEqual(before)
})

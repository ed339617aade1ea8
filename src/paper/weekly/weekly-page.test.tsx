/*
 * Drives the weekly page in a real browser, with clicks, keys and pointer events, and reads the
 * outcome from the planner store and the drawn page. Each test starts from the same sample
 * planner, held in memory and drawn before the test begins. The stores are shared by the whole
 * module, so a test that changes more than the planner has to put it back itself. Edits made
 * straight on the store are wrapped in `flushSync` where the page must show them at once.
 */
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { writeDayLinks } from '../../core/links/day-links.ts'
import { setSkippedIn } from '../../core/page-plan/hidden-days.ts'
import { setBaseFace } from '../../core/page-plan/operations.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import { weekText } from '../../core/weekly/texts.ts'
import { taskEditKey } from '../../store/edit-keys.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { followWriting } from '../../ui/input/still-writing.ts'
import { beginEdit, endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { followDayOfWeek } from './last-day.ts'

/**
 * The last three days of one week. The page and the store are both given the Friday where a week
 * is asked for.
 */
const [friday, saturday, sunday] = ['2026-03-13', '2026-03-14', '2026-03-15'] as const
let root: Root
let stop: () => void
/**
 * Draws at once, so a test can query the page on the next line. A second call updates the same
 * root instead of mounting another page.
 */
const show = (interactive = true) =>
  flushSync(() =>
    root.render(<PageFace kind="weekly" day={friday} week={friday} front={null} interactive={interactive} />),
  )
/**
 * Texts in the order in which the store holds them, which is what the tests compare.
 */
const tasks = (day: string) =>
  plannerStore
    .getState()
    .day(day)
    .tasks.map(({ text }) => text)
const week = () => plannerStore.getState().week(friday)
const column = (day: string) => document.querySelector<HTMLElement>(`[data-week-day="${day}"]`)!
/**
 * Finds the row by the task's id, as the page does not carry its text in an attribute. The text
 * has to be there; of two equal ones the first is taken.
 */
const line = (day: string, text: string) => {
  const { id } = plannerStore
    .getState()
    .day(day)
    .tasks.find((task) => task.text === text)!
  return column(day).querySelector<HTMLElement>(`[data-week-task="${id}"] [data-task-line]`)!
}
/**
 * In coordinates of the window, as pointer events carry them.
 */
const centre = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect()
  return { clientX: x + width / 2, clientY: y + height / 2 }
}

// The fixed dates keep the sample the same whenever the tests run.
beforeEach(() => {
  const { book, data } = buildSamplePlanner(
    new Date(2026, 2, 15),
    '5A3B1E00-0000-4000-8000-000000000000',
    new Date(2026, 2, 15),
  )
  // Has to come before `show`, which draws from this book.
  plannerStore.useMemoryBook(book, data)
  // Tells the store which field is being typed in. The returned function takes the listener off
  // again.
  stop = onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })
  root = createRoot(document.body.appendChild(document.createElement('div')))
  show()
})
// The edit ends while the listener and the page are still there, so the store hears of it too.
afterEach(() => {
  endEdit()
  stop()
  root.unmount()
})

test('a week is planned with its goal, its stars and tasks one after another', async () => {
  await userEvent.click(document.querySelector('[data-task-line^="wg|"]')!)
  await userEvent.keyboard('{Control>}a{/Control}푹 쉬기{Enter}')
  await userEvent.click(document.querySelector('[data-week-star="3"]')!)
  expect(week()).toMatchObject({ goal: '푹 쉬기', stars: 3 })
  // Star 3 is the one already given. Choosing it again takes all stars away, here by key.
  document.querySelector<HTMLElement>('[data-week-star="3"]')!.focus()
  await userEvent.keyboard('{Enter}')
  expect(week().stars).toBe(0)

  // The sample has tasks of its own; the new ones are expected behind them.
  const before = tasks(sunday)
  await userEvent.click(column(sunday).querySelector('[data-free-lines]')!)
  // Enter behind the second word opens a third line. Escape leaves it empty, and no task remains
  // of it.
  await userEvent.keyboard('우유{Enter}빵{Enter}{Escape}')
  expect(tasks(sunday)).toEqual([...before, '우유', '빵'])

  // Up and down lead from line to line, and below the last one to a new task.
  await userEvent.click(line(sunday, '빵'))
  // Down from the last line begins a new task, which gets its word. Two steps up pass the second
  // line and reach the first, which gets the "!"; one step down gives the middle one its "?".
  await userEvent.keyboard('{ArrowDown}잼{ArrowUp}{ArrowUp}!{ArrowDown}?{Escape}')
  expect(tasks(sunday)).toEqual([...before, '우유!', '빵?', '잼'])
})

test('a week leads to the day that was pressed or written on last', async () => {
  // The page is drawn directly, without the app around it, so the kind of page and the place in
  // the book are set by hand.
  sharedStore.setState({ kind: 'weekly' })
  navStore.getState().set({ day: friday, week: '2026-03-09' })
  // `followDayOfWeek` starts at once and returns its own end, which is what gets registered here.
  onTestFinished(followDayOfWeek())
  onTestFinished(() => sharedStore.setState({ kind: 'daily' }))
  await userEvent.click(column(saturday).querySelector('[data-task-mark]')!)
  expect(currentPos().day).toBe(saturday)
  await userEvent.click(column(friday).querySelector('[data-free-lines]')!)
  await userEvent.keyboard('우유{Escape}')
  expect(currentPos().day).toBe(friday)
  // Opened without a press, so that the day can follow from the writing alone.
  beginEdit(taskEditKey(sunday, plannerStore.getState().day(sunday).tasks[0]!.id), 'key')
  await userEvent.keyboard('!{Escape}')
  expect(currentPos().day).toBe(sunday)

  // The same must hold for the diary look of the page.
  plannerStore.stepCleanup((data) => extSet(data, 'looks', 'pages', { w: 'diary' }))
  // The diary is loaded when it is first needed, so its fields are not there right after the
  // change.
  const cell = await vi.waitUntil(() => document.querySelector(`[data-diary-day="${saturday}"] [data-ruled-field]`))
  await userEvent.click(cell!)
  await userEvent.keyboard('눈{Escape}')
  expect(currentPos().day).toBe(saturday)
})

test('the menu of a task is the same by key as by mouse', async () => {
  // Taken before any menu opens, so that it can be focused for the second half.
  const mark = column(sunday).querySelector<HTMLElement>('[data-task-mark]')!
  // Reads the labels, then closes the menu and waits until it is gone. Otherwise the second call
  // could find the first menu and compare it with itself.
  const items = async () => {
    const menu = await vi.waitUntil(() => document.querySelector('[role="menu"]'))
    const labels = [...menu!.querySelectorAll('[role^="menuitem"]')].map((item) => item.textContent)
    await userEvent.keyboard('{Escape}')
    await vi.waitUntil(() => !document.querySelector('[role="menu"]'))
    return labels
  }
  await userEvent.click(column(sunday).querySelector('[data-task-line]')!, { button: 'right' })
  const byMouse = await items()
  mark.focus()
  // Shift and F10 is the usual key for a context menu. The mouse pressed the text, the key starts
  // from the mark.
  await userEvent.keyboard('{Shift>}{F10}{/Shift}')
  expect(await items()).toEqual(byMouse)
})

test('tasks that are begun in the week take the free lines of their day: behind the last one, then further up', async () => {
  // Leaves the column empty, so that the rows below are known exactly.
  plannerStore.deleteTasks(
    sunday,
    plannerStore
      .getState()
      .day(sunday)
      .tasks.map(({ id }) => id),
  )
  // Rows 0 and 13 leave one free row behind the last task and twelve between the two.
  flushSync(() => {
    for (const [row, text] of [
      [0, '우유'],
      [13, '일기'],
    ] as const)
      plannerStore.setTaskText(sunday, plannerStore.addTask(sunday, row), text)
  })
  await userEvent.click(column(sunday).querySelector('[data-free-lines]')!)
  // The first word goes behind row 13, to row 14. Nothing is free behind that, so the next two
  // take rows 1 and 2, and the last Enter opens one more empty line.
  await userEvent.keyboard('빵{Enter}잼{Enter}차{Enter}')
  // Row and text together, without the empty task that may still be open.
  const written = () =>
    plannerStore
      .getState()
      .day(sunday)
      .tasks.filter(({ text }) => text)
      .map(({ row, text }) => `${row} ${text}`)
  expect(written()).toEqual(['0 우유', '1 잼', '2 차', '13 일기', '14 빵'])
  // The empty one between them leads on as it would below all others.
  await userEvent.keyboard('{Tab}')
  // Nothing was written in the empty line, so Tab leaves the day instead of going on to row 13.
  expect(column(sunday).contains(document.activeElement)).toBe(false)
  await userEvent.keyboard('{Escape}')
  expect(written()).toHaveLength(5)
})

test('a goal that was written in two lines is corrected in one, and keeps both', async () => {
  // The field shows "bread milk" on one line. Five steps from the start are behind "bread", still
  // in the first line; six are behind the break, in the second. Backspace there removes the break
  // itself, and the goal becomes one line.
  const cases: [keys: string, goal: string][] = [
    [' tea', 'bread\nmilk tea'],
    ['{Home}brown ', 'brown bread\nmilk'],
    ['{Home}{ArrowRight>5/} rolls', 'bread rolls\nmilk'],
    ['{Home}{ArrowRight>6/}oat ', 'bread\noat milk'],
    ['{Home}{ArrowRight>6/}{Backspace}, ', 'bread, milk'],
  ]
  for (const [keys, goal] of cases) {
    // Each case starts from the same two lines, whatever the one before left behind.
    plannerStore.editWeek(friday, (record) => void (record.goal = 'bread\nmilk'))
    // Behind its end.
    await userEvent.click(document.querySelector('[data-task-line^="wg|"]')!)
    await userEvent.keyboard(keys)
    // The break is kept in the goal but is not part of what the field holds.
    expect(document.querySelector<HTMLTextAreaElement>('[data-daily-field]')!.value).not.toContain('\n')
    await userEvent.keyboard('{Enter}')
    expect(week().goal, keys).toBe(goal)
  }
})

test('a day whose links keep its old page is not named by the one that its weekday got since', () => {
  const thursday = '2026-03-12'
  const stamp = { id: 'a', now: '2026-03-01T00:00:00Z', today: '2026-03-01' }
  flushSync(() =>
    plannerStore.stepEdit(undoLabel('edit'), (data) => {
      // Both days start without a record, so the link is what sets them apart.
      for (const day of [thursday, friday]) delete data.days[day]
      writeDayLinks(data, friday, [{ u: '서점', at: 1 }])
      // Weekdays 4 and 5 are Thursday and Friday. Both get the new face, yet only Thursday is
      // tagged with it: Friday has a link, and Saturday's weekday was not changed.
      for (const weekday of [4, 5]) setBaseFace(data, { face: 'tlog', weekday }, { ...stamp, id: `${weekday}` })
    }),
  )
  const tags = (day: string) => [...column(day).querySelectorAll('[role="img"]')].map((tag) => tag.textContent)
  expect([thursday, friday, saturday].map(tags)).toEqual([['타임로그 플래너'], [], []])
})

/** Holds the task and takes it there with a mouse. */
async function drag(from: HTMLElement, to: { clientX: number; clientY: number }): Promise<void> {
  // The fields that all four events share; one pointer id makes them a single gesture.
  const pointer = { pointerId: 1, pointerType: 'mouse', bubbles: true, cancelable: true }
  from.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, ...centre(from) }))
  // The task has to be held before it moves, or the gesture does not count as a drag.
  await new Promise((held) => setTimeout(held, 400))
  const { clientX, clientY } = centre(from)
  // A short step sideways before the long one to the target. All events go to the element that was
  // pressed, even when the pointer is far from it.
  from.dispatchEvent(new PointerEvent('pointermove', { ...pointer, clientX: clientX + 12, clientY }))
  from.dispatchEvent(new PointerEvent('pointermove', { ...pointer, ...to }))
  from.dispatchEvent(new PointerEvent('pointerup', { ...pointer, ...to }))
}

test('a held task is dragged to another day, and to another line of its own', async () => {
  const before = tasks(saturday)
  // The default only satisfies the type: the sample's Saturday has tasks.
  const [first = '', ...others] = before
  await drag(line(saturday, first), centre(column(sunday)))
  expect(tasks(saturday)).not.toContain(first)
  expect(tasks(sunday)).toContain(first)
  // One step back undoes the whole move, the leaving and the arriving.
  flushSync(() => plannerStore.undo())
  expect(tasks(saturday)).toEqual(before)

  // The others have one highlighter and stay together.
  await drag(line(saturday, first), centre(line(saturday, others.at(-1)!)))
  // Dropped on the last of the others, the task ends up behind it.
  expect(tasks(saturday)).toEqual([...others, first])
  expect(document.querySelector('[data-week-drag-chip], [data-week-drop]')).toBeNull()
})

test('a task that is still being written is dragged as well, once the pointer has left its field', async () => {
  await userEvent.click(column(sunday).querySelector('[data-free-lines]')!)
  await userEvent.keyboard('우유')
  // The focused element is the field itself, so the press begins inside text that is still being
  // edited.
  await drag(document.activeElement as HTMLElement, centre(column(saturday)))
  expect([tasks(saturday).includes('우유'), tasks(sunday).includes('우유')]).toEqual([true, false])
})

test('a skipped day is covered, says so to whoever writes there, and is brought back by its menu', async () => {
  // Turns on the listening that notices keys typed where no field is open.
  followWriting()
  flushSync(() => plannerStore.skipDay(saturday))
  const veil = column(saturday).querySelector('[data-skipped-day]')!
  // Nothing under the cover may take a press.
  expect(column(saturday).querySelector('[data-free-lines], [role="button"]')).toBeNull()
  await userEvent.click(veil)
  await userEvent.keyboard('milk')
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  // Four letters give a single notice.
  await expect.poll(told).toEqual([weekText('skippedHint')])
  await userEvent.click(veil, { button: 'right' })
  // Takes the first entry of the menu, which has to be the one that brings the day back.
  await userEvent.click(document.querySelector('[role="menuitem"]')!)
  await expect.poll(() => column(saturday).querySelector('[data-skipped-day]')).toBeNull()
})

test('a day that another device skips stays open for whoever writes on it, until they have ended', async () => {
  await userEvent.click(column(sunday).querySelector('[data-free-lines]')!)
  await userEvent.keyboard('우')
  // Changes the record directly, as a change from elsewhere would, while the field is open.
  flushSync(() => plannerStore.stepEdit(undoLabel('skipDay'), (data) => setSkippedIn(data, sunday, true)))
  // Continues the same word, and Enter still opens another line on the skipped day.
  await userEvent.keyboard('유{Enter}달걀')
  expect(column(sunday).querySelector('[data-skipped-day]')).toBeNull()
  // With the edit ended, the cover may be drawn, and what was written is kept beneath it.
  flushSync(endEdit)
  expect(tasks(sunday)).toEqual(expect.arrayContaining(['우유', '달걀']))
  expect(column(sunday).querySelector('[data-skipped-day]')).not.toBeNull()
})

test('a typed character draws its line again and no other day', async () => {
  const { id, text } = plannerStore.getState().day(friday).tasks[0]!
  // The store is changed without opening a field, so just the draws caused by the new text are
  // counted.
  const drawn = await componentsDrawnBy(() => flushSync(() => plannerStore.setTaskText(friday, id, `${text}!`)))
  // Holds as long as the props of the other rows keep their identity; a new object or function at
  // each draw of the column would raise the count.
  expect(drawn.filter((name) => name === 'WeekTaskRow')).toHaveLength(1)
  expect(drawn.filter((name) => name === 'WeekDayColumn')).toHaveLength(1)
  expect(drawn).not.toEqual(expect.arrayContaining(['WeeklyColumnArt']))
})

test('a page that is only looked at cannot be written on', () => {
  // Draws again on the root that `beforeEach` has filled, now as a page to look at.
  show(false)
  expect(document.querySelector('[data-week] :is(textarea, [role="button"], [data-task-line])')).toBeNull()
})

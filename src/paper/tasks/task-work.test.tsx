/*
 * Drives a daily page in the browser with presses and keys and checks the planner store and the
 * document afterwards. Each test starts from the sample book, loaded into memory, and a new React
 * root that holds the page beside the selection bar, the move dialog and the detail sheet. The
 * helpers look a task up in the store by its present text and then find its elements by id, so a
 * test that changes a text has to ask with the new one. Menu items and buttons are found by their
 * Korean labels.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { undoLabel } from '../../store/history/labels.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'
import { TaskDetailLayer } from './detail-sheet.tsx'
import { MoveTaskHost } from './move/dialog.tsx'
import { MultiSelectBar } from './select/bar.tsx'
import { endMultiSelect } from './select/selection.ts'

// Called once for the module; beforeEach does not repeat it and afterEach resets nothing of it, so
// the order of the tests can matter.
followPresses()

let root: Root
/**
 * Reads the store anew at each call. Tasks without letters are in the list too, which is why some
 * tests filter for a text.
 */
const texts = (day = sampleDay) =>
  plannerStore
    .getState()
    .day(day)
    .tasks.map(({ text }) => text)
/**
 * The match is exact and the first one wins. The exclamation mark only quiets the type: for an
 * unknown text the result is undefined, and reading a field of it throws and fails the test.
 */
const task = (text: string) =>
  plannerStore
    .getState()
    .day(sampleDay)
    .tasks.find((other) => other.text === text)!
/**
 * Matched by its end, so the attribute may hold more in front of the id; the attribute of the mark
 * has to be the id alone.
 */
const line = (text: string) => document.querySelector<HTMLElement>(`[data-task-line$="${task(text).id}"]`)!
const mark = (text: string) => document.querySelector<HTMLElement>(`[data-task-mark="${task(text).id}"]`)!
/**
 * An item can show more than its name, so the label element is preferred where there is one.
 */
const labelOf = (one: Element) => (one.querySelector('.qm-menu-label') ?? one).textContent
/**
 * Takes the first control whose whole label is equal, blanks included. It yields undefined as long
 * as there is none, which the long press test uses to wait for the menu.
 */
const button = (name: string) =>
  [...document.querySelectorAll<HTMLElement>('button, [role^="menuitem"]')].find((one) => labelOf(one) === name)!
/**
 * The item is looked up as soon as the right click resolves, without polling, so the menu has to
 * be in the document by then.
 */
const choose = async (text: string, item: string) => {
  await userEvent.click(line(text), { button: 'right' })
  await userEvent.click(button(item))
}
/**
 * Off touch devices taskToast puts its message among the notices of the store, so it can be read
 * here without looking at the page.
 */
const lastNotice = () => plannerStore.getState().notices.at(-1)?.message

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  const page = <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />
  // Rendered synchronously, so that the first query of a test already finds the page.
  flushSync(() =>
    root.render(
      <>
        {page}
        <MultiSelectBar />
        <MoveTaskHost />
        <TaskDetailLayer />
      </>,
    ),
  )
})
// The edit and the selection are ended by calls of their own, before the tree goes, so that
// neither reaches into the next test.
afterEach(() => {
  endEdit()
  endMultiSelect()
  root.unmount()
})

test('highlighter, mark and progress are chosen from the menu of a task', async () => {
  const text = '엄마께 전화드리기'
  await choose(text, '미팅')
  await choose(text, '완료  ○')
  // Both choices hold side by side: the highlighter sets cat, the mark sets mark, and the second
  // leaves the first as it was.
  expect(task(text)).toMatchObject({ cat: 1, mark: 1 })
  await choose(text, '진행률')
  // So soon and so near, the press would be the second one of a double press.
  await new Promise((later) => setTimeout(later, 600))
  await userEvent.click(button('40%'))
  // Choosing 40% moves the mark from 1 to 2 as well, and the box then shows the number instead of
  // a sign.
  expect(task(text)).toMatchObject({ pr: 40, mark: 2 })
  expect(mark(text).textContent).toBe('40%')

  // With a progress the box opens its steps; without one a press goes on to the next mark.
  await userEvent.click(mark(text))
  // Turning the progress off leaves the mark at 2, so the press after it arrives at 3.
  await userEvent.click(button('진행률 끄기'))
  await userEvent.click(mark(text))
  expect(task(text).mark).toBe(3)
})

test('a press on the printed box of any line of a long task is for its mark', () => {
  const { id } = plannerStore.getState().day(sampleDay).tasks.at(-1)!
  const text = 'A long report about the new heating of the old school by the river'
  flushSync(() => plannerStore.setTaskText(sampleDay, id, text))
  const [lines, box] = [line(text), mark(text)].map((one) => one.getBoundingClientRect())
  // Half a box above the lower edge of the task, in the column of the box: this hits the last line
  // of the text, not the first, where the real box is.
  const last = document.elementFromPoint(box!.left + box!.width / 2, lines!.bottom - box!.height / 2) as HTMLElement
  const before = task(text).mark
  flushSync(() => last.click())
  // Proves that the text did wrap. On a single line the point would lie on the box itself and the
  // test would show nothing.
  expect(lines!.height).toBeGreaterThan(1.8 * box!.height)
  // The marks run in a ring of five: from 0 on to 1, and from 4 back to 0.
  expect(task(text).mark).toBe((before + 1) % 5)
})

test('a press on the menu of another task ends the writing, and on that of the task itself leaves it the letters', async () => {
  const [own, other] = ['엄마께 전화드리기', texts().find((text) => text && text !== '엄마께 전화드리기')!]
  // The own task is followed by id because its text changes below. The other is asked for by text,
  // so a letter that strayed into it would turn the result into undefined.
  const { id } = task(own)
  const penOf = (text: string) => mark(text).parentElement!.querySelector('[data-category-cell]')!
  // Kept as an element, since penOf(own) would find no task once a 2 has been added.
  const pen = penOf(own)
  const written = () => [
    plannerStore
      .getState()
      .day(sampleDay)
      .tasks.find((one) => one.id === id)!.text,
    task(other)?.text,
  ]
  await userEvent.click(line(own))
  await userEvent.keyboard('{End}')
  const menu = () => document.querySelector('[role="menu"]')
  // The menu belongs to another task, so the writing ends here: neither xyz nor the 1 typed after
  // Escape reaches a task, and the notice asks for a press on the place to write first.
  await userEvent.click(penOf(other))
  await vi.waitFor(() => expect(menu()).not.toBeNull())
  await userEvent.keyboard('xyz')
  expect(written()).toEqual([own, other])
  await expect.poll(lastNotice).toBe('쓰고 싶은 곳을 먼저 눌러 주세요.')
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(menu()).toBeNull())
  await userEvent.keyboard('1')
  expect(written()).toEqual([own, other])

  await userEvent.click(line(own))
  await userEvent.keyboard('{End}')
  // Opened from the line that is being written, the menu leaves the caret there: the 2 goes into
  // the text and the menu closes.
  await userEvent.click(pen)
  await vi.waitFor(() => expect(menu()).not.toBeNull())
  await userEvent.keyboard('2')
  expect(written()).toEqual([`${own}2`, other])
  // The next press is for the page by then, and so is Enter.
  await vi.waitFor(() => expect(menu()).toBeNull())
  await userEvent.click(pen)
  await vi.waitFor(() => expect(menu()).not.toBeNull())
  // Enter closes the menu and also leads on from the line, so the 3 becomes a task of its own. The
  // steps below look that task up by its text.
  await userEvent.keyboard('{Enter}3')
  expect(written()).toEqual([`${own}2`, other])
  expect(menu()).toBeNull()

  // From one menu to that of another task.
  await userEvent.click(line(`${own}2`))
  await userEvent.click(pen)
  await vi.waitFor(() => expect(menu()).not.toBeNull())
  // So soon the press would belong to the one that has opened it.
  await new Promise((later) => setTimeout(later, 600))
  // Forced, so that the press does not wait for the cell to be free of the menu that is still
  // open.
  await userEvent.click(penOf('3'), { force: true })
  // Waiting for just any menu would succeed at once with the old one; the label tells that it is
  // the one of task 3.
  await vi.waitFor(() => expect(menu()?.ariaLabel).toBe('3'))
  await userEvent.keyboard('xyz')
  expect(written()).toEqual([`${own}2`, other])
})

test('one press on the box of the line that is being written marks it, and keeps what was typed', async () => {
  const text = texts().findLast(Boolean)!
  // Both are taken before the typing, as the text by which they are found is about to change.
  const [box, before] = [mark(text), task(text).mark]
  await userEvent.click(line(text))
  await userEvent.keyboard('{End}!')
  await userEvent.click(box)
  // Looking the task up with the added sign checks the typed letter too: had it been lost, there
  // would be no such task.
  expect(task(`${text}!`).mark).not.toBe(before)
})

test('a line without a task has a menu only between tasks', async () => {
  // Deleting a task from the middle leaves the free row between tasks that the test needs.
  await choose('영어 단어 30개', '삭제')
  const rows = [...document.querySelectorAll<HTMLElement>('[data-free-row]')]
  // The last free row has no task below it, so there is nothing to move up and no menu appears.
  await userEvent.click(rows.at(-1)!, { button: 'right' })
  expect(document.querySelector('[role^="menuitem"]')).toBeNull()
  const { row } = task('세탁소에서 코트 찾기')
  await userEvent.click(rows[0]!, { button: 'right' })
  await userEvent.click(button('빈 줄 없애기'))
  // With the blank line gone, a task below it stands one row higher.
  expect(task('세탁소에서 코트 찾기').row).toBe(row! - 1)
})

test('a press with Ctrl picks a task, and Escape lets all go', async () => {
  const picked = () => [...document.querySelectorAll('[data-select-task][aria-checked="true"]')].length
  await userEvent.keyboard('{Control>}')
  await userEvent.click(line('영어 단어 30개'))
  await userEvent.keyboard('{/Control}')
  // With Ctrl the press selects and does not open the line for writing, hence no textarea.
  expect([picked(), document.querySelector('textarea')]).toEqual([1, null])
  // Once a selection is going on, a plain press on a box adds to it.
  await userEvent.click(document.querySelector(`[data-select-task="${task('내일 발표 자료 인쇄').id}"]`)!)
  expect(picked()).toBe(2)
  await userEvent.keyboard('{Escape}')
  expect(document.querySelector('[data-select-veil]')).toBeNull()
})

test('tasks that are picked together go in one step and come back in one', async () => {
  const before = texts()
  await choose('영어 단어 30개', '여러 개 고르기')
  const boxes = [...document.querySelectorAll<HTMLElement>('[data-select-task]')]
  await userEvent.keyboard('{Shift>}')
  // Shift takes everything between the task picked first and this one. The place in the stored
  // list serves as index into the boxes, so both have to be in the same order.
  await userEvent.click(boxes[before.indexOf('관리비 자동이체 확인')]!)
  await userEvent.keyboard('{/Shift}')
  // A dispatched copy event does not touch the real clipboard; the page has to fill this object,
  // which is then read back.
  const clipboardData = new DataTransfer()
  document.activeElement!.dispatchEvent(new ClipboardEvent('copy', { clipboardData, bubbles: true, cancelable: true }))
  // The range covers indices 5, 6 and 7, so slice ends at 8, three lines are copied, and the
  // notice below counts 3.
  expect(clipboardData.getData('text/plain')).toBe(before.slice(5, 8).join('\n'))
  await userEvent.click(button('지우기'))
  expect(texts()).toEqual(before.filter((_, at) => at < 5 || at > 7))
  expect(lastNotice()).toBe('할 일 3개를 지웠어요. Ctrl+Z 로 되돌릴 수 있어요.')
  // A single undo has to bring all three back, in their old places.
  flushSync(() => plannerStore.undo())
  expect(texts()).toEqual(before)

  await choose('영어 단어 30개', '여러 개 고르기')
  await userEvent.keyboard('{Delete}')
  expect(texts()).toEqual(before.filter((text) => text !== '영어 단어 30개'))
  expect(document.querySelector('[data-task-select-bar]')).toBeNull()
})

test('of hundreds of tasks a page draws those that can be told apart, and the others go in one step', async () => {
  const written = texts().length
  // The rows begin at 50 and go up to 949, far more than a page can show apart.
  const flood = Array.from({ length: 900 }, (_, at) => ({
    id: crypto.randomUUID(),
    text: `${at}`,
    mark: 0 as const,
    row: 50 + at,
  }))
  flushSync(() =>
    plannerStore.stepEdit(undoLabel('edit'), (data) => {
      data.days[sampleDay]!.tasks.push(...flood)
      data.days[sampleDay]!.ddays.push(
        ...flood.map(({ id, text }) => ({ id, title: text, date: '2026-03-01T00:00:00Z' })),
      )
    }),
  )
  // The page caps the D-day list as well: 900 were added and four elements are drawn.
  expect(document.querySelector('.daily-dday')!.childElementCount).toBe(4)
  const drawn = () => document.querySelectorAll('[data-task-line]').length
  expect(drawn()).toBe(written + 50)
  const more = () => document.querySelector<HTMLElement>('[data-calendar-more]')
  // Of the 900 added tasks 50 are drawn, which leaves 850 for the button.
  await expect.poll(() => more()?.textContent).toBe('+850개')
  await userEvent.click(more()!)
  await userEvent.click(button('모두 지우기'))
  // Only the undrawn ones were deleted: what is stored and what is drawn now agree, and the button
  // is gone.
  expect([texts().length, drawn(), more()]).toEqual([written + 50, written + 50, null])
  plannerStore.undo()
  expect(texts()).toHaveLength(written + 900)
})

test('a task goes to the day that is chosen for it, and one that is full says so and takes back the choice', async () => {
  // Thirty tasks leave no blank line on either day. The second day is in April because the March
  // sheet shows its first days as well.
  for (const day of ['2026-03-12', '2026-04-02'])
    for (let row = 0; row < 30; row++) plannerStore.addTaskToDay(day, '가득')
  await choose('내일 발표 자료 인쇄', '다른 날로 옮기기…')
  const press = (day: string) =>
    userEvent.click(
      [...document.querySelectorAll('.tk-move-days button')].findLast((each) => each.textContent === day)!,
      { force: true },
    )
  const shown = () =>
    ['strong', '[role="status"]'].map((part) => document.querySelector(`.tk-move-days ${part}`)!.textContent)
  const full = ['2026년 3월', '그 날은 빈 줄이 없어요']
  await press('11')
  await press('12')
  expect(shown()).toEqual(full)
  // The refusal took the choice back, so Enter has no day to move to and the task stays.
  await userEvent.keyboard('{Enter}')
  expect(texts()).toContain('내일 발표 자료 인쇄')
  await press('2')
  expect(shown()).toEqual(full)
  await userEvent.click(document.querySelector('.tk-move-days [title="다음 달"]')!)
  // Turning to another month also clears the message about the full day.
  expect(shown()).toEqual(['2026년 4월', ''])
  await userEvent.click(document.querySelector('.tk-move-days [title="이전 달"]')!)
  await press('13')
  await userEvent.keyboard('{Enter}')
  expect(texts()).not.toContain('내일 발표 자료 인쇄')
  expect(texts('2026-03-13')).toEqual(['내일 발표 자료 인쇄'])
  expect(lastNotice()).toContain('할 일을 3월 13일로 옮겼어요.')
})

test('a task that is put off past the next day says where it went', async () => {
  const text = '내일 발표 자료 인쇄'
  // With the 12th skipped, the next day that can take the task is the 13th, and the notice has to
  // name it.
  plannerStore.skipDay('2026-03-12')
  await choose(text, '내일로 미루기')
  expect(texts('2026-03-13')).toEqual([text])
  expect(lastNotice()).toContain('할 일을 3월 13일로 넘겼어요.')
})

test('a struck task is neither postponed nor carried', async () => {
  await userEvent.click(line('지난달 회의록 정리'), { button: 'right' })
  const disabled = [...document.querySelectorAll('[aria-disabled="true"]')].map(labelOf)
  // Other items may be disabled too; only these two are required to be.
  expect(disabled).toEqual(expect.arrayContaining(['내일로 미루기', '다른 날로 넘기기…']))
  await userEvent.click(button('취소선 지우기'))
  expect(document.querySelector('[data-strike]')).toBeNull()
})

test('details are kept however their sheet is left, and old ones are never written again', async () => {
  await choose('엄마께 전화드리기', '세부 기록')
  const details = () => task('엄마께 전화드리기')
  await userEvent.keyboard('저녁 7시')
  // As before the planner is saved or locked.
  plannerStore.writeDrafts()
  expect(details().dt).toBe('저녁 7시')
  await userEvent.keyboard(' 뒤에')
  await userEvent.keyboard('{Escape}')
  expect(details().dt).toBe('저녁 7시 뒤에')
  // The next key is the page's, though the sheet still folds.
  expect(document.querySelector('[role="dialog"], [aria-modal]')).toBeNull()
  await expect.poll(() => document.querySelector('[data-task-detail-sheet]')).toBeNull()
  // However often they were saved on the way.
  flushSync(() => plannerStore.undo())
  expect(details().dt).toBeUndefined()
  flushSync(() => plannerStore.redo())

  await choose('엄마께 전화드리기', '세부 기록')
  // Another device writes meanwhile.
  flushSync(() => plannerStore.setDetail(sampleDay, details().id, '내일로'))
  expect(document.querySelector<HTMLTextAreaElement>('[data-task-detail-editor]')!.value).toBe('내일로')
  await userEvent.keyboard('{Escape}')
  expect(details().dt).toBe('내일로')
})

// Last, as a right click just after a long press is held off.
test('the menu of a long press takes the next press at once, also when lifting the finger has brought no click', async () => {
  const text = '엄마께 전화드리기'
  // Dispatches bare pointer events, so the browser adds no click of its own; each step the page
  // should see has to be named.
  const touch = (target: Element, ...types: string[]) => {
    const { x, y } = target.getBoundingClientRect()
    const finger = { pointerId: 7, pointerType: 'touch', isPrimary: true, clientX: x + 5, clientY: y + 5 }
    for (const type of types)
      target.dispatchEvent(new PointerEvent(type, { ...finger, bubbles: true, cancelable: true }))
  }
  touch(line(text), 'pointerdown')
  // The finger is still down here: the menu opens by the length of the press, not by its end.
  const item = await vi.waitUntil(() => button('삭제'))
  touch(line(text), 'pointerup')
  // No pause in between, and no click came from lifting the finger: the first tap on the item has
  // to count already.
  touch(item, 'pointerdown', 'pointerup', 'click')
  expect(texts()).not.toContain(text)
})

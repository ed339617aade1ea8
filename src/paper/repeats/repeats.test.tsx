/*
 * Runs the paper page and the repeat dialogs in a browser, against planners held in memory. Before
 * each test a task "water" is written today and given a weekly repeat through its menu, so the
 * same task also stands a week later. The tests then act as a person would, or change a store
 * behind an open dialog, and read the result back with written(). A finished edit travels through
 * watchRetyping into repeatFlowStore, from which the question is shown. The stores are shared by
 * all tests, so the listeners started before a test are stopped after it.
 */
import { type ComponentType, StrictMode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { weekdayLongNames } from '../../core/calendar/date-texts.ts'
import { addDaysToKey, isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { listRepeatingTasks } from '../../core/repeats/repeating-tasks.ts'
import { repeatPreview, repeatText } from '../../core/repeats/texts.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { addLiveDays } from '../../store/nav/live-days.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorCounts } from '../../store/shared/publish-mirror.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { followPresses } from '../../ui/input/gate.ts'
import { readWhatCame } from '../../ui/input/testing.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { endEdit } from '../../ui/state/editing.ts'
import { scopeTyping } from '../fields/typing-steps.ts'
import { PageFace } from '../page-face.tsx'
import { RepeatFlowHost } from './flow-host.tsx'
import { closeRepeatFlow, repeatFlowStore } from './flow.ts'
import { watchRetyping } from './retyping.ts'
import { writeRepeats } from './service.ts'

const today = todayKey()
/**
 * Seven days on is the same weekday, so the weekly rule from beforeEach lands here.
 */
const nextWeek = addDaysToKey(today, 7)
let stops: (() => void)[] = []
/**
 * Set in beforeEach. Calling it again renders another day into the same root, as a turned page
 * would.
 */
let showDay: (day: string) => void

/** Today, the same day of next week, and the rules; a struck task has a line before it. */
function written() {
  const planner = plannerStore.getState()
  const on = (day: string) => planner.day(day).tasks.map(({ text, cx }) => (cx ? `-${text}` : text))
  // String joins the tasks of a day with commas: two tasks read "watering,milk", and a day without
  // tasks reads as the empty string.
  return [on(today), on(nextWeek), listRepeatingTasks(planner.data).map(({ text }) => text)].map(String)
}
/**
 * Without exact, a name also matches as part of a longer one: "이 날만" is contained in "이 날만 지우기".
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
const question = page.getByRole('alertdialog')
async function choose(row: string) {
  await userEvent.click(document.querySelector('[data-task-line]')!, { button: 'right' })
  await page.getByRole('menuitem', { name: row, exact: true }).click()
}
async function retype() {
  await userEvent.click(document.querySelector('[data-task-line]')!)
  // Whoever writes on is not asked before the writing is over.
  await userEvent.keyboard('{End}ing{Enter}{Enter}')
  // While an edit key is set, askNext returns without opening anything. The Escape below clears
  // the key, and only then may the question come.
  expect(question.query()).toBeNull()
  await userEvent.keyboard('{Escape}')
  await readQuestion()
}
/** As a person does before an answer. */
async function readQuestion() {
  // Being visible is not enough: answerRetyping puts off a question that does not count as read
  // yet, and an answer given too early would write nothing.
  await expect.element(question).toBeVisible()
  await readWhatCame()
}
/** As the key does it. */
function undo() {
  plannerStore.undo()
}

beforeEach(async () => {
  // The planner is in place before watchRetyping starts, which would take a later change of book
  // as a reason to put questions off.
  plannerStore.useMemoryBook(bookEntry(1), plannerWith(''))
  plannerStore.setTaskText(today, plannerStore.addTask(today, 0), 'water')
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // nextWeek is made a live day although no page shows it. The root is unmounted last, after the
  // listeners have gone.
  stops = [scopeTyping(), writeRepeats(), watchRetyping(), addLiveDays([nextWeek]), () => root.unmount()]
  // flushSync puts the page into the document before the call returns; choose looks for a task
  // line at once and does not wait for one.
  showDay = (day) =>
    flushSync(() =>
      root.render(
        <StrictMode>
          <PageFace kind="daily" day={day} week={day} front={null} interactive />
          <RepeatFlowHost />
        </StrictMode>,
      ),
    )
  showDay(today)
  await choose('반복…')
  // Enter accepts the editor as it opens, which gives the weekly rule that the tests start from.
  await userEvent.keyboard('{Enter}')
})
afterEach(() => {
  endEdit()
  // Closing drops the question. leaveRepeatFlow would keep it in the pending list, which belongs
  // to the module and outlives a test.
  closeRepeatFlow()
  for (const stop of stops) stop()
})

/**
 * In the order of written(): today, next week, the rules.
 */
const repeating = ['water', 'water', 'water']
/**
 * The last column is what written() gives after the answer. Striking for all days, for example,
 * keeps today's line as "-water" but removes next week's task and the rule, hence two empty
 * strings.
 */
const answers: [what: string, ask: () => Promise<void>, answer: string, after: string[]][] = [
  ['retyped', retype, '이 날만', ['watering', 'water', 'water']],
  ['retyped', retype, '앞으로 모두', ['watering', 'watering', 'watering']],
  ['deleted', () => choose('삭제'), '이 날만 지우기', ['', 'water', 'water']],
  ['deleted', () => choose('삭제'), '앞으로 모두 지우기', ['', '', '']],
  ['struck', () => choose('취소선 긋기'), '이 날만 취소', ['-water', 'water', 'water']],
  ['struck', () => choose('취소선 긋기'), '앞으로 모두 취소', ['-water', '', '']],
  ['stopped', () => choose('반복 멈추기…'), '반복 멈추기', ['water', '', '']],
]
for (const [what, ask, answer, after] of answers)
  test(`a repeating task is ${what} with "${answer}", and one undo takes that back`, async () => {
    expect(written()).toEqual(repeating)
    await ask()
    await press(answer)
    expect(written()).toEqual(after)
    // For a retyped task this single step takes back the typing as well as the answer: today goes
    // from "watering" to "water".
    undo()
    expect(written()).toEqual(repeating)
    // The second step back removes the rule made in beforeEach; the task that was written by hand
    // stays.
    undo()
    expect(written()).toEqual(['water', '', ''])
  })

test('the editor names only days that have a page', async () => {
  plannerStore.skipDay(nextWeek)
  await choose('반복 고치기…')
  // Day 7 is skipped, so the preview goes on to day 21 and still names three days.
  const days = [0, 14, 21].map((after) => addDaysToKey(today, after))
  await expect.element(page.getByText(repeatPreview(days, today))).toBeVisible()
})

test('neither the editor nor the settings name a day from which the task was moved', async () => {
  const days = [0, 14, 21].map((after) => addDaysToKey(today, after))
  const { id } = plannerStore.getState().day(nextWeek).tasks[0]!
  plannerStore.moveTasksToDay(nextWeek, [id], addDaysToKey(nextWeek, 1))
  await choose('반복 고치기…')
  await expect.element(page.getByText(repeatPreview(days, today))).toBeVisible()
  const rule = listRepeatingTasks(plannerStore.getState().data)[0]!.id
  // The moved task still exists one day later, yet its old day is listed as gone under the id of
  // the rule.
  expect(mirrorCounts(plannerStore.getState()).stats.repeatsGone).toEqual({ [rule]: [nextWeek] })
})

test('a question that is asked on a later day says what it takes before that day', async () => {
  const { id: ruleId } = listRepeatingTasks(plannerStore.getState().data)[0]!
  const about = { ruleId, book: bookEntry(1).id, anchor: new DOMRect(0, 0, 1, 1) }
  // Puts the question into the store directly, without the menu. The anchor is any small
  // rectangle, since only the words matter here.
  const ask = (day: string) =>
    repeatFlowStore.setState({
      open: { ...about, kind: 'askStop', day, taskId: plannerStore.getState().day(day).tasks[0]!.id },
    })
  const later = addDaysToKey(today, 14)
  // Day 14 is not among the live days set up above, so its task is written here; ask needs the id
  // of that task.
  plannerStore.materialize([later], today)
  ask(later)
  // The line of today was written by hand.
  await expect.element(question).toHaveTextContent(`‘반복 멈추기’ 는 오늘부터라서 ${dayLabel(nextWeek)}도 함께 지워요.`)
  // Asked today, the stop reaches back over no earlier day, so the extra sentence must be missing.
  ask(today)
  await expect.element(question).not.toHaveTextContent('함께 지워요')
})

test('a task whose repeat changes to other weekdays stays on its day, and the editor says so', async () => {
  await choose('반복 고치기…')
  const note = page.getByText(repeatText('notThisDay'))
  // ISO counts Monday as 1 and Sunday as 7, while the list of names begins with Sunday: 7 % 7
  // gives 0, and Wednesday stays 3.
  const toggle = (day: string) => press(weekdayLongNames()[isoWeekdayOfKey(day) % 7]!)
  // Adding a weekday leaves today's chosen, so there is no note yet. It appears once today's own
  // weekday is taken out below.
  await toggle(addDaysToKey(today, 2))
  expect(note.query()).toBeNull()
  await toggle(today)
  await expect.element(note).toBeVisible()
  await press('저장')
  expect(written()).toEqual(['water', '', 'water'])
  undo()
  expect(written()).toEqual(repeating)
})

test('another date that is added to a yearly repeat stands beside the day of its task', async () => {
  await choose('반복 고치기…')
  await page.getByRole('radio', { name: '매년' }).click()
  // The month after this one, so the added date can never be today's: "05" gives 6, and "12" gives
  // 12 % 12 + 1 = 1.
  const month = (Number(today.slice(5, 7)) % 12) + 1
  await page.getByRole('combobox').first().selectOptions(`${month}월`)
  await page.getByRole('combobox').last().selectOptions('1일')
  await press('날짜 더하기')
  await press('저장')
  const dates = listRepeatingTasks(plannerStore.getState().data).flatMap(({ rule }) => rule.on)
  // Yearly dates are kept as month and day in ascending order. In December the added "01-01"
  // therefore comes before today's date, which is why the expected list is sorted.
  expect(dates).toEqual([today.slice(5), `${String(month).padStart(2, '0')}-01`].sort())
})

test('Enter never deletes, wherever the focus is', async () => {
  await choose('삭제')
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(question).not.toBeInTheDocument()
  expect(written()).toEqual(repeating)
})

test('the question about retyping outlasts a held Enter, the lock and another planner; a turn answers "this day"', async () => {
  await retype()
  // An Enter that is still held down from writing arrives with repeat set, and must not count as
  // an answer.
  document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true }))
  closeFloating()
  await expect.element(question).toBeVisible()

  const { data } = plannerStore.getState()
  // Another book makes watchRetyping put the question back into its pending list, where it stays
  // until its own book is open again.
  plannerStore.useMemoryBook(bookEntry(2), plannerWith(''))
  await expect.element(question).not.toBeInTheDocument()
  plannerStore.useMemoryBook(bookEntry(1), data)
  await readQuestion()

  // Turning the page answers "this day", but only because the question was read just before.
  navStore.setState({ day: addDaysToKey(today, 3) })
  await expect.element(question).not.toBeInTheDocument()
  expect(written()).toEqual(['watering', 'water', 'water'])
  expect(document.querySelector('[data-repeat-for]')).toBeNull()
})

test('a question that nobody can have read yet is not answered by a turn, but waits for its day, and its words are in the way of no line', async () => {
  // No frame callback runs while this mock stands, so the question stays unread and the turn below
  // has to put it off.
  const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0)
  onTestFinished(() => frames.mockRestore())
  await userEvent.click(document.querySelector('[data-task-line]')!)
  await userEvent.keyboard('{End}ing{Escape}')
  await expect.element(question).toBeVisible()
  navStore.setState({ day: addDaysToKey(today, 1) })
  showDay(addDaysToKey(today, 1))
  await expect.element(question).not.toBeInTheDocument()
  frames.mockRestore()
  // Long after the turn.
  const clock = vi.spyOn(performance, 'now').mockImplementation(Date.now)
  // performance.now now answers with the time since 1970, far ahead of the time since the page
  // loaded. The question must stay away because its day is not shown, not because some delay is
  // still running.
  await readWhatCame()
  clock.mockRestore()
  expect(question.query()).toBeNull()
  showDay(today)
  await readQuestion()
  // The press on the heading has to reach the page beneath, where "milk" is then typed as a task
  // of its own.
  await userEvent.click(question.getByRole('heading'))
  await userEvent.keyboard('milk{Escape}')
  await readQuestion()
  await press('앞으로 모두')
  expect(written()).toEqual(['watering,milk', 'watering', 'watering'])
})

test('Enter changes all upcoming days only where the task is in sight', async () => {
  const answers: string[][] = []
  for (const translate of ['0', '-200vw']) {
    await userEvent.click(document.querySelector('[data-task-line]')!)
    await userEvent.keyboard('{End}!')
    // Two window widths to the left, the line ends before the window's left edge. visibleRect
    // finds none, and the question opens with isInSight false.
    document.querySelector<HTMLElement>('[data-page-kind]')!.style.translate = translate
    await userEvent.keyboard('{Escape}')
    await readQuestion()
    await userEvent.keyboard('{Enter}')
    await expect.element(question).not.toBeInTheDocument()
    answers.push(written())
  }
  // The second round starts from the "water!" of the first. Enter then adds its mark to today
  // alone, giving "water!!" there.
  expect(answers).toEqual([
    ['water!', 'water!', 'water!'],
    ['water!!', 'water!', 'water!'],
  ])
})

test('an editor writes only what was chosen in it, over what others have chosen meanwhile', async () => {
  const ruleNow = () => listRepeatingTasks(plannerStore.getState().data)[0]!
  await choose('반복 고치기…')
  const { id, rule } = ruleNow()
  const on = [1, 2, 3, 4, 5, 6, 7]
  // Changes the weekdays behind the open editor, which was opened with the earlier rule.
  plannerStore.updateRepeat(id, { rule: { ...rule, on } }, today, [])
  await page.getByRole('radio', { name: '2주마다' }).click()
  await press('저장')
  // Both changes survive. Writing back the whole rule as it was on opening would lose the seven
  // weekdays.
  expect(ruleNow().rule).toMatchObject({ on, every: 2 })
})

test('an editor whose rule vanishes closes without a write', async () => {
  await choose('반복 고치기…')
  await expect.element(page.getByRole('dialog')).toBeVisible()
  plannerStore.stopRepeat(listRepeatingTasks(plannerStore.getState().data)[0]!.id, nextWeek)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  expect(written()).toEqual(['water', '', ''])
})

test('the question about retyping waits until a menu has closed, which Escape does, and for a form that was asked for there', async () => {
  await userEvent.click(document.querySelector('[data-task-line]')!)
  await userEvent.keyboard('{End}ing')
  plannerStore.setTaskText(today, plannerStore.addTask(today, 1), 'milk')
  followPresses()
  // The press on another line ends the writing in the first and opens a menu, so the question is
  // due but has to wait.
  await userEvent.click(page.getByText('milk'), { button: 'right', force: true })
  await readWhatCame()
  expect(question.query()).toBeNull()
  // Form asks for a part that arrives only when come is called, which holds the wait open for as
  // long as the test needs.
  let come: (part: ComponentType) => void = () => {}
  const Form = onFirstNeed(() => new Promise<ComponentType>((resolve) => (come = resolve)))
  const root = createRoot(document.createElement('div'))
  onTestFinished(() => root.unmount())
  flushSync(() => root.render(<Form />))
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
  await readWhatCame()
  expect(question.query()).toBeNull()
  // A part that draws nothing is enough to end the wait. askNext looks again every 120 ms and then
  // opens the question.
  come(() => null)
  await expect.element(question).toBeVisible()
})

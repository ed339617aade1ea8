/*
 * Works the monthly page in a browser with pointer and keyboard, and checks mostly what reaches
 * the planner's data. A test that needs a special planner opens it first, then shows a month, acts
 * on elements found by label or selector, and reads tasks, events or the month's plan back from
 * the store. The planner store, the overlays, the device options and the event draft outlive a
 * single test, so what a test changes there is put back through hooks. Where the page answers
 * later than the input, the checks poll instead of reading once.
 */
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { monthHabitsOf } from '../../core/month-plan/habits.ts'
import { monthPlanOf } from '../../core/month-plan/plan.ts'
import { monthEventsOf } from '../../core/monthly/events.ts'
import { setBridgeHolidays } from '../../store/device/options.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { besidePalette, standAtOrigin } from '../../ui/input/testing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import {
  bookId,
  choose,
  find,
  labelled,
  openPlanned,
  openPlanner,
  plannerData,
  pressButton,
  rearrange,
  showPage,
  withPlannerPage,
} from '../inserts/testing.tsx'
import { followPastes } from '../fields/pasted-lines.ts'
import { followTab } from '../fields/reading-order.ts'
import { setMonthEventDraft } from './events/draft.ts'
import { MonthEventEditorLayer } from './events/editor.tsx'

// Started once for the whole module, whereas following Tab and pastes is started by the tests that
// need it and stopped by the function they hand to `onTestFinished`.
followPresses()

withPlannerPage()
// The draft is held outside the page, so an editor left open by one test would otherwise still be
// open in the next.
afterEach(() => setMonthEventDraft(null))

/**
 * Pressing a day or a bar sets a draft, and the editor layer shows it; the layer is therefore
 * passed in along with the page.
 */
const showMonth = (month = '2026-03') =>
  showPage({ kind: 'monthly', day: `${month}-01` }, `[data-month="${month}"]`, <MonthEventEditorLayer />)
/**
 * The child selector picks the button of the day itself and not its plus, which lies somewhere
 * inside the same element.
 */
const cell = (day: string) => find(`[data-month-press="${day}"] > button`)
/**
 * A click lands on the middle of an element unless told otherwise, and in the look with events,
 * bars can lie there. This point is near the top left corner, above them.
 */
const atItsDate = { position: { x: 8, y: 4 } }
/**
 * The texts come in the order of the day's list, so comparing them checks the order of the tasks
 * as well.
 */
const tasksOf = (day: string) =>
  plannerStore
    .getState()
    .day(day)
    .tasks.map(({ text }) => text)
/**
 * This is a copy of what matches now, so it has to be called again after the page has changed.
 */
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]

/**
 * The plus is looked up only once the pointer is on the day, so it may depend on being hovered.
 * Afterwards the field has the focus, and tests type without another click.
 */
async function beginAdding(day: string): Promise<void> {
  await userEvent.hover(cell(day))
  await userEvent.click(find(`[data-month-press="${day}"] .mp-plus`))
}

test('Tab leads from a task that is added to the next one of its day, and not into a goal', async () => {
  onTestFinished(followTab())
  await showMonth()
  await beginAdding('2026-03-03')
  await userEvent.keyboard('장 보기{Tab}우유')
  // No key follows the second task, so this also shows that words are in the planner while their
  // field is still open.
  expect(tasksOf('2026-03-03')).toEqual(['장 보기', '우유'])
})

test('each line that is pasted into a day becomes a task of its own, and all go with one step', async () => {
  onTestFinished(followPastes())
  await showMonth()
  await beginAdding('2026-03-03')
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '장 보기\n우유\n빵')
  // The event bubbles, so a listener above the field gets it, and it can be cancelled, so that
  // listener can keep the browser from pasting by itself. Dispatching is synchronous, which is why
  // the tasks can be read on the next line.
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(tasksOf('2026-03-03')).toEqual(['장 보기', '우유', '빵'])
  plannerStore.undo()
  expect(tasksOf('2026-03-03')).toEqual([])
})

test('a task is added below what repeats on a day that nobody has opened, where its field lies', async () => {
  // Only `Date` is faked; timers keep running, as the waiting inside the browser steps needs them.
  // The month counts from 0, so this is 1 March, a Sunday.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 1) })
  onTestFinished(() => void vi.useRealTimers())
  const [today, day] = ['2026-03-01', '2026-03-03']
  const id = plannerStore.addTask(today, 0)
  plannerStore.setTaskText(today, id, '물')
  // Weekdays count from Monday as 1, so the rule falls on Tuesdays, and 3 March is the first one
  // after the start.
  plannerStore.createRepeat(today, id, { freq: 'weekly', on: [2], start: today }, [], today)
  await showMonth()
  await beginAdding(day)
  await userEvent.keyboard('우유')
  expect(tasksOf(day)).toEqual(['물', '우유'])
  plannerStore.undo()
  // The undo takes back the typed task alone: what repeats on the day stays, although writing
  // there was the first thing done to that day.
  expect(tasksOf(day)).toEqual(['물'])
})

test('a press opens the day, unless it lies outside the planner', async () => {
  await showMonth('2026-01')
  // January's grid begins with the last days of December, which are drawn but cannot be pressed
  // because the planner does not hold them.
  expect(cell('2025-12-31').matches(':disabled')).toBe(true)
  await userEvent.click(cell('2026-01-07'))
  expect(currentPos()).toMatchObject({ day: '2026-01-07' })
})

// Each row has a title, a way to end the writing, and the tasks expected after it. The endings are
// functions so that they run only after the words are typed. In the first row the second Enter
// meets an empty field and must add nothing.
test.each([
  ['Enter adds it once', () => userEvent.keyboard('{Enter}{Enter}'), ['장 보기']],
  ['after Enter the next words are another', () => userEvent.keyboard('{Enter}빵{Enter}{Escape}'), ['장 보기', '빵']],
  ['Escape ends the writing', () => userEvent.keyboard('{Escape}'), ['장 보기']],
  ['leaving the field adds it', () => userEvent.click(labelled('MEMO')), ['장 보기']],
  ['turning the month adds it', () => showMonth('2026-04'), ['장 보기']],
  ['a look of the month without tasks ends it', () => rearrange({ m: 'events' }), ['장 보기']],
])('a task typed on a hidden Saturday: %s', async (_, end, tasks) => {
  // 6 and 7 are Saturday and Sunday, so 4 April, a Saturday, is on a hidden weekday.
  openPlanned({ off: [6, 7] })
  await showMonth()
  // It stands on the next month's page as well.
  await beginAdding('2026-04-04')
  // The blanks at both ends are dropped from the task, and the one between the words stays.
  await userEvent.keyboard(' 장 보기 ')
  await end()
  // The tasks are read only after the field has gone, so a second copy added while it closes would
  // be noticed.
  await expect.poll(() => document.querySelector('.mp-add')).toBeNull()
  expect(tasksOf('2026-04-04')).toEqual(tasks)
})

test('what is written on a hidden weekday lies over its veil', async () => {
  openPlanned({ off: [6, 7] })
  plannerStore.setTaskText('2026-03-07', plannerStore.addTask('2026-03-07', 0), '마라톤')
  await showMonth()
  // The elements come in document order, and SVG paints later ones over earlier ones, so a higher
  // index means lying on top.
  const drawn = [...find('[data-month-day="2026-03-07"]').querySelectorAll('rect, text')]
  const veil = drawn.findIndex((each) => each.getAttribute('opacity') === '0.55')
  // Without this check a missing veil would have the index -1, and the next line would hold for a
  // text at any place.
  expect(veil).toBeGreaterThan(-1)
  expect(drawn.findIndex(({ textContent }) => textContent === '마라톤')).toBeGreaterThan(veil)
})

test('a save in the middle of a task keeps its words and lets the typing go on', async () => {
  await showMonth()
  await beginAdding('2026-03-03')
  await userEvent.keyboard('우유')
  await plannerStore.saveNow()
  expect(tasksOf('2026-03-03')).toEqual(['우유'])
  // Nothing is clicked between the save and these keys, so they arrive only if the field has kept
  // its focus. One longer task, rather than two, shows that it also still writes to the same one.
  await userEvent.keyboard(' 사기{Escape}')
  expect(tasksOf('2026-03-03')).toEqual(['우유 사기'])
})

test('a half-typed task stays through the menu of another day, and never goes into another planner', async () => {
  await showMonth()
  await beginAdding('2026-03-03')
  await userEvent.keyboard('우유')
  await userEvent.click(cell('2026-03-19'), { button: 'right' })
  expect(tasksOf('2026-03-03')).toEqual(['우유'])
  await choose('이 날에 할 일 더하기')
  await userEvent.keyboard('빵')
  // The second word belongs to the 19th, so the task of the 3rd must not have taken it.
  expect(tasksOf('2026-03-03')).toEqual(['우유'])
  // The other planner opens while the field of the 19th still holds its word. Flushing lets the
  // page react before the next line reads that day from the new planner.
  flushSync(() => openPlanner({}, '5A3B1E00-0000-4000-8000-000000000002'))
  expect(tasksOf('2026-03-19')).toEqual([])
})

test('a habit for which the month has no row is told, and shows with its days once one is free', async () => {
  const named = (name: string, day: number) => ({ name, [`d${day}`]: 1 })
  // Four habits are stored, but the month has three rows, so the fourth has none and the notice
  // names it.
  const habits = { h1: named('달리기', 1), h2: named('물', 2), h3: named('책', 3), h4: named('산책', 4) }
  openPlanner({ 'month-2026-03': habits })
  await showMonth()
  const told = () => plannerStore.getState().notices.map(({ title, message }) => `${title}: ${message}`)
  await expect.poll(told).toEqual(['빈 줄이 없어서 습관 1개가 보이지 않아요 — 빈 줄이 생기면 나타나요: 산책'])
  // Clearing the second row lets the waiting habit move in between the other two, and it brings
  // its ticked day 4 along.
  plannerStore.runMonthPlanOp('2026-03', { k: 'habitRemove', i: 2 })
  const shown = () => monthPlanOf(plannerData(), '2026-03').habits.map(({ name, days }) => `${name} ${days.join()}`)
  // The row is filled some time after the removal, so the poll is given more than its usual wait.
  await expect.poll(shown, { timeout: 10_000 }).toEqual(['달리기 1', '산책 4', '책 3'])
  expect(told()).toEqual([])
})

test('goals are written and ticked, last month’s habits brought, and a ticked habit shows on its day', async () => {
  openPlanner({ 'month-2026-02': { h3: { name: '산책', d2: 1 } } })
  await showMonth()
  // A goal without words cannot be ticked; its box works once the first goal is written below.
  expect(labelled('목표 1, ').matches(':disabled')).toBe(true)
  await userEvent.click(labelled('이달의 목표'))
  await userEvent.keyboard('책 읽기{Enter}운동{Escape}')
  await userEvent.click(labelled('목표 1, 책 읽기'))
  await userEvent.click(labelled('MEMO'), { position: { x: 8, y: 4 } })
  await userEvent.keyboard('a{Enter}b{Enter}c{Enter}d')
  // This inserts several characters at once, line breaks included, instead of pressing keys. The
  // memo already has its three lines, so further breaks turn into a space: Enter before "d" gives
  // "c d", and the two breaks before "e" give a single space.
  document.execCommand('insertText', false, '\n\ne')
  await userEvent.keyboard('{Escape}')
  await pressButton('지난 달 습관 가져오기')
  // The habit stood in February's third row with day 2 ticked. It arrives in the first free row
  // with its name only, so the 11th is its one ticked day.
  await userEvent.click(labelled('산책, 3월 11일'))
  expect(monthPlanOf(plannerData(), '2026-03')).toMatchObject({
    goals: [{ text: '책 읽기', done: true }, { text: '운동', done: false }, { text: '' }],
    habits: [{ slot: 1, name: '산책', color: 2, days: [11] }],
    memo: 'a\nb\nc d e',
  })
  expect(monthHabitsOf(plannerData(), '2026-03-11')).toMatchObject([{ name: '산책', on: true }])

  await userEvent.click(labelled('습관 이름'), { button: 'right' })
  await choose('습관 지우기')
  expect(monthPlanOf(plannerData(), '2026-03').habits).toEqual([])
})

test('a correction in a memo that two people made longer than it is rubs out none of its lines', async () => {
  openPlanner({ 'month-2026-03': { memo: { text: 'a\nb\nc\nd\ne' } } })
  await showMonth()
  await userEvent.click(labelled('MEMO'), { position: { x: 8, y: 4 } })
  // The "B" that replaces the deleted "a" brings the memo back to its former length and is kept.
  // The " x" and the " y" would make it longer than it was, so neither is taken, and all five
  // lines remain.
  await userEvent.keyboard('{Control>}{Home}{/Control}{Delete}B x{Control>}{End}{/Control} y{Escape}')
  expect(monthPlanOf(plannerData(), '2026-03').memo).toBe('B\nb\nc\nd\ne')
})

test('the menu of a day and a D-day’s row open the D-days of their day', async () => {
  // The overlay's store is shared by the tests, so the dialog is closed even when a check fails.
  onTestFinished(() => overlayStore.getState().close())
  await showMonth()
  await userEvent.click(cell('2026-03-05'), { button: 'right' })
  await choose('D-day 붙이기…')
  expect(overlayStore.getState().dday?.day).toBe('2026-03-05')
  await userEvent.click(find('button[aria-label^="봄 전시 오픈 D"]'))
  // The row leads to the day on which the D-day falls, and not to the 5th, which the menu opened
  // before.
  expect(overlayStore.getState().dday?.day).toBe('2026-03-20')
})

test('a letter in the plan draws no day and no event again', async () => {
  openPlanned({ m: 'events' }, { 'mev-2026-03': { A: { text: '전시', s: '2026-03-12' } } })
  await showMonth()
  // The change is flushed inside the callback, so everything it draws falls within the time that
  // is recorded. The event bar stays out because `Lanes` compares its lanes by content, though
  // plan and events share one bag.
  const drawn = await componentsDrawnBy(() =>
    flushSync(() => plannerStore.runMonthPlanOp('2026-03', { k: 'goal', i: 1, text: 'a' }, true)),
  )
  // The names may end in digits, which the pattern allows for. A single entry means that of all
  // the lines only the changed goal was drawn.
  expect(drawn.filter((name) => /^(MonthDayCell|CellPress|MonthEventBar|HabitRow|CheckLine)\d*$/.test(name))).toEqual([
    expect.stringContaining('CheckLine'),
  ])
})

test('an event is begun with a press, repeats over the month’s end, and is moved and deleted from any of its bars', async () => {
  openPlanned({ m: 'events' })
  await showMonth()
  await userEvent.click(cell('2026-03-30'), atItsDate)
  await userEvent.keyboard('결산')
  await userEvent.fill(find('[aria-label^="끝: "]'), '2026-04-01')
  await userEvent.fill(labelled('시각'), '930')
  // The form moves while it opens, and a position measured during that would differ from the later
  // one for no other reason.
  await vi.waitFor(() => expect(document.getAnimations()).toEqual([]))
  const buttonsAt = () => find('.me-editor footer').getBoundingClientRect().top
  const before = buttonsAt()
  // The choice is clicked and drawn at once, so the buttons are measured right after the form has
  // its fields for repeating.
  flushSync(() =>
    all('[role=radio]')
      .find((choice) => choice.textContent === '매달')!
      .click(),
  )
  // Whoever has chosen it is about to press "Save".
  expect(buttonsAt()).toBe(before)
  await userEvent.click(labelled('색 3'))
  // Also its "Close" keeps it: only Escape gives it up.
  await pressButton('닫기')
  // Labels count colours from 1 and the data from 0, so colour 3 is stored as 2. "930" was read as
  // 09:30, and the day of the rule comes from the start.
  expect(monthEventsOf(plannerData())).toMatchObject([
    { text: '결산', s: '2026-03-30', e: '2026-04-01', c: 2, tm: '09:30', rp: { freq: 'monthly', on: [30] } },
  ])

  await showMonth('2026-04')
  const bars = () => all('[aria-label="일정 고치기: 09:30 결산"]')
  // April shows the end of the first occurrence, 30 March to 1 April, and the start of the next,
  // from 30 April to 2 May. Each lies within one week and so has one bar.
  expect(bars()).toHaveLength(2)
  await userEvent.click(bars()[1]!)
  // The bar of 30 April was pressed, yet the form holds the first day of the series. Moving that
  // day moves every occurrence, and the rule follows from 30 to 31.
  await userEvent.fill(find('[aria-label^="시작: "]'), '2026-03-31')
  await pressButton('저장')
  expect(monthEventsOf(plannerData())).toMatchObject([{ s: '2026-03-31', rp: { on: [31] } }])
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  expect(told()).toEqual(['‘결산’ 반복 일정의 모든 날을 옮겼어요. Ctrl+Z 로 되돌릴 수 있어요.'])
  for (const [text, said] of [
    ['월 결산', '‘월 결산’ 반복 일정을 모든 날에서 고쳤어요. Ctrl+Z 로 되돌릴 수 있어요.'],
    ['결산', '‘결산’ 반복 일정을 모든 날에서 고쳤어요. Ctrl+Z 로 되돌릴 수 있어요.'],
  ] as const) {
    // The title changes from round to round, so the bar is found by the start of its label.
    await userEvent.click(all('[aria-label^="일정 고치기: 09:30 "]').at(-1)!)
    await userEvent.fill(labelled('제목'), text)
    await pressButton('저장')
    // The list holds just this one message, so the notice of the step before has made way for it.
    expect(told()).toEqual([said])
  }
  // With the notices gone, the empty list below proves that a save which changes nothing tells
  // nothing.
  plannerStore.getState().notices.forEach(({ id }) => plannerStore.dismissNotice(id))
  await userEvent.click(bars().at(-1)!)
  await pressButton('저장')
  expect(told()).toEqual([])
  await userEvent.click(bars().at(-1)!)
  await pressButton('일정 지우기')
  expect([monthEventsOf(plannerData()), document.querySelector('.me-editor')]).toEqual([[], null])
  expect(told()).toEqual(['‘결산’ 반복 일정을 모든 날에서 지웠어요. Ctrl+Z 로 되돌릴 수 있어요.'])
})

test.each([false, true])(
  'a press on another day keeps the event that is being written and begins one there, right after one on the palette: %s',
  async (isAfterPalette) => {
    const palette = isAfterPalette && besidePalette()
    standAtOrigin()
    openPlanned({ m: 'events' })
    await showMonth()
    // The place is measured before the form opens, since the press later goes to the backdrop that
    // covers the page.
    const beside = cell('2026-03-30').getBoundingClientRect()
    await userEvent.click(cell('2026-03-12'), atItsDate)
    await userEvent.keyboard('결산')
    if (palette) await palette.visit()
    // The backdrop gets the press at the place of the 30th. That one press keeps the event of the
    // 12th and begins another, so the next keys are typed without a click.
    await userEvent.click(find('.kit-backdrop'), { position: { x: beside.left + 5, y: beside.top + 5 } })
    if (palette) palette.answer()
    await userEvent.keyboard('치과{Enter}')
    const events = () => monthEventsOf(plannerData()).map(({ text, s }) => `${s} ${text}`)
    // Sorting leaves the order in which the planner lists its events out of the check.
    await expect.poll(() => events().toSorted()).toEqual(['2026-03-12 결산', '2026-03-30 치과'])
  },
)

test('a press on another event opens that one, though the one that was being written takes its lane', async () => {
  standAtOrigin()
  const event = { s: '2026-03-30', t: '2999-01-01T00:00:00Z' }
  openPlanned({ m: 'events' }, { 'mev-2026-03': { A: { ...event, text: '하' }, B: { ...event, text: '후' } } })
  await showMonth()
  await userEvent.click(cell('2026-03-30'), atItsDate)
  await userEvent.keyboard('가')
  // The bar is measured while the third event is still only a draft. The press stores that one,
  // which shifts the lanes, and must still open the event that was under the pointer when it
  // began.
  const { x, y, height } = labelled('일정 고치기: 하').getBoundingClientRect()
  // Beside the form.
  await userEvent.click(find('.kit-backdrop'), { position: { x: x + 3, y: y + height / 2 } })
  await userEvent.keyboard('{End}!{Enter}')
  const events = () => monthEventsOf(plannerData()).map(({ text }) => text)
  await expect.poll(() => events().toSorted()).toEqual(['가', '하!', '후'])
})

test('whoever presses a day has left the habit they wrote: no letter goes there once the form has closed', async () => {
  openPlanned({ m: 'events' })
  await showMonth()
  await userEvent.click(find('[data-writing-place$="|habit3"]'))
  await userEvent.keyboard('물')
  await userEvent.click(cell('2026-03-12'), atItsDate)
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => document.querySelector('.me-editor')).toBeNull()
  // These letters have no field to go to. If the habit had got its focus back, its name would end
  // in them, and the exact match below would fail.
  await userEvent.keyboard('tt')
  expect(monthHabitsOf(plannerData(), '2026-03-01').map(({ name }) => name)).toContain('물')
})

test('saving leaves alone what others change meanwhile, and a rule that the editor cannot show or cannot read', async () => {
  // The editor has no choice for "every two weeks" and cannot read the other rule, so it opens
  // both as "keep" and sends no rule when it saves.
  const rules = { A: { freq: 'weekly', on: [4], every: 2, start: '2026-03-12' }, B: { freq: 'lunar' } }
  const events = Object.entries(rules).map(([id, rp]) => [id, { text: id, s: '2026-03-12', rp }])
  openPlanned({ m: 'events' }, { 'mev-2026-03': Object.fromEntries(events) })
  await showMonth()
  for (const id of ['A', 'B']) {
    await userEvent.click(labelled(`일정 고치기: ${id}`))
    // The colour is changed in the planner while the form is open and still holds the old one.
    // Saving lays only the fields that were edited over the stored event, so the new title and the
    // colour 4 both remain.
    plannerStore.monthEvents.event(bookId(), { id, text: id, s: '2026-03-12', e: null, c: 4 })
    await userEvent.keyboard('{End}!{Enter}')
  }
  expect(plannerData().ext['mev-2026-03']).toMatchObject({
    A: { text: 'A!', c: 4, rp: rules.A },
    B: { text: 'B!', c: 4, rp: rules.B },
  })
})

test('"Save" without a title asks for it, and keeps the days and the time that were entered; an empty form only closes', async () => {
  openPlanned({ m: 'events' })
  await showMonth()
  await userEvent.click(cell('2026-03-05'), atItsDate)
  await userEvent.fill(labelled('시각'), '1630')
  await pressButton('저장')
  await expect.poll(() => document.querySelector('.qm-note')?.textContent).toBe('제목을 적어 주세요')
  // The words are typed without a click, so asking for the title must also have put the focus
  // there. The note goes as soon as something is written.
  await userEvent.keyboard('치과')
  expect(document.querySelector('.qm-note')).toBeNull()
  await userEvent.keyboard('{Enter}')
  expect(monthEventsOf(plannerData())).toMatchObject([{ text: '치과', tm: '16:30' }])

  await userEvent.click(cell('2026-03-06'), atItsDate)
  await pressButton('저장')
  // An untouched form has nothing to ask for: it closes, and the one event from before is still
  // the only one.
  expect([document.querySelector('.me-editor'), monthEventsOf(plannerData()).length]).toEqual([null, 1])
})

test('a refused save keeps the editor and says so; its draft waits for its own planner', async () => {
  openPlanned({ m: 'events' })
  const own = bookId()
  await showMonth()
  await userEvent.click(cell('2026-03-05'), atItsDate)
  // Null is how the planner refuses an event, and `saveMonthEventDraft` turns it into false. The
  // real method is back before the last save of this test.
  const refusal = vi.spyOn(plannerStore.monthEvents, 'event').mockReturnValue(null)
  await userEvent.keyboard('치과{Enter}')
  refusal.mockRestore()
  expect(find('[role=alert]').textContent).toContain('저장하지 못했어요')

  // The draft remembers the id of its planner, so it is hidden while another one is open and can
  // be saved once its own has returned.
  flushSync(() => openPlanner({}, '5A3B1E00-0000-4000-8000-000000000002'))
  expect(document.querySelector('.me-editor')).toBeNull()
  flushSync(() => openPlanner({}, own))
  await pressButton('저장')
  expect(monthEventsOf(plannerData())).toMatchObject([{ text: '치과' }])
})

test('"+n" lists a crowded day while it is hovered, and for good after a press', async () => {
  const events = Array.from({ length: 500 }, (_, at) => [`${at}`, { text: `일정 ${at}`, s: '2026-03-12' }])
  openPlanned({ m: 'events' }, { 'mev-2026-03': Object.fromEntries(events) })
  await showMonth()
  // Three of the 500 events have a lane, which leaves 497 for the count.
  const more = labelled('3월 12일 일정 모두 보기 (497개 더)')
  await userEvent.hover(more)
  const rows = find('.me-rows')
  // The list holds the whole day, with the three that are drawn as bars, and scrolls because they
  // do not fit.
  expect([rows.children.length, rows.scrollHeight > rows.clientHeight]).toEqual([500, true])
  await userEvent.hover(labelled('MEMO'))
  await expect.poll(() => document.querySelector('.me-list')).toBeNull()

  await userEvent.click(more)
  // After the press the list stays while the pointer moves from "+n" to a row, and pressing that
  // row opens the editor of its event.
  await userEvent.click(find('.me-row'))
  expect((labelled('제목') as HTMLInputElement).value).toBe('일정 0')
})

test('bridge holidays show while their switch is on, and not in years that the table lacks', async () => {
  onTestFinished(() => setBridgeHolidays(false))
  const marks = () => document.querySelector('[data-bridge-marks]')?.textContent
  await showMonth('2026-05')
  expect(marks()).toBeUndefined()
  flushSync(() => setBridgeHolidays(true))
  // In 2026, 1 May is a Friday and 5 May a Tuesday: with the weekend between them, one day of
  // leave on Monday the 4th gives five days off in a row.
  expect(marks()).toMatch(/연차어린이날.*5\.1–5\.5 · 연차 1일 → 5일 쉬어요/)
  await showMonth('2031-05')
  // The element is there but empty for a year without data, whereas with the switch off it is
  // absent and gives undefined.
  expect(marks()).toBe('')
})

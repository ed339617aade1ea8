/*
 * Drives the D-day sheet in a browser against the real planner store: the tests type and press as
 * a user would, then read the store, its notices or the page. Before each one a fresh sample
 * planner is opened and a daily page is mounted beside the overlay host. Planner store, overlay
 * store, view kind and clock are shared by the whole file, so a test that changes the view kind or
 * the clock puts it back when it finishes. The sample planner is made with 'ko', and the locators
 * look for the Korean words of the interface.
 */
import { StrictMode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { randomUuid } from '../../core/base/ids.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { dayOfStamp } from '../../core/calendar/local-dates.ts'
import type { DDay } from '../../core/records/types.ts'
import { openedDayOf, plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'
import { DDayOverlayHost } from './host.tsx'

followPresses()

let root: Root
/**
 * Reads the store anew at each call, which lets expect.poll wait on it.
 */
const onDay = () => plannerStore.getState().day(sampleDay).ddays
const titles = () => onDay().map(({ title }) => title)
/**
 * A locator looks its element up when it is used, so this one serves across sheets that close and
 * open again.
 */
const newName = page.getByPlaceholder('무엇까지? (예: 시험)')
/**
 * The exact match concerns names given as strings. A regular expression matches as it is written,
 * so such callers anchor it themselves where that matters.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })
const openBox = () => button(/^D-DAY: /).click()
/**
 * Presses near the corner of the catcher. A click without a position goes to the middle of the
 * element, which the sheet may cover.
 */
const clickBeside = () => userEvent.click(document.querySelector('.qm-catch')!, { position: { x: 3, y: 3 } })

/**
 * The given D-days stand on the sample day and the saved list starts empty, whatever the sample
 * brings. A new id for each planner also keeps a draft that one test left behind out of the next
 * one's sheet; passing an earlier id again finds that planner's draft.
 */
function openPlanner(id = randomUuid(), ddays: DDay[] = []) {
  const { entry, data } = samplePlanner('ko')
  const days = { [sampleDay]: { ...data.days[sampleDay]!, ddays } }
  plannerStore.useMemoryBook({ ...entry, id }, { ...data, days, prefs: { ...data.prefs, ddays: [] } })
  return id
}

beforeEach(() => {
  openPlanner()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  // Renders at once, so the page is there before the test's first step. StrictMode runs effects a
  // second time in development, which puts their cleanups to the test as well.
  flushSync(() =>
    root.render(
      <StrictMode>
        <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />
        <DDayOverlayHost />
      </StrictMode>,
    ),
  )
})
afterEach(() => {
  // The overlay store outlives the root, so a request left open would bring up a sheet in the next
  // test.
  overlayStore.getState().close()
  root.unmount()
})

/**
 * For each way of leaving the sheet: what then stands on the day, and which name the sheet shows
 * when it opens again.
 */
const endings: [how: string, end: () => unknown, attached: string[], kept: string][] = [
  ['a press beside the sheet attaches it once', clickBeside, ['시험'], ''],
  ['Escape drops it', () => userEvent.keyboard('{Escape}'), [], ''],
  ['the lock keeps it for later', closeFloating, [], '시험'],
  [
    'a repeat without days keeps it for later',
    async () => {
      await page.getByRole('radio', { name: '매주' }).click()
      // Releases the one weekday that is chosen. A weekly repeat with no day makes no D-day, so
      // the press beside has nothing to attach and the draft is kept.
      await userEvent.click(document.querySelector('.rp-chip[aria-pressed="true"]')!)
      await expect.element(button('붙이기')).toBeDisabled()
      await clickBeside()
    },
    [],
    '시험',
  ],
]
test('of many saved D-days all can be picked', async () => {
  // Saved without a word on whether they attach by themselves. The last check shows that none did:
  // after the press, '39' is alone on the day.
  for (let n = 0; n < 40; n++) plannerStore.addLibraryDDay(`${n}`, sampleDay, null)
  await openBox()
  await button(/^39,/).click()
  expect(titles()).toEqual(['39'])
})

test('the next name can be typed at once after each press on the list', async () => {
  // The last argument keeps it from standing on days by itself, so it gets there by the press on
  // the list.
  const id = plannerStore.addLibraryDDay('저장한 것', sampleDay, null, false)
  expect(id).not.toBeNull()
  await openBox()
  await userEvent.keyboard('시험')
  // Attaching, picking from the list and taking off each change the number of D-days on the day,
  // and that brings the focus back to the name. The last name is typed with no click on the field:
  // without the focus its letters would be lost.
  await button('붙이기').click()
  await expect.element(newName).toHaveFocus()
  await button(/^저장한 것,/).click()
  await expect.element(newName).toHaveFocus()
  await button(/시험.*떼기/).click()
  await userEvent.keyboard('발표{Enter}')
  await expect.poll(titles).toEqual(['저장한 것', '발표'])
})

test('a full day leaves a new D-day to the list, and says so; without the list it takes none', async () => {
  // Pairs the name with the workday setting, since a D-day that goes only to the list must take
  // that setting along.
  const saved = () => plannerStore.getState().data.prefs.ddays.map(({ title, wd }) => [title, wd])
  await openBox()
  await userEvent.keyboard('하나{Enter}둘{Enter}')
  await expect.poll(titles).toEqual(['하나', '둘'])
  // The rows of the two attached D-days have a box of the same name. The form's own stands below
  // them, hence the last one.
  await page.getByRole('checkbox', { name: '주말·공휴일 빼고 세기' }).last().click()
  await newName.fill('셋')
  await button('목록에 저장').click()
  await expect.poll(saved).toContainEqual(['셋', true])
  expect(plannerStore.getState().notices.at(-1)?.message).toContain('이 장에는 없어요')
  await newName.fill('넷')
  // Leaving the sheet goes the same way as the button: on a full day the D-day goes to the list.
  // With the two attached ones and the third, which were saved too, that makes four.
  await clickBeside()
  await expect.poll(saved).toHaveLength(4)
  await openBox()
  // With saving off and no repeat, a full day leaves no place for it. The button is disabled, and
  // day and list stay at two and four.
  await page.getByRole('checkbox', { name: '목록에도 저장' }).click()
  await newName.fill('다섯')
  await expect.element(button('붙이기')).toBeDisabled()
  expect([titles(), saved().length]).toEqual([['하나', '둘'], 4])
})

test('whoever corrects a D-day that stands on every day hears of the other days, and can take the wrong one off them', async () => {
  // Only Date is faked, so timers run on and the polling still works. Today has to be the sample
  // day, because the days ahead are counted from today.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${sampleDay}T09:00`) })
  onTestFinished(() => void vi.useRealTimers())
  const next = addDaysToKey(sampleDay, 1)
  // The next day was never opened here, so this asks what would stand on it once it is.
  const onNext = () => openedDayOf(plannerStore.getState(), next, sampleDay)!.ddays.map(({ title }) => title)
  const notices = () => plannerStore.getState().notices.filter(({ action }) => action)
  // Runs the notice's action directly, since the test mounts nothing that would show the notice.
  const press = () => (notices().at(-1)!.action as { run(): void }).run()
  await openBox()
  await userEvent.keyboard('랠리{Enter}시헌{Enter}')
  await expect.poll(titles).toEqual(['랠리', '시헌'])
  // Takes it off the sample day alone. The next day still has both, so the one typed next finds
  // room here and none there.
  await button(/시헌.*떼기/).click()
  expect(notices().map(({ message }) => message)).toEqual(['‘시헌’ — 이 날에서만 뗐어요. 다른 날에는 그대로 있어요.'])
  await userEvent.keyboard('시험{Enter}')
  await expect.poll(titles).toEqual(['랠리', '시험'])
  expect(onNext()).toEqual(['랠리', '시헌'])
  expect(notices().at(-1)!.message).toContain('이미 2개가 있어요 (랠리, 시헌)')
  // The offer is for the D-day that fills the next day but no longer stands on this one. Removing
  // it from the list leaves one there, and the new one moves into the free place.
  press()
  expect([titles(), onNext()]).toEqual([
    ['랠리', '시험'],
    ['랠리', '시험'],
  ])
  // Taken back, it stands there again, and nobody is offered what holds no longer.
  plannerStore.undo()
  expect(onNext()).toEqual(['랠리', '시헌'])
  // Goes back one step further. By then no notice about the full day may be left.
  plannerStore.undo()
  await expect.poll(() => notices().filter(({ message }) => message.includes('이미'))).toEqual([])
})

test('an Enter too many behind a name attaches no second D-day without one', async () => {
  const notices = document.body.appendChild(document.createElement('div'))
  notices.className = 'sh-notices'
  onTestFinished(() => notices.remove())
  await openBox()
  // After the first Enter the form is the very object that was remembered, so the second one does
  // nothing.
  await userEvent.keyboard('발표{Enter}{Enter}')
  await expect.poll(titles).toEqual(['발표'])
  // Nobody has picked the date to which it counts. The undo key would only take back letters of the next name.
  expect(plannerStore.getState().notices.at(-1)?.message).toMatch(/고른 날짜가 없어 .+까지 세요\.$/)
  // The letters have made a new form object, so Enter attaches again.
  await userEvent.keyboard('시험{Enter}')
  await expect.poll(titles).toEqual(['발표', '시험'])
})

// A test for each ending, so each begins with its own planner and sheet.
for (const [how, end, attached, kept] of endings)
  test(`a typed D-day: ${how}`, async () => {
    await openBox()
    await userEvent.keyboard('시험')
    await end()
    await expect.element(newName).not.toBeInTheDocument()
    // What is attached this way is saved too, so the list must be as long as the day's. A draft
    // that is merely kept adds nothing to either.
    expect([titles(), plannerStore.getState().data.prefs.ddays.length]).toEqual([attached, attached.length])
    await openBox()
    // Whoever types at once begins a new word.
    await expect.element(newName).toHaveValue(kept && `${kept} `)
  })

test('a D-day that was begun on a day that is over stands in the sheet of today', async () => {
  onTestFinished(() => void vi.useRealTimers())
  const ahead = (days: number) => addDaysToKey(sampleDay, days)
  // The draft is begun while the sample day is today.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${sampleDay}T09:00`) })
  await openBox()
  await userEvent.keyboard('시험')
  closeFloating()
  await expect.element(newName).not.toBeInTheDocument()
  // Two days later the draft belongs to a day that is over. The sheet of the day between is not
  // today's and stays empty; today's finds the draft, with a space behind the word.
  vi.setSystemTime(new Date(`${ahead(2)}T09:00`))
  for (const [day, kept] of [
    [ahead(1), ''],
    [ahead(2), '시험 '],
  ] as const) {
    overlayStore.getState().openDDay(day)
    await expect.element(newName).toHaveValue(kept)
    // In today's sheet this drops the draft, so the sheet of the day where it was begun comes up
    // empty afterwards.
    await userEvent.keyboard('{Escape}')
  }
  await openBox()
  await expect.element(newName).toHaveValue('')
})

test('a press on the D-days has left what was written before: after Escape no letter goes there', async () => {
  const comment = () => plannerStore.getState().day(sampleDay).comment
  // Begins writing in the comment of the page, so there is an edit that the D-day box has to end.
  await userEvent.click(document.querySelector('[data-writing-place^="c|"]')!)
  await userEvent.keyboard('!')
  const written = comment()
  await openBox()
  await expect.element(newName).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(newName).not.toBeInTheDocument()
  // Were that edit still going on, or taken up again with the focus, this letter would land in the
  // comment.
  await userEvent.keyboard('m')
  expect([written.includes('!'), comment()]).toEqual([true, written])
})

test('a typed D-day stays with its planner', async () => {
  // Opened anew to have its id, with which it is opened a second time at the end.
  const first = openPlanner()
  // As the window does with all that belongs to a page.
  onTestFinished(plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && closeFloating('page')))
  await openBox()
  await userEvent.keyboard('시험')
  // The change of planner closes the sheet while a name stands in it. The draft is kept under the
  // planner in which the sheet was opened, and nothing is attached to the new one.
  openPlanner()
  await expect.element(newName).not.toBeInTheDocument()
  await openBox()
  await expect.element(newName).toHaveValue('')
  expect(titles()).toEqual([])
  openPlanner(first)
  await openBox()
  await expect.element(newName).toHaveValue('시험 ')
})

test('the dialog beside the palette outlasts the focus, and Escape closes a repeat editor before it', async () => {
  // The number is the height at which the palette asks. Without an anchor, a form that isn't touch
  // shows the dialog.
  overlayStore.getState().openDDay(sampleDay, 300)
  await newName.fill('모임')
  // Stands for the window losing the focus, which must not close the dialog.
  dispatchEvent(new Event('blur'))
  await page.getByRole('radio', { name: '매달' }).click()
  // Adds the last day of the month, stored as -1, to the day of the month on which the form began.
  await button('말일').click()
  await button('붙이기').click()
  expect(plannerStore.getState().data.prefs.ddays[0]?.rep).toMatchObject({ on: [Number(sampleDay.slice(8)), -1] })

  await button('반복 고치기').click()
  // The inner editor has to take the key. That the name can still be filled afterwards shows that
  // the dialog stayed open.
  await userEvent.keyboard('{Escape}')
  await expect.element(button('저장')).not.toBeInTheDocument()
  await page.getByRole('textbox', { name: 'D-day 이름', exact: true }).fill('정기 모임')
  // The name was typed on the day's copy, and the saved D-day has to follow.
  expect(plannerStore.getState().data.prefs.ddays[0]?.title).toBe('정기 모임')
})

test('a D-day of a day that was pressed in a month counts to that day, and one of today, as on a day, to a later one', async () => {
  // Remembered so that the tests after this one get the daily view back.
  const { kind } = sharedStore.getState()
  sharedStore.setState({ kind: 'monthly' })
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${sampleDay}T09:00`) })
  onTestFinished(() => {
    vi.useRealTimers()
    sharedStore.setState({ kind })
  })
  // Both numbers are days from today: the day that was pressed, and the day to which a D-day made
  // there counts. One pressed three days ahead counts to itself; today's counts to thirty days
  // later.
  for (const [pressed, counted] of [
    [3, 3],
    [0, 30],
  ] as const) {
    const day = addDaysToKey(sampleDay, pressed)
    overlayStore.getState().openDDay(day)
    await newName.fill('계약서')
    await userEvent.keyboard('{Enter}{Escape}')
    expect(
      plannerStore
        .getState()
        .day(day)
        .ddays.map(({ date }) => dayOfStamp(date)),
    ).toEqual([addDaysToKey(sampleDay, counted)])
  }
})

test('a planner without a page for today takes no D-day for it', async () => {
  // A day outside the sample planner. The request has to be withdrawn from the store as well, and
  // not merely stay unseen.
  overlayStore.getState().openDDay('1999-12-31', 300)
  await expect.poll(() => overlayStore.getState().dday).toBeNull()
  expect(document.querySelector('.qm-popover')).toBeNull()
})

test('three D-days that sync left on a day all show, and a damaged one can be dated and taken off', async () => {
  // No saved D-day has these random sources, so the rows get a date field of their own.
  const dday = (title: string, date: string): DDay => ({ id: randomUuid(), title, date, source: randomUuid() })
  // One more than a day takes, a name of 500 letters, and a date that can't be read.
  openPlanner(
    randomUuid(),
    ['가'.repeat(500), '나'].map((title) => dday(title, '2030-01-01T00:00:00Z')).concat(dday('다', '?')),
  )
  await openBox()
  await expect.element(page.getByText('3 / 2')).toBeVisible()
  await expect.element(button('목록에 저장')).toBeDisabled()
  // Whoever writes one more learns of it at the first letter.
  await userEvent.keyboard('라')
  // The day is full before anything is typed, so the first letter already brings up the note.
  expect(document.querySelector('.qm-note')!.textContent).toContain('2개')
  const sheet = document.querySelector('.qm-popover')!
  // Equal widths mean that the long name doesn't make the sheet scroll sideways.
  expect(sheet.scrollWidth).toBe(sheet.clientWidth)

  // A date that can't be read is shown as a dash, and the field still takes a new one.
  await page.getByRole('textbox', { name: 'D-day 날짜: —' }).click()
  await userEvent.click(document.querySelector('.qm-month [tabindex="0"]')!)
  expect(dayOfStamp(onDay()[2]!.date)).toBe(sampleDay)
  // From three to two the day is still full, so the note comes up again for the next name. With
  // the second one taken off there is room, and the note ends by itself.
  await button('다 이 날에서 떼기').click()
  expect(onDay()).toHaveLength(2)
  await newName.fill('마')
  expect(document.querySelector('.qm-note')).not.toBeNull()
  await button('나 이 날에서 떼기').click()
  await expect.poll(() => document.querySelector('.qm-note')).toBeNull()
})

test('the date of a D-day is typed or picked on a month, and what stands in the sheet stays where it is meanwhile', async () => {
  const ahead = (days: number) => addDaysToKey(sampleDay, days)
  openPlanner(randomUuid(), [{ id: randomUuid(), title: '발표', date: `${ahead(3)}T00:00:00Z`, source: randomUuid() }])
  const dates = () => onDay().map(({ date }) => dayOfStamp(date))
  await openBox()
  await userEvent.keyboard('시험')
  // As text, because toBe compares objects by identity and each call makes a new rectangle.
  const place = () => JSON.stringify(button('붙이기').element().getBoundingClientRect())
  // The sheet grows to its size while it opens.
  await vi.waitFor(() => expect(document.getAnimations()).toEqual([]))
  // Measured once the opening animation is over; before that the button would move by itself.
  const before = place()
  await page.getByRole('textbox', { name: /^새 D-day 날짜/ }).click()
  await vi.waitFor(() => expect(document.querySelector('.kit-date-month')).not.toBeNull())
  expect(place()).toBe(before)
  await userEvent.keyboard(`${ahead(12)}{Enter}`)
  await expect.poll(dates).toEqual([ahead(3), ahead(12)])

  await page.getByRole('textbox', { name: /^D-day 날짜/ }).click()
  // Tab sets the typed date as Enter does, without attaching anything. One undo brings the old
  // date back.
  await userEvent.keyboard(`${ahead(20)}{Tab}`)
  expect(dates()).toEqual([ahead(20), ahead(12)])
  plannerStore.undo()
  expect(dates()).toEqual([ahead(3), ahead(12)])
})

test('a yearly D-day is on the date that the lists show, and further ones are added', async () => {
  // The days of each saved repeat, written as month and day.
  const rules = () => plannerStore.getState().data.prefs.ddays.map(({ rep }) => rep?.on)
  const yearly = () => page.getByRole('radio', { name: '매년' }).click()
  const month = page.getByRole('combobox').first()
  await openBox()
  await userEvent.keyboard('생일')
  await yearly()
  // No date is added here: the one that the lists show counts by itself. The day stays that of the
  // sample day, so September gives '09-' and that day.
  await month.selectOptions('9월')
  await button('붙이기').click()
  await expect.poll(rules).toEqual([[`09-${sampleDay.slice(8)}`]])

  await userEvent.keyboard('제사')
  await yearly()
  await month.selectOptions('3월')
  // Adds March, then the lists are set to October and that is added too. The rule must hold each
  // of them once, although October is still the one shown when the D-day is attached.
  await button('날짜 더하기').click()
  await month.selectOptions('10월')
  // A second press on a button right after the first would be that of a double one.
  await userEvent.keyboard('{Shift}')
  await button('날짜 더하기').click()
  await button('붙이기').click()
  await expect.poll(rules).toContainEqual(['03', '10'].map((m) => `${m}-${sampleDay.slice(8)}`))
})

/*
 * Runs the whole shelf in a real browser page against an in-memory folder of four planners, of
 * which the first is open. Before each test the store is loaded from that folder, the commands are
 * wired back to the store, the picker is opened and the shelf is drawn. The tests then press, type
 * and read the card or the statistics, and compare that with the stores. What depends on reading a
 * planner arrives later and is polled for; what follows directly from a press is read at once.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { setDateStyleIn } from '../../core/calendar/date-style.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { emptyDay } from '../../core/records/day.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText } from '../../core/records/planner.ts'
import { type PlannerWish, updatePlanner } from '../../store/library/planner-requests.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { startNavSync, startWeeklyLookGuard } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { loadSharedStore, setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { bookEntry, bookId, Folder, plannerWith } from '../../store/testing.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { DeskHome } from './desk-home.tsx'
import {
  closePicker,
  openPlannerPicker,
  pickerOpen,
  pickerStats,
  plannerPickerStore,
  watchPicker,
} from './planner-picker.ts'
import { activateBookById } from './planners.ts'

let root: Root
let folder: Folder
let stop: () => void
/**
 * Not set back between tests, so a test compares it with the value it had before.
 */
let asked = 0

/**
 * Gives a planner one written day, whose comment is the planner's name. The day is cloned because
 * it comes out of the store's state, which must not be changed from here.
 */
const written = (comment: string) =>
  plannerWith(comment, (data) => {
    data.days['2026-03-05'] = { ...structuredClone(plannerStore.getState().day('2026-03-05')), comment } as never
  })

beforeEach(async () => {
  folder = new Folder()
  const entries = [1, 2, 3, 4].map((n) => bookEntry(n, { cover: n }))
  for (const { id, name } of entries) folder.files.set(id, bookToText(written(name)))
  // Makes planner 1 the open one once the store is loaded; the tests count on that.
  folder.files.set('library', libraryToText({ books: entries, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  // Carries out the two commands that must change the store. Any other is answered with ok and no
  // data.
  setCommandRunner(async (name, { id, ...values }) => {
    if (name === 'book.update') updatePlanner(id as string, values as unknown as PlannerWish)
    else if (name === 'book.activate') await plannerStore.activate(id as string)
    return { ok: true }
  })
  // The picker leaves the keys alone while an overlay is open, so Enter in an edit form does not
  // also open a planner. Locking does nothing here, and neither does its release.
  stop = watchPicker({ activate: activateBookById, mayUseKeys: () => !isOverlayOpen(), onLock: () => () => {} })
  openPlannerPicker()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  // Renders at once, so the books and the card are in the document before a test looks for them.
  flushSync(() => root.render(<DeskHome kind="daily" onNewPlanner={() => asked++} />))
})
afterEach(() => {
  root.unmount()
  stop()
  setCommandRunner(null)
})

/**
 * Looked up anew at each use, so no test holds on to an element that a later render has replaced.
 */
const card = () => document.querySelector('article')!
const book = (n: number) => document.querySelector<HTMLElement>(`[data-shelf-book="${bookId(n)}"]`)!

// Picking must leave the open planner alone: after the press on book 2 the card tells of planner
// 2, while the store still holds the data of planner 1.
test('a press picks a book, and its card tells of it without opening it', async () => {
  expect(card().textContent).toContain('이어서 쓰기')
  await userEvent.click(book(2))
  expect(card().getAttribute('aria-label')).toBe('플래너 2')
  await expect.poll(() => card().textContent).toContain('쓴 날 1일')
  expect(card().textContent).toContain('이 플래너를 펼친 뒤 열어요')
  expect([plannerStore.getState().dataOf, pickerOpen()]).toEqual([bookId(1), true])
  // The open planner's book leads back to its page once it is picked.
  await userEvent.click(book(1))
  // The first press on book 1 only picks it again. The second finds it both picked and open, and
  // that closes the picker.
  expect(pickerOpen()).toBe(true)
  await userEvent.click(book(1))
  expect(pickerOpen()).toBe(false)
})

test('a planner with nothing but a line in its weekly diary is not called empty', async () => {
  await plannerStore.editBook(bookId(1), (data) => {
    // The written day and the motto both go, so that nothing but the diary line added below can
    // count as content.
    delete data.days['2026-03-05']
    delete data.prefs.mottoText
  })
  await expect.poll(() => card().textContent).toContain('아직 쓴 날이 없어요')
  await plannerStore.editBook(bookId(1), (data) => extSet(data, 'wdia-2026-03', '2026-03-05', { text: 'x' }))
  await expect.poll(() => card().textContent).toContain('적은 것이 있어요')
})

test('the arrow keys move along the books and Enter opens one', async () => {
  // Starts at book 1, where the left arrow has nowhere to go: 1, 1, 2, 3. Going round to the last
  // book would end at 2 instead.
  await userEvent.keyboard('{ArrowLeft}{ArrowRight}{ArrowRight}')
  expect(card().getAttribute('aria-label')).toBe('플래너 3')
  // The pressed book has the focus; Enter opens the one that the card shows all the same.
  await userEvent.click(book(2))
  // The focus is on the button of book 2 while the arrow moves the pick to 3. Enter must not act
  // as a press on the focused button.
  await userEvent.keyboard('{ArrowRight}{Enter}')
  await expect.poll(pickerOpen).toBe(false)
  expect(plannerStore.getState().dataOf).toBe(bookId(3))
})

test('a planner that cannot be read stays on the shelf and is not opened', async () => {
  // Broken only after the store was loaded, so the planner is listed as usual and fails when its
  // file is read.
  folder.broken.add(bookId(4))
  await userEvent.click(book(4))
  await expect.poll(() => card().textContent).toContain('이 플래너를 읽지 못했어요')
  expect(card().querySelector('button')!.disabled).toBe(true)
  await userEvent.keyboard('{Escape}')
  expect(pickerOpen()).toBe(false)
})

// The name changes through book.update, which has to work although the planner's own file cannot
// be read.
test('an unreadable planner can be renamed from its card', async () => {
  folder.broken.add(bookId(4))
  await userEvent.click(book(4))
  await page.elementLocator(card()).getByRole('button', { name: '편집' }).click()
  await page.getByLabelText('플래너 이름').fill('고친 이름')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => card().getAttribute('aria-label')).toBe('고친 이름')
})

// With sync running, a new start date moves the current day to 2099-01-05. That move must not
// close the shelf as an ordinary move to a page would.
test('the shelf stays when new dates move the page under it', async () => {
  const stopSync = startNavSync()
  try {
    openPlannerPicker()
    await page.elementLocator(card()).getByRole('button', { name: '편집' }).click()
    await page.getByLabelText('시작일:', { exact: false }).fill('2099-01-05')
    await userEvent.keyboard('{Enter}')
    // The form has to be gone before the stores are read, since the check below does not poll.
    await expect.poll(() => document.querySelector('[role="dialog"]')).toBeNull()
    expect([navStore.getState().day, pickerOpen()]).toEqual(['2099-01-05', true])
  } finally {
    // Also runs when a check fails, so the sync does not live on into the next test.
    stopSync()
  }
})

test('there is always room for one more', async () => {
  const before = asked
  await userEvent.click(document.querySelector<HTMLElement>('.dh-new')!)
  expect(asked).toBe(before + 1)
})

describe('statistics', () => {
  const dialog = () => document.querySelector<HTMLElement>('.sx-root')
  const kind = () => sharedStore.getState().kind

  // Presses the book only if it is not picked yet, because pressing the open book a second time
  // would close the picker. It then waits for figures or the failure text, so the loading message
  // is not taken for a result.
  async function showStats(n: number): Promise<void> {
    if (plannerPickerStore.getState().picked !== bookId(n)) await userEvent.click(book(n))
    await page.getByRole('button', { name: '통계 보기' }).click()
    await expect.poll(() => dialog()?.textContent).toMatch(/OVERVIEW|읽지 못했어요/)
  }

  let stopSync: () => void
  // Runs after the outer setup. The kind is set to daily first, so a test can tell whether the
  // statistics changed it or gave it back.
  beforeEach(async () => {
    await loadSharedStore()
    setSharedStore({ kind: 'daily' })
    const stops = [startNavSync(), startWeeklyLookGuard()]
    stopSync = () => stops.forEach((each) => each())
    openPlannerPicker()
  })
  afterEach(() => {
    closePicker()
    stopSync()
  })

  test("a closed planner's are drawn in its own style without opening it, and a day leads into it", async () => {
    const yesterday = addDaysToKey(todayKey(), -1)
    const data = plannerWith('', (own) => {
      // Fills 15 slots of ten minutes each, 150 minutes in all, which the statistics show as
      // 2H30M.
      own.days[yesterday] = { ...emptyDay(), slots: emptyDay().slots.fill(0, 0, 15) }
      setDateStyleIn(own, 'long')
    })
    // Replaces the file after loading. Planner 2 is not open, so its statistics come from this
    // file, and the long date style must be its own.
    folder.files.set(bookId(2), bookToText(data))
    await showStats(2)
    expect(dialog()!.textContent).toMatch(/\d{4}년.*2H30M/)
    expect(dialog()!.innerHTML).not.toMatch(/NaN|Infinity|undefined/)
    expect(plannerStore.getState().dataOf).toBe(bookId(1))
    // One press has to do four things: open planner 2, go to yesterday, switch to the daily page
    // and close the picker.
    await page.getByRole('button', { name: '2시간 30분 — 눌러서 일간' }).click()
    await expect
      .poll(() => [plannerStore.getState().dataOf, navStore.getState().day, kind(), pickerOpen()])
      .toEqual([bookId(2), yesterday, 'daily', false])
  })

  test('the week that already lies open under the shelf can be chosen too', async () => {
    await showStats(1)
    expect(dialog()!.innerHTML).not.toMatch(/NaN|Infinity|undefined/)
    // Planner 1 is open already, so nothing has to be read first and the result is checked without
    // polling.
    await userEvent.click([...document.querySelectorAll('.sx-hit.week')].at(-1)!)
    expect([pickerOpen(), kind()]).toEqual([false, 'weekly'])
  })

  test('Escape leads back to the shelf in the shape it had, also in a planner without weekly pages', async () => {
    // This planner has its weekly pages turned off, yet the statistics are expected to keep the
    // weekly kind while they show. Escape must then bring back daily.
    folder.files.set(bookId(2), bookToText(plannerWith('', (own) => extSet(own, 'looks', 'pages', { w: 'none' }))))
    await activateBookById(bookId(2))
    openPlannerPicker()
    await showStats(2)
    expect(kind()).toBe('weekly')
    await userEvent.keyboard('{Escape}')
    await expect.poll(() => [dialog(), kind(), pickerOpen()]).toEqual([null, 'daily', true])
  })

  test('a planner that turns out unreadable says so', async () => {
    folder.broken.add(bookId(4))
    // Asks for the statistics directly instead of through the card's button. The read fails only
    // after the dialog has opened, and its message has to change from loading to unreadable.
    pickerStats(bookId(4))
    await expect.poll(() => dialog()?.textContent).toContain('이 플래너 파일을 읽지 못했어요')
  })
})

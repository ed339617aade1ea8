/*
 * Runs bookmarks in a browser against the real stores: toggling them for the page in view,
 * following their tabs, and working through the list panel. Each test opens a planner with
 * prepared records, moves to the sample day, acts through the operations or the mouse, and then
 * reads the stored bookmarks back. The stores are shared by the tests, so each opens its own
 * planner and the bookmark panels are closed after each one.
 */
import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { readBookmarks } from '../../core/bookmarks/bookmarks.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { insertNamespaceAt, listInsertPages } from '../../core/inserts/pages.ts'
import { NAMESPACE_BYTES } from '../../core/records/ext-bag.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { currentPos, navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { choose, find, openPlanned, openPlanner, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { bookRenderKey } from '../picture/content-key.ts'
import { sampleDay } from '../sample-planner.ts'
import { toggleBookmarkHere } from './operations.ts'
import { BookmarkOverlay } from './overlay.tsx'
import { closeBookmarkUi } from './state.ts'

withPlannerPage()
afterEach(closeBookmarkUi)

const later = (days: number) => addDaysToKey(sampleDay, days)
/**
 * Bookmarks B0, B1 and so on, for the days after the sample day: marks(2) marks the next day and
 * the one after it. The sample day itself stays free, so toggling there adds.
 */
const marks = (count: number): ExtBag => ({
  bmk: Object.fromEntries(Array.from({ length: count }, (_, o) => [`B${o}`, { at: `d:${later(o + 1)}`, o }])),
})
const order = () => readBookmarks(plannerData()).map(({ id }) => id)
function goToSample(): void {
  sharedStore.setState({ kind: 'daily' })
  navStore.setState({ day: sampleDay, front: null, slot: 0 })
}

test('a promised page is stored with its bookmark, and neither is when there is no room', () => {
  goToSample()
  const toggled = (ext: ExtBag) => {
    openPlanned({ base: Array(7).fill('diary') }, ext)
    // Array items are worked out from left to right, so both counts are taken after the toggle.
    return [toggleBookmarkHere(), listInsertPages(plannerData()).length, order().length]
  }
  expect(toggled({})).toEqual(['added', 1, 1])
  // One undo takes back the page and its bookmark together.
  plannerStore.undo()
  expect([listInsertPages(plannerData()), order()]).toEqual([[], []])
  // With 30 bookmarks the planner is full, and the promised page must not be stored either.
  expect(toggled(marks(30))).toEqual(['full', 0, 30])
  // A single text as long as the whole allowance leaves this month's namespace no room for another
  // page.
  const fullMonth = { [insertNamespaceAt(new Date())]: { big: { k: 'task', text: 'x'.repeat(NAMESPACE_BYTES) } } }
  expect(toggled(fullMonth)).toEqual(['monthFull', 0, 0])
  expect(plannerStore.getState().notices[0]!.message).toContain('이 달 속지가 너무 많아요')
})

test('a name that somebody gave does not go silently with its bookmark, which all months share', () => {
  openPlanner({})
  goToSample()
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  toggleBookmarkHere()
  // The bookmark still had the name of its page, so nothing is lost and nothing is told.
  expect([toggleBookmarkHere(), told()]).toEqual(['removed', []])
  sharedStore.setState({ kind: 'monthly' })
  toggleBookmarkHere()
  plannerStore.bookmarks.rename(plannerStore.getState().dataOf!, order()[0]!, '당직표')
  // 40 days on is another month, yet the toggle meets the same bookmark.
  navStore.setState({ day: later(40) })
  expect([toggleBookmarkHere(), told()]).toEqual(['removed', [expect.stringMatching(/당직표.*Ctrl\+Z/)]])
  // The undo brings the name back and also takes the notice away.
  plannerStore.undo()
  expect([readBookmarks(plannerData())[0]!.name, told()]).toEqual(['당직표', []])
})

test('the tab of a skipped day fades on other pages and their pictures, and leads to the next day', async () => {
  openPlanner(marks(1))
  goToSample()
  await showPage({}, '.bm-tab')
  const key = () => bookRenderKey(plannerStore.getState().activeBook(), plannerData(), currentPos())
  const before = key()
  plannerStore.skipDay(later(1))
  // An unchanged key would let an old picture stand in for the page, with the tab not yet faded.
  expect(key()).not.toBe(before)
  await expect.poll(() => find('.bm-tab').className).toContain('faint')
  await userEvent.click(find('.bm-tab'))
  expect(currentPos().day).toBe(later(2))
})

test('more bookmarks than fit are all listed, and can be dragged and removed', async () => {
  openPlanner(marks(32))
  goToSample()
  await showPage({}, '.bm-tab', <BookmarkOverlay />)
  // 21 more of 32 means that 11 have tabs of their own.
  await userEvent.click(find('[aria-label="책갈피 21개 더"]'))
  const rows = () => document.querySelectorAll('.bm-panel li')
  // 32 is above the limit and the sample day is unmarked, so the button can neither add nor
  // remove.
  expect([rows().length, find('.bm-button').matches(':disabled')]).toEqual([32, true])
  // Dropped on the third row, B0 moves from place 0 to place 2, and B1 and B2 move up.
  await userEvent.dragAndDrop(find('.bm-handle'), rows()[2]!)
  expect(order().slice(0, 4)).toEqual(['B1', 'B2', 'B0', 'B3'])
  // The first match is the button of the top row, now B1, so B2 leads after the removal.
  await userEvent.click(find('.bm-more'))
  await choose('책갈피 빼기')
  expect([order()[0], rows().length]).toEqual(['B2', 31])
  await userEvent.click(find('.bm-more'))
  await choose('이름 바꾸기')
  await userEvent.keyboard('산책')
  // A press outside the field keeps the typed name, without Enter or the button.
  await userEvent.click([...document.querySelectorAll('.qm-catch')].at(-1)!, { position: { x: 3, y: 3 } })
  expect(readBookmarks(plannerData())[0]!.name).toBe('산책')
})

/*
 * These tests run the pad steps beside the planner against the real stores: undo limited to pads,
 * the memo page of a spread, what each page takes, the tablet's memo view and the numbering of
 * texts. Most compare a whole list of results at once, and the calls in such a list run from left
 * to right, so their order is part of the test.
 */
import { afterEach, expect, test } from 'vitest'
import { rectXYWH } from '../../../core/base/rect.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { sampleDay } from '../../sample-planner.ts'
import { openPaper, padAt, stored, withPaper } from '../testing.tsx'
import { MEMO_VIEW_KEY, memoViewEvent } from './memo-view.ts'
import { deskUndo, placePadOnDesk } from './requests.ts'
import {
  closeDeskSpreadMemo,
  type DeskSpreadHost,
  deskSpreadMemoOpen,
  openDeskSpreadMemo,
  setDeskSpreadHost,
  spreadPageTakes,
  toggleDeskSpreadMemo,
} from './spread-state.ts'
import { nextTextSeq } from './text-order.ts'

withPaper()

// The open memo page, the host and the spread flag are module-wide and would leak into the next
// test.
afterEach(() => {
  closeDeskSpreadMemo()
  setDeskSpreadHost(null)
  sharedStore.setState({ spread: false })
})

test('undo from beside the planner takes back the last pad step and leaves a later edit of the day', async () => {
  await openPaper({ pads: { a: padAt(0, 0) } })
  expect(placePadOnDesk('a', { at: 'pin', dx: 30, dy: 0 })).toBe(true)
  plannerStore.setComment(sampleDay, 'later')
  // The comment is the newest step, yet the first undo passes over it to the pad's move. The
  // second finds no pad step left and answers false.
  expect([deskUndo(), deskUndo()]).toEqual([true, false])
  expect([stored('a'), plannerStore.getState().day(sampleDay).comment]).toEqual([padAt(0, 0), 'later'])
  expect([deskUndo({ redo: true }), stored('a')?.loc]).toMatchObject([true, { at: 'pin' }])
})

test('the memo page of a spread opens only where the book can turn to it, and its tab leads back', async () => {
  await openPaper()
  sharedStore.setState({ spread: true })
  // No host is set yet, so nothing can turn to the memo page.
  expect(openDeskSpreadMemo()).toBe(false)
  setDeskSpreadHost({ focusAt: () => false, memoFocus: () => true } as Partial<DeskSpreadHost> as DeskSpreadHost)
  // The second call answers false because the page is already open, which also keeps the
  // remembered position from being overwritten.
  expect([openDeskSpreadMemo(), openDeskSpreadMemo()]).toEqual([true, false])
  navStore.getState().set({ day: '2026-03-20' })
  // Closing by the tab restores the position from before the memo page opened, so the day set in
  // between is dropped.
  toggleDeskSpreadMemo()
  expect([deskSpreadMemoOpen(), navStore.getState().day]).toEqual([false, sampleDay])
})

test('each page of a spread says what it takes', () => {
  const rects = { verso: rectXYWH(0, 0, 1, 1), recto: rectXYWH(1, 0, 1, 1) }
  const view = {
    types: ['dated', 'dated'],
    dated: [sampleDay, sampleDay],
    inserts: [false, true],
    insertIds: ['', 'N'],
  } as const
  // The right page has a day as well, but its insert comes first: 'i:N', not the day.
  expect(spreadPageTakes(view, rects).map(({ at }) => at)).toEqual([`d:${sampleDay}`, 'i:N'])
  expect(spreadPageTakes({ ...view, memo: { page: { kind: 'other' }, days: [] } }, rects)[0]?.takes).toBeNull()
})

test('a drag opens the memo page of a tablet for itself, and only a drop on it is remembered', () => {
  const events = ['dragPadStart', 'dropElsewhere', 'dragPadStart', 'dropMemo', 'dragPadStart', 'cancel', 'tab'] as const
  const seen = events.map(
    (event) => `${memoViewEvent(event).on ? 'open' : 'shut'}${localStorage.getItem(MEMO_VIEW_KEY) ?? ''}`,
  )
  // The third drag starts with the page already open for good, so cancelling it leaves 'open1'.
  // The tab then shuts the page and clears the stored value.
  expect(seen).toEqual(['open', 'shut', 'open', 'open1', 'open1', 'open1', 'shut'])
})

test('the numbers of texts grow when the clock stands still or is set back', () => {
  const first = nextTextSeq()
  // A clock at 0 lies far behind the first number, so each call has to count on by one.
  expect([nextTextSeq(0), nextTextSeq(0)]).toEqual([first + 1, first + 2])
})

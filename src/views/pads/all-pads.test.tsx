/*
 * Runs the sheet of all pads in a real browser against the real planner store. Each test lays pads
 * or stickers on a sample planner, opens the sheet through openSheet, works it by its buttons and
 * keys, and then reads the store rather than the screen where it can. Undo is part of what is
 * checked: the steps left show whether an action was stored as one. Writes that arrive later, such
 * as a pad put back, are polled for.
 */
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { setDeskLink } from '../../paper/pads/desk-link.ts'
import { allPadsSheetStore, openAllPadsSheet } from '../../paper/pads/desk/all-pads-store.ts'
import { allPads, found, onDay, openPaper, padAt, stored, undoAll, withPaper } from '../../paper/pads/testing.tsx'
import { sampleDay } from '../../paper/sample-planner.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { AllPadsHost } from './all-pads-sheet.tsx'

withPaper()

let root: Root
// Relies on every test calling openSheet, which sets the root. Unmounting also takes the sheet's
// key listener off the window before the next test.
afterEach(() => root.unmount())

/**
 * The paper comes first, because the host draws nothing while no planner is open. Waiting for the
 * sheet's element lets a test press its buttons straight away.
 */
async function openSheet(stuck: Parameters<typeof openPaper>[0]): Promise<void> {
  await openPaper(stuck)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<AllPadsHost />)
  openAllPadsSheet()
  await found('.all-pads')
}

/**
 * Looks inside the dialog only, so that a button of the same name on the paper behind is not
 * pressed.
 */
const press = (name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name }).click()

test('typing in a row is stored at once as one step; Escape leaves the field, and the undo key still works', async () => {
  await openSheet({ pads: { a: padAt(0, 0, { text: 'milk' }) } })
  // A row's button is found by its count of lines: one for a pad that says milk, and 0 for the
  // empty pad in the next test.
  await press(/1줄/)
  await userEvent.keyboard('{Enter}eggs')
  expect(stored('a')?.text).toBe('milk\neggs')
  await userEvent.keyboard('{Escape}')
  // Waits until focus is back on the row's button, so that the undo key is not pressed inside the
  // text field.
  await found('button.all-pads-words:focus')
  await userEvent.keyboard('{Control>}z{/Control}')
  // One press brings back milk and leaves nothing to undo, so the typing was a single step. The
  // text is read first, as undoAll would change it.
  expect([stored('a')?.text, undoAll()]).toEqual(['milk', 0])
})

test('a pad that is deleted elsewhere while its row is written comes back once', async () => {
  await openSheet({ pads: { a: padAt(0, 0) } })
  await press(/0줄/)
  await userEvent.keyboard('keep')
  // Goes straight to the store, past the sheet, while the row's field is still open.
  plannerStore.pads.remove(plannerStore.getState().dataOf!, 'pad-2026-03', 'a')
  // Matching an array also compares its length, so a second copy of the pad would fail here.
  await expect.poll(allPads).toMatchObject([{ item: { text: 'keep', loc: onDay(0, 0) } }])
})

// A day and the cover lead to differently shaped positions, hence a case for each. In both the
// sheet must have closed as well.
test.each([
  [{ at: 'd:2026-03-20', pg: 'd' }, { day: '2026-03-20' }],
  [{ at: 'cover', pg: 'c' }, { front: 'cover' }],
])('a row leads to the page of a pad at %j', async (place, position) => {
  await openSheet({ pads: { a: { loc: { ...place, on: 'page', x: 0, y: 0 } } } })
  await press('그 장으로 가기')
  expect([currentPos(), allPadsSheetStore.getState().open]).toMatchObject([position, false])
})

test('lost stickers go to today in one step, and keep what else they hold', async () => {
  // Two ways of being lost: a has no place at all, and b has one whose x is not a number. The
  // unknown field later must survive the move.
  await openSheet({ stickers: { a: { k: 'base/star', later: 1 }, b: { k: 'base/star', loc: { on: 'page', x: 'x' } } } })
  await press('오늘 장에 붙이기')
  const loc = { at: `d:${todayKey()}`, pg: 'd', y: 960 }
  // Both land at the same height, 40 apart, so that one does not cover the other.
  expect([stored('a'), stored('b')]).toMatchObject([{ later: 1, loc: { ...loc, x: 558 } }, { loc: { ...loc, x: 598 } }])
  expect(undoAll()).toBe(1)
})

test('a lost pad is put back beside the shown day, and a pad on paper is not taken along', async () => {
  // The desk offers a place for both pads, so the test fails if the pad that already lies on paper
  // is moved along with the lost one.
  const places = ['lost', 'paper'].map((id) => ({ id, side: 'l', dx: 30, dy: 500 }) as const)
  const unused = () => Promise.resolve(null)
  // The desk link is set before the sheet opens, so that the rows are drawn with a desk from the
  // start. Only place gives an answer of use here.
  setDeskLink({
    place: async () => places,
    carry: unused,
    placeFor: unused,
    newPad() {},
    setHidden() {},
    unfold() {},
  })
  // A loc of 7 is no place, which makes this pad a lost one.
  await openSheet({ pads: { lost: { loc: 7 }, paper: padAt(0, 0) } })
  await press('왼쪽에 다시 놓기')
  await expect.poll(() => stored('lost')?.loc).toEqual({ at: `d:${sampleDay}`, on: 'desk', side: 'l', dx: 30, dy: 500 })
  expect(stored('paper')).toEqual(padAt(0, 0))
})

test('years of pads are drawn as they are scrolled to', async () => {
  await openSheet({ pads: Object.fromEntries(Array.from({ length: 90 }, (_, n) => [`p${n}`, { loc: null }])) })
  const list = await found('.all-pads-list')
  const rows = () => list.querySelectorAll('li').length
  expect(rows()).toBeLessThan(90)
  // Every attempt of the poll scrolls again, since a single scroll adds just one batch: 40 rows
  // become 80, and then all 90.
  await expect.poll(() => (list.scrollTo(0, list.scrollHeight), rows())).toBe(90)
})

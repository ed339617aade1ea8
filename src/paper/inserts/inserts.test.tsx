/*
 * Clicks and types on inserted pages in a real browser, then compares what the planner's data
 * holds with what was done. Most cases follow one page through its life: promised by a rule or
 * added by hand, stored by its first letter, deleted, and brought back by undo. Others bring in a
 * second writer, a month that is full, or a kind that the planner does not know. The store is
 * shared with the drawn page, so a change made directly on it reaches the open field, and the
 * tests poll where the answer comes a moment later.
 */
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { listInsertPages } from '../../core/inserts/pages.ts'
import { INSERT_PAGE_METRICS } from '../../core/page/regions.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sampleDay } from '../sample-planner.ts'
import {
  bookId,
  choose,
  editedKey,
  find,
  labelled,
  menuLabels,
  openPlanner,
  plannerData,
  pressButton,
  showInsert,
  showPage,
  withPlannerPage,
} from './testing.tsx'

withPlannerPage()

/**
 * Read anew at each call, so the answer follows undo and deletion.
 */
const pages = () => listInsertPages(plannerData()).map(({ item }) => item)
const notices = () => plannerStore.getState().notices.map(({ message }) => message)
/**
 * A rule, not a page: it promises a note after every day, and `pages()` stays empty until somebody
 * writes on one.
 */
const noteRule = {
  k: 'note',
  look: 'grid',
  place: { every: 'day', at: 'after' },
  on: true,
  o: 0,
  t: '2026-01-01T00:00:00Z',
}

test('a page is added from the date of its day, written, deleted after a question, and brought back', async () => {
  await showPage({}, '[data-daily-day]')
  await userEvent.click(find('[data-page-date]'), { button: 'right' })
  await choose('이 자리에 속지 한 장 더하기', '줄 페이지')
  await showInsert(1)
  const sheet = find('[data-insert-page]')
  // Positions of a click are in pixels of the screen, while the metrics are in design units.
  const scale = sheet.getBoundingClientRect().width / PAGE_DESIGN_SIZE.daily.width
  // Right below the title's rule.
  await userEvent.click(sheet, { position: { x: 300 * scale, y: (INSERT_PAGE_METRICS.titleRuleY + 12) * scale } })
  // The shortcut in the middle aligns the line to the right, stored as `a-text`. The two empty
  // lines that follow are gone from the stored text once Escape ends the edit.
  await userEvent.keyboard('봄 산책{Control>}{Shift>}]{/Shift}{/Control}{Enter}{Enter}{Escape}')
  expect(pages()).toMatchObject([{ k: 'note', at: `d:${sampleDay}`, text: '봄 산책', 'a-text': 'r' }])

  await userEvent.click(labelled('노트'), { button: 'right' })
  await choose('이 장 지우기')
  // Choosing the menu item merely asks; the page is still there until the button is pressed.
  expect(pages()).toHaveLength(1)
  await pressButton('이 장 지우기')
  expect(pages()).toEqual([])
  plannerStore.undo()
  expect(pages()).toMatchObject([{ text: '봄 산책' }])
})

test('whoever has pressed a title that somebody else then writes goes on below, in a line of their own', async () => {
  openPlanner({ layout: { ['5A3B1E00-0000-4000-8000-0000000000AA']: noteRule } })
  await showInsert(1)
  await userEvent.click(labelled('제목'))
  // One letter typed and taken back leaves the title empty with its field still open, which is the
  // moment when the other writer steps in.
  await userEvent.keyboard('S{Backspace}')
  const { insertPage: id } = find('[data-insert-page]').dataset
  const page = { k: 'note', at: `d:${sampleDay}`, title: 'Soup recipes', text: 'Leek' }
  // Plays the other writer by putting a whole page under the same id, past the open field.
  plannerStore.stepEdit(undoLabel('edit'), (data) => extSet(data, `ins-${sampleDay.slice(0, 7)}`, id!, page))
  // The edit has moved from the title to the lines by itself. The words then typed land under
  // 'Leek' and leave both foreign texts whole.
  await expect.poll(editedKey).toBe(`ins|${id}|text`)
  await userEvent.keyboard('Lentil soup')
  expect(pages()[0]).toMatchObject({ title: 'Soup recipes', text: 'Leek\nLentil soup' })
})

test.each([
  ['an id that follows from its rule', '5A3B1E00-0000-4000-8000-0000000000AA'],
  ['an id drawn for it', 'old-rule'],
])('a promised page is stored with its first letter under %s, and the writing goes on', async (_, rule) => {
  openPlanner({ layout: { [rule]: noteRule } })
  await showInsert(1)
  const { insertPage: id, insertLook: look } = find('[data-insert-page]').dataset
  expect([look, pages()]).toEqual(['grid', []])

  await userEvent.click(labelled('제목'))
  // The very same element must keep the focus when the first letter turns the promise into a
  // stored page. Were the host mounted anew at that point, the remaining letters would be lost.
  const field = document.activeElement
  await userEvent.keyboard('장보기')
  expect(document.activeElement).toBe(field)
  expect(listInsertPages(plannerData())).toMatchObject([{ id, item: { title: '장보기', look: 'grid', r: rule } }])

  flushSync(() => plannerStore.inserts.deletePage(bookId(), id!))
  // The rule promises the page again at once, so the open edit has to be ended explicitly; the
  // host does that in an effect, hence the poll.
  await expect.poll(editedKey).toBeNull()
})

test('a page that is deleted while it is written hands no letter to the one that takes its slot', async () => {
  // Two notes for the same day, made one second apart, so that their order is certain and the
  // second moves up when the first goes.
  const ids = [1, 2].map((second) => {
    const made = plannerStore.inserts.addOne(bookId(), sampleDay, 'note', { now: new Date(2026, 2, 1, 0, 0, second) })
    return made?.ok ? made.id : ''
  })
  await showInsert(1)
  await userEvent.click(labelled('제목'))
  flushSync(() => plannerStore.inserts.deletePage(bookId(), ids[0]!))
  await userEvent.keyboard('x')
  // The letter went nowhere: no edit is open, the second page stands in the slot, and its title is
  // still unset.
  expect([editedKey(), find('[data-insert-page]').dataset.insertPage, pages()[0]!.title]).toEqual([
    null,
    ids[1],
    undefined,
  ])
})

test('a full month refuses a new page with its notice, while stored pages take writing', async () => {
  // The record of today's month is filled, although the page stands by `sampleDay`, because the
  // refusal of the promised page is measured against that record. `getMonth` counts from 0, hence
  // the 1.
  const month = `${new Date().getFullYear()}-${String(new Date().getMonth() + 1).padStart(2, '0')}`
  const stored = { k: 'note', at: `d:${sampleDay}`, pos: 'after', t: '', other: 'x'.repeat(720_000) }
  openPlanner({ layout: { rule: noteRule }, [`ins-${month}`]: { stored } })
  await showInsert(1)
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard('ab')
  // Slot 1 shows the promised page. Two letters are refused, yet one notice stands, and the stored
  // page remains the sole one.
  expect([pages().length, notices()]).toEqual([1, [expect.stringContaining('이 달 속지가 너무 많아요')]])

  await showInsert(2)
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard('ab')
  expect(pages()).toEqual([{ ...stored, title: 'ab' }])
})

// The kind 'mindmap' is not known here. Its page must still be drawn and keep a menu, or nobody
// could get rid of it.
test('a page of a newer version says so, takes no writing and can be deleted', async () => {
  openPlanner({ 'ins-2026-03': { new: { k: 'mindmap', at: `d:${sampleDay}`, pos: 'after', t: '' } } })
  await showInsert(1)
  const page = find('[data-insert-page]')
  expect([page.textContent, page.querySelector('[role=textbox]')]).toEqual([
    expect.stringContaining('새 버전의 속지예요'),
    null,
  ])
  await userEvent.click(find('[data-insert-date]'), { button: 'right' })
  expect(menuLabels()).toContain('이 장 지우기')
  await choose('이 장 지우기')
  expect(pages()).toEqual([])
})

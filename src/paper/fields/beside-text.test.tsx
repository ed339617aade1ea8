// A text and what is pressed beside it lie close together: a hand that misses one by a hair has pressed the other.
import { expect, test } from 'vitest'
import { find, openPlanned, showPage, withPlannerPage } from '../inserts/testing.tsx'
import type { PageFaceProps } from '../page-face.tsx'
import { sampleDay } from '../sample-planner.ts'

withPlannerPage()

/**
 * The last two are selectors, for the text and for what is pressed; the props are laid over the
 * page's usual ones.
 */
const rows: readonly [row: string, page: Partial<PageFaceProps>, text: string, beside: string][] = [
  ['a day’s task', {}, '[data-task-line^="t|"]', '[data-task-mark]'],
  ['a week’s task', { kind: 'weekly' }, '[data-task-line^="t|"]', '[data-task-mark]'],
  ['a month’s goal', { kind: 'monthly' }, '[data-writing-place$="|goal1"]', '.mp-press:not([data-month-press] *)'],
  ['a ledger’s entry', { slot: 1 }, '[data-writing-place$="|li0"]', '[data-ledger-kind]'],
]

test.each(rows)('every place between %s and what is pressed beside it belongs to one of them', async (...row) => {
  const [, page, text, beside] = row
  // The ledger must be in the planner before the page is shown, as the slot points to it.
  if (page.slot) openPlanned({}, { 'ins-2026-03': { P: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage(page, text)
  const [one, other] = [find(text), find(beside)]
  // Sorted by their left edges, since the mark may stand on either side of the text.
  const [left, right] = [one, other]
    .map((each) => each.getBoundingClientRect())
    .toSorted((a, b) => a.left - b.left) as [DOMRect, DOMRect]
  const middle = right.top + right.height / 2
  const dead: number[] = []
  // Half a pixel at a time, from 2 before the gap to 2 behind it: edges at 100 and 103 are tried
  // from 98 up to 105. `Math.min` keeps the start right where the two overlap.
  for (let x = Math.min(left.right, right.left) - 2; x < right.left + 2; x += 0.5)
    if (![one, other].some((each) => each.contains(document.elementFromPoint(x, middle)))) dead.push(x)
  expect(dead).toEqual([])
})

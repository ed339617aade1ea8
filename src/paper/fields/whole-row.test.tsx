/*
 * Presses empty places beside a row's words in a real browser and checks that typing ends up in
 * the planner. Each case opens a planner, shows a day, a week, a month or an inserted page,
 * double-clicks one point and types a word.
 */
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { InsertKind } from '../../core/inserts/kinds.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { followPresses } from '../../ui/input/gate.ts'
import { editedKey, openPlanned, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import type { PageFaceProps } from '../page-face.tsx'
import { sampleDay, sampleEmptyDay } from '../sample-planner.ts'

withPlannerPage()
followPresses()

const day = { day: sampleEmptyDay }
/**
 * The points are in units of the unscaled page. A string as the page is the kind of an insert,
 * which is first planned after the sample day; an object goes to showPage as it is.
 */
const rows: readonly [beside: string, page: Partial<PageFaceProps> | InsertKind, x: number, y: number][] = [
  ['the highlighter of a day’s line', day, 100, 790],
  ['the mark of a day’s line', day, 765, 790],
  ['the box of a day’s comment', day, 590, 262],
  ['the mark of a week’s line', { kind: 'weekly' }, 276, 500],
  ['the mark of a month’s goal', { kind: 'monthly' }, 1502, 192],
  ['the mark of a monthly list’s line', 'mtask', 87, 900],
  ['the date of a monthly list’s line', 'mtask', 950, 900],
  ['the name of a week plan’s day', 'wplan', 80, 620],
  ['the number of a month plan’s day', 'mplan', 670, 650],
  ['the end of a ledger’s column', 'ledger', 766, 600],
]

test.each(rows)('whoever presses %s while it is empty, once or twice, writes in it', async (_, at, x, y) => {
  const isInsert = typeof at === 'string'
  openPlanned({}, isInsert ? { 'ins-2026-03': { P: { k: at, at: `d:${sampleDay}`, pos: 'after' } } } : {})
  await showPage(isInsert ? { slot: 1 } : at, isInsert ? '[data-insert-page]' : '[data-page-kind]')
  await partsLoaded()
  const page = document.querySelector<HTMLElement>('[data-page-kind]')!
  // The page may be drawn smaller or larger than its layout size, so the point is scaled to match.
  const scale = page.getBoundingClientRect().width / page.offsetWidth
  const position = { x: x * scale, y: y * scale }
  await userEvent.dblClick(page, { position })
  await userEvent.keyboard('milk')
  // The edit must still be open after the second press and the typing.
  expect(editedKey()).not.toBeNull()
  expect(JSON.stringify(plannerData())).toContain('"milk"')
})

/*
 * Checks that a pad or sticker keeps its day, and its distance from the middle of that day's box,
 * when the boxes move. `pages` builds each kind of page together with a way to find a day's box.
 * `stick` makes a record on one such page, `shownAt` reads it back through `pageItems`, perhaps on
 * a page laid out otherwise, and `near` compares the result with `spotOf` for the page it is read
 * on. Records with a spot and records stripped of it are both tried.
 */
import { describe, expect, test } from 'vitest'
import { type Rect, rectCentre, rectXYWH } from '../base/rect.ts'
import { addDaysToKey } from '../calendar/day-key.ts'
import { weekDays, type WeekStartNumber } from '../calendar/weeks.ts'
import { ledgerMonthCell } from '../ledger/layout.ts'
import { monthCellRect, monthGrid } from '../monthly/layout.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { DayKey } from '../records/types.ts'
import { weekColumns, weekDiaryCell } from '../weekly/layout.ts'
import { pageItems } from './page-items.ts'
import { monthPaperPage, type PaperPage, weeklyPaperPage } from './paper-page.ts'
import { placeOnPage } from './placing.ts'
import { moveLocTo, type PadLoc } from './records.ts'

// A Wednesday in the middle of its month.
const day = '2026-03-11'
/**
 * Has to be the month of `day`: `shownAt` files each record under it, also for the pages that show
 * a week.
 */
const month = '2026-03'

interface PageOfDays {
  readonly page: PaperPage
  /** Where a day's box is on it. */
  readonly boxOf: (day: DayKey) => Rect
}

/**
 * The week is the one that contains `day`: 9 to 15 March when it begins on Monday, 8 to 14 March
 * when it begins on Sunday. `boxOf` works only for days in it, as `indexOf` gives -1 for others.
 */
function weekPage(weekStart: WeekStartNumber, boxAt: (column: number) => Rect, shown?: readonly boolean[]): PageOfDays {
  const days = weekDays(day, weekStart)
  return { page: weeklyPaperPage(days[0]!, 0, 1, shown), boxOf: (day) => boxAt(days.indexOf(day)) }
}

/**
 * `off` holds weekdays as `getUTCDay` counts them, 0 for Sunday and 6 for Saturday. A key without
 * a time is read as UTC, so the time zone of the machine does not matter. `shown` follows the
 * order of the week: with the weekend off, a week from Sunday has false first and last.
 */
function weekOfColumns(weekStart: WeekStartNumber, off: readonly number[]): PageOfDays {
  const shown = weekDays(day, weekStart).map((day) => !off.includes(new Date(day).getUTCDay()))
  const columns = weekColumns(shown)
  return weekPage(weekStart, (column) => rectXYWH(columns.x(column), 0, columns.g.width, 1277), shown)
}

function monthPage(weekStart: WeekStartNumber, calendar: 'month' | 'ledger'): PageOfDays {
  const grid = monthGrid(month, weekStart)!
  const boxAt = calendar === 'month' ? monthCellRect : ledgerMonthCell
  return {
    page: { ...monthPaperPage(month), weekStart, calendar },
    // Looks the cell up by its key, since the same day has another index when weeks begin on
    // another day.
    boxOf: (day) =>
      boxAt(
        grid,
        grid.cells.findIndex(({ key }) => key === day),
      ),
  }
}

/**
 * The three week pages have to stay first: the test that moves a day takes them with `slice(0,
 * 3)`.
 */
const pages: Readonly<Record<string, (weekStart: WeekStartNumber) => PageOfDays>> = {
  'a week': (weekStart) => weekOfColumns(weekStart, []),
  'a week without its weekend': (weekStart) => weekOfColumns(weekStart, [0, 6]),
  'a weekly diary': (weekStart) => {
    const { page, boxOf } = weekPage(weekStart, weekDiaryCell)
    // `cells` makes `weekBox` answer with diary cells instead of columns, to match the boxes used
    // here.
    return { page: { ...page, cells: true } as PaperPage, boxOf }
  },
  'a month': (weekStart) => monthPage(weekStart, 'month'),
  'the calendar of a budget month': (weekStart) => monthPage(weekStart, 'ledger'),
}

/**
 * Has to stay inside the smallest box: on a month, a record without a spot gets its day from the
 * box that holds its middle. The two numbers differ, so that mixing up x and y would show.
 */
const fromMiddle = { x: -40, y: 55 }
const spotOf = ({ boxOf }: PageOfDays, day: DayKey) => {
  const { x, y } = rectCentre(boxOf(day))
  return { x: x + fromMiddle.x, y: y + fromMiddle.y }
}

/**
 * A sticker is placed by its middle, a pad by its top left corner, hence the 67 taken off, half of
 * the pad's side. `shownAt` adds it again, so both kinds compare as middles.
 */
function stick(on: PageOfDays, kind: 'pad' | 'deco', day: DayKey): PadLoc {
  const { x, y } = spotOf(on, day)
  if (kind === 'deco') return placeOnPage(on.page, { kind, s: 100, pr: 75 }, x, y)!.loc
  // Its side is 134.
  return placeOnPage(on.page, { kind, sz: 'xs', pr: 75 }, x - 67, y - 67)!.loc
}

/** The middle of what is shown on the page. */
function shownAt({ page }: PageOfDays, kind: 'pad' | 'deco', loc: PadLoc) {
  const data = { ...emptyPlannerData(), ext: { [`${kind}-${month}`]: { A: { loc, sz: 'xs', pr: 75 } } } }
  return pageItems(data, page).map((item) =>
    item.kind === 'pad' ? { x: item.x + 67, y: item.y + 67 } : { x: item.cx, y: item.cy },
  )
}

/**
 * A precision of -0.5 allows a difference just under 1.58, which leaves room for box middles being
 * rounded to whole units. The list of one also demands that the item shows exactly once.
 */
const near = ({ x, y }: { x: number; y: number }) => [{ x: expect.closeTo(x, -0.5), y: expect.closeTo(y, -0.5) }]

describe('a pad or sticker stays on its day, at its spot there,', () => {
  for (const [name, pageFrom] of Object.entries(pages))
    for (const [before, after] of [
      [1, 7],
      [7, 1],
    ] as const)
      test(`on ${name}, when weeks no longer begin on day ${before}`, () => {
        const [then, now] = [pageFrom(before), pageFrom(after)]
        // Weeks begin on the new day, but `unnoted` says that records without a spot were placed
        // while they began on the old one.
        const earlier = { ...now, page: { ...now.page, unnoted: before } as PaperPage }
        for (const kind of ['pad', 'deco'] as const)
          for (const each of [0, 1, 2].map((days) => addDaysToKey(day, days))) {
            // The three days, 11 to 13 March, lie in the shown week whichever day it begins on.
            const loc = stick(then, kind, each)
            expect(shownAt(then, kind, loc)).toEqual(near(spotOf(then, each)))
            expect(shownAt(now, kind, loc)).toEqual(near(spotOf(now, each)))
            // As earlier versions left it.
            const { spot: _, ...old } = loc
            // Without `unnoted`, a page takes its own `weekStart` for such records, so they stay
            // where they were put.
            expect(shownAt(then, kind, old)).toEqual(near(spotOf(then, each)))
            expect(shownAt(earlier, kind, old)).toEqual(near(spotOf(now, each)))
          }
      })

  for (const [name, pageFrom] of Object.entries(pages).slice(0, 3))
    test(`on ${name}, when the day is moved`, () => {
      const week = pageFrom(1)
      for (const to of ['2026-03-09', '2026-03-13'])
        expect(shownAt(week, 'deco', moveLocTo(stick(week, 'deco', day), `d:${to}`))).toEqual(near(spotOf(week, to)))
    })
})

test('a sticker on a whole week stays on its day when the weekend is turned off', () => {
  const [full, workdays] = [pages['a week']!(1), pages['a week without its weekend']!(1)]
  // The first, middle and last of the workdays, so columns at both edges are covered.
  for (const each of ['2026-03-09', day, '2026-03-13'])
    expect(shownAt(workdays, 'deco', stick(full, 'deco', each))).toEqual(near(spotOf(workdays, each)))
})

test('beside the days a sticker stays where it is, and where an earlier version has moved it, it lies there', () => {
  const [monday, sunday] = [pages['a month']!(1), pages['a month']!(7)]
  // This point lies in no day's box, so there is no day to follow and the place has to come back
  // exactly, not just nearly.
  const beside = placeOnPage(monday.page, { kind: 'deco', s: 100 }, 1700, 400)!.loc
  expect(shownAt(sunday, 'deco', beside)).toEqual([{ x: 1700, y: 400 }])
  // The record still has the spot of its old day, but x and y no longer fit it; the changed place
  // has to win.
  expect(shownAt(monday, 'deco', { ...stick(monday, 'deco', day), x: 1700, y: 400 })).toEqual([{ x: 1700, y: 400 }])
})

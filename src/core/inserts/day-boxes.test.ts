/*
 * Checks that things placed on a day of an inserted page follow that day when the first day of the
 * week changes. The table `things` gives stickers, pads, text boxes and handwriting the same two
 * operations, so one scenario runs for all of them: put a thing into a day's box, open the page
 * again with other settings, and compare the points shown with the box's new place. The same is
 * done for data whose records lack a `spot`. The last group follows a Sunday that moves to the
 * page of another week.
 */
import { describe, expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { type Point, rectCentre } from '../base/rect.ts'
import type { PeriodSource } from '../calendar/period.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { storedText } from '../ink/groups.ts'
import { InkLimits } from '../ink/limits.ts'
import { inkGroupsOn } from '../ink/on-days.ts'
import { padSideFor } from '../pads/geometry.ts'
import { pageItems } from '../pads/page-items.ts'
import { placeOnPage } from '../pads/placing.ts'
import { changedPages } from '../page-plan/changed-pages.ts'
import { setPagePlanRule } from '../page-plan/rules.ts'
import { addDeco, addPad } from '../pads/records.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { DayKey, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import { insertDayBoxes, type InsertDays, insertDaysOf } from './day-boxes.ts'
import { writeInkGroup } from './ink-groups.ts'
import { createTextBox, textBoxesOn } from './text-boxes.ts'

/**
 * The 15th is the last day of a week that begins on Monday the 9th, but the first day of one that
 * begins on Sunday. This is why it changes pages below and Wednesday does not.
 */
const [monday, wednesday, sunday] = ['2026-03-09', '2026-03-11', '2026-03-15'] as const
const weeks = { P: `w:${monday}`, NEXT: 'w:2026-03-16' }
const month = { P: 'm:2026-03' }
const kinds: readonly [kind: string, pages: Readonly<Record<string, string>>][] = [
  ['wplan', weeks],
  ['wsum', weeks],
  ['ledgerw', weeks],
  ['mplan', month],
  ['mtask', month],
  ['msum', month],
]

interface Opened {
  readonly id: string
  readonly days: InsertDays
}

/**
 * `unnoted` is the first day of the week by which things without a `spot` are understood. Left
 * out, it equals `weekStart`, and such things stay where they lie. The page must already be stored
 * in `data`, as its anchor is read from there.
 */
function open(
  data: PlannerData,
  kind: string,
  id: string,
  weekStart: WeekStartNumber,
  unnoted: WeekStartNumber = weekStart,
  book: PeriodSource = { start: '2026-01-01T09:00:00Z' },
): Opened {
  const { at, pos } = data.ext['ins-2026-03']![id] as { at: string; pos: 'before' }
  return { id, days: insertDaysOf(data, { kind, page: id, at, pos }, { weekStart, unnoted }, book)! }
}

const pageOf = ({ id, days }: Opened) => ({ kind: 'insert', id, anchor: days.at, days }) as const
const now = '2026-03-01T09:00:00Z'
/**
 * A pad is placed by its corner and a sticker by its middle. Taking half a side off in `put` and
 * adding it again in `shown` lets both be compared by the same point.
 */
const half = padSideFor('xs', 'insert', 50) / 2

/** How each kind of thing is put at a point of a page, and where those of the page are shown. */
const things: Readonly<
  Record<
    string,
    {
      /**
       * `put` and `shown` must speak of the same point: what is put at a point has to be shown
       * there while nothing has changed.
       */
      put(data: PlannerDraft, page: Opened, point: Point): void
      shown(data: PlannerData, page: Opened): readonly Point[]
    }
  >
> = {
  sticker: {
    put(data, page, { x, y }) {
      const { loc } = placeOnPage(pageOf(page), { kind: 'deco', s: 50 }, x, y)!
      addDeco(data, 'deco-2026-03', 'A', { loc, k: 'base/star', s: 50, t: now })
    },
    // Stickers and pads come back in one list; `cx` marks the former, and `w` the latter.
    shown: (data, page) =>
      pageItems(data, pageOf(page)).flatMap((item) => ('cx' in item ? { x: item.cx, y: item.cy } : [])),
  },
  pad: {
    put(data, page, { x, y }) {
      const { loc } = placeOnPage(pageOf(page), { kind: 'pad', sz: 'xs', pr: 50 }, x - half, y - half)!
      addPad(data, 'pad-2026-03', 'A', { loc, sz: 'xs', pr: 50, look: 'base/butter', text: '', t: now })
    },
    shown: (data, page) =>
      pageItems(data, pageOf(page)).flatMap((item) => ('w' in item ? { x: item.x + half, y: item.y + half } : [])),
  },
  'text box': {
    put(data, { id, days }, point) {
      createTextBox(data, 'wbox-2026-03', 'A', { pageId: id, days, ...point, w: 200, text: 'a', z: 1, t: now })
    },
    shown: (data, { id, days }) => textBoxesOn(data, id, 1, days).map(({ read: { x, y } }) => ({ x, y })),
  },
  handwriting: {
    put(data, { id, days }, point) {
      const { pen: tool, color, w } = { pen: 'pen', color: InkLimits.colors.black, w: InkLimits.widths.mid } as const
      const strokes = storedText([
        {
          tool,
          color,
          w,
          points: [
            [0, 0],
            [40, 8],
          ],
        },
      ])
      // The point is the origin of the group, while its day is found by the middle of its strokes.
      // This stroke measures 10 by 2 units, so its middle lies about (5, 1) further on, still in
      // the same box.
      writeInkGroup(data, { kind: 'page', pageId: id, days }, { id: 'A', strokes, ...point }, now)
    },
    shown: (data, { id, days }) => inkGroupsOn(data, `i:${id}`, days).map(({ x, y }) => ({ x, y })),
  },
}

const planner = (kind: string, pages: Readonly<Record<string, string>>): PlannerData => {
  const stored = Object.entries(pages).map(([id, at]) => [id, { k: kind, at, pos: 'before', t: now }])
  return { ...emptyPlannerData(), ext: { 'ins-2026-03': Object.fromEntries(stored) } }
}

/**
 * Away from the middle on purpose of the check: a thing that merely jumped to the middle of its
 * new box would not pass.
 */
const fromMiddle = { x: -20, y: -12 }
/** A spot in a day's box, wherever weeks begin. */
function spot({ days }: Opened, day: DayKey, weekStart = days.weekStart): Point {
  // Rounded before the offset is added, since places are stored as whole numbers.
  const { x, y } = rectCentre(insertDayBoxes(days, weekStart).get(day)!)
  return { x: Math.round(x) + fromMiddle.x, y: Math.round(y) + fromMiddle.y }
}

/** As earlier versions left it. */
const withoutSpots = (data: PlannerData) =>
  produce(data, (draft) => {
    // Goes through every namespace, including the one of the pages themselves, whose records have
    // no `loc`; hence the optional access.
    for (const ns of Object.keys(draft.ext))
      for (const record of Object.values(draft.ext[ns]!))
        delete ((record as ExtRecord).loc as { spot?: unknown } | undefined)?.spot
  })

for (const [kind, pages] of kinds)
  describe(`on a page "${kind}"`, () => {
    for (const [name, { put, shown }] of Object.entries(things))
      for (const [before, after] of [
        [1, 7],
        [7, 1],
      ] as const)
        test(`a ${name} stays on its day when weeks no longer begin on day ${before}`, () => {
          const empty = planner(kind, pages)
          const then = open(empty, kind, 'P', before)
          const data = produce(empty, (draft) => put(draft, then, spot(then, wednesday)))
          expect(shown(data, then)).toEqual([spot(then, wednesday)])
          // Wednesday is the third day of a week from Monday and the fourth of one from Sunday.
          // With `before` given for things without a `spot`, these too are known to belong to
          // Wednesday and move along.
          const later = open(data, kind, 'P', after, before)
          for (const each of [data, withoutSpots(data)]) expect(shown(each, later)).toEqual([spot(later, wednesday)])
          // What is there when days are first kept stays where it is seen.
          const old = open(data, kind, 'P', after)
          // With no earlier first day given, the old point is read by the new layout, so the thing
          // does not move, even if another day's box is there now.
          expect(shown(withoutSpots(data), old)).toEqual([spot(then, wednesday)])
        })
  })

describe('a Sunday’s things go along to the plan of the other week, and back', () => {
  for (const [name, { put, shown }] of Object.entries(things))
    test(name, () => {
      const empty = planner('wplan', weeks)
      const then = open(empty, 'wplan', 'P', 1)
      const data = produce(empty, (draft) => put(draft, then, spot(then, sunday)))
      const at = (id: string, weekStart: WeekStartNumber, from = data) => open(from, 'wplan', id, weekStart, 1)
      // With weeks from Sunday, P covers the 8th to the 14th and NEXT begins on the 15th, so the
      // thing leaves the one page and appears on the other. Its record is not rewritten, which is
      // why the way back below works from the same data.
      expect(['P', 'NEXT'].map((id) => shown(data, at(id, 7)))).toEqual([[], [spot(at('NEXT', 7), sunday)]])
      expect(['P', 'NEXT'].map((id) => shown(data, at(id, 1)))).toEqual([[spot(then, sunday)], []])
      // The Sunday's plan must count as changed, although the record was put on the page of the
      // week before.
      expect(changedPages(empty, data).flat()).toContain(`plan:${sunday}`)
      // Without that page they stay with this one’s Sunday, be it that the planner or its plans of weeks end before.
      const alone = planner('wplan', { P: weeks.P })
      // This planner has no NEXT page that could take the thing over.
      const lonely = produce(alone, (draft) => put(draft, then, spot(then, sunday)))
      const planned = produce(lonely, (draft) => {
        const place = { every: 'week', at: 'before' } as const
        setPagePlanRule(draft, 'R', { k: 'wplan', place, on: true, to: '2026-03-14', o: 0, t: now })
        // Ties the page to the rule, whose last day is the 14th, so no plan is due for the week
        // from the 15th.
        draft.ext['ins-2026-03']!.P!.r = 'R'
      })
      // Here NEXT is stored, but the planner itself ends on the 14th, before that week begins.
      const ended = open(data, 'wplan', 'P', 7, 1, { start: '2026-01-01T09:00:00Z', end: '2026-03-14T09:00:00Z' })
      // In all three cases P keeps the thing and shows it in its own Sunday box, now that of the
      // 8th, so that it does not vanish from view.
      for (const kept of [shown(lonely, at('P', 7, lonely)), shown(planned, at('P', 7, planned)), shown(data, ended)])
        expect(kept).toEqual([spot(ended, '2026-03-08')])
    })
})

/*
 * Checks the tablet plan from the outside: screens go in as plain wishes, and the arrangement,
 * rail form and rectangles that come out are compared with expectations. Fixed cases pin the
 * thresholds, while a seeded random sweep checks rules that must hold on any screen. The later
 * tests take the bar, keyboard and touch helpers alone, the last feeding a planned book into the
 * zone functions.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import { type Rect, rectBottom, rectRight, unionOfRects } from '../base/rect.ts'
import type { PageKind } from '../records/types.ts'
import { railPlace } from './rail-layout.ts'
import { liftOfSpan, tabletBarVariants, tabletPlan } from './tablet-layout.ts'
import { cornerTapTurn, pageEdgeZone } from './tablet-zones.ts'

const usual = {
  insets: { top: 24, right: 0, bottom: 20, left: 0 },
  kind: 'daily' as PageKind,
  side: 'right' as 'left' | 'right',
  allowSpread: true,
  book: true,
  collapsed: false,
  pens: 7,
}
/**
 * The merge is shallow, so a wish that names `insets` must give all four sides.
 */
const wishFor = (width: number, height: number, wish: Partial<typeof usual> = {}) => ({
  ...usual,
  width,
  height,
  ...wish,
})

/**
 * Traced for the lying week: 776 px between the insets leave 756 for the rail, but the compact
 * column needs 760. The pens give up 4 px, then 36 for the decorating button, and scroll in 156 of
 * their 196.
 */
const forms: [name: string, wish: ReturnType<typeof wishFor>, form: string][] = [
  ['upright, it shows one day', wishFor(820, 1180), 'single, single rail'],
  ['upright, it shows two weeks', wishFor(820, 1180, { kind: 'weekly' }), 'book-v, single rail'],
  ['lying, it shows two days, and has room for a wide rail', wishFor(1180, 820), 'book-h, two rail'],
  ['lying, a week keeps its width', wishFor(1180, 820, { kind: 'weekly' }), 'single, scrolling single rail'],
  ['without a planner there is no book', wishFor(1180, 820, { book: false }), 'single, two rail'],
  ['two days that could not be read stay one', wishFor(960, 600, { pens: 12 }), 'single, scrolling two rail'],
  ['499 px have the bar', wishFor(499, 1180, { kind: 'weekly' }), 'single, bar'],
  ['500 px have the rail', wishFor(500, 1180), 'single, single rail'],
]
for (const [name, wish, form] of forms)
  test(`a tablet: ${name}`, () => {
    const { layout, rail } = tabletPlan(wish)
    // Scrolling is asked first because such a rail can be compact as well.
    const look = rail.pensViewport ? 'scrolling ' : rail.compact ? 'compact ' : ''
    expect(`${layout.arrangement}, ${layout.bar ? 'bar' : `${look}${rail.mode} rail`}`).toBe(form)
  })

test('on any screen the paper lies inside the insets and clear of the tools, and the rail stays in reach', () => {
  // The fixed seed repeats the same screens on each run; another draw inside the loop would shift
  // all that follow.
  const random = mulberry32(38)
  const upTo = (most: number) => Math.floor(random() * (most + 1))
  const inside = (inner: Rect, outer: Rect) =>
    Math.min(
      inner.x - outer.x,
      inner.y - outer.y,
      rectRight(outer) - rectRight(inner),
      rectBottom(outer) - rectBottom(inner),
    ) > -0.01
  for (let round = 0; round < 2000; round++) {
    const wish = wishFor(320 + upTo(1100), 320 + upTo(1100), {
      insets: { top: upTo(50), right: upTo(40), bottom: upTo(34), left: upTo(40) },
      kind: (['daily', 'weekly', 'monthly'] as const)[upTo(2)]!,
      side: upTo(1) ? 'left' : 'right',
      collapsed: upTo(3) === 0,
      pens: upTo(24),
    })
    const { layout, rail, visible } = tabletPlan(wish)
    const paper = unionOfRects(layout.pages.map(({ rect }) => rect))
    // The rail's room has a gap of 10 px toward the paper.
    const besideRail = { ...visible, x: visible.x - (wish.side === 'left' ? 10 : 0), width: visible.width + 10 }
    // With the bar, `visible` stops 70 px above the safe bottom and the paper 66, so the limit
    // here is the bar's own top, at 62.
    const room = layout.bar ? { ...visible, height: layout.bar.y - visible.y } : besideRail
    const { y, maxHeight } = railPlace(wish, rail, wish.side, upTo(1) ? wish.height / 2 : null)
    const reached = y + (maxHeight ?? rail.height) <= wish.height - wish.insets.bottom
    // The wish stands on both sides so that a failure prints the screen that caused it.
    expect({ wish, clear: inside(paper, room), reached }).toEqual({ wish, clear: true, reached: true })
  }
})

test('the bottom bar gives up its planner first, then its arrows, and takes them back with smaller buttons', () => {
  const words = (width: number) => Object.entries(tabletBarVariants(width)).flatMap(([name, on]) => (on ? name : []))
  // Seven buttons with their separators need 309 px when tight and 385 otherwise. The bar is 12 or
  // 20 px narrower than the screen, hence the steps at 321 and 405, and the loss of the arrows at
  // 360.
  expect([320, 321, 359, 360, 404, 405, 463, 464].map((width) => words(width).join('+'))).toEqual([
    'tight',
    'tight+arrows',
    'tight+arrows',
    '',
    '',
    'arrows',
    'arrows',
    'roomy+arrows',
  ])
})

test('a field is lifted clear of the keyboard, but never out at the top', () => {
  // The second span needs 740 + 12 - 600 = 152; the third would need 312, but its top has only 68
  // to the ceiling.
  const lifts = [
    [100, 140],
    [700, 740],
    [100, 900],
    [10, 900],
  ].map(([top = 0, bottom = 0]) => liftOfSpan({ top, bottom }, 600, 32))
  expect(lifts).toEqual([0, 152, 68, 0])
})

test('an open book is turned from its outer edges and corners, not from its gutter', () => {
  const { pages, u, book } = tabletPlan(wishFor(1180, 820)).layout
  const paper = { kind: 'daily', pages, u, memo: null } as const
  const { verso, recto, hinge } = book!
  const at = (x: number, y: number) => {
    const region = pageEdgeZone(paper, { x, y })
    return `${region} ${cornerTapTurn(paper, region, { x, y })}`
  }
  const [middle, low] = [verso.y + 300, rectBottom(verso) - 10]
  // At 40 px from the side a point is past the edge strip, at most 30 wide, so only the corner
  // zone can claim it.
  expect([
    at(verso.x + 10, middle),
    at(verso.x + 40, low),
    at(rectRight(verso) - 5, low),
    at(hinge, middle),
    at(recto.x + 5, low),
    at(rectRight(recto) - 40, middle),
    at(rectRight(recto) - 40, low),
  ]).toEqual(['edge-prev 0', 'edge-prev -1', 'paper 0', 'desk 0', 'paper 0', 'paper 0', 'edge-next 1'])
})

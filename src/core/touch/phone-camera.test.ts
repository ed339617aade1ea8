/*
 * Checks the geometry of the phone's camera and bars with plain numbers, without rendering
 * anything. Most tests build a CameraAims for a page and a screen, ask it for the pose of a view,
 * and feed that pose to the functions for drags, pans, pinches or turning the phone. A pose is a
 * zoom u with the offset x and y of the page on the screen, so a design coordinate d lands at x +
 * d * u. Expected values are mostly relations between poses, which hold when sizes are tuned,
 * while stops, field shifts and tints are compared with fixed numbers.
 */
import { expect, test } from 'vitest'
import { type Rect, rectBottom, rectCentre, rectRight, rectXYWH } from '../base/rect.ts'
import { PHONE_BAR_PLACEMENTS } from './bar-placement.ts'
import { CameraAims, type CameraView, type PaperGeometry, type ShownPaper } from './camera-aims.ts'
import { classifyGesture, type Drag, type DragMode, panned, panRest } from './camera-drag.ts'
import { pinchPose, pinchRest } from './camera-pinch.ts'
import { type CameraPose, designPointAt, poseShowing, revealShift, zoomAbout } from './camera-pose.ts'
import { flingStop } from './camera-week.ts'
import { readableTint } from './pen-tint.ts'
import {
  pencilCaseBand,
  phoneSideRail,
  phoneTopBarRect,
  type PhoneScreen,
  phoneWeekStripRect,
  shownBars,
} from './phone-bars.ts'

/**
 * The bottom inset of 34 is above the 32 at which bars stop reaching into it, so the lowest bar
 * ends at 844 - 34 - 6 = 804.
 */
const upright: PhoneScreen = {
  width: 390,
  height: 844,
  insets: { top: 47, right: 0, bottom: 34, left: 0 },
  place: 'default',
}
/**
 * Here the bottom inset of 21 takes the other branch and a bar may reach 4 px into it, to 390 - 21
 * + 4 = 373. The side insets of 47 also narrow the bars.
 */
const lying: PhoneScreen = {
  width: 844,
  height: 390,
  insets: { top: 0, right: 47, bottom: 21, left: 47 },
  place: 'default',
}
const paper: ShownPaper = { face: 'daily', sheet: 'todo', hours: true, nowRow: null, usualRow: 3, logCell: 18 }
const views = ['page', 'write', 'time', 'free'] as const

/**
 * Each argument overrides only the fields that it names, so a test states just what differs from
 * an upright phone showing a daily page with a timetable.
 */
const aimsOf = (geometry: Partial<PaperGeometry> = {}, shown: Partial<ShownPaper> = {}, deskOff = false) =>
  new CameraAims(
    { kind: 'daily', front: false, screen: upright, keyboardUp: false, ...geometry },
    { ...paper, ...shown },
    deskOff,
  )

/**
 * The comparisons are strict, so rectangles that merely share an edge do not count as overlapping.
 */
const overlap = (a: Rect, b: Rect) =>
  a.x < rectRight(b) && b.x < rectRight(a) && a.y < rectBottom(b) && b.y < rectBottom(a)

test('wherever the bars stand, they keep clear of each other and of the page', () => {
  for (const size of [upright, lying, { ...upright, width: 320, height: 568 }])
    for (const place of PHONE_BAR_PLACEMENTS) {
      const screen = { ...size, place }
      const aims = aimsOf({ screen })
      // A lying day has its pens in the side rail. An upright one has them in the band of the week
      // strip, with the tag beside it as a second rectangle.
      const pens =
        shownBars(aims.geometry).pencilCase === 'side'
          ? [phoneSideRail(screen)]
          : [phoneWeekStripRect(screen), pencilCaseBand(screen)]
      const parts = [aims.pageArea, phoneTopBarRect(screen), ...pens]
      // Slicing from at + 1 compares each pair once and no part with itself. The clashing
      // rectangles are collected instead of counted, so a failure prints them.
      const clashes = parts.flatMap((a, at) => parts.slice(at + 1).filter((b) => overlap(a, b)))
      expect(clashes, `${screen.width} ${place}`).toEqual([])
    }
})

test('every view of every page has a pose, even on a screen without room', () => {
  for (const screen of [upright, lying, { ...upright, width: 0, height: 0 }])
    for (const kind of ['daily', 'weekly', 'monthly'] as const)
      for (const shown of [{}, { face: 'tlog', sheet: 'diary' }, { face: 'insert', nowRow: 23 }] as const)
        for (const view of views) {
          const aims = aimsOf({ screen, kind }, shown)
          // The view goes through possible() first, because a page may lack the one asked for and
          // then gets another in its place.
          const { u, x, y } = aims.targetFor(aims.possible(view), aims.whole, 7)
          // The sum is finite only if both offsets are, and u > 0 is false for NaN too, so a
          // division by the empty screen's size would show up here.
          expect(u > 0 && Number.isFinite(x + y), `${screen.width} ${kind} ${view}`).toBe(true)
        }
})

test('a page without a timetable has only its writing side, a lying week only the whole', () => {
  const pages = [
    aimsOf(),
    aimsOf({}, { face: 'insert', hours: false }),
    aimsOf({ kind: 'weekly' }, { sheet: 'diary', hours: false }),
    aimsOf({ kind: 'weekly', screen: lying }),
    aimsOf({ front: true }),
  ]
  // The answers follow the order of the pages above: only the first has hours to show, the next
  // two fall back to writing, and the lying week and the front fall back to the whole page.
  expect(pages.map((aims) => aims.possible('time'))).toEqual(['time', 'write', 'write', 'page', 'page'])
})

/**
 * Both strokes stray 2 px from their axis, so the classification has to put up with a finger that
 * is not quite straight.
 */
const [left, up] = [
  { x: -30, y: 2 },
  { x: 2, y: -30 },
]
/**
 * Each row gives only what differs from the default page and the default drag; the last entry is
 * the mode expected.
 */
const drags: [name: string, page: Partial<PaperGeometry>, view: CameraView, drag: Partial<Drag>, mode: DragMode][] = [
  ['sideways over a day turns it', {}, 'page', { way: left }, 'turn'],
  ['from the edge of the screen is the system’s', {}, 'page', { way: left, edge: true }, 'none'],
  ['sideways while writing does nothing', {}, 'write', { way: left, mayTurn: false }, 'none'],
  ['aslant over the tasks pans', {}, 'write', { way: { x: -30, y: 20 } }, 'pan'],
  ['up over a day that fits does nothing', {}, 'page', { way: up }, 'none'],
  ['up over a day on a lying phone pans', { screen: lying }, 'page', { way: up }, 'pan'],
  ['up over a week turns it', { kind: 'weekly' }, 'page', { way: up }, 'turn'],
  ['up from the bottom of the screen does not', { kind: 'weekly' }, 'page', { way: up, edgeY: true }, 'none'],
  ['sideways over an upright week pans', { kind: 'weekly' }, 'page', { way: left }, 'pan'],
  ['sideways over a lying week swipes', { kind: 'weekly', screen: lying }, 'page', { way: left }, 'swipe'],
]
test.each(drags)('a drag %s', (_name, page, view, drag, mode) => {
  const aims = aimsOf(page)
  // The row's fields are spread last so that they win over the defaults, which describe a stroke
  // to the left from the middle of the screen that may turn the page.
  const whole = { way: left, start: { x: 200, y: 300 }, edge: false, edgeY: false, mayTurn: true, ...drag }
  expect(classifyGesture(aims, view, aims.targetFor(view, aims.whole, 0), whole)).toBe(mode)
})

test('a ledger is written as near as the tasks, and a drag shows its amounts before it turns the page', () => {
  const [ledger, day] = [aimsOf({}, { face: 'ledger', hours: false }), aimsOf()]
  // The touched design point picks the side of the ledger that is shown; designY matters as well,
  // as the note below proves.
  const at = (designX: number, designY = 600) =>
    ledger.targetFor('write', ledger.whole, 0, { designX, designY, screenY: 400 })
  const [items, amounts, note] = [at(300), at(1100), at(670, 1700)]
  // Both points lie at x 670, yet the one at height 1700 opens on the amounts and the one at
  // height 600 on the items.
  expect([note.x, at(670).x]).toEqual([amounts.x, items.x])
  expect([items.u, items.x]).toEqual([day.targetFor('write', day.whole, 0).u, day.targetFor('write', day.whole, 0).x])
  expect(amounts.x + 1219 * amounts.u).toBeLessThan(upright.width)
  const drag = { start: { x: 200, y: 300 }, edge: false, edgeY: false, mayTurn: true, way: left }
  expect([items, amounts].map((pose) => classifyGesture(ledger, 'write', pose, drag))).toEqual(['pan', 'pan'])
  const end = panned(ledger, 'write', amounts, { x: -900, y: 0 }, 0)
  // Rounding to whole pixels can leave the pose a fraction short of its end. That must still count
  // as the end, or the page could no longer be turned from there.
  const onWholePixels = { ...end, x: end.x + 0.02 }
  expect([end, onWholePixels].map((pose) => classifyGesture(ledger, 'write', pose, drag))).toEqual(['turn', 'turn'])
  for (const screen of [lying, { ...lying, width: 640, height: 360 }]) {
    const wide = aimsOf({ screen }, { face: 'ledger', hours: false })
    const { u, x } = wide.targetFor('write', wide.whole, 0)
    const { x: start, width } = wide.writingAreaFor('write')
    // The rows run from 55 to 1227 in design units, and both ends have to fall inside the writing
    // area at the zoom chosen.
    expect([x + 55 * u > start, x + 1227 * u < start + width], `whole rows at ${screen.width}`).toEqual([true, true])
  }
})

test('a pan begins where the page lies and gives 40 px at its end', () => {
  for (const aims of [aimsOf(), aimsOf({ kind: 'weekly' })])
    for (const view of ['write', 'time'] as const) {
      const start = aims.targetFor(view, aims.whole, 6)
      expect(panned(aims, view, start, { x: 0, y: 0 }, 40)).toEqual(start)
      // 5000 px is far past the end of the page, so the two results differ only by the give.
      const far = (give: number) => panned(aims, view, start, { x: 0, y: 5000 }, give).y
      expect(far(40) - far(0)).toBeCloseTo(40)
    }
})

test('a lying phone keeps a day on its screen, though its halves are smaller there than the whole page', () => {
  const aims = aimsOf({ screen: lying })
  for (const view of ['write', 'time'] as const) {
    const start = aims.targetFor(view, aims.whole, 0)
    // With no give, these are the two resting ends: the page's top 8 px below the top of its area,
    // and its bottom, at design height 2000, 8 px above the area's bottom.
    const ends = [5000, -5000].map((y) => panned(aims, view, start, { x: 0, y }, 0))
    expect(ends[0]!.y, view).toBeCloseTo(aims.pageArea.y + 8)
    expect(ends[1]!.y + 2000 * start.u, view).toBeCloseTo(rectBottom(aims.pageArea) - 8)
    // Stroke after stroke, each before the paper is back.
    const caught = { ...start, y: ends[0]!.y + 30 }
    // The paper is caught 30 px past its end and pulled 40 px further. It must return to the end
    // itself, not to the place where it was caught.
    const pan = {
      start: caught,
      rested: ends[0]!,
      pose: { ...caught, y: caught.y + 40 },
      speed: { x: 0, y: 1 },
      col: 0,
    }
    expect(panRest(aims, view, pan).pose.y, view).toBeCloseTo(ends[0]!.y)
  }
})

test('a stroke that catches a zoom on its way lets it go on to its end', () => {
  const speed = { x: 0, y: 0 }
  const rest = (aims: CameraAims, view: CameraView, from: CameraView, way: number) => {
    const [before, rested] = [from, view].map((each) => aims.targetFor(each, aims.whole, 0)) as [CameraPose, CameraPose]
    // The stroke starts halfway between the two poses, as if the finger had stopped the zoom in
    // mid-flight.
    const start = { u: (before.u + rested.u) / 2, x: (before.x + rested.x) / 2, y: (before.y + rested.y) / 2 }
    const { pose } = panRest(aims, view, { start, rested, pose: { ...start, y: start.y + way }, speed, col: 0 })
    return [pose, rested] as const
  }
  const [day, written] = rest(aimsOf(), 'write', 'page', -40)
  // Zoom and x arrive at the target, and the 40 px of the stroke are added to the target's y
  // instead of the halfway one.
  expect(day).toEqual({ ...written, y: written.y - 40 })
  const [column, whole] = rest(aimsOf({ kind: 'weekly' }), 'page', 'time', 0)
  expect(column).toEqual(whole)
})

test('a fling over the week goes on by one stop or two, a slow pan to the nearest', () => {
  const stops = [0, -100, -200, -300, -400]
  // From -20 a gentle fling reaches the next stop and a hard one the second, -200. Without speed
  // -260 settles on -300, and a fling past the first stop stays at 0.
  const ends = [
    flingStop(stops, -20, -0.31, 0),
    flingStop(stops, -20, -9, 0),
    flingStop(stops, -260, 0, 0),
    flingStop(stops, 20, 9, 0),
  ]
  expect(ends).toEqual([-100, -200, -300, 0])
})

test('a pinch rests on the whole page when it ends near it, on the desk below, and in a half that it has found', () => {
  const aims = aimsOf()
  const rest = (share: number, of = aims) => pinchRest(of, zoomAbout(of.whole, share * of.fitU, { x: 100, y: 300 }), 0)
  expect([0.92, 1.04].map((share) => rest(share).pose)).toEqual([aims.whole, aims.whole])
  // A share of 0.43 is drawn up to half the fitting zoom, 0.7 is left as it is, and 9 is capped at
  // a zoom of 1.2.
  expect([0.43, 0.7, 9].map((share) => rest(share).pose.u)).toEqual([
    0.5 * aims.fitU,
    expect.closeTo(0.7 * aims.fitU),
    1.2,
  ])
  expect(rest(0.7, aimsOf({}, {}, true)).view).toBe('page')
  const time = aims.targetFor('time', aims.whole, 0)
  expect(pinchRest(aims, { ...time, u: 1.05 * time.u }, 0).view).toBe('time')
  // The fingers close to a tenth, but with the detent the zoom stops at the whole page, which also
  // takes its own place although the centre of the pinch has moved.
  const closed = pinchPose(aims, { pose: time, centre: { x: 300, y: 200 }, detent: true }, 0.1, { x: 250, y: 600 })
  expect(closed).toEqual({ u: aims.fitU, x: expect.closeTo(aims.whole.x), y: expect.closeTo(aims.whole.y) })
})

test('turning the phone keeps a page on its desk in sight, and a close look on the same spot', () => {
  const [tall, wide] = [aimsOf(), aimsOf({ screen: lying })]
  for (const [before, aims] of [
    [tall, wide],
    [wide, tall],
  ] as const) {
    // Gives the design point in the middle of the page's area, which can be compared between
    // screens where offsets in pixels cannot.
    const inMiddle = (pose: CameraPose, { pageArea } = aims) => designPointAt(pose, rectCentre(pageArea))
    const [view, small] = aims.carriedOver(before, 'free', before.deskMinCam, 0)
    expect([view, small.u / aims.fitU]).toEqual(['free', expect.closeTo(0.5)])
    expect(Math.min(inMiddle(small).y, 2000 - inMiddle(small).y)).toBeGreaterThan(200)
    expect(Math.abs(inMiddle(small).x - 620)).toBeLessThan(1)

    const close = poseShowing(1, { x: 700, y: 1200 }, rectCentre(before.pageArea))
    expect(inMiddle(aims.carriedOver(before, 'free', close, 0)[1])).toEqual({ x: 700, y: 1200 })
  }
  // A free pose that is merely centred at zoom 0.4 on the upright phone becomes the whole page on
  // the lying one.
  expect(wide.carriedOver(tall, 'free', tall.centredCam(0.4), 0)).toEqual(['page', wide.whole])
})

test('paper that has made way for a pad beside it stays aside when the bars of the system come or go', () => {
  const [before, after] = [aimsOf(), aimsOf({ screen: { ...upright, height: 788 } })]
  // Dividing by the fitting zoom makes the sideways shift independent of the screen's size, so the
  // value can be compared before and after the height drops by 56 px.
  const aside = (aims: CameraAims, pose: CameraPose) => (pose.x - aims.centredCam(pose.u).x) / aims.fitU
  const centred = before.centredCam(0.6 * before.fitU)
  const pose = { ...centred, x: centred.x + 50 }
  expect(aside(after, after.carriedOver(before, 'free', pose, 0)[1])).toBeCloseTo(aside(before, pose))
})

test('a field is moved just into sight; of a tall one, the line of its caret', () => {
  const area = rectXYWH(0, 100, 390, 300)
  const line = () => rectXYWH(0, 600, 300, 30)
  const fields = [
    rectXYWH(0, 200, 300, 30),
    rectXYWH(0, 500, 300, 30),
    rectXYWH(0, 50, 300, 30),
    rectXYWH(0, 150, 300, 700),
  ]
  // The area spans 100 to 400 and a moved field stops 12 px inside it: 530 - 142 = 388 and 50 + 62
  // = 112. The last field, 700 tall, cannot fit, so its caret line moves from 630 to 388.
  expect(fields.map((field) => revealShift(area, field, line))).toEqual([0, -142, 62, -242])
})

test('a pen’s tag keeps its colour unless neither ink can be read on it', () => {
  // The grey fails with both inks and takes the first step towards white: 128 + 127 / 10 rounds to
  // 141, which is 8D.
  expect(['FFF3A0', '1A237E', '808080'].map(readableTint)).toEqual([
    { background: '#FFF3A0', color: '#211F29' },
    { background: '#1A237E', color: '#FFFFFF' },
    { background: '#8D8D8D', color: '#211F29' },
  ])
})

/*
 * Pins how strokes are written, thinned, drawn, erased and gathered, with results worked out to
 * exact numbers. Points are in quarter units while drawn and placed results are in whole ones, so
 * a factor of 4 runs through the expectations. Small builders such as `pen`, `along` and `dash`
 * make the lines, and seeded numbers stand in for random ones so that a failure can be repeated.
 * The tests share the counter `ids`, which serves to tell groups apart and whose values no test
 * relies on.
 */
import { expect, test } from 'vitest'
import { base64UrlDecode, base64UrlEncode } from './bytes.ts'
import { decodeStrokes, encodedLength, encodeStrokes, type InkPoint, type InkStroke } from './codec.ts'
import { type CurvePoint, curveThrough, distanceToSegment } from './curve.ts'
import { strokeSegments, sweepHitsStroke } from './drawables.ts'
import { clampInkMove, scaledAround } from './frames.ts'
import { gatherLine, inkRowRuns, type OpenGroup, type StrokeStyle } from './gathering.ts'
import { InkLimits } from './limits.ts'
import { pointsToStore } from './simplify.ts'

const pen = (...points: InkPoint[]): InkStroke => ({ tool: 'pen', color: '34333A', w: 16, points })

/**
 * A linear congruential generator: the same seed gives the same run of numbers. `Math.imul` keeps
 * the low 32 bits that a plain product would round away, and `>>> 0` makes the state unsigned, so
 * the quotient lies in [0, 1) and the answer in 0 to `limit - 1`.
 */
function numbersFrom(seed: number): (limit: number) => number {
  let state = seed
  return (limit) => Math.floor(((state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0) / 2 ** 32) * limit)
}

// oxfmt-ignore
const texts: [stroke: InkStroke, text: string][] = [
  [pen([0, 0], [4, 8]), 'AQA0MzoQAgAACBA'],
  [pen([10, -3, 200], [12, -1, 180]), 'AQQ0MzoQAhQFyAQEJw'],
  [{ tool: 'marker', color: 'FFE45C', w: 72, points: [[0, 0], [300, 0]] }, 'AQH_5FxIAgAA2AQA'],
]
test('strokes are stored as the texts that other devices read', () => {
  // Checked both ways, because a changed encoder and decoder could still agree with each other
  // while stored texts became unreadable.
  for (const [stroke, text] of texts) expect([encodeStrokes([stroke]), decodeStrokes(text)]).toEqual([text, [stroke]])
})

const bytes = (...values: number[]) => base64UrlEncode(values)
/**
 * The five bytes before the width of a stroke: the case without a width puts 0 right after them,
 * where the others put 16.
 */
const head = [1, 0, 0, 0, 0]
/**
 * Three answers are told apart: a list, even an empty one, for what was read, 'newer' for a later
 * version, and null for damage. The length counts before the version: the long text begins with
 * the 'Ag' of a later version but has 65,538 characters, above `decodeMaxChars`, and so gives
 * null. 201 strokes are one more than `maxStrokesPerGroup`.
 */
const unreadable: [name: string, text: unknown, outcome: unknown][] = [
  ['the version alone', 'AQ', []],
  ['a later version', 'Ag', 'newer'],
  ['version 0', 'AA', null],
  ['no text', 7, null],
  ['nothing', '', null],
  ['padding', 'AQ=', null],
  ['a text that is too long', `Ag${'A'.repeat(65_536)}`, null],
  ['unknown flags', bytes(1, 2, 0, 0, 0, 16, 1, 0, 0), null],
  ['no width', bytes(...head, 0, 1, 0, 0), null],
  ['a pressure above 255', bytes(1, 4, 0, 0, 0, 16, 2, 0, 0, 250, 0, 0, 20), null],
  ['a step of 2³², which shifts would read as none', bytes(...head, 16, 1, 128, 128, 128, 128, 16, 0), null],
  ['a number of six bytes', bytes(...head, 16, 1, 128, 128, 128, 128, 128, 0, 0), null],
  ['201 strokes', encodeStrokes(Array.from({ length: 201 }, () => pen([0, 0]))), null],
]
for (const [name, text, outcome] of unreadable)
  test(`reading ${name} gives ${JSON.stringify(outcome)}`, () => expect(decodeStrokes(text)).toEqual(outcome))

test('any strokes come back as they were, and no damage makes the reader fail', () => {
  for (let seed = 1; seed <= 200; seed++) {
    const pick = numbersFrom(seed)
    const strokes = Array.from({ length: 1 + pick(4) }, () => {
      // Chosen once for a stroke, so its points either all carry a pressure or all lack one. With
      // the wide reach a step between two points can be as long as 2 × 16,777,216.
      const [reach, pressed] = [pick(2) ? 100 : InkLimits.maxCoord, pick(2)]
      const far = () => pick(2 * reach + 1) - reach
      return pen(
        ...Array.from({ length: 1 + pick(12) }, (): InkPoint => (pressed ? [far(), far(), pick(256)] : [far(), far()])),
      )
    })
    const text = encodeStrokes(strokes)
    // `encodedLength` must foretell the length of the real text exactly.
    expect([decodeStrokes(text), encodedLength(strokes)], `seed ${seed}`).toEqual([strokes, text.length])
    const damaged = base64UrlDecode(text)!
    // Flips one bit of one byte.
    damaged[pick(damaged.length)]! ^= 1 << pick(8)
    for (const bad of [base64UrlEncode(damaged), text.slice(0, pick(text.length))]) {
      const read = decodeStrokes(bad)
      // Damage may still leave a readable text. Its strokes need not be the old ones, but they
      // must survive another round; null and 'newer' pass too, and a throw fails the test.
      if (Array.isArray(read)) expect(decodeStrokes(encodeStrokes(read)), `seed ${seed}`).toEqual(read)
    }
  }
})

const along = (count: number, point: (at: number) => InkPoint) => Array.from({ length: count }, (_, at) => point(at))

test('a line that goes out and comes back keeps its far end', () => {
  // Runs from 0 out to 400 at index 25 and back to 160. The far end is 240 away from the segment
  // between the ends, yet at distance 0 from the endless line through them.
  const there = along(41, (at) => [400 - Math.abs(at - 25) * 16, 0])
  expect(pointsToStore(there).map(([x]) => x)).toEqual(expect.arrayContaining([0, 400, 160]))
})

/**
 * Rises from 0 to 255 over the first ten steps and falls back to 0 over the last ten: of 200
 * points, index 5 gives 128 and index 189 is the last with 255.
 */
const pressureAt = (at: number, count: number) => Math.round(255 * Math.min(1, at / 10, (count - 1 - at) / 10))
/**
 * `mostPoints` makes sure that thinning still pays: the 201 points of the first line must shrink
 * to 30 or fewer. The zigzag may keep all 12, as each of its inner points is a corner.
 */
const shapes: [name: string, line: InkPoint[], mostPoints: number][] = [
  ['a ㄱ', along(201, (at) => [Math.min(at, 100) * 8, Math.max(0, at - 100) * 8]), 30],
  ['a firm line with light ends', along(200, (at) => [at * 8, 0, pressureAt(at, 200)]), 50],
  [
    'loops',
    along(300, (at) => [
      Math.round(at * 4 + 90 * Math.sin(at / 8)),
      Math.round(90 * Math.cos(at / 8)),
      pressureAt(at, 300),
    ]),
    220,
  ],
  ['a fast zigzag', along(12, (at) => [at * 200, (at % 2) * 500, 100 + 10 * at]), 12],
]
for (const [name, line, mostPoints] of shapes)
  test(`${name} looks the same after the pen has lifted`, () => {
    const kept = pointsToStore(line)
    // The points of one curve that have no piece of the other within 4 quarter units and 32 steps
    // of mean pressure. `slice(1)` shifts the index, so `on[at]` is the start of the piece that
    // ends in `b`. The bounds are a little wider than those in `UNSEEN`.
    const missing = (from: CurvePoint[], on: CurvePoint[]) =>
      from.filter(([x, y, pressure]) =>
        on
          .slice(1)
          .every(
            (b, at) => distanceToSegment(x, y, on[at]!, b) > 4 || Math.abs((on[at]![2] + b[2]) / 2 - pressure) > 32,
          ),
      )
    const [live, stored] = [curveThrough(line), curveThrough(kept)]
    // Both directions count: the first finds what the stored line lost, the second what it added.
    expect([missing(live, stored), missing(stored, live)]).toEqual([[], []])
    expect(kept.length).toBeLessThanOrEqual(mostPoints)
  })

test('a stroke is drawn at its origin and scale, as wide as it was pressed', () => {
  // At scale 2000 a quarter unit becomes half a unit: x is 10 + 8 / 2 = 14 and y is 20 + 4 / 2 =
  // 22. Without pressure the width keeps its share of 0.35: 16 / 2 × 0.35 = 2.8.
  expect(strokeSegments(pen([8, 4, 0]), 10, 20, 2000)).toMatchObject({ dot: [14, 22, 2.8] })
  // Four pieces bend around the corner at (10, 0) as far as (10, 5), the middle of the last leg,
  // and a fifth runs straight to the end. Its pressure falls from 127.5 to 0, a quarter of 255 on
  // average, so it is 4 × (0.35 + 0.65 × 0.25) = 2.05 wide.
  const bent = strokeSegments(pen([0, 0, 255], [40, 0, 255], [40, 40, 0]))
  // oxfmt-ignore
  expect(bent).toMatchObject({
    segs: [[0, 0, 4.375, 0.313, 3.959], [4.375, 0.313, 7.5, 1.25, 3.797], [7.5, 1.25, 9.375, 2.813, 3.472], [9.375, 2.813, 10, 5, 2.984], [10, 5, 10, 10, 2.05]],
  })
})

test('an eraser touches what lies between two of its samples', () => {
  const upright = strokeSegments(pen([400, 0], [400, 400]))
  // The stroke stands at x = 100 and is 4 wide, so a radius of 3 reaches 2 + 3 = 5 from its middle
  // line: 105 still touches, 106 does not.
  const hits = [105, 106].map((x) => sweepHitsStroke(upright, [x, 50], [x, 50], 3))
  expect([
    ...hits,
    sweepHitsStroke(upright, [0, 50], [200, 50], 3),
    sweepHitsStroke(upright, [0, 110], [200, 110], 3),
  ]).toEqual([true, false, true, false])
})

const style: StrokeStyle = { tool: 'pen', color: '34333A', w: 16, pa: false }
let ids = 0
const gather = (open: OpenGroup | null, line: InkPoint[], nowMs = 0, own = style) =>
  gatherLine(open, own, line, nowMs, () => `G${++ids}`)
const dash = (x: number) => along(2, (at) => [4 * (x + 10 * at), 400])

test('a stroke joins the group before it when it is near in place and time, and of its sort', () => {
  const [first] = gather(null, dash(100)) as [OpenGroup]
  // A stroke that starts a new group gets a fresh id from the counter, so an equal id means that
  // it joined.
  const joins = (...rest: [line: InkPoint[], nowMs?: number, own?: StrokeStyle]) =>
    gather(first, ...rest)[0]!.id === first.id
  const full = { ...first, strokes: Array.from({ length: 200 }, () => first.strokes[0]!) }
  // The first dash covers 100 to 110, so the gaps are 70 and 90, on either side of `joinInflate`
  // at 76. The time limit of 3000 ms is itself still in time.
  expect({
    near: joins(dash(180), 3000),
    late: joins(dash(180), 3001),
    far: joins(dash(200)),
    paint: joins(dash(100), 0, { ...style, pa: true }),
    full: gather(full, dash(100))[0]!.id === first.id,
  }).toEqual({ near: true, late: false, far: false, paint: false, full: false })
})

test('a very long line is cut without gaps, into groups that can all be read again', () => {
  const groups = gather(
    null,
    along(30_000, (at) => [(at % 2) * 3000, at % 4000, (at * 97) % 256]),
  )
  // Back to quarter units of the place, so that pieces from different groups can be compared; the
  // pressure is dropped.
  const pieces = groups.flatMap(({ x, y, strokes }) =>
    strokes.map(({ points }) => points.map(([px, py]) => [px + 4 * x, py + 4 * y])),
  )
  for (const { strokes } of groups) expect(decodeStrokes(encodeStrokes(strokes))).toEqual(strokes)
  for (const [index, piece] of pieces.slice(1).entries()) expect(piece[0]).toEqual(pieces[index]!.at(-1))
  // Neighbouring pieces share the point at the cut, so n pieces hold n - 1 points twice.
  expect(pieces.flat().length - pieces.length + 1).toBe(30_000)
  expect(
    gather(
      null,
      along(2, (at) => [at * 1e9, 0]),
    ),
  ).toEqual([])
})

test('a group stays inside its place, and its scale within bounds', () => {
  const [bounds, room] = [
    { x: 2, y: 2, w: 100, h: 3000 },
    { w: 1277, h: 2000 },
  ]
  // The right edge of the strokes lies at (2 + 100) × 2 = 204, and 1277 - 204 = 1073. They are
  // 6000 high and cannot fit into 2000, so their top is held at the upper edge: -4 + 2 × 2 = 0.
  expect(clampInkMove(bounds, { x: 5000, y: 500, s: 2000 }, room)).toEqual({ x: 1073, y: -4, s: 2000 })
  // Nine times the size is cut to the maximum of 4000, and the position follows the factor really
  // used: 200 - 100 × 4 = -200.
  expect(scaledAround({ x: 100, y: 100, s: 1000 }, 9, [200, 100])).toEqual({ x: -200, y: 100, s: 4000 })
})

test('a straight stripe lies over the row that it began on, or where it began outside the rows', () => {
  const rows = { top: 100, pitch: 50, count: 2 }
  const from = (y: number) =>
    inkRowRuns(rows, [
      [80, y],
      [20, 300],
      [50, 0],
    ])
  // Row 1 runs from 150 to 200, and its stripe lies 0.3 × 50 above its lower edge, at 185. A start
  // at 200 is already outside and keeps its own height. The heights of later points do not matter.
  expect([from(160), from(200)]).toEqual([
    { x0: 20, x1: 80, y: 185, row: 1 },
    { x0: 20, x1: 80, y: 200, row: null },
  ])
})

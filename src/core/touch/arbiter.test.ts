/*
 * Feeds made-up pointer samples to fresh arbiters and compares their verdicts. Single fingers run
 * through a table of paths, many of them close to a threshold, and pairs are followed step by
 * step. A seeded random run then checks only what must hold for whatever order the events come in.
 * Time is part of each sample, so no test has to wait.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import {
  type BindingAxis,
  type FingerRights,
  type GestureVerdict,
  TouchGestureArbiter,
  type TouchRegion,
} from './arbiter.ts'

interface Swipe extends FingerRights {
  readonly region?: TouchRegion
  readonly binding?: BindingAxis
  readonly pen?: boolean
  readonly editing?: boolean
}

/**
 * Boils a verdict down to its decision; a swipe that ends without turning still carries a release,
 * yet reads as "nothing".
 */
const told = ({ decision }: GestureVerdict) =>
  decision?.type === 'flip' ? `${decision.via} ${decision.delta}` : (decision?.type ?? 'nothing')

/** One finger from (0, 0) through the points, which name their time; it lifts at the last. */
function oneFinger(points: [x: number, y: number, t: number][], swipe: Swipe = {}): string {
  const arbiter = new TouchGestureArbiter()
  arbiter.penActive = swipe.pen ?? false
  // The swipe serves as the rights too. What it leaves undefined falls back to the defaults of
  // `down`: turning allowed, no panning, bound at the left.
  arbiter.down({ id: 1, x: 0, y: 0, t: 0 }, swipe.region ?? 'paper', swipe.editing, swipe.binding, swipe)
  const samples = points.map(([x, y, t]) => ({ id: 1, x, y, t }))
  for (const sample of samples) arbiter.move(sample)
  return told(arbiter.up(samples.at(-1)!))
}

/**
 * The first 20 px to the left settle a sideways swipe, since they pull inward from `edge-next`. It
 * then ends 80 px to the right, far enough to turn back, which that edge refuses unless a stylus
 * is in use.
 */
const backAgain: [number, number, number][] = [
  [-20, 0, 50],
  [80, 0, 300],
]

/**
 * Each name completes "a finger ...". The flicks differ only in time: 30 px in 60 ms is 0.5 px/ms
 * and passes the limit of 0.45, while 75 ms gives 0.4. At 11 px a finger is beyond a tap's 10 but
 * has not passed the 12 that begin a swipe.
 */
const cases: [name: string, points: [number, number, number][], swipe: Swipe, result: string][] = [
  ['taps within 10 px', [[10, 0, 350]], {}, 'tap'],
  ['is neither tap nor swipe at 11 px', [[11, 0, 100]], {}, 'nothing'],
  ['that rests is no tap', [[0, 0, 351]], {}, 'nothing'],
  ['turns by a short flick', [[-30, 0, 60]], {}, 'swipe 1'],
  ['turns nothing by the same way taken slowly', [[-30, 0, 75]], {}, 'nothing'],
  ['turns by a long slow way', [[70, 0, 2000]], {}, 'swipe -1'],
  [
    'that first went down never turns a day',
    [
      [0, 25, 30],
      [-200, 25, 200],
    ],
    {},
    'nothing',
  ],
  ['turns a week upward', [[0, -70, 500]], { binding: 'v' }, 'swipe 1'],
  ['paints the timetable', [[-90, 0, 90]], { region: 'timetable' }, 'nothing'],
  ['turns from the timetable beside a stylus', [[-90, 0, 90]], { region: 'timetable', pen: true }, 'swipe 1'],
  ['turns nothing while a field is written', [[-90, 0, 90]], { editing: true }, 'nothing'],
  [
    'that pulls an edge outward is refused',
    [
      [20, 0, 30],
      [-90, 0, 90],
    ],
    { region: 'edge-next' },
    'nothing',
  ],
  ['turns from an edge only its own way', backAgain, { region: 'edge-next' }, 'nothing'],
  ['turns from an edge either way beside a stylus', backAgain, { region: 'edge-next', pen: true }, 'edge -1'],
  ['that may pan never turns', [[-90, 0, 90]], { region: 'desk', pans: true }, 'panEnd'],
]
for (const [name, points, swipe, result] of cases)
  test(`a finger ${name}`, () => expect(oneFinger(points, swipe)).toBe(result))

/**
 * The fingers rest 100 px apart with their middle at x = 150; `second` is the verdict on the one
 * that came later.
 */
function twoFingers(rights: FingerRights = {}) {
  const arbiter = new TouchGestureArbiter()
  const at = (id: number, x: number) => ({ id, x, y: 0, t: 0 })
  arbiter.down(at(1, 100), 'paper', false, 'h', rights)
  return { arbiter, at, second: arbiter.down(at(2, 200), 'paper') }
}

test('a second finger takes the first from the page, and a pinch begins without a jump', () => {
  const { arbiter, at, second } = twoFingers()
  expect(second).toMatchObject({ claim: true, cancel: 1 })
  // Opened by 27 px, one short of a pinch, and the middle has moved only 13.5, too little for a
  // pan.
  expect(arbiter.move(at(2, 227)).feedback).toBeUndefined()
  expect(arbiter.move(at(2, 230)).feedback).toEqual({ type: 'zoom', ratio: 1, x: 165, y: 0, begin: true })
  // The ratio counts from the 130 px at which the pinch was decided: 260 / 130 is 2, where the
  // first 100 px would give 2.6.
  expect(arbiter.move(at(2, 360)).feedback).toMatchObject({ ratio: 2 })
  expect(told(arbiter.up(at(2, 360)))).toBe('zoomEnd')
  // The finger left behind is swallowed until it lifts. The order matters: `active` is read after
  // that lift.
  expect([arbiter.move(at(1, 0)).claim, arbiter.up(at(1, 0)).claim, arbiter.active]).toEqual([true, true, false])
  // With nothing else for two fingers to mean, the pinch begins on contact.
  expect(twoFingers({ twoFingerTurns: false }).second.feedback).toMatchObject({ type: 'zoom', begin: true })
})

test.each([
  [60, 'two-finger 1'],
  [50, 'nothing'],
])('two fingers that move %i px together: %s', (way, result) => {
  const { arbiter, at } = twoFingers()
  // The fingers step in turn, so their distance is never off by more than 10 px and this cannot
  // become a pinch. The middle must travel at least 56 px to turn.
  for (let moved = 10; moved <= way; moved += 10) for (const id of [1, 2]) arbiter.move(at(id, 100 * id - moved))
  expect(told(arbiter.up(at(1, 100 - way)))).toBe(result)
})

test('however fingers come and go, every zoom and pan that began is ended, and nothing is left down', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = mulberry32(seed)
    const arbiter = new TouchGestureArbiter()
    const down = new Set<number>()
    // One flag covers zoom and pan, because a second finger turns a running pan into a zoom
    // without a `panEnd`; the later `zoomEnd` ends both.
    let held = false
    const hear = ({ feedback, decision }: GestureVerdict) => {
      if (feedback && 'begin' in feedback) held = true
      if (decision?.type === 'zoomEnd' || decision?.type === 'panEnd') held = false
    }
    const lift = (id: number, t: number) => {
      down.delete(id)
      hear(random() < 0.3 ? arbiter.cancel(id) : arbiter.up({ id, x: 0, y: 0, t }))
    }
    for (let t = 0; t < 60; t++) {
      const sample = { id: Math.floor(random() * 4), x: random() * 300, y: random() * 300, t }
      // An id goes down only while it is up, as real pointers do; four ids are enough to reach the
      // third finger that ends a pair.
      if (!down.has(sample.id)) {
        down.add(sample.id)
        hear(arbiter.down(sample, 'desk', false, 'h', { pans: random() < 0.5 }))
      } else if (random() < 0.6) hear(arbiter.move(sample))
      else lift(sample.id, t)
    }
    // Lifting deletes from the set being walked, which a Set allows.
    for (const id of down) lift(id, 60)
    // The seed stands on both sides so that a failure shows which run to repeat.
    expect({ seed, held, active: arbiter.active }).toEqual({ seed, held: false, active: false })
  }
})

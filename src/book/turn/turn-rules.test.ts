/*
 * Fixes with worked numbers the rules that decide whether a key, wheel, corner press or finger
 * turns a page, and how a turn looks and what quality it is drawn at. Nearly all the checks call
 * plain functions with literal input, so they need no page or canvas. The swipe recognizer keeps
 * state between events, so its test feeds one instance in order and runs the end timer by hand.
 */
import { expect, test } from 'vitest'
import { cornerTurnZones } from '../../core/page/corners.ts'
import { pageStepOfKey, swipeIntent, wheelAxis } from '../../core/page/steps.ts'
import { turnAngle, turnCommits, turnProgress } from './finger-turn.ts'
import { flipShade } from './flat-flip.ts'
import { adaptCurlQuality, qualityAfter } from './quality.ts'
import { SwipeRecognizer } from './wheel-swipe.ts'

test('keys, wheels and fingers turn the pages of each kind their own way', () => {
  expect([pageStepOfKey('daily', 'PageDown'), pageStepOfKey('monthly', 'PageDown')]).toEqual([0, 1])
  expect([wheelAxis('daily', 0, 30), wheelAxis('weekly', 0, 30), wheelAxis('daily', 30, 20)]).toEqual([null, 'y', 'x'])
  const swipes: [Parameters<typeof swipeIntent>, ReturnType<typeof swipeIntent>][] = [
    [['daily', 3, 9], 'wait'],
    [['daily', 30, 20], -1],
    [['daily', -30, 20], 1],
    [['daily', 20, 20], 'none'],
    [['weekly', 5, -30], 1],
    [['monthly', -90, 0], 'none'],
  ]
  for (const [move, intent] of swipes) expect(swipeIntent(...move)).toBe(intent)
})

test('corners grow with the page, and fingers get enough of them', () => {
  const [back, next] = cornerTurnZones('daily', { width: 638.5, height: 1000 })
  expect([back, next]).toEqual([
    { direction: 'backward', x: 14, y: 948, width: 75, height: 52 },
    { direction: 'forward', x: 563.5, y: 948, width: 75, height: 52 },
  ])
  expect(cornerTurnZones('weekly', { width: 500, height: 319 }, { width: 44, height: 44 })[1]!.height).toBe(44)
  expect(cornerTurnZones('monthly', { width: 500, height: 319 })).toEqual([])
})

test.each([
  [0.3, 0, false],
  [0.34, 0, true],
  [0.9, 0.3, false],
  [0.05, -0.3, true],
  [0.04, -0.3, false],
])('a flat page let go at %s with %s px/ms lands: %s', (progress, velocity, lands) => {
  expect(turnCommits(progress, velocity, 1)).toBe(lands)
  // Mirroring both velocity and step must not change the answer, since a negative velocity leads
  // to the next page and a positive one back.
  expect(turnCommits(progress, -velocity, -1)).toBe(lands)
})

test('a flat sheet follows the finger and darkens as it lifts', () => {
  // The middle case drags against its step and stays at 0 instead of going negative.
  expect([turnProgress(-40, 1, 50), turnProgress(40, 1, 400), turnProgress(100, -1, 400)]).toEqual([0.5, 0, 0.25])
  expect([turnAngle(0, 1), turnAngle(1, 1), turnAngle(0, -1), turnAngle(1, -1)].map(Math.round)).toEqual([0, 90, 90, 0])
  expect([flipShade(1, 0), flipShade(1, 1), flipShade(-1, 0), flipShade(-1, 1)]).toEqual([0, 0.14, 0.14, 0])
})

test('two fingers on a trackpad swipe; notches of a wheel, and other scrolling, do not', () => {
  const log: unknown[] = []
  let end = () => {}
  const swipe = new SwipeRecognizer(
    (...event) => log.push(event),
    (_, run) => {
      end = run
      return () => {}
    },
  )
  // Refused in turn for a delta mode other than 0, too small a start, too large a start, no
  // dominant axis, and a vertical move that was not allowed. A refusal leaves no axis set, so the
  // same recognizer can still begin below.
  for (const [dx, dy, mode, vertical] of [
    [3, 0, 1, false],
    [0.4, 0, 0, false],
    [41, 0, 0, false],
    [10, 9, 0, true],
    [0, 12, 0, false],
  ] as const)
    expect(swipe.wheel(dx, dy, mode, vertical)).toBe(false)
  // 90 is over the limit of 40, but that limit holds only for the first event of a swipe.
  expect([swipe.wheel(0, 12, 0, true), swipe.wheel(0, 90, 0, true)]).toEqual([true, true])
  end()
  expect([log, swipe.isActive]).toEqual([
    [
      ['began', -12],
      ['changed', -90],
      ['ended', 0],
    ],
    false,
  ])
})

test('only a curl that was slow all along is drawn coarser, and never so that it shows', () => {
  const slow = { frames: 20, slow: 12 }
  expect([qualityAfter(1, slow, 2), qualityAfter(0.75, slow, 2), qualityAfter(0.5, slow, 2)]).toEqual([0.75, 0.5, 0.5])
  expect([qualityAfter(1, slow, 1), qualityAfter(1, { frames: 11, slow: 11 }, 2)]).toEqual([1, 1])
})

test('a touch form that stays too slow at half resolution turns flat; a quick turn in between forgives one', () => {
  // The zero stands for 20 frames with none slow; 11 slow frames are too few to count.
  const [slow, quick, short] = [20, 0, 11].map((count) => ({ frames: count || 20, slow: count }))
  const after = (...turns: (typeof slow)[]) =>
    turns.reduce((now, count) => adaptCurlQuality(now, count!), { quality: 1, slowTurns: 0, leafOnly: false })
  // The short turn changes nothing, two slow ones lower quality to 0.75 and 0.5, the third counts
  // 1, the quick one clears it, and the last counts 1 again.
  expect(after(short, slow, slow, slow, quick, slow)).toEqual({ quality: 0.5, slowTurns: 1, leafOnly: false })
  expect(after(slow, slow, slow, slow, quick).leafOnly).toBe(true)
})

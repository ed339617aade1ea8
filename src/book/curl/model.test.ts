/*
 * Checks the motion and shape of a turning page in numbers, without drawing: the fold under a
 * finger, glides and their easing, springs, speed estimates, the press that becomes a pull, and
 * the lifted region. Most expected values can be worked out by hand from the constants of the code
 * under test. The tests share one frame of 600 by 900, which they only read.
 */
import { expect, test } from 'vitest'
import { PointerTracker, springStep, VelocityRing } from './finger.ts'
import { CurlArc, CurlPath, CurlTiming, turnFingers } from './glide.ts'
import { HeldRegion } from './outline.ts'
import { CurlFrame } from './page-fold.ts'
import { polygonArea } from './polygons.ts'
import { makePoint, vectorOps, zeroPoint } from './vectors.ts'

const frame = new CurlFrame('leading', { width: 600, height: 900 })

test('the fold brings the free corner under the finger, whatever the pull', () => {
  for (const finger of [makePoint(590, 890), makePoint(300, 700), makePoint(-200, 850), makePoint(-500, 898)]) {
    const { axisPoint, normal, radius } = frame.fold(finger)
    // The corner lies back over the roll by what is left of its length.
    const beyond = vectorOps.dot(vectorOps.sub(frame.K, axisPoint), normal)
    // Paper past the fold first spends π * radius on the roll and then runs straight back. With
    // beyond 200 and radius 20, about 137 is left, so the corner moves back 400 - 63 = 337.
    const corner = vectorOps.add(frame.K, vectorOps.mul(normal, Math.PI * radius - 2 * beyond))
    expect(vectorOps.dot(vectorOps.sub(corner, finger), normal)).toBeCloseTo(0, 6)
    expect(radius).toBeLessThanOrEqual(60 + 1e-9)
  }
  expect(frame.fold(frame.K)).toMatchObject({ radius: 0, effect: 0 })
  expect(frame.fold(makePoint(700, 900)).effect).toBe(0)
  // Steeper pulls lean the fold no further.
  const { normal } = frame.fold(makePoint(560, 300))
  // The pull here is (40, 600), about 86 degrees, so the limit decides the lean.
  expect(Math.atan2(normal.y, normal.x)).toBeCloseTo(CurlFrame.maxTilt, 9)
})

test('a page bound at the top is the same page seen transposed', () => {
  const weekly = new CurlFrame('top', { width: 900, height: 600 })
  expect([weekly.W, weekly.H, weekly.toPage(makePoint(10, 20))]).toEqual([600, 900, { x: 20, y: 10 }])
})

test('a glide takes its time from rest, less for a short way, and leaves with the speed of the finger', () => {
  // The way is as long as the span, so the factor is 0.34 + 0.66 = 1 and the full duration
  // remains.
  expect(CurlPath.canonical(frame, true)!.duration).toBeCloseTo(0.66, 9)
  expect(CurlPath.canonical(frame, false)!.duration).toBeCloseTo(0.66, 9)
  expect(CurlPath.make(frame, makePoint(frame.E.x + 0.2, 900), zeroPoint, true)).toBeNull()
  const thrown = CurlPath.make(frame, makePoint(300, 750), makePoint(-900, 0), true)!
  expect(thrown.duration).toBeLessThan(0.66)
  // At 900 the finger is above half the page width per second, so its own direction wins and its
  // speed carries over. Precision -2 accepts a difference below 50.
  expect(vectorOps.len(thrown.velocity(0))).toBeCloseTo(900, -2)
  // Keeping this speed over a way of 600 would take about 0.026 s, so the lower limit on duration
  // applies.
  expect(CurlPath.make(frame, makePoint(0, 800), makePoint(-90_000, 0), true)!.duration).toBeGreaterThanOrEqual(0.16)
})

test('a page is still moving when it vanishes behind its binding, a leaf of the open book comes to lie', () => {
  const leaf = CurlFrame.spread(600, 900, 7, 1, 20)
  const speeds = [frame, leaf].map((each) => vectorOps.len(CurlPath.canonical(each, true)!.velocity(1)))
  // The final speed is 3 * 0.356 * length * endSlope / duration. The single page ends at slope
  // 0.6, the leaf at 0.
  expect(speeds).toEqual([expect.closeTo(1212, -1), expect.closeTo(0, 6)])
})

test('the easing starts from rest and leaves the page moving', () => {
  const { k, a1, a3, a4, a5 } = new CurlTiming(0, 0.6)
  // With rest 1 and bend 0.6, a3 = 10 - 2.4, a4 = 4.2 - 15 and a5 = 6 - 1.8. They add up to 1, so
  // the easing ends at its target.
  expect([k, a1, a3, a4, a5].map((value) => Number(value.toFixed(6)))).toEqual([0.38, 0, 7.6, -10.8, 4.2])
  const timing = new CurlTiming(0, 0.6)
  expect([0, 0.25, 0.5, 1].map((time) => Number(timing.value(time).toFixed(2)))).toEqual([0, 0.13, 0.48, 1])
  expect([timing.slope(0), timing.slope(1)]).toEqual([0, expect.closeTo(0.6, 9)])
})

test('springs pull as fast as they are stiff', () => {
  const from = makePoint(10, 0)
  // Damping 1 takes the branch without sine and cosine; 0.78 below takes the swinging one.
  const tight = springStep(from, zeroPoint, zeroPoint, 1 / 0.03, 1, 1 / 60)
  expect([tight.x.x, tight.v.x]).toEqual([expect.closeTo(8.925, 2), expect.closeTo(-106.25, 0)])
  const loose = springStep(from, zeroPoint, zeroPoint, 19, 0.78, 1 / 60)
  expect([loose.x.x, loose.v.x]).toEqual([expect.closeTo(9.575, 2), expect.closeTo(-46.69, 1)])
})

test('speed is the slope of the latest samples, and of two at least', () => {
  const ring = new VelocityRing()
  expect(ring.velocity(0)).toBe(0)
  // Only the last three samples fall within 0.09 s of now, and they rise by 3 per second. The flat
  // ones before them would spoil the slope.
  for (const time of [0, 0.5, 0.95, 0.98, 1]) ring.add(time < 0.9 ? 0 : time * 3, time)
  expect(ring.velocity(1)).toBeCloseTo(3, 6)
  const old = new VelocityRing()
  old.add(0, 0)
  old.add(1, 1)
  // Both samples are far too old for the window, but two are used regardless of age.
  expect(old.velocity(9)).toBeCloseTo(1, 6)
})

test('a press becomes a pull once it has moved three pixels', () => {
  const tracker = new PointerTracker('forward', makePoint(100, 100), 0)
  const moves = [102.9, 103, 101].map((x, index) => tracker.move(makePoint(x, 100), index * 10 + 10))
  // 2.9 is too short and exactly 3 is enough. Coming back to 1 pixel from the start does not end
  // the pull.
  expect(moves).toEqual(['none', 'begin', 'move'])
  expect(new PointerTracker('forward', zeroPoint).predictedEnd(0)).toEqual(zeroPoint)
  const thrown = new PointerTracker('forward', makePoint(100, 100), 0)
  thrown.move(makePoint(90, 100), 10)
  // The last 10 ms covered -10 pixels, and coasting multiplies the speed per millisecond by 0.998
  // / 0.002 = 499.
  expect(thrown.predictedEnd(10).x).toBeCloseTo(90 - 499, 0)
})

test('the lifted part grows with the turn and stays in the view', () => {
  const areas = [0, 0.1, 0.3, 0.5].map((progress) => {
    const { outline } = HeldRegion.turn('leading', frame.view, true, progress)
    expect(outline.every(({ x, y }) => x >= -1e-6 && y >= -1e-6 && x <= 600.001 && y <= 900.001)).toBe(true)
    return Math.abs(polygonArea(outline))
  })
  expect(areas[0]).toBe(0)
  // toSorted returns a copy, so this compares the areas with their own ascending order.
  expect(areas).toEqual(areas.toSorted((a, b) => a - b))
  const held = HeldRegion.held('leading', frame.view, makePoint(0.6, 0.8))
  expect([held.contains(makePoint(420, 780)), held.contains(makePoint(30, 30))]).toEqual([true, false])
  expect([HeldRegion.none.clipOut(), held.clipOut().startsWith('path(evenodd, "M-100000')]).toEqual(['', true])
})

test('a whole turn runs from the corner to its landing point, over the arc', () => {
  const fingers = turnFingers(frame, true, 12)
  // Times 0 and 1 return the end points themselves, so exact equality holds.
  expect([fingers.length, fingers[0], fingers.at(-1)]).toEqual([12, frame.K, frame.E])
  expect(turnFingers(frame, true, 1)).toEqual([frame.E])
  const arc = new CurlArc(frame)
  // Beyond either end the arc keeps the height of that end.
  expect([arc.y(9999), arc.y(-9999)]).toEqual([900, 900])
  expect(arc.y(200)).toBeLessThan(850)
})

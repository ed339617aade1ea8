/*
 * Drives a ZoomController through its public methods, with frames and time that move only when a
 * test says so. `start` builds a controller with one fixed frame; its `pass` runs the queued
 * frames, and its `pinch` plays a whole gesture. Between passes a tween stands where it was, which
 * lets the tests step in halfway. The way to the shelf is a setting outside the controller, so it
 * outlives a test and has to be put back.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { rectXYWH } from '../../core/base/rect.ts'
import { clampView, IDENTITY_VIEW, toPageCoords } from '../../core/touch/zoom-view.ts'
import { setPinchToShelf } from '../../store/device/desk.ts'
import { ZoomController } from './zoom-controller.ts'

const size = { width: 800, height: 1200 }
const frame = { ...size, paper: rectXYWH(30, 40, 700, 1100), pageHeight: 1100, visible: rectXYWH(0, 0, 716, 1200) }
const layout = { ...size, form: 'daily' }
const fingers = { x: 300, y: 500 }

// Without this, a test that turns the setting off would change the floor of the pinches in later
// tests.
afterEach(() => setPinchToShelf(true))

/** With a clock set by hand. */
function start(frameMs = 16) {
  let now = 0
  let next: (() => void) | null = null
  const tick = vi.fn<() => void>()
  // One slot is enough, as the controller queues one frame at a time. The id must not be 0: the
  // controller cancels only when the id is truthy.
  const raf = (callback: () => void) => ((next = callback), 1)
  const zoom = new ZoomController({ raf, caf: () => (next = null), now: () => now, reducedMotion: () => false, tick })
  zoom.setFrame(frame, layout)
  // Runs until nothing is queued, or for `frames` at most, so a motion without end cannot hang the
  // test.
  const pass = (frames = 1000) => {
    for (let count = 0; count < frames && next; count++) {
      const due: () => void = next
      // Emptied before the call, because `due` may queue the next frame, which would otherwise be
      // lost.
      next = null
      now += frameMs
      due()
    }
  }
  const pinch = (ratio: number) => {
    zoom.pinchBegin(fingers)
    zoom.pinchMove(ratio, fingers, 0)
    // Read before the fingers lift, so it shows the give beyond the limits; the second number is
    // where the paper lies afterwards.
    const held = zoom.view.z
    zoom.pinchEnd()
    pass()
    return [held, zoom.ui.getState().rest.z].map((z) => Number(z.toFixed(3)))
  }
  return { zoom, pass, pinch, tick }
}

/**
 * The ratio multiplies the starting zoom. From 2, a ratio of 2 asks for 4: the paper gives way to
 * 3.3 and returns to 3. A ratio of 0.3 asks for 0.6, but coming from above it stops at 1, with one
 * tick.
 */
const pinches: [name: string, from: number, shelf: boolean, ratio: number, heldAndRest: number[], ticks: number][] = [
  ['snaps back to the whole page', 1, true, 0.95, [0.95, 1], 0],
  ['stays on the desk', 1, true, 0.9, [0.9, 0.9], 0],
  ['gives way below the smallest size, and comes back', 1, true, 0.4, [0.455, 0.5], 0],
  ['gives way above the largest size, and comes back', 2, true, 2, [3.3, 3], 0],
  ['stops at the whole page when it came from above', 2, true, 0.3, [1, 1], 1],
  ['stops at the whole page without the way to the shelf', 1, false, 0.7, [1, 1], 1],
]
for (const [name, from, shelf, ratio, heldAndRest, ticks] of pinches)
  test(`a pinch ${name}`, () => {
    const { zoom, pinch, tick } = start()
    // Must come before the pinch, since `pinchBegin` reads the setting once and keeps the plan
    // until the fingers lift.
    setPinchToShelf(shelf)
    zoom.zoomTo(from, fingers, false)
    // The array is evaluated from left to right, so the ticks and `moving` are read after the
    // pinch has run out.
    expect([pinch(ratio), tick.mock.calls.length, zoom.moving]).toEqual([heldAndRest, ticks, false])
  })

test.each([true, false])('the paper stays under fingers that open (way to the shelf: %s)', (shelf) => {
  const { zoom } = start()
  setPinchToShelf(shelf)
  zoom.pinchBegin(fingers)
  // The centre does not move, so the page point under it must stay at x 300 at every ratio.
  for (const ratio of [1.1, 1.24, 1.26, 2]) {
    zoom.pinchMove(ratio, fingers, 0)
    expect(toPageCoords(zoom.view, fingers).x).toBeCloseTo(fingers.x)
  }
})

test('a slow pinch throws nothing when a busy machine tells of all its moves at once, nor does one that is called off', () => {
  const { zoom } = start()
  const released = vi.fn<(rate: number) => 'desk'>(() => 'desk')
  zoom.tilt = { allowed: () => true, pinch() {}, release: released }
  for (const [msApart, thrown] of [
    [150, true],
    [10, false],
    [10, true],
  ] as const) {
    // Each round has to start from zoom 1, but the one before leaves the paper small and on its
    // way.
    zoom.reset()
    zoom.pinchBegin(fingers)
    // The ratio falls from 0.945 to 0.45, and only the last step is below the smallest size of
    // 0.5, so the tilt takes over there and `release` gets called. The speed comes from the times
    // passed in; the clock stands still throughout.
    for (let step = 1; step <= 10; step++) zoom.pinchMove(1 - step * 0.055, fingers, step * msApart)
    zoom.pinchEnd(thrown)
  }
  expect(released.mock.calls.map(([rate]) => Math.round(rate))).toEqual([-1, 0, -9])
})

test('a pinch that goes on below the smallest paper is handed to the tilt', () => {
  const { zoom, pinch } = start()
  const pinched = vi.fn<(progress: number) => void>()
  zoom.tilt = { allowed: () => true, pinch: pinched, release: () => 'forward' }
  // Without a tilt the same ratio is held at 0.455. Here the paper stops at 0.5, and the rest of
  // the pinch goes to the tilt as progress.
  expect(pinch(0.4)).toEqual([0.5, 0.5])
  expect(pinched.mock.lastCall![0]).toBeCloseTo(0.386, 3)
})

test('nothing stops the way back to the whole page, and what waited for it runs once', () => {
  const { zoom, pass } = start()
  const turn = vi.fn<() => void>()
  zoom.zoomTo(2, fingers, false)
  expect(zoom.whenFit(turn)).toBe(true)
  // Three frames are 48 ms, which leaves the paper on its way back; the calls that follow must all
  // be refused.
  pass(3)
  zoom.zoomTo(2.5, fingers, false)
  zoom.show(3, fingers)
  zoom.step(1)
  zoom.nudge(10, 10)
  expect([zoom.pinchBegin(fingers), zoom.panBegin(), turn.mock.calls.length]).toEqual([false, false, 0])
  pass()
  expect(zoom.ui.getState()).toEqual({
    rest: IDENTITY_VIEW,
    z: 1,
    moving: false,
    still: false,
    returning: false,
    off: false,
  })
  expect([turn.mock.calls.length, zoom.pinchBegin(fingers)]).toEqual([1, true])
})

test('paper that is held on its way stands still, and then goes on to its end', () => {
  const { zoom, pass } = start()
  const turn = vi.fn<() => void>()
  zoom.zoomTo(2, fingers, false)
  zoom.whenFit(turn)
  pass(3)
  const { view } = zoom
  // Takes the queued frame away but keeps the aim, so the pass below finds nothing to run and
  // `goOn` can start a new tween from here.
  zoom.holdStill()
  pass()
  expect([zoom.view, turn.mock.calls.length]).toEqual([view, 0])
  zoom.goOn()
  pass()
  expect([zoom.view, turn.mock.calls.length]).toEqual([IDENTITY_VIEW, 1])
})

test('paper on the desk turns where it lies, but another kind of page waits for the fit', () => {
  const { zoom } = start()
  zoom.zoomTo(0.8, fingers, false)
  // The order matters: the first call answers false and changes nothing, while the strict one
  // starts the way back.
  expect([zoom.whenFit(() => {}), zoom.whenFit(() => {}, true)]).toEqual([false, true])
})

test('paper that was pushed off the screen comes back before it turns', () => {
  const { zoom, pass } = start()
  zoom.zoomTo(0.8, fingers, false)
  // At 0.8 the paper would turn where it lies; being pushed a full screen width aside is what
  // makes it wait.
  zoom.nudge(size.width, 0)
  const turn = vi.fn<() => void>()
  expect([zoom.whenFit(turn), turn.mock.calls.length]).toEqual([true, 0])
  pass()
  expect([zoom.view, turn.mock.calls.length]).toEqual([IDENTITY_VIEW, 1])
})

test('steps count from where the zoom is heading', () => {
  const { zoom, pass } = start()
  // No frame runs between the calls, so the view is still at 1 for all four. Three steps up and
  // one down end at 2 because each counts from the aim of the last.
  for (const direction of [1, 1, 1, -1]) zoom.step(direction)
  pass()
  expect(zoom.view.z).toBe(2)
})

test.each([8, 16, 33, 200])(
  'a fling against the edge is told, and comes to rest within the bounds at %i ms a frame',
  (ms) => {
    const { zoom, pass } = start(ms)
    const flung = (zoom.onEdgeFling = vi.fn<() => void>())
    // Zooming around the left edge leaves no room on that side, so the pan and fling to the right
    // push against it.
    zoom.zoomTo(2, { x: 0, y: 600 }, false)
    zoom.panBegin()
    zoom.panMove(200, 20)
    zoom.panEnd(1.5, 0.4)
    pass()
    expect([flung.mock.calls.length, zoom.moving, zoom.view]).toEqual([1, false, clampView(frame, zoom.view)])
  },
)

test('a zoom outlasts a small change of the window, but not a turn of the device or a screen reader', () => {
  const { zoom } = start()
  // Each change meets paper at zoom 2 with fingers on it, and the answer tells whether both
  // survived.
  const after = (change: () => void) => {
    zoom.zoomTo(2, fingers, false)
    zoom.pinchBegin(fingers)
    change()
    return [zoom.view.z, zoom.held]
  }
  // 50 pixels less height is within a tenth of 1200, so the layout counts as the same.
  expect(after(() => zoom.setFrame(frame, { ...layout, height: 1150 }))).toEqual([2, true])
  expect(after(() => zoom.setFrame(frame, { ...layout, width: 1200 }))).toEqual([1, false])
  expect(after(() => zoom.setOff('screenReader', true))).toEqual([1, false])
  // The screen reader's reason is still set, so the zoom and the pinch are both refused; this line
  // has to stay last.
  expect(after(() => {})).toEqual([1, false])
})

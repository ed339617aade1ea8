/*
 * Drives a real tilt through pinches, taps, keys and layout changes, against a made-up phone
 * adapter whose camera does nothing. What the tilt tells the adapter is noted in one shared
 * record; the end states are read from the tilt, the document and the store. Motions take time, so
 * an end is polled for instead of expected right after the call. Each setup attaches a new tilt,
 * which is detached when its test finishes.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { rectXYWH } from '../../core/base/rect.ts'
import { nextFrames } from '../book3d/testing.ts'
import type { DeskTiltAdapter } from './tilt-adapter.ts'
import { deskTiltUi } from './tilt-ui.ts'
import { DeskTilt } from './tilt.ts'

afterEach(() => void vi.restoreAllMocks())

function reduceMotion(): void {
  const ask = matchMedia.bind(window)
  // The query "all" matches on any device, so only the question about reduced motion gets a
  // certain yes. The original is bound beforehand, or the spy would call itself.
  vi.spyOn(window, 'matchMedia').mockImplementation((query) => ask(query.includes('reduced-motion') ? 'all' : query))
}

function tiltOf(paper = rectXYWH(50, 100, 100, 157)) {
  const seen = { prefix: '', calls: [] as string[] }
  const note = (call: string) => () => void seen.calls.push(call)
  const adapter: DeskTiltAdapter = {
    form: 'phone',
    view: () => ({ width: 200, height: 400 }),
    insets: () => ({ top: 0, right: 0, bottom: 0, left: 0 }),
    allowed: () => true,
    paperNow: () => ({ paper, pageH: paper.height }),
    zNow: () => 0.5,
    move: (to) => ({ step() {}, end: note(to) }),
    setPrefix: (prefix) => void (seen.prefix = prefix),
    zoomBegin: note('zoomBegin'),
    zoomMove() {},
    zoomEnd: note('zoomEnd'),
    connect: () => () => {},
    follow: () => () => {},
    world: () => null,
  }
  const tilt = new DeskTilt()
  const bar = document.body.appendChild(Object.assign(document.createElement('div'), { className: 'ph-head' }))
  onTestFinished(tilt.attach(adapter))
  const state = () => (tilt.resting ? 'desk' : tilt.active ? 'moving' : 'paper')
  const isClean = () =>
    !seen.prefix && !bar.style.cssText && !document.documentElement.matches('[data-forward], [data-forward-ahead]')
  const rest = async () => {
    tilt.enter()
    await expect.poll(state).toBe('desk')
  }
  return { tilt, seen, state, isClean, rest }
}

const fingers = (gap: number) =>
  [
    { x: 0, y: 0 },
    { x: gap, y: 0 },
  ] as const
const escape = () => dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', cancelable: true }))

// Without speed the limit lies between 0.34 and 0.35, and a negative rate carries even 0.1 on to
// the desk. With reduced motion the prefix stays empty: the frame is drawn at 0 while the release
// is judged by where the fingers are.
test.each([
  [0.34, 0, 'paper'],
  [0.35, 0, 'desk'],
  [0.1, -1.5, 'desk'],
])('a pinch let go at %f with the rate %f ends on the %s, moving or not', async (p, rate, end) => {
  for (const reduced of [false, true]) {
    if (reduced) reduceMotion()
    const { tilt, seen, state, isClean } = tiltOf()
    tilt.pinchTilt(p)
    expect(seen.prefix === '').toBe(reduced)
    tilt.pinchRelease(rate)
    await expect.poll(state).toBe(end)
    expect(isClean()).toBe(end === 'paper')
    tilt.stop()
  }
})

test('two fingers that are only set down stay on the desk; spread far they go on to zoom the paper', async () => {
  reduceMotion()
  const { tilt, seen, state, isClean, rest } = tiltOf()
  await rest()
  tilt.backBegin(...fingers(100), 0)
  tilt.backEnd()
  expect(state()).toBe('desk')
  tilt.backBegin(...fingers(100), 0)
  // The ratio 160 / 100 = 1.6 is past the point where the paper lies flat, so the zoom takes over
  // and the end of the gesture asks for no fit.
  tilt.backMove(...fingers(160), 0)
  expect(tilt.hook.allowed()).toBe(false)
  tilt.backEnd()
  expect([state(), isClean(), seen.calls]).toEqual(['paper', true, ['min', 'zoomBegin', 'zoomEnd']])
})

test('a tap closes the card first, and Escape belongs to an open menu first', async () => {
  const { tilt, seen, state, rest } = tiltOf()
  await rest()
  const { x, y, width, height } = deskTiltUi.getState().deskBox!
  const onBook = { x: x + width / 2, y: y + height / 2 }
  const menu = document.body.appendChild(Object.assign(document.createElement('div'), { role: 'menu' }))
  escape()
  tilt.setCardOpen(true)
  // The first tap only closes the card and the second misses the book, so neither leaves the desk.
  expect([tilt.tap(onBook), tilt.tap({ x: 1, y: 1 }), state()]).toEqual([true, false, 'desk'])
  tilt.tap(onBook)
  await expect.poll(state).toBe('paper')
  expect(seen.calls).toEqual(['min', 'fit'])
  menu.remove()
  await rest()
  escape()
  await expect.poll(state).toBe('paper')
})

test('a cross-fade that a stop has overtaken changes nothing', async () => {
  reduceMotion()
  const { tilt, state, isClean } = tiltOf()
  tilt.enter()
  // The stop drops the motion that the fade compares itself with, so a late callback returns
  // before it settles.
  tilt.stop()
  await expect.poll(() => document.documentElement.hasAttribute('data-fw-fade')).toBe(false)
  await nextFrames()
  expect([state(), isClean(), deskTiltUi.getState().ahead]).toEqual(['paper', true, false])
})

test('a device that turns under the fingers does not leave the paper hanging', async () => {
  const { tilt, state, isClean } = tiltOf()
  tilt.pinchTilt(0.2)
  tilt.relayout()
  await expect.poll(state).toBe('paper')
  expect(isClean()).toBe(true)
})

test('a paper without a size is not transformed', () => {
  const { tilt, seen } = tiltOf(rectXYWH(0, 0, 0, 0))
  // A page height of 0 makes the frame return before it sets a prefix.
  tilt.pinchTilt(0.5)
  expect(seen.prefix).toBe('')
})

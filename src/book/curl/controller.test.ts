/*
 * Drives the page curl controller without a browser: a made-up host supplies clock, frames, timers
 * and pictures, and writes most of what the controller asks of it into one ordered log. Tests call
 * the controller, let time go by with `pass`, then compare the log, the phase or the progress.
 * That clock moves in `pass` alone, while late pictures are real promises, so tests that settle
 * one must also await. `beforeEach` opens a new window, so no clock, log or turn carries over
 * between tests.
 */
import { beforeEach, expect, test } from 'vitest'
import { PageCurlController } from './controller.ts'
import { commitsOnRelease } from './motion.ts'
import type { CurlHost, PagePictures } from './types.ts'
import { makePoint } from './vectors.ts'

type Pictures = PagePictures<string>
/**
 * The key `current` makes the controller build a single-page turn instead of a leaf of an open
 * book.
 */
const pictures: Pictures = { current: 'page', neighbor: 'next' }

/** A window with a clock set by hand. What happens in it is written down. */
function openWindow() {
  let seconds = 0
  let nextId = 0
  const frames = new Map<number, (ms: number) => void>()
  const timers = new Map<number, { at: number; run: () => void }>()
  // Tests empty this array with `log.length = 0`, since the host would go on writing to the old
  // one if it were replaced.
  const log: string[] = []
  const window = {
    log,
    answer: pictures as ReturnType<CurlHost<string>['snapshot']>,
    pointerDown: true,
    draws: 0,
    /** Lets time go by in frames of 1/60 s. */
    pass(duration: number) {
      // Time moves in whole frames: 0.08 s takes five of them, 0 takes none. The 1e-9 keeps
      // rounding in the summed sixtieths from adding a frame.
      for (const end = seconds + duration; seconds < end - 1e-9;) {
        seconds += 1 / 60
        for (const [id, { at, run }] of timers)
          if (at <= seconds + 1e-9) {
            timers.delete(id)
            run()
          }
        // Copied and cleared first, because a callback may ask for its next frame, and a loop over
        // the live map would reach that new entry as well and might never end.
        const due = [...frames.values()]
        frames.clear()
        for (const run of due) run(seconds * 1000)
      }
    },
  }
  const host: CurlHost<string> = {
    snapshot: (delta) => {
      log.push(`pictures ${delta}`)
      return window.answer
    },
    commit: (delta) => void log.push(`page ${delta}`),
    willTurn: () => void log.push('end typing'),
    draw: () => void window.draws++,
    setVisible: (shown) => void log.push(shown ? 'show' : 'hide'),
    requestFrame(callback) {
      frames.set(++nextId, callback)
      return nextId
    },
    cancelFrame: (id) => void frames.delete(id),
    now: () => seconds,
    timer(ms, run) {
      const id = ++nextId
      timers.set(id, { at: seconds + ms / 1000, run })
      return () => void timers.delete(id)
    },
    pointerDown: () => window.pointerDown,
    idle() {},
  }
  // The host has no `missWait`, so late pictures are given up after the waits in `CURL_TUNING`.
  const curl = new PageCurlController(host)
  // The size before was 0 by 0, so this starts no resize pause and a test can flip at once.
  curl.pageSize = { width: 600, height: 900 }
  const pages = () => log.filter((line) => line.startsWith('page '))
  return { window, curl, log, pages }
}

let { window, curl, log, pages } = openWindow()
beforeEach(() => void ({ window, curl, log, pages } = openWindow()))

test('a flip ends typing, shows the turn, changes the page and leaves once the page is there', () => {
  curl.flip('forward')
  window.pass(0.6)
  expect(log).toEqual(['end typing', 'pictures 1', 'show'])
  window.pass(0.1)
  expect(pages()).toEqual(['page 1'])
  curl.pageShown()
  window.pass(0.08)
  expect(curl.isActive).toBe(true)
  window.pass(0.08)
  expect([curl.currentPhase, log.at(-1)]).toEqual(['idle', 'hide'])
})

test('the overlay does not wait for ever for a page', () => {
  curl.flip('backward')
  // Nobody calls `pageShown` here, so the overlay has to leave by its own time limit.
  window.pass(1.1)
  expect(curl.isActive).toBe(true)
  window.pass(0.2)
  expect([curl.isActive, pages()]).toEqual([false, ['page -1']])
})

test('pointing at a corner never ends typing, and lets the page go again', () => {
  curl.hover('forward', true)
  window.pass(0.5)
  expect([curl.currentPhase, curl.progress! > 0.03]).toEqual(['peek', true])
  curl.hover('forward', false)
  window.pass(1)
  expect(log).toEqual(['pictures 1', 'show', 'hide'])
  // Taking the lifted page in hand does.
  curl.hover('forward', true)
  curl.dragBegan('forward', makePoint(590, 890))
  // The lifted page is already the wanted turn, so `acquire` asks for no new pictures and
  // `willTurn` is the last call logged.
  expect(log.at(-1)).toBe('end typing')
})

// Without a fling the page turns from 0.45 on. A fling of 0.15 decides even against the progress,
// while 0.1 only tips close cases: 0.41 turns, 0.49 falls back.
test.each([
  [0.44, 0, false],
  [0.45, 0, true],
  [0.05, 0.15, true],
  [0.95, -0.15, false],
  [0.41, 0.1, true],
  [0.49, -0.1, false],
])('released at %s with a fling of %s, the page turns: %s', (progress, fling, turns) => {
  expect(commitsOnRelease(progress, fling)).toBe(turns)
})

test('a pull follows the pointer, and falls back or lands where it is let go', () => {
  // Both pulls share one window and the page count adds up, so the one that falls back has to come
  // first.
  for (const [x, landed] of [
    [450, 0],
    [-100, 1],
  ] as const) {
    curl.dragBegan('forward', makePoint(590, 890))
    for (let step = 1; step <= 20; step++) {
      curl.dragChanged(makePoint(590 + ((x - 590) * step) / 20, 800))
      window.pass(1 / 60)
    }
    // Held still before it is let go.
    window.pass(0.2)
    // The same point twice, 0.1 s apart, leaves no speed, so the release is judged by progress.
    curl.dragChanged(makePoint(x, 800))
    window.pass(0.1)
    curl.dragChanged(makePoint(x, 800))
    curl.dragEnded(makePoint(x, 800))
    window.pass(1.5)
    expect([pages().length, curl.isIdle]).toEqual([landed, true])
  }
})

test('a pointer or a swipe whose end got lost lets the page go by itself', () => {
  curl.dragBegan('forward', makePoint(590, 890))
  curl.dragChanged(makePoint(400, 800))
  // No `dragEnded` follows; the frame step notices the lost pointer and releases the page with no
  // fling.
  window.pointerDown = false
  window.pass(2)
  expect(curl.isIdle).toBe(true)
  curl.swipe('began', -20)
  window.pass(4)
  expect([curl.isIdle, pages()]).toEqual([true, []])
})

test.each([
  [-1.2, 1],
  [0, 0],
])(
  'a short swipe that is handled late and all at once is judged by the speed of its finger: %s turns %s',
  (speed, turned) => {
    curl.swipe('began', -12)
    curl.swipe('changed', -30)
    // The clock stands still through all three calls, so the fling must come from `speed`. The 42
    // px alone do not turn the page, as the row with 0 shows.
    curl.swipe('ended', 0, speed)
    window.pass(1.5)
    expect([pages().length, curl.isIdle]).toEqual([turned, true])
  },
)

test('a quick second flip waits, without the overlay going away in between', () => {
  for (const way of ['forward', 'forward'] as const) curl.flip(way)
  window.pass(3)
  // The second pictures are asked for after the first page change, because a step of 1 counts from
  // the page then open.
  expect(log.filter((line) => line !== 'end typing')).toEqual([
    'pictures 1',
    'show',
    'page 1',
    'pictures 1',
    'page 1',
    'hide',
  ])
})

test.each([0, 0.05, 0.2])('each of several quick flips counts, %s s apart, also while pictures are late', (apart) => {
  for (const answer of [pictures, new Promise<null>(() => {})]) {
    window.answer = answer
    log.length = 0
    for (const way of ['forward', 'forward', 'forward', 'backward', 'forward', 'forward'] as const) {
      // A flip that finds one running and one waiting lands both first. With no time between them,
      // the third lands two and the fifth two more, which leaves the last two of six open.
      curl.flip(way)
      window.pass(apart)
    }
    // What waits behind the last of them is one page, however many there were.
    expect(pages().length).toBeGreaterThanOrEqual(4)
    window.pass(3)
    expect([pages(), curl.isIdle]).toEqual([['page 1', 'page 1', 'page 1', 'page -1', 'page 1', 'page 1'], true])
  }
})

test('no flip is lost where pictures are missing, late or fail', async () => {
  window.answer = null
  curl.flip('forward', 5)
  expect(pages()).toEqual(['page 5'])
  let give: (value: Pictures | null) => void = () => {}
  window.answer = new Promise((done) => (give = done))
  curl.flip('forward')
  curl.flip('forward')
  expect(curl.currentPhase).toBe('loading')
  give(null)
  // The controller attached its handlers to this promise earlier, so they run before the test goes
  // on.
  await window.answer
  await Promise.resolve()
  expect([pages(), curl.currentPhase]).toEqual([['page 5', 'page 1', 'page 1'], 'idle'])
  // A failed picture counts as none, and since pointing decides nothing, no page changes.
  window.answer = Promise.reject(new Error('no picture'))
  curl.hover('backward', true)
  await new Promise((done) => setTimeout(done))
  expect([pages().length, curl.currentPhase]).toEqual([3, 'idle'])
})

test.each([
  ['pressed', 1, 0.15],
  ['pressed after pointing at the corner', 1, 0.15],
  ['a jump', 5, 0.32],
])('%s: a flip does not wait longer for its pictures', (how, pagesOn, seconds) => {
  window.answer = new Promise(() => {})
  if (how.includes('corner')) curl.hover('forward', true)
  // Pointing sets no time limit; the wait starts at the flip, even when that takes over a turn
  // already loading.
  window.pass(1)
  curl.flip('forward', pagesOn)
  window.pass(seconds - 0.05)
  expect(pages()).toEqual([])
  window.pass(0.1)
  expect([pages(), curl.currentPhase]).toEqual([[`page ${pagesOn}`], 'idle'])
})

test.each([
  ['far enough', -450, 0, true],
  ['thrown', -60, -1, true],
  ['only a little', -60, 0, false],
])('a finger that let go %s before the pictures came is not forgotten', async (_, way, speed, turns) => {
  const expected = turns ? ['page 1'] : []
  const swipe = () => {
    let give: (value: Pictures | null) => void = () => {}
    window.answer = new Promise((done) => (give = done))
    curl.swipe('began', way / 2)
    curl.swipe('changed', way / 2)
    expect(curl.turnsByItself).toBe(false)
    return give
  }
  swipe()
  // Nothing is tracked yet, so the release is noted on the loading turn, and `isDecided` works out
  // from the summed steps and the speed whether it turns.
  curl.swipe('ended', 0, speed)
  expect(curl.turnsByItself).toBe(turns)
  // A press on the page that is coming lands it.
  curl.finishNow()
  expect([pages(), curl.isIdle]).toEqual([expected, true])

  log.length = 0
  const give = swipe()
  give(null)
  await window.answer
  await Promise.resolve()
  window.pass(1)
  // While the finger is down, missing pictures decide nothing: the controller looks again every 50
  // ms.
  expect([pages(), curl.currentPhase]).toEqual([[], 'loading'])
  window.pointerDown = false
  curl.swipe('ended', 0, speed)
  window.pass(0.1)
  expect([pages(), curl.isIdle]).toEqual([expected, true])
})

test('a pull that began before its pictures came goes on where the pointer is by then', async () => {
  let give: (value: Pictures | null) => void = () => {}
  window.answer = new Promise((done) => (give = done))
  curl.dragBegan('forward', makePoint(590, 890))
  // Kept as the latest point of the loading turn and replayed once the pictures are there.
  curl.dragChanged(makePoint(200, 800))
  give(pictures)
  await window.answer
  await Promise.resolve()
  window.pass(0.3)
  expect([curl.currentPhase, curl.progress! > 0.25]).toEqual(['tracking', true])
})

test('a change of size, or a window that goes away, lands a decided turn and drops any other', () => {
  curl.flip('forward')
  window.pass(0.2)
  curl.pageSize = { width: 700, height: 1050 }
  expect([pages(), curl.isActive]).toEqual([['page 1'], false])
  // Within 0.25 s of a resize a flip changes the page at once, without a curl.
  curl.flip('forward')
  expect([pages().length, curl.isActive]).toEqual([2, false])
  window.pass(0.3)
  curl.dragBegan('forward', makePoint(690, 1040))
  curl.dragChanged(makePoint(100, 800))
  // However far it was pulled, a page still in hand is undecided and gets dropped.
  curl.finishNow()
  curl.flip('forward')
  window.pass(0.2)
  // Unlike `finishNow`, `reset` drops even a flip under way, so the count stays at 2.
  curl.reset()
  expect([pages().length, curl.isIdle]).toEqual([2, true])
})

test('a still page in hand costs no drawing', () => {
  curl.dragBegan('forward', makePoint(590, 890))
  curl.dragChanged(makePoint(300, 800))
  window.pass(1)
  const { draws } = window
  window.pass(1)
  // Tracking goes on frame by frame, but a draw needs the corner to move by more than `MOVED_PX`;
  // the first second lets it settle.
  expect(window.draws - draws).toBeLessThan(3)
})

/*
 * Runs real `Shelf3d` objects over a flat shelf in the page and judges them by the pixels of their
 * canvas and by the attribute on the shelf. Only the reading of planners is replaced, so the
 * number of reads tells whether covers were checked again. Other tests call the cover pictures and
 * the frame judge directly, without a shelf. The judge is handed its times and its clock as plain
 * numbers, so nothing there depends on the speed of the machine.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { rectCentre } from '../../core/base/rect.ts'
import { FirstFrames } from '../../core/book3d/decide.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import { sampleCover } from '../../paper/cover/sample-covers.ts'
import { readWeak } from '../../store/device/book3d.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry } from '../../store/testing.ts'
import { pretendDevice } from '../../ui/state/device.ts'
import { captureCoverPicture, weeklyCoverPicture } from './cover-pictures.tsx'
import { judgeBookFrame, judgeShelfFrame } from './entry-judge.ts'
import { CANVAS_MARGIN_PX } from './shelf-places.ts'
import { Shelf3d, shelfKind } from './shelf3d.ts'
import { flatCoverAt, flatShelf, force3d, nextFrames, pixelsOfCanvas } from './testing.ts'

/**
 * Entry `at` has cover `at`, which is why `books[2]` is later expected in palette colour 2.
 */
const books = Array.from({ length: 8 }, (_, at) => bookEntry(at + 1, { cover: at }))

// Both are needed: `shelfDevice` refuses a desktop before `decide` is even asked.
beforeEach(() => {
  force3d()
  pretendDevice('tablet')
})
afterEach(() => void vi.restoreAllMocks())

/**
 * The flat shelf holds all eight books, while the overlay is told only of `shown`. The second book
 * reads as null and so takes the way of the plain cover.
 */
function shelfOf(shown = books) {
  const peek = vi.spyOn(plannerStore, 'peekBook')
  peek.mockImplementation(async (id) => (id === books[1]!.id ? null : emptyPlannerData()))
  const [overlay, shelf] = [new Shelf3d(), flatShelf(books)]
  overlay.attach(shelf, shown)
  // In this order, because `drop` does nothing while a shelf is attached.
  onTestFinished(() => {
    overlay.detach(shelf)
    overlay.drop()
  })
  // Draws at once, then reads one point of a cover. The margin is added because the canvas starts
  // 8 pixels left of the parent, and the result is scaled to device pixels. An index such as 1.5
  // falls in the gap between two covers.
  const pixelAt = (index: number) => {
    overlay.scheduler.flush()
    const { x, y } = rectCentre(flatCoverAt(index))
    return pixelsOfCanvas(overlay.renderer!.stage.canvas)(
      (x + CANVAS_MARGIN_PX - shelf.scrollLeft) * devicePixelRatio,
      (y + 35) * devicePixelRatio,
    )
  }
  return { overlay, shelf, peek, pixelAt, shows: () => shelf.hasAttribute('data-shelf3d') }
}

test('books stand over the flat covers, follow the scrolling, and are not read again', async () => {
  const { overlay, shelf, peek, pixelAt, shows } = shelfOf()
  await expect.poll(shows).toBe(true)
  // The planner that cannot be read stands in the plain cover.
  expect(pixelAt(1)).toEqual([0x8f, 0xa3, 0x9a, 255].map((byte) => expect.closeTo(byte, -0.7)))
  // Four books are in sight, and the gap has alpha 0, so the page shows through.
  expect([overlay.renderer!.last.books, pixelAt(1.5)[3]]).toEqual([4, 0])
  // Covers out of sight are made too, so the reads go on to eight after the shelf is shown.
  await expect.poll(() => peek.mock.calls.length).toBe(books.length)

  shelf.scrollLeft = 350
  await nextFrames()
  expect([pixelAt(5)[3], pixelAt(5.5)[3]]).toEqual([255, 0])
  // The copied list holds the same entries, so the new pass finds their states in `checked` and
  // reads nothing.
  overlay.attach(shelf, [...books])
  await expect.poll(() => overlay.scheduler.pending).toBe(false)
  expect(peek).toHaveBeenCalledTimes(books.length)

  plannerStore.noteBookWritten(books[5]!.id, emptyPlannerData())
  await expect.poll(() => peek.mock.calls.length).toBe(books.length + 1)
})

test('a planner that comes while the covers are being made gets its cover too', async () => {
  // Four flat covers are in sight but only three books are known, and `draw` does not show the
  // shelf while one in sight has no cover. It can appear only if the second list is taken up.
  const { overlay, shelf, peek, shows } = shelfOf(books.slice(0, 3))
  await expect.poll(() => peek.mock.calls.length, { interval: 1 }).toBeGreaterThan(0)
  overlay.attach(shelf, books)
  await expect.poll(shows).toBe(true)
})

test('a cover is pictured upright and lying, with its edge in a strip', async () => {
  const free = { ext: sampleCover().ext }
  const [plain, designed, lying] = await Promise.all([
    captureCoverPicture(books[2]!, emptyPlannerData()),
    captureCoverPicture(books[2]!, free, 320),
    weeklyCoverPicture(books[2]!, free),
  ])
  const sizes = [plain, designed, lying].map((picture) => [picture!.canvas.width, picture!.canvas.height])
  expect(sizes).toEqual([
    [650, 1002],
    [325, 501],
    [488, 306],
  ])
  expect(plain!.edge).toBe(paletteColour(2).accent.toUpperCase())
  const pixel = pixelsOfCanvas(lying!.canvas)
  // Column 486 of 488 lies in the strip at the right and must repeat the colour near the left
  // edge.
  expect(pixel(10, 100)).toEqual(pixel(486, 100))
  expect(document.querySelector('[data-curl-mounts]')).toBeNull()
  expect([shelfKind('a', 'A', 'weeklySpread'), shelfKind('b', 'A', 'weekly')]).toEqual(['weekly', 'daily'])
})

test('three tilts in a row with two slow frames each mark the device; a slow shelf excuses the book', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Each tilt gets its own `FirstFrames`, and only the verdict on its last frame is returned.
  const tilt = (now: number, ...times: number[]) => {
    const frames = new FirstFrames()
    return times.map((ms) => judgeBookFrame(frames, ms, now)).at(-1)
  }
  // The `ok` in the middle breaks the row: two slow tilts on either side of it do not add up to
  // four.
  expect([tilt(0, 60, 70), tilt(0, 60, 70), tilt(0, 60, 40), tilt(0, 60, 70), tilt(0, 60, 70)].join()).toBe(
    'tooSlow,tooSlow,ok,tooSlow,tooSlow',
  )
  judgeShelfFrame(new FirstFrames(), 80, 1000)
  // 200 ms after the slow shelf frame even three slow frames are excused. At 1300 the excuse is
  // over, and this tilt is the third in the row, after the last two above.
  expect([tilt(1200, 60, 70, 80), readWeak()]).toEqual(['again', false])
  expect([tilt(1300, 60, 70), readWeak()]).toEqual(['tooSlow', true])
  expect(warn).toHaveBeenLastCalledWith('[book3d] the first 3D frames took 60 and 70 ms — the flat planner from now on')
})

// Last: a lost context holds for the rest of the page's life.
test('after a lost context the flat shelf is back, and stays', async () => {
  const { overlay, shelf, shows } = shelfOf()
  await expect.poll(shows).toBe(true)
  overlay.renderer!.stage.gl.forceContextLoss()
  await expect.poll(shows).toBe(false)
  // `attach` returns at once now, since `broken` is set, and the scroll listener is gone as well.
  overlay.attach(shelf, books)
  shelf.scrollLeft = 50
  await nextFrames(4)
  expect([shows(), overlay.renderer, document.querySelector('canvas')]).toEqual([false, null, null])
})

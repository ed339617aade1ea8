/*
 * Holds the choice between 3D and flat, the judging of first frames, the sizes of the layouts and
 * the curves of the rings to fixed results. The device cases all start from one device that passes
 * every check and override a few facts, so an answer also shows which check in `decide` comes
 * first. The sizes and ring points are compared with rounding, since they come out of
 * floating-point sums.
 */
import { expect, test } from 'vitest'
import { type Book3dFacts, decide, FirstFrames } from './decide.ts'
import { bookLayoutFor, layoutSizeCm } from './layouts.ts'
import { BOOK3D_SPEC } from './measures.ts'
import { ringArc, ringPoint, spreadRingPath } from './rings.ts'

const gpu = { webgl2: true, maxTexture: 8192, renderer: 'Some GPU' }
/**
 * Passes each check under 'auto': its textures of 8192 exceed the 4096 needed, and memory that
 * isn't reported isn't judged. It is a phone, so with `BOOK3D_ON_PHONE` false each row below would
 * answer 'phone', the first check of all.
 */
const strong: Book3dFacts = {
  flag: 'auto',
  gpu,
  powerSave: false,
  weakSeen: false,
  contextLost: false,
  device: 'phone',
}

/**
 * Rows with several facts pin the order of the checks. 'off' wins over a lost context; 'on' skips
 * power saving and earlier slow frames, but neither a lost context nor a missing GPU.
 */
const devices: [name: string, facts: Partial<Book3dFacts>, answer: string][] = [
  ['that says nothing of its memory', {}, '3D'],
  ['with little memory', { memoryGB: 2.9 }, 'lowMemory'],
  ['that draws in software', { gpu: { ...gpu, renderer: 'ANGLE (LLVMpipe)' } }, 'softwareGPU'],
  ['that is forced while it saves power', { flag: 'on', powerSave: true, weakSeen: true }, '3D'],
  ['that is forced after a lost context', { flag: 'on', contextLost: true }, 'contextLost'],
  ['that is forced without a GPU', { flag: 'on', gpu: null }, 'noWebGL2'],
  ['that is switched off', { flag: 'off', contextLost: true }, 'off'],
]
test.each(devices)('a device %s', (_, facts, answer) => {
  const decision = decide({ ...strong, ...facts })
  // A decision for 3D has no `reason`, so '3D' takes its place in the table.
  expect(decision.use3d ? '3D' : decision.reason).toBe(answer)
})

test('only two slow first frames in a row, with the GPU free, are too slow', () => {
  const frames = new FirstFrames()
  // 60 ms is over the limit of 50 and is remembered; 40 clears it. The busy 60 is not remembered,
  // so the next 60 counts as a first slow frame again and only the 70 is 'tooSlow'.
  const judged = [frames.judge(60), frames.judge(40), frames.judge(60, true), frames.judge(60), frames.judge(70)]
  expect(judged).toEqual(['again', 'ok', 'again', 'again', 'tooSlow'])
})

test('the book has the sizes and holes of the flat page', () => {
  expect(layoutSizeCm('dailySpread')[0]).toBeCloseTo(27.111)
  expect(BOOK3D_SPEC.layouts.daily.holes).toEqual({
    count: 19,
    firstCm: 1.26,
    pitchCm: 0.99225,
    insetCm: 0.1575,
    sizeCm: [0.126, 0.168],
  })
  expect(BOOK3D_SPEC.layouts.weekly.holes).toMatchObject({ count: 44, firstCm: 1.785, pitchCm: 0.43575 })
})

test('a spread with one live side is a single page on that side', () => {
  const wide = { width: 1000, height: 700 }
  expect(bookLayoutFor(wide, { verso: true, recto: true }).layout).toBe('dailySpread')
  // The gutter takes a little of the width, so a page covers about 0.4946 of it and the recto
  // starts at 1 - 0.4946 = 0.5054.
  expect(bookLayoutFor(wide, { verso: false, recto: true })).toMatchObject({
    layout: 'daily',
    unit: { x: expect.closeTo(0.5054, 3) },
    back: false,
  })
  // The verso starts at the paper's left edge and is turned, to bring its binding to the inner
  // edge.
  expect(bookLayoutFor(wide, { verso: true, recto: false })).toMatchObject({ unit: { x: 0 }, back: true })
})

test('the rings pass their reference points', () => {
  const near = (point: readonly number[]) => point.map((value) => expect.closeTo(value, 4))
  const { daily, spread } = BOOK3D_SPEC.rings.reference
  const arc = ringArc(1.7, daily.start[0])
  const angles = [arc.a0, Math.PI, 1.5 * Math.PI, arc.a1]
  expect(angles.map((angle) => ringPoint(arc, angle))).toEqual(
    [daily.start, daily.outermost, daily.lowest, daily.end].map(near),
  )
  const loop = spreadRingPath(0.85, 0.85, 40)
  // Points 0 and 40 are both the apex, so the loop closes; point 20 is half way round.
  expect([loop[0], loop[20], loop[40]]).toEqual([spread.apex, spread.bottomMiddle, spread.apex].map(near))
})

/*
 * Checks the measurements of the photo frames against worked sizes, the outline of a stamp tooth
 * by tooth, and the marks that give a paper its texture.
 */
import { expect, test } from 'vitest'
import { coverFrameGeometry, stampEdgePath } from './frames.ts'
import { textureMarks } from './texture-marks.ts'

test.each([
  ['border', 600, 400, { photo: { x: 18, y: 18, w: 564, h: 364 } }],
  ['instant', 500, 600, { photo: { x: 35, y: 35, w: 430, h: 445 }, caption: { size: 50, baseline: 557.5, x: 250 } }],
  ['stamp', 500, 600, { photo: { x: 30 }, teeth: { r: 13, nx: 15, ny: 18 } }],
  ['stamp', 60, 60, { teeth: { r: 4, nx: 6, ny: 6 } }],
  ['tape', 500, 600, { tapes: [{ x: 40, w: 160, h: 50 }, { x: 460 }] }],
])('the frame "%s" of %i × %i', (kind, w, h, geometry) =>
  expect(coverFrameGeometry(kind, w, h)).toMatchObject(geometry),
)

test('the teeth of a stamp go all round it', () => {
  // Three teeth on a side of 90 take 30 each, so the first bite of radius 4 runs from 11 to 19.
  // Four sides make twelve arcs.
  const path = stampEdgePath(90, 90, { r: 4, nx: 3, ny: 3 })
  expect(path).toMatch(/^M0 0 L11.00 0.00 A4.00 4.00 0 0 0 19.00 0.00 L30.00 0.00 .* L0.00 0.00 Z$/)
  expect(path.match(/A/g)).toHaveLength(12)
})

test('a paper has the same marks on every device', () => {
  const [fibres] = textureMarks('kraft')!
  expect(fibres?.type === 'fibre' && fibres.marks[0]!.x / 1024).toBeCloseTo(0.511587, 5)
  expect(textureMarks('constructor')).toBeNull()
})

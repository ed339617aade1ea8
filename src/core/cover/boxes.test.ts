/*
 * Checks the geometry of a cover's boxes, its picture crop, its upright title grid and its colour
 * conversion with worked numbers. Each test calls pure functions and compares whole results, so a
 * change of rounding, of limits or of tie-breaking shows up here as a different number.
 */
import { expect, test } from 'vitest'
import { angleFromPointer, type Corner, type Edge, resizeByHandle, snapBoxMove, snapLines } from './boxes.ts'
import { hexToHsv, hsvToHex } from './colours.ts'
import { panCoverCrop, WHOLE_CROP } from './layer-crop.ts'
import { coverSwatches } from './tables.ts'
import { verticalTitleGrid } from './title-layout.ts'

const box = { x: 500, y: 500, w: 200, h: 100, r: 0 }

test.each<[string, number, Corner | Edge, [number, number], boolean, number[]]>([
  ['a corner in its ratio', 0, 'br', [700, 700], true, [650, 575, 500, 250]],
  ['a corner freely', 0, 'br', [700, 700], false, [550, 575, 300, 250]],
  ['a corner across the box', 0, 'br', [0, 0], true, [460, 480, 120, 60]],
  ['an edge of a turned box', 90, 'r', [0, 700], true, [500, 550, 300, 100]],
])('dragging %s leaves the opposite side in place', (_, r, handle, [x, y], keepRatio, expected) => {
  // In the first case the pointer asks for 300 by 250. The larger factor, 2.5, gives 500 by 250,
  // and the centre moves by half the growth to 650, 575.
  const next = resizeByHandle({ ...box, r }, handle, { x, y }, keepRatio)
  expect([next.x, next.y, next.w, next.h]).toEqual(expected)
})

test('an angle snaps to the square ones, or to steps', () => {
  const at = (degrees: number, inSteps = false) =>
    angleFromPointer(
      { x: 0, y: 0 },
      { x: Math.sin((degrees * Math.PI) / 180), y: -Math.cos((degrees * Math.PI) / 180) },
      inSteps,
    )
  expect([at(3), at(6), at(93), at(-178), at(22, true), at(23, true)]).toEqual([0, 6, 90, 180, 15, 30])
})

test('of two lines that are equally near, the centre takes its own', () => {
  const lines = snapLines([{ ...box, x: 438.5, y: 50, h: 60 }])
  // The centre is 5 from 638.5 and the left edge, at 543.5, is 5 from 538.5. Moving by -5 gives
  // 638.5, which rounds to 639, while `gx` keeps the line unrounded.
  expect(snapBoxMove({ ...box, x: 643.5 }, lines, 12)).toEqual({ x: 639, y: 500, gx: 638.5, gy: null })
})

test('a picture follows the drag up to its edge', () => {
  const pan = (x: number) => panCoverCrop({ w: 4000, h: 3000 }, { w: 1000, h: 1000 }, WHOLE_CROP, { x, y: 50 })
  // At the frame's height the picture is 1333 wide, so 100 is 75 thousandths of it.
  expect([pan(100), pan(9000)]).toEqual([425, 375].map((x) => ({ x, y: 500, z: 1000 })))
})

test('columns run from the right to the left', () => {
  const { glyphs, w, h } = verticalTitleGrid('가나다', 100, 250)
  expect([w, h, ...glyphs.map(({ g, x, y }) => `${g} ${x} ${y}`)]).toEqual([
    225,
    200,
    '가 175 50',
    '나 175 150',
    '다 50 50',
  ])
})

test('the picker gives back the colour that it was opened with', () => {
  expect(coverSwatches.map((colour) => hsvToHex(hexToHsv(colour)))).toEqual(coverSwatches)
})

/*
 * Checks ring holes, page fitting, the place of the palette, caption buttons and colours against
 * worked numbers. Several tests show a page at half size, so their pixels are half the design
 * units, rounded up where strips need whole pixels. The ring, fitting and palette tests share
 * `half` and none of them changes it.
 */
import { expect, test } from 'vitest'
import { hexAlpha, hexWithAlpha, paletteColour } from './colours.ts'
import {
  captionLayout,
  captionLayoutFull,
  dragBandHeight,
  paletteHandleRect,
  placePaletteBeside,
} from '../window/palette-edge.ts'
import { RING_HOLES, ringHolesFor, ringStripRect, ringStripWidths } from './rings.ts'
import { fitPage, pageLetterboxed } from './sizes.ts'

/**
 * A daily page at scale 0.5, from 1277 × 2000; its offset from the origin makes a lost `x` or `y`
 * visible.
 */
const half = { x: 100, y: 50, width: 638.5, height: 1000 }

test('holes lie along the bound edge, mirrored on the back', () => {
  const [daily, weekly] = [RING_HOLES.holes('daily'), RING_HOLES.holes('weekly')]
  // (1890 − 120) / 94.5 is 18.7, so 18 steps and 19 holes; (1965 − 170) / 41.5 is 43.3, so 44
  // holes.
  expect([daily.length, weekly.length]).toEqual([19, 44])
  expect([daily[0], weekly[0]]).toMatchObject([
    { x: 9, y: 112 },
    { x: 162, y: 9 },
  ])
  expect(ringHolesFor('daily', 'verso')[0]!.x).toBe(1277 - 9 - 12)
  expect(ringHolesFor('weekly', 'verso')[0]!.y).toBe(1277 - 9 - 12)
})

test('ring strips take whole pixels, without one more for rounding noise', () => {
  expect(ringStripWidths('daily', 638.5)).toEqual({ u: 0.5, outside: 19, inside: 18 })
  // 38 × (21 / 38) can come out a hair above 21 in floating point, and rounding up without a
  // tolerance would then give 22.
  expect(ringStripWidths('daily', (1277 * 21) / 38).outside).toBe(21)
  expect(ringStripRect(half, 'daily')).toEqual({ x: 81, y: 50, width: 37, height: 1000 })
})

test('a page is centred in its window', () => {
  const room = { x: 0, y: 0, width: 1000, height: 1000 }
  expect(fitPage('daily', room)).toEqual({ x: 180.75, y: 0, width: 638.5, height: 1000, scale: 0.5 })
  expect([pageLetterboxed(room, 'daily'), pageLetterboxed(half, 'daily')]).toEqual([true, false])
})

test('the palette stands clear of the rings, changes sides for want of room, or is pushed in', () => {
  const size = { width: 90, height: 560 }
  const area = { x: 0, y: 0, width: 1920, height: 1080 }
  const place = (x: number, side: 'left' | 'right', flip?: boolean) =>
    placePaletteBeside(size, { ...half, x }, area, side, 'daily', flip)
  expect(place(600, 'left')).toMatchObject({ side: 'left', frame: { x: 600 - 33 - 90, y: 270 } })
  // The page ends at 1888.5 and leaves 31.5 pixels before 1920, too few for a palette 90 wide.
  // With `flip` false it keeps its side and is pushed back to 1920 − 90 = 1830.
  expect(place(1250, 'right')).toMatchObject({ side: 'left', frame: { x: 1127 } })
  expect(place(1250, 'right', false)).toMatchObject({ side: 'right', frame: { x: 1830 } })
  expect(paletteHandleRect({ x: 10, y: 20, ...size }, 'left')).toEqual({ x: 62, y: 236, width: 38, height: 128 })
  expect(paletteHandleRect({ x: 0, y: 20, ...size }, 'right')).toEqual({ x: 0, y: 236, width: 38, height: 128 })
})

test('caption buttons fit beside the first ring', () => {
  expect(captionLayout('daily', 0.5)).toMatchObject({ height: 24, button: 30, glyph: 10, width: 94 })
  expect(captionLayoutFull('daily', 0.5)).toMatchObject({ count: 5, width: 164 })
  expect(captionLayoutFull('weekly', 0.5)).toMatchObject({ count: 3, button: 22, height: 22, width: 70 })
  expect([dragBandHeight('monthly', 0.1), dragBandHeight('monthly', 1)]).toEqual([10, 24])
})

test('colours of any origin become a colour of the paper', () => {
  // 9.7 is cut to 9 and then held to the last id, 8; NaN falls back to 0.
  expect([paletteColour(9.7).id, paletteColour(-1).id, paletteColour(Number.NaN).id]).toEqual([8, 0, 0])
  expect(hexWithAlpha('#3A86D4', 0.5)).toBe('rgba(58, 134, 212, 0.5)')
  expect([hexAlpha('FF8800', 0.5), hexAlpha('FF8800')]).toEqual(['rgba(255,136,0,0.5)', '#FF8800'])
  // Text that isn't six hex digits is read as black, so none of it reaches the CSS value.
  expect(hexWithAlpha('red;}', 1)).toBe('rgba(0, 0, 0, 1)')
})

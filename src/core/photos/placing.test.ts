/*
 * Checks photo placement and crop geometry on real numbers, with no stored data or drawing. The
 * zone comes from the layout of a diary page, and one level box, reaching from 400 to 800 across
 * and 750 to 1050 down, serves the placing and resizing cases. The crop cases chain: each zoomed
 * crop is fed into the next call, so an early failure makes later ones fail too.
 */
import { expect, test } from 'vitest'
import { rectXYWH } from '../base/rect.ts'
import { diaryPageLayout } from '../diary/layout.ts'
import { defaultPhotoCrop, zoomCrop } from './crop.ts'
import { avoidTextBoxes, clampPhotoToZone, pinched, placeForPhoto, resizedByCorner, turnedTowards } from './placing.ts'
import type { PhotoBox } from './record.ts'
import { cropWithin, draggedCropBox, toggleCropZoom, zoomCropAbout } from './stage.ts'

const { zone } = diaryPageLayout(1, false)
const box = { x: 600, y: 900, w: 400, h: 300, r: 0 }

test('a photo is shrunk into its zone, and moved off text boxes: down, else up, else not at all', () => {
  // The height decides: 1360 / 1752 is about 0.776, and 1171 times that is floored to 908. The
  // centre then moves down until the top fits.
  expect(clampPhotoToZone({ ...box, w: 1171, h: 1752 }, zone)).toEqual({ x: 600, y: 1036, w: 908, h: 1360, r: 0 })
  const beside = (y0: number, y1: number) => avoidTextBoxes(box, [{ x0: 0, x1: 1277, y0, y1 }], zone).y
  // Touching at 750 is no overlap. Steps are 40, so clearing 930 takes five of them, to 1100.
  expect([beside(400, 750), beside(850, 930), beside(850, 1700), beside(400, 1700)]).toEqual([900, 1100, 700, 900])
})

test.each([
  ['the middle', undefined],
  ['the upper left corner', { x: 0, y: 0 }],
  ['the lower left corner', { x: 60, y: 1700 }],
  ['the lower right corner', { x: 1270, y: 1700 }],
])('of four photos that are stuck at %s something of each can be seen', (_, at) => {
  for (const aspects of [Array(4).fill(4 / 3), [16 / 9, 1, 3 / 4, 4 / 3]] as number[][]) {
    const there: PhotoBox[] = []
    for (const aspect of aspects) there.push(placeForPhoto('print', aspect, { zone, textBoxes: [], there }, at))
    // Left and top are negated, so on all four sides a larger number reaches further out, and a
    // plain difference tells how far one photo sticks out.
    const edges = ({ x, y, w, h }: PhotoBox) => [w / 2 - x, w / 2 + x, h / 2 - y, h / 2 + y]
    const shownOf = (under: PhotoBox, over: PhotoBox) =>
      Math.max(...edges(under).map((edge, side) => edge - edges(over)[side]!))
    const shown = there.flatMap((over, index) => there.slice(0, index).map((under) => shownOf(under, over)))
    expect(Math.min(...shown)).toBeGreaterThanOrEqual(15)
  }
})

test('a corner sizes about the opposite one; a turn is level when nearly so, and never steep', () => {
  expect(resizedByCorner(box, [1, 1], { x: 800, y: 1050 }, { x: 1000, y: 1200 })).toEqual({
    x: 700,
    y: 975,
    w: 600,
    h: 450,
    r: 0,
  })
  expect([5, 40, -300].map((across) => turnedTowards(box, { x: 600 + across, y: 600 }).r)).toEqual([0, 8, -15])
  // Across the angle at which a direction jumps from 180° to -180°.
  const [middle, above, below] = [
    { x: 0, y: 0 },
    { x: -100, y: 5 },
    { x: -200, y: -10 },
  ]
  // 177.1° to -177.1° must count as about 6° onwards, not 354° back.
  expect(pinched(box, [middle, above], [middle, below])).toMatchObject({ w: 800, r: 6 })
})

test('on the stage a zoom keeps its point, also at the limit, and a handle cuts what it encloses', () => {
  const [whole, shown, corner] = [defaultPhotoCrop(1000, 500), rectXYWH(40, 100, 400, 200), { x: 140, y: 150 }]
  const near = zoomCropAbout(whole, 2, shown, corner, 1000, 500)
  // 100 pixels left of the middle, at 5000 / 400 units each, shift x by 1250.
  expect(near).toMatchObject({ x: 3750, y: 1875, w: 5000 })
  expect([toggleCropZoom(whole, shown, corner, 1000, 500), toggleCropZoom(near, shown, corner, 1000, 500)]).toEqual([
    near,
    whole,
  ])
  const nearest = zoomCrop(whole, 9, 1000, 500)
  expect(zoomCropAbout(nearest, 2, shown, corner, 1000, 500)).toEqual(nearest)
  const dragged = draggedCropBox(shown, [-1, -1], { x: 200, y: 10 }, { width: 480, height: 400 }, true)
  expect(cropWithin(whole, shown, dragged, 1000, 500)).toMatchObject({ x: 7500, y: 3750, w: 5000, h: 2500 })
})

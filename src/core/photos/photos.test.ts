/*
 * Checks the reading of stored photos, the editing of crops and the measures of frames. Stored
 * photos are tested as small changes to one good record. Crops are judged mostly through
 * cropMatrix, by where points of the picture land in the box, and a long random run looks for
 * combinations that the fixed cases miss. Frames are compared with worked numbers.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import * as crops from './crop.ts'
import { frameGeometry, photoFrameFit } from './frames.ts'
import { CROP_ASPECTS, parseDiaryPhoto, type PhotoCrop } from './record.ts'

const { cropMatrix, defaultPhotoCrop, flipCrop, normaliseCrop, rotateCropQuarter, setCropAspect, tiltCrop } = crops
const loc = { at: 'i:A', pg: 'i', x: 600, y: 900 }
const stored = { loc, w: 480, h: 354, img: 'a'.repeat(27), cr: { x: 5000, y: 3750, w: 10_000, h: 7500 }, fr: 'print' }

/**
 * A null reading means that the whole record is refused; an object names only the members to
 * compare. The long caption shows two rules at once: its line break becomes one space, and the
 * text is cut to 24 characters.
 */
const readings: [name: string, change: object, read: object | null][] = [
  ['on a third part', { loc: { ...loc, pg: 'i3' } }, null],
  ['between two units', { loc: { ...loc, x: 1.5 } }, null],
  ['without width', { w: 0 }, null],
  ['with a picture in capitals', { img: 'A'.repeat(27) }, null],
  ['in an unknown frame', { fr: 'constructor', ft: 'black' }, { fr: 'basic', tone: null }],
  ['too wide and too steep', { w: 2000, r: 40 }, { w: 1171, r: 15 }],
  ['with a long caption', { fr: 'instant', cap: `a\r\n${'글'.repeat(30)}` }, { cap: `a ${'글'.repeat(22)}` }],
  ['with a wild crop', { cr: { ...stored.cr, q: -1, a: 600, ar: '2:1' } }, { cr: { q: 3, a: 450, ar: 'free' } }],
  ['with a crop without height', { cr: { ...stored.cr, h: 0 } }, { cr: null }],
]
// The wrapping object lets toMatchObject compare a reading that is null.
test.each(readings)('a stored photo %s', (_, change, read) =>
  expect({ read: parseDiaryPhoto({ ...stored, ...change }) }).toMatchObject({ read }),
)

test('a crop is at least a quarter of the picture, and at least 80 pixels', () => {
  const tiny = { ...defaultPhotoCrop(4000, 3000), w: 100, h: 100 }
  // 80 pixels are 200 units of a picture 4000 wide, so the quarter of 2500 wins. At a width of 200
  // they are 4000 units and win themselves.
  expect([normaliseCrop(tiny, 4000, 3000).w, normaliseCrop(tiny, 200, 150).w]).toEqual([2500, 4000])
  // The picture is only about 0.15 units high, and a side never falls below 1.
  expect(defaultPhotoCrop(65_535, 1).h).toBe(1)
  expect([5, 6, 700].map((tenths) => tiltCrop(tiny, tenths, 4000, 3000).a)).toEqual([0, 6, 450])
})

test('a turn brings the right edge to the top, mirrored or not; four turns and two flips change nothing', () => {
  const whole = defaultPhotoCrop(400, 300)
  const heightOf = (crop: PhotoCrop, x: number) => {
    const [, b, , d, , f] = cropMatrix(crop, 400, 300, 300, 400)
    // Adding 0 turns -0 into 0, which toBe tells apart.
    return Math.round(b * x + d * 150 + f) + 0
  }
  expect(heightOf(rotateCropQuarter(whole, 400, 300), 400)).toBe(0)
  // In the mirrored picture the edge seen at the right is the one at x = 0.
  expect(heightOf(rotateCropQuarter(flipCrop(whole, 400, 300), 400, 300), 0)).toBe(0)
  const wide = setCropAspect(whole, '16:9', 400, 300)
  expect(rotateCropQuarter(wide, 400, 300).ar).toBe('9:16')
  expect([0, 1, 2, 3].reduce((crop) => rotateCropQuarter(crop, 400, 300), wide)).toEqual(wide)
  expect(flipCrop(flipCrop(wide, 400, 300), 400, 300)).toEqual(wide)
})

test('whatever is done to a crop, the picture covers its box', () => {
  // The seed differs on each run, so the failure message carries it for repeating the run.
  const seed = Date.now()
  const next = mulberry32(seed)
  const within = (most: number) => (next() * 2 - 1) * most
  const [W, H] = [100 + Math.floor(next() * 980), 100 + Math.floor(next() * 980)]
  // Some amounts go past the limits on purpose, such as tilts up to 500 where 450 is the most.
  const changes: ((crop: PhotoCrop) => PhotoCrop)[] = [
    (crop) => rotateCropQuarter(crop, W, H),
    (crop) => flipCrop(crop, W, H),
    (crop) => tiltCrop(crop, within(500), W, H),
    (crop) => crops.panCrop(crop, within(6000), within(6000), W, H),
    (crop) => crops.zoomCrop(crop, 2 ** within(2), W, H),
    (crop) => setCropAspect(crop, CROP_ASPECTS[Math.floor(next() * 7)]!, W, H),
  ]
  for (let step = 0, crop = defaultPhotoCrop(W, H); step < 500; step++) {
    crop = changes[Math.floor(next() * changes.length)]!(crop)
    // A box of the crop's own size makes one box unit equal one crop unit.
    const [a, b, c, d, e, f] = cropMatrix(crop, W, H, crop.w, crop.h)
    for (const u of [-e, crop.w - e])
      for (const v of [-f, crop.h - f]) {
        // Solves the matrix backwards, from a corner of the box to the picture's pixels.
        const [x, y] = [(d * u - c * v) / (a * d - b * c), (a * v - b * u) / (a * d - b * c)]
        // Crops are held in whole units, at most about 0.11 pixels here, so a corner may stick out
        // by a trace.
        expect(Math.min(x, y, W - x, H - y), `seed ${seed}`).toBeGreaterThan(-0.2)
      }
  }
})

test('a frame is built round its window', () => {
  expect(frameGeometry('print', 480, 1.5)).toMatchObject({
    window: { x: 21.6, y: 21.6, w: 436.8, h: 291.2 },
    h: 353.6,
    hInt: 354,
  })
  expect(frameGeometry('instant', 480, 1)).toMatchObject({ h: 566.4, caption: { size: 35, baseline: 521.05 } })
  // The moulded frame has no mint, so it falls back to wood.
  expect(frameGeometry('frame', 480, 1, 'mint').tone).toBe('wood')
  const stub = (day: string) => frameGeometry('ticket', 480, 1, null, { day, weekday: 'THU' }).stub!.lines
  expect([stub('2026-03-05').map(({ text }) => text), stub('2026-3-5')]).toEqual([['2026', '03.05', 'THU'], []])
  // For the ticket, 480 / 0.65 is 738.46.
  expect([photoFrameFit('ticket', 2, 480), photoFrameFit('print', 0.5, 480)]).toEqual([738, 264])
})

/*
 * Checks the standard cover from its stored records to what is drawn: the title, the art, the one
 * photo with its crop and compression, the suggested colour and the items lying on top. Edits run
 * inside `produce` on a small planner, and the tests then look at the records left in its
 * extension bag. Several of them expect a record to be absent or an object to be the very same,
 * since defaults are not stored and an edit without effect must not make a new planner.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { ExtBag, PlannerData } from '../records/types.ts'
import { coverDecorations, coverDesignOf, setCoverDesignIn, type CoverTitleChange } from './design.ts'
import {
  averageColour,
  centredSquareCrop,
  clampCoverCrop,
  clearCoverPhotoIn,
  compressCoverPhoto,
  coverPhotoOf,
  cropImageStyle,
  fitLongSide,
  nearestCoverColourOf,
  setCoverCropIn,
  setCoverPhotoIn,
} from './photo.ts'

const planner = (ext: ExtBag = {}): PlannerData => ({ ...emptyPlannerData(), ext })
const photo = { id: 'a1', mime: 'image/jpeg', w: 4000, h: 3000, b64: 'AA==' }

/**
 * An `after` of undefined means that the whole title record is gone, not that it is empty.
 */
const titles: [name: string, stored: object | null, change: CoverTitleChange, after: object | undefined][] = [
  ['a size beyond the limits', null, { size: 150 }, { size: 140 }],
  ['the default alone', { size: 120 }, { size: 100 }, undefined],
  ['a subtitle of two lines', null, { sub: '  봄\n 학기 ' }, { sub: '봄  학기' }],
  ['a subtitle of blanks', { sub: '봄', pos: 'top' }, { sub: '  ' }, { pos: 'top' }],
  ['another field beside one of a later version', { glow: 1 }, { pos: 'top' }, { glow: 1, pos: 'top' }],
]
test.each(titles)('a title keeps only what differs: %s', (_, stored, change, after) => {
  const before = planner(stored ? { cover: { title: { ...stored } } } : {})
  // The two blanks in the third result come from the line break, which becomes a blank, and the
  // blank that already followed it.
  expect(produce(before, (data) => setCoverDesignIn(data, change)).ext.cover?.title).toEqual(after)
})

test('what a file holds is read with its defaults', () => {
  const look = { look: { kind: 'photo', photo: 'a1', crop: { x: -1, y: 0, s: 10 } } }
  // 99.5 is no whole number and 100 is above the highest tag number, 99, so both fall back to
  // their defaults. Only a stored `false` hides the period, so 0 reads as true.
  const { art, title } = coverDesignOf(planner({ cover: { look, title: { size: 99.5, no: 100, period: 0 } } }))
  expect(art).toEqual({ kind: 'photo', photo: 'a1', crop: null })
  expect(title).toMatchObject({ size: 100, no: 1, period: true, card: 'label', sub: null })
})

test('a cover has one photo, which goes with another art unless a free cover shows it', () => {
  const first = produce(planner(), (data) => setCoverPhotoIn(data, photo))
  const second = produce(first, (data) => setCoverPhotoIn(data, { ...photo, id: 'b2' }, { x: 0, y: 0, s: 500 }))
  expect(Object.keys(second.ext.photo!)).toEqual(['b2'])
  expect(coverPhotoOf(second)?.crop).toEqual({ x: 0, y: 0, s: 500 })
  // Setting the crop that is already stored has to return the same object, hence `toBe`.
  expect(produce(second, (data) => void setCoverCropIn(data, { x: 0, y: 0, s: 500 }))).toBe(second)

  const coloured = produce(second, (data) => setCoverDesignIn(data, { art: 'color' }))
  expect([coverPhotoOf(coloured), coloured.ext.photo]).toEqual([null, undefined])
  // The free cover's background names the same picture, so choosing a plain colour must leave the
  // photo record in place.
  const free = planner({ ...second.ext, cover: { ...second.ext.cover, bg: { bg: { kind: 'image', img: 'b2' } } } })
  expect(produce(free, (data) => setCoverDesignIn(data, { art: 'color' })).ext.photo).toEqual(free.ext.photo)

  let cleared = false
  // The record lacks nearly every field of a photo, and clearing must still find and remove it.
  produce(planner({ photo: { old: { mime: 'x' } } }), (data) => void (cleared = clearCoverPhotoIn(data)))
  expect(cleared).toBe(true)
})

test('crops stay within their picture and fill their frame', () => {
  // The long side is brought down to 1200 but never enlarged. For 3000 by 1 the short side would
  // be 0.4, and it is kept at 1.
  expect([fitLongSide(4000, 3000), fitLongSide(1000, 1), fitLongSide(3000, 1)]).toEqual([
    { w: 1200, h: 900 },
    { w: 1000, h: 1 },
    { w: 1200, h: 1 },
  ])
  expect(centredSquareCrop(4000, 3000)).toEqual({ x: 125, y: 0, s: 750 })
  // Crops count in thousandths of the picture's width. A square of 900 would be 3600 high in a
  // picture of 3000, so it shrinks to 750, which leaves x at most 250 and y only 0.
  expect(clampCoverCrop({ x: 900, y: 900, s: 900 }, 4000, 3000)).toEqual({ x: 250, y: 0, s: 750 })
  // The centred square is half the picture's width, so the picture is drawn 200 wide to fill 100.
  // The surplus height of 50 is split evenly above and below.
  expect(cropImageStyle(null, 400, 200, { width: 100, height: 50 })).toEqual({
    width: 200,
    height: 100,
    left: -50,
    top: -25,
  })
})

test('a photo is compressed until it is small enough, or refused', async () => {
  const sized = (sizes: readonly number[]) => {
    let at = 0
    return compressCoverPhoto(async () => new Uint8Array(sizes[at++]!))
  }
  expect(await sized([400_000, 300_000])).toMatchObject({ ok: true, quality: 0.74 })
  // The fifth and last try accepts a larger file than the earlier ones, so 599,999 bytes pass here
  // although 400,000 were too many at first.
  expect(await sized([7e5, 7e5, 7e5, 7e5, 599_999])).toMatchObject({ ok: true, quality: 0.5 })
  expect(await sized([7e5, 7e5, 7e5, 7e5, 600_001])).toEqual({ ok: false, reason: 'tooBig' })
})

test('a picture suggests the cover colour that is nearest', () => {
  // The mean red of 10.5 rounds up to 11. Transparency carries no weight, and the trailing 9 is an
  // incomplete pixel that is skipped.
  expect(averageColour([10, 20, 30, 255, 11, 20, 30, 0, 9])).toEqual([11, 20, 30])
  expect([nearestCoverColourOf([40, 60, 120]), nearestCoverColourOf([210, 212, 208])]).toEqual([5, 8])
})

test('pads and stickers of the cover stand in the order of their stack', () => {
  const loc = { at: 'cover', on: 'page', pg: 'c', x: 1, y: 2 }
  const found = coverDecorations(
    planner({
      'pad-2026-03': { P1: { loc, sz: 's', look: 'base/mint', text: '', t: '2' }, P2: { loc: { at: 'd:2026-03-01' } } },
      'deco-2026-03': { D1: { loc, k: 'base/star', t: '1' }, D2: { loc: { at: 'cover' }, k: 'base/star' } },
    }),
  )
  // P2 lies on a day and D2 has no coordinates, so neither is listed. The sticker comes first
  // because its `t` is lower, although pads are collected before stickers.
  expect(found.map(({ id }) => id)).toEqual(['D1', 'P1'])
})

/*
 * Runs lists of cover operations over a small book and checks three things: the records stored,
 * the result of the last operation, and the model read back. `edited` applies the operations one
 * after the other with a fixed time and with ids that count up from L0, so the expected records
 * can be written out in full. The cases cover the classic look kept beside a free design, refused
 * edits, stacking, layouts, defaults and the pictures behind the layers.
 */
import { expect, test } from 'vitest'
import { extEntries } from '../records/ext-bag.ts'
import type { ExtBag } from '../records/types.ts'
import { coverDecorations } from './design.ts'
import { applyCoverEdit, type CoverOperation } from './edit.ts'
import { PARTNER_COVER, staleCoverImages } from './images.ts'
import { templateCoverDesign } from './template-covers.ts'
import { type CoverBook, coverImageBytes, coverLayers, readCoverModel } from './model.ts'

const now = '2026-03-01T09:00:00Z'
/**
 * The id repeats the number 27 times, so for a single digit its first character tells the pictures
 * apart. Four base64 characters hold three bytes, which is the 3 that the byte count expects.
 */
const image = (n: number, w = 4000, h = 3000) => ({ id: String(n).repeat(27), mime: 'image/jpeg', w, h, b64: 'AAAA' })
const photos = (count: number): CoverOperation[] =>
  Array.from({ length: count }, (_, n) => ({ addPhoto: { image: image(n) } }))

/**
 * Only the last operation's result comes back, and "same" if there are none. The counter moves
 * only when an id is asked for, so a refused operation uses none up.
 */
function edited(operations: readonly CoverOperation[], ext: ExtBag = {}) {
  let made = 0
  const start = { book: { name: 'Mine', cover: 3, ext } as CoverBook, result: 'same' }
  const { book, result } = operations.reduce(
    (last, operation) => applyCoverEdit(last.book, operation, { now, newId: () => `L${made++}` }),
    start,
  )
  return { book, result, model: readCoverModel(book), stored: book.ext.cover }
}

test.each<[string, CoverOperation, string]>([
  ['a card, a size and a handwriting', { title: { card: 'tape', size: 140, font: 'cute' } }, 'classic'],
  ['a fixed position', { titlePos: 'top' }, 'classic'],
  ['a colour', { title: { col: 'E0474C' } }, 'free'],
  ['an angle', { title: { r: 5 } }, 'free'],
  ['a printed font', { title: { font: 'serif' } }, 'free'],
  ['a large size', { title: { size: 145 } }, 'free'],
  ['no wordmark', { lay: { mark: false } }, 'free'],
])('with %s the standard face is kept only if it can show that', (_, operation, mode) => {
  expect(edited([operation]).model.mode).toBe(mode)
})

test('a background is written with its classic look, and gives way to a look that is set later', () => {
  // The colour comes back in capitals, `cc` is the cover number 3 of the starting book, and `of`
  // is the key of the look written in the same step.
  const { stored, model } = edited([{ setBg: { kind: 'pattern', pt: 'base/grid', c: 'fff6e5', ink: '34333A' } }])
  expect(stored).toEqual({
    look: { look: { kind: 'pattern', pt: 'base/grid', by: 'v2' } },
    bg: { bg: { kind: 'pattern', pt: 'base/grid', c: 'FFF6E5', ink: '34333A', cc: 3, of: '+pattern:base/grid' } },
  })
  expect(model).toMatchObject({ mode: 'free', fallback: null })
  // With another look in place, the key in `of` no longer matches it, so the stored background is
  // passed over although it is still there.
  expect(edited([], { cover: { ...stored, look: { look: { kind: 'color' } } } }).model).toMatchObject({
    mode: 'classic',
    fallback: 'look',
  })
  expect(edited([{ setBg: { kind: 'image', image: image(1, 3000, 4000) } }]).stored!.look).toMatchObject({
    look: { crop: { x: 56, y: 181, s: 639 } },
  })
})

test('the built-in picture can be placed without being written into the planner', () => {
  // Only the id is in the book. Placing the picture must leave "cover" as the single namespace,
  // with no picture bytes stored.
  const ext = { cover: { bg: { bg: { kind: 'image', img: PARTNER_COVER.id } } } }
  const { book, model } = edited([{ bgCrop: { x: 400, y: 500, z: 2000 } }], ext)
  expect([Object.keys(book.ext), coverImageBytes(book), model.background]).toMatchObject([
    ['cover'],
    0,
    { crop: { z: 2000 } },
  ])
})

test('what cannot be read, and members of later versions, stay through edits of something else', () => {
  // An unknown kind of background, an unknown kind of layer, and a photo whose height is a string.
  const odd = {
    bg: { bg: { kind: 'video' } },
    x: { k: 'shape', img: image(7).id },
    y: { k: 'photo', box: { x: 1, y: 1, w: 99, h: '9' } },
  }
  const text = { k: 'text', text: 'a', later: 1, box: { x: 1, y: 1, w: 99, r: 0, skew: 2 } }
  const { stored, model } = edited(
    [...photos(2), { template: 'three' }, { setBox: { id: 'z', box: { x: 5000 } } }, { front: 'z' }],
    { cover: { ...odd, z: text } },
  )
  // 5000 is brought back to 1277, while `skew` inside the box and `later` beside it survive,
  // because an edit merges into the stored record.
  expect(stored).toMatchObject({ ...odd, z: { ...text, box: { ...text.box, x: 1277 } } })
  // The three are the two added photos and the empty slot that the layout made. The unreadable "y"
  // is not counted.
  expect([model.fallback, model.photos.length]).toEqual(['unknown', 3])
})

/**
 * None of these is a layer that can be read, yet each takes up one of the records a cover may
 * have.
 */
const unreadable = { cover: Object.fromEntries(Array.from({ length: 21 }, (_, n) => [`U${n}`, { k: 'shape' }])) }
const words: CoverOperation = { addText: { text: 'a' } }

// The last operation of each list is the one that must change nothing. Those before it only
// prepare the book.
test.each<[string, CoverOperation[], string, ExtBag?]>([
  ['a ninth photo', photos(9), 'photos'],
  ['a copy of one of six texts', [...Array<CoverOperation>(6).fill(words), { duplicate: 'L0' }], 'texts'],
  ['a text on a cover that is beyond its limit', [words], 'items', unreadable],
  ['a text of blanks', [{ addText: { text: ' \n ' } }], 'empty'],
  ['a crop of a text', [words, { crop: { id: 'L0', crop: { x: 1, y: 1, z: 2000 } } }], 'missing'],
  ['the topmost layer to the front', [words, { front: 'L0' }], 'same'],
  ['a title as it is', [{ title: { size: 80 } }, { title: { size: 80 } }], 'same'],
])('%s changes nothing', (_, operations, result, ext) => {
  // The book must equal the one that all operations but the last produce.
  expect(edited(operations, ext)).toMatchObject({ result, book: edited(operations.slice(0, -1), ext).book })
})

test('a layout takes the photos from the bottom up, and makes empty slots of the rest', () => {
  // Bringing L0 to the front puts it above L1 and the title, so the layout starts with L1. Two
  // photos for four slots leave L2 and L3 empty.
  const { model } = edited([...photos(2), { front: 'L0' }, { template: 'strip' }])
  expect(model.photos.map(({ id, img, box, fr }) => [id, img?.[0] ?? null, box.y, fr])).toEqual([
    ['L1', '1', 400, 'border'],
    ['L0', '0', 808, 'border'],
    ['L2', null, 1216, 'border'],
    ['L3', null, 1624, 'border'],
  ])
  expect(model.title).toMatchObject({ vt: true, xy: { x: 960, y: 1012 } })
  expect(coverLayers(model, []).map(({ id }) => id)).toEqual(['L1', 'title', 'L0', 'L2', 'L3'])
  // One photo in a larger layout leaves empty slots, which L0 is then lifted above. Unless those
  // went first, the single slot of the next layout would fall to an empty one at the bottom.
  const fewer = edited([...photos(1), { template: 'scatter' }, { front: 'L0' }, { template: 'one' }]).model
  expect(fewer.photos.map(({ id }) => id)).toEqual(['L0'])
})

test('a new text lies above the stickers and pads', () => {
  const star = { loc: { at: 'cover', on: 'page', pg: 'c', x: 600, y: 900 }, k: 'base/star', z: 28 }
  const { stored } = edited([{ addText: { text: 'a' } }], { 'deco-2026-03': { star } })
  expect(stored!.L0).toMatchObject({ z: 29 })
})

test('defaults are not stored', () => {
  // Each change is taken back by a later one. The title's record must then go completely, its time
  // included.
  const back = edited([
    { titleMove: { x: 1, y: 1 } },
    { title: { col: '112233' } },
    { titlePos: 'mid' },
    { title: { col: '34333a' } },
  ])
  expect(back.book.ext).toEqual({})
  // Setting a text to size 72 and a null font removes both fields, whereas `vt` stays because it
  // was not mentioned. The text lies at -499, one above the title, the only other layer.
  const { stored } = edited([
    { addText: { text: 'a', fs: 80, font: 'cute', vt: true } },
    { editText: { id: 'L0', fs: 72, font: null } },
  ])
  expect(stored).toEqual({
    L0: { k: 'text', text: 'a', vt: true, box: { x: 641, y: 1500, w: 640, r: 0 }, z: -499, t: now },
  })
})

test('a copy lies beside its original, also in the corner of the cover', () => {
  // At 1277 there is no room for a shift of 30 to the right, so the copy goes up and to the left.
  const { stored } = edited([words, { setBox: { id: 'L0', box: { x: 1277, y: 2000 } } }, { duplicate: 'L0' }])
  expect(stored!.L1).toMatchObject({ box: { x: 1247, y: 1970 } })
})

test('a picture counts once, and is stale only a day after nothing shows it', () => {
  // L0 and its copy L2 share one picture, which counts as three bytes. The picture of L1 is shown
  // by nothing once that layer is removed: it is not yet stale after 23 hours but is after 25.
  const { book } = edited([...photos(2), { duplicate: 'L0' }, { remove: 'L1' }])
  expect([coverImageBytes(book), coverImageBytes(book, { slot: 'L0' })]).toEqual([3, 3])
  expect([23, 25].map((hours) => staleCoverImages(book, Date.parse(now) + hours * 3_600_000))).toEqual([
    [],
    [image(1).id],
  ])
})

test('new photos lie beside the name, the days and one another; a layout takes away what came with a ready-made cover', () => {
  // Boxes are placed by their centre, so these pairs are the top and bottom edges of each photo.
  const [one, two] = edited(photos(2)).model.photos.map(({ box }) => [box.y - box.h / 2, box.y + box.h / 2])
  expect([one![1]! < 829, two![0]! > 1212]).toEqual([true, true])
  const { ext } = templateCoverDesign('basic', 'ko')
  // Turning one sticker by hand makes it differ from what the cover came with, so it alone
  // outlasts the layout.
  const moved = extEntries({ ext }, 'deco-2026-01')[0]![0]
  Object.assign(ext['deco-2026-01']![moved]!, { r: 45 })
  const { book, model } = edited([{ template: 'scatter' }], ext)
  expect([coverDecorations(book).map(({ id }) => id), model.texts, model.title.tag]).toEqual([[moved], [], null])
})

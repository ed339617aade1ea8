/*
 * Checks the art from the bottom up: path texts are parsed, the packs' own data is held to the
 * rules of the parser and the palette, references are looked up, and pads and stickers are turned
 * into drawing operations whose numbers are compared. Catalog items exist only after a test has
 * published them. The catalog and the language are shared by the whole module, so both are put
 * back after each test.
 */
import { afterEach, expect, test } from 'vitest'
import { setLanguage } from '../texts/translate.ts'
import { BASE_PACK, baseStickerList } from './base-pack.ts'
import { CatalogStore, EMPTY_CATALOG } from './catalog-store.ts'
import { padLookColors, stickerA11yLabel } from './look-facts.ts'
import { lookupPackItem, packItemName } from './lookup.ts'
import { type ArtOp, parsedPathCount } from './ops.ts'
import { padArtwork, padStackOps, padTextArea } from './pad-art.ts'
import { partnerPackItems } from './partner-pack.ts'
import { compactJoin, parseSvgPath } from './path.ts'
import { stickerArtOps } from './sticker-art.ts'

// The lookup test switches to English and a later one expects the Korean name of the moon, so
// without this the result would depend on the order of the tests.
afterEach(() => {
  CatalogStore.setState(EMPTY_CATALOG)
  setLanguage('ko')
})

/**
 * The second column is the path in absolute commands, or null for a text that is refused as a
 * whole. Pairs after a move are lines, h and v become lines too, and after z a relative step
 * counts from the start of the subpath: 5 5 plus 2 2 gives 7 7. A number that overflows to
 * infinity, as 1e999 does, is refused like a lone coordinate.
 */
const paths: [text: unknown, read: string | null][] = [
  ['M10 10 20 20 30 10', 'M10 10L20 20L30 10'],
  ['m10 10 20 20', 'M10 10L30 30'],
  ['M1 2 h10 v10 H3 V4 z', 'M1 2L11 2L11 12L3 12L3 4Z'],
  ['M5 5 l1 1 z l2 2', 'M5 5L6 6ZL7 7'],
  ['M1 2c1 1 2 2 3 3q1 0 1 1', 'M1 2C2 3 3 4 4 5Q5 5 5 6'],
  ['M1.5.5-1-2\n1e2,.5', 'M1.5 0.5L-1 -2L100 0.5'],
  ['M0 0 Z 5 5', null],
  ['L0 0', null],
  ['M0 0 A1 1 0 0 1 5 5', null],
  ['M0 0 L5', null],
  ['M1e999 0', null],
  [' , ', null],
  [7, null],
]
test.each(paths)('the path %j reads as %j', (text, read) => {
  const path = parseSvgPath(text)
  expect(path && compactJoin(path)).toBe(read)
})

test('every path of the packs can be read, and only the tinted stickers use the accent', () => {
  for (const { id, paths, shape, tint } of [...BASE_PACK.items, ...partnerPackItems]) {
    const texts = [...paths.map(({ d }) => d), shape?.d, shape?.inner].filter((text) => text !== undefined)
    // Comparing the list of unreadable texts with an empty one makes a failure show the texts
    // themselves, and the id tells which item they belong to.
    expect(
      texts.filter((text) => !parseSvgPath(text)),
      id,
    ).toEqual([])
    const colours = paths.flatMap(({ fill, stroke }) => [fill, stroke]).filter((colour) => colour !== undefined)
    expect(
      colours.filter((colour) => !/^([0-9A-F]{6}|accent|glue|ink|white)$/.test(colour)),
      id,
    ).toEqual([])
    // This holds both ways: a tinted item without an accent colour fails just as an untinted one
    // with it.
    expect(colours.includes('accent'), id).toBe(tint === 'accent')
  }
})

const name = { ko: '달', en: 'Moon' }
/**
 * A null url stands for an image that this device does not have. The pad under base/ is there to
 * show that lookup ignores it.
 */
function publish(url: string | null): void {
  const pad = (ref: string) => [ref, { id: 'moon', ref, name, paper: 'EEEEFF', rise: 0.3, url }] as const
  CatalogStore.setState({
    pads: new Map([pad('moon/pad'), pad('base/pad')]),
    stickers: new Map([['moon/full', { ref: 'moon/full', name, w: 180, h: 90, url }]]),
  })
}

test('a reference finds the item of its own pack and kind, and the catalog cannot add to the base pack', () => {
  publish(null)
  setLanguage('en')
  const named = (ref: unknown, kind: 'pad' | 'sticker') => {
    const item = lookupPackItem(ref, kind)
    return item && packItemName(item)
  }
  // The id question exists in two packs, and each reference gets the name from its own.
  expect(['base/plain', 'base/question', 'tovrelle/question'].map((ref) => named(ref, 'sticker'))).toEqual([
    'So-so',
    'Question Mark',
    'Question',
  ])
  expect(named('moon/pad', 'pad')).toBe('Moon')
  // In turn: a sticker asked for as a pad, an id that is not found, the catalog's attempt at a
  // base pad, and references that lack an id, a pack or both.
  for (const ref of ['base/star', 'base/memobox', 'base/pad', 'base/', '/cat', 'base', null])
    expect(named(ref, 'pad')).toBeNull()
  expect(['tovrelle/hello', 'gone/x'].map(stickerA11yLabel)).toEqual(['Sticker, Hello!', 'Sticker, ?'])
})

const told = (op: ArtOp) => ('color' in op ? `${op.op} ${op.color} ${compactJoin(op.d)}` : op.op)

test('a ruled pad has a line under each row, and folds to its first', () => {
  // The rows are 46 apart, at 101, 147, 193 and 239. Folded, the pad is 116 high, which leaves
  // room for the line at 101 alone.
  const lined = (fold: boolean) => padArtwork({ look: 'base/lined', sz: 'xs', k: 1, fold }).ops.map(told)
  expect(lined(false).at(-1)).toBe('stroke C9C6BF M0 101L280 101M0 147L280 147M0 193L280 193M0 239L280 239')
  expect(lined(true)).toEqual([
    'fill FFF1B8 M0 0L280 0L280 116L0 116Z',
    'fill F9E9A8 M0 0L280 0L280 40L0 40Z',
    'stroke C9C6BF M0 101L280 101',
  ])
})

test('the toast is written on inside its crust, and its outline is not cut by the clip of its paper', () => {
  // The text box of the toast is given in a square of 1000, and this pad is 600 wide: 150, 170 and
  // 700 times 0.6 give 90, 102 and 420.
  expect(padTextArea('base/toast', 'm')).toEqual({ x: 90, top: 102, w: 420, lines: 5, folded: 187, box: true })
  const { h, ops } = padArtwork({ look: 'base/toast', sz: 'm', k: 1, fold: true })
  expect(h).toBe(187)
  // The inner clip is released before the stroke; drawn one step earlier, the outline would lose
  // the part outside the paper.
  expect(ops.slice(-7).map(({ op }) => op)).toEqual(['clip', 'fill', 'fill', 'clip', 'restore', 'stroke', 'restore'])
  // At half scale the pad is 300, and five sheets add four steps of 7, halved, to the height: 300
  // + 14 = 314.
  expect(padStackOps({ look: 'base/toast', sz: 'm', k: 0.5 })).toMatchObject({ w: 300, h: 314 })
})

test('what this device lacks is drawn dashed, in its own proportions where the catalog tells them', () => {
  const pad = padArtwork({ look: 'moon/pad', sz: 'huge', k: 1 })
  expect([pad.known, pad.w, pad.ops.at(-1)]).toMatchObject([false, 600, { w: 2.5, dash: [8, 8] }])
  expect(padLookColors('moon/pad').unknown).toBe(true)
  // With the catalog still empty the size is the square of 180: 180 × 1.5 × 0.5 = 135. Once
  // published, the same sticker is 180 by 90 even without its image.
  expect(stickerArtOps({ k: 'moon/full', s: 150, scale: 0.5 })).toMatchObject({ known: false, w: 135, h: 135 })
  publish(null)
  expect(stickerArtOps({ k: 'moon/full', scale: 1 })).toMatchObject({ known: false, w: 180, h: 90 })
  publish('blob:moon')
  expect(stickerArtOps({ k: 'moon/full', scale: 1 })).toMatchObject({ known: true, image: 'blob:moon', name: '달' })
  // A rise of 0.3 on a width of 600 lifts the image by 180, so it starts at -180 and is 780 high.
  // The clip keeps the risen part and cuts at the folded height of 170.
  expect(padArtwork({ look: 'moon/pad', sz: 'm', k: 1, fold: true }).ops).toMatchObject([
    { op: 'clip', d: parseSvgPath('M0 -180H600V170H0Z') },
    { op: 'image', y: -180, w: 600, h: 780 },
    { op: 'restore' },
  ])
})

test('a sticker takes a well-formed accent, centres its label, and reads its paths once', () => {
  const colours = (accent: string) => stickerArtOps({ k: 'base/star', scale: 1, accent }).ops.map(told).join()
  expect(colours('3A86D4')).toContain('3A86D4')
  // Lower-case digits do not count as well formed, so the default accent is used.
  expect(colours('3a86d4')).toContain('E7728F')
  expect(stickerArtOps({ k: 'base/important', s: 50, scale: 1 })).toMatchObject({
    w: 100,
    h: 46,
    label: { x: 0, y: 0, size: 20 },
  })
  const drawAll = (scale: number) => baseStickerList.map(({ id }) => stickerArtOps({ k: `base/${id}`, scale }))
  drawAll(1)
  // The count is taken after a first full drawing, so a second one at another scale may add
  // nothing: parsed paths are kept apart from scale.
  const before = parsedPathCount()
  drawAll(2)
  expect(parsedPathCount()).toBe(before)
})

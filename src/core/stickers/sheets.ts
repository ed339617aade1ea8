// The sheets and pads that the sticker book has without any catalog.
import type { CatalogSheet } from '../art/catalog-store.ts'

/**
 * Fixed tables of the built-in sheets and pads, together with the measures they are laid out in.
 * Sheets list their stickers as short tuples, which `from` expands into the shape that catalog
 * sheets have too, so both can be handled alike. Positions are centres on this area of 600 by 846
 * units, where x 300 is the middle. The ids in both tables are reserved: a catalog item that uses
 * one is refused.
 */
export const STICKER_SHEET_SIZE = { width: 600, height: 846, radius: 26 } as const

/** Percent. */
export const STICKER_SIZES = { small: 75, normal: 100, large: 150 } as const
/**
 * Follows the keys of the table, so a new size is accepted at once; it also needs its own `size.`
 * entry among the texts, as the three here have.
 */
export type StickerSizeId = keyof typeof STICKER_SIZES

/**
 * The type allows `true` but not `false`, so an ordinary sheet simply leaves the mark out.
 */
export interface StickerSheet extends CatalogSheet {
  /** Shown like any other, but not searched. */
  readonly partnerSheet?: true
}

/** The centre in units of the sheet, the scale, and the turn in degrees. */
type Place = readonly [id: string, x: number, y: number, s: number, rot: number]

/**
 * `from('base', [['star', 120, 265, 0.98, -4]])` gives one sticker with the reference `base/star`.
 * The pack is passed apart from the sheet's id, as several sheets draw on one pack.
 */
const from = (pack: string, places: readonly Place[]) =>
  places.map(([id, x, y, s, rot]) => ({ ref: `${pack}/${id}`, x, y, s, rot }))

/**
 * Ids must stay unique, also against `BOOK_PADS`. Sticker names need to be unique only within
 * their pack: `question` and `review` occur in two packs and are told apart by the prefix. Colours
 * are six hexadecimal digits without a leading sign, the same form that catalog items must have
 * for their paper.
 */
export const BOOK_SHEETS: readonly StickerSheet[] = [
  {
    id: 'base-pals',
    title: { ko: '문구 친구들', en: 'Stationery Pals' },
    finish: 'glossy',
    paper: 'FFF4E4',
    ink: 'B07A4C',
    stickers: from('base', [
      ['qly', 170, 246, 1.08, -6],
      ['rozero', 430, 261, 1.08, 5],
      ['rezer', 300, 461, 1.08, -2],
      ['zodiruv', 165, 666, 1.08, 4],
      ['zavovar', 435, 666, 1.08, -5],
    ]),
  },
  {
    id: 'base-marks',
    title: { ko: '표시', en: 'Marks' },
    finish: 'matte',
    paper: 'F1F5FB',
    ink: '5D7FA8',
    stickers: from('base', [
      ['star', 120, 265, 0.98, -4],
      ['heart', 300, 265, 0.98, 3],
      ['check', 480, 265, 0.98, -2],
      ['exclaim', 120, 480, 0.98, 5],
      ['question', 300, 480, 0.98, -3],
      ['one', 480, 480, 0.98, 2],
      ['two', 165, 695, 0.98, -5],
      ['three', 435, 695, 0.98, 4],
    ]),
  },
  {
    id: 'base-labels',
    title: { ko: '라벨', en: 'Labels' },
    finish: 'matte',
    paper: 'FBF1EE',
    ink: 'B2645A',
    stickers: from('base', [
      ['important', 165, 250, 1.16, -3],
      ['exam', 435, 250, 1.16, 2],
      ['done', 165, 400, 1.16, 3],
      ['due', 435, 400, 1.16, -2],
      ['meet', 165, 550, 1.16, -2],
      ['rest', 435, 550, 1.16, 4],
      ['homework', 165, 700, 1.16, 2],
      ['review', 435, 700, 1.16, -3],
    ]),
  },
  {
    id: 'base-weather',
    title: { ko: '날씨 · 기분', en: 'Weather & Mood' },
    finish: 'holo',
    paper: 'EFF5EC',
    ink: '6E9466',
    stickers: from('base', [
      ['sunny', 120, 265, 0.98, 3],
      ['cloudy', 300, 265, 0.98, -4],
      ['rain', 480, 265, 0.98, 2],
      ['snow', 120, 480, 0.98, -3],
      ['smile', 300, 480, 0.98, 4],
      ['plain', 480, 480, 0.98, -2],
      ['tired', 165, 695, 0.98, 3],
      ['excited', 435, 695, 0.98, -4],
    ]),
  },
  {
    id: 'partner-duvedizo',
    title: { ko: '토브렐 스티커 1', en: 'Tovrelle Stickers 1' },
    finish: 'glossy',
    paper: 'FFF7DC',
    ink: 'A0782A',
    partnerSheet: true,
    stickers: from('tovrelle', [
      ['hello', 112, 212, 0.8, -4],
      ['together', 300, 212, 0.8, 3],
      ['studyhard', 488, 212, 0.8, -2],
      ['question', 206, 372, 0.8, 4],
      ['correct', 394, 372, 0.8, -3],
      ['review', 112, 532, 0.8, 2],
      ['welldone', 300, 532, 0.8, -4],
      ['fighting', 488, 532, 0.8, 3],
      ['cheer', 206, 692, 0.8, -2],
      ['pass', 394, 692, 0.8, 4],
    ]),
  },
  {
    id: 'partner-duvedizo-labels',
    title: { ko: '토브렐 스티커 2', en: 'Tovrelle Stickers 2' },
    finish: 'matte',
    paper: 'F1F5FB',
    ink: '4F6E9A',
    partnerSheet: true,
    stickers: from('tovrelle', [
      ['gichul10', 165, 262, 1, -3],
      ['gichul20', 435, 262, 1, 2],
      ['ox10', 165, 412, 1, 3],
      ['ox20', 435, 412, 1, -2],
      ['blank10', 165, 562, 1, -2],
      ['blank20', 435, 562, 1, 3],
      ['lecturedone', 300, 712, 1, -1],
    ]),
  },
]

/**
 * `toast` becomes the id `pad-toast` and the reference `base/toast`. The id is what catalog items
 * are checked against; the reference is what a search answers and looks up words by. Unlike a
 * catalog pack, which has a single pad reference, the base pack has one for each name here.
 */
export const BOOK_PADS = [
  'toast',
  'hedgehog',
  'picnic',
  'snailmail',
  'sprout',
  'cat',
  'bear',
  'rabbit',
  'butter',
  'blossom',
  'sky',
  'mint',
  'lavender',
  'paper',
  'lined',
  'grid',
  'dot',
].map((name) => ({ id: `pad-${name}`, ref: `base/${name}` }))

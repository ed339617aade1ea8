// Looking things up in the sticker book. What is built in always comes before what a catalog brings.
import { catalogPad, type CatalogName, catalogSticker, CatalogStore } from '../art/catalog-store.ts'
import { lookupPackItem, packItemName } from '../art/lookup.ts'
import { groupBy } from '../base/lists.ts'
import { remembered } from '../base/produce.ts'
import { DECO_NS_RE, PAD_NS_RE } from '../pads/records.ts'
import type { HasExt } from '../records/ext-bag.ts'
import { perNamespace } from '../records/per-namespace.ts'
import { currentLanguage } from '../texts/translate.ts'
import { BOOK_SHEETS, STICKER_SHEET_SIZE, type StickerSheet } from './sheets.ts'
import { BOOK_WORDS } from './words.ts'

export const pickKoEn = (pair: CatalogName): string => pair[currentLanguage()]

/**
 * Tries the book's own words, then the art packs, then the catalog's stickers and pads. A
 * reference that none of them knows is returned as it is, so there is still something to show.
 */
export function stickerName(ref: string): string {
  const words = BOOK_WORDS.get(ref)
  if (words) return pickKoEn({ ko: words[0], en: words[1] })
  const item = lookupPackItem(ref, 'sticker')
  if (item) return packItemName(item)
  const published = catalogSticker(ref) ?? catalogPad(ref)
  return published ? pickKoEn(published.name) : ref
}

/**
 * Built anew from the store at each call, so newly loaded sheets are found. The lookups below take
 * the first match, which lets a built-in sheet win over a catalog sheet with the same id.
 */
const allSheets = (): StickerSheet[] => [...BOOK_SHEETS, ...CatalogStore.getState().sheets.values()]

export function stickerSheetById(id: string | null): StickerSheet | null {
  return allSheets().find((sheet) => sheet.id === id) ?? null
}

/**
 * Matte also covers a reference on no sheet and a sheet that names no finish.
 */
export function stickerFinishOf(ref: string): StickerSheet['finish'] {
  return allSheets().find(({ stickers }) => stickers.some((sticker) => sticker.ref === ref))?.finish ?? 'matte'
}

/** In pixels: at the paper's scale a sticker is as large on its sheet as on the page. */
export function stickerBookWidth(barTop: number, windowWidth: number, paperScale: number | null): number {
  const { width, height } = STICKER_SHEET_SIZE
  // The height left above the bar, at least 120, turned into a width by the sheet's proportions.
  const byRoomAbove = (Math.max(120, barTop - 16 - 120) * width) / height
  // The smallest limit wins, but never below 180: a window of 200 would allow 152 and still gets
  // 180.
  return Math.round(Math.max(180, Math.min(width * (paperScale ?? 0.45), byRoomAbove, windowWidth - 48, 420)))
}

// What was used

const RECENT_MAX = 8
/**
 * Two parts joined by one slash, each of 1 to 64 lower-case letters, digits and hyphens, and not
 * starting with a hyphen.
 */
const REFERENCE = /^[a-z0-9][a-z0-9-]{0,63}\/[a-z0-9][a-z0-9-]{0,63}$/

export function cleanRecentStickers(list: unknown): readonly string[] {
  const refs = Array.isArray(list) ? list.filter((ref) => typeof ref === 'string' && REFERENCE.test(ref)) : []
  // Duplicates go before the cut, so up to eight different references remain, each at its first
  // place in the list.
  return [...new Set<string>(refs)].slice(0, RECENT_MAX)
}

export type UseCounts = ReadonlyMap<string, number>

/**
 * Gives pairs of reference and count for each matching namespace. Entries whose field is not a
 * string are left out.
 */
const monthlyCounts = (names: RegExp, field: string) =>
  perNamespace(names, (entries) =>
    [...groupBy(entries, ({ item }) => item[field])].flatMap(([ref, same]) =>
      typeof ref === 'string' ? [[ref, same.length] as const] : [],
    ),
  )

const [stickersByMonth, padsByMonth] = [monthlyCounts(DECO_NS_RE, 'k'), monthlyCounts(PAD_NS_RE, 'look')]

const summed = remembered((months: ReturnType<typeof stickersByMonth>): UseCounts => {
  const counts = new Map<string, number>()
  // One reference may turn up in several months: counts of 2 and 3 become 5.
  for (const [ref, count] of months.flat()) counts.set(ref, (counts.get(ref) ?? 0) + count)
  return counts
})

/** The same object until a sticker changes. */
export const stickerUseCounts = (data: HasExt): UseCounts => summed(stickersByMonth(data))

/** Of all stickers and pads of a planner. */
export const referencesInUse = (data: HasExt): string[] => [
  ...stickerUseCounts(data).keys(),
  ...summed(padsByMonth(data)).keys(),
]

/**
 * Counts different stickers, not uses: one that is stuck five times adds one to `used`.
 */
export function sheetUse({ stickers }: StickerSheet, counts: UseCounts): { used: number; total: number } {
  return { used: stickers.filter(({ ref }) => counts.has(ref)).length, total: stickers.length }
}

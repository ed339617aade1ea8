// The items of a catalog whose signature has been proved: which are sound, and what the book and the pages make of them.
import { BASE_PACK } from '../art/base-pack.ts'
import type { CatalogName, CatalogPad, CatalogSheet, CatalogState, CatalogSticker } from '../art/catalog-store.ts'
import { lookupPackItem } from '../art/lookup.ts'
import { isRecord } from '../base/json.ts'
import { BOOK_PADS, BOOK_SHEETS } from './sheets.ts'

/**
 * Raw catalog JSON enters through `validateCatalogItem`, which rebuilds an item field by field and
 * answers null when its identity, name or picture is unsound. The other exported functions work on
 * such rebuilt items and keep no state between calls. From the same list they pick what is on
 * offer, collect the pictures worth keeping, and build the maps by which sheets are found by id
 * and stickers and pads by reference. A reference starts with its pack and a slash, so the pack
 * can be read back from it.
 */
export interface CatalogAsset {
  readonly sha256: string
  /** The digest with ".png" or ".svg". */
  readonly path: string
  readonly bytes: number
  readonly w: number
  readonly h: number
}

interface SheetEntry {
  readonly ref: string
  readonly name: CatalogName
  readonly x: number
  readonly y: number
  /** Its longer side, in hundreds of the sheet's units. */
  readonly s: number
  readonly rot: number
  readonly art: CatalogAsset
}

export interface CatalogItem {
  readonly id: string
  readonly kind: 'sheet' | 'pad'
  /** What is retired is no longer offered, and still drawn. */
  readonly status: 'published' | 'retired'
  readonly pack: string
  readonly name: CatalogName
  readonly art: CatalogAsset
  readonly stickers: readonly SheetEntry[]
  readonly tags: readonly string[]
  readonly paper: string
  readonly finish: CatalogSheet['finish']
}

/**
 * 3 MiB, 3 × 1,048,576; a picture of just this size still passes.
 */
const MOST_ASSET_BYTES = 3_145_728
/**
 * The length to which the longer side of a catalog sticker is scaled. `catalogSheet` divides by it
 * and `catalogStateOf` multiplies by it, so both must use the same number.
 */
const STICKER_BOX = 180

/**
 * Lower case only, so a digest has one spelling and can be compared as plain text.
 */
export const isDigest = (value: unknown): value is string => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value)

export function validateCatalogItem(item: unknown): CatalogItem | null {
  if (!isRecord(item)) return null
  const { id, kind, v, status, pack, paper, finish } = item
  const [name, art] = [readName(item.name), readCatalogAsset(item.art)]
  // `v` has to be a whole number from 1 up, but it is only checked here and not carried into the
  // result.
  if (!isId(id) || isBuiltIn(id) || !isId(pack) || !name || !art || !Number.isInteger(v) || (v as number) < 1)
    return null
  if ((kind !== 'sheet' && kind !== 'pad') || (status !== 'published' && status !== 'retired')) return null
  // An unsound sticker is dropped by itself; the sheet survives as long as one is left.
  const stickers = listOf(item.stickers).flatMap((entry) => readEntry(entry, pack, name) ?? [])
  // A sheet without stickers is refused. A pad may not claim the base pack, whereas a sheet may,
  // since `readEntry` checks its references one by one.
  if (kind === 'sheet' ? !stickers.length : pack === BASE_PACK.id) return null
  return {
    id,
    kind,
    status,
    pack,
    name,
    art,
    stickers,
    tags: listOf(item.tags).filter((tag) => typeof tag === 'string'),
    paper: typeof paper === 'string' && /^[0-9A-F]{6}$/.test(paper) ? paper : 'FFFFFF',
    finish: finish === 'glossy' || finish === 'holo' ? finish : 'matte',
  }
}

export function readCatalogAsset(art: unknown): CatalogAsset | null {
  if (!isRecord(art)) return null
  const { sha256, path, bytes } = art
  // The path must be the digest plus one of two endings, so it can name no folder and no other
  // host.
  if (!isDigest(sha256) || (path !== `${sha256}.png` && path !== `${sha256}.svg`)) return null
  if (typeof bytes !== 'number' || !Number.isInteger(bytes) || bytes < 1 || bytes > MOST_ASSET_BYTES) return null
  // A missing width or height becomes 0, which `catalogStateOf` later reads as 1.
  return { sha256, path: path as string, bytes, w: numberOf(art.w), h: numberOf(art.h) }
}

const available = (kind: CatalogItem['kind']) => (items: readonly CatalogItem[]) =>
  items.filter((item) => item.kind === kind && item.status === 'published')

export const availableCatalogSheets = available('sheet')
export const availableCatalogPads = available('pad')
/**
 * Built from the pack alone, so two pads of one pack share a reference.
 */
export const padRefOf = ({ pack }: CatalogItem): string => `${pack}/pad`

/** The pictures of what is on offer, and of every pack that one of the references in use belongs to. */
export function catalogAssetsToKeep(items: readonly CatalogItem[], inUse: readonly string[]): CatalogAsset[] {
  // `fox/nap` gives `fox`. One reference in use keeps the pictures of that whole pack, those of
  // its retired items included.
  const packs = new Set(inUse.map((ref) => ref.split('/')[0]))
  return assetsOf(items.filter(({ status, pack }) => status === 'published' || packs.has(pack)))
}

/** Each picture once. */
export function assetsOf(items: readonly CatalogItem[]): CatalogAsset[] {
  const all = items.flatMap(({ art, stickers }) => [art, ...stickers.map((sticker) => sticker.art)])
  // Keyed by path, which holds the digest, so a picture shared by several stickers is listed once.
  return [...new Map(all.map((asset) => [asset.path, asset])).values()]
}

export function catalogSheet({ id, name, finish, paper, stickers }: CatalogItem): CatalogSheet {
  // `s` counts hundreds of units, while a sheet wants a factor on the sticker's own size: 0.9
  // means 90 units, and 90 / 180 gives 0.5.
  const placed = stickers.map(({ ref, x, y, s, rot }) => ({ ref, x, y, s: (s * 100) / STICKER_BOX, rot }))
  return { id, title: name, finish, paper, ink: '34333A', stickers: placed }
}

/** `urlOf` answers null for a picture that is not on this device. */
export function catalogStateOf(
  items: readonly CatalogItem[],
  urlOf: (art: CatalogAsset) => string | null,
): CatalogState {
  // Status is not looked at for the three maps; only `shelfPads` is limited to what is published.
  const sheets = items.filter(({ kind }) => kind === 'sheet')
  const stickers = sheets
    .flatMap((sheet) => sheet.stickers)
    .map(({ ref, name, art }): CatalogSticker => {
      // A side of 0 counts as 1, which keeps the divisions below from giving infinity or NaN.
      const [w, h] = [art.w > 0 ? art.w : 1, art.h > 0 ? art.h : 1]
      // A picture of 360 by 240 gets the scale 0.5 and becomes 180 by 120.
      const scale = STICKER_BOX / Math.max(w, h)
      return { ref, name, w: w * scale, h: h * scale, url: urlOf(art) }
    })
  const pads = items
    .filter(({ kind }) => kind === 'pad')
    .map((item): CatalogPad => {
      const { id, name, paper, art } = item
      // `rise` is how much higher than wide the picture is, as a share of its width: 300 by 330
      // gives 0.1, and a square or wide one gives 0.
      return {
        id,
        ref: padRefOf(item),
        name,
        paper,
        rise: Math.max(0, art.h / (art.w > 0 ? art.w : 1) - 1),
        url: urlOf(art),
      }
    })
  // Where two entries share an id or a reference, the later one replaces the earlier in these
  // maps.
  return {
    sheets: new Map(sheets.map((sheet) => [sheet.id, catalogSheet(sheet)])),
    stickers: new Map(stickers.map((sticker) => [sticker.ref, sticker])),
    pads: new Map(pads.map((pad) => [pad.ref, pad])),
    shelfPads: [...new Set(availableCatalogPads(items).map(padRefOf))],
  }
}

/**
 * 1 to 64 characters with no hyphen at either end. A slash is impossible, so the text before the
 * first slash of a reference is the whole pack.
 */
const isId = (value: unknown): value is string =>
  typeof value === 'string' && /^[a-z0-9](?:[a-z0-9-]{0,62}[a-z0-9])?$/.test(value)
/**
 * Refuses every id that merely begins with the base pack's id, besides the exact ids of the
 * built-in sheets and pads.
 */
const isBuiltIn = (id: string) =>
  id.startsWith(BASE_PACK.id) || [...BOOK_SHEETS, ...BOOK_PADS].some((own) => own.id === id)
const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])
/**
 * Nothing is converted: the text "12" gives 0, as do NaN and infinity.
 */
const numberOf = (value: unknown): number => (Number.isFinite(value) ? (value as number) : 0)

function readName(name: unknown): CatalogName | null {
  return isRecord(name) && typeof name.ko === 'string' && typeof name.en === 'string'
    ? { ko: name.ko, en: name.en }
    : null
}

function readEntry(entry: unknown, pack: string, sheetName: CatalogName): SheetEntry | null {
  if (!isRecord(entry) || typeof entry.id !== 'string') return null
  const [ref, art] = [`${pack}/${entry.id}`, readCatalogAsset(entry.art)]
  // The stored reference must agree with the one put together from pack and id, and must not be
  // one that the pack lookup already answers as a sticker.
  if (entry.ref !== ref || !art || lookupPackItem(ref, 'sticker')) return null
  const place = { x: numberOf(entry.x), y: numberOf(entry.y), s: numberOf(entry.s), rot: numberOf(entry.rot) }
  return { ref, name: readName(entry.name) ?? sheetName, ...place, art }
}

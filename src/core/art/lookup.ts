// From the reference in a record ("base/star") to the item that draws it.
import { currentLanguage, translateInContext } from '../texts/translate.ts'
import { BASE_PACK } from './base-pack.ts'
import { type CatalogPad, catalogPad } from './catalog-store.ts'
import type { PackItem, PackKind } from './pack.ts'
import { partnerPackItems } from './partner-pack.ts'

const builtIn = new Map(
  [...BASE_PACK.items, ...partnerPackItems].map((item) => [`${item.kind} ${packRefOf(item)}`, item]),
)

/** Catalog stickers are pictures and have no item; `stickerArtOps` asks the catalog for them. */
export function lookupPackItem(ref: unknown, kind: PackKind): PackItem | null {
  if (typeof ref !== 'string' || ref.indexOf('/') < 1) return null
  const item = builtIn.get(`${kind} ${ref}`)
  if (item) return item
  const published = kind === 'pad' && !ref.startsWith(`${BASE_PACK.id}/`) ? catalogPad(ref) : null
  return published && marketPadFallback(published)
}

export function marketPadFallback({ ref, name, paper, rise }: CatalogPad): PackItem {
  return {
    id: 'pad',
    kind: 'pad',
    name: name[currentLanguage()],
    group: 'market',
    bg: paper,
    glue: paper,
    paths: [],
    market: ref,
    ...(rise > 0 && { rise: rise * BASE_PACK.pad.box }),
  }
}

export function packRefOf(item: PackItem): string {
  return item.market ?? `${item.pack ?? BASE_PACK.id}/${item.id}`
}

export function packItemName({ name, en, kind }: PackItem): string {
  if (en === undefined) return translateInContext(kind, name)
  return currentLanguage() === 'ko' ? name : en
}

/** For a sticker that neither a pack nor the catalog can draw. */
export function missingStickerName(): string {
  return translateInContext('sticker', MISSING_STICKER)
}

const MISSING_STICKER = '이 기기에 없는 스티커예요'

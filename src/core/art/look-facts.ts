// What views say about a pad's look or a sticker without drawing it: colours, names, spoken labels.
import { padText } from '../pads/texts.ts'
import { currentLanguage, translate } from '../texts/translate.ts'
import { BASE_PACK, basePadList } from './base-pack.ts'
import { catalogSticker } from './catalog-store.ts'
import { lookupPackItem, packItemName, packRefOf } from './lookup.ts'

export const PAD_INK = `#${BASE_PACK.colors.ink}`

export interface PadLookColors {
  readonly bg: string
  readonly glue: string
  readonly pattern?: 'lined' | 'grid' | 'dot'
  readonly character?: string
  readonly unknown?: true
}

export function padLookColors(look: unknown, readable = true): PadLookColors {
  const item = readable ? lookupPackItem(look, 'pad') : null
  const { missingBg, missingGlue } = BASE_PACK.colors
  if (!item?.bg || !item.glue) return { bg: `#${missingBg}`, glue: `#${missingGlue}`, unknown: true }
  return {
    bg: `#${item.bg}`,
    glue: `#${item.glue}`,
    ...(item.pattern && item.pattern !== 'gingham' && { pattern: item.pattern }),
    ...(item.group === 'character' && { character: item.id }),
  }
}

export const isKnownPadLook = (look: unknown): boolean => lookupPackItem(look, 'pad') !== null

/** The plain colours, for the colour rows of menus. */
export function padLookSwatches(): { look: string; name: string; paper: string }[] {
  const plain = basePadList.filter(({ group }) => group === 'color')
  return plain.map((item) => ({ look: packRefOf(item), name: packItemName(item), paper: `#${item.bg}` }))
}

export function padLookName(look: unknown): string {
  const item = lookupPackItem(look, 'pad')
  return item ? packItemName(item) : translate('종이')
}

/** Every sticker that can be drawn is spoken by its name. */
export function stickerA11yLabel(ref: unknown): string {
  const item = lookupPackItem(ref, 'sticker')
  const published = catalogSticker(ref)
  const name = item ? packItemName(item) : published?.url ? published.name[currentLanguage()] : '?'
  return `${padText('sticker')}, ${name}`
}

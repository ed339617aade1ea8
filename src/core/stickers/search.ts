// Finds stickers and pads by their names in either language, and by their tags.
import { foldText } from '../gallery/words.ts'
import { availableCatalogPads, availableCatalogSheets, type CatalogItem, padRefOf } from './catalog.ts'
import { BOOK_PADS, BOOK_SHEETS } from './sheets.ts'
import { BOOK_WORDS } from './words.ts'

/**
 * Both searches turn their source into candidates with the words each can be found by, and hand
 * them to one matcher. It reduces query and words to the same kind of key and accepts the query
 * anywhere inside a word. Results are not ranked: stickers come first, then pads, in the order of
 * their source.
 */
export interface StickerHit {
  readonly kind: 'sticker' | 'pad'
  readonly ref: string
}

interface Candidate extends StickerHit {
  readonly words: readonly string[]
}

/**
 * Composes split letters first, then drops spaces and punctuation, so `snail mail` and
 * `snail-mail` give the same key.
 */
export const searchKey = (text: string): string => foldText(text.normalize().replace(/[\s·,.'’‘“”&-]+/g, ''))

export function searchStickerBook(query: string): StickerHit[] {
  // A reference without an entry in `BOOK_WORDS` gets no words and is therefore never found.
  const named =
    (kind: StickerHit['kind']) =>
    ({ ref }: { ref: string }) => ({ kind, ref, words: BOOK_WORDS.get(ref) ?? [] })
  const stickers = BOOK_SHEETS.flatMap((sheet) => (sheet.partnerSheet ? [] : sheet.stickers))
  return matching(query, [...stickers.map(named('sticker')), ...BOOK_PADS.map(named('pad'))])
}

export function searchCatalog(query: string, items: readonly CatalogItem[]): StickerHit[] {
  // Tags belong to the sheet, so a matching tag finds all of its stickers.
  const stickers = availableCatalogSheets(items).flatMap(({ stickers, tags }) =>
    stickers.map(({ ref, name }): Candidate => ({ kind: 'sticker', ref, words: [name.ko, name.en, ...tags] })),
  )
  const pads = availableCatalogPads(items).map((pad): Candidate => ({
    kind: 'pad',
    ref: padRefOf(pad),
    words: [pad.name.ko, pad.name.en, ...pad.tags],
  }))
  return matching(query, [...stickers, ...pads])
}

/** A sticker that lies on two sheets is found once. */
function matching(query: string, candidates: readonly Candidate[]): StickerHit[] {
  const key = searchKey(query)
  // Every word includes the empty text, so a query of nothing but spaces or punctuation would
  // otherwise find everything.
  const found = key ? candidates.filter(({ words }) => words.some((word) => searchKey(word).includes(key))) : []
  // The kind is part of the key, so a sticker and a pad with equal references both stay.
  return [...new Map(found.map(({ kind, ref }) => [`${kind} ${ref}`, { kind, ref }])).values()]
}

// What all sticker books of a window show alike. The size and the recent row belong to the device.
import { createStore } from 'zustand/vanilla'
import { useStore } from 'zustand'
import { CatalogStore } from '../../core/art/catalog-store.ts'
import { cleanRecentStickers, stickerSheetById } from '../../core/stickers/book.ts'
import { BOOK_PADS, STICKER_SIZES, type StickerSizeId } from '../../core/stickers/sheets.ts'
import { usageCount, usageStage } from '../../core/usage/usage.ts'
import { deviceChoice } from '../device/device-choice.ts'
import { type BookTab, tellStickerBookOpen } from './opening.ts'

/**
 * A `sheet` of null means that no sheet is open.
 */
interface StickerBookState {
  readonly tab: BookTab
  readonly sheet: string | null
  readonly query: string
}

export const stickerBookStore = createStore<StickerBookState>(() => ({ tab: 'stickers', sheet: null, query: '' }))
export const useStickerBook = <Part>(select: (state: StickerBookState) => Part): Part =>
  useStore(stickerBookStore, select)

export const stickerSize = deviceChoice<StickerSizeId>('quillmoor.stickerBook.size', {
  // Only an own key of `STICKER_SIZES` is taken, so a stored text such as "toString", which every
  // object inherits, falls back to 'normal'.
  read: (stored) => (Object.hasOwn(STICKER_SIZES, stored ?? '') ? (stored as StickerSizeId) : 'normal'),
  write: (size) => size,
})

export const recentStickers = deviceChoice<readonly string[]>('quillmoor.stickerBook.recent', {
  read(stored) {
    try {
      // Text that is no JSON lands in the catch, so a damaged entry costs the recent row but never
      // the book.
      return cleanRecentStickers(JSON.parse(stored ?? '[]'))
    } catch {
      return []
    }
  },
  write: (list) => JSON.stringify(list),
})

/**
 * The newest goes in front and the whole list is cleaned again before it is written.
 */
export const rememberSticker = (ref: string): void =>
  recentStickers.set(cleanRecentStickers([ref, ...recentStickers.get()]))

export const setBookTab = (tab: BookTab): void => stickerBookStore.setState({ tab })
export const setBookQuery = (query: string): void => stickerBookStore.setState({ query })

/** Null closes the open one. */
export function openSheet(id: string | null): void {
  // An id that no sheet has becomes null too, so asking for an unknown sheet closes the open one
  // and counts nothing.
  const sheet = stickerSheetById(id)?.id ?? null
  if (sheet) {
    // `base-stars` is counted as `base/stars`, and `old` as `other/old`. Only the first hyphen is
    // replaced.
    usageCount(`sticker.sheet_open/${sheet.startsWith('base-') ? sheet.replace('-', '/') : `other/${sheet}`}`)
    usageStage('sticker', 'sheet')
  }
  stickerBookStore.setState({ sheet, tab: 'stickers' })
}

/** Shows the book at a sheet or at a pad, in whichever form the window has it. */
export function openStickerBookAt(id: string): void {
  const isPad = [...BOOK_PADS, ...CatalogStore.getState().pads.values()].some((pad) => pad.id === id)
  const [tab, sheet] = [isPad ? 'pads' : 'stickers', stickerSheetById(id)?.id ?? null] as const
  // At a pad the sheet that was open stays open behind the other tab; an id that is neither pad
  // nor sheet closes it. The state is set before the listener is told, so it finds the book
  // already in place.
  stickerBookStore.setState((was) => ({ tab, sheet: sheet ?? (isPad ? was.sheet : null), query: '' }))
  tellStickerBookOpen({ tab, sheet })
}

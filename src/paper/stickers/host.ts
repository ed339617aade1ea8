// What the parts of the sticker book get from the form that holds them: the drawer, or a panel of the touch forms.
import { type ComponentType, createContext, type CSSProperties, type ReactNode, useContext, useEffect } from 'react'
import { useStore } from 'zustand'
import { stickerUseCounts, type UseCounts } from '../../core/stickers/book.ts'
import type { CatalogItem } from '../../core/stickers/catalog.ts'
import type { StickerSheet } from '../../core/stickers/sheets.ts'
import { usageCount, usageFromUse, usageStage } from '../../core/usage/usage.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { rememberSticker } from '../../store/stickers/book.ts'
import { stickerLayerStore } from '../../store/stickers/catalog.ts'
import { decoStuckEvents } from '../pads/sticking.ts'
import { refreshStickers } from './service.ts'
import './stickers.css'

export interface StickerButtonProps {
  /** The sticker's reference. */
  readonly k: string
  /** The chosen size, in percent. */
  readonly s: number
  readonly finish: StickerSheet['finish']
  readonly name: string
  readonly className: string
  readonly style: CSSProperties
  readonly children: ReactNode
}

export interface StickerBookHost {
  /** Of the shown day: six upper-case hex digits. */
  readonly accent: string
  /** Does the pressing, peeling and carrying. */
  readonly Cell: ComponentType<StickerButtonProps>
  /** Without it no pads are found. */
  readonly PadHit?: ComponentType<{ readonly look: string; readonly name: string }>
}

export const StickerBookContext = createContext<StickerBookHost | null>(null)

export function useBookHost(): StickerBookHost {
  const host = useContext(StickerBookContext)
  if (!host) throw new Error('a part of the sticker book stands outside of its host')
  return host
}

export const useStickerCounts = (): UseCounts => usePlannerStore(({ data }) => stickerUseCounts(data))
export const useCatalogItems = (): readonly CatalogItem[] => useStore(stickerLayerStore, ({ items }) => items)

export function useStickerBookOpen(): void {
  useEffect(() => {
    usageCount('sticker.book_open')
    usageStage('sticker', 'open')
    usageFromUse('sticker', 'open')
    void refreshStickers({ book: true })
  }, [])
}

decoStuckEvents.on(rememberSticker)

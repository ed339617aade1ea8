// Drawings at scale 1, made once for each look. Pictures scale them, so that resizing an item works nothing out again.
import { useSyncExternalStore } from 'react'
import { type CatalogState, CatalogStore } from '../../../core/art/catalog-store.ts'
import { padArtwork, type PadDrawing } from '../../../core/art/pad-art.ts'
import { stickerArtOps, type StickerDrawing } from '../../../core/art/sticker-art.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'

export function usePadDrawing(look: string | null, sz: string, fold: boolean): PadDrawing {
  return useKept(`pad ${sz} ${fold} ${look}`, () => padArtwork({ look, sz, k: 1, fold }))
}

export function useStickerDrawing(k: string | null, accent: string | null): StickerDrawing {
  return useKept(`sticker ${currentLanguage()} ${accent} ${k}`, () => stickerArtOps({ k, scale: 1, accent }))
}

/** A new catalog may know what the last one lacked. */
const drawings = new WeakMap<CatalogState, Map<string, unknown>>()

function useKept<Drawing>(key: string, draw: () => Drawing): Drawing {
  const catalog = useSyncExternalStore(CatalogStore.subscribe, CatalogStore.getState, CatalogStore.getState)
  return keptDrawing(catalog, key, draw)
}

function keptDrawing<Drawing>(catalog: CatalogState, key: string, draw: () => Drawing): Drawing {
  let kept = drawings.get(catalog)
  if (!kept) drawings.set(catalog, (kept = new Map()))
  if (!kept.has(key)) kept.set(key, draw())
  return kept.get(key) as Drawing
}

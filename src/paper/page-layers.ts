// What lies over the faces of pages, from the lowest to the topmost. A layer draws in the units of its page, alike on the live
// page and in its pictures; `picture/content-key.ts` must know what it shows.
import type { ComponentType } from 'react'
import { onFirstNeed } from '../ui/first-need.tsx'
import { useSearchFlash } from '../ui/state/search-flash.ts'
import { BookmarkTabs } from './bookmarks/tabs.tsx'
import { SkippedDayLayer } from './daily/skipped-veil.tsx'
import type { FaceKind, FaceProps } from './faces.tsx'
import { DatedPaperItems } from './pads/layer/paper-items-layer.tsx'

export interface PageLayerRow {
  readonly name: string
  readonly over: readonly FaceKind[]
  /** With `onFirstNeed(load, useNeeded)` its code comes with the first page that has something of it. */
  readonly Layer: ComponentType<FaceProps>
}

const everyFace: readonly FaceKind[] = ['cover', 'motto', 'daily', 'insert', 'weekly', 'monthly']

export const pageLayers: readonly PageLayerRow[] = [
  { name: 'pads and stickers', over: ['daily', 'weekly', 'monthly'], Layer: DatedPaperItems },
  // It veils all that is on the day.
  { name: 'veil of a skipped day', over: ['daily'], Layer: SkippedDayLayer },
  // Not on first need: a start that fetched them would lay out and paint its first page twice.
  { name: 'bookmark tabs', over: everyFace, Layer: BookmarkTabs },
  {
    name: 'flash of a search hit',
    over: everyFace,
    Layer: onFirstNeed<FaceProps>(
      async () => (await import('./tools/search-flash.tsx')).SearchFlash,
      () => useSearchFlash(({ target }) => target !== null),
    ),
  },
]

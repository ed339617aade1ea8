// What lies over the faces of pages, from the lowest to the topmost. A layer draws in the units of its page, alike on the live
// page and in its pictures; `picture/content-key.ts` must know what it shows.
import type { ComponentType } from 'react'
import { SkippedDayLayer } from './daily/skipped-veil.tsx'
import type { FaceKind, FaceProps } from './faces.tsx'
import { DatedPaperItems } from './pads/layer/paper-items-layer.tsx'

export interface PageLayerRow {
  readonly name: string
  readonly over: readonly FaceKind[]
  /** With `onFirstNeed(load, useNeeded)` its code comes with the first page that has something of it. */
  readonly Layer: ComponentType<FaceProps>
}

export const pageLayers: readonly PageLayerRow[] = [
  { name: 'pads and stickers', over: ['daily', 'weekly', 'monthly'], Layer: DatedPaperItems },
  // Last: it veils all that is on the day.
  { name: 'veil of a skipped day', over: ['daily'], Layer: SkippedDayLayer },
]

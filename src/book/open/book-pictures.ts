// How the pages of the open book are named and found for their pictures.

import { type BookPage, FILLER_LEAF } from '../../core/page-plan/book-layout.ts'
import { isPageLeaf } from '../../core/page-plan/leaves.ts'
import { objectSerial } from '../../paper/picture/content-key.ts'
import { blankProbeRects } from '../../paper/picture/probe.ts'
import type { RasterHost } from '../snapshots/bitmap-cache.ts'
import { identityOf } from '../turn/page-identity.ts'
import { bindingHolesSvg } from './binding.tsx'
import { layerOf } from './book-stage.ts'
import { positionOfLeaf } from './leaf-position.ts'
import { deskPadsOn } from './memo-layouts.ts'
import type { TurnDirector } from './turn-director.ts'

/** By what it shows and not by the number of its leaf, which shifts. */
export function pictureIdentity(director: TurnDirector, { kind, P, leaf, side, memo }: BookPage): string {
  const { planner, data } = director.written
  if (!memo && isPageLeaf(leaf)) return `${side}|${identityOf(positionOfLeaf(leaf, kind, planner))}`
  const pads = director.stage?.memoPlain ? [] : deskPadsOn(data, memo ?? null)
  const shows = memo ? JSON.stringify(memo) : P === FILLER_LEAF ? 'filler' : leaf.type
  // Ink on a pad lies in a namespace of its own.
  const padsKey = pads.length > 0 ? objectSerial(data.ext) : ''
  return [side, shows, padsKey, identityOf(positionOfLeaf({ type: 'motto' }, kind, planner))].join('|')
}

export function bookRaster(director: TurnDirector): RasterHost<BookPage> {
  const element = (page: BookPage) => {
    const layer = director.stage && layerOf(director.stage.root, page)
    return layer?.querySelector<HTMLElement>('[data-page-kind]') ?? null
  }
  return {
    element,
    async mount(pages) {
      director.place.set({ pictured: pages.map(({ position }) => position) })
      // The book is drawn before the next task.
      await new Promise((drawn) => setTimeout(drawn))
      return new Map()
    },
    unmount: () => director.place.set({ pictured: [] }),
    probe: ({ kind, side }, width, height) => blankProbeRects(kind, width, height, side),
    decorate: ({ side }) => (director.stage?.host ? bindingHolesSvg(side, director.stage.host) : ''),
  }
}

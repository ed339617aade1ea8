// The pages that take pads and stickers now, and where they lie in the window.
import type { Point } from '../../../core/base/rect.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { TOP_BAND_PX, topBandUnits } from '../../../core/pads/spacing.ts'
import { isTouchForm } from '../../../ui/state/device.ts'

export const liveLayers = new Map<HTMLElement, PaperPage>()

export interface LayerFrame {
  readonly left: number
  readonly top: number
  /** Screen pixels for a unit of the page. */
  readonly u: number
}

/** Null while the layer is not shown. */
export function frameOf(layer: HTMLElement | null): LayerFrame | null {
  if (!layer?.offsetWidth) return null
  const { left, top, width } = layer.getBoundingClientRect()
  return width > 0 ? { left, top, u: width / layer.offsetWidth } : null
}

/** Where the pointer is on the page, in its units. */
export const onLayer = ({ left, top, u }: LayerFrame, at: Pick<MouseEvent, 'clientX' | 'clientY'>): Point => ({
  x: (at.clientX - left) / u,
  y: (at.clientY - top) / u,
})

export const topBandOf = ({ top, u }: LayerFrame): number => (isTouchForm() ? 0 : topBandUnits(TOP_BAND_PX, top, u))

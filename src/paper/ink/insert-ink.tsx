// The ink of an inserted page, as layers of its host.
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { InsertProps } from '../inserts/shown-insert.ts'
import { InkCanvas } from './ink-canvas.tsx'
import { InkLayer } from './ink-layer.tsx'
import type { InkLayerName } from './layer-painter.ts'

/**
 * Canvas and input layer share this one size, so a point drawn on one lies at the same place on
 * the other.
 */
const room = { w: PAGE_DESIGN_SIZE.daily.width, h: PAGE_DESIGN_SIZE.daily.height }

/**
 * Call it once for each layer, outside any render: a component made anew while rendering would be
 * mounted afresh each time.
 */
export const insertInkCanvas = (layer: InkLayerName) =>
  function InsertInk({ page }: InsertProps) {
    return <InkCanvas at={page.pageKey} days={page.days} layer={layer} live={page.live} {...room} />
  }

export function InsertInkLayer({ page }: InsertProps) {
  const rows = page.kind.painted && page.kind.inkRows?.(page)
  return <InkLayer at={page.pageKey} days={page.days} place={page.where} rows={rows} {...room} />
}

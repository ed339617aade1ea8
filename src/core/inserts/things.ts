// How much has been put on one part of an inserted page, beside its own fields.
import type { HasExt } from '../records/ext-bag.ts'
import { inkRecordsOf } from './attachments.ts'
import { partLayerOrders } from './stacking.ts'
import { listTextBoxes } from './text-boxes.ts'

/** Pads, stickers, photos, groups of strokes and written text boxes. */
export function thingsOnPart(data: HasExt, pageId: string, part: 1 | 2): number {
  const ink = inkRecordsOf(data, `i:${pageId}`).filter(({ location }) => (location.part ?? 1) === part)
  const boxes = listTextBoxes(data, pageId, part).filter(({ read }) => read.text)
  return partLayerOrders(data, pageId, part).length + ink.length + boxes.length
}

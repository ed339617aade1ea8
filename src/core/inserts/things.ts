// What has been put on an inserted page, beside its own fields.
import { DECO_NS_RE, PAD_NS_RE } from '../pads/records.ts'
import { type ExtEntry, extList, type HasExt } from '../records/ext-bag.ts'
import { inkNamespaceOf, inkRecordsOf, PHOTO_NS_PATTERN, placedAt, TEXT_BOX_NS_PATTERN } from './attachments.ts'
import { tasksOfInsert } from './pages.ts'
import { partLayerOrders } from './stacking.ts'
import { listTextBoxes } from './text-boxes.ts'

/** Pads, stickers, photos, groups of strokes and written text boxes. */
export function thingsOnPart(data: HasExt, pageId: string, part: 1 | 2): number {
  const ink = inkRecordsOf(data, `i:${pageId}`).filter(({ location }) => (location.part ?? 1) === part)
  const boxes = listTextBoxes(data, pageId, part).filter(({ read }) => read.text)
  return partLayerOrders(data, pageId, part).length + ink.length + boxes.length
}

/** The records of all that hangs on either part. */
export function recordsOnPage(data: HasExt, pageId: string): readonly ExtEntry[] {
  const at = `i:${pageId}`
  const placed = [PAD_NS_RE, DECO_NS_RE, TEXT_BOX_NS_PATTERN, PHOTO_NS_PATTERN].flatMap((names) => extList(data, names))
  return [
    ...tasksOfInsert(data, pageId),
    ...placed.filter(({ item }) => placedAt(item) === at),
    ...inkRecordsOf(data, at).map(({ id, item }) => ({ ns: inkNamespaceOf(at), id, item })),
  ]
}

// What lies on top of what on an inserted page.
import { isRecord } from '../base/json.ts'
import { compareText } from '../base/text.ts'
import { listDecos, listPads } from '../pads/records.ts'
import { type ExtEntry, extList, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, PlannerDraft } from '../records/types.ts'
import { pageGroupOfPart, PHOTO_NS_PATTERN } from './attachments.ts'

/** Whether a placed record lies on that part of the page. */
function isOnPart({ loc }: ExtRecord, pageId: string, part: 1 | 2 = 1): boolean {
  return isRecord(loc) && loc.at === `i:${pageId}` && (loc.pg ?? 'i') === pageGroupOfPart(part)
}

export const stackOrder = (item: ExtRecord): number => (Number.isInteger(item.z) ? (item.z as number) : 0)

/** The lowest first; of equals the older one. */
export function byStackOrder(a: Pick<ExtEntry, 'id' | 'item'>, b: Pick<ExtEntry, 'id' | 'item'>): number {
  const made = (item: ExtRecord) => (typeof item.t === 'string' ? item.t : '')
  return stackOrder(a.item) - stackOrder(b.item) || compareText(made(a.item), made(b.item)) || compareText(a.id, b.id)
}

/** The stacking orders of the pads, stickers and photos on a part, one item left out on request. */
export function partLayerOrders(data: HasExt, pageId: string, part: 1 | 2 = 1, except?: string): number[] {
  return [...listPads(data), ...listDecos(data), ...extList(data, PHOTO_NS_PATTERN)]
    .filter(({ id, item }) => id !== except && isOnPart(item, pageId, part))
    .map(({ item }) => stackOrder(item))
}

export const orderAbove = (orders: readonly number[]): number => Math.max(-1, ...orders) + 1

/**
 * Swaps an item with the next one above (1) or below (-1) and numbers all anew; false at either end. `items` stand in their order.
 */
export function moveInStack(
  data: PlannerDraft,
  items: readonly Pick<ExtEntry, 'ns' | 'id' | 'item'>[],
  id: string,
  step: 1 | -1,
): boolean {
  const at = items.findIndex((entry) => entry.id === id)
  const neighbour = items[at + step]
  if (at < 0 || !neighbour) return false
  const order = [...items]
  order[at + step] = items[at]!
  order[at] = neighbour
  order.forEach((entry, z) => {
    if (entry.item.z !== z) data.ext[entry.ns]![entry.id]!.z = z
  })
  return true
}

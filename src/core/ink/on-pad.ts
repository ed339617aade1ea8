// The handwriting of a memo pad as plain data, for those who draw the pad without holding its planner.
import { inkNamespaceOf, inkRecordsOf } from '../inserts/attachments.ts'
import { byStackOrder } from '../inserts/stacking.ts'
import { extNamespace, type HasExt } from '../records/ext-bag.ts'

export interface StaticInkGroup {
  readonly st: string
  readonly x: number
  readonly y: number
  readonly s?: number
}

export const padInkRecords = (data: HasExt, padId: string) => extNamespace(data, inkNamespaceOf(`p:${padId}`))

/** The lowest group first. The strokes stay unread: whoever draws them skips what cannot be read. */
export function padInkOf(data: HasExt, padId: string): { readonly ink?: readonly StaticInkGroup[] } {
  const ink = inkRecordsOf(data, `p:${padId}`)
    .sort(byStackOrder)
    .flatMap(({ item: { st }, location: { x, y, s } }) => (typeof st === 'string' ? [{ x, y, s, st }] : []))
  return ink.length > 0 ? { ink } : {}
}

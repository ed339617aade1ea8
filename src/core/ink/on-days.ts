// Handwriting on an inserted page that shows several days lies where its day stands now.
import { rectCentre, rectXYWH, type Point } from '../base/rect.ts'
import { remembered } from '../base/produce.ts'
import type { InsertDays } from '../inserts/day-boxes.ts'
import { partPageKey, splitPartKey } from '../inserts/attachments.ts'
import { pointOnInsert } from '../pads/day-boxes.ts'
import { daySpotOf } from '../pads/records.ts'
import type { HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, PageKey } from '../records/types.ts'
import { inkBounds, placedFrame } from './frames.ts'
import { listInkGroups, shownGroupsOf, type StoredGroup } from './groups.ts'

/** From the origin of a group to the middle of its strokes. */
export function toInkMiddle({ strokes, s }: Pick<StoredGroup, 'strokes' | 's'>): Point {
  const { x, y, w, h } = placedFrame(inkBounds(strokes), { x: 0, y: 0, s })
  return rectCentre(rectXYWH(x, y, w, h))
}

const place = (days: InsertDays, isFromBeside: boolean) =>
  remembered((groups: readonly StoredGroup[]) =>
    groups.flatMap((group): StoredGroup[] => {
      const spot = daySpotOf(group.item.loc as ExtRecord) ?? undefined
      const point = pointOnInsert(days, { x: group.x, y: group.y, spot }, toInkMiddle(group), isFromBeside)
      if (!point) return []
      return point.x === group.x && point.y === group.y ? [group] : [{ ...group, ...point }]
    }),
  )

const placing = remembered((days: InsertDays) => ({ own: place(days, false), beside: place(days, true) }))
const together = remembered((own: readonly StoredGroup[]) =>
  remembered((beside: readonly StoredGroup[]) => [...own, ...beside]),
)

/** The same list for as long as no ink of the page and none beside it changes. */
export function inkGroupsOn(data: HasExt, at: PageKey, days?: InsertDays): readonly StoredGroup[] {
  const groups = shownGroupsOf(listInkGroups(data, at))
  if (!days) return groups
  const own = placing(days).own(groups)
  if (!days.beside) return own
  const beside = partPageKey(`i:${days.beside.id}`, splitPartKey(at).part)
  const others = placing(days).beside(shownGroupsOf(listInkGroups(data, beside)))
  return others.length ? together(own)(others) : own
}

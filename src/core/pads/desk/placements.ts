// Places for pads that nobody carries: new ones, those that change their zone, those that are pushed by a key.
import { clamp } from '../../base/numbers.ts'
import { rectXYWH } from '../../base/rect.ts'
import type { PageKey } from '../../records/types.ts'
import { DESK_PAD_SIDE, type PadSize } from '../geometry.ts'
import { daysOfView } from '../on-page.ts'
import { dayOfPlace } from '../paper-page.ts'
import { normalizePad, type PadLoc } from '../records.ts'
import type { NewPadPlace } from './records.ts'
import type { DeskLayout } from './screen-layout.ts'
import { memoFrameDrop, memoFrameSlotFor } from './spread-memo.ts'
import {
  defaultDeskLoc,
  fitIntoZone,
  freeSlot,
  leftmostPad,
  locFromSideRect,
  type SidePad,
  squaresIn,
  zoneOf,
} from './side-column.ts'
import { changedLoc, rectOfSquare, type StoredPad } from './squares.ts'

export interface PadToPlace {
  readonly id: string
  readonly sz: PadSize
  readonly at: PageKey
}

/** Pixels for a thousandth of a page that is not on the screen. */
export const USUAL_K = 0.82

/** One after the other, each clear of those before it: on the memo page of its day while that shows, else in the column. */
export function freePlaces(layout: DeskLayout | null, pads: readonly PadToPlace[]) {
  const stays = (drawn: SidePad) => !pads.some(({ id }) => id === drawn.id)
  const others = layout?.slots.pads.filter(stays) ?? []
  const onMemo = layout?.memo?.pads.filter(stays).map(rectOfSquare) ?? []
  const taken = { top: squaresIn('top', others), bottom: squaresIn('bottom', others) }
  const homeless = { top: 0, bottom: 0 }
  const k = layout?.slots.geo.k ?? USUAL_K
  return pads.map(({ id, sz, at }) => {
    const memoSlot = layout?.memo?.at === at && memoFrameSlotFor(layout.memo, sz, onMemo)
    if (memoSlot) {
      onMemo.push(memoSlot.rect)
      return { id, loc: memoSlot.loc!, room: 'memo' } as const
    }
    const zone = zoneOf(at)
    const slot = layout && freeSlot(zone, DESK_PAD_SIDE[sz], layout.slots.geo, taken[zone])
    if (!slot) {
      const before = taken[zone].length + (layout?.slots.tab?.count ?? 0) + homeless[zone]++
      return { id, loc: defaultDeskLoc(at, k, before), room: null }
    }
    taken[zone].push(slot.rect)
    return { id, loc: locFromSideRect(slot.rect, layout.scene.paper, k, at), room: 'column' } as const
  })
}

export function newPadPlace(layout: DeskLayout, pad: PadToPlace): NewPadPlace {
  const { scene } = layout
  const { loc, room } = freePlaces(layout, [pad])[0]!
  if (room === 'memo') return { loc }
  const day = dayOfPlace(pad.at)
  if (day && !daysOfView(scene.page, scene.today).includes(day)) return { loc, unseen: 'noDay' }
  return !room || scene.collapsed || (day && scene.pinOnly) ? { loc, unseen: 'noRoom' } : { loc }
}

const LONGEST_NUDGE = 20

/** Null when the pad is not drawn, or cannot go further. */
export function nudgedLoc(layout: DeskLayout, { id, item }: StoredPad, dx: number, dy: number): PadLoc | null {
  const drawn = layout.pads.find((pad) => pad.id === id)
  if (!drawn) return null
  const { at, sz } = normalizePad(item)
  const x = drawn.x + clamp(dx, -LONGEST_NUDGE, LONGEST_NUDGE)
  const y = drawn.y + clamp(dy, -LONGEST_NUDGE, LONGEST_NUDGE)
  if (layout.memo?.pads.includes(drawn)) return memoFrameDrop(layout.memo, { x, y }, sz, item).loc
  const { geo } = layout.column
  const { E, k, zones } = geo
  const { paper, visible } = layout.scene
  const { s, zone } = drawn
  const square = rectXYWH(clamp(x, leftmostPad(geo, s), E - s), fitIntoZone(y, s, zones[zone], visible), s, s)
  return changedLoc(item, locFromSideRect(square, paper, k, at))
}

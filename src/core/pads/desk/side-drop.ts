// What becomes of a pad that is carried between the paper and the column beside it, and the guide shown meanwhile.
import { clamp } from '../../base/numbers.ts'
import { type Point, type Rect, rectBottom, rectCentre, rectContains, rectXYWH } from '../../base/rect.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import { daysOfView, type PageView } from '../on-page.ts'
import type { PadLoc } from '../records.ts'
import { sideText } from '../side-texts.ts'
import { MEMO_SPACING } from '../spacing.ts'
import {
  type CarriedKind,
  type DayOrigin,
  dayPlaceFor,
  type DropRefusal,
  placeUnder,
  type Refused,
  refused,
  refusedByPage,
  storedPlaceOf,
} from './drop-places.ts'
import {
  fitIntoZone,
  leftmostPad,
  locFromSideRect,
  type SideGeometry,
  sideGeometry,
  type SideRoom,
  type Zone,
} from './side-column.ts'
import { changedLoc } from './squares.ts'

export interface SideScene extends SideRoom {
  readonly page: PageView
  readonly today: DayKey
  readonly palettes?: readonly Rect[]
}

export type SideTarget = { readonly to: 'paper' } | { readonly to: Zone } | Refused

/** `centre` and `side` are those of the carried square. */
export function dropTarget(scene: SideScene, centre: Point, kind: CarriedKind, side: number): SideTarget {
  const { page, today, paper, visible, palettes = [], pinOnly } = scene
  // The order of the tests matters: the paper comes before the palettes, so a palette lying over
  // the paper refuses nothing, and a sticker is turned away only once it is off both.
  if (rectContains(paper, centre))
    return ['home', 'cover', 'other'].includes(page.kind) ? refusedByPage(kind) : { to: 'paper' }
  if (palettes.some((palette) => rectContains(palette, centre))) return refused('palette')
  if (kind === 'sticker') return refused('stickerOnlyPaper')
  // The centre is off the paper here, so at or past its left edge it lies above, below or to the
  // right, where there is no column.
  if (centre.x >= paper.x) return refused('outside')
  const { W, D } = sideGeometry(scene)
  if (W < side) return refused('noRoom')
  // The centre is held to the screen first, so a pad let go above or below it gets the zone at
  // that edge. With D at 500 and a screen that starts at 600, a centre at 400 counts as 600 and
  // goes to the bottom zone, as one exactly on D does.
  if (pinOnly || clamp(centre.y, visible.y, rectBottom(visible)) < D) return { to: 'top' }
  return daysOfView(page, today).length > 0 ? { to: 'bottom' } : refused('noDay')
}

export interface SideCarry extends DayOrigin {
  readonly from: 'drawer' | 'paper' | Zone
  readonly rect: Rect
  /** How far the pointer has moved. */
  readonly travel: number
}

export type SideDrop =
  | { readonly act: 'click' }
  | { readonly act: 'back'; readonly why: DropRefusal }
  | { readonly act: 'paper'; readonly at?: PageKey }
  | {
      readonly act: 'stick'
      readonly zone: Zone
      readonly at: PageKey
      readonly rect: Rect
      /** Null when there is nothing to write. */
      readonly loc: PadLoc | null
      readonly kind: 'pinned' | 'day'
      readonly kindChanged: boolean
    }

export function sideDrop(scene: SideScene, carry: SideCarry): SideDrop {
  const { page, today, paper, visible, touch } = scene
  const { from, old, travel } = carry
  const side = carry.rect.width
  // Travel equal to the slop is still a click. A pad from the drawer skips this test and is
  // dropped however short its way was.
  if (from !== 'drawer' && travel <= MEMO_SPACING.dragSlop) return { act: 'click' }
  const centre = rectCentre(carry.rect)
  const target = dropTarget(scene, centre, 'pad', side)
  if (target.to === 'none') return { act: 'back', why: target.why }
  if (target.to === 'paper') return { act: 'paper', at: placeUnder(centre, page, paper, today) }

  const geo = sideGeometry(scene)
  const zone = target.to
  const pinned = zone === 'top'
  // dropTarget refuses the bottom zone when the page has no days, so the list is not empty when
  // dayPlaceFor is asked.
  const at = pinned ? 'pin' : dayPlaceFor(carry, daysOfView(page, today), page, today)
  // On touch, the gap from the pad's right edge to the paper is at most pull.max times k;
  // otherwise only leftmostPad limits it.
  const farthest = touch ? paper.x - MEMO_SPACING.pull.max * geo.k - side : -Infinity
  const x = clamp(carry.rect.x, Math.max(leftmostPad(geo, side), farthest), geo.E - side)
  const rect = rectXYWH(x, fitIntoZone(carry.rect.y, side, geo.zones[zone], visible), side, side)
  const loc = changedLoc(old, locFromSideRect(rect, paper, geo.k, at))
  // Within the column, the stored place is compared, not the zone the pad was picked up from;
  // without an old record it counts as unchanged.
  const kindChanged = from === 'paper' || from === 'drawer' || (!!old && (storedPlaceOf(old) === 'pin') !== pinned)
  return { act: 'stick', zone, at, rect, loc, kind: pinned ? 'pinned' : 'day', kindChanged }
}

export function dropGuide(
  { A, E, T, D, B }: SideGeometry,
  drawn: readonly Point[],
  carried: Point,
  label: string | null,
  target: SideTarget['to'],
  landing: Rect | null,
) {
  const { guideMin, guidePad } = MEMO_SPACING
  // Starts guidePad left of the leftmost pad, but is at least guideMin wide unless A cuts it
  // short. With A 0, E 600, guideMin 200 and guidePad 10, a pad at 300 gives 290 and one at 500
  // gives 400.
  const left = Math.max(A, Math.min(E - guideMin, ...[...drawn, carried].map(({ x }) => x - guidePad)))
  const width = Math.max(0, E - left)
  return {
    top: rectXYWH(left, T, width, D - T),
    bottom: rectXYWH(left, D, width, B - D),
    divider: { x1: left, x2: E, y: D },
    labels: { top: sideText('zone.top'), bottom: label },
    emphasis: target === 'top' || target === 'bottom' ? target : null,
    refuse: target === 'none',
    shadow: landing,
  }
}

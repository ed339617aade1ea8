// The column of pads left of the paper: those shown on every page above, those of the shown days below. Screen pixels.
import { clamp } from '../../base/numbers.ts'
import { insetRect, type Rect, rectBottom, rectMidX, rectMidY, rectRight, rectXYWH } from '../../base/rect.ts'
import { roundHalfAway } from '../../base/text.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import { monthDaySlash } from '../../texts/dates.ts'
import { pullPad } from '../desk-slot.ts'
import { DESK_PAD_SIDE } from '../geometry.ts'
import { daysOfView, type PageView, seenDayOfView } from '../on-page.ts'
import type { PadLoc } from '../records.ts'
import { monthDayWeekday, sideText } from '../side-texts.ts'
import { MEMO_SPACING } from '../spacing.ts'
import { type DayPad, dayPadsOf, pinsOf, type ReadPad, readPads } from './order.ts'
import {
  besideOthers,
  deskLoc,
  layOut,
  movedInto,
  rectOfSquare,
  type Slot,
  slotIn,
  type Square,
  type StoredPad,
  touchPadSide,
} from './squares.ts'

export type Zone = 'top' | 'bottom'

export interface SideRoom {
  readonly paper: Rect
  readonly visible: Rect
  /** The height of one page, where the paper is two above each other. */
  readonly unitH?: number
  /** What is fixed to the paper: rings, tabs. */
  readonly attachments?: readonly Rect[]
  /** The page shows no day, so the upper zone has the whole column. */
  readonly pinOnly?: boolean
  readonly touch?: boolean
}

export interface SideGeometry {
  /** Pixels for a thousandth of the page's height. */
  readonly k: number
  /** The column's left and right edge and its width. */
  readonly A: number
  readonly E: number
  readonly W: number
  /** Its top, the divider between the zones, and its bottom. */
  readonly T: number
  readonly D: number
  readonly B: number
  readonly zones: Readonly<Record<Zone, Rect>>
}

export function sideGeometry({
  paper,
  visible,
  unitH = paper.height,
  attachments = [],
  pinOnly,
}: SideRoom): SideGeometry {
  const onTheLeft = attachments.filter((part) => rectMidX(part) < rectMidX(paper))
  const A = visible.x
  const E = Math.min(paper.x, ...onTheLeft.map(({ x }) => x)) - MEMO_SPACING.innerGap
  const W = Math.max(0, E - A)
  const T = Math.max(paper.y, visible.y)
  const B = Math.max(T, Math.min(rectBottom(paper), rectBottom(visible)))
  const D = pinOnly ? B : clamp(rectMidY(paper), T, B)
  return {
    k: unitH / 1000,
    A,
    E,
    W,
    T,
    D,
    B,
    zones: { top: rectXYWH(A, T, W, D - T), bottom: rectXYWH(A, D, W, B - D) },
  }
}

export const zoneOf = (at: PageKey): Zone => (at === 'pin' ? 'top' : 'bottom')

/** Into the zone, and then into view: a zone may be lower than the pad. */
export function fitIntoZone(y: number, side: number, zone: Rect, visible: Rect): number {
  return movedInto(movedInto(rectXYWH(0, y, side, side), zone), visible).y
}

/** Pads lie a little askew: right at the edge of the screen a corner would be cut off. */
export const leftmostPad = ({ A, W }: SideGeometry, side: number): number =>
  A + clamp(W - side, 0, MEMO_SPACING.innerGap)

export interface SideSpot extends Square {
  readonly zone: Zone
  /** It does not stand where it is stored. */
  readonly pushed?: true
  /** It is stored on the right of the book, where this layout has no place. */
  readonly mirrored?: true
}

/** Null where the column is narrower than the pad. */
export function placeSidePad(
  loc: Pick<PadLoc, 'at' | 'side' | 'dx' | 'dy'>,
  side: number,
  geo: SideGeometry,
  { paper, visible, touch }: SideRoom,
  others: readonly Square[] = [],
): SideSpot | null {
  if (geo.W < side) return null
  const { dx = 0, dy = 0 } = loc
  const zone = zoneOf(loc.at)
  const wantedX = paper.x - (touch ? pullPad({ dx, dy: 0 }, 0, 1000).dx : dx) * geo.k - side
  const wantedY = paper.y + dy * geo.k
  const fit = (y: number) => fitIntoZone(y, side, geo.zones[zone], visible)
  const [x, y] = [clamp(wantedX, leftmostPad(geo, side), geo.E - side), fit(wantedY)]
  return {
    zone,
    x,
    y: besideOthers({ x, y, s: side }, others, MEMO_SPACING.stack, fit),
    s: side,
    ...((x !== wantedX || y !== wantedY) && { pushed: true }),
    ...(loc.side === 'r' && { mirrored: true }),
  }
}

export function freeSlot(zone: Zone, side: number, geo: SideGeometry, others: readonly Rect[] = []): Slot | null {
  const { slotGap: margin, rowGap: gap, cascade } = MEMO_SPACING
  const area = insetRect(geo.zones[zone], 0, leftmostPad(geo, side) - geo.A, 0, 0)
  return slotIn(area, side, others, { margin, gap, cascade, bottom: area.y + Math.max(area.height, side) })
}

export interface SidePad extends SideSpot {
  readonly id: string
  readonly tag: string | null
  /** It has no spot of its own. */
  readonly slot?: true
  readonly lost?: true
}

export interface SideLayout {
  readonly geo: SideGeometry
  readonly pads: readonly SidePad[]
  readonly collapsed?: true
  /** The pads that the column does not show. */
  readonly tab?: { readonly count: number; readonly ids: readonly string[] }
}

export interface SideContent {
  readonly page: PageView
  readonly today: DayKey
  readonly pads: readonly StoredPad[]
  readonly collapsed?: boolean
  readonly phone?: boolean
}

/** Null on the pages of a phone that have no desk beside them. */
export function memoViewLayout(
  room: SideRoom,
  { page, today, pads, collapsed, phone }: SideContent,
): SideLayout | null {
  if (phone && (page.kind === 'month' || page.kind === 'home')) return null
  const geo = sideGeometry(room)
  const read = readPads(pads)
  const sideOf = ({ view }: Pick<ReadPad, 'view'>) =>
    room.touch ? touchPadSide(view.sz, { unitH: geo.k * 1000 }) : DESK_PAD_SIDE[view.sz]
  type Pad = ReadPad & Partial<DayPad> & { readonly isGuest?: boolean | undefined }
  const ofDays = dayPadsOf(read, room.pinOnly ? [] : daysOfView(page, today))
  const ordered: Pad[] = [...pinsOf(read), ...ofDays.map((pad) => ({ ...pad, isGuest: pad.view.onMemo }))]
  const tabOf = (hidden: Pad[]) => ({ count: hidden.length, ids: hidden.map(({ id }) => id) })
  if (collapsed) return { geo, pads: [], collapsed, tab: tabOf(ordered) }

  const named = ({ id, tag, view }: Pad) => ({
    id,
    tag: tag ?? null,
    ...(view.lost && { lost: true as const }),
  })
  const placed = layOut<Pad, SidePad>(
    ordered,
    (pad, others) => {
      const spot = placeSidePad(pad.view, sideOf(pad), geo, room, others)
      return spot && { ...named(pad), ...spot }
    },
    (pad, others) => {
      const zone = zoneOf(pad.view.at)
      const free = freeSlot(zone, sideOf(pad), geo, squaresIn(zone, others))?.rect
      return free ? { ...named(pad), zone, x: free.x, y: free.y, s: free.width, slot: true } : null
    },
  )
  const hidden = ordered.filter(({ id }) => !placed.some((pad) => pad.id === id))
  return { geo, pads: placed, ...(hidden.length > 0 && { tab: tabOf(hidden) }) }
}

export function squaresIn(zone: Zone, pads: readonly SideSpot[]): Rect[] {
  return pads.filter((pad) => pad.zone === zone).map(rectOfSquare)
}

/** New pads come down in eight steps and then start over. */
export function defaultDeskLoc(at: PageKey, k: number, count = 0): PadLoc {
  const shift = roundHalfAway(MEMO_SPACING.cascade / k) * (count % 8)
  return deskLoc(at, 'l', MEMO_SPACING.defaultDx + shift, (at === 'pin' ? 0 : MEMO_SPACING.split) + shift)
}

export function locFromSideRect(rect: Rect, paper: Rect, k: number, at: PageKey): PadLoc {
  return deskLoc(at, 'l', Math.max(0, paper.x - rectRight(rect)) / k, (rect.y - paper.y) / k)
}

/** The head of the lower zone. */
export function sideDayLabel(page: PageView, today: DayKey): string | null {
  const days = daysOfView(page, today)
  if (days.length === 0) return null
  if (days.length > 2)
    return sideText('zone.bottom.week', { from: monthDaySlash(days[0]!), to: monthDaySlash(days.at(-1)!) })
  const day = seenDayOfView(page, today)
  return sideText(day === today ? 'zone.bottom.today' : 'zone.bottom.day', { mdw: monthDayWeekday(day) })
}

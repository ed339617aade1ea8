// The column of pads beside the paper of a phone: where they stand, what a tap does, and how the camera finds them.
import { clamp } from '../../base/numbers.ts'
import { type Rect, rectMidX, rectMidY, type Size, unionOfRects } from '../../base/rect.ts'
import type { DayKey, PageKey } from '../../records/types.ts'
import { PAD_SIDE, PAD_SIZES, type PadSize } from '../geometry.ts'
import type { PageView } from '../on-page.ts'
import type { PadLoc } from '../records.ts'
import { PAD_GEOMETRY, padGeometryOnPage, type TouchBookFrame } from './book-frame.ts'
import {
  defaultDeskLoc,
  freeSlot,
  locFromSideRect,
  memoViewLayout,
  type SideGeometry,
  sideGeometry,
  type SidePad,
  squaresIn,
  zoneOf,
} from './side-column.ts'
import { type SideCarry, type SideDrop, sideDrop } from './side-drop.ts'
import { rectOfSquare, type Square, type StoredPad, touchPadSide } from './squares.ts'

export interface TouchSidePad extends SidePad {
  /** A small pad is brought closer first. */
  readonly tap: 'approach' | 'approachWrite' | 'write'
  /** The side of the area that takes the tap. */
  readonly hit: number
  readonly pin: boolean
}

export interface TouchSideLayout {
  readonly env: ReturnType<typeof padGeometryOnPage>
  readonly geo: SideGeometry
  readonly pads: readonly TouchSidePad[]
  readonly hidden: readonly string[]
  readonly collapsed: boolean
}

export function touchDeskSideLayout(
  frame: TouchBookFrame,
  pads: readonly StoredPad[],
  page: PageView,
  today: DayKey,
  collapsed = false,
): TouchSideLayout | null {
  const env = padGeometryOnPage(frame)
  const layout = memoViewLayout(env, { page, today, pads, collapsed, phone: frame.phone })
  if (!layout) return null
  return {
    env,
    geo: layout.geo,
    pads: layout.pads.map((pad) => touchedPad(pad, frame.platform)),
    hidden: collapsed ? [] : (layout.tab?.ids ?? []),
    collapsed,
  }
}

export function touchedPad(pad: SidePad, platform: TouchBookFrame['platform']): TouchSidePad {
  const target = PAD_GEOMETRY.target[platform]
  return {
    ...pad,
    tap: pad.s < target ? 'approach' : pad.s < PAD_GEOMETRY.approachBelow ? 'approachWrite' : 'write',
    hit: Math.max(pad.s, target),
    pin: pad.zone === 'top' && pad.s > PAD_GEOMETRY.pinAbove,
  }
}

/** `seen` tells whether the new pad will be in view. */
export function touchDeskFreeSpot(
  frame: TouchBookFrame | null,
  layout: TouchSideLayout | null,
  at: PageKey,
  sz: PadSize,
  count = 0,
): { loc: PadLoc; seen: boolean } {
  if (frame && layout && !layout.collapsed) {
    const { env, geo, pads } = layout
    const slot = freeSlot(zoneOf(at), touchPadSide(sz, env), geo, squaresIn(zoneOf(at), pads))
    if (slot) return { loc: locFromSideRect(slot.rect, env.paper, geo.k, at), seen: true }
  }
  const k = layout?.geo.k ?? (frame ? padGeometryOnPage(frame).unitH / 1000 : 1)
  return { loc: defaultDeskLoc(at, k, count), seen: false }
}

export function touchSideDrop(
  frame: TouchBookFrame,
  page: PageView,
  today: DayKey,
  carry: Omit<SideCarry, 'rect'> & Square,
): SideDrop {
  return sideDrop({ ...padGeometryOnPage(frame), page, today }, { ...carry, rect: rectOfSquare(carry) })
}

/** The largest size up to the wanted one that the column has room for. */
export function fittingPadSize(frame: TouchBookFrame, wanted: PadSize = 'm'): PadSize {
  const env = padGeometryOnPage(frame)
  const { W } = sideGeometry(env)
  return PAD_SIZES.findLast((sz) => PAD_SIDE[sz] <= PAD_SIDE[wanted] && touchPadSide(sz, env) <= W) ?? wanted
}

interface CameraAsk {
  readonly paper: Rect
  readonly pads: readonly Rect[]
  readonly view: Size
  /** The zoom at which the rectangles were measured. */
  readonly z: number
  readonly minZ: number
  readonly maxZ: number
  readonly margin?: number
}

/** Shows the paper with its pads; where they lie too far out for that, the nearest pad. */
export function touchCamera({ paper, pads, view, z, minZ, maxZ, margin = 16 }: CameraAsk): { z: number; box: Rect } {
  const box = unionOfRects([paper, ...pads])
  const share = (side: keyof Size) => (view[side] - 2 * margin) / Math.max(1, box[side])
  const fitting = z * Math.min(share('width'), share('height'))
  const distance = (pad: Rect) => Math.hypot(rectMidX(pad) - rectMidX(paper), rectMidY(pad) - rectMidY(paper))
  const nearest = fitting < minZ ? pads.toSorted((a, b) => distance(a) - distance(b))[0] : undefined
  return { z: clamp(fitting, minZ, maxZ), box: nearest ?? box }
}

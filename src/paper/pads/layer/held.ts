// An item under the pointer, and where that puts it in the window.
import { type Rect, type Point } from '../../../core/base/rect.ts'
import { PAGE_SIZE } from '../../../core/pads/geometry.ts'
import type { PageItem } from '../../../core/pads/page-items.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { stickerAngle, stickerScale } from '../../../core/pads/placing.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import type { CarryStart } from '../desk-link.ts'
import { accentOfDay, dayOfItem } from './item-state.ts'
import type { LayerFrame } from './live-layers.ts'

/** `x` and `y` are a pad's corner or a sticker's centre, in units of the page. */
interface Shown extends Point {
  /** As both were when the press began. */
  readonly item: PageItem
  readonly frame: LayerFrame
}

export interface Held extends Shown {
  /** The pointer from the item's centre, in pixels. */
  readonly grab: Point
  readonly lean: number
  readonly lifted: boolean
  /** Outside the window, or over the other of two pages: something else draws it then. */
  readonly away: boolean
  readonly cross: boolean
  /** A sticker that could not stick here. */
  readonly refuse: boolean
  /** While a handle is dragged. */
  readonly s?: number
  readonly r?: number
}

export const spotOnScreen = ({ x, y, frame: { left, top, u } }: Shown): Point => ({ x: left + x * u, y: top + y * u })

/** The room that the item takes at a point of its page. */
export function boxAt(item: PageItem, { x, y }: Point): Rect {
  if (item.kind === 'pad') return { x, y, width: item.w, height: item.h }
  return { x: x - item.side / 2, y: y - item.side / 2, width: item.side, height: item.side }
}

/** A folded pad is carried as its whole square. */
export function boxOnScreen(held: Shown): Rect {
  const { x, y, width } = boxAt(held.item, held)
  return { ...spotOnScreen({ ...held, x, y }), width: width * held.frame.u, height: width * held.frame.u }
}

export function centreOnScreen(held: Shown): Point {
  const { x, y, width, height } = boxOnScreen(held)
  return { x: x + width / 2, y: y + height / 2 }
}

/** How many pixels its centre lies outside the page; 0 or less on it. */
export function outsideBy(held: Shown, page: PaperPage): number {
  const { left, top, u } = held.frame
  const { width, height } = PAGE_SIZE[page.kind]
  const { x, y } = centreOnScreen(held)
  return Math.max(left - x, x - left - width * u, top - y, y - top - height * u)
}

/** Null for what cannot leave its page. */
export function carryStartOf(held: Held, page: PaperPage): CarryStart | null {
  const { item, grab } = held
  const { width } = boxOnScreen(held)
  if (item.kind === 'deco') {
    const { k, r } = item.read
    const accent = accentOfDay(plannerStore.getState(), dayOfItem(item, page))
    return k === null ? null : { source: 'sticker', id: item.id, k, r, side: Math.round(width), accent }
  }
  if (item.box) return null
  const { at, sz, look, text, fold } = item.read
  const share = (offset: number) => Math.min(Math.max(0.5 + offset / width, 0), 1)
  return { source: 'paper', id: item.id, at, sz, look, text, fold, grab: { fx: share(grab.x), fy: share(grab.y) } }
}

type Pointer = Pick<PointerEvent, 'clientX' | 'clientY' | 'shiftKey'>

export function handleScale(held: Held, down: Pointer, now: Pointer): number {
  const centre = centreOnScreen(held)
  const distance = ({ clientX, clientY }: Pointer) => Math.hypot(clientX - centre.x, clientY - centre.y)
  const before = held.item.kind === 'deco' ? held.item.read.s : 100
  return stickerScale(before * (distance(down) > 0 ? distance(now) / distance(down) : 1))
}

const UPRIGHT_WITHIN = 4
const SHIFT_STEP = 15

export function handleAngle(held: Held, { clientX, clientY, shiftKey }: Pointer): number {
  const centre = centreOnScreen(held)
  const degrees = (Math.atan2(clientX - centre.x, centre.y - clientY) * 180) / Math.PI
  if (shiftKey) return stickerAngle(Math.round(degrees / SHIFT_STEP) * SHIFT_STEP)
  return Math.abs(degrees) <= UPRIGHT_WITHIN ? 0 : stickerAngle(degrees)
}

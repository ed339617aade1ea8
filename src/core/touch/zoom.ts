// How far the paper of the touch forms zooms, where it comes to rest, and what a finger may do at which zoom.
import { clamp, clamp01 } from '../base/numbers.ts'
import type { Point } from '../base/rect.ts'
import { roundHalfAway } from '../base/text.ts'
import { DESK_VIEW } from '../desk/desk-view.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import type { PageKind } from '../records/types.ts'
import { translate } from '../texts/translate.ts'

export const ZOOM = {
  min: 0.5,
  max: 3,
  steps: [0.5, 0.6, 0.8, 1, 1.5, 2, 2.5, 3],
  /** A zoom that ends in this band was meant to be the whole page. */
  snap: [0.92, 1.08],
  doubleTap: 2,
  fitMs: 220,
  quickMs: 160,
} as const

export const ZOOM_FLOOR = { zoomedAbove: 1.01, deskBelow: 0.995, zMin: 0.5, blend: 1.25 } as const

export const ZOOM_EPSILON = 1e-6

export type ZoomDevice = 'tablet' | 'phone' | 'desktop'

export const isWholeZoom = (z: number): boolean => Math.abs(z - 1) < ZOOM_EPSILON
export const isZoomedIn = (z: number): boolean => z > ZOOM_FLOOR.zoomedAbove

export function zoomLimits(device: ZoomDevice, atLeastOne = false): { readonly min: number; readonly max: number } {
  return { min: atLeastOne ? 1 : ZOOM.min, max: device === 'tablet' ? ZOOM.max : Infinity }
}

/** The zoom at which a gesture that ends at `z` comes to rest. */
export function clampZoomStep(z: number, device: ZoomDevice = 'tablet', atLeastOne = false): number {
  const { min, max } = zoomLimits(device, atLeastOne)
  const held = clamp(z, min, max)
  return held >= ZOOM.snap[0] && held <= ZOOM.snap[1] ? 1 : held
}

/** Beyond its limits the paper still gives way a little while the fingers hold it. */
export function rubberZoom(z: number, device: ZoomDevice = 'tablet', atLeastOne = false): number {
  const { min, max } = zoomLimits(device, atLeastOne)
  if (z < min) return Math.max(0.75 * min, min - (min - z) * 0.45)
  return z > max ? max + (z - max) * 0.3 : z
}

export function nextZoomStep(z: number, direction: number): number {
  if (direction < 0) return ZOOM.steps.findLast((step) => step < z - 1e-9) ?? ZOOM.min
  return ZOOM.steps.find((step) => step > z + 1e-9) ?? ZOOM.max
}

/** The zoom that a double tap leads to. */
export const doubleTapZoom = (z: number): number => (isWholeZoom(z) ? ZOOM.doubleTap : 1)

export const fitLabel = (): string => translate('전체 보기')

/** What the zoom pill says; nothing at a zoom that reads as 100 %. */
export function zoomLabel(z: number): string | null {
  const percent = roundHalfAway(z * 100)
  return percent === 100 ? null : translate('전체 보기 · {percent}%', { percent })
}

export interface ZoomFloor {
  readonly floor: number
  /** Pinching on below the floor tilts the desk towards the shelf. */
  readonly forward: boolean
  /** The pinch stops at the whole page, with a tick. */
  readonly detent: boolean
}

/** How far a pinch that starts at `z0` may close. */
export function zoomFloorFor({ z0, shelf, a11y }: { z0: number; shelf: boolean; a11y: boolean }): ZoomFloor {
  if (isZoomedIn(z0)) return { floor: 1, forward: false, detent: true }
  if (a11y) return { floor: 1, forward: false, detent: false }
  if (shelf) return { floor: ZOOM_FLOOR.zMin, forward: true, detent: false }
  if (z0 < ZOOM_FLOOR.deskBelow) return { floor: ZOOM_FLOOR.zMin, forward: false, detent: false }
  return { floor: 1, forward: false, detent: true }
}

/** Below the smallest zoom the paper stays, and the pinch becomes the progress `p` of the desk's tilt. */
export function pinchToDesk({ zRaw, zMin }: { zRaw: number; zMin: number }): { z: number; p: number } {
  if (zRaw >= zMin) return { z: zRaw, p: 0 }
  const { dead, full } = DESK_VIEW.pinch
  return { z: zMin, p: clamp01((zMin / zRaw - dead) / (full - dead)) }
}

const SAMPLES = 8
const RATE_WINDOW_MS = 80

/** How fast the fingers of a pinch open or close. */
export class PinchSpeed {
  #samples: { readonly t: number; readonly r: number }[] = []

  /**
   * `t` is when the fingers were there, not when the page is told: a busy machine tells of several moves at once, and a slow pinch
   * would pass for a quick one. `r` is their distance ÷ that at the start.
   */
  add(t: number, r: number): void {
    this.#samples = [...this.#samples, { t, r }].slice(-SAMPLES)
  }

  /** Above 0 while they open; the logarithm of their ratio for each second. */
  get rate(): number {
    const last = this.#samples.at(-1)
    if (!last) return 0
    const earlier = this.#samples.findLast(({ t }) => last.t - t >= RATE_WINDOW_MS) ?? this.#samples[0]!
    const seconds = (last.t - earlier.t) / 1000
    return seconds > 0 && last.r > 0 && earlier.r > 0 ? Math.log(last.r / earlier.r) / seconds : 0
  }
}

/** Where a press began: `pad` is a memo pad that lies on the desk, `outside` the bare desk. */
export type GestureSpot = 'page' | 'timetable' | 'zone' | 'memo' | 'pad' | 'outside'

export interface GestureRights {
  readonly turns: boolean
  readonly moves: boolean
}

/** Whether one finger may turn pages or move the view. `boardBigger`: the desk is larger than the view at this zoom. */
export function gestureRights(
  z: number,
  spot: GestureSpot,
  { pen = false, boardBigger = false }: { pen?: boolean; boardBigger?: boolean } = {},
): GestureRights {
  if (pen || spot === 'pad') return { turns: false, moves: false }
  if (isZoomedIn(z)) return { turns: false, moves: spot === 'outside' }
  if (z < 1 - ZOOM_EPSILON && spot === 'outside') return { turns: false, moves: boardBigger }
  return { turns: true, moves: false }
}

/** What a page leaves blank at its sides, in design units. */
export const pageMargins = (kind: PageKind) =>
  kind === 'daily' ? { left: 40, top: 36, right: 40, bottom: 104 } : { left: 30, top: 24, right: 30, bottom: 40 }

/** Only blank paper zooms by a double tap: everywhere else the first tap has begun to write. */
export function doubleTapAllowedAt({ x, y }: Point, kind: PageKind, onEdge: boolean): boolean {
  const { left, top, right, bottom } = pageMargins(kind)
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  return onEdge || x < left || y < top || x > width - right || y > height - bottom
}

// The fixed numbers of the lit desk, in centimetres unless they say otherwise.
import type { Size } from '../../base/rect.ts'
import { DESK_VIEW } from '../desk-view.ts'

/** How much of the desk's light and shade the paper takes on. */
export interface PaperLight {
  /** The most that it darkens, and the most that it is tinted. */
  readonly share: number
  readonly tint: number
  /** The least light where one writes, and at its edge. */
  readonly floorCenter: number
  readonly floorEdge: number
  readonly spread: number
  /** The share of the tint that is kept of bluish light. */
  readonly coolTint: number
  readonly fall?: PaperFall
}

/** A lantern's light that runs out over `edge` of the paper, from `lit` to `dark`. */
export interface PaperFall {
  readonly lit: number
  readonly edge: number
  readonly dark: number
  readonly tint: number
  readonly coolTint: number
}

export const DESK_SCENE_CONSTANTS = {
  frame: { pageCm: DESK_VIEW.pageCm, extent: { x0: -84, x1: 84, y0: -42, y1: 42 } },
  eye: [0, 34, 42],
  /** The camera that sees a room, in pixels of its plate. */
  plate: { w: 3072, h: 1728, horizonRow: 1080, edgeRow: 1581, f: 2400, focusCm: 55, cocInfPx: 10 },
  heights: { book: 1.4, bookEdge: 0.8, memoPad: 0.5 },
  shadow: {
    dark: 0.85,
    overK: 0.35,
    maxA: 0.9,
    paperMaxA: 0.35,
    maxLen: 3,
    minBlurCm: 0.05,
    minA: 0.01,
    contact: { blurK: 0.35, blurMinCm: 0.03, a: 0.22, aKey: 0.5, shiftK: 0.1, tone: 0.22 },
  },
  lamp: { softDeg: 8, spill: 0.06 },
  room: { deskTop: 72 },
  field: { exposure: { day: 1.12, evening: 1.22 }, ambientTilt: { k: 0.16, reachCm: 70 }, minPenCm: 0.12 },
  paper: {
    day: { share: 0.4, tint: 0.55, floorCenter: 0.92, floorEdge: 0.86, spread: 0.055, coolTint: 0.3 },
    evening: { share: 0.6, tint: 0.6, floorCenter: 0.93, floorEdge: 0.84, spread: 0.09, coolTint: 0.3 },
  },
} as const

/** `relief`: how much the grain stands out in slanting light. `stains`: broad unevenness that hides the tile's repeats. */
export interface DeskSurface {
  readonly relief: number
  readonly stains: { readonly amp: number; readonly cm: number; readonly seed: number }
}

const surface = (relief: number, amp: number, cm: number, seed: number): DeskSurface => ({
  relief,
  stains: { amp, cm, seed },
})

const DESK_SURFACES: Readonly<Record<string, DeskSurface>> = {
  school: surface(0.15, 0.05, 26, 11),
  white: surface(0.05, 0.018, 34, 61),
  beach: surface(1, 0.06, 40, 31),
  cafe: surface(0.25, 0.05, 24, 21),
  library: surface(0.2, 0.11, 40, 41),
  linen: surface(0.6, 0.08, 46, 51),
  night: surface(0.2, 0.05, 26, 71),
}

export const deskSurfaceOf = (theme: string): DeskSurface => DESK_SURFACES[theme] ?? surface(0, 0.03, 30, 1)

/** Plate pixel (px, py) lies at (x + s × px, y + s × py) of the view. */
export interface PlateFit {
  readonly s: number
  readonly x: number
  readonly y: number
}

/** The plate's horizon lies on the view's, and it covers the view's width, its top and the way down to the desk. */
export function plateProjection({ view, hzY, edgeY }: { view: Size; hzY: number; edgeY: number }): PlateFit {
  const { w, horizonRow, edgeRow } = DESK_SCENE_CONSTANTS.plate
  const s = Math.max((edgeY - hzY) / (edgeRow - horizonRow), view.width / w, hzY / horizonRow)
  return { s, x: (view.width - w * s) / 2, y: hzY - horizonRow * s }
}

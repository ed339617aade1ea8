// The pictures that the six scenes are painted from, and where each lies. In centimetres from the middle of the book:
// x to the right, y towards the viewer, z up.
import { clamp, clamp01 } from '../base/numbers.ts'
import type { Rect } from '../base/rect.ts'
import type { DeskTime } from './themes.ts'
import type { Vector3 } from './tilt-camera.ts'

export type Bounds = readonly [x0: number, y0: number, x1: number, y1: number]

/** A picture that lies on the ground. */
export interface Plate {
  readonly file: string
  readonly rect: Bounds
  /** The width of its soft edge. */
  readonly feather: number
  readonly fadeCm?: number
}

/** Everything beyond the plates, in degrees: `lon` to each side. */
export interface Panorama {
  readonly file: string
  readonly eye: Vector3
  readonly lon: number
  readonly latMin: number
  readonly latMax: number
}

/** A picture that stands upright with the middle of its foot `at` a point of the ground. */
export interface Standing {
  readonly file: string
  readonly at: readonly [x: number, y: number]
  readonly w: number
  readonly h: number
}

export interface SceneTimePictures {
  readonly wide: Plate
  readonly near: Plate
  readonly detail: Plate
  readonly far: Plate
  readonly pano: Panorama
  readonly standing: readonly Standing[]
}

export type ScenePictures = Readonly<Record<DeskTime, SceneTimePictures>>
export type PlatePart = 'wide' | 'near' | 'detail'

/** Where the origin lies in the view, and the view's pixels for each centimetre. */
export interface DeskPlace {
  readonly cx: number
  readonly cy: number
  readonly k: number
}

interface Row {
  readonly wide: Bounds
  readonly near: Bounds
  readonly far: Bounds
  readonly fadeCm: number
  readonly pano: Omit<Panorama, 'file'>
  readonly lamp?: Omit<Standing, 'file'> & { readonly name: string; readonly only?: DeskTime }
}

const DETAIL: Bounds = [-20, -20, 20, 20]

function picturesOf(prefix: string, { wide, near, far, fadeCm, pano, lamp }: Row): ScenePictures {
  const at = (time: DeskTime): SceneTimePictures => {
    const file = (part: string) => `${prefix}_${time}_${part}`
    return {
      wide: { file: file('wide'), rect: wide, feather: 8 },
      near: { file: file('near'), rect: near, feather: 10 },
      detail: { file: file('detail'), rect: DETAIL, feather: 10 },
      far: { file: file('far'), rect: far, feather: 0, fadeCm },
      pano: { ...pano, file: file('pano') },
      standing:
        lamp && (lamp.only ?? time) === time ? [{ file: file(lamp.name), at: lamp.at, w: lamp.w, h: lamp.h }] : [],
    }
  }
  return { day: at('day'), evening: at('evening') }
}

const baked = {
  wide: [-110, -64, 110, 70],
  near: [-34, -38, 34, 38],
  fadeCm: 10,
  pano: { eye: [0, 70.79, 33], lon: 70, latMin: -50, latMax: 45 },
} as const

export const SCENE_PICTURES: ReadonlyMap<string, ScenePictures> = new Map(
  Object.entries({
    beach: picturesOf('desk_beach', {
      wide: [-110, -60, 110, 70],
      near: [-32, -26, 32, 26],
      far: [-130, -175, 130, -30],
      fadeCm: 16,
      pano: { eye: [0, 80, 35], lon: 70, latMin: -40, latMax: 50 },
      lamp: { name: 'lantern', only: 'evening', at: [-18, -75], w: 16, h: 22 },
    }),
    sakura: picturesOf('desk_sakura', {
      wide: [-96, -50, 96, 50],
      near: [-28, -34, 28, 34],
      far: [-150, -54, 150, -46],
      fadeCm: 6,
      pano: { eye: [0, 80, 35], lon: 69.5938, latMin: -40, latMax: 16.875 },
    }),
    camp: picturesOf('bg_camp', {
      ...baked,
      far: [-230, -229, 280, 0],
      lamp: { name: 'lamp', at: [-19.98, -52], w: 12.92, h: 22.71 },
    }),
    pool: picturesOf('bg_pool', { ...baked, far: [-185.3, -117, 185.3, 0] }),
    picnic: picturesOf('bg_picnic', { ...baked, far: [-120, -73, 120, 0] }),
    space: picturesOf('bg_space', { ...baked, far: [-138.5, -65, 138.5, 0] }),
  }),
)

/** Null for a desk that is painted from a tile. */
export const sceneMetaOf = (id: string): ScenePictures | null => SCENE_PICTURES.get(id) ?? null

export const scenePlates = (
  pictures: SceneTimePictures,
  parts: readonly PlatePart[] = ['wide', 'near', 'detail'],
): Plate[] => parts.map((part) => pictures[part])

export function sceneRectToView({ rect: [x0, y0, x1, y1] }: Pick<Plate, 'rect'>, { cx, cy, k }: DeskPlace): Rect {
  return { x: cx + x0 * k, y: cy + y0 * k, width: (x1 - x0) * k, height: (y1 - y0) * k }
}

const DEGREES = 180 / Math.PI

/** Where a direction meets the panorama. Beyond its ends it meets the outermost pixels. */
export function panoUv({ lon, latMin, latMax }: Panorama, [x, y, z]: Vector3): { u: number; v: number } {
  const latitude = Math.asin(clamp(z, -1, 1)) * DEGREES
  return {
    u: clamp01(0.5 + (Math.atan2(x, -y) * DEGREES) / (2 * lon)),
    v: clamp01((latMax - latitude) / (latMax - latMin)),
  }
}

/** Where the ground begins to fade into the panorama. */
export function farFadeTop(id: string): number | null {
  const far = sceneMetaOf(id)?.day.far
  return far ? far.rect[1] + 0.4 * far.fadeCm! : null
}

export const shadowFadeCm = ({ rect, fadeCm = 0 }: Plate): number =>
  Math.max(fadeCm, Math.min(30, (rect[3] - rect[1]) / 2))

/**
 * The plates that carry the ground on from `edgeCm` into the distance, each fading out over a share of its depth. A gap would show
 * the backdrop's own ground, which is in its place only at full tilt: the lake would have two shores.
 */
export function groundBeyond({ far, wide }: SceneTimePictures, edgeCm: number): { plate: Plate; fadeShare: number }[] {
  const fading = (plate: Plate, cm: number) => ({
    plate,
    fadeShare: Math.min(0.9, cm / (plate.rect[3] - plate.rect[1])),
  })
  const between = far.rect[3] < edgeCm ? [fading(wide, far.rect[3] - wide.rect[1])] : []
  return [fading(far, shadowFadeCm(far)), ...between]
}

/** The evening is laid over the day. */
export function timeLayers(w: number): { time: DeskTime; alpha: number }[] {
  if (w >= 1) return [{ time: 'evening', alpha: 1 }]
  return [{ time: 'day', alpha: 1 }, ...(w > 0 ? [{ time: 'evening' as const, alpha: w }] : [])]
}

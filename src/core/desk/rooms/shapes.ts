// The solids that a room is built from. In centimetres: x to the right, y towards the viewer, z up from the desk's top.
import type { Rgb } from '../light/colour.ts'
import { DESK_SCENE_CONSTANTS } from '../light/constants.ts'
import type { Vector3 } from '../tilt-camera.ts'

export interface RayHit {
  readonly t: number
  readonly p: Vector3
  readonly n: Vector3
  /** Where on its face, in centimetres. */
  readonly u: number
  readonly v: number
  readonly face: number
  readonly mat: Materials
  /** The ray's direction. */
  readonly d: Vector3
}

export interface SurfaceMaterial {
  /** Without one the surface takes no light, and shows `emit` alone. */
  readonly albedo?: Rgb
  readonly gloss?: number
  readonly bump?: readonly [du: number, dv: number]
  readonly emit?: Rgb
}

export type Material = (hit: RayHit) => SurfaceMaterial
/** One for all faces, or one for each; through a face without one the outside shows. */
export type Materials = Material | readonly (Material | null)[]

/** The faces of a box. Those of the room are counted from within, so its `left` is the wall on the right. */
export const FACE = { left: 0, right: 1, back: 2, front: 3, bottom: 4, top: 5 } as const

export interface Extent {
  readonly min: Vector3
  readonly max: Vector3
}

export type Solid = Extent & { readonly mat: Materials; readonly shadow?: false } & (
    | { readonly kind: 'box' }
    /** Upright with caps, or along x and open. */
    | { readonly kind: 'cyl' | 'cylx'; readonly c: Span; readonly r: number }
    | { readonly kind: 'disc'; readonly c: Span; readonly r: number; readonly r2: number; readonly a: number }
  )

export type SceneShape = Solid | (Extent & { readonly kind: 'group'; readonly kids: readonly SceneShape[] })

export interface RoomScene {
  readonly room: Extent & { readonly mat: Materials }
  readonly objs: readonly SceneShape[]
  outside(direction: Vector3): Rgb
  readonly haze: { readonly c: Rgb; readonly at10m: number }
  ao(point: Vector3, normal: Vector3): number
  /** What a shiny surface mirrors. */
  reflect?(point: Vector3, direction: Vector3): Rgb
  /** How much of the sky's light comes this far into the room. */
  daylight?(point: Vector3): number
  /** The key light after it has bounced about the room. */
  readonly gi: number
  readonly giColor: Rgb
}

export type Span = readonly [from: number, to: number]

export const FLOOR_Z = -DESK_SCENE_CONSTANTS.room.deskTop
export const aboveFloor = (height: number): number => FLOOR_Z + height
export const heightOf = (z: number): number => z - FLOOR_Z

export const around = (middle: number, reach: number): Span => [middle - reach, middle + reach]

// Furniture is measured from the floor.

export const extentOf = (x: Span, y: Span, heights: Span): Extent => ({
  min: [x[0], y[0], aboveFloor(heights[0])],
  max: [x[1], y[1], aboveFloor(heights[1])],
})

export const makeBox = (x: Span, y: Span, heights: Span, mat: Materials): Solid => ({
  kind: 'box',
  ...extentOf(x, y, heights),
  mat,
})

export function makeCyl(c: Span, r: number, heights: Span, mat: Materials): Solid {
  return { kind: 'cyl', ...extentOf(around(c[0], r), around(c[1], r), heights), mat, c, r }
}

export function makeCylX(x: Span, y: number, height: number, r: number, mat: Materials): Solid {
  return { kind: 'cylx', ...extentOf(x, around(y, r), around(height, r)), mat, c: [y, aboveFloor(height)], r }
}

/** A level ellipse whose radius `r` is turned by `a` from x. */
export function makeDisc(c: Span, height: number, r: number, r2: number, a: number, mat: Materials): Solid {
  const reach = Math.max(r, r2)
  return { kind: 'disc', ...extentOf(around(c[0], reach), around(c[1], reach), around(height, 0.05)), mat, c, r, r2, a }
}

/** A ray that misses the group's box is spared all that is in it. */
export function makeGroup(kids: readonly SceneShape[]): SceneShape {
  const corner = (pick: typeof Math.min, end: keyof Extent) =>
    [0, 1, 2].map((axis) => pick(...kids.map((kid) => kid[end][axis]!))) as unknown as Vector3
  return { kind: 'group', min: corner(Math.min, 'min'), max: corner(Math.max, 'max'), kids }
}

/** For what is too thin, or shines itself. */
export const shadowless = (solid: Solid): Solid => ({ ...solid, shadow: false })

export const withFace = (face: number, special: Material, others: Material): Material[] =>
  Array.from({ length: 6 }, (_, index) => (index === face ? special : others))

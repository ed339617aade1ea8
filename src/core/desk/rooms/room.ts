// What all rooms are put together from.
import { hexToLinear } from '../light/colour.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { flatMaterial, framedPictureMaterial } from './materials.ts'
import {
  type Extent,
  extentOf,
  FACE,
  makeBox,
  type Material,
  type RoomScene,
  type Solid,
  type Span,
  withFace,
} from './shapes.ts'

/** The furniture stands the same at both times; only colours and lights differ. */
export type RoomBuilder = (evening: boolean) => RoomScene

/**
 * A side left out takes the material of `walls`. The wall behind the viewer has no entry of its
 * own and always does.
 */
interface Surfaces {
  readonly walls: Material
  readonly left?: Material
  readonly right?: Material
  readonly ahead?: Material
  readonly ceiling: Material
  readonly floor: Material
}

/** `shelters` darken what lies under them. */
export function roomShell(
  x: Span,
  y: Span,
  height: number,
  surfaces: Surfaces,
  shelters: readonly Extent[] = [],
): Pick<RoomScene, 'room' | 'ao'> {
  const { walls, left = walls, right = walls, ahead = walls, ceiling, floor } = surfaces
  // The order follows `FACE` as seen from within: index 0 is the wall on the right, 3 the one
  // ahead, and 5, a box's top, is the floor. Swapping entries would paint the wrong wall without
  // any type error.
  const room = { ...extentOf(x, y, [0, height]), mat: [right, left, walls, ahead, ceiling, floor] }
  return { room, ao: (point, normal) => roomOcclusion(room, shelters, point, normal) }
}

/**
 * Starts fully open and multiplies in one factor for each nearby wall pair and each shelter, so a
 * corner gets darker than a single edge.
 */
function roomOcclusion(room: Extent, shelters: readonly Extent[], point: Vector3, normal: Vector3): number {
  let open = 1
  for (let axis = 0; axis < 3; axis++) {
    // Only the nearer of two opposite walls counts. An axis that the surface mostly faces along is
    // skipped, or a wall would darken itself all over. Right at a neighbouring wall 0.68 is left,
    // and 22 cm away about 0.88.
    const toWall = Math.min(point[axis]! - room.min[axis]!, room.max[axis]! - point[axis]!)
    if (Math.abs(normal[axis]!) <= 0.5) open *= 1 - 0.32 * Math.exp(-toWall / 22)
  }
  const [x, y, z] = point
  // A shelter counts only if its underside is above the point, with 6 cm to spare around it. Just
  // below it 0.55 is left, 60 cm further down about 0.83.
  for (const { min, max } of shelters)
    if (min[2] > z && x >= min[0] - 6 && x <= max[0] + 6 && y >= min[1] - 6 && y <= max[1] + 6)
      open *= 1 - 0.45 * Math.exp((z - min[2]) / 60)
  return open
}

type Air = readonly [haze: string, at10m: number, gi: number]

export function airOf(
  evening: boolean,
  day: Air,
  night: Air,
  giColor: string,
): Pick<RoomScene, 'haze' | 'gi' | 'giColor'> {
  // The haze and the strength of the bounced light change with the time; the tint of that light is
  // shared by both.
  const [haze, at10m, gi] = evening ? night : day
  return { haze: { c: hexToLinear(haze), at10m }, gi, giColor: hexToLinear(giColor) }
}

/** From full strength at a window to `least` deep in the room. */
export const dimming = (least: number, distance: number, reach: number): number =>
  least + (1 - least) * Math.exp(-distance / reach)

export function framedPicture(
  x: Span,
  y: Span,
  heights: Span,
  frame: string,
  mount: string,
  fill: Parameters<typeof framedPictureMaterial>[4],
): Solid {
  // The material is given the size of the front in centimetres, so it must be measured from the
  // same spans as the box. The other five faces take the plain frame colour.
  const front = framedPictureMaterial(x[1] - x[0], heights[1] - heights[0], frame, mount, fill)
  return makeBox(x, y, heights, withFace(FACE.front, front, flatMaterial(frame)))
}

/**
 * Items are made in order of their index. Callers that draw from a seeded random source inside
 * `make` depend on that.
 */
export const times = <Item>(count: number, make: (index: number) => Item): Item[] =>
  Array.from({ length: count }, (_, index) => make(index))

// Where a ray meets the shapes of a room. Directions have the length 1.
import { along } from '../light/vector.ts'
import type { Vector3 } from '../tilt-camera.ts'
import {
  type Extent,
  FACE,
  type Materials,
  type RayHit,
  type RoomScene,
  type SceneShape,
  type Solid,
} from './shapes.ts'

/** A ray never hits the surface that it starts on. */
const RAY_EPSILON = 0.001
/**
 * The search for objects starts with this as its range, and a room hit this far off or farther
 * counts as a miss.
 */
const FARTHEST = 1e7

/**
 * The room's box is asked only when no object is hit. An object's distance is never compared with
 * a wall's, so objects have to lie inside the room: one behind a wall would be seen through it.
 */
export function traceScene(
  { objs, room }: Pick<RoomScene, 'objs' | 'room'>,
  origin: Vector3,
  d: Vector3,
): RayHit | null {
  const nearest: Nearest = { t: FARTHEST, solid: null }
  search(objs, origin, d, nearest, false)
  return nearest.solid ? hitOn(nearest.solid, origin, d, nearest.t) : traceRoomBox(room, origin, d)
}

/** Walls throw no shadows here: the gobos say where the sun comes in. */
export function isShadowed(shapes: readonly SceneShape[], origin: Vector3, d: Vector3, range: number): boolean {
  return search(shapes, origin, d, { t: range, solid: null }, true)
}

/**
 * One such record is shared by the whole recursion. Each hit shortens `t`, so shapes that come
 * later are tested against a shorter ray.
 */
interface Nearest {
  t: number
  solid: Solid | null
}

/** A shadow ray stops at the first thing in its way, and answers true. */
function search(
  shapes: readonly SceneShape[],
  origin: Vector3,
  d: Vector3,
  nearest: Nearest,
  forShadow: boolean,
): boolean {
  for (const shape of shapes) {
    // Passing the nearest distance so far drops a shape, or a whole group with all its kids, whose
    // bounds begin behind a hit already found.
    const entry = entryInto(shape, origin, d, nearest.t)
    if (entry === Infinity) continue
    if (shape.kind === 'group') {
      if (search(shape.kids, origin, d, nearest, forShadow)) return true
    } else if (!forShadow || shape.shadow !== false) {
      // For a box the entry into its bounds is already the exact distance. From within it equals
      // `RAY_EPSILON`, which the strict comparison below refuses, so a box is not hit from inside.
      const t = shape.kind === 'box' ? entry : distanceTo(shape, origin, d)
      if (!(t > RAY_EPSILON && t < nearest.t)) continue
      if (forShadow) return true
      nearest.t = t
      nearest.solid = shape
    }
  }
  return false
}

/** Infinity for a miss; `RAY_EPSILON` from within. */
function entryInto({ min, max }: Extent, origin: Vector3, d: Vector3, range: number): number {
  let entry = RAY_EPSILON
  let exit = range
  for (let axis = 0; axis < 3; axis++) {
    const low = min[axis]! - origin[axis]!
    const high = max[axis]! - origin[axis]!
    const speed = d[axis]!
    // A ray along these planes never crosses them, and dividing by its speed could give 0 / 0. It
    // only has to start between them.
    if (Math.abs(speed) < 1e-12) {
      if (low > 0 || high < 0) return Infinity
      continue
    }
    // The ray is inside only while it is between all three pairs of planes: from the last entry to
    // the first exit. With low 10, high 20 and speed 0.5, this axis allows 20 to 40.
    entry = Math.max(entry, (speed > 0 ? low : high) / speed)
    exit = Math.min(exit, (speed > 0 ? high : low) / speed)
    if (entry > exit) return Infinity
  }
  return entry
}

function distanceTo(solid: Exclude<Solid, { kind: 'box' }>, origin: Vector3, d: Vector3): number {
  const { min, max, c, r } = solid
  if (solid.kind === 'disc') {
    // A level ray gives a distance that isn't finite, which fails the ellipse test below. A
    // negative distance may be returned; `search` refuses it.
    const t = ((min[2] + max[2]) / 2 - origin[2]) / d[2]
    const [u, v] = onDisc(solid, along(origin, d, t))
    return (u / r) ** 2 + (v / solid.r2) ** 2 <= 1 ? t : Infinity
  }
  // `c` holds the two coordinates across the axis: y and z for a `cylx`, x and y for an upright
  // cylinder.
  const axis = solid.kind === 'cylx' ? 0 : 2
  const first = axis === 0 ? 1 : 0
  const [x, y, dx, dy] = [origin[first] - c[0], origin[first + 1]! - c[1], d[first], d[first + 1]!]
  const [squared, half] = [dx * dx + dy * dy, x * dx + y * dy]
  // Not a number where the ray passes by, or runs along the axis.
  const side = (-half - Math.sqrt(half * half - squared * (x * x + y * y - r * r))) / squared
  const lengthwise = origin[axis] + side * d[axis]
  // Comparisons with NaN are false, so a ray that misses the side falls through to the caps, or to
  // Infinity for a `cylx`, which has none here.
  if (side > RAY_EPSILON && lengthwise >= min[axis] && lengthwise <= max[axis]) return side
  if (solid.kind === 'cylx') return Infinity
  const toCap = (z: number) => {
    const t = (z - origin[2]) / d[2]
    return t > RAY_EPSILON && (x + t * dx) ** 2 + (y + t * dy) ** 2 <= r * r ? t : Infinity
  }
  return Math.min(toCap(max[2]), toCap(min[2]))
}

/**
 * Turns the point back by the disc's angle. With `a` a quarter turn, an offset of [0, 1] becomes u
 * = 1, v = 0.
 */
function onDisc({ c, a }: Extract<Solid, { kind: 'disc' }>, p: Vector3): [u: number, v: number] {
  const [x, y] = [p[0] - c[0], p[1] - c[1]]
  return [x * Math.cos(a) + y * Math.sin(a), y * Math.cos(a) - x * Math.sin(a)]
}

// prettier-ignore
const NORMALS: readonly Vector3[] = [[-1, 0, 0], [1, 0, 0], [0, -1, 0], [0, 1, 0], [0, 0, -1], [0, 0, 1]]

function hitOn(solid: Solid, origin: Vector3, d: Vector3, t: number): RayHit {
  const { min, max, mat } = solid
  if (solid.kind === 'box') return faceHit(solid, origin, d, (axis) => (d[axis]! > 0 ? min : max), 1)
  const p = along(origin, d, t)
  const hit = (face: number, n: Vector3, u: number, v: number) => ({ t, p, n, u, v, face, mat, d })
  const level = d[2] < 0 ? FACE.top : FACE.bottom
  if (solid.kind === 'disc') return hit(level, NORMALS[level]!, ...onDisc(solid, p))
  const { c, r } = solid
  if (solid.kind === 'cylx') {
    const n: Vector3 = [0, (p[1] - c[0]) / r, (p[2] - c[1]) / r]
    return hit(n[2] > 0 ? FACE.top : FACE.bottom, n, p[0] - min[0], Math.atan2(n[2], n[1]) * r)
  }
  const [x, y] = [(p[0] - c[0]) / r, (p[1] - c[1]) / r]
  const [u, v] = [Math.atan2(y, x) * r, p[2] - min[2]]
  // On the side, x and y have the length 1 but for rounding. Anything clearly shorter was hit on a
  // cap.
  if (x * x + y * y < 1 - 1e-6) return hit(level, NORMALS[level]!, u, v)
  // The larger part of the normal picks the face, numbered as in `NORMALS`: [0.8, 0.6] gives 1,
  // and [0.6, -0.8] gives 2.
  return hit(Math.abs(x) > Math.abs(y) ? Number(x >= 0) : 2 + Number(y >= 0), [x, y, 0], u, v)
}

function traceRoomBox(room: RoomScene['room'], origin: Vector3, d: Vector3): RayHit | null {
  const hit = faceHit(room, origin, d, (axis) => (d[axis]! > 0 ? room.max : room.min), -1)
  return hit.t > RAY_EPSILON && hit.t < FARTHEST ? hit : null
}

/** A ray enters a box by the last of the three planes before it (`order` 1), and meets a room at the first (-1). */
function faceHit(
  box: Extent & { mat: Materials },
  origin: Vector3,
  d: Vector3,
  cornerOf: (axis: number) => Vector3,
  order: 1 | -1,
): RayHit {
  // The start loses to any finite distance: minus Infinity when the largest is sought, Infinity
  // when the smallest is.
  let [t, across] = [-order * Infinity, 0]
  for (let axis = 0; axis < 3; axis++) {
    const distance = (cornerOf(axis)[axis]! - origin[axis]!) / d[axis]!
    if (Math.abs(d[axis]!) >= 1e-12 && order * distance > order * t) [t, across] = [distance, axis]
  }
  const p = along(origin, d, t)
  // The normal always points against the ray. A ray towards smaller x therefore gets face 1, both
  // on the far-x side of a box and on the low-x wall of a room.
  const face = 2 * across + Number(d[across]! < 0)
  const [first, second] = faceAxes(face)
  return {
    t,
    p,
    n: NORMALS[face]!,
    u: p[first] - box.min[first],
    v: p[second] - box.min[second],
    face,
    mat: box.mat,
    d,
  }
}

/** The axes along which a face's u and v run. */
export const faceAxes = (face: number): [0 | 1, 1 | 2] => [face < 2 ? 1 : 0, face < 4 ? 2 : 1]

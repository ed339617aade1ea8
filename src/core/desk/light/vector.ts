// Points and directions over the desk: x to the right, y towards the viewer, z up.
import { degToRad } from '../../base/numbers.ts'
import type { Vector3 } from '../tilt-camera.ts'

export const ORIGIN: Vector3 = [0, 0, 0]

export const dot = (a: Vector3, b: Vector3): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2]
export const lengthOf = (a: Vector3): number => Math.sqrt(dot(a, a))
/** From `from`, `distance` times `direction` on. */
export const along = (from: Vector3, direction: Vector3, distance: number): Vector3 => [
  from[0] + direction[0] * distance,
  from[1] + direction[1] * distance,
  from[2] + direction[2] * distance,
]

/** Straight up where there is no direction. */
export function unit(a: Vector3): Vector3 {
  const length = lengthOf(a)
  return length > 0 ? [a[0] / length, a[1] / length, a[2] / length] : [0, 0, 1]
}

/** In degrees: an azimuth of 0 is the far side, 90 the right. */
export function directionFromAzEl(azimuth: number, elevation: number): Vector3 {
  const a = degToRad(azimuth)
  const e = degToRad(elevation)
  return [Math.sin(a) * Math.cos(e), -Math.cos(a) * Math.cos(e), Math.sin(e)]
}

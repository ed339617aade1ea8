// The cameras of the open book: the one that sees what the tilted paper's transform shows, and the fixed views for pictures.
import { Matrix4, type PerspectiveCamera, Vector3 } from 'three'
import { degToRad } from '../../../core/base/numbers.ts'
import type { Size } from '../../../core/base/rect.ts'
import type { BookLayout } from '../../../core/book3d/layouts.ts'
import type { TiltPose } from '../../../core/desk/tilt-camera.ts'
import type { FixedCamera } from './stage.ts'

/** The world is in the view's pixels with y upwards; the flat paper lies in z = 0. */
export function aimDeskCamera(
  camera: FixedCamera,
  { theta, d, dx, dy, slide }: TiltPose,
  { width, height }: Size,
): void {
  const [near, far] = [0.02 * d, 40 * d]
  const angle = degToRad(theta)
  const below = dy - height
  const view = new Matrix4()
    .makeRotationX(-angle)
    .setPosition(dx - width / 2, -Math.cos(angle) * below, Math.sin(angle) * below - d)
  const k = near / d
  camera.matrixWorld.copy(view).invert()
  camera.projectionMatrix.makePerspective((-k * width) / 2, (k * width) / 2, k * (height + slide), k * slide, near, far)
  camera.aim()
}

export interface GoldenView {
  readonly layout: BookLayout
  readonly elevation: number
  readonly azimuth: number
  readonly distanceCm: number
  readonly fovY: number
  readonly size: readonly [width: number, height: number]
  readonly target?: readonly [x: number, y: number, z: number]
}

/** The world is the desk's frame. `top` is the height of the top page. */
export function aimGoldenCamera(camera: PerspectiveCamera, view: GoldenView, top: number): void {
  const { distanceCm: distance, size } = view
  const target = new Vector3(...(view.target ?? [0, 0, top]))
  const [up, round] = [degToRad(view.elevation), degToRad(view.azimuth)]
  Object.assign(camera, {
    fov: view.fovY,
    aspect: size[0] / size[1],
    near: Math.max(0.1, distance / 50),
    far: 10 * distance,
  })
  camera.position.set(Math.cos(up) * Math.sin(round), -Math.cos(up) * Math.cos(round), Math.sin(up))
  camera.position.multiplyScalar(distance).add(target)
  if (view.elevation >= 89.999) camera.up.set(0, 1, 0)
  else camera.up.set(0, 0, 1)
  camera.lookAt(target)
  camera.updateProjectionMatrix()
}

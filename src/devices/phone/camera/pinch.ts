// A pinch on the phone's paper, from the second finger's touch to the first one's lift.
import type { TiltHook } from '../../../book/desk/tilt-adapter.ts'
import type { Point } from '../../../core/base/rect.ts'
import { hasDesk, pinchPose, type PinchStart } from '../../../core/touch/camera-pinch.ts'
import { deskClamp } from '../../../core/touch/camera-pose.ts'
import { PinchSpeed, pinchToDesk, ZOOM_FLOOR, zoomFloorFor } from '../../../core/touch/zoom.ts'
import { pinchToShelfOn } from '../../../store/device/desk.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import type { PaperCamera } from './paper-camera.ts'

let tilt: TiltHook | null = null

export const setCameraTilt = (adapter: TiltHook | null): void => void (tilt = adapter)

type Fingers = readonly [Point, Point]

/**
 * The floor of 10 keeps the divisor in `move` above zero: fingers that land 4 apart count as 10,
 * so spreading them to 50 gives a ratio of 5.
 */
const distanceOf = ([a, b]: Fingers) => Math.max(10, Math.hypot(a.x - b.x, a.y - b.y))
const centreOf = ([a, b]: Fingers) => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })

export class Pinch {
  readonly #camera: PaperCamera
  readonly #start: PinchStart
  readonly #distance: number
  readonly #mayTilt: boolean
  readonly #speed = new PinchSpeed()
  #tilted = false
  #stopped = false

  constructor(camera: PaperCamera, fingers: Fingers) {
    const aims = camera.reaim()
    const pose = camera.stage.current()
    const { detent, forward } = zoomFloorFor({ z0: pose.u / aims.fitU, shelf: pinchToShelfOn(), a11y: aims.deskOff })
    this.#camera = camera
    this.#start = { pose, centre: centreOf(fingers), detent }
    this.#distance = distanceOf(fingers)
    this.#mayTilt = forward && hasDesk(aims)
    if (this.#mayTilt) tilt?.prepare?.()
    camera.drive(pose)
  }

  move(fingers: Fingers, time: number): void {
    const { aims, stage } = this.#camera
    const ratio = distanceOf(fingers) / this.#distance
    // Zoom as a share of the fit: a start at 1.5 times the fit with the fingers at half their
    // distance gives 0.75.
    const z = (this.#start.pose.u * ratio) / aims.fitU
    this.#speed.add(time, ratio)
    // Ticks once per pinch, since `#stopped` is not reset when the fingers spread again.
    if (this.#start.detent && z <= 1 && !this.#stopped) {
      this.#stopped = true
      hapticFeedback.tick()
    }
    // Permission is asked only until the tilt has begun; after that the same pinch may go in and
    // out of it freely.
    if (tilt && z < ZOOM_FLOOR.zMin && (this.#tilted || (this.#mayTilt && tilt.allowed()))) {
      this.#tilted = true
      stage.set(aims.deskMinCam)
      return tilt.pinch(pinchToDesk({ zRaw: z, zMin: ZOOM_FLOOR.zMin }).p)
    }
    // Back above the floor the tilt is laid flat and zooming resumes, but `#tilted` stays set so
    // that `end` still releases the adapter.
    if (this.#tilted) tilt?.pinch(0)
    stage.set(pinchPose(aims, this.#start, ratio, centreOf(fingers)))
  }

  /** Fingers that were called off throw nothing. */
  end(thrown = false): void {
    const camera = this.#camera
    const { aims, stage } = camera
    if (!this.#tilted || !tilt) return camera.settlePinched()
    // A pinch that was called off releases with a speed of 0. Unless the tilt goes forward, a pose
    // more than 0.1 percent above the floor settles like a plain pinch, and one at the floor
    // springs to a clamped place on the desk.
    if (tilt.release(thrown ? this.#speed.rate : 0) === 'forward') camera.drive(stage.pose, 'free')
    else if (stage.pose.u > ZOOM_FLOOR.zMin * aims.fitU * 1.001) camera.settlePinched()
    else camera.moveTo('free', deskClamp(aims.kind, stage.pose, aims.pageArea), 'spring')
  }
}

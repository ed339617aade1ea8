// How a closed book is turned: in the cover's preview, and when it is picked from the shelf.
import { clamp, smoothstep } from '../base/numbers.ts'
import { type Point, type Rect, rectCentre, type Size } from '../base/rect.ts'

/** Degrees. */
export interface PreviewPose {
  /**
   * 0 shows the front, 90 the spine; dragging keeps it from -180 to 180.
   */
  readonly yaw: number
  readonly pitch: number
}

export const PREVIEW_POSES = {
  rest: { yaw: 24, pitch: 10 },
  front: { yaw: 0, pitch: 4 },
  spine: { yaw: 90, pitch: 6 },
  side: { yaw: -90, pitch: 6 },
} as const satisfies Record<string, PreviewPose>

export const PREVIEW_SIZE = {
  phone: { width: 108, height: 157 },
  tablet: { width: 176, height: 255 },
} as const satisfies Record<string, Size>

export const SWAY_MS = 4000

/**
 * One full sine wave around the resting yaw. Counted down from `SWAY_MS`, it goes from 24 to 8 at
 * 3000 ms left, to 40 at 1000 ms, and ends at 24 without a jump.
 */
export const swayPose = (remainingMs: number): PreviewPose => ({
  ...PREVIEW_POSES.rest,
  yaw: PREVIEW_POSES.rest.yaw + 16 * Math.sin((2 * Math.PI * remainingMs) / SWAY_MS),
})

/**
 * Each call covers `share` of what is left, so the speed depends on how often it is called. From 0
 * to 24 the yaw goes to 4.8, then 8.64. Such steps never quite arrive, so within 0.15 degrees on
 * both angles the target itself is returned.
 */
export function easePose(from: PreviewPose, target: PreviewPose, share = 0.2): { pose: PreviewPose; done: boolean } {
  const yaw = from.yaw + (target.yaw - from.yaw) * share
  const pitch = from.pitch + (target.pitch - from.pitch) * share
  const done = Math.abs(target.yaw - yaw) < 0.15 && Math.abs(target.pitch - pitch) < 0.15
  return { pose: done ? target : { yaw, pitch }, done }
}

export function dragPose({ yaw, pitch }: PreviewPose, dx: number, dy: number): PreviewPose {
  const turned = yaw + 0.6 * dx
  // One turn is enough for a start within ±180 and a drag of up to 600 pixels: 170 moved by 50
  // gives 200, which becomes -160.
  const wrapped = turned > 180 ? turned - 360 : turned < -180 ? turned + 360 : turned
  return { yaw: wrapped, pitch: clamp(pitch + 0.4 * dy, -10, 40) }
}

/** Angles are radians; `lift` is towards the viewer, in pixels. */
export interface ShelfPose {
  readonly centre: Point
  readonly scale: number
  readonly tilt: number
  readonly turn: number
  readonly open: number
  readonly lift: number
}

const SHELF_TURN = 0.24

export const standingPose = (centre: Point): ShelfPose => ({
  centre,
  scale: 1,
  tilt: -0.06,
  turn: SHELF_TURN,
  open: 0,
  lift: 0,
})

/** From `t` 0 to 1 the book grows towards the middle of the view, opens, and is laid down on `to`. */
export function pickPose(t: number, from: Rect, to: Rect, view: Size): ShelfPose {
  // Growing ends at 0.32 and laying down starts at 0.58, so `through` reaches its lifted value
  // exactly and holds it in between.
  const [grown, laid] = [smoothstep(0, 0.32, t), smoothstep(0.58, 1, t)]
  const through = (start: number, lifted: number, end: number) => {
    const held = start + (lifted - start) * grown
    return held + (end - held) * laid
  }
  // An empty rectangle would otherwise divide by zero below.
  const [width, height] = [Math.max(1, from.width), Math.max(1, from.height)]
  const [start, end] = [rectCentre(from), rectCentre(to)]
  // The tighter limit wins: a 100 by 160 book in a 1000 by 800 view gets min(2.75, 4.5) = 2.75.
  const liftedScale = Math.min((0.55 * view.height) / height, (0.45 * view.width) / width)
  return {
    centre: { x: through(start.x, view.width / 2, end.x), y: through(start.y, 0.42 * view.height, end.y) },
    scale: through(1, liftedScale, (to.height / height) * 1.05),
    tilt: 0.32 * grown - 1.27 * laid,
    turn: SHELF_TURN * (1 - Math.min(1, t / 0.3)),
    open: Math.PI * smoothstep(0.22, 0.68, t),
    lift: 40 * grown * (1 - laid),
  }
}

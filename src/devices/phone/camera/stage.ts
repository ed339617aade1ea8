// The element that carries the page, and those that follow it. Every move is one transform: nothing is laid out or drawn anew.
import { springEasing } from '../../../core/pads/drawer.ts'
import type { CameraPose } from '../../../core/touch/camera-pose.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'

export type MoveMode = 'jump' | 'spring' | 'glide'

export interface StageOwner {
  /** The pose in which followers lie untransformed. */
  home(): CameraPose | null
  /** The stage has been given a pose. */
  posed(pose: CameraPose): void
  rested(zoomed: boolean): void
}

/** A damped spring, or a curve much like it in a web view that knows no easing by points. */
export function springTiming(periodMs: number, damping: number, duration: number) {
  const spring = springEasing(periodMs, damping, duration)
  return {
    duration,
    easing: CSS.supports('animation-timing-function', spring) ? spring : 'cubic-bezier(0.2, 0.9, 0.25, 1)',
  }
}

const TIMINGS = {
  spring: springTiming(250, 0.94, 320),
  glide: { duration: 360, easing: 'cubic-bezier(0.16, 0.7, 0.24, 1)' },
  reduced: { duration: 180, easing: 'ease-out' },
}

export const followers = new Set<HTMLElement>()

const poseTransform = ({ u, x, y }: CameraPose) =>
  `translate(${x.toFixed(3)}px, ${y.toFixed(3)}px) scale(${u.toFixed(5)})`

/** A pose as seen from another one. */
export function relativePose(pose: CameraPose, home: CameraPose): CameraPose {
  const u = pose.u / home.u
  return { u, x: pose.x - u * home.x, y: pose.y - u * home.y }
}

export function snapToPixels({ u, x, y }: CameraPose): CameraPose {
  const snap = (px: number) => Math.round(px * devicePixelRatio) / devicePixelRatio
  return { u, x: snap(x), y: snap(y) }
}

export class Stage {
  /** Where it is, or is on its way to. */
  pose: CameraPose = { u: 0.3, x: 0, y: 0 }
  /** The desk's tilt, as a transform. */
  prefix = ''
  readonly #element: HTMLElement
  readonly #tiltBox: HTMLElement
  readonly #owner: StageOwner
  #animations: Animation[] = []
  #still = false

  constructor(element: HTMLElement, tiltBox: HTMLElement, owner: StageOwner) {
    this.#element = element
    this.#tiltBox = tiltBox
    this.#owner = owner
  }

  get isAnimating(): boolean {
    return this.#animations.length > 0
  }

  /** Fingers or the desk's tilt move it. */
  get isHeld(): boolean {
    return !this.isAnimating && this.#element.hasAttribute('data-in-motion')
  }

  /** Where it is seen right now. */
  current(): CameraPose {
    if (!this.isAnimating) return this.pose
    const { a: u, e: x, f: y } = new DOMMatrixReadOnly(getComputedStyle(this.#element).transform)
    return u > 0 && Number.isFinite(u + x + y) ? { u, x, y } : this.pose
  }

  /** At once, for a hand that holds it. */
  set(pose: CameraPose): void {
    this.stop()
    this.pose = pose
    this.#element.style.transform = poseTransform(pose)
    this.paintFollowers()
  }

  apply(wanted: CameraPose, mode: MoveMode = 'jump', ms?: number): void {
    const [from, to] = [this.current(), snapToPixels(wanted)]
    const zoomed = Math.abs(to.u - from.u) > 1e-4
    const rest = () => {
      this.stop()
      this.setMoving(false)
      this.#owner.rested(zoomed)
    }
    this.set(to)
    if (mode === 'jump' || (!zoomed && Math.abs(to.x - from.x) < 0.5 && Math.abs(to.y - from.y) < 0.5)) return rest()

    const timing = prefersReducedMotion() ? TIMINGS.reduced : { ...TIMINGS[mode], ...(ms && { duration: ms }) }
    const animations = [
      this.#element.animate({ transform: [from, to].map(poseTransform) }, timing),
      ...[...followers].map((each) =>
        each.animate({ transform: [from, to].map((pose) => this.#following(pose) || 'none') }, timing),
      ),
    ]
    this.#animations = animations
    this.setMoving(true)
    animations[0]!.onfinish = () => this.#animations === animations && rest()
    const zoomsOut = to.u < 0.98 * from.u
    if (zoomsOut || this.#still) for (const animation of animations) animation.pause()
    // Zooming out shows paper that is not drawn yet: it gets two frames for that.
    if (zoomsOut)
      requestAnimationFrame(() =>
        requestAnimationFrame(() => {
          if (this.#animations === animations && !this.#still) for (const each of animations) each.play()
        }),
      )
  }

  /** Until `goOn` it stands still under what came down on it, so that a tap and a stroke go to where they were seen to go. */
  hold(): void {
    this.#still = true
    for (const animation of this.#animations) {
      const { currentTime } = animation
      animation.pause()
      // Else it goes on to the next frame, which on a busy phone is another day.
      animation.currentTime = currentTime
    }
  }

  goOn(): void {
    if (this.#still) for (const animation of this.#animations) animation.play()
    this.#still = false
  }

  /** Only then it is a layer of its own, which keeps its pixels; at rest it is drawn sharp for its zoom. */
  setMoving(on: boolean): void {
    this.#element.toggleAttribute('data-in-motion', on)
  }

  setPrefix(transform: string): void {
    this.prefix = this.#tiltBox.style.transform = transform
    this.#tiltBox.toggleAttribute('data-tilted', transform !== '')
    this.paintFollowers()
  }

  paintFollowers(): void {
    const transform = this.#following(this.pose)
    for (const { style } of followers) style.transform = transform
    this.#owner.posed(this.pose)
  }

  stop(): void {
    for (const animation of this.#animations) animation.cancel()
    this.#animations = []
  }

  #following(pose: CameraPose): string {
    const home = this.#owner.home()
    const seen = home && relativePose(pose, home)
    const atHome = !seen || (Math.abs(seen.u - 1) < 1e-6 && Math.abs(seen.x) < 0.01 && Math.abs(seen.y) < 0.01)
    return `${this.prefix} ${atHome ? '' : poseTransform(seen)}`.trim()
  }
}

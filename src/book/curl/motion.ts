// The motion of a page in hand, step by step: it follows a pointer, a swipe or its own glide, and decides where it lands.

import { VelocityRing, springStep } from './finger.ts'
import { CurlPath } from './glide.ts'
import { curlFingerAt, curlProgress, pointerTarget, reachable, type AnyTurn } from './turn-kinds.ts'
import { CURL_TUNING } from './types.ts'
import { vectorOps, zeroPoint } from './vectors.ts'
import { clamp, clamp01 } from '../../core/base/numbers.ts'
import type { Point } from '../../core/base/rect.ts'

/** Where the free corner is, and how fast it moves, in pixels of the page and seconds. */
export interface Corner {
  readonly at: Point
  readonly speed: Point
}

/** Whether a released page turns: a clear fling decides by itself, else how far the page is. */
export function commitsOnRelease(progress: number, fling: number): boolean {
  if (Math.abs(fling) > CURL_TUNING.flingDecisive) return fling > 0
  return progress + 0.5 * fling >= CURL_TUNING.commitProgress
}

const POINTER_LOST_S = 0.25
const SWIPE_LOST_S = 2
const SWIPE_WINDOW_S = 0.1
/** A swipe may pull a little beyond both ends. */
const OVERPULL = 0.03

/** A pointer or a swipe that the corner follows. */
export class CurlTracking {
  readonly input: 'pointer' | 'swipe'
  private readonly turn: AnyTurn
  private readonly start: Point
  private readonly startProgress: number
  private readonly history = new VelocityRing()
  private target: Point
  private travel = 0
  /** The distance between the pointer and the corner where it was taken; it fades. */
  private grab = zeroPoint
  /** A leaf that was caught in the air stays held where it was taken. */
  holdsGrab = false

  constructor(turn: AnyTurn, input: 'pointer' | 'swipe', corner: Point, start: Point, now: number) {
    this.turn = turn
    this.input = input
    this.start = start
    this.startProgress = clamp01(curlProgress(turn, corner))
    this.target = corner
    if (input === 'pointer' && turn.fromCorner) {
      this.target = turn.toPage(start)
      this.grab = vectorOps.sub(corner, this.target)
    }
    this.history.add(this.progress, now)
  }

  get progress(): number {
    return curlProgress(this.turn, this.target)
  }

  pull(point: Point, now: number): void {
    this.aim(pointerTarget(this.turn, point, this.start, this.startProgress), now)
  }

  /** `delta` is negative toward the next page. */
  swipe(delta: number, now: number): void {
    const { span } = this.turn.frame
    const way = this.swipeWay(delta)
    this.travel = clamp(
      this.travel + way,
      (-OVERPULL - this.startProgress) * span,
      (1 + OVERPULL - this.startProgress) * span,
    )
    this.aim(curlFingerAt(this.turn, this.startProgress + this.travel / span), now)
  }

  private swipeWay(delta: number): number {
    return (this.turn.fromCorner ? -delta : delta) * CURL_TUNING.swipeGain
  }

  private aim(target: Point, now: number): void {
    this.target = target
    this.history.add(this.progress, now)
  }

  /** The progress that the release would still gain. */
  fling(now: number, predicted?: Point): number {
    const seconds = this.input === 'swipe' ? SWIPE_WINDOW_S : undefined
    const measured = this.history.velocity(now, seconds) * CURL_TUNING.flingHorizon
    if (!predicted) return measured
    const ahead =
      curlProgress(this.turn, pointerTarget(this.turn, predicted, this.start, this.startProgress)) - this.progress
    return Math.abs(ahead) > Math.abs(measured) && ahead * measured >= 0 ? ahead : measured
  }

  /** The same for a swipe of a known speed, in pixels for each millisecond. */
  flingAt(speed: number): number {
    return (1000 * this.swipeWay(speed) * CURL_TUNING.flingHorizon) / this.turn.frame.span
  }

  /** Nobody told that the pointer went up, or that the swipe ended. */
  isLost(now: number, pointerDown: () => boolean): boolean {
    const silent = now - this.history.lastTime
    return silent > (this.input === 'swipe' ? SWIPE_LOST_S : POINTER_LOST_S) && !pointerDown()
  }

  advance({ at, speed }: Corner, seconds: number): Corner {
    if (!this.holdsGrab) this.grab = vectorOps.mul(this.grab, Math.exp(-seconds / CURL_TUNING.grabFade))
    const target = vectorOps.add(reachable(this.turn, this.target), this.grab)
    const { x, v } = springStep(at, speed, target, CURL_TUNING.followOmega, 1, seconds)
    return { at: x, speed: v }
  }
}

const RATE_CHANGE_S = 0.07

/** A page that moves by itself to one of its ends. */
export class CurlGlide {
  readonly commits: boolean
  private readonly path: CurlPath
  private time = 0
  private rate: number
  rateTarget: number

  constructor(path: CurlPath, commits: boolean, rate: number) {
    this.path = path
    this.commits = commits
    this.rate = this.rateTarget = rate
  }

  get ended(): boolean {
    return this.time >= 1
  }

  advance(seconds: number): Corner {
    this.rate += (this.rateTarget - this.rate) * (1 - Math.exp(-seconds / RATE_CHANGE_S))
    this.time = Math.min(1, this.time + (seconds * this.rate) / this.path.duration)
    return { at: this.path.point(this.time), speed: vectorOps.mul(this.path.velocity(this.time), this.rate) }
  }
}

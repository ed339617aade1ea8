// One flat turn of the open book, from the moment its pages are asked for until it has landed or fallen back.

import { clamp01 } from '../../core/base/numbers.ts'
import { isBoard } from '../../core/page-plan/book-layout.ts'
import type { BookFling } from '../../paper/pads/desk/spread-state.ts'
import { isCodeLoading } from '../../ui/first-need.tsx'
import { nowMs } from '../../ui/input/motion.ts'
import type { TurnPlan } from './book-place.ts'
import {
  angleFromProgress,
  dragProgress,
  dragTravel,
  type LeafDirection,
  type LeafDrag,
  progressFromAngle,
  releaseCommits,
  settleSeconds,
  TURN_DURATIONS,
  TURN_HURRY_RATE,
  turnEase,
} from './leaf-turn.ts'

const FADE_S = 0.25
const easeOutCubic = (time: number) => 1 - (1 - time) ** 3

interface Owner {
  paint(angle: number): void
  ended(landed: boolean): void
}

interface Swing {
  readonly from: number
  readonly to: 0 | 180
  readonly ease: (time: number) => number
  seconds: number
  /** The share of its time that has passed. */
  time: number
}

export class FlatTurn {
  readonly plan: TurnPlan
  /** The turn that was asked for meanwhile. */
  pending: LeafDirection | null = null
  private readonly owner: Owner
  private angle = 0
  /** The book has drawn the pages of the plan. */
  private ready = false
  /** Null while a hand holds the leaf. */
  private swing: Swing | null
  private held: { drag: LeafDrag; readonly grab: number } | null = null
  private hurried = false
  private frame = 0

  constructor(plan: TurnPlan, speed: number, owner: Owner) {
    this.plan = plan
    this.owner = owner
    const seconds = plan.fade ? FADE_S : Math.abs(plan.to - plan.from) > 1 ? TURN_DURATIONS.jump : this.leafSeconds
    this.swing = { from: 0, to: 180, ease: turnEase, seconds: seconds / speed, time: 0 }
  }

  get isHeld(): boolean {
    return this.held !== null
  }

  /** Whether it would land if nobody touched it any more. */
  get isDecided(): boolean {
    return this.swing ? this.swing.to === 180 : this.angle >= 90
  }

  drawn(): void {
    if (this.ready) return
    this.ready = true
    this.owner.paint(this.angle)
    this.run()
  }

  /** Another key: the same way it hurries, the other way it goes back while it is not over the hinge. */
  turn(dir: LeafDirection): void {
    if (this.held) return
    if (dir !== this.plan.dir && !this.plan.fade && this.isDecided && this.angle < 90) return this.settleTo(0)
    this.pending = dir
    if (dir === this.plan.dir) this.hurry()
  }

  hurry(): void {
    if (!this.swing || this.hurried || this.plan.fade) return
    this.hurried = true
    this.swing.seconds /= TURN_HURRY_RATE
  }

  /** A leaf on its way is caught where it is; false for a drag against it. */
  drag(drag: LeafDrag, dir: LeafDirection, fromRest = false): boolean {
    const progress = dragProgress(drag, this.plan.dir)
    if (!this.held && (dir !== this.plan.dir || this.plan.fade)) return false
    this.held = { drag, grab: this.held?.grab ?? (fromRest ? 0 : progressFromAngle(this.angle) - progress) }
    this.swing = null
    this.stop()
    this.angle = angleFromProgress(clamp01(progress + this.held.grab))
    if (this.ready) this.owner.paint(this.angle)
    return true
  }

  release(fling: BookFling | null): void {
    if (!this.held) return
    const { drag } = this.held
    const { dir } = this.plan
    const speed = fling?.axis === drag.axis ? fling.v : 0
    const lands = fling !== null && releaseCommits(progressFromAngle(this.angle), speed, dragTravel(drag, dir), dir)
    this.settleTo(lands ? 180 : 0)
  }

  stop(): void {
    cancelAnimationFrame(this.frame)
  }

  private get leafSeconds(): number {
    return isBoard(this.plan.pages.front.leaf) ? TURN_DURATIONS.board : TURN_DURATIONS.paper
  }

  private settleTo(to: 0 | 180): void {
    const seconds = settleSeconds(progressFromAngle(this.angle), to === 0 ? 0 : 1, this.leafSeconds)
    this.held = null
    if (to === 0) this.pending = null
    this.swing = { from: this.angle, to, ease: easeOutCubic, seconds, time: 0 }
    if (this.ready) this.run()
  }

  private run(): void {
    const { swing } = this
    this.stop()
    if (!swing) return
    // A window that nobody sees draws no frames.
    if (document.hidden) return this.owner.ended(swing.to === 180)
    let last = nowMs()
    const step = () => {
      const now = nowMs()
      // The leaf leads to a blank page until its code has come.
      if (!isCodeLoading()) swing.time = Math.min(1, swing.time + (now - last) / 1000 / swing.seconds)
      last = now
      this.angle = swing.from + (swing.to - swing.from) * swing.ease(swing.time)
      this.owner.paint(this.angle)
      if (swing.time < 1) this.frame = requestAnimationFrame(step)
      else this.owner.ended(swing.to === 180)
    }
    this.frame = requestAnimationFrame(step)
  }
}

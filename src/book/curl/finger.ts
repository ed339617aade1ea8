// The pointer on a corner: when a press becomes a pull, and how far a pull that was thrown would go.

import type { TurnDirection } from '../../core/page/corners.ts'
import { vectorOps, type Point } from './vectors.ts'

const DRAG_PX = 3
const SAMPLE_MS = 80
const SHORTEST_MS = 8
/** What is left of the speed after each millisecond of coasting. */
const GLIDE_DECAY = 0.998

export class PointerTracker {
  readonly dir: TurnDirection
  readonly start: Point
  last: Point
  dragging = false
  private samples: (Point & { readonly t: number })[]

  constructor(direction: TurnDirection, start: Point, time = 0) {
    this.dir = direction
    this.start = this.last = start
    this.samples = [{ ...start, t: time }]
  }

  /** "begin" comes once, when the press has become a pull. */
  move(point: Point, time?: number): 'none' | 'begin' | 'move' {
    this.last = point
    if (time !== undefined) {
      this.samples.push({ ...point, t: time })
      while (this.samples.length > 2 && time - this.samples[0]!.t > SAMPLE_MS) this.samples.shift()
    }
    if (this.dragging) return 'move'
    if (vectorOps.len(vectorOps.sub(point, this.start)) < DRAG_PX) return 'none'
    this.dragging = true
    return 'begin'
  }

  predictedEnd(time: number): Point {
    const recent = this.samples.filter(({ t }) => time - t <= SAMPLE_MS)
    const [first, last] = [recent[0], recent.at(-1)]
    if (!first || !last || last.t - first.t < SHORTEST_MS) return this.last
    const way = GLIDE_DECAY / (1 - GLIDE_DECAY) / (last.t - first.t)
    return vectorOps.add(this.last, vectorOps.mul(vectorOps.sub(last, first), way))
  }
}

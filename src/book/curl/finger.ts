// The pointer on a corner: when a press becomes a pull, and how far a pull that was thrown would go.

import type { TurnDirection } from '../../core/page/corners.ts'
import { makePoint, vectorOps } from './vectors.ts'
import type { Point } from '../../core/base/rect.ts'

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

/** One step of a damped spring that pulls a point to its target. */
export function springStep(
  x: Point,
  v: Point,
  target: Point,
  omega: number,
  damping: number,
  seconds: number,
): { readonly x: Point; readonly v: Point } {
  if (seconds <= 0) return { x, v }
  const [first, second] = [
    springAxis(x.x - target.x, v.x, omega, damping, seconds),
    springAxis(x.y - target.y, v.y, omega, damping, seconds),
  ]
  return { x: makePoint(target.x + first[0], target.y + second[0]), v: makePoint(first[1], second[1]) }
}

function springAxis(
  offset: number,
  speed: number,
  omega: number,
  damping: number,
  dt: number,
): readonly [number, number] {
  if (damping >= 0.999) {
    const drift = speed + omega * offset
    const decay = Math.exp(-omega * dt)
    return [(offset + drift * dt) * decay, (speed - drift * omega * dt) * decay]
  }
  const swing = omega * Math.sqrt(1 - damping * damping)
  const decay = Math.exp(-damping * omega * dt)
  const [cos, sin] = [Math.cos(swing * dt), Math.sin(swing * dt)]
  const drift = (speed + damping * omega * offset) / swing
  return [
    (offset * cos + drift * sin) * decay,
    (speed * cos - ((damping * omega * speed + omega * omega * offset) * sin) / swing) * decay,
  ]
}

const RING_SIZE = 16

/** The latest samples of a value, and how fast it changes. Times are in seconds. */
export class VelocityRing {
  private readonly samples: { readonly time: number; readonly value: number }[] = []

  add(value: number, time: number): void {
    this.samples.push({ time, value })
    if (this.samples.length > RING_SIZE) this.samples.shift()
  }

  get lastTime(): number {
    return this.samples.at(-1)?.time ?? -Infinity
  }

  /** The slope over the window of time, and over at least two samples. */
  velocity(now: number, seconds = 0.09): number {
    let [count, ages, values, squares, products] = [0, 0, 0, 0, 0]
    for (const { time, value } of this.samples.toReversed()) {
      const age = time - now
      if (count >= 2 && age < -seconds) break
      count++
      ages += age
      values += value
      squares += age * age
      products += age * value
    }
    const divisor = count * squares - ages * ages
    return count < 2 || Math.abs(divisor) <= 1e-12 ? 0 : (count * products - ages * values) / divisor
  }
}

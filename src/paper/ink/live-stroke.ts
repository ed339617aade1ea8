// The stroke under the pen. What is settled of it is painted once; only its end is painted again, on a small canvas of its own.
import type { InkPoint } from '../../core/ink/codec.ts'
import { type CurvePoint, curveThrough } from '../../core/ink/curve.ts'
import { drawableAlong } from '../../core/ink/drawables.ts'
import { frameAround } from '../../core/ink/frames.ts'
import type { StrokeStyle } from '../../core/ink/gathering.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import { paintInkStroke } from './paint.ts'
import type { InkSurface } from './surfaces.ts'

const { quarter } = InkLimits

/** Points settle so many at a time: each joint between two paintings darkens the soft edge of the line a little. */
const BATCH = 24
/** The small canvas grows in steps of so many pixels, and so is seldom made anew. */
const TAIL_STEP = 128

/** There is one stroke at a time, so all places share them. */
let canvases: readonly [settled: HTMLCanvasElement, tail: HTMLCanvasElement] | undefined

export class LiveStroke {
  private readonly holder = document.createElement('div')
  private readonly settled: CanvasRenderingContext2D
  private readonly tail: CanvasRenderingContext2D
  private readonly style: StrokeStyle
  private readonly pressed: boolean
  /** Pixels for each unit of the layout, and for each quarter unit. */
  private readonly resolution: number
  private readonly scale: number
  /** The first point whose stretch of the line is not on the large canvas. */
  private next = 1

  constructor({ element, w, h, unit, resolution }: InkSurface, style: StrokeStyle, pressed: boolean) {
    canvases ??= [document.createElement('canvas'), document.createElement('canvas')]
    this.settled = canvases[0].getContext('2d')!
    this.tail = canvases[1].getContext('2d')!
    this.style = style
    this.pressed = pressed
    this.resolution = resolution
    this.scale = (resolution * unit) / quarter
    this.resize(this.settled, Math.round(w * resolution), Math.round(h * resolution))
    this.resize(this.tail, TAIL_STEP, TAIL_STEP)
    this.settled.scale(this.scale, this.scale)
    // Both are painted opaque and fade together, so that no bead shows where they meet.
    this.holder.dataset.inkLive = style.pa ? 'paint' : style.tool
    this.holder.append(...canvases)
    element.append(this.holder)
  }

  /** `ahead` is where the pen is expected next; it is shown but never kept. */
  show(points: readonly InkPoint[], ahead: readonly InkPoint[] = []): void {
    const lastSettled = points.length - 2
    if (lastSettled - this.next >= BATCH) {
      this.paint(this.settled, curveThrough(points, this.next, lastSettled))
      this.next = lastSettled + 1
    }
    // One point more than the curve needs, so that it does not take the first of these for the start of the stroke.
    const from = Math.max(0, this.next - 2)
    this.showTail(curveThrough([...points.slice(from), ...ahead], this.next - from))
  }

  /** The line ends here; what is shown next is another one beside it. */
  settle(points: readonly InkPoint[]): void {
    this.paint(this.settled, curveThrough(points, this.next))
    this.clear(this.tail)
    this.next = 1
  }

  /** A line that takes the place of all that was drawn so far. */
  showOnly(points: readonly InkPoint[]): void {
    this.clear(this.settled)
    this.next = 1
    this.showTail(curveThrough(points))
  }

  remove(): void {
    this.holder.remove()
  }

  private showTail(line: readonly CurvePoint[]): void {
    const { tail, scale, resolution } = this
    const { width, height } = this.settled.canvas
    const { x, y, w, h } = frameAround(line, this.style.w)
    const [left, top] = [Math.max(0, Math.floor(x * scale)), Math.max(0, Math.floor(y * scale))]
    const needed = (end: number, start: number, most: number) =>
      Math.ceil((Math.min(end * scale, most) - start) / TAIL_STEP) * TAIL_STEP
    const across = Math.max(tail.canvas.width, needed(x + w, left, width))
    const down = Math.max(tail.canvas.height, needed(y + h, top, height))
    if (across > tail.canvas.width || down > tail.canvas.height) this.resize(tail, across, down)
    else this.clear(tail)
    tail.canvas.style.transform = `translate(${left / resolution}px, ${top / resolution}px)`
    tail.setTransform(scale, 0, 0, scale, -left, -top)
    this.paint(tail, line)
  }

  private paint(surface: CanvasRenderingContext2D, line: readonly CurvePoint[]): void {
    paintInkStroke(surface, drawableAlong(this.style, this.style.w, this.pressed, line), true)
  }

  private resize(surface: CanvasRenderingContext2D, width: number, height: number): void {
    const { canvas } = surface
    if (canvas.width !== width) canvas.width = width
    if (canvas.height !== height) canvas.height = height
    surface.reset()
    canvas.style.width = `${width / this.resolution}px`
    canvas.style.height = `${height / this.resolution}px`
  }

  private clear(surface: CanvasRenderingContext2D): void {
    surface.save()
    surface.resetTransform()
    surface.clearRect(0, 0, surface.canvas.width, surface.canvas.height)
    surface.restore()
  }
}

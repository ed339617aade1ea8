// Keeps one canvas equal to a list of strokes, and paints only what differs from the list before.
import { SLICE_MS } from '../../core/base/waits.ts'
import type { InkStroke } from '../../core/ink/codec.ts'
import {
  framesOverlap,
  type InkFrame,
  type InkPlacement,
  joinedFrames,
  placedFrame,
  strokeFrame,
} from '../../core/ink/frames.ts'
import type { ShownGroup } from '../../core/ink/groups.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { paintPlaced } from './paint.ts'
import { unfinishedInk } from './unfinished.ts'

export type InkLayerName = 'pen' | 'marker' | 'paint'

export interface PlacedStroke {
  readonly stroke: InkStroke
  readonly at: InkPlacement
}

/**
 * Markers go to `marker` or `paint` by their group's `pa`. The order of groups, and of strokes
 * within them, is kept, because later strokes are painted over earlier ones.
 */
export function strokesOfLayer(groups: readonly ShownGroup[], layer: InkLayerName): PlacedStroke[] {
  const tool = layer === 'pen' ? 'pen' : 'marker'
  return groups
    .filter(({ pa }) => pa === (layer === 'paint'))
    .flatMap((at) => at.strokes.filter((stroke) => stroke.tool === tool).map((stroke) => ({ stroke, at })))
}

export class LayerPainter {
  private readonly surface: CanvasRenderingContext2D
  /** Pixels for each ink unit. */
  private readonly scale: number
  private readonly opaque: boolean
  /**
   * The list the canvas equals once `rest` is painted too.
   */
  private shown: readonly PlacedStroke[] = []
  /** What is left of a long job, the next one last. */
  private rest: PlacedStroke[] = []
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(surface: CanvasRenderingContext2D, scale: number, opaque: boolean) {
    this.surface = surface
    this.scale = scale
    this.opaque = opaque
    // Clears the pixels and any earlier transform; without it the scale would multiply with the
    // one a former painter left on this canvas.
    surface.reset()
    surface.scale(scale, scale)
  }

  /** `sliced` lets a page that is full of ink come up at once, and its ink follow. */
  show(strokes: readonly PlacedStroke[], sliced: boolean): void {
    const { gone, come } = difference(this.shown, strokes)
    // True if the new strokes are the end of the list. They can then be painted over what is
    // there: from A, B to A, B, C only C is painted.
    const onTop = come.every((placed, index) => placed === strokes[strokes.length - come.length + index])
    this.shown = strokes
    if (!gone.length && !come.length) return
    // The rest of the former job comes first. Left for later, it could paint a stroke that has
    // just gone.
    this.finish()
    if (gone.length || !onTop) return this.repaint(joinedFrames([...gone, ...come].map(frameOf)))
    // Turned round because `work` takes from the end, where `pop` is cheap.
    this.rest = come.toReversed()
    this.work(sliced ? SLICE_MS : Infinity)
  }

  finish(): void {
    this.work(Infinity)
  }

  stop(): void {
    clearTimeout(this.timer)
    unfinishedInk.delete(this)
  }

  /**
   * Paints at least one stroke however short the time, since the clock is read after each; so a
   * long job always moves on. `Infinity` empties the list in one go.
   */
  private work(milliseconds: number): void {
    this.stop()
    const end = nowMs() + milliseconds
    for (let next = this.rest.pop(); next; next = nowMs() < end ? this.rest.pop() : undefined) this.paint(next)
    if (!this.rest.length) return
    unfinishedInk.add(this)
    this.timer = setTimeout(() => this.work(SLICE_MS))
  }

  private repaint(frame: InkFrame): void {
    const { surface, scale } = this
    // On whole pixels, so that no seam shows; and never beyond the canvas, however far a stroke reaches.
    const edge = (value: number, most: number) => Math.max(0, Math.min(most, value)) / scale
    const { width, height } = surface.canvas
    // At scale 2, a frame from x 10.3 to 15.3 covers pixels 20.6 to 30.6. Rounded outward with 2
    // to spare that is 18 to 33, or 9 to 16.5 in ink units.
    const x = edge(Math.floor(frame.x * scale) - 2, width)
    const y = edge(Math.floor(frame.y * scale) - 2, height)
    const w = edge(Math.ceil((frame.x + frame.w) * scale) + 2, width) - x
    const h = edge(Math.ceil((frame.y + frame.h) * scale) + 2, height) - y
    // Two pixels wider than the clip, so that strokes which merely touch its edge are painted
    // again as well.
    const reached = { x: x - 2 / scale, y: y - 2 / scale, w: w + 4 / scale, h: h + 4 / scale }
    surface.save()
    surface.beginPath()
    surface.rect(x, y, w, h)
    surface.clip()
    surface.clearRect(reached.x, reached.y, reached.w, reached.h)
    // Goes through the whole list in order, so that strokes crossing here overlap as before; the
    // clip keeps the pixels outside untouched.
    for (const placed of this.shown) if (framesOverlap(frameOf(placed), reached)) this.paint(placed)
    surface.restore()
  }

  private paint({ stroke, at }: PlacedStroke): void {
    paintPlaced(this.surface, stroke, at, this.opaque)
  }
}

const frameOf = ({ stroke, at }: PlacedStroke) => placedFrame(strokeFrame(stroke), at)

/**
 * Compares the place by its numbers, so a group object made anew at the same place and scale costs
 * no painting.
 */
const isSame = (a: PlacedStroke, b: PlacedStroke) =>
  a.stroke === b.stroke && a.at.x === b.at.x && a.at.y === b.at.y && a.at.s === b.at.s

/** Without these two, both lists are the same strokes in the same order. */
function difference(before: readonly PlacedStroke[], after: readonly PlacedStroke[]) {
  const places = new Map<InkStroke, number[]>()
  // A stroke may occur more than once, so all its places are noted. `push` returns a length, and
  // `set` runs just for the first.
  before.forEach(({ stroke }, index) => void (places.get(stroke)?.push(index) ?? places.set(stroke, [index])))
  const kept = new Set<number>()
  const come: PlacedStroke[] = []
  let last = -1
  for (const placed of after) {
    // Matches must move forward through the old list. From A, B, C to A, C, B, the C is kept at 2,
    // and B at 1 lies behind it: B counts as both gone and come. So does a moved stroke, which
    // gets its old and new places repainted.
    const index = places.get(placed.stroke)?.find((old) => old > last && isSame(before[old]!, placed))
    if (index === undefined) come.push(placed)
    else kept.add((last = index))
  }
  return { gone: before.filter((_, index) => !kept.has(index)), come }
}

// A drag on the open book as the curl follows it: from a corner the leaf goes with the finger, from elsewhere along its arc.

import type { Point } from '../../core/base/rect.ts'
import { turnDirectionOf } from '../../core/page/corners.ts'
import type { BookDrag, BookFling } from '../../paper/pads/desk/spread-state.ts'
import type { PageCurlController } from '../curl/controller.ts'
import { spreadFingerPoint } from '../curl/spread-leaf.ts'
import type { CurlTexture } from '../gpu/textures.ts'
import type { BookStage } from './book-stage.ts'
import { dragProgress, hingeMid, type LeafDirection, type LeafDrag, type OpenBookGeometry } from './leaf-turn.ts'

/** A throw counts for the way that it would go in this time. */
const THROW_MS = 180

/**
 * Without a zone the movement decides: from x0 = 300 to x = 280 gives 1, and the other way, or no
 * movement at all, gives -1.
 */
export function dragZone({ zone, axis, x0, y0, x, y }: BookDrag): LeafDirection {
  return zone ?? ((axis === 'x' ? x < x0 : y < y0) ? 1 : -1)
}

/**
 * The leaf is measured from the hinge to its outer edge, so half the gutter is part of it: a page
 * 400 wide with a gutter of 40 gives 420. The drag's axis may differ from the book's, and both are
 * passed on.
 */
export function dragGeometry({ axis, x0, y0, x, y }: BookDrag, geo: OpenBookGeometry): LeafDrag {
  const [start, now] = axis === 'x' ? [x0, x] : [y0, y]
  const { width, height } = geo.recto
  const [leaf, across] = geo.axis === 'h' ? [width, height] : [height, width]
  return { book: geo.axis, axis, start, now, hinge: geo.hinge, leaf: geo.gutter / 2 + leaf, across }
}

/**
 * The direction and the way of following are settled in the constructor and hold until release,
 * even if the finger later moves back.
 */
export class CurlDrag {
  /** It has only asked for one more turn behind the one that runs. */
  readonly ignored: boolean
  private readonly controller: PageCurlController<CurlTexture>
  private readonly stage: BookStage
  private readonly dir: LeafDirection
  private readonly byFinger: boolean
  /**
   * A release brings a speed but no position, so the last known one is kept for it.
   */
  private last: BookDrag

  constructor(controller: PageCurlController<CurlTexture>, stage: BookStage, drag: BookDrag) {
    this.controller = controller
    this.stage = stage
    this.last = drag
    this.dir = dragZone(drag)
    const direction = turnDirectionOf(this.dir)
    // The leaf is taken where the finger went down, not where it has got to by now.
    const start = { ...drag, x: drag.x0, y: drag.y0 }
    const isFree = controller.isIdle || controller.currentPhase === 'finishing'
    // Has to be set before the first call of pointOf, which reads it. A leaf caught on its way
    // follows the finger itself, even without a zone.
    this.byFinger = !isFree || drag.zone !== undefined
    // grab is tried only while another turn is under way. If it succeeds, neither branch below
    // runs, because the controller already holds a leaf.
    this.ignored = !isFree && !controller.grab(this.pointOf(start))
    if (this.ignored) controller.flip(direction)
    else if (isFree) {
      const middle = hingeMid(stage.geo)
      const holdTop = this.byFinger && (stage.geo.axis === 'h' ? start.y < middle.y : start.x < middle.x)
      controller.dragBegan(direction, this.pointOf(start), holdTop)
    }
  }

  move(drag: BookDrag): void {
    this.last = drag
    if (!this.ignored) this.controller.dragChanged(this.pointOf(drag))
  }

  release(fling: BookFling | null): void {
    if (this.ignored) return
    if (!fling) return this.controller.dragCancelled()
    const { last } = this
    // The speed is per millisecond: 0.5 carries the point 90 pixels further in 180 ms. A throw
    // along the other axis adds nothing.
    const thrown = { ...last, [last.axis]: last[last.axis] + (fling.axis === last.axis ? fling.v * THROW_MS : 0) }
    this.controller.dragEnded(this.pointOf(last), this.pointOf(thrown))
  }

  /**
   * A followed finger only needs shifting to the overlay's origin. Otherwise the drag becomes a
   * progress, and the point for that progress is taken from the arc.
   */
  private pointOf(drag: BookDrag): Point {
    const { overlay, geo } = this.stage
    if (this.byFinger) return { x: drag.x - overlay.origin.x, y: drag.y - overlay.origin.y }
    return spreadFingerPoint(overlay.spread, turnDirectionOf(this.dir), dragProgress(dragGeometry(drag, geo), this.dir))
  }
}

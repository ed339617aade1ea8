// Ctrl with the wheel and a pinch of two fingers change the columns of the gallery.

import type { Point } from '../../core/base/rect.ts'
import { pinchColumns, releaseColumns, stepColumns, wheelZoomStep } from '../../core/gallery/grid.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import type { GalleryThumbQueue } from './thumb-queue.ts'

/**
 * Wheel and touch events on the area become column counts for a grid that is asked for anew
 * through `grid()` at each event. Wheel turns with Ctrl or Meta add up until they make a step. A
 * pinch remembers the columns and the distance it began with, and each move lays out the grid and
 * lets a CSS scale make up what whole columns can't express. Lifting a finger settles the columns
 * and animates that remainder away. The queue is kept quiet for the length of a pinch.
 */
export interface Zoomable {
  readonly columns: number
  readonly choices: readonly number[]
  /** Lays the grid out at once; what is at that point of the view stays at its height. */
  setColumns(columns: number, at: Point): void
}

/** The answer removes them. */
export function installZoomGestures(area: HTMLElement, grid: () => Zoomable, queue: GalleryThumbQueue): () => void {
  const content = area.firstElementChild as HTMLElement
  let sum = 0
  let pinch: { columns: number; distance: number; scale: number; at: Point } | null = null

  function inArea(x: number, y: number): Point {
    const { left, top } = area.getBoundingClientRect()
    return { x: x - left, y: y - top }
  }

  function onWheel(event: WheelEvent): void {
    if (!event.ctrlKey && !event.metaKey) return queue.quiet(Math.abs(event.deltaY) > 40 ? 90 : 0)
    // The sum carries small turns over to the next event. A deltaMode other than 0 means that the
    // wheel counts in lines or pages, not in pixels.
    const turn = wheelZoomStep(sum, event.deltaY, event.deltaMode !== 0)
    sum = turn.sum
    const { choices, columns } = grid()
    if (turn.step) grid().setColumns(stepColumns(choices, columns, turn.step), inArea(event.clientX, event.clientY))
  }

  function fingersOf({ touches }: TouchEvent) {
    const [one, other] = [touches[0]!, touches[1]!]
    return {
      distance: Math.max(10, Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY)),
      at: inArea((one.clientX + other.clientX) / 2, (one.clientY + other.clientY) / 2),
    }
  }

  function show(columns: number, scale: number, at: Point): number {
    grid().setColumns(columns, at)
    // The point is measured from the visible top of the area, but the origin belongs to the
    // content, hence the added scrollTop.
    content.style.transformOrigin = `${at.x}px ${at.y + area.scrollTop}px`
    // What the columns leave over for the scale: from 4 columns at a scale of 1.5, a layout of 3
    // gives 1.5 * 3 / 4 = 1.125. It reads `pinch`, so it must run before that is cleared.
    return (scale * columns) / pinch!.columns
  }

  function onTouch(event: TouchEvent): void {
    // A third finger or a touchcancel also ends the pinch, but without settling the columns; only
    // touchend counts as a release.
    if (event.touches.length !== 2) return endPinch(event.type === 'touchend')
    if (event.cancelable) event.preventDefault()
    const { distance, at } = fingersOf(event)
    if (!pinch) queue.quiet(10_000)
    // Only the first event sets the starting columns and distance, so the scale is measured from
    // the start and errors don't add up from move to move.
    pinch ??= { columns: grid().columns, distance, scale: 1, at }
    pinch = { ...pinch, scale: distance / pinch.distance, at }
    const { columns } = pinchColumns(grid().choices, pinch.columns, pinch.scale)
    content.style.scale = String(show(columns, pinch.scale, at))
  }

  function endPinch(released: boolean): void {
    if (!pinch) return
    content.style.scale = ''
    if (released) {
      // The inline scale is gone by now, so the animation starts at the size last seen for the
      // settled columns and ends at 1.
      const rest = show(releaseColumns(grid().choices, pinch.columns, pinch.scale), pinch.scale, pinch.at)
      if (Math.abs(rest - 1) > 0.01 && !prefersReducedMotion())
        content.animate({ scale: [rest, 1] }, { duration: 200, easing: 'ease-out' })
      usageCount('gallery.pinch')
    }
    queue.release(released ? 240 : 0)
    pinch = null
  }

  const stop = new AbortController()
  // preventDefault in `onTouch` has an effect only if the listeners aren't passive. The shared
  // signal removes them all with one abort.
  const options = { passive: false, signal: stop.signal }
  area.addEventListener('wheel', onWheel, options)
  for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const)
    area.addEventListener(type, onTouch, options)
  return () => {
    // Removal in the middle of a pinch must still clear the scale and release the queue.
    endPinch(false)
    stop.abort()
  }
}

// Wheel events that mean the page, and those that belong to something that scrolls or floats above it.

import { AXIS_DOMINANCE, type Axis } from '../../core/page/steps.ts'

/** Whether the element scrolls that way itself. */
export function canScrollAlong(element: Element, axis: Axis): boolean {
  const style = getComputedStyle(element)
  const [overflow, more] =
    axis === 'x'
      ? [style.overflowX, element.scrollWidth - element.clientWidth]
      : [style.overflowY, element.scrollHeight - element.clientHeight]
  return /auto|scroll/.test(overflow) && more > 1
}

const FLOATING = '[role="dialog"], [role="menu"], [role="listbox"], [data-keep-focus], [aria-modal="true"]'

/** Whether the event is meant for something else than turning the page. */
export function wheelTargetsScroller({ target, deltaX, deltaY }: WheelEvent): boolean {
  if (!(target instanceof Element)) return false
  if (target.closest(FLOATING)) return true
  const axis = Math.abs(deltaY) >= Math.abs(deltaX) ? 'y' : 'x'
  if ((axis === 'x' ? deltaX : deltaY) === 0) return false
  for (let at: Element | null = target; at && at !== document.body; at = at.parentElement) {
    if (canScrollAlong(at, axis)) return true
    if (at.hasAttribute('data-page-kind')) return false
  }
  return false
}

const START_PX: readonly [least: number, most: number] = [0.5, 40]
const END_MS = 140

type SwipeSink = (phase: 'began' | 'changed' | 'ended', delta: number) => void

/** Puts the single events of two fingers on a trackpad together to a swipe. Deltas are negative toward the next page. */
export class SwipeRecognizer {
  private readonly sink: SwipeSink
  private readonly timer: (ms: number, run: () => void) => () => void
  private axis: Axis | null = null
  private cancelEnd: (() => void) | null = null

  constructor(sink: SwipeSink, timer: SwipeRecognizer['timer'] = plainTimer) {
    this.sink = sink
    this.timer = timer
  }

  get isActive(): boolean {
    return this.axis !== null
  }

  /** Whether the event belongs to a swipe. */
  wheel(dx: number, dy: number, deltaMode: number, allowVertical = false): boolean {
    const began = this.axis === null
    this.axis ??= deltaMode === 0 ? startAxis(dx, dy, allowVertical) : null
    if (!this.axis) return false
    this.sink(began ? 'began' : 'changed', this.axis === 'x' ? -dx : -dy)
    this.cancelEnd?.()
    this.cancelEnd = this.timer(END_MS, () => this.end())
    return true
  }

  end(): void {
    this.cancelEnd?.()
    this.cancelEnd = null
    if (this.axis === null) return
    this.axis = null
    this.sink('ended', 0)
  }
}

function startAxis(dx: number, dy: number, allowVertical: boolean): Axis | null {
  const starts = (along: number, across: number) =>
    Math.abs(along) > AXIS_DOMINANCE * Math.abs(across) &&
    Math.abs(along) >= START_PX[0] &&
    Math.abs(along) <= START_PX[1]
  if (starts(dx, dy)) return 'x'
  return allowVertical && starts(dy, dx) ? 'y' : null
}

function plainTimer(ms: number, run: () => void): () => void {
  const id = setTimeout(run, ms)
  return () => clearTimeout(id)
}

// Wheel events that mean the page, and those that belong to something that scrolls or floats above it.

import type { Axis } from '../../core/page/steps.ts'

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

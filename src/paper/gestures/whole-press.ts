// A press on a part of the page that follows the pointer by itself, such as a timetable.

/**
 * The surface gets all of the press. The browser sends a tap's mouse events and its click to whatever lies under the finger once it has
 * lifted: where the page has moved meanwhile, that would be a task, which nobody has pressed.
 */
export function takeWholePress(surface: Element, pointerId: number): void {
  surface.setPointerCapture(pointerId)
  const rest = new AbortController()
  const options = { capture: true, signal: rest.signal }
  const keep = (event: MouseEvent) => {
    // Keys click too.
    if (event.detail === 0 || (event.target instanceof Node && surface.contains(event.target))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const type of ['mousedown', 'mouseup', 'click'] as const) addEventListener(type, keep, options)
  addEventListener('pointerdown', () => rest.abort(), options)
}

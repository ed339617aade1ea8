// Many people double-click everything. The second press must not spoil what the first has done: it neither reaches a control that has
// come under the pointer meanwhile, such as "Delete", nor closes again what the first has opened, or the other way round.
import { movedBeyond, pressSlop } from '../../core/timetable/strokes.ts'

interface FirstClick {
  readonly button: Element
  readonly name: string
  readonly at: MouseEvent
}

/** Follows all clicks of the window, before anything answers them. */
export function followDoubleClicks(): void {
  let first: FirstClick | null = null
  addEventListener(
    'click',
    (event) => {
      const button = event.target instanceof Element ? event.target.closest('button') : null
      if (event.detail < 2) first = button && { button, name: nameOf(button), at: event }
      else if (button && first && spoils(button, event, first)) {
        event.preventDefault()
        event.stopImmediatePropagation()
      }
    },
    true,
  )
}

function spoils(button: Element, event: MouseEvent, { button: pressed, name, at }: FirstClick): boolean {
  if (button === pressed) return button.hasAttribute('aria-expanded')
  // "Next" may be another button on each step, and still means the same.
  return nameOf(button) !== name && !movedBeyond(at, event, pressSlop('touch'))
}

const nameOf = (button: Element): string => button.getAttribute('aria-label') ?? button.textContent

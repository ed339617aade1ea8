// A long press on the touch desk that falls on no pad offers a menu.
import type { Point } from '../../../core/base/rect.ts'
import { PAD_PRESS } from '../../../core/pads/spacing.ts'
import { isEmptyDeskSpot } from '../../../core/touch/pads/model.ts'
import { takePress } from '../../../ui/input/gate.ts'
import { currentTouchDesk, onDesk } from './desk.ts'
import { followPress } from './follow-press.ts'
import { closeDeskMenu, emptyDeskMenu, openDeskMenu } from './menus.ts'

const DESKS = '.tb-stage, .ph-viewport'
const CONTROLS = 'button, a, input, textarea, [data-touch-desk-pad]'

/** The answer ends it. */
export function watchDeskPresses(): () => void {
  let stopHolding = () => {}
  function onDown(event: PointerEvent): void {
    const [desk, { target }] = [currentTouchDesk(), event]
    if (!desk || !(target instanceof Element) || event.pointerType === 'mouse' || !event.isPrimary) return
    const point = { x: event.clientX, y: event.clientY }
    // The selectors judge what was touched, and the model judges the place, so a press must pass
    // both to count as one on bare desk.
    const onBareDesk = target.closest(DESKS) && !target.closest(CONTROLS) && isEmptyDeskSpot(desk.model, onDesk(point))
    if (onBareDesk) stopHolding = holdOnDesk(event, point)
  }
  // Listens in the capture phase, before handlers further down can stop the event.
  addEventListener('pointerdown', onDown, true)
  return () => {
    removeEventListener('pointerdown', onDown, true)
    stopHolding()
  }
}

function holdOnDesk(down: PointerEvent, point: Point): () => void {
  const { hold, slop } = PAD_PRESS.android
  let opened = false
  const timer = setTimeout(() => {
    const desk = currentTouchDesk()
    // Stays false if the desk has gone by the time the hold is over, so a later move has no menu
    // to close.
    opened = desk !== null
    if (desk) openDeskMenu(down, emptyDeskMenu(desk, point))
  }, hold)
  const stopFollowing = followPress(down, {
    move({ clientX, clientY }) {
      // Small tremors within the slop count as holding still. Beyond it the hold ends; if the menu
      // is already open, it is closed and the press is taken as well. Lifting the finger leaves an
      // open menu standing.
      if (Math.hypot(clientX - point.x, clientY - point.y) <= slop) return
      end()
      if (!opened) return
      closeDeskMenu()
      takePress(down)
    },
    up: end,
    cancel: end,
  })
  function end(): void {
    clearTimeout(timer)
    stopFollowing()
  }
  return end
}

// Presses on the touch desk that fall on no pad: a long one offers a menu, and any one lets go of the pad in hand.
import type { Point } from '../../../core/base/rect.ts'
import { PAD_PRESS } from '../../../core/pads/spacing.ts'
import { isEmptyDeskSpot } from '../../../core/touch/pads/model.ts'
import { clearPadSelection, selectedPad } from '../../../paper/pads/selection.ts'
import { isOverlayOpen } from '../../../ui/input/focus.ts'
import { takePress } from '../../../ui/input/gate.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { currentTouchDesk, onDesk, type ShownTouchDesk } from './desk.ts'
import { followPress } from './follow-press.ts'
import { closeDeskMenu, emptyDeskMenu, openDeskMenu } from './menus.ts'

const DESKS = '.tb-stage, .ph-viewport'
const CONTROLS = 'button, a, input, textarea, [data-touch-desk-pad]'
/** What works on the pad in hand, or tells of it. */
const KEEPS_PAD = '[data-pad-hold], [role="menu"], [aria-modal="true"], .qm-catch, .ph-kbar, .ph-toast, .tb-toast'

/** The answer ends it. */
export function watchDeskPresses(): () => void {
  let stopHolding = () => {}
  function onDown(event: PointerEvent): void {
    const [desk, { target }] = [currentTouchDesk(), event]
    if (!desk || !(target instanceof Element) || letsGoOfPad(desk, event, target)) return
    const point = { x: event.clientX, y: event.clientY }
    const onBareDesk = target.closest(DESKS) && !target.closest(CONTROLS) && isEmptyDeskSpot(desk.model, onDesk(point))
    if (event.pointerType !== 'mouse' && event.isPrimary && onBareDesk) stopHolding = holdOnDesk(event, point)
  }
  addEventListener('pointerdown', onDown, true)
  return () => {
    removeEventListener('pointerdown', onDown, true)
    stopHolding()
  }
}

/** Answers whether the press is used up by that. */
function letsGoOfPad({ model }: ShownTouchDesk, event: PointerEvent, target: Element): boolean {
  const picked = selectedPad()
  const inHand = picked && model.drawn.some(({ id }) => id === picked.id)
  if (!inHand || !event.isPrimary || target.closest(KEEPS_PAD) || isOverlayOpen()) return false
  endEdit()
  clearPadSelection()
  if (target.closest('[data-turn-control]')) return false
  takePress(event)
  return true
}

function holdOnDesk(down: PointerEvent, point: Point): () => void {
  const { hold, slop } = PAD_PRESS.android
  let opened = false
  const timer = setTimeout(() => {
    const desk = currentTouchDesk()
    opened = desk !== null
    if (desk) openDeskMenu(down, emptyDeskMenu(desk, point))
  }, hold)
  const stopFollowing = followPress(down, {
    move({ clientX, clientY }) {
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

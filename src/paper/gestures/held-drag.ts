// A drag that begins once a press was held still: a short press does what a click does, and an early move scrolls or draws.

import type { PointerEvent as ReactPointerEvent } from 'react'
import { rectContains } from '../../core/base/rect.ts'
import { isEscapeKey } from '../../ui/input/composition.ts'
import { longPressEvents } from '../../ui/input/events.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'

/** What a drag does at its steps. */
export interface HeldDrag {
  /** Only the way up or down counts. */
  readonly upright?: boolean
  /** The press was held; false when there is nothing to drag. */
  readonly arm: () => boolean
  /** The pointer is far enough from where it was held; also every move after that. */
  readonly move: (event: PointerEvent) => void
  readonly drop: (event: PointerEvent) => void
  /** Ends without dropping; also a press that was held but never moved. */
  readonly cancel: () => void
}

const HOLD_MS = 350
const CLICK_MS = 600
const mouseWay = { slop: 8, travel: 9 }
const touchWay = { slop: 10, travel: 16 }

type Stage = 'pressed' | 'armed' | 'dragging'
interface ClientPoint {
  readonly clientX: number
  readonly clientY: number
}

const distance = (a: ClientPoint, b: ClientPoint, upright = false) =>
  Math.hypot(upright ? 0 : a.clientX - b.clientX, a.clientY - b.clientY)

let stopCurrent = () => {}

/** Follows a press; only one drag is under way in a window. */
export function startHeldDrag(press: ReactPointerEvent<HTMLElement>, drag: HeldDrag): void {
  const { pointerId, pointerType, clientX, clientY, button } = press
  const mouse = pointerType === 'mouse'
  if (mouse && button !== 0) return
  stopCurrent()
  const { slop, travel } = mouse ? mouseWay : touchWay
  const start: ClientPoint = { clientX, clientY }
  let stage: Stage = 'pressed'
  let last = start
  // A mouse counts from the press, a finger from where it was held.
  let origin = start
  // Within a field the pointer selects words, also after a while: the drag begins where it leaves the field.
  const field = isEditableTarget(press.target) ? (press.target as Element).getBoundingClientRect() : null

  const arm = () => {
    if (!drag.arm()) return stop()
    stage = 'armed'
    if (!mouse) origin = last
  }
  const timer = mouse ? setTimeout(arm, HOLD_MS) : undefined
  const forgetLongPress = mouse
    ? () => {}
    : longPressEvents.on((held) => {
        if (held.pointerType === pointerType && stage === 'pressed') arm()
      })
  const end = () => {
    const was = stage
    stop()
    if (was !== 'pressed') drag.cancel()
    return was === 'dragging'
  }

  const listeners: { [Type in keyof WindowEventMap]?: (event: WindowEventMap[Type]) => void } = {
    pointermove(event) {
      if (event.pointerId !== pointerId) return
      last = event
      if (stage === 'pressed') {
        if (distance(event, start) > slop) stop()
        return
      }
      if (stage === 'armed') {
        if (
          distance(event, origin, drag.upright) < travel ||
          (field && rectContains(field, { x: event.clientX, y: event.clientY }))
        )
          return
        stage = 'dragging'
        getSelection()?.removeAllRanges()
        if (!mouse) hapticFeedback.tap()
        // Whoever else follows this press, such as a page that is about to turn, lets go of it.
        if (!mouse) document.dispatchEvent(new PointerEvent('pointercancel', { pointerId, pointerType, bubbles: true }))
      }
      event.stopImmediatePropagation()
      drag.move(event)
    },
    pointerup(event) {
      if (event.pointerId !== pointerId) return
      if (stage !== 'dragging') return void end()
      stop()
      swallowNextClick()
      event.stopImmediatePropagation()
      drag.drop(event)
    },
    pointercancel(event) {
      if (event.pointerId === pointerId && event.isTrusted) end()
    },
    keydown(event) {
      if (!isEscapeKey(event) || !end()) return
      event.preventDefault()
      event.stopImmediatePropagation()
      swallowNextClick()
    },
    blur(event) {
      // Fields that are left tell it too.
      if (event.target === window) end()
    },
  }
  const all = Object.entries(listeners) as [string, EventListener][]
  for (const [type, listener] of all) addEventListener(type, listener, true)
  function stop() {
    clearTimeout(timer)
    forgetLongPress()
    for (const [type, listener] of all) removeEventListener(type, listener, true)
    stopCurrent = () => {}
  }
  stopCurrent = () => void end()
}

/** The click that ends a drag presses nothing. */
export function swallowNextClick(ms = CLICK_MS): void {
  const stop = () => {
    clearTimeout(timer)
    removeEventListener('click', swallow, true)
    removeEventListener('pointerdown', stop, true)
  }
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    stop()
  }
  const timer = setTimeout(stop, ms)
  addEventListener('click', swallow, true)
  addEventListener('pointerdown', stop, true)
}

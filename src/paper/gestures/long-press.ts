// A finger or pen held still on the paper opens the menu that a right click opens. The press becomes a context-menu event of its
// own; the system's menu for the same press, and the click that follows it, are swallowed.
import { type PointerEvent as ReactPointerEvent, type MouseEvent as ReactMouseEvent, useEffect, useRef } from 'react'
import { longPressEvents } from '../../ui/input/events.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { holdPenListeners, LONG_PRESS_FLAG, penModeStore } from '../../ui/input/pen-mode.ts'
import { isInking } from '../ink/session-store.ts'
import { swallowNextClick } from './held-drag.ts'

const PRESS_MS = 480
const SLOP = 10
const HELD_MS = 2000
const AFTER_MS = 300
const PAGE_CLICK_MS = 600

const hold = { held: false, until: 0 }
/** A press that a gesture outside the page has made a long press. */
let marked: number | null = null

/** While a long press is held, and shortly after it, the system's own menu stays away. */
export function holdPress(): void {
  Object.assign(hold, { held: true, until: nowMs() + HELD_MS })
}

export function releasePress(): void {
  if (hold.held) Object.assign(hold, { held: false, until: nowMs() + AFTER_MS })
}

export function markLongPressPointer(pointerId: number): void {
  marked = pointerId
  holdPress()
}

type WrappedEvent = Event | { readonly nativeEvent: Event }

/** The pointer of the long press that made this menu event; null for a right click. */
export function longPressOf(event: WrappedEvent): { readonly pointerType: string } | null {
  const native = 'nativeEvent' in event ? event.nativeEvent : event
  const pointerType = (native as { [LONG_PRESS_FLAG]?: unknown })[LONG_PRESS_FLAG]
  return typeof pointerType === 'string' ? { pointerType } : null
}

export function isHeldOff(event: WrappedEvent): boolean {
  return !longPressOf(event) && nowMs() < hold.until
}

export function isOnPage(target: EventTarget | null): target is Element {
  return target instanceof Element && target.closest('[data-page-kind]') !== null
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

interface Press {
  readonly pointerId: number
  readonly x: number
  readonly y: number
}

const isFar = ({ x, y }: Press, event: { clientX: number; clientY: number }, slop: number) =>
  Math.hypot(event.clientX - x, event.clientY - y) > slop

function installPageLongPress(): () => void {
  const releasePen = holdPenListeners()
  let press: (Press & { readonly timer: ReturnType<typeof setTimeout> }) | null = null
  let fired: number | null = null
  let clicksUntil = 0

  const cancel = () => {
    clearTimeout(press?.timer)
    press = null
  }
  const fire = ({ pointerId, pointerType, screenX, screenY }: PointerEvent, target: Element, start: Press) => {
    press = null
    if (isInking()) return
    fired = pointerId
    holdPress()
    const { x: clientX, y: clientY } = start
    const beneath = document.elementFromPoint(clientX, clientY) ?? target
    const menu = new MouseEvent('contextmenu', {
      bubbles: true,
      cancelable: true,
      composed: true,
      button: 2,
      clientX,
      clientY,
      screenX,
      screenY,
    })
    beneath.dispatchEvent(Object.assign(menu, { [LONG_PRESS_FLAG]: pointerType }))
    longPressEvents.emit({ clientX, clientY, pointerType, target: beneath })
  }

  const listeners: { [Type in keyof WindowEventMap]?: (event: WindowEventMap[Type]) => void } = {
    pointerdown(event) {
      // The lift of a long press may have brought no click: this press keeps its own.
      clicksUntil = 0
      if (event.pointerType === 'mouse') return
      if (press || !event.isPrimary) return cancel()
      const { target, pointerId, clientX: x, clientY: y } = event
      if (!isOnPage(target) || isEditableTarget(target)) return
      const start = { pointerId, x, y }
      press = { ...start, timer: setTimeout(() => fire(event, target, start), PRESS_MS) }
    },
    pointermove(event) {
      if (press?.pointerId === event.pointerId && isFar(press, event, SLOP)) cancel()
    },
    pointerup: end,
    pointercancel: end,
    click(event) {
      // The click of a key has no kind of pointer.
      if (nowMs() >= clicksUntil || ['mouse', ''].includes((event as globalThis.PointerEvent).pointerType)) return
      clicksUntil = 0
      swallow(event)
    },
    contextmenu(event) {
      if (longPressOf(event)) return
      const { lastPointer } = penModeStore.getState()
      const bySystem =
        lastPointer && lastPointer !== 'mouse' && isOnPage(event.target) && !isEditableTarget(event.target)
      if (isHeldOff(event) || bySystem) swallow(event)
    },
  }
  function end({ pointerId }: PointerEvent) {
    if (press?.pointerId === pointerId) cancel()
    if (pointerId !== fired && pointerId !== marked) return
    fired = marked = null
    clicksUntil = nowMs() + PAGE_CLICK_MS
    releasePress()
  }
  const all = Object.entries(listeners) as [string, EventListener][]
  for (const [type, listener] of all) addEventListener(type, listener, true)
  return () => {
    cancel()
    releasePen()
    for (const [type, listener] of all) removeEventListener(type, listener, true)
  }
}

let users = 0
let remove = () => {}

/** Installs the gesture of the page once for all that want it; the answer gives it back. */
export function acquirePageLongPress(): () => void {
  if (users++ === 0) remove = installPageLongPress()
  let released = false
  return () => {
    if (released) return
    released = true
    if (--users === 0) remove()
  }
}

export interface LongPressOptions {
  /** Also with the mouse. */
  readonly mouse?: boolean
  readonly delay?: number
  readonly slop?: number
  /** A right click does the same. */
  readonly rightClick?: boolean
}

export interface LongPressPoint {
  readonly clientX: number
  readonly clientY: number
  readonly pointerType: string
}

/** The handlers that give one element a long press of its own. */
export function useLongPress(callback: (point: LongPressPoint) => void, options: LongPressOptions = {}) {
  const { mouse = false, delay = PRESS_MS, slop = SLOP, rightClick = false } = options
  const press = useRef<(Press & { readonly timer: ReturnType<typeof setTimeout> }) | null>(null)
  const cancel = () => {
    clearTimeout(press.current?.timer)
    press.current = null
  }
  useEffect(() => cancel, [])
  const fire = (point: LongPressPoint) => {
    press.current = null
    holdPress()
    const release = ({ type }: Event) => {
      releasePress()
      // Wherever it lands: on a low screen the menu has opened under the finger.
      if (type === 'pointerup') swallowNextClick()
      removeEventListener('pointerup', release, true)
      removeEventListener('pointercancel', release, true)
    }
    addEventListener('pointerup', release, true)
    addEventListener('pointercancel', release, true)
    callback(point)
  }
  return {
    onPointerDown({ pointerId, pointerType, clientX, clientY }: ReactPointerEvent) {
      if (pointerType === 'mouse' && !mouse) return
      cancel()
      const timer = setTimeout(() => fire({ clientX, clientY, pointerType }), delay)
      press.current = { pointerId, x: clientX, y: clientY, timer }
    },
    onPointerMove(event: ReactPointerEvent) {
      const start = press.current
      if (start?.pointerId === event.pointerId && isFar(start, event, slop)) cancel()
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    ...(rightClick && {
      onContextMenu(event: ReactMouseEvent) {
        event.preventDefault()
        if (!isHeldOff(event)) callback({ clientX: event.clientX, clientY: event.clientY, pointerType: 'mouse' })
      },
    }),
  }
}

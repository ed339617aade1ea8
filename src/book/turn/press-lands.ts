// Whoever presses the page while it still turns means the one that is coming: the turn ends at once, and the press goes there.

import { flushSync } from 'react-dom'

/** What turns pages by itself. A page in somebody's hand is not its matter. */
export interface SelfTurning {
  isTurning(): boolean
  /** Everything that was asked for has happened, and the page lies there. */
  land(): void
}

const turners = new Set<SelfTurning>()
let listening: AbortController | null = null

/** From the start of a turn to its end; the window's position changes somewhere in between. */
export const pageTurns = (): boolean => [...turners].some((turner) => turner.isTurning())

export function landOnPress(turner: SelfTurning): () => void {
  turners.add(turner)
  if (!listening) {
    listening = new AbortController()
    addEventListener('pointerdown', pressed, { capture: true, signal: listening.signal })
  }
  return () => {
    turners.delete(turner)
    if (turners.size) return
    listening?.abort()
    listening = null
  }
}

function pressed(event: PointerEvent): void {
  const { isTrusted, isPrimary, pointerType, target, clientX, clientY } = event
  if (!isTrusted || !isPrimary || !pageTurns()) return
  if (target instanceof Element && target.closest('[data-curl-corner], [role="menu"], [role="dialog"]')) return
  if (pointerType === 'touch') return touched(event)
  landAll()
  const under = document.elementFromPoint(clientX, clientY)
  if (under && under !== target) redirect(event, under)
}

/** The page that one of them has brought may go on as a turn of another. */
function landAll(): void {
  for (let turner; (turner = [...turners].find((each) => each.isTurning()));) flushSync(turner.land)
}

const TAP_PX = 10

/** A finger may have come to catch the leaf. Only once it lifts as a tap the page lands, and the browser's click goes there. */
function touched({ pointerId, target, clientX, clientY }: PointerEvent): void {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  // Nothing of the old page is painted or moved.
  const hours = target instanceof Element && target.closest('[data-timetable], [data-ink-surface], [data-paper-pad]')
  if (hours) hours.addEventListener('pointerdown', (event) => event.stopPropagation(), { ...options, once: true })
  const lifted = (event: PointerEvent) => {
    if (event.pointerId !== pointerId || !event.isTrusted) return
    listening.abort()
    const moved = Math.hypot(event.clientX - clientX, event.clientY - clientY)
    if (event.type === 'pointerup' && moved <= TAP_PX) landAll()
  }
  addEventListener('pointerup', lifted, options)
  addEventListener('pointercancel', lifted, options)
}

/** Keeps a press on what covers the page for now. What is answered sends it to the page there, on which the window may have moved. */
export function keepPress(press: PointerEvent): () => void {
  const [left, top] = [screenX, screenY]
  return () => {
    const place = { clientX: press.clientX + left - screenX, clientY: press.clientY + top - screenY }
    const to = document.elementFromPoint(place.clientX, place.clientY)
    const { pointerId, pointerType, screenX: x, screenY: y, button } = press
    const all = { ...place, screenX: x, screenY: y, button, view: window, detail: 1, bubbles: true, cancelable: true }
    const pointer = { ...all, composed: true, pointerId, pointerType, isPrimary: true }
    to?.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, buttons: 1 }))
    if (to?.dispatchEvent(new MouseEvent('mousedown', { ...all, buttons: 1 })))
      to.closest<HTMLElement>(FOCUSABLE)?.focus()
    to?.dispatchEvent(new PointerEvent('pointerup', pointer))
    for (const type of ['mouseup', 'click']) to?.dispatchEvent(new MouseEvent(type, all))
  }
}

/** The browser sends the rest of a press to where it began, if that is still there: all of it goes to what lies there now. */
function redirect(press: PointerEvent, to: Element): void {
  const rest = new AbortController()
  const listen = (type: string, handle: (event: MouseEvent) => void, capture = true) =>
    addEventListener(type, (event) => event.isTrusted && handle(event as MouseEvent), { capture, signal: rest.signal })
  press.stopImmediatePropagation()
  // The browser sends no mouse events of its own then, and leaves the focus where it is.
  press.preventDefault()
  to.dispatchEvent(new PointerEvent('pointerdown', press))
  if (to.dispatchEvent(mouseEvent('mousedown', press))) to.closest<HTMLElement>(FOCUSABLE)?.focus()
  const up = (event: MouseEvent) => {
    const { target } = event
    if (!(target instanceof Element)) return
    target.dispatchEvent(mouseEvent('mouseup', event))
    if (to.contains(target)) to.dispatchEvent(mouseEvent('click', event))
  }
  listen('pointerup', up, false)
  listen('click', (event) => event.stopImmediatePropagation())
  listen('pointerdown', (event) => event !== press && rest.abort())
}

const FOCUSABLE = 'input, textarea, select, button, a[href], [tabindex], [contenteditable]'

function mouseEvent(type: string, event: MouseEvent): MouseEvent {
  const { clientX, clientY, screenX, screenY, button, buttons, ctrlKey, shiftKey, altKey, metaKey } = event
  const place = { clientX, clientY, screenX, screenY, view: window, detail: 1 }
  const held = { button, buttons, ctrlKey, shiftKey, altKey, metaKey }
  return new MouseEvent(type, { ...place, ...held, bubbles: true, cancelable: true, composed: true })
}

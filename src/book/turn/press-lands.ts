// Whoever presses the page while it still turns means the one that is coming: the turn ends at once, and the press goes there.

import { flushSync } from 'react-dom'
import { arePartsLoading } from '../../ui/first-need.tsx'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { endTypedAhead, typeAhead } from '../../ui/input/type-ahead.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { nextFrame } from '../../ui/state/waiting.ts'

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

/** On the busiest computer. */
const PAGE_COMES_WITHIN_MS = 15_000

export interface KeptPress {
  /** Typed after it, until the person pressed elsewhere. */
  readonly words: string
  /** To what lies there now, with the letters typed since. */
  send(): Promise<void>
}

/** Keeps a press until the page is there that it means. */
export function keepPress(press: PointerEvent): KeptPress {
  takeOver(press)
  const ahead = typeAhead(undefined, PAGE_COMES_WITHIN_MS)
  endEdit()
  let words = ''
  ahead.orElse((typed) => (words = typed))
  return {
    get words() {
      return words
    },
    async send() {
      // While the window glides, only the place on the screen is sure.
      const at = { clientX: press.screenX - screenX, clientY: press.screenY - screenY }
      const to = document.elementFromPoint(at.clientX, at.clientY)
      if (!to) return endTypedAhead()
      if (ahead.waits()) ahead.orElse(typeOn)
      to.dispatchEvent(pointerEvent('pointerdown', press, at))
      const focuses = to.dispatchEvent(mouseEvent('mousedown', press, at))
      to.dispatchEvent(pointerEvent('pointerup', press, { ...at, buttons: 0 }))
      for (const type of ['mouseup', 'click']) to.dispatchEvent(mouseEvent(type, press, { ...at, buttons: 0 }))
      await nextFrame()
      // The code of what it opens may come only now.
      do await nextFrame()
      while ((ahead.waits() || words) && arePartsLoading())
      if (ahead.waits()) endTypedAhead()
      else if (!words || isEditableTarget(document.activeElement)) return typeOn(words)
      if (focuses) to.closest<HTMLElement>(FOCUSABLE)?.focus()
      typeOn(words)
    },
  }
}

/** A line on paper goes on with the field that has the letters. Any other field that has the focus by now gets them typed. */
function typeOn(letters: string): void {
  queueMicrotask(() => {
    if (letters && isEditableTarget(document.activeElement)) document.execCommand('insertText', false, letters)
  })
}

/** The browser sends the rest of a press to where it began, if that is still there: all of it goes to what lies there now. */
function redirect(press: PointerEvent, to: Element): void {
  const listen = takeOver(press)
  to.dispatchEvent(pointerEvent('pointerdown', press))
  if (to.dispatchEvent(mouseEvent('mousedown', press))) to.closest<HTMLElement>(FOCUSABLE)?.focus()
  listen('pointerup', (event) => {
    const { target } = event
    if (!(target instanceof Element)) return
    target.dispatchEvent(mouseEvent('mouseup', event))
    if (to.contains(target)) to.dispatchEvent(mouseEvent('click', event))
  })
}

/** Nothing on the page hears of the press. What is answered listens until the next one. */
function takeOver(press: PointerEvent) {
  const rest = new AbortController()
  const listen = (type: string, handle: (event: MouseEvent) => void, capture = false) =>
    addEventListener(type, (event) => event.isTrusted && handle(event as MouseEvent), { capture, signal: rest.signal })
  press.stopImmediatePropagation()
  // The browser sends no mouse events of its own then, and leaves the focus where it is.
  press.preventDefault()
  listen('click', (event) => event.stopImmediatePropagation(), true)
  listen('pointerdown', (event) => event !== press && rest.abort(), true)
  return listen
}

const FOCUSABLE = 'input, textarea, select, button, a[href], [tabindex], [contenteditable]'

function pointerEvent(type: string, press: PointerEvent, changed?: MouseEventInit): PointerEvent {
  const { pointerId, pointerType, isPrimary, pressure, tiltX, tiltY } = press
  const pointer = { pointerId, pointerType, isPrimary, pressure, tiltX, tiltY }
  return new PointerEvent(type, { ...initOf(press), ...pointer, detail: 0, ...changed })
}

const mouseEvent = (type: string, event: MouseEvent, changed?: MouseEventInit) =>
  new MouseEvent(type, { ...initOf(event), ...changed })

function initOf(event: MouseEvent): MouseEventInit {
  const { clientX, clientY, screenX, screenY, button, buttons, ctrlKey, shiftKey, altKey, metaKey } = event
  const place = { clientX, clientY, screenX, screenY, view: window, detail: 1 }
  const held = { button, buttons, ctrlKey, shiftKey, altKey, metaKey }
  return { ...place, ...held, bubbles: true, cancelable: true, composed: true }
}

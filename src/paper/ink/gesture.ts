// Follows the one pointer that draws, erases or drags ink, from its press to its end.
import { movedBeyond, pressSlop } from '../../core/timetable/strokes.ts'
import { inkSessionStore, setInking } from './session-store.ts'
import { commitInkSession, isSameHome, waitForPause } from './session.ts'
import { inkCornerMap, type InkMap, type InkSurface } from './surfaces.ts'

export interface InkGesture {
  /** It began on a button: a tap presses that, and only a stroke is drawn. */
  readonly onButton?: boolean
  move(event: PointerEvent, map: InkMap): void
  /** Nothing is stored for a gesture that was called off. */
  end(kept: boolean): void
}

interface Running {
  readonly surface: InkSurface
  readonly press: PointerEvent
  readonly gesture: InkGesture
  readonly listeners: AbortController
}

let running: Running | null = null

export const runningInkDrag = (): Pick<Running, 'surface' | 'press'> | null => running

export function startInkDrag(surface: InkSurface, press: PointerEvent, gesture: InkGesture): void {
  const { session } = inkSessionStore.getState()
  if (session && !isSameHome(session.home, surface.home)) commitInkSession(true)
  const listeners = new AbortController()
  running = { surface, press, gesture, listeners }
  setInking(true)
  waitForPause()
  const follow = (type: 'pointermove' | 'pointerup' | 'pointercancel', listener: (event: PointerEvent) => void) =>
    addEventListener(type, (event) => event.pointerId === press.pointerId && listener(event), {
      capture: true,
      signal: listeners.signal,
    })
  let taps = gesture.onButton === true
  follow('pointermove', (event) => {
    event.preventDefault()
    taps &&= !movedBeyond(press, event, pressSlop(press.pointerType))
    const map = inkCornerMap(surface)
    if (map) gesture.move(event, map)
  })
  follow('pointerup', () => {
    stopInkDrag(!taps)
    if (taps) swallowing?.abort()
  })
  follow('pointercancel', () => stopInkDrag(false))
  // A window that is left hears no more of the pointer.
  const leave = () => {
    stopInkDrag(true)
    commitInkSession(true)
  }
  addEventListener('blur', leave, { signal: listeners.signal })
  addEventListener('pagehide', leave, { capture: true, signal: listeners.signal })
  document.addEventListener('visibilitychange', leave, { signal: listeners.signal })
  swallowRestOfPress()
}

export function stopInkDrag(kept: boolean): void {
  const ended = running
  if (!ended) return
  running = null
  ended.listeners.abort()
  setInking(false)
  ended.gesture.end(kept)
  waitForPause()
  const own = swallowing
  setTimeout(() => own?.abort(), ECHO_MS)
}

/** The menu of a stylus's button comes a moment after it lifts. */
const ECHO_MS = 350
let swallowing: AbortController | undefined

/** The browser still makes a click or a menu of the press; neither may reach what lies under the stroke. */
function swallowRestOfPress(): void {
  swallowing?.abort()
  const own = (swallowing = new AbortController())
  const options = { capture: true, signal: own.signal }
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const type of ['click', 'dblclick', 'auxclick', 'contextmenu']) addEventListener(type, swallow, options)
  for (const type of ['pointerdown', 'keydown']) addEventListener(type, () => running || own.abort(), options)
}

/** Every sample of a move. On a plain http address the browser keeps those between two frames to itself. */
export function samplesOf(event: PointerEvent): readonly PointerEvent[] {
  const samples = typeof event.getCoalescedEvents === 'function' ? event.getCoalescedEvents() : []
  return samples.length ? samples : [event]
}

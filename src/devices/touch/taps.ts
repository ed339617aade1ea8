// The browser gives a finger's tap to what lies under it when it lifts, and a long press goes to what lies there by then. Where
// another page has come meanwhile, nobody meant that one.
import { isPageComing } from '../../ui/input/gate.ts'

/** The click of a tap comes this long after the finger has lifted at most. Later ones are those of a keyboard. */
const CLICK_MS = 350

interface Tap {
  readonly paper: HTMLElement
  readonly position: string | undefined
  /** In the time of events, which a busy machine does not delay. */
  until: number
}

/** Answers the function that stops it. */
export function keepTapsOnTheirPage(): () => void {
  let tap: Tap | null = null

  function onDown({ isPrimary, pointerType, target }: PointerEvent): void {
    if (!isPrimary) return
    // Whoever presses a page that turns means the one that is coming.
    const isTap = pointerType !== 'mouse' && target instanceof Element && !isPageComing()
    const paper = isTap ? target.closest<HTMLElement>('[data-page-kind]') : null
    tap = paper && { paper, position: paper.dataset.pagePos, until: Infinity }
  }

  function onLifted({ isPrimary, timeStamp }: PointerEvent): void {
    if (isPrimary && tap) tap.until = timeStamp + CLICK_MS
  }

  function onRest(event: MouseEvent): void {
    if (!tap || event.timeStamp > tap.until) return
    if (tap.paper.isConnected && tap.paper.dataset.pagePos === tap.position) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  addEventListener('pointerdown', onDown, options)
  for (const type of ['pointerup', 'pointercancel'] as const) addEventListener(type, onLifted, options)
  for (const type of ['contextmenu', 'mousedown', 'mouseup', 'click'] as const) addEventListener(type, onRest, options)
  return () => listeners.abort()
}

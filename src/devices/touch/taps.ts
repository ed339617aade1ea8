// The browser gives a finger's tap to what lies under it when it lifts. Where another page has come by then, nobody meant that one.
import { pageTurns } from '../../book/turn/press-lands.ts'

/** The click of a tap comes this long after the finger has lifted at most. */
const CLICK_MS = 350

/** Answers the function that stops it. */
export function keepTapsOnTheirPage(): () => void {
  let pressed: { readonly paper: HTMLElement; readonly position: string | undefined } | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function onDown({ isPrimary, pointerType, target }: PointerEvent): void {
    if (!isPrimary) return
    clearTimeout(timer)
    // Whoever presses a page that turns means the one that is coming.
    const isTap = pointerType !== 'mouse' && target instanceof Element && !pageTurns()
    const paper = isTap ? target.closest<HTMLElement>('[data-page-kind]') : null
    pressed = paper && { paper, position: paper.dataset.pagePos }
  }

  /** Later clicks are those of a keyboard or a screen reader. */
  function onLifted({ isPrimary }: PointerEvent): void {
    if (isPrimary) timer = setTimeout(() => (pressed = null), CLICK_MS)
  }

  function onRest(event: MouseEvent): void {
    if (!event.isTrusted || !pressed) return
    const { paper, position } = pressed
    if (paper.isConnected && paper.dataset.pagePos === position) return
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

// The browser gives a finger's tap to what lies under it when it lifts. Where another page has come by then, nobody meant that one.
import { pageTurns } from '../../book/turn/press-lands.ts'

/** Answers the function that stops it. */
export function keepTapsOnTheirPage(): () => void {
  let pressed: { readonly paper: HTMLElement; readonly position: string | undefined } | null = null

  function onDown({ isPrimary, pointerType, target }: PointerEvent): void {
    if (!isPrimary) return
    // Whoever presses a page that turns means the one that is coming.
    const isTap = pointerType !== 'mouse' && target instanceof Element && !pageTurns()
    const paper = isTap ? target.closest<HTMLElement>('[data-page-kind]') : null
    pressed = paper && { paper, position: paper.dataset.pagePos }
  }

  function onRest(event: MouseEvent): void {
    if (!pressed || (pressed.paper.isConnected && pressed.paper.dataset.pagePos === pressed.position)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  addEventListener('pointerdown', onDown, options)
  for (const type of ['contextmenu', 'mousedown', 'mouseup', 'click'] as const) addEventListener(type, onRest, options)
  return () => listeners.abort()
}

// Runs in each page before its own scripts and tells the driver what only a page can see.
import type { HostPort } from '../../../bridge/port.ts'
import type { keyCodeOf } from '../../../core/base/key-code.ts'

/** Names of the messages between the driver and its pages; they never reach the bridge. */
export const watchPrefix = 'desk.'
/** Between these two events nobody in the page hears of its focus. */
export const focusFeigned = { begins: 'desk.feigned', ends: 'desk.unfeigned' }

/** Stands on its own, without imports: its source is part of the script that runs before the page. */
export function watchPage(port: HostPort, tools: boolean, codeOf: typeof keyCodeOf): void {
  const tell = (name: string, ...args: unknown[]) => port.send(`desk.${name}`, args)
  let keys: string[] = []
  port.listen('desk.keys', (taken) => (keys = taken as string[]))

  // Whoever looks at the clipboard with the focus would look again when it was feigned for just that, and so without end.
  let kept: boolean | null = null
  for (const type of ['focus', 'blur', 'focusin', 'focusout'])
    addEventListener(type, (event) => kept !== null && event.stopImmediatePropagation(), { capture: true })
  addEventListener('desk.feigned', () => (kept = document.hasFocus()))
  addEventListener('desk.unfeigned', () => {
    const before = kept
    kept = null
    // Meanwhile it may have come, or gone, in earnest.
    if (document.hasFocus() !== before) dispatchEvent(new Event(before ? 'blur' : 'focus'))
  })
  addEventListener('focus', () => tell('focus', true))
  addEventListener('blur', () => tell('focus', false))
  // The frame after next begins once this size has been drawn.
  const tellDrawn = () => tell('drawn', innerWidth * devicePixelRatio, innerHeight * devicePixelRatio)
  addEventListener('resize', () => {
    tell('resize')
    requestAnimationFrame(() => requestAnimationFrame(tellDrawn))
  })
  document.addEventListener('visibilitychange', () => tell('visible', document.visibilityState === 'visible'))

  let reported = 0
  // What is carried follows every move. Not a cancel: it tells 0, 0 for its place.
  for (const type of ['pointerdown', 'pointermove', 'pointerup'] as const)
    addEventListener(
      type,
      (event) => {
        if (type === 'pointerdown') tell('pressed')
        if (type === 'pointermove' && event.buttons === 0 && event.timeStamp - reported < 100) return
        reported = event.timeStamp
        tell('pointer', event.screenX, event.screenY)
      },
      { capture: true, passive: true },
    )
  addEventListener(
    'keydown',
    (event) => {
      const held = [event.ctrlKey && 'Ctrl', event.altKey && 'Alt', event.shiftKey && 'Shift', event.metaKey && 'Meta']
      const key = codeOf(event).replace(/^(Key|Digit)/, '')
      const combination = [...held.filter(Boolean), key].join('+')
      const taken = keys.includes(combination)
      // Left to the browser, a developer's reload would look as if the window closed.
      if (!taken && !(tools && (combination === 'F5' || combination === 'Ctrl+R'))) return
      event.preventDefault()
      event.stopImmediatePropagation()
      if (event.repeat) return
      if (taken) tell('key', combination)
      else tell('reload')
    },
    { capture: true },
  )
  addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return
    event.preventDefault()
    if (isCaption(event.target)) return tell('captionMenu', event.clientX, event.clientY)
    const field = event.target as HTMLElement
    const editable = field.isContentEditable || field.matches('input, textarea')
    tell('menu', event.clientX, event.clientY, editable, String(getSelection() ?? '').slice(0, 1000))
  })

  // A window without a frame is dragged by what its page marks as its caption, and resized at its edges.
  const border = 6
  let edges = false
  port.listen('desk.edges', (on) => (edges = on as boolean))
  // While the window grows, a press may lie beyond the size that the page knows.
  const edgeAt = ({ clientX: x, clientY: y }: MouseEvent) =>
    !edges || x >= innerWidth || y >= innerHeight
      ? ''
      : (y < border ? 'n' : y >= innerHeight - border ? 's' : '') +
        (x < border ? 'w' : x >= innerWidth - border ? 'e' : '')
  const isCaption = (target: EventTarget | null) => {
    for (let at = target as Element | null; at; at = at.parentElement) {
      const region = getComputedStyle(at).getPropertyValue('app-region')
      if (region === 'drag' || region === 'no-drag') return region === 'drag'
    }
    return false
  }
  const cursors = new CSSStyleSheet()
  document.adoptedStyleSheets.push(cursors)
  let shownEdge = ''
  addEventListener(
    'pointermove',
    (event) => {
      const edge = event.buttons === 0 ? edgeAt(event) : shownEdge
      if (edge === shownEdge) return
      shownEdge = edge
      cursors.replaceSync(edge ? `* { cursor: ${edge}-resize !important }` : '')
    },
    { capture: true, passive: true },
  )
  addEventListener(
    'pointerdown',
    (event) => {
      // One that the page has sent on is no longer held.
      if (!event.isTrusted) return
      const edge = event.button === 0 ? edgeAt(event) : ''
      if (event.button !== 0 || (!edge && !isCaption(event.target))) return
      event.preventDefault()
      event.stopImmediatePropagation()
      tell('grab', edge)
    },
    { capture: true },
  )
  addEventListener('dblclick', (event) => isCaption(event.target) && tell('captionPressed'))
  // Lets the host hold the window open while the page still saves; the driver answers the question, nobody sees it.
  addEventListener('beforeunload', (event) => event.preventDefault())
  tell('focus', document.hasFocus())
}

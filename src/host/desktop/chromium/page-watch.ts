// Runs in each page before its own scripts and tells the driver what only a page can see.
import type { HostPort } from '../../../bridge/port.ts'

/** Names of the messages between the driver and its pages; they never reach the bridge. */
export const watchPrefix = 'desk.'

/** Stands on its own, without imports: its source is part of the script that runs before the page. */
export function watchPage(port: HostPort): void {
  const tell = (name: string, ...args: unknown[]) => port.send(`desk.${name}`, args)
  let keys: string[] = []
  port.listen('desk.keys', (taken) => (keys = taken as string[]))

  addEventListener('focus', () => tell('focus', true))
  addEventListener('blur', () => tell('focus', false))
  addEventListener('resize', () => tell('resize'))
  document.addEventListener('visibilitychange', () => tell('visible', document.visibilityState === 'visible'))

  let reported = 0
  addEventListener(
    'pointermove',
    (event) => {
      if (event.timeStamp - reported < 100) return
      reported = event.timeStamp
      tell('pointer', event.screenX, event.screenY)
    },
    { capture: true, passive: true },
  )
  addEventListener(
    'keydown',
    (event) => {
      const held = [event.ctrlKey && 'Ctrl', event.altKey && 'Alt', event.shiftKey && 'Shift', event.metaKey && 'Meta']
      // The code, not the key: with Alt or a Korean keyboard the same key writes something else.
      const key = event.code.replace(/^(Key|Digit)/, '')
      const combination = [...held.filter(Boolean), key].join('+')
      const taken = keys.includes(combination)
      // Left to the browser, a reload would look as if the window closed.
      if (!taken && combination !== 'F5' && combination !== 'Ctrl+R') return
      event.preventDefault()
      event.stopImmediatePropagation()
      if (taken) tell('key', combination)
      else tell('reload')
    },
    { capture: true },
  )
  addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return
    event.preventDefault()
    const field = event.target as HTMLElement
    const editable = field.isContentEditable || field.matches('input, textarea')
    tell('menu', event.clientX, event.clientY, editable, String(getSelection() ?? '').slice(0, 1000))
  })
  // Lets the host hold the window open while the page still saves; the driver answers the question, nobody sees it.
  addEventListener('beforeunload', (event) => event.preventDefault())
  tell('focus', document.hasFocus())
}

// Runs in each page before its own scripts: no key, wheel or button does there what it does in a browser.

/**
 * Stands on its own, without imports: its source is part of the script that runs before the page. With `tools`, the keys that
 * open the browser's tools and load the page anew go through.
 */
export function guardPage(tools: boolean, isMac: boolean): void {
  // The browser finds its commands by `keyCode`, which follows the keyboard's layout and stays Latin on a Korean one.
  const letterOf = ({ keyCode, key }: KeyboardEvent) =>
    keyCode >= 65 && keyCode <= 90 ? String.fromCharCode(keyCode) : key
  const moves = ['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown', 'Home', 'End']
  /** What is listed goes through, so that a key which a later browser takes up is held back too. */
  const allowed = [
    ...[...moves, 'A', 'C', 'V', 'X', 'Y', 'Z', 'Backspace', 'Delete', 'Insert', 'Enter', ' '].map(
      (key) => `Ctrl+${key}`,
    ),
    ...[...moves, 'V', 'Z', 'Backspace'].map((key) => `Ctrl+Shift+${key}`),
    // The system's own: closing the window, its menu, and the menu of what has the focus.
    'Alt+F4',
    'Alt+ ',
    'Shift+F10',
    ...(isMac ? ['Ctrl+H', 'Ctrl+M', 'Ctrl+Q'] : []),
    ...(tools ? ['F5', 'F12', 'Ctrl+R', 'Ctrl+Shift+C', 'Ctrl+Shift+I', 'Ctrl+Shift+J', 'Ctrl+Alt+I'] : []),
  ]

  function isBrowsers(event: KeyboardEvent): boolean {
    const { key, shiftKey } = event
    if (/^(Control|Alt|AltGraph|Shift|Meta|Process)$/.test(key) || event.getModifierState('AltGraph')) return false
    // On a Mac, Control and Option alone move the caret and write letters.
    const command = isMac ? event.metaKey : event.ctrlKey
    const alt = event.altKey && (command || !isMac)
    // Ctrl with Alt writes the third letter of a key, and Alt with the number pad a letter by its code.
    if (alt && !isMac && key.length === 1 && (command || event.code.startsWith('Numpad'))) return false
    const isOwnKey =
      /^(F\d+|Browser\w+|Zoom\w+|Help|Find|Print|Save|Open|New|Close)$/.test(key) || (shiftKey && key === 'Escape')
    const combination = [command && 'Ctrl', alt && 'Alt', shiftKey && 'Shift', letterOf(event)]
      .filter(Boolean)
      .join('+')
    return (command || alt || isOwnKey) && !allowed.includes(combination)
  }

  /**
   * A handler of the page may stop the event, so it has to be kept from the browser before all of them. They leave alone what
   * was prevented, though: to them it looks untouched until one of them takes it.
   */
  function keepFromBrowser(event: Event): void {
    event.preventDefault()
    let taken = false
    Object.defineProperties(event, {
      defaultPrevented: { get: () => taken },
      preventDefault: { value: () => void (taken = true) },
    })
  }

  const first = { capture: true, passive: false }
  addEventListener('keydown', (event) => event.isTrusted && isBrowsers(event) && keepFromBrowser(event), first)
  // A pinch on a touchpad comes as a wheel with Ctrl.
  addEventListener('wheel', (event) => (event.ctrlKey || event.metaKey) && keepFromBrowser(event), first)
  // The side buttons of a mouse lead back and forward.
  addEventListener('mouseup', (event) => event.button > 2 && keepFromBrowser(event), first)
}

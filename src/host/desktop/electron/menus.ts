// Menus and questions as the system draws them.
import type { DesktopWindow, MenuRow } from '../contract.ts'
import type { BrowserWindow, Electron, MenuItemConstructorOptions } from './api.ts'

/** A menu may say that it has closed before it says which row was chosen. */
const choiceMs = 50

/**
 * Turns rows into Electron's template and calls itself for submenus, so a row at any depth reports
 * its id through the same `chosen`. The tray's menu is built with it too.
 */
export function menuTemplate(rows: readonly MenuRow[], chosen: (id: string) => void): MenuItemConstructorOptions[] {
  return rows.map((row) => {
    if (row.kind === 'separator') return { type: 'separator' }
    const { id, checked, keys, rows: inner } = row
    // A single "&" would underline the next letter of a planner's name.
    const item = { label: row.label.replaceAll('&', '&&'), enabled: !row.disabled }
    // A row with inner rows ends here: its `checked`, `keys` and id go unused.
    if (inner) return { ...item, submenu: menuTemplate(inner, chosen) }
    return {
      ...item,
      ...(checked !== undefined && { type: 'checkbox', checked }),
      ...(keys && { accelerator: keys, registerAccelerator: false }),
      click: () => chosen(id),
    }
  })
}

export function createMenus(
  { dialog, Menu }: Electron,
  native: BrowserWindow,
): Pick<DesktopWindow, 'popup' | 'closeMenu' | 'ask'> {
  // Holds a close function for each menu or question still waiting for its answer; `whileOpen`
  // takes it out once the promise settles, whether it succeeds or fails.
  const open = new Set<() => void>()
  function whileOpen<T>(close: () => void, answer: Promise<T>): Promise<T> {
    open.add(close)
    return answer.finally(() => open.delete(close))
  }

  return {
    async popup(rows, { x, y }) {
      if (native.isDestroyed()) return null
      let answer = (_id: string | null) => {}
      const chosen = new Promise<string | null>((done) => (answer = done))
      // The promise has already put its resolver into `answer`, so the rows get that and not the
      // empty placeholder.
      const menu = Menu.buildFromTemplate(menuTemplate(rows, answer))
      menu.popup({
        window: native,
        x: Math.round(x),
        y: Math.round(y),
        // A click within these 50 ms settles the promise first, and the late null then changes
        // nothing.
        callback: () => setTimeout(answer, choiceMs, null),
      })
      return whileOpen(() => menu.closePopup(), chosen)
    },
    async ask({
      kind = 'none' as const,
      title = 'Quillmoor',
      text,
      detail,
      buttons,
      main = 0,
      cancel = buttons.length - 1,
    }) {
      if (native.isDestroyed()) return cancel
      const withdrawn = new AbortController()
      const asked = dialog.showMessageBox(native, {
        type: kind,
        title,
        message: text,
        detail,
        buttons,
        defaultId: main,
        cancelId: cancel,
        noLink: true,
        signal: withdrawn.signal,
      })
      // Aborting counts as cancelling, so a question closed by `closeMenu` answers with `cancel`.
      return (await whileOpen(() => withdrawn.abort(), asked)).response
    },
    closeMenu: () => open.forEach((close) => close()),
  }
}

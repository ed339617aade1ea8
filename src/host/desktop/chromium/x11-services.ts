// The tray and the keys for every program, as the contract has them.
import type { DesktopEvents, MenuRow, Screen, Shortcuts, Tray, WindowOptions } from '../contract.ts'
import type { Emitter } from '../events.ts'
import { askTrayMenu } from './tray-menu.ts'
import type { ChromiumWindow } from './window.ts'
import { openXConnection } from './x11-connection.ts'
import { createXShortcuts } from './x11-shortcuts.ts'
import { createXTray } from './x11-tray.ts'

export interface XServices {
  readonly can: { tray: boolean; shortcuts: boolean }
  readonly tray: Tray
  readonly shortcuts: Shortcuts
  close(): void
}

interface Surroundings {
  events: Emitter<DesktopEvents>
  iconFile: string
  screen(): Screen
  open(options: WindowOptions): Promise<ChromiumWindow>
}

/** On a connection of their own: each connection can listen to the root window in one way only. */
export async function startXServices({ events, iconFile, screen, open }: Surroundings): Promise<XServices | null> {
  const connection = await openXConnection()
  if (!connection) return null
  let menu: MenuRow[] = []
  let isMenuOpen = false
  const icon = await createXTray(connection, iconFile, {
    clicked: () => events.emit('trayClicked', null),
    menuAsked({ x, y }) {
      if (isMenuOpen) return
      isMenuOpen = true
      const { scale, workArea } = screen()
      askTrayMenu(open, menu, { x: x / scale, y: y / scale }, workArea)
        .then((id) => id !== null && events.emit('trayChosen', { id }))
        .catch((error: Error) => console.warn(`[quickmemo] tray menu: ${error.message}`))
        .finally(() => (isMenuOpen = false))
    },
  })
  return {
    // Under Wayland the keys would arrive only while a program of X11 is in front.
    can: { tray: icon.isThere(), shortcuts: !process.env.WAYLAND_DISPLAY },
    tray: {
      set(wanted) {
        menu = wanted?.menu ?? []
        if (wanted) return icon.show(wanted.tip)
        icon.remove()
        return true
      },
      balloon() {},
    },
    shortcuts: createXShortcuts(connection, (press) => events.emit('shortcutPressed', press)),
    close: () => connection.client.terminate(),
  }
}

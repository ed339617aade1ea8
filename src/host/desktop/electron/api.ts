// The part of Electron that the driver uses. Only `main.ts` imports the package itself: in a plain Node that would start a download.
import type * as Package from 'electron'

export type Electron = Pick<
  typeof Package,
  | 'app'
  | 'BrowserWindow'
  | 'clipboard'
  | 'ClipboardItem'
  | 'dialog'
  | 'globalShortcut'
  | 'ipcMain'
  | 'Menu'
  | 'net'
  | 'Notification'
  | 'powerMonitor'
  | 'safeStorage'
  | 'screen'
  | 'session'
  | 'shell'
  | 'systemPreferences'
  | 'Tray'
>

export type { BrowserWindow, BrowserWindowConstructorOptions, MenuItemConstructorOptions } from 'electron'

/** Under this name `preload.cjs` asks for its page's start script. */
export const startChannel = 'quillmoor:start'

// The services of the system that Electron offers nearly as the contract has them.
import { join } from 'node:path'
import { messageOf } from '../../../core/base/errors.ts'
import { translate } from '../../../core/texts/translate.ts'
import { acceleratorText, parseAccelerator } from '../../../core/pads/shortcut/keys.ts'
import type {
  Clipboard,
  Desktop,
  DesktopEvents,
  FileChoice,
  FileFilter,
  Outside,
  Secrets,
  Shortcuts,
  Tray,
} from '../contract.ts'
import type { Emitter } from '../events.ts'
import { settingsPages } from '../system.ts'
import type { Electron } from './api.ts'
import { menuTemplate } from './menus.ts'
import { nativeOf } from './window.ts'

type Events = Emitter<DesktopEvents>

const worked = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  )

/** Formats by which Windows keeps a copy out of its history, off other devices and away from programs that watch. */
const privateFormats = [
  'CanIncludeInClipboardHistory',
  'CanUploadToCloudClipboard',
  'ExcludeClipboardContentFromMonitorProcessing',
]

export function clipboardOf({ clipboard, ClipboardItem }: Electron): Clipboard {
  const readText = () => clipboard.readText().catch(() => '')
  return {
    readText,
    hasText: async () => (await readText()) !== '',
    writeText: (text) => worked(clipboard.writeText(text)),
    writeSecret(text) {
      const no = privateFormats.map((name) => [
        `electron application/osclipboard;format="${name}"`,
        new Blob([new Uint8Array(4)]),
      ])
      // In one item: a second write would come after the history has taken the first.
      return worked(clipboard.write([new ClipboardItem({ 'text/plain': text, ...Object.fromEntries(no) })]))
    },
  }
}

export function filesOf({ app, dialog }: Electron): FileChoice {
  const filtersOf = (filters: FileFilter[]) => filters.map(({ name, endings }) => ({ name, extensions: endings }))
  function folder(name: 'documents' | 'pictures' | 'downloads'): string {
    try {
      return app.getPath(name)
    } catch {
      // It was moved to a drive that is not there.
      return app.getPath('home')
    }
  }
  return {
    async open(window, { title, button, filters, many }) {
      const properties = many ? (['openFile', 'multiSelections'] as const) : (['openFile'] as const)
      const how = { title, buttonLabel: button, filters: filtersOf(filters), properties: [...properties] }
      const owner = nativeOf(window)
      const { canceled, filePaths } = await (owner ? dialog.showOpenDialog(owner, how) : dialog.showOpenDialog(how))
      return canceled ? [] : filePaths
    },
    async save(window, { title, name, folder: place = folder('documents'), problem, filters }) {
      // The system's dialog has no place for it.
      if (problem) await window?.ask({ kind: 'warning', text: problem, buttons: [translate('다른 곳 고르기')] })
      const how = { title, defaultPath: join(place, name), filters: filtersOf(filters) }
      const owner = nativeOf(window)
      const { canceled, filePath } = await (owner ? dialog.showSaveDialog(owner, how) : dialog.showSaveDialog(how))
      return canceled ? null : filePath
    },
    folder,
  }
}

export function outsideOf({ shell }: Electron, isWindows: boolean): Outside {
  return {
    openAddress: (address) => worked(shell.openExternal(address)),
    openFile: async (path) => (await shell.openPath(path)) === '',
    async showFile(path) {
      shell.showItemInFolder(path)
      return true
    },
    openSystemSettings: async (page) => isWindows && worked(shell.openExternal(settingsPages[page])),
  }
}

export function trayOf(electron: Electron, events: Events, iconFile: string): Tray {
  let icon: InstanceType<Electron['Tray']> | null = null
  const clicked = () => events.emit('trayClicked', null)
  return {
    set(wanted) {
      if (!wanted) {
        icon?.destroy()
        icon = null
        return true
      }
      try {
        icon ??= new electron.Tray(iconFile).on('click', clicked).on('balloon-click', clicked)
      } catch (error) {
        console.warn(`[quickmemo] no tray icon: ${messageOf(error)}`)
        return false
      }
      icon.setToolTip(wanted.tip)
      icon.setContextMenu(
        electron.Menu.buildFromTemplate(menuTemplate(wanted.menu, (id) => events.emit('trayChosen', { id }))),
      )
      return true
    },
    balloon: (title, content) => icon?.displayBalloon({ title, content }),
  }
}

export function shortcutsOf({ globalShortcut }: Electron, events: Events): Shortcuts {
  /** Electron throws at a text that it cannot read, and a stored one may be anything. */
  const spelled = (keys: string) => {
    const parsed = parseAccelerator(keys)
    return parsed && acceleratorText(parsed)
  }
  return {
    async register(keys) {
      const text = spelled(keys)
      return text !== null && globalShortcut.register(text, () => events.emit('shortcutPressed', { keys }))
    },
    unregister(keys) {
      const text = spelled(keys)
      if (text !== null) globalShortcut.unregister(text)
    },
  }
}

export function secretsOf({ safeStorage }: Electron): Secrets {
  return {
    // A seal that fails where the system has one is an error: null would have the secret written in the clear.
    seal: async (text) =>
      (await safeStorage.isAsyncEncryptionAvailable())
        ? (await safeStorage.encryptStringAsync(text)).toString('base64')
        : null,
    unseal: (sealed) =>
      safeStorage.decryptStringAsync(Buffer.from(sealed, 'base64')).then(
        ({ result }) => result,
        () => null,
      ),
  }
}

export function notificationsOf({ Notification }: Electron, events: Events): Desktop['notify'] {
  /** One that nothing holds is collected, and a later click on it is lost. */
  const shown = new Map<string, InstanceType<Electron['Notification']>>()
  return async ({ id, title, body, silent = false }) => {
    if (!Notification.isSupported()) return false
    shown.get(id)?.close()
    const notification = new Notification({ title, body, silent })
    notification.on('click', () => {
      shown.delete(id)
      events.emit('notificationClicked', { id })
    })
    shown.set(id, notification)
    notification.show()
    return true
  }
}

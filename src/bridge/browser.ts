// The browser's own bridge: the same program without a host. The planners lie in this browser.
import type { Size } from '../core/base/rect.ts'
import { spreadChangeOnDesk } from '../core/window/spread-frames.ts'
import { currentLanguage, translate } from '../core/texts/translate.ts'
import { type BrowserFiles, openBrowserFiles, type StoredFile } from './browser-files.ts'
import { openBrowserPlanners } from './browser-planners.ts'
import { askAllTabs, hearOtherTabs } from './browser-tabs.ts'
import { hostDrawing } from './client.ts'
import type { Bridge, BusMessage, PopupMenuItem, ReadResult, SharedViewState } from './contract.ts'
import { version } from '../core/program/version.ts'
import { readLanguageChoice, storeLanguageChoice, systemLanguages } from './language.ts'
import { sharedDefaults, wholeText } from './records.ts'
import { showsPlanner, viewOfWindow } from './view-names.ts'
import { pickFiles } from './pick-files.ts'
import { isSingleWindow, settingsSheet } from './single-window.ts'

/** Only one tab may hold the planners: two would overwrite each other's pages. */
export async function claimPlanner(): Promise<void> {
  if (!showsPlanner(viewOfWindow()) || !navigator.locks) return
  await new Promise<void>((free, taken) => {
    void navigator.locks.request('quillmoor:planner', { ifAvailable: true }, (lock) => {
      if (!lock) return taken(new Error(translate('플래너가 다른 탭에 열려 있어요. 그 탭을 닫고 새로 고쳐 주세요.')))
      free()
      // Held for as long as the page lives.
      return new Promise(() => {})
    })
  })
}

export function createBrowserBridge(): Bridge {
  const files = openBrowserFiles()
  const planners = openBrowserPlanners(files)

  async function read(reading: Promise<StoredFile | null>): Promise<ReadResult> {
    try {
      const file = await reading
      return file ? { status: 'ok', text: file.text } : { status: 'missing' }
    } catch (error) {
      return { status: 'unreadable', error: String(error), quarantined: null }
    }
  }
  async function written(writing: Promise<void>): Promise<void> {
    await writing
    // Else a browser short of space may throw the planners away.
    void navigator.storage?.persist?.()
  }
  const settingsFile = 'shared-settings.json'
  /** The text itself: two windows can write within one millisecond. */
  const revisionOf = (file: ReadResult) => (file.status === 'ok' ? file.text : file.status)

  const journalFile = (id: string) => `Undo/${id.toUpperCase()}.json`
  /** Where earlier versions had it, until it changes. */
  const oldJournalKey = (id: string) => `quillmoor:undo/${id.toUpperCase()}.json`
  const shared = createSharedState(files)
  hearOtherTabs()

  return {
    kind: 'browser',
    platform: 'browser',
    version,
    qaBuild: false,
    storage: {
      readLibrary: () => read(files.read('library.json')),
      readBook: (id) => read(planners.read(id)),
      listBooks: planners.names,
      writeLibrary: (text) => written(files.write('library.json', text)),
      writeBook: (id, text) => written(planners.write(id, wholeText(text))),
      keepEdits: planners.keepEdits,
      deleteBook: planners.remove,
      async readShared() {
        const file = await read(files.read(settingsFile))
        return { ...file, revision: revisionOf(file) }
      },
      async writeShared(text, known) {
        if (revisionOf(await read(files.read(settingsFile))) !== known) return null
        await written(files.write(settingsFile, text))
        return text
      },
      async setAside(file) {
        const name = file === 'library' ? 'library.json' : settingsFile
        const damaged = await files.read(name)
        if (damaged) await files.write(`${name}.unreadable-${Date.now()}.json`, damaged.text)
        await files.remove(name)
        return null
      },
      settingsDamaged: async () => false,
      dataDir: async () => '',
      revealDataDir: async () => {},
      snapshotNow: async () => null,
    },
    // Beside the pages: the local storage reaches the disk only after a while, and a sudden end would leave a cleared page that nothing
    // brings back.
    undoJournal: {
      read: async (id) => (await files.read(journalFile(id)))?.text ?? localStorage.getItem(oldJournalKey(id)),
      async write(id, text) {
        await files.write(journalFile(id), text)
        localStorage.removeItem(oldJournalKey(id))
      },
      async remove(id) {
        localStorage.removeItem(oldJournalKey(id))
        await files.remove(journalFile(id))
      },
    },
    language: {
      get: async () => ({ choice: readLanguageChoice(), shown: currentLanguage(), system: systemLanguages() }),
      set: async (choice) => storeLanguageChoice(choice),
      restart: async () => askAllTabs('restart'),
    },
    window: {
      minimize() {},
      isMaximized: async () => false,
      onMaximizedChange: () => () => {},
      toggleMaximize() {},
      setKind: async (kind) => shared.set({ kind }),
      reportViewport: (width, height) => shared.setDesk({ width, height }),
    },
    palette: { window: 'none', show() {}, hide() {}, setSize() {}, setFocusable() {} },
    shared,
    bus: createBus(),
    updates: {
      check: async () => {},
      install: async () => {},
      onStatus(listener) {
        listener({ state: 'disabled', reason: 'browser' })
        return () => {}
      },
    },
    snap: {
      active: viewOfWindow() === 'snap',
      // Nobody takes pictures here. Whoever looks at the scenes themselves finds out by these events.
      list: (scenes) => void dispatchEvent(new CustomEvent('snap.list', { detail: scenes })),
      ready: (scene) => void dispatchEvent(new CustomEvent('snap.ready', { detail: scene })),
    },
    shell: {
      ...createBrowserShell(version),
      async bookFileInfo(id) {
        const file = await planners.info(id)
        return file && { size: new Blob([file.text]).size, mtime: file.changed }
      },
    },
    links: { preview: async () => null, image: async () => null, open: openOutside },
    clipboard: {
      readText: () => navigator.clipboard.readText().catch(() => null),
      writeText: copyText,
      hasText: async () => true,
    },
  }
}

/**
 * What the windows of one browser share. It lies beside the planners: the local storage reaches the disk only after a while, and what
 * forms hold would be gone with a sudden end.
 */
function createSharedState(files: BrowserFiles): Bridge['shared'] & { setDesk(size: Size): void } {
  const name = 'view-state.json'
  const channel = new BroadcastChannel('quillmoor:shared')
  const listeners = new Set<(state: SharedViewState) => void>()
  let state: SharedViewState = { ...sharedDefaults, paperStrands: true }
  const whenRead = files.read(name).then((file) => {
    // Earlier versions had it in the local storage.
    const stored = JSON.parse(
      file?.text ?? localStorage.getItem('quillmoor:shared') ?? '{}',
    ) as Partial<SharedViewState>
    // The planner window starts afresh; only where the palette stands is remembered, and what forms hold.
    const { paletteEdge, paletteCollapsed, paletteAutoCollapse, forms } = { ...state, ...stored }
    const lasting = { paletteEdge, paletteCollapsed, paletteAutoCollapse, forms }
    state = { ...state, ...(viewOfWindow() === 'main' ? lasting : stored) }
  })
  /** Known in the planner's window only, which decides by it whether two pages fit. */
  let desk: Size | null = null
  const tell = () => listeners.forEach((listener) => listener(state))
  channel.onmessage = ({ data }: MessageEvent<SharedViewState>) => {
    state = data
    if (spreadChangeOnDesk(state, desk)) set({})
    else tell()
  }
  function set(patch: Partial<SharedViewState>): void {
    state = { ...state, ...patch, ext: { ...state.ext, ...patch.ext } }
    state = { ...state, ...spreadChangeOnDesk(state, desk) }
    channel.postMessage(state)
    whenRead
      .then(() => files.write(name, JSON.stringify(state)))
      .catch((error: unknown) => console.warn('[browser] the view state was not stored', error))
    tell()
  }
  return {
    // What cannot be read is never written over; the planners, which lie beside it, say so.
    get: () => whenRead.catch(() => {}).then(() => state),
    set,
    setDesk(size) {
      desk = size
      if (spreadChangeOnDesk(state, desk)) set({})
    },
    onChange(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
}

function createBus(): Bridge['bus'] {
  const channel = new BroadcastChannel('quillmoor:bus')
  return {
    post: (message) => channel.postMessage({ ...message, from: viewOfWindow() } as BusMessage),
    on(listener) {
      const hear = (event: MessageEvent<BusMessage>) => listener(event.data)
      channel.addEventListener('message', hear)
      return () => channel.removeEventListener('message', hear)
    },
  }
}

// ---------------------------------------------------------------- menus, files and links of a page on its own

const largestText = 64 * 1024 * 1024

export function createBrowserShell(appVersion: string): Bridge['shell'] {
  return {
    async saveTextFile(name, text) {
      const link = document.createElement('a')
      link.href = URL.createObjectURL(new Blob([text]))
      link.download = name
      link.click()
      setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
      return { ok: true, path: name, name }
    },
    async openTextFile() {
      const [file] = await pickFiles('.json,application/json', false)
      if (!file) return { ok: false, canceled: true }
      if (file.size > largestText) return { ok: false, error: translate('파일이 너무 커요.') }
      return { ok: true, text: await file.text(), name: file.name }
    },
    async popupMenu(items, point) {
      const at = point ?? { x: innerWidth / 2, y: innerHeight / 2 }
      return (await hostDrawing()?.menu(items.map(menuRow), at, new AbortController().signal)) ?? null
    },
    openSettings(pane) {
      if (isSingleWindow()) return settingsSheet()?.openSettings(pane)
      const query = new URLSearchParams({ view: 'settings', lang: currentLanguage(), ...(pane ? { pane } : {}) })
      open(`?${query}`, 'quillmoor-settings', 'popup,width=760,height=560')
    },
    closeSettings: () => (isSingleWindow() ? settingsSheet()?.closeSettings() : askAllTabs('closeSettings')),
    focusMain() {
      ;(opener as Window | null)?.focus()
    },
    bookFileInfo: async () => null,
    listBackups: async () => [],
    readBackupBook: async () => null,
    revealPath() {},
    appInfo: async () => ({
      version: appVersion,
      build: '',
      packaged: false,
      platform: 'browser',
      osRelease: '',
      arch: /arm|aarch64/i.test(navigator.userAgent) ? 'arm64' : 'x86_64',
      lang: currentLanguage(),
      runtime: '',
      engine: navigator.userAgent,
    }),
    openExternal: openOutside,
    async copySecret(text, clearAfterMs = 60_000) {
      if (text === '' || !(await copyText(text))) return false
      setTimeout(
        async () => {
          if ((await navigator.clipboard.readText().catch(() => null)) === text) await copyText('')
        },
        Math.min(Math.max(clearAfterMs, 5000), 600_000),
      )
      return true
    },
  }
}

function menuRow(item: PopupMenuItem) {
  if (item.type === 'separator') return { kind: 'separator' } as const
  const { id = '', label = '', checked, danger, enabled } = item
  return {
    id,
    label,
    disabled: enabled === false,
    ...(checked === undefined ? {} : { checked }),
    danger: danger === true,
  }
}

const copyText = (text: string) =>
  navigator.clipboard.writeText(text).then(
    () => true,
    () => false,
  )

/** Web and mail addresses open in a tab of their own, without a way back into this page. */
function openOutside(address: string): void {
  if (/^(https?|mailto):/i.test(address)) open(address, '_blank', 'noopener,noreferrer')
}

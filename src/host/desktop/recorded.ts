// A desktop without windows, for tests: it notes what it is asked, answers as if done, and lets the test play the user.
import {
  abilities,
  type Ability,
  type Desktop,
  type DesktopEvents,
  type DesktopWindow,
  type ProgramFacts,
  type Screen,
  type ViewService,
  type WindowEvents,
  type WindowOptions,
  type WindowState,
} from './contract.ts'
import type { Rect } from '../../core/base/rect.ts'
import { createEmitter, type Emitter } from './events.ts'

/** What was asked, such as `{ asked: 'tray.set', with: [{ … }] }`. */
export interface Note {
  /**
   * Operations of a window go by their bare name, such as `close`; those of the desktop carry
   * their group, such as `tray.set`.
   */
  asked: string
  with: unknown[]
  window?: string
}

export interface RecordedDesktop extends Desktop, Emitter<DesktopEvents> {
  /**
   * The live list in the order of the calls, which goes on growing while a test holds it.
   */
  notes: Note[]
  /** The notes of one operation, by what it was asked with. */
  asked(name: string): unknown[][]
  /** Sets what an operation answers from now on: a value, or a function that gets the arguments. */
  answer(name: string, answer: unknown): void
  windows: Omit<Desktop['windows'], 'open' | 'all'> & {
    open(options: WindowOptions): Promise<RecordedWindow>
    all(): RecordedWindow[]
  }
}

export interface RecordedWindow extends DesktopWindow, Emitter<WindowEvents> {
  /**
   * As given to `open`, with the parent as an object: `destroy` finds a window's children by it.
   */
  options: WindowOptions
  /** What the host has sent to the page, oldest first. */
  pushed: [name: string, value: unknown][]
  /** The page calls the host. */
  call(member: string, ...args: unknown[]): Promise<unknown>
  send(member: string, ...args: unknown[]): void
  listen(member: string): void
  startValues(): Record<string, unknown>
}

export interface RecordedOptions {
  cannot?: Ability[]
  facts?: Partial<ProgramFacts>
  screens?: Screen[]
}

const oneScreen: Screen = {
  id: 'main',
  bounds: { x: 0, y: 0, width: 1920, height: 1080 },
  workArea: { x: 0, y: 0, width: 1920, height: 1040 },
  scale: 1,
}

/**
 * Nearly everything asked passes through `note`, which records it and picks the answer. Windows
 * also keep a small state of their own and emit the events a real one would, so a test can act as
 * the user by calling `focus`, `close` or `emit`.
 */
export function createRecordedDesktop(options: RecordedOptions = {}): RecordedDesktop {
  const notes: Note[] = []
  const answers = new Map<string, unknown>()
  const windows: RecordedWindow[] = []
  const events = createEmitter<DesktopEvents>()
  // Null until `serveViews` is called. Before that a page's `call` rejects, while `send`, `listen`
  // and `startValues` throw.
  let service: ViewService | null = null
  // The one window with the focus, shared by all of them. `focus` and `blur` change it along with
  // the `focused` flag in that window's state.
  let focused: RecordedWindow | null = null
  let count = 0
  let clipboard = ''
  const screens = options.screens ?? [oneScreen]

  /** Notes what was asked and gives the scripted answer, else `usual`. */
  function note<T>(window: string | undefined, asked: string, args: unknown[], usual: T): T {
    // Noted before the answer is worked out, so an answer function that throws still leaves its
    // note. Without a window the key is left out, not set to undefined.
    notes.push(window === undefined ? { asked, with: args } : { asked, with: args, window })
    // Asks whether there is an entry, not what it holds, so a test can script undefined, null or
    // false as an answer.
    if (!answers.has(asked)) return usual
    const answer = answers.get(asked)
    return (typeof answer === 'function' ? answer(...args) : answer) as T
  }
  const ask =
    <T>(asked: string, usual: T) =>
    (...args: unknown[]) =>
      note(undefined, asked, args, usual)
  // Like `ask`, but as a promise: a scripted function that throws makes it reject, and one that
  // returns a promise is waited for.
  const askLater =
    <T>(asked: string, usual: T) =>
    async (...args: unknown[]) =>
      note(undefined, asked, args, usual)

  function openWindow(given: WindowOptions): RecordedWindow {
    const id = `window-${++count}`
    const own = createEmitter<WindowEvents>()
    const state: WindowState = { visible: false, minimized: false, maximized: false, focused: false }
    let view = given.view.view
    let bounds: Rect = { x: 0, y: 0, width: 800, height: 600, ...given.bounds }
    let destroyed = false
    const noted =
      <T>(asked: string, usual: T) =>
      (...args: unknown[]) =>
        note(id, asked, args, usual)
    const notedLater =
      <T>(asked: string, usual: T) =>
      async (...args: unknown[]) =>
        note(id, asked, args, usual)
    // Does nothing unless this window has the focus, so `hide`, `minimize` and `destroy` can call
    // it without asking first.
    const blur = () => {
      if (focused !== window) return
      focused = null
      state.focused = false
      own.emit('blurred', null)
    }
    const window: RecordedWindow = {
      ...own,
      id,
      options: given,
      pushed: [],
      view: () => view,
      async load(address) {
        note(id, 'load', [address], undefined)
        view = address.view
        // Emptied in place: whoever holds the list sees only what is sent to the new page.
        window.pushed.length = 0
        await Promise.resolve()
        // The wait before this lets the caller go on first, and it may destroy the window
        // meanwhile; then no `loaded` follows.
        if (!destroyed) own.emit('loaded', null)
      },
      close() {
        note(id, 'close', [], undefined)
        let held = false
        // The emitter calls its listeners at once, so the answer is known on the next line. A
        // `hold` called later, such as after an await, no longer keeps the window.
        own.emit('closeAsked', { hold: () => (held = true) })
        if (!held) window.destroy()
      },
      destroy() {
        if (destroyed) return
        note(id, 'destroy', [], undefined)
        // Set before any event goes out, so a listener that calls `destroy` again returns at the
        // top and nothing is emitted twice.
        destroyed = true
        blur()
        windows.splice(windows.indexOf(window), 1)
        // Taken before the children go. With a parent and one child left, the parent sees one
        // window remaining, and the child, as the last, emits `windowsGone`; so it comes once, not
        // twice.
        const wasLast = windows.length === 0
        // `filter` makes a new list, which stays whole while each child takes itself out of
        // `windows`. Children have closed by the time their parent emits `closed`.
        for (const child of windows.filter((other) => other.options.parent === window)) child.destroy()
        own.emit('closed', null)
        if (wasLast) events.emit('windowsGone', null)
      },
      destroyed: () => destroyed,
      show(how) {
        note(id, 'show', [how], undefined)
        if (!state.visible) {
          state.visible = true
          own.emit('shown', null)
        }
        if (how?.focus !== false) window.focus()
      },
      hide() {
        note(id, 'hide', [], undefined)
        blur()
        if (!state.visible) return
        state.visible = false
        own.emit('hidden', null)
      },
      focus() {
        if (focused === window) return
        const before = focused
        // Both windows' states are changed before their events: a listener to `blurred` already
        // finds the new window focused. The old one hears `blurred` before this one hears
        // `focused`.
        focused = window
        state.focused = true
        if (before) {
          before.state().focused = false
          before.emit('blurred', null)
        }
        own.emit('focused', null)
      },
      minimize() {
        note(id, 'minimize', [], undefined)
        state.minimized = true
        blur()
        own.emit('minimized', null)
      },
      maximize() {
        note(id, 'maximize', [], undefined)
        state.maximized = true
        own.emit('maximized', null)
      },
      restore() {
        note(id, 'restore', [], undefined)
        // Undoes one step at a time. A window maximised and then minimised first emits `restored`
        // and stays maximised; a second call emits `unmaximized`.
        const event = state.minimized ? 'restored' : 'unmaximized'
        state.minimized = false
        if (event === 'unmaximized') state.maximized = false
        own.emit(event, null)
      },
      // Gives the live object, not a copy: `focus` relies on this to clear the flag of the window
      // that had the focus before.
      state: () => state,
      bounds: () => ({ ...bounds }),
      setBounds(wanted) {
        note(id, 'setBounds', [wanted], undefined)
        const before = bounds
        // Sides that are not given keep their value, and a new object leaves `before` intact for
        // comparison. From 800 by 600, `{ width: 900 }` emits only `resized`; the same bounds
        // again emit nothing, yet are noted.
        bounds = { ...bounds, ...wanted }
        if (before.x !== bounds.x || before.y !== bounds.y) own.emit('moved', { bounds, ended: true })
        if (before.width !== bounds.width || before.height !== bounds.height)
          own.emit('resized', { bounds, ended: true })
      },
      setLimits: noted('setLimits', undefined),
      setTitle: noted('setTitle', undefined),
      setLook: noted('setLook', undefined),
      setLayer(layer) {
        note(id, 'setLayer', [layer], undefined)
        if (layer.focusable === false) state.focused = false
      },
      setShape: noted('setShape', undefined),
      hideFromCapture: noted('hideFromCapture', undefined),
      setKeys: noted('setKeys', undefined),
      picture: notedLater('picture', new Uint8Array()),
      setPageSize: notedLater('setPageSize', undefined),
      pdf: notedLater('pdf', new Uint8Array()),
      printDialog: notedLater('printDialog', 'done'),
      edit: noted('edit', undefined),
      popup: notedLater('popup', null),
      closeMenu: noted('closeMenu', undefined),
      // Unless scripted, the user cancels; a question without a cancel button gets its first one,
      // 0.
      ask: async (question) => note(id, 'ask', [question], question.cancel ?? 0),
      push(name, value) {
        window.pushed.push([name, value])
      },
      // Being async, it turns whatever the service throws into a rejection, as a page would get
      // it.
      call: async (member, ...args) => service!.call(window, member, args),
      send: (member, ...args) => service!.send(window, member, args),
      listen: (member) => service!.listen(window, member),
      startValues: () => service!.startValues(window),
    }
    windows.push(window)
    return window
  }

  return {
    ...events,
    notes,
    // Gives one list of arguments per call, oldest first: two calls of `tray.set` give two lists.
    // It is empty if the operation was not asked for.
    asked: (name) => notes.filter((each) => each.asked === name).map((each) => each.with),
    answer: (name, answer) => void answers.set(name, answer),
    can: Object.fromEntries(abilities.map((name) => [name, !options.cannot?.includes(name)])) as Desktop['can'],
    program: {
      facts: {
        version: '1.0.0',
        build: '',
        packaged: false,
        platform: 'win32',
        systemRelease: '10.0.22631',
        engine: 'recorded',
        runtime: `Node ${process.versions.node}`,
        languages: ['ko-KR'],
        region: 'KR',
        ...options.facts,
      },
      // Only tells that the program is quitting. The windows stay until `end` is called.
      quit() {
        note(undefined, 'program.quit', [], undefined)
        events.emit('quitting', { reason: 'asked' })
      },
      relaunch() {
        note(undefined, 'program.relaunch', [], undefined)
        events.emit('quitting', { reason: 'asked' })
      },
      async end(code) {
        note(undefined, 'program.end', [code ?? 0], undefined)
        // Goes through a copy, as `destroy` shortens the list. A child already gone with its
        // parent is passed over, and no window is asked whether it may close.
        for (const window of windows.slice()) window.destroy()
      },
      setLinkScheme: ask('program.setLinkScheme', true),
      setTasks: ask('program.setTasks', undefined),
      loginItem: { get: ask('program.loginItem.get', false), set: ask('program.loginItem.set', true) },
    },
    windows: {
      async open(given) {
        // The note names the parent by its id, so it can be compared as plain data; the window
        // itself keeps the full options.
        const { parent, ...rest } = given
        note(undefined, 'windows.open', [parent ? { ...rest, parent: parent.id } : rest], undefined)
        const window = openWindow(given)
        // As with real windows, the caller can listen before the page has loaded.
        setTimeout(() => window.destroyed() || window.emit('loaded', null))
        return window
      },
      all: () => [...windows],
      focused: () => focused,
      moveTogether(moves) {
        // Noted as one `setBounds` for each window, not under a name of its own.
        for (const { window, bounds } of moves) window.setBounds(bounds)
      },
    },
    serveViews: (given) => void (service = given),
    screens: ask('screens', screens),
    pointer: ask('pointer', { x: 0, y: 0 }),
    mouseButtonDown: ask('mouseButtonDown', false),
    reducedMotion: ask('reducedMotion', false),
    clipboard: {
      readText: async () => clipboard,
      hasText: async () => clipboard !== '',
      async writeText(text) {
        // Stored whatever the scripted answer, so a test that answers false still finds the text
        // on the clipboard. Reading is not noted.
        clipboard = text
        return note(undefined, 'clipboard.writeText', [text], true)
      },
      async writeSecret(text) {
        clipboard = text
        return note(undefined, 'clipboard.writeSecret', [text], true)
      },
    },
    files: {
      // As if the user had closed the dialog without choosing: no files here, and null for `save`.
      open: async (window, chosen) => note(window?.id, 'files.open', [chosen], []),
      save: async (window, chosen) => note(window?.id, 'files.save', [chosen], null),
      folder: (name) => note(undefined, 'files.folder', [name], `/home/user/${name}`),
    },
    outside: {
      openAddress: askLater('outside.openAddress', true),
      showFile: askLater('outside.showFile', true),
      openFile: askLater('outside.openFile', true),
      openSystemSettings: askLater('outside.openSystemSettings', true),
    },
    tray: { set: ask('tray.set', true), balloon: ask('tray.balloon', undefined) },
    shortcuts: { register: askLater('shortcuts.register', true), unregister: ask('shortcuts.unregister', undefined) },
    power: { idleSeconds: ask('power.idleSeconds', 0) },
    signIn: {
      remote: ask('signIn.remote', false),
      state: askLater('signIn.state', 'available' as const),
      // The window shows in the note's `window`, not among the arguments, so an answer function
      // gets the reason alone.
      ask: async (window, reason) => note(window?.id, 'signIn.ask', [reason], 'verified'),
      close: ask('signIn.close', undefined),
      coverThumbnail: (window, cover) => note(window.id, 'signIn.coverThumbnail', [cover], undefined),
    },
    secrets: {
      // Plain base64, which `unseal` turns back: "abc" becomes "YWJj". The text is kept out of the
      // note, so an answer function gets no arguments.
      seal: async (text) => note(undefined, 'secrets.seal', [], Buffer.from(text).toString('base64')),
      unseal: async (sealed) => note(undefined, 'secrets.unseal', [], Buffer.from(sealed, 'base64').toString()),
    },
    updater: {
      status: ask('updater.status', { state: 'idle' as const }),
      check: askLater('updater.check', { state: 'none' as const }),
      install: ask('updater.install', false),
    },
    notify: askLater('notify', true),
    // Notes the number of bytes, not the bytes, and gives the same picture back unshrunk.
    shrinkPicture: async (bytes, width) => note(undefined, 'shrinkPicture', [bytes.length, width], bytes),
  }
}

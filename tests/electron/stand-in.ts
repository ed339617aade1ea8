// Stands in for Electron and for Windows, whose programs cannot be had where the tests run. It shows that the driver says the
// right things; that the real ones do what their types promise it cannot show.
import { EventEmitter } from 'node:events'
import { tmpdir } from 'node:os'
import type * as Real from 'electron'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright'
import { findBrowser } from '../../scripts/browser.mjs'
import type { Point, Rect } from '../../src/core/base/rect.ts'
import type { Electron } from '../../src/host/desktop/electron/api.ts'
import { launchInElectron } from '../../src/host/desktop/electron/launch.ts'
import type { WindowsSystem } from '../../src/host/desktop/win32/system.ts'
import { enclosing, offer, type Stage, StandInWindow } from './stand-in-window.ts'

export const preload = 'src/host/desktop/electron/preload.cjs'

/** The methods of one of Electron's objects that are played, beside its events. */
const part = <Whole>(methods: Partial<Whole>) => Object.assign(new EventEmitter(), methods)

/**
 * Each call makes a world of its own, with its own windows, notes and browser. The host gets
 * `electron` and `system`; a test looks on through `asked`, `window` and `windows`, and moves a
 * window with `dragStep`.
 */
export function createStandIn({ scale = 1, packaged = false, latePorts = false } = {}) {
  const notes: [name: string, ...args: any[]][] = []
  // Makes a method that keeps its name and arguments and gives the same answer at each call;
  // `asked` reads them back.
  const note =
    <T>(name: string, answer?: T) =>
    (...args: unknown[]) => {
      notes.push([name, ...args])
      return answer as T
    }
  // Handed over when the browser starts, at the first load; a switch that is appended later has no
  // effect.
  const switches: string[] = []
  let browser: Promise<Browser> | undefined
  let context: Promise<BrowserContext> | undefined
  const screen = { x: 0, y: 0, width: 1920, height: 1080 }
  const display = { id: 1, bounds: screen, workArea: { ...screen, height: 1040 }, scaleFactor: scale } as Real.Display
  const stage: Stage = {
    scale,
    screen,
    ipc: new EventEmitter(),
    windows: [],
    latePorts,
    browser() {
      // The promises are kept, not their results, so loads that begin together share one browser
      // and one context.
      browser ??= chromium.launch({ executablePath: findBrowser()!, args: switches })
      // Without a viewport from the context, a page takes the size that `fit` gives it.
      return (context ??= browser.then((started) => started.newContext({ viewport: null })))
    },
  }
  // There is no browser to close if no window ever loaded a page.
  const close = async () => void (await (await browser)?.close())
  let exit = (_code?: number) => {}
  // The executor runs at once, so `exit` settles this promise from here on. `exited` passes the
  // code on only after the browser has closed.
  const exited = new Promise<number | undefined>((done) => (exit = done)).finally(close)

  const electron = {
    app: part<Real.App>({
      isPackaged: packaged,
      commandLine: {
        appendSwitch: (name: string, value: string) => void switches.push(`--${name}=${value}`),
      } as Real.CommandLine,
      whenReady: async () => {},
      getPath: tmpdir,
      getPreferredSystemLanguages: () => ['en-US'],
      getLocaleCountryCode: () => 'US',
      getLoginItemSettings: () => ({ openAtLogin: false }) as Real.LoginItemSettings,
      setPath: note('setPath'),
      setAppUserModelId: note('appId'),
      setAsDefaultProtocolClient: note('scheme', true),
      setUserTasks: note('tasks', true),
      exit: (code) => exit(code),
    }),
    BrowserWindow: class extends StandInWindow {
      /**
       * Electron's constructor takes the settings alone, so the stage comes from the closure.
       */
      constructor(settings: Real.BrowserWindowConstructorOptions) {
        super(settings, stage)
      }
    },
    clipboard: part<Real.Clipboard>({ readText: async () => '', write: note('clipboard', Promise.resolve()) }),
    ClipboardItem: class {
      constructor(formats: ConstructorParameters<typeof Real.ClipboardItem>[0]) {
        Object.assign(this, formats)
      }
    },
    dialog: part<Real.Dialog>({ showErrorBox: note('error') }),
    globalShortcut: part<Real.GlobalShortcut>({ register: note('shortcut', true), unregister() {} }),
    ipcMain: stage.ipc,
    Menu: part<typeof Real.Menu>({
      setApplicationMenu() {},
      // Noted only when the menu pops up, with its rows and options together: `asked('popup')` has
      // one `[rows, how]` for each time.
      buildFromTemplate: (rows) => ({ popup: (how) => note('popup')(rows, how), closePopup() {} }) as Real.Menu,
    }),
    net: {},
    Notification: part<typeof Real.Notification>({ isSupported: () => false }),
    powerMonitor: part<Real.PowerMonitor>({ getSystemIdleTime: () => 0 }),
    safeStorage: part<Real.SafeStorage>({
      isAsyncEncryptionAvailable: async () => true,
      // The bytes are reversed, not the letters, so a letter of several bytes comes back whole
      // when they are turned round again.
      encryptStringAsync: async (text) => Buffer.from(text).reverse(),
      decryptStringAsync: async (sealed) => ({ result: sealed.reverse().toString(), shouldReEncrypt: false }),
    }),
    screen: part<Real.Screen>({
      getAllDisplays: () => [display],
      getPrimaryDisplay: () => display,
      getDisplayMatching: () => display,
      getCursorScreenPoint: () => ({ x: 0, y: 0 }),
      dipToScreenRect: (_, rect) => enclosing(rect, scale),
      screenToDipRect: (_, rect) => enclosing(rect, 1 / scale),
      // Rounded down, as the corner of a rectangle is: 101 pixels at a scale of 1.25 are 80.8,
      // which becomes 80.
      screenToDipPoint: ({ x, y }) => ({ x: Math.floor(x / scale), y: Math.floor(y / scale) }),
    }),
    session: { defaultSession: part<Real.Session>({ flushStorageData() {} }) },
    shell: part<Real.Shell>({ openExternal: note('openExternal', Promise.resolve()) }),
    systemPreferences: part<Real.SystemPreferences>({
      getAnimationSettings: () => ({ prefersReducedMotion: true }) as Real.AnimationSettings,
    }),
    Tray: {},
  } satisfies Record<keyof Electron, unknown>

  // Undefined once a window is destroyed, since it has left `windows` by then.
  const byHandle = (handle: number | bigint) => stage.windows.find(({ id }) => id === Number(handle))
  const system: WindowsSystem = {
    glue: {
      // Here the parameter is JSON text, as `dragStep` writes it.
      rectAt: (parameter) => JSON.parse(parameter.toString()),
      windowRect: (handle) => byHandle(handle)?.rect ?? null,
      // The windows here have no frame, so the content starts at 0, 0 and has the window's whole
      // size.
      clientFrame: (handle) => ({ ...byHandle(handle)!.rect, x: 0, y: 0 }),
      setRegion: note('region', true),
      dropRegion() {},
      move(moves) {
        for (const { window, rect } of moves) byHandle(window)!.place(rect)
        // One note for the whole batch, so `asked('batch').length` counts batches and not windows.
        return note('batch', true)()
      },
    },
    hello: {
      remote: () => false,
      state: async () => 'available',
      ask: note('hello', Promise.resolve('verified')),
      close() {},
    },
    covers: () => ({
      askForPreviews: note('previews'),
      sendPreview: note('preview'),
      closeDialogs: note('closeDialogs'),
    }),
    primaryButtonDown: () => false,
    signatureOf: async () => ({ refused: 0x800b0100 }),
  }

  return {
    electron: electron as unknown as Electron,
    system,
    windows: stage.windows,
    exited,
    close,
    asked: (name: string) => notes.filter(([asked]) => asked === name).map(([, ...args]) => args),
    /** Once its page is there. */
    async window(view: string): Promise<StandInWindow & { page: Page }> {
      // 2400 tries with 50 ms between them wait for about two minutes.
      for (let tries = 0; tries < 2400; tries++) {
        const found = stage.windows.find((window) => window.view === view)
        const page = found?.webContents.page
        // This is the page of the moment: a later `loadURL` makes another one, for which the view
        // has to be asked again.
        if (found && page) return Object.assign(found, { page })
        await new Promise((done) => setTimeout(done, 50))
      }
      throw new Error(`The view "${view}" did not come.`)
    },
    /** One step of a person's drag, in the screen's pixels, with the messages in the order in which Windows sends them. */
    dragStep(window: StandInWindow, by: Point): void {
      const to: Rect = { ...window.rect, x: window.rect.x + by.x, y: window.rect.y + by.y }
      // The host's hook hears of the new place while `rect` still has the old one, and `will-move`
      // then tells it in Electron's units. `move` comes last, out of `place`.
      window.hooks.get(0x216)?.(Buffer.alloc(8), Buffer.from(JSON.stringify(to)))
      offer(window, 'will-move', {}, enclosing(to, 1 / scale))
      window.place(to)
    },
  }
}

/** The real host, as Electron would start it on Windows. */
export async function runOnStandIn(
  dataFolder: string,
  { args = [] as string[], packaged = false, ...how }: { args?: string[] } & Parameters<typeof createStandIn>[0] = {},
) {
  const standIn = createStandIn({ packaged, ...how })
  // Unpackaged, the script's name stands second among the arguments; packaged, `args` follow the
  // program directly.
  const { running } = await launchInElectron(standIn.electron, {
    argv: ['electron.exe', ...(packaged ? [] : ['main.mjs']), ...args],
    env: { QUILLMOOR_DATA_DIR: dataFolder, QUILLMOOR_NO_NEWS: '1', QUILLMOOR_NO_TELEMETRY: '1' },
    built: 'dist',
    preload,
    openSystem: () => standIn.system,
  })
  const desktop = (await running)!
  return {
    ...standIn,
    desktop,
    end() {
      // `exited` settles only once `app.exit` has been called and the browser has closed, so a
      // test that awaits `end` leaves no browser running.
      desktop.program.quit()
      return standIn.exited
    },
  }
}

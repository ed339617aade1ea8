// A window of the stand-in for Electron: its place is kept in the pixels of a screen, and its page is one of a real browser.
import { EventEmitter } from 'node:events'
import { readFileSync } from 'node:fs'
import type { BrowserWindow, BrowserWindowConstructorOptions, WebContents } from 'electron'
import type { BrowserContext, CDPSession, Page } from 'playwright'
import { type Rect, sameRect } from '../../src/core/base/rect.ts'

export interface Stage {
  readonly scale: number
  readonly screen: Rect
  readonly ipc: EventEmitter
  readonly windows: StandInWindow[]
  /** Pages get their port only once their own scripts have run. */
  readonly latePorts: boolean
  browser(): Promise<BrowserContext>
}

/** Windows makes no window thinner. */
const leastPixels = 46

/** As the engine converts: the result holds all of the rectangle, so its size depends on where it lies. */
export function enclosing({ x, y, width, height }: Rect, by: number): Rect {
  // The far edge is rounded up from the unrounded sum, not from the width. At `by` = 1.25 a width
  // of 3 becomes 4 at x = 1 (1.25 to 5 lies in 1 to 5), but 5 at x = 2 (2.5 to 6.25 lies in 2 to
  // 7).
  const [left, top] = [Math.floor(x * by), Math.floor(y * by)]
  return { x: left, y: top, width: Math.ceil((x + width) * by) - left, height: Math.ceil((y + height) * by) - top }
}

/** Emits an event that can be prevented, and says whether it went through. */
export function offer(source: EventEmitter, name: string, details: object = {}, ...more: unknown[]): boolean {
  let goesOn = true
  // `emit` runs its listeners before it returns, so a `preventDefault` after an await comes too
  // late. Without listeners the event goes through.
  source.emit(name, { ...details, preventDefault: () => (goesOn = false) }, ...more)
  return goesOn
}

type ContentsCalls = 'loadURL' | 'isDestroyed' | 'setWindowOpenHandler' | 'executeJavaScript' | 'printToPDF'

class StandInContents extends EventEmitter implements Pick<WebContents, ContentsCalls> {
  url = ''
  page: Page | null = null
  devtools: CDPSession | null = null
  readonly #window: StandInWindow
  readonly #stage: Stage
  #opens: (details: any) => unknown = () => {}

  constructor(window: StandInWindow, stage: Stage) {
    super()
    this.#window = window
    this.#stage = stage
  }

  isDestroyed = () => this.#window.isDestroyed()
  setWindowOpenHandler = (handler: (details: any) => unknown) => void (this.#opens = handler)
  executeJavaScript = (script: string): Promise<any> => this.page!.evaluate(script)

  printToPDF: WebContents['printToPDF'] = async ({ pageSize, margins, ...rest }) => {
    const { width, height } = pageSize as { width: number; height: number }
    const margin = Object.fromEntries(Object.entries(margins!).map(([side, inches]) => [side, `${inches}in`]))
    return this.page!.pdf({ ...rest, width: `${width}in`, height: `${height}in`, margin })
  }

  /** Each load has a page of its own: a script that was given to one cannot be taken back, and one that crashed is lost. */
  async loadURL(url: string): Promise<void> {
    // Set before the first await, so the window's `view` answers at once, while `page` follows
    // later.
    this.url = url
    await this.leave()
    const context = await this.#stage.browser()
    const page = await context.newPage()
    // The window may have closed while the browser started, and nobody else holds this page to
    // close it.
    if (this.isDestroyed()) return page.close()
    page.setDefaultTimeout(120_000)
    const devtools = await context.newCDPSession(page)
    page.on('crash', () => this.emit('render-process-gone', {}, { reason: 'crashed' }))
    page.on('pageerror', (error) => this.emit('console-message', { level: 'error', message: error.stack }))
    // The popup itself is not kept. What the host's handler gets is the `Page.windowOpen` message,
    // which comes only after `Page.enable`.
    page.on('popup', (popup) => void popup.close())
    devtools.on('Page.windowOpen', (details) => this.#opens(details))
    // The first document request is the one that `goto` makes below, and it passes unasked. Each
    // later one is offered to the host as `will-navigate`, and fails as aborted if the host
    // prevents it.
    let isOwnLoad = true
    devtools.on('Fetch.requestPaused', ({ requestId, request }) => {
      const answer =
        isOwnLoad || offer(this, 'will-navigate', { url: request.url })
          ? devtools.send('Fetch.continueRequest', { requestId })
          : devtools.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
      answer.catch(() => {})
      isOwnLoad = false
    })
    await devtools.send('Page.enable')
    await devtools.send('Fetch.enable', { patterns: [{ resourceType: 'Document' }] })
    const preload = this.#preload()
    if (!this.#stage.latePorts) await page.addInitScript(preload)
    // `fit` sends through `this.devtools`, so this comes first; and `fit` comes before `goto`, so
    // that the page has the window's size from the start. Whoever waits for `page` may get it
    // while it still loads.
    Object.assign(this, { page, devtools })
    await this.fit()
    await page.goto(url)
    if (this.#stage.latePorts) await page.evaluate(preload)
  }

  async leave(): Promise<void> {
    const { page } = this
    this.page = this.devtools = null
    await page?.close().catch(() => {})
  }

  /** The browser's own viewport would shrink `screen` too, by which the palette sizes itself. */
  async fit(): Promise<void> {
    const { width, height } = this.#window.getContentBounds()
    const { screen, scale } = this.#stage
    // Each pair of digits behind the "#" is one byte: "#ff8000" gives 255, 128 and 0, and the
    // missing fourth leaves `a` at 255, which is sent as 1.
    const [r = 0, g = 0, b = 0, a = 255] = Buffer.from(this.#window.settings.backgroundColor!.slice(1), 'hex')
    const sizes = { width, height, screenWidth: screen.width, screenHeight: screen.height }
    await Promise.all([
      this.devtools?.send('Emulation.setDeviceMetricsOverride', { ...sizes, deviceScaleFactor: scale, mobile: false }),
      this.devtools?.send('Emulation.setDefaultBackgroundColorOverride', { color: { r, g, b, a: a / 255 } }),
    ]).catch(() => {})
  }

  /** The real one. Nothing can block in a page here, so the host is asked beforehand. */
  #preload(): string {
    const source = readFileSync(this.#window.settings.webPreferences!.preload!, 'utf8')
    // Every channel that has a listener by now is asked, on each load, whether or not the preload
    // uses it. The answers are written into the script, so what the host changes later reaches a
    // page only with its next load.
    const answers = this.#stage.ipc.eventNames().map((channel) => {
      const event = { sender: this, returnValue: '' }
      this.#stage.ipc.emit(channel, event)
      return [String(channel), event.returnValue] as const
    })
    // Each answer becomes the body of a function under its own text, where
    // `webFrame.executeJavaScript` looks it up. So every answer has to parse as a function body,
    // or the whole preload fails.
    const scripts = answers.map(([, script]) => `[${JSON.stringify(script)}]: () => { ${script} }`)
    return `((require) => { ${source} })(() => ({
      ipcRenderer: { sendSync: (channel) => (${JSON.stringify(Object.fromEntries(answers))})[channel] },
      webFrame: { executeJavaScript: (script) => ({ ${scripts.join()} })[script]() },
    }))`
  }
}

type WindowCalls = Exclude<keyof StandInWindow & keyof BrowserWindow, keyof EventEmitter | 'webContents'>
/** Whatever it offers has the form that it has in Electron. */
export const isLikeElectrons = (window: StandInWindow): Pick<BrowserWindow, WindowCalls> => window

let count = 0

export class StandInWindow extends EventEmitter {
  readonly id = ++count
  readonly settings: BrowserWindowConstructorOptions
  readonly webContents: StandInContents
  readonly hooks = new Map<number, (first: Buffer, second: Buffer) => void>()
  /** The last arguments of each call that changes nothing else here. */
  readonly told: Record<string, unknown[]> = {}
  /** In the screen's pixels. */
  rect: Rect = { x: 0, y: 0, width: 0, height: 0 }
  visible = false
  #minimized = false
  #destroyed = false
  #closing = false
  #focused = false
  readonly #stage: Stage

  constructor(settings: BrowserWindowConstructorOptions, stage: Stage) {
    super()
    this.settings = settings
    this.#stage = stage
    this.webContents = new StandInContents(this, stage)
    // Needs `webContents` to be there, since `place` calls its `fit`. A window whose bounds are
    // refused here never joins `windows`.
    this.setContentBounds({ x: settings.x ?? 0, y: settings.y ?? 0, width: settings.width!, height: settings.height! })
    stage.windows.push(this)
  }

  get view(): string | null {
    // Takes what follows the first "?" or "#": "/?view=main#x" gives "main", and an address with
    // neither gives null.
    return new URLSearchParams(this.webContents.url.split(/[?#]/)[1]).get('view')
  }

  /** Electron throws at whatever is asked of a window that has closed. */
  #alive<T>(value: T): T {
    if (this.#destroyed) throw new Error('Object has been destroyed')
    return value
  }
  /**
   * Has to stand above the fields below, which call it as they are initialized.
   */
  #note =
    (name: string) =>
    (...args: unknown[]) =>
      void (this.told[name] = this.#alive(args))

  setTitle = this.#note('title')
  setAspectRatio = this.#note('aspect')
  setMinimumSize = this.#note('least')
  setMaximumSize = this.#note('most')
  setResizable = this.#note('resizable')
  setMovable = this.#note('movable')
  setMinimizable = this.#note('minimizable')
  setMaximizable = this.#note('maximizable')
  setShape = this.#note('shape')
  setAlwaysOnTop = this.#note('onTop')
  setVisibleOnAllWorkspaces = this.#note('everyWorkspace')
  setIgnoreMouseEvents = this.#note('ignoreMouse')
  setSkipTaskbar = this.#note('offTaskbar')
  setContentProtection = this.#note('protected')
  setFocusable = (on: boolean) => this.setSkipTaskbar(!on)

  isDestroyed = () => this.#destroyed
  isMinimized = () => this.#alive(this.#minimized)
  isMaximized = () => this.#alive(false)
  isFocused = () => this.#alive(this.#focused)
  getNativeWindowHandle = () => this.#alive(Buffer.from(BigUint64Array.of(BigInt(this.id)).buffer))
  hookWindowMessage = (message: number, hook: (first: Buffer, second: Buffer) => void) =>
    void this.hooks.set(message, hook)
  unhookWindowMessage = (message: number) => void this.hooks.delete(message)
  /**
   * Not always what was set: at a scale of 1.25, x = 1 and width = 100 are placed as 1 and 126,
   * which reads back as 0 and 102.
   */
  getContentBounds = () => this.#alive(enclosing(this.rect, 1 / this.#stage.scale))
  getBounds = this.getContentBounds

  setContentBounds(bounds: Rect): void {
    if (!Object.values(bounds).every(Number.isInteger)) throw new TypeError('conversion failure')
    const [leastWidth = 0, leastHeight = 0] = this.#alive(this.told.least ?? []) as number[]
    // The minimum that was told counts in Electron's units, before scaling, and `leastPixels`
    // after it: at a scale of 1.25 a width of 20 at x = 0 makes 25 pixels, which are raised to 46.
    const size = { width: Math.max(bounds.width, leastWidth), height: Math.max(bounds.height, leastHeight) }
    const { x, y, width, height } = enclosing({ ...bounds, ...size }, this.#stage.scale)
    this.place({ x, y, width: Math.max(width, leastPixels), height: Math.max(height, leastPixels) })
  }

  /** As the system moves it, in its own pixels. */
  place(rect: Rect): void {
    const before = this.rect
    this.rect = rect
    if (rect.x !== before.x || rect.y !== before.y) this.emit('move')
    // Compared at the new corner, so only a change of size goes on to `resize`.
    if (sameRect(rect, { ...before, x: rect.x, y: rect.y })) return
    this.emit('resize')
    void this.webContents.fit()
  }

  showInactive = () => void (this.visible = this.#alive(true))
  show(): void {
    this.showInactive()
    this.focus()
  }
  hide(): void {
    this.visible = this.#alive(false)
    this.blur()
  }
  focus(): void {
    if (this.isFocused()) return
    // The others go first, so that their `blur` comes before this window's `focus`.
    for (const other of this.#stage.windows) other.blur()
    this.#focused = true
    this.emit('focus')
  }
  blur(): void {
    if (!this.#focused) return
    this.#focused = false
    this.emit('blur')
  }
  minimize(): void {
    this.#minimized = true
    this.emit('minimize')
  }
  restore(): void {
    this.#minimized = false
    this.emit('restore')
  }

  close(): void {
    // Throws once the window is destroyed, and does nothing while it is already closing. A
    // prevented close leaves `#closing` unset, so it can be tried again.
    if (this.#alive(this.#closing) || !offer(this, 'close')) return
    this.#closing = true
    void this.webContents.leave().then(() => this.destroy())
  }
  destroy(): void {
    if (this.#destroyed) return
    this.#destroyed = true
    // The check above matters here: on a second run `indexOf` would give -1, and `splice` would
    // take out another window.
    this.#stage.windows.splice(this.#stage.windows.indexOf(this), 1)
    this.emit('closed')
  }
}

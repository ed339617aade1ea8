// What the host asks of the desktop it runs on. Only the drivers beside this file know a window system; the rest of the
// host gets a `Desktop` and runs the same with each of them.
//
// Sizes and places are device-independent pixels of the desktop, whole numbers, y down from the top of the main screen.

import type { MenuRow, Question } from '../../bridge/drawn.ts'
import type { Point, Size, Rect } from '../../core/base/rect.ts'

export type { MenuRow, Question }

/** What a driver may be unable to do. The host leaves out the bridge members that would need a missing ability. */
export const abilities = [
  'linkScheme', // registering the program for its own links
  'tasks', // rows in the task bar's menu of the program
  'loginItem', // starting with the system
  'hide', // hiding a window wholly; without it `hide` minimises
  'frameless', // windows without a title bar of the system
  'transparent', // see-through windows, so that paper can lie on the desktop
  'onTop',
  'offTaskbar',
  'clickThrough',
  'notFocusable',
  'quietOpening', // a window that opens hidden takes the keyboard from nobody
  'everyWorkspace',
  'modal',
  'shape', // windows that are not rectangles
  'companions', // windows that stand exactly beside another and move with it
  'hideFromCapture',
  'systemMenus', // menus that are windows of their own; without it a page draws them
  'printDialog',
  'systemPrintDialog', // one that is a window of its own; without it the dialog lies inside the window that prints
  'pointer', // where the pointer is outside the program's windows
  'notifications',
  'tray',
  'shortcuts', // keys that work while another program is in front
  'idle', // how long nobody has touched the computer
  'screenLock', // hearing when the system locks its screen
  'signIn', // asking for the system's sign-in
  'secrets', // sealing texts for this user of the system
  'secretClipboard', // keeping a copied secret out of clipboard histories
  'updates',
] as const
export type Ability = (typeof abilities)[number]

export interface Screen {
  id: string
  bounds: Rect
  /** The bounds less task bars and docks. */
  workArea: Rect
  scale: number
}

/** Hears events until the returned function is called. */
export interface Events<Kinds extends object> {
  on<Name extends keyof Kinds>(name: Name, listener: (event: Kinds[Name]) => void): () => void
}

export interface Desktop extends Events<DesktopEvents> {
  can: Readonly<Record<Ability, boolean>>
  /** Ends once the screens are known and windows can open. Absent where that is so from the beginning. */
  ready?(): Promise<void>
  program: Program
  windows: Windows
  /** Set once, before the first window opens. */
  serveViews(service: ViewService): void
  screens(): Screen[]
  /** Where the pointer is; without the ability `pointer`, the last place that a view reported. */
  pointer(): Point
  /** Whether the left mouse button is down now, anywhere; null when the desktop cannot tell. */
  mouseButtonDown(): boolean | null
  reducedMotion(): boolean
  clipboard: Clipboard
  files: FileChoice
  outside: Outside
  tray: Tray
  shortcuts: Shortcuts
  power: Power
  signIn: SignIn
  secrets: Secrets
  updater: Updater
  /** False when the system shows no notifications. `id` comes back with `notificationClicked`. */
  notify(notification: { id: string; title: string; body: string; silent?: boolean }): Promise<boolean>
  /** Decodes a picture of any kind away from the host and writes it as a JPEG at most `width` wide; null when it cannot. */
  shrinkPicture(bytes: Uint8Array, width: number): Promise<Uint8Array | null>
}

export interface DesktopEvents {
  /** The program is asked to end (by its menu, the system or a signal). The host ends it with `program.end`. */
  quitting: { reason: 'asked' | 'session' }
  /** The last window was closed. */
  windowsGone: null
  /** A page wants to open an address outside of itself. No page can by itself. */
  linkAsked: { address: string }
  screensChanged: Screen[]
  notificationClicked: { id: string }
  trayClicked: null
  trayChosen: { id: string }
  /** With `holdKeys` what is typed on waits, though not for long, until that window has the keyboard. */
  shortcutPressed: { keys: string; holdKeys?: (forWindow: Promise<DesktopWindow | null>) => void }
  suspend: null
  resume: null
  screenLocked: null
  screenUnlocked: null
  updateStatus: UpdateStatus
}

export interface ProgramFacts {
  version: string
  /** The commit or build number; empty when unknown. */
  build: string
  packaged: boolean
  platform: 'win32' | 'darwin' | 'linux'
  systemRelease: string
  /** What shows the views, with its version, such as "Chromium 156.0". */
  engine: string
  /** What runs the host, such as "Node 20.20.2". */
  runtime: string
  /** The user's languages, best first, such as "ko-KR". */
  languages: string[]
  region: string
}

export interface Program {
  facts: ProgramFacts
  /** Asks for the end: `quitting` follows. */
  quit(): void
  /** As `quit`, and the program starts anew when it has ended. */
  relaunch(): void
  /** Ends now: closes every window without asking. The host calls it last. */
  end(code?: number): Promise<void>
  setLinkScheme(scheme: string): boolean
  setTasks(tasks: { title: string; description: string; args: string[] }[]): void
  loginItem: { get(): boolean; set(on: boolean, args?: string[]): boolean }
}

// ---------------------------------------------------------------- windows

/** What a window loads: a view by name with the values that its address carries. */
export interface ViewAddress {
  view: string
  query?: Record<string, string>
}

export interface WindowOptions {
  view: ViewAddress
  /** Without one the window is called as its page is. */
  title?: string
  bounds?: Partial<Rect>
  /** The window it belongs to: stays above it and closes with it. */
  parent?: DesktopWindow
  modal?: boolean
  /** Windows open hidden; `show` brings them up. */
  look?: WindowLook
  limits?: WindowLimits
}

export interface WindowLook {
  frame?: boolean
  transparent?: boolean
  shadow?: boolean
  corners?: 'round' | 'square'
  /** CSS colour shown before the view has drawn. */
  background?: string
  /** Most of it is never there, by its shape: what lies behind it is not to be painted over, not even for a moment. */
  sparse?: boolean
}

export interface WindowLimits {
  least?: Size
  most?: Size
  /** Width divided by height; null lifts it. */
  aspect?: number | null
  resizable?: boolean
  movable?: boolean
  minimizable?: boolean
  maximizable?: boolean
}

export interface Windows {
  /** Opens a window and starts loading its view. Rejects when the window system gives none. */
  open(options: WindowOptions): Promise<DesktopWindow>
  all(): DesktopWindow[]
  focused(): DesktopWindow | null
  /** Moves several windows as one, without a frame between them. */
  moveTogether(moves: { window: DesktopWindow; bounds: Rect }[]): void
  /** Only where a pixel of the desktop may be no whole number of the device's. */
  device?: DevicePixels
}

/** Places in the pixels of the screens themselves: nothing is rounded there. */
export interface DevicePixels {
  fromDesktop(rect: Rect): Rect
  /** With its border; null when that cannot be read. */
  rectOf(window: DesktopWindow): Rect | null
  /** Where its page begins; null when that cannot be read. */
  cornerOf(window: DesktopWindow): Point | null
  screens(): Screen[]
  /** In one batch, at the sizes that they have. Answers whether all of them moved. */
  move(moves: { window: DesktopWindow; bounds: Rect }[]): boolean
}

export interface DesktopWindow extends Events<WindowEvents> {
  id: string
  /** The view that it shows or loads. */
  view(): string
  /** Loads a view anew, also after a crash. `loaded` or `loadFailed` follows. */
  load(view: ViewAddress): Promise<void>
  /** Asks the window to close: `closeAsked`, then `closed` unless somebody held it. */
  close(): void
  /** Closes without asking. */
  destroy(): void
  destroyed(): boolean

  show(how?: { focus?: boolean }): void
  hide(): void
  focus(): void
  minimize(): void
  maximize(): void
  restore(): void
  state(): WindowState

  bounds(): Rect
  setBounds(bounds: Partial<Rect>): void
  setLimits(limits: WindowLimits): void

  setTitle(title: string): void
  setLook(look: WindowLook): void
  setLayer(layer: WindowLayer): void
  /** Only these rectangles of the window are there; null for all of it. */
  setShape(shape: Rect[] | null): void
  hideFromCapture(on: boolean): void
  /** Combinations such as "Ctrl+Alt+T" that the host takes before the page sees them. */
  setKeys(keys: string[]): void

  /** A PNG of the window or a part of it; null when the window cannot be drawn now. */
  picture(part?: Rect): Promise<Uint8Array | null>
  /** Exact size of the page, for pictures; the ground stays see-through. */
  setPageSize(size: Size): Promise<void>
  pdf(sheet: { widthMm: number; heightMm: number; landscape?: boolean }): Promise<Uint8Array | null>
  printDialog(sheet: { widthMm: number; heightMm: number; landscape?: boolean }): Promise<PrintOutcome>

  /** Does to the field that is being written in what its menu offers. Absent where the desktop shows a menu of its own. */
  edit?(command: EditCommand): void
  popup(menu: MenuRow[], at: Point): Promise<string | null>
  closeMenu(): void
  ask(question: Question): Promise<number>

  /** Sends to its page through the bridge; dropped while no page is connected. */
  push(name: string, value: unknown): void
}

/** A file for a page, and what else it has to know of it. */
export interface HandedFile {
  readonly id: string
  readonly bytes: Uint8Array
}

/** Gives an address under which one page can fetch the file once. It is read only then; null answers that there is none. */
export type HandOver = (read: () => Promise<HandedFile | null>) => string

/** What the host answers its pages. The desktop knows by itself which window a message comes from, whatever the page says. */
export interface ViewService {
  /** Values that the page reads at once. Asked for at each load. */
  startValues(window: DesktopWindow, handOver?: HandOver): Record<string, unknown>
  /** Answers a call; what it returns or throws goes back to the page. */
  call(window: DesktopWindow, member: string, args: unknown[]): Promise<unknown>
  /** Hears a one-way message. */
  send(window: DesktopWindow, member: string, args: unknown[]): void
  /** The page begins to listen for what is pushed under that name. */
  listen(window: DesktopWindow, member: string): void
}

export interface WindowState {
  visible: boolean
  minimized: boolean
  maximized: boolean
  focused: boolean
}

export interface WindowLayer {
  onTop?: boolean
  offTaskbar?: boolean
  clickThrough?: boolean
  focusable?: boolean
  everyWorkspace?: boolean
}

export interface WindowEvents {
  /** The page is there and its view is mounted. */
  loaded: null
  loadFailed: { reason: string }
  /** Somebody closes the window. `hold` keeps it open; the host closes it later with `destroy`. */
  closeAsked: { hold(): void }
  closed: null
  shown: null
  hidden: null
  focused: null
  blurred: null
  minimized: null
  restored: null
  maximized: null
  unmaximized: null
  /** Before the user's drag moves it; where the desktop cannot tell, only `moved` comes. `onDevice` as `rectOf` will give it. */
  willMove: { to: Rect; onDevice?: Rect }
  moved: { bounds: Rect; ended: boolean }
  resized: { bounds: Rect; ended: boolean }
  keyPressed: { keys: string }
  /** A double press on what its page marks as its caption, and a right click there. */
  captionPressed: null
  captionMenu: { at: Point }
  menuAsked: { at: Point; editable: boolean; selection: string }
  /** The page's process ended by itself. */
  gone: { reason: 'crashed' | 'killed' | 'memory' | 'unknown' }
  hung: null
  pageMessage: { level: 'info' | 'warning' | 'error'; text: string }
}

export type EditCommand = 'undo' | 'redo' | 'cut' | 'copy' | 'paste' | 'selectAll'

export type PrintOutcome = 'done' | 'cancelled' | 'failed' | 'unknown'

// ---------------------------------------------------------------- services of the system

export interface Clipboard {
  readText(): Promise<string>
  writeText(text: string): Promise<boolean>
  hasText(): Promise<boolean>
  /** As `writeText`, kept out of clipboard histories where the desktop can. */
  writeSecret(text: string): Promise<boolean>
}

export interface FileFilter {
  name: string
  /** Endings without the dot. */
  endings: string[]
}

export interface SaveChoice {
  title?: string
  name: string
  folder?: string
  /** Why nothing could be written where the user wanted it. */
  problem?: string
  filters: FileFilter[]
}

export interface FileChoice {
  /** Only where the dialog for opening is the browser's: lets the window's page open it, which spares copying the files. */
  allowOwnDialog?(window: DesktopWindow | null): Promise<void>
  /** The chosen files; empty when the user cancelled. */
  open(
    window: DesktopWindow | null,
    options: { title?: string; button?: string; filters: FileFilter[]; many?: boolean },
  ): Promise<string[]>
  /** The place to write to; null when the user cancelled. */
  save(window: DesktopWindow | null, options: SaveChoice): Promise<string | null>
  folder(name: 'documents' | 'pictures' | 'downloads'): string
}

export interface Outside {
  /** Opens a web or mail address that the host has checked in the program that is meant for it. */
  openAddress(address: string): Promise<boolean>
  showFile(path: string): Promise<boolean>
  openFile(path: string): Promise<boolean>
  openSystemSettings(page: 'signIn' | 'notifications'): Promise<boolean>
}

export interface Tray {
  /** Null takes the icon away. */
  set(tray: { tip: string; menu: MenuRow[] } | null): boolean
  balloon(title: string, text: string): void
}

export interface Shortcuts {
  /** False when another program has the keys. */
  register(keys: string): Promise<boolean>
  unregister(keys: string): void
}

export interface Power {
  /** Seconds since the last key or pointer input anywhere; 0 when the desktop cannot tell. */
  idleSeconds(): number
}

export type SignInState = 'available' | 'notSetUp' | 'unsupported' | 'unavailableNow' | 'moduleBroken'

export interface SignIn {
  /** Whether somebody uses this computer from afar; no sign-in can be asked for then. */
  remote?(): boolean
  state(): Promise<SignInState>
  ask(
    window: DesktopWindow | null,
    reason: string,
  ): Promise<'verified' | 'cancelled' | 'busy' | 'unavailableNow' | 'failed'>
  /** Withdraws a question that is still open, and closes the system's dialogs over the program's windows. */
  close(): void
  /** Shows a plain cover in place of the window in the task bar's previews. */
  coverThumbnail(window: DesktopWindow, cover: { color: string } | null): void
}

export interface Secrets {
  /** Null when the system cannot seal. */
  seal(text: string): Promise<string | null>
  unseal(sealed: string): Promise<string | null>
}

export type UpdateStatus =
  | { state: 'disabled' | 'idle' | 'checking' | 'none' }
  | { state: 'downloading'; version: string; percent: number }
  | { state: 'available' | 'ready'; version: string }
  | { state: 'error'; message: string }

export interface Updater {
  status(): UpdateStatus
  check(): Promise<UpdateStatus>
  /** Ends the program and installs; false when nothing is ready. */
  install(): boolean
}

// One window of Electron that shows one view.
import { roundedRect } from '../../../core/window/rects.ts'
import type { DesktopWindow, WindowEvents, WindowLayer, WindowOptions } from '../contract.ts'
import { createEmitter } from '../events.ts'
import { handleIn } from '../win32/library.ts'
import type { WindowsSystem } from '../win32/system.ts'
import type { BrowserWindow, BrowserWindowConstructorOptions, Electron } from './api.ts'
import { createFrame } from './frame.ts'
import { createMenus } from './menus.ts'
import { createPage, type Page, type PageSurroundings } from './page.ts'
import type { Device, HandledWindow } from './screens.ts'

export interface ElectronWindow extends HandledWindow, Page {
  readonly parent: DesktopWindow | null
  /** Null once it has closed: every call to it would throw then. */
  native(): BrowserWindow | null
}

interface Surroundings extends PageSurroundings {
  readonly system: WindowsSystem | null
  readonly device: Device | null
  readonly preload: string
  readonly iconFile: string
  readonly sessionEnds: () => void
  readonly closed: (window: ElectronWindow) => void
}

/** How long a page may take over its last words. */
const leavingMs = 2000

export const nativeOf = (window: DesktopWindow | null | undefined) =>
  (window as ElectronWindow | null)?.native() ?? null

export function openWindow(electron: Electron, options: WindowOptions, around: Surroundings): ElectronWindow {
  const created = new electron.BrowserWindow(windowSettings(options, around))
  const native = () => (created.isDestroyed() ? null : created)
  const events = createEmitter<WindowEvents>()
  const frame = createFrame(electron, created, options, { ...around, events })
  const menus = createMenus(electron, created)
  /** As the host has asked: to Electron a minimised window is a hidden one too. */
  let visible = false
  let leaving = false
  let layer: WindowLayer = {}

  const window: ElectronWindow = {
    ...frame,
    ...menus,
    ...createPage(created.webContents, options.view, { ...around, events, window: () => window }),
    on: events.on,
    id: `window-${created.id}`,
    handle: handleIn(created.getNativeWindowHandle()),
    parent: options.parent ?? null,
    native,
    close: () => native()?.close(),
    destroy() {
      if (leaving) return
      leaving = true
      // Closed rather than destroyed, the page still hears `pagehide` and can send what it has not saved.
      native()?.close()
      setTimeout(() => native()?.destroy(), leavingMs).unref()
    },
    destroyed: () => created.isDestroyed(),

    show(how) {
      if (!native()) return
      if (created.isMinimized()) created.restore()
      if (how?.focus === false) created.showInactive()
      else created.show()
      if (visible) return
      visible = true
      events.emit('shown', null)
    },
    hide() {
      if (!visible || !native()) return
      visible = false
      created.hide()
      events.emit('hidden', null)
    },
    focus: () => void (visible && native()?.focus()),
    minimize: () => native()?.minimize(),
    maximize: () => native()?.maximize(),
    restore: () => (native()?.isMinimized() ? created.restore() : native()?.unmaximize()),
    state: () => ({
      visible,
      minimized: native()?.isMinimized() ?? false,
      maximized: native()?.isMaximized() ?? false,
      focused: native()?.isFocused() ?? false,
    }),

    setTitle: (title) => native()?.setTitle(title),
    setLook({ background, shadow }) {
      if (background !== undefined) native()?.setBackgroundColor(background)
      if (shadow !== undefined) native()?.setHasShadow(shadow)
    },
    setLayer(next) {
      if (!native()) return
      layer = { ...layer, ...next }
      const { onTop, offTaskbar, clickThrough, focusable, everyWorkspace } = next
      if (onTop !== undefined) created.setAlwaysOnTop(onTop, 'floating')
      if (everyWorkspace !== undefined) created.setVisibleOnAllWorkspaces(everyWorkspace)
      // A window that can be written in must still see the pointer, to take the mouse when it is over something.
      if (clickThrough !== undefined) created.setIgnoreMouseEvents(clickThrough, { forward: layer.focusable !== false })
      if (focusable !== undefined) created.setFocusable(focusable)
      // Becoming focusable puts it on the task bar.
      if (offTaskbar !== undefined || focusable !== undefined) created.setSkipTaskbar(layer.offTaskbar ?? false)
    },
    hideFromCapture: (on) => native()?.setContentProtection(on),
    setPageSize: async (size) => frame.setBounds(size),
  }

  created.on('close', (event) => void (leaving || events.emit('closeAsked', { hold: () => event.preventDefault() })))
  created.on('closed', () => {
    visible = false
    menus.closeMenu()
    around.closed(window)
    events.emit('closed', null)
  })
  created.on('query-session-end', (event) => {
    // Else the system ends the program before it has saved. It goes on once the program has ended by itself.
    event.preventDefault()
    around.sessionEnds()
  })
  created.on('session-end', around.sessionEnds)
  if (options.title) created.on('page-title-updated', (event) => event.preventDefault())
  created.on('focus', () => events.emit('focused', null))
  created.on('blur', () => events.emit('blurred', null))
  created.on('minimize', () => events.emit('minimized', null))
  created.on('restore', () => events.emit('restored', null))
  created.on('maximize', () => events.emit('maximized', null))
  created.on('unmaximize', () => events.emit('unmaximized', null))

  // It is made by the scale of the main screen, and with its border where its page should be.
  if (options.bounds) frame.setBounds(options.bounds)
  if (options.limits) frame.setLimits(options.limits)
  return window
}

function windowSettings(
  options: WindowOptions,
  { preload, iconFile, system }: Surroundings,
): BrowserWindowConstructorOptions {
  const { title = 'Quillmoor', modal = false, bounds = {}, look = {}, limits = {} } = options
  const { frame = true, transparent = false, shadow = true, corners = transparent ? 'square' : 'round' } = look
  const parent = nativeOf(options.parent)
  const { x, y, width, height } = roundedRect({ x: 0, y: 0, width: 800, height: 600, ...bounds })
  return {
    ...(bounds.x !== undefined && bounds.y !== undefined && { x, y }),
    width,
    height,
    useContentSize: true,
    show: false,
    title,
    ...(system && { icon: iconFile }),
    ...(parent && { parent, modal }),
    // Such a window is neither on the task bar nor among those that Alt+Tab goes through.
    ...(parent && !frame && { type: 'toolbar', skipTaskbar: true }),
    frame,
    transparent,
    thickFrame: !transparent,
    hasShadow: shadow,
    roundedCorners: corners === 'round',
    backgroundColor: look.background ?? (transparent ? '#00000000' : '#FFFFFF'),
    resizable: limits.resizable ?? !transparent,
    fullscreenable: false,
    // Windows draw themselves while they are hidden, and the planner goes on working in the tray.
    webPreferences: { preload, sandbox: true, contextIsolation: true, spellcheck: false, backgroundThrottling: false },
  }
}

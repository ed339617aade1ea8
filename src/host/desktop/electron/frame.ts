// Where a window lies, how large it may be and what it is cut to.
import { type Rect, sameRect } from '../../../core/base/rect.ts'
import { roundedRect, scaledRect } from '../../../core/window/rects.ts'
import type { DesktopWindow, WindowEvents, WindowLimits, WindowOptions } from '../contract.ts'
import type { Emitter } from '../events.ts'
import { handleIn } from '../win32/library.ts'
import type { WindowsSystem } from '../win32/system.ts'
import type { BrowserWindow, Electron } from './api.ts'
import type { Device } from './screens.ts'

export type Frame = Pick<DesktopWindow, 'bounds' | 'setBounds' | 'setLimits' | 'setShape'>

interface Surroundings {
  readonly events: Emitter<WindowEvents>
  readonly system: WindowsSystem | null
  readonly device: Device | null
}

const messages = { captionDoubleClick: 0xa3, moving: 0x216, scaleChanged: 0x2e0 } as const
const onCaption = 2
/** Linux does not say when a drag has ended. */
const restMs = 200
/** To Electron a shape without parts is the whole window. */
const nothing = [{ x: 0, y: 0, width: 0, height: 0 }]

export function createFrame(
  { screen }: Electron,
  native: BrowserWindow,
  options: WindowOptions,
  around: Surroundings,
): Frame {
  const { events, system, device } = around
  const glue = system?.glue
  const handle = handleIn(native.getNativeWindowHandle())
  const isBare = options.look?.frame === false
  let last = native.getContentBounds()
  let limits: WindowLimits = {}
  let shape: Rect[] | null = null
  let placing = false
  let rest: ReturnType<typeof setTimeout> | undefined

  /** A minimised window lies far outside of every screen. */
  function bounds(): Rect {
    if (!native.isDestroyed() && !native.isMinimized()) last = native.getContentBounds()
    return { ...last }
  }

  function tell(what: 'moved' | 'resized', ended: boolean): void {
    if (placing || native.isDestroyed() || native.isMinimized()) return
    events.emit(what, { bounds: bounds(), ended })
    clearTimeout(rest)
    if (!system && !ended) rest = setTimeout(tell, restMs, what, true)
  }

  function cut(): void {
    if (!shape || native.isDestroyed()) return
    // Electron rounds a shape to the desktop's pixels, in which the wires of the coil would be lost.
    const page = glue?.clientFrame(handle)
    const { scaleFactor } = screen.getDisplayMatching(bounds())
    const exact =
      page &&
      shape
        .map((part) => scaledRect(part, scaleFactor))
        .map((part) => ({ ...part, x: part.x + page.x, y: part.y + page.y }))
    if (!exact || !glue?.setRegion(handle, exact))
      native.setShape(shape.length > 0 ? shape.map((part) => scaledRect(part, 1)) : nothing)
  }

  /** `from` and `to` include the border, which the page's place does not. */
  const shifted = (from: Rect, to: Rect): Rect => {
    const now = bounds()
    return { ...now, x: now.x + to.x - from.x, y: now.y + to.y - from.y }
  }

  let heardStep = false
  native.on('will-move', (_, to) => {
    if (!heardStep) events.emit('willMove', { to: shifted(native.getBounds(), to) })
  })
  native.on('move', () => tell('moved', false))
  native.on('moved', () => tell('moved', true))
  native.on('resized', () => tell('resized', true))
  native.on('resize', () => {
    // With another size the engine makes the window whole again.
    cut()
    tell('resized', false)
  })
  native.on('restore', cut)
  if (isBare)
    native.on('system-context-menu', (event, point) => {
      event.preventDefault()
      const [at, { x, y }] = [screen.screenToDipPoint(point), bounds()]
      events.emit('captionMenu', { at: { x: at.x - x, y: at.y - y } })
    })
  if (isBare && device) {
    // Nothing that changes the window may run while the system is still telling of it.
    native.hookWindowMessage(messages.scaleChanged, () => void setImmediate(cut))
    native.hookWindowMessage(messages.captionDoubleClick, (part) => {
      if (part.readUInt32LE() === onCaption) setImmediate(() => events.emit('captionPressed', null))
    })
    native.hookWindowMessage(messages.moving, (_, parameter) => {
      const onDevice = device.rectAt(parameter)
      heardStep = onDevice !== null
      if (onDevice)
        events.emit('willMove', { to: shifted(native.getBounds(), screen.screenToDipRect(null, onDevice)), onDevice })
    })
  }

  return {
    bounds,
    setBounds(wanted) {
      const before = bounds()
      const next = roundedRect({ ...before, ...wanted })
      if (native.isDestroyed() || sameRect(next, before)) return
      // A window that people cannot resize does not shrink for the program either. A see-through one must never be resizable.
      const isHeld = limits.resizable === false && !options.look?.transparent
      placing = true
      if (isHeld) native.setResizable(true)
      native.setContentBounds(next)
      if (isHeld) native.setResizable(false)
      placing = false
      const now = bounds()
      if (now.x !== before.x || now.y !== before.y) tell('moved', true)
      if (now.width !== before.width || now.height !== before.height) tell('resized', true)
    },
    setLimits(next) {
      if (native.isDestroyed()) return
      limits = { ...limits, ...next }
      const { least, most, aspect } = limits
      // Becoming resizable brings back the limits from before, so it comes first.
      if (next.resizable) native.setResizable(true)
      if (next.aspect !== undefined) native.setAspectRatio(aspect ?? 0)
      // With a least height as well Windows would break the proportion.
      if (least) native.setMinimumSize(Math.round(least.width), system && aspect ? 0 : Math.round(least.height))
      if (most) native.setMaximumSize(Math.round(most.width), Math.round(most.height))
      if (next.resizable === false) native.setResizable(false)
      if (next.movable !== undefined) native.setMovable(next.movable)
      if (next.minimizable !== undefined) native.setMinimizable(next.minimizable)
      if (next.maximizable !== undefined) native.setMaximizable(next.maximizable)
    },
    setShape(parts) {
      shape = parts
      if (parts || native.isDestroyed()) return cut()
      native.setShape([])
      glue?.dropRegion(handle)
    },
  }
}

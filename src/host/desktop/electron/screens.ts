// The screens, and on Windows their own pixels.
import { messageOf } from '../../../core/base/errors.ts'
import type { Rect } from '../../../core/base/rect.ts'
import type { DesktopWindow, DevicePixels, Screen } from '../contract.ts'
import type { NativeGlue } from '../win32/glue.ts'
import type { Handle } from '../win32/library.ts'
import { roundedRect } from '../../../core/window/rects.ts'
import type { Electron } from './api.ts'

/** The main one first. */
export function screensOf({ screen }: Electron): Screen[] {
  const main = screen.getPrimaryDisplay().id
  return screen
    .getAllDisplays()
    .toSorted((a, b) => Number(b.id === main) - Number(a.id === main))
    .map(({ id, bounds, workArea, scaleFactor }) => ({ id: String(id), bounds, workArea, scale: scaleFactor }))
}

export interface HandledWindow extends DesktopWindow {
  /** What Windows knows it by. */
  readonly handle: Handle
}

export interface Device extends DevicePixels {
  /** Where a window that is being dragged is about to go; null without the glue. */
  rectAt(parameter: Buffer): Rect | null
}

export function createDevice(electron: Electron, bound: NativeGlue | null): Device {
  let glue = bound
  const fromDesktop = (rect: Rect) => electron.screen.dipToScreenRect(null, roundedRect(rect))
  const handleOf = (window: DesktopWindow) => (window as HandledWindow).handle

  /** A call that fails once is not made again with each step of every drag. */
  function withGlue<T>(work: (glue: NativeGlue) => T): T | null {
    try {
      return glue && work(glue)
    } catch (error) {
      glue = null
      console.warn(
        `[window] native glue failed (${messageOf(error)}) — the rings and the palette follow with setBounds from now on`,
      )
      return null
    }
  }

  return {
    fromDesktop,
    screens: () =>
      screensOf(electron).map((each) => ({
        ...each,
        bounds: fromDesktop(each.bounds),
        workArea: fromDesktop(each.workArea),
      })),
    rectOf: (window) => withGlue(({ windowRect }) => windowRect(handleOf(window))),
    cornerOf: (window) =>
      withGlue(({ windowRect, clientFrame }) => {
        const [whole, page] = [windowRect(handleOf(window)), clientFrame(handleOf(window))]
        return whole && page && { x: whole.x + page.x, y: whole.y + page.y }
      }),
    rectAt: (parameter) => withGlue(({ rectAt }) => rectAt(parameter)),
    move: (moves) =>
      withGlue(({ move }) => move(moves.map(({ window, bounds }) => ({ window: handleOf(window), rect: bounds })))) ??
      false,
  }
}

// Where a new window goes.
import type { Desktop, DesktopWindow, Screen } from '../desktop/contract.ts'
import type { Rect, Size } from '../../core/base/rect.ts'

/** The screen that holds the middle of the window; the main one without a window. */
export function screenOf(desktop: Desktop, window: DesktopWindow | null): Screen {
  const screens = desktop.screens()
  if (!window) return screens[0]!
  const { x, y, width, height } = window.bounds()
  const middle = { x: x + width / 2, y: y + height / 2 }
  const holds = ({ bounds }: Screen) =>
    middle.x >= bounds.x &&
    middle.x < bounds.x + bounds.width &&
    middle.y >= bounds.y &&
    middle.y < bounds.y + bounds.height
  return screens.find(holds) ?? screens[0]!
}

/** The room for the inside of a window with a frame: its title bar, of up to that height, lies above. */
const TITLE_BAR = 40
export const belowTitleBar = ({ y, height, ...area }: Rect): Rect => ({
  ...area,
  y: y + TITLE_BAR,
  height: height - TITLE_BAR,
})

/** Centred over `around`, whole inside the area where it fits. */
export function centred(size: Size, around: Rect, area: Rect = around): Rect {
  const width = Math.min(size.width, area.width)
  const height = Math.min(size.height, area.height)
  const inside = (at: number, length: number, start: number, room: number) =>
    Math.round(Math.min(Math.max(at, start), start + room - length))
  return {
    x: inside(around.x + (around.width - width) / 2, width, area.x, area.width),
    y: inside(around.y + (around.height - height) / 2, height, area.y, area.height),
    width: Math.round(width),
    height: Math.round(height),
  }
}

export const comes = (window: DesktopWindow, event: 'loaded' | 'shown' | 'focused') =>
  new Promise<void>((done) => {
    const stop = window.on(event, () => {
      stop()
      done()
    })
  })
export async function hasKeys(window: DesktopWindow): Promise<DesktopWindow> {
  if (!window.state().focused) await comes(window, 'focused')
  return window
}
export const loaded = (window: DesktopWindow) => comes(window, 'loaded')

/** Shows a new window once its view is there, or when it says so itself. */
export function showWhenLoaded(window: DesktopWindow, drawn = loaded(window)): void {
  void drawn.then(() => window.destroyed() || window.show())
}

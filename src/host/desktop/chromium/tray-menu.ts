// The menu of the tray icon. An X11 tray has none of its own: a window opens for it, cut to the menu that its page draws.
import { clamp } from '../../../core/base/numbers.ts'
import type { Point, Rect } from '../../../core/base/rect.ts'
import { cardRegion } from '../../../core/window/region.ts'
import { viewAddress } from '../../windows/view-loader.ts'
import type { MenuRow, WindowOptions } from '../contract.ts'
import type { ChromiumWindow } from './window.ts'

const room = { width: 360, height: 240 }
const radius = 10

/**
 * The browser drops every press on a page that it has not painted yet, and holds the first picture back for half a second while all of
 * it fades in.
 */
const measureMenu = `new Promise(function look(done) {
  const menu = document.querySelector('[role="menu"]')
  if (menu) menu.style.animation = 'none'
  const isPainted = performance.getEntriesByName('first-paint').length > 0
  if (!menu || menu.style.opacity === '0' || !isPainted) return setTimeout(look, 10, done)
  done({ x: menu.offsetLeft, y: menu.offsetTop, width: menu.offsetWidth, height: menu.offsetHeight })
})`

/** The id of the chosen row; null when the menu was left. */
export async function askTrayMenu(
  open: (options: WindowOptions) => Promise<ChromiumWindow>,
  rows: MenuRow[],
  at: Point,
  area: Rect,
): Promise<string | null> {
  const window = await open({
    view: viewAddress('traymenu'),
    title: 'Quillmoor',
    bounds: { x: area.x, y: area.y, ...room },
    limits: { resizable: false, minimizable: false, maximizable: false },
    look: { frame: false, background: '#FFFEFB' },
  })
  try {
    window.setLayer({ onTop: true, offTaskbar: true })
    const isThere = await new Promise<boolean>((done) => {
      window.on('loaded', () => done(true))
      for (const end of ['loadFailed', 'gone', 'closed'] as const) window.on(end, () => done(false))
    })
    if (!isThere) return null
    window.focus()
    const chosen = window.popup(rows, { x: 0, y: 0 })
    const menu = (await Promise.race([window.run(measureMenu), chosen.then(() => null)])) as Rect | null
    if (!menu) return null
    // It opens away from the nearer end of the screen, where the tray lies.
    const place = (point: number, length: number, start: number, span: number) =>
      Math.round(clamp(point > start + span / 2 ? point - length : point, start, start + span - length))
    const [x, y] = [place(at.x, menu.width, area.x, area.width), place(at.y, menu.height, area.y, area.height)]
    window.setBounds({ x: x - menu.x, y: y - menu.y })
    window.setShape(cardRegion(menu, radius))
    window.show()
    return await chosen
  } finally {
    window.destroy()
  }
}

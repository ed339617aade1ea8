// F6 takes the keyboard round: the paper, each pad beside it, the palette.
import type { Host } from '../services/host.ts'
import { isAppLocked } from '../lock/gate.ts'
import type { WindowManager } from '../windows/window-manager.ts'
import type { Column } from './column.ts'

export function serveFocusRing({ bridge, windows }: Host, column: Column, manager: WindowManager): void {
  bridge.serve({
    'deskpads.focusCycle'({ view }, back, pad) {
      const [planner, palette, side] = [windows.of('main'), windows.of('palette'), column.window.shown()]
      if (!planner?.state().visible || isAppLocked()) return
      const pads = side ? (column.layout()?.pads ?? []) : []
      const ring = ['main' as const, ...pads, ...(palette?.state().visible ? ['palette' as const] : [])]
      const now = ring.findIndex((stop) => (typeof stop === 'string' ? stop === view : stop.id === pad))
      const next = ring.at((Math.max(now, 0) + (back ? -1 : 1)) % ring.length)!
      column.window.push('deskpads.onFocusPad', typeof next === 'string' ? null : next.id)
      if (next === 'main') return planner.focus()
      if (next !== 'palette') return side!.focus()
      // Otherwise the palette never takes the keyboard, so that the writing goes on after a press on it.
      const stop = palette!.on('blurred', () => {
        stop()
        manager.setPaletteFocusable(false)
      })
      manager.setPaletteFocusable(true)
    },
  })
}

// A window that belongs to the planner's and stands beside it.
import type { Rect } from '../../core/base/rect.ts'
import type { DesktopWindow, WindowOptions } from '../desktop/contract.ts'
import type { Paper } from './paper.ts'
import { loadAgain, logViewEvents, viewAddress } from './view-loader.ts'

export type Move = { window: DesktopWindow; bounds: Rect }

const mostReloads = 4

/** Null when the planner has closed meanwhile. */
export async function openCompanion(
  { host, window: planner }: Pick<Paper, 'host' | 'window'>,
  view: 'rings' | 'palette' | 'deskside',
  { look, ...options }: Partial<WindowOptions>,
): Promise<DesktopWindow | null> {
  const address = viewAddress(view)
  const opening = host.desktop.windows.open({
    view: address,
    parent: planner,
    limits: { resizable: false, movable: false, minimizable: false, maximizable: false },
    // A ground is for windows that are cut to a shape: behind a see-through one it would be a solid bar.
    look: {
      frame: false,
      transparent: true,
      shadow: false,
      ...look,
      ...(host.desktop.can.transparent && { background: '#00000000' }),
    },
    ...options,
  })
  const window = await opening.catch((error: unknown) => {
    // It could only open beside the planner.
    if (planner.destroyed()) return null
    throw error
  })
  if (!window || planner.destroyed()) {
    window?.destroy()
    return null
  }
  logViewEvents(window, view)
  // Whoever closes it means the planner: by itself it would stay away until the next start.
  window.on('closeAsked', ({ hold }) => {
    if (planner.destroyed()) return
    hold()
    planner.focus()
    planner.close()
  })
  planner.on('closed', () => window.destroy())
  let reloads = 0
  for (const failure of ['gone', 'loadFailed'] as const)
    window.on(failure, () => {
      if (reloads++ < mostReloads) loadAgain(host.clock, window, address)
    })
  return window
}

// How far the desk reaches round the fitted page, in the units of what follows the paper's camera.
import { createStore } from 'zustand/vanilla'
import type { Rect, Size } from '../../core/base/rect.ts'
import { deskWorldRect } from '../../core/desk/tilt-camera.ts'
import { sameJson } from '../../core/base/same.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import type { DeskTiltAdapter } from './tilt-adapter.ts'

/**
 * Keeps the measured desk for the layers that draw it. `measureWorld` asks the adapter for the
 * fitted page and the view, and stores the rectangle worked out from both; without an adapter or a
 * usable size it falls back to `NO_WORLD`.
 */
interface DeskWorld {
  readonly world: Rect | null
  readonly view: Size
  readonly zMin: number
}

const NO_WORLD: DeskWorld = { world: null, view: { width: 1, height: 1 }, zMin: 1 }

export const deskWorldStore = createStore(() => NO_WORLD)
export const useDeskWorld = storeHook(deskWorldStore)

export function measureWorld(adapter: DeskTiltAdapter | null): void {
  const [fitted, view] = [adapter?.world(), adapter?.view()]
  const hasSize = fitted && view && fitted.pageH > 0 && fitted.zMin > 0 && view.width > 0 && view.height > 0
  const next = hasSize ? { world: deskWorldRect({ ...fitted, view }), view, zMin: fitted.zMin } : NO_WORLD
  // An equal measure keeps the old object, so effects that depend on `world` do not run and paint
  // again.
  if (!sameJson(next, deskWorldStore.getState())) deskWorldStore.setState(next)
}

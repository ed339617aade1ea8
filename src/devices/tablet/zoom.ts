// The one zoom of the tablet's window.
import { toPageCoords, type ZoomView } from '../../core/touch/zoom-view.ts'
import { isWholeZoom } from '../../core/touch/zoom.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { ZoomController } from './zoom-controller.ts'

export const zoomController = new ZoomController({
  // Wrapped, because the controller calls it as a method of this object, and the browser's own
  // function throws with such a `this`.
  raf: (callback) => requestAnimationFrame(callback),
  caf: (id) => cancelAnimationFrame(id),
  now: nowMs,
  reducedMotion: prefersReducedMotion,
  tick: hapticFeedback.tick,
})

export const useZoomUi = storeHook(zoomController.ui)

/**
 * Finds the page point that lay at the screen's top left corner in `view` and brings it back there
 * at the same zoom.
 */
export function returnToView(view: ZoomView): void {
  if (isWholeZoom(view.z)) zoomController.fit()
  else zoomController.show(view.z, toPageCoords(view, { x: 0, y: 0 }), { x: 0, y: 0 })
}

// The one zoom of the tablet's window.
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { ZoomController } from './zoom-controller.ts'

export const zoomController = new ZoomController({
  raf: (callback) => requestAnimationFrame(callback),
  caf: (id) => cancelAnimationFrame(id),
  now: nowMs,
  reducedMotion: prefersReducedMotion,
  tick: hapticFeedback.tick,
})

export const useZoomUi = storeHook(zoomController.ui)

// The camera of the phone's paper as the tilt to the desk sees it.
import type { DeskTiltAdapter, PaperPlace } from '../../../book/desk/tilt-adapter.ts'
import { clamp } from '../../../core/base/numbers.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { PageKind } from '../../../core/records/types.ts'
import type { CameraPose } from '../../../core/touch/camera-pose.ts'
import { isLying } from '../../../core/touch/phone-bars.ts'
import { blendViews } from '../../../core/touch/zoom-view.ts'
import { ZOOM } from '../../../core/touch/zoom.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { phoneUiStore } from '../../../ui/state/phone-ui.ts'
import { activePaperCamera, followCamera } from '../../phone/camera/paper-camera.ts'
import { setCameraTilt } from '../../phone/camera/pinch.ts'

/** A pinch that comes back from the desk may pass the fitted page a little. */
const MOST_ZOOM = 1.2

/**
 * The camera's `u` when the pinch began. Each ratio is applied to this value and not to the last
 * step, so rounding and clamping do not add up during a pinch.
 */
let zoomFrom = 0

export const phoneDeskCamera: DeskTiltAdapter = {
  form: 'phone',
  view: () => deviceStore.getState().stable,
  insets: () => deviceStore.getState().insets,
  // Without a camera, or with `front` set in its geometry, there is no tilt. A weekly page tilts
  // only while the screen is not lying, and kinds other than daily and weekly never do.
  allowed() {
    const geometry = activePaperCamera()?.aims.geometry
    if (!geometry || geometry.front) return false
    return geometry.kind === 'daily' || (geometry.kind === 'weekly' && !isLying(geometry.screen))
  },
  paperNow() {
    const camera = activePaperCamera()
    return camera && placeOf(camera.aims.kind, camera.stage.current())
  },
  // Zoom relative to the fitted page: a `u` of 0.3 with a `fitU` of 0.6 gives 0.5. A missing
  // camera or a `fitU` of zero counts as fitted, which avoids dividing by zero.
  zNow() {
    const camera = activePaperCamera()
    return camera && camera.aims.fitU > 0 ? camera.stage.current().u / camera.aims.fitU : 1
  },
  // Null means that there is nothing to move: no camera, `deskOff` set, or no target pose.
  // Otherwise the starting pose is taken once, here, so every `step(t)` blends from the same
  // place.
  move(to) {
    const camera = activePaperCamera()
    const target = camera && !camera.aims.deskOff && (to === 'fit' ? camera.pageViewCam : camera.aims.deskMinCam)
    if (!camera || !target) return null
    const from = camera.stage.current()
    return {
      step(t) {
        // `blendViews` speaks of `z` where the camera has `u`, so the scale is renamed on the way
        // in and back again on the way out.
        const { z: u, x, y } = blendViews({ ...from, z: from.u }, { ...target, z: target.u }, t)
        camera.drive({ u, x, y })
      },
      end: () => camera.drive(target, to === 'fit' ? 'page' : 'free'),
    }
  },
  setPrefix: (transform) => activePaperCamera()?.stage.setPrefix(transform),
  zoomBegin: () => void (zoomFrom = activePaperCamera()?.stage.current().u ?? 0),
  zoomMove(ratio) {
    const camera = activePaperCamera()
    if (!camera) return
    const { aims } = camera
    // With a `fitU` of 0.5, a pinch begun at 0.5 with a ratio of 3 asks for 1.5 and is held at 1.2
    // × 0.5 = 0.6.
    camera.drive(aims.centredCam(clamp(zoomFrom * ratio, ZOOM.min * aims.fitU, MOST_ZOOM * aims.fitU)))
  },
  zoomEnd: () => activePaperCamera()?.settlePinched(),
  connect(hook, onRest) {
    setCameraTilt(hook)
    const stop = phoneUiStore.subscribe(({ rest }, before) => {
      // Only a new resting pose is passed on, as a zoom relative to the fitted page like that of
      // `zNow`; a rest that becomes null is not reported.
      if (rest && rest !== before.rest) onRest(rest.fitU > 0 ? rest.u / rest.fitU : 1)
    })
    return () => {
      stop()
      setCameraTilt(null)
    }
  },
  follow: followCamera,
  // The paper as it lies in the page view, whatever the camera shows now. `zMin` is therefore
  // relative to that view's `u`, and equals `ZOOM.min` when that is `fitU`.
  world() {
    const camera = activePaperCamera()
    const home = camera?.pageViewCam
    return camera && home ? { ...placeOf(camera.aims.kind, home), zMin: (ZOOM.min * camera.aims.fitU) / home.u } : null
  },
}

function placeOf(kind: PageKind, { u, x, y }: CameraPose): PaperPlace {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  return { paper: rectXYWH(x, y, width * u, height * u), pageH: height * u }
}

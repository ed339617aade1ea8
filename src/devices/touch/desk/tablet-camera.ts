// The tablet's zoom as the tilt to the desk sees it.
import type { DeskTiltAdapter } from '../../../book/desk/tilt-adapter.ts'
import { centredView } from '../../../core/touch/zoom-motion.ts'
import { blendViews, IDENTITY_VIEW, toScreenRect } from '../../../core/touch/zoom-view.ts'
import { ZOOM } from '../../../core/touch/zoom.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { zoomController as zoom } from '../../tablet/zoom.ts'

export const tabletDeskCamera: DeskTiltAdapter = {
  form: 'tablet',
  view: () => deviceStore.getState().stable,
  insets: () => deviceStore.getState().insets,
  allowed: () => zoom.currentFrame !== null && !zoom.isReturning,
  // `pageH` is multiplied by the zoom by hand, while `toScreenRect` brings the paper to the
  // screen; both must come from the same view to fit together.
  paperNow() {
    const { currentFrame: frame, view } = zoom
    return frame && { paper: toScreenRect(view, frame.paper), pageH: frame.pageHeight * view.z }
  },
  zNow: () => zoom.view.z,
  // Frame and starting view are read once, so the steps blend from a fixed place even though
  // `drive` changes the zoom's own view. Going to fit ends in a reset, going to the desk in a
  // drive to the exact target.
  move(to) {
    const { currentFrame: frame, view: from } = zoom
    if (!frame) return null
    const target = to === 'fit' ? IDENTITY_VIEW : centredView(frame, ZOOM.min)
    return {
      step: (t) => zoom.drive(blendViews(from, target, t), false),
      end: () => (to === 'fit' ? zoom.reset() : zoom.drive(target)),
    }
  },
  setPrefix: (transform) => zoom.layer.setPrefix(transform),
  zoomBegin: (middle) => void zoom.pinchBegin(middle),
  zoomMove: (ratio, middle, t) => zoom.pinchMove(ratio, middle, t),
  zoomEnd: () => zoom.pinchEnd(),
  connect(hook, onRest) {
    zoom.tilt = hook
    const stop = zoom.ui.subscribe(({ rest }, before) => rest !== before.rest && onRest(rest.z))
    return () => {
      stop()
      // Only its own hook is removed, so a late clean-up cannot unhook a connection made since.
      if (zoom.tilt === hook) zoom.tilt = null
    }
  },
  follow: (element) => zoom.layer.follow(element),
  // The frame's paper without the current view applied, so `zMin` can be `ZOOM.min` as it stands.
  world() {
    const frame = zoom.currentFrame
    return frame && { paper: frame.paper, pageH: frame.pageHeight, zMin: ZOOM.min }
  },
}

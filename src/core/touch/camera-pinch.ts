// Two fingers on the phone's paper: the pose while they hold it, and the view in which it comes to rest.
import { clamp, clamp01 } from '../base/numbers.ts'
import { type Point, rectCentre } from '../base/rect.ts'
import type { CameraAims, CameraView } from './camera-aims.ts'
import {
  blendPoses,
  type CameraPose,
  clampPose,
  designPointAt,
  deskClamp,
  MAX_PAPER_ZOOM,
  poseShowing,
  screenPointOf,
  zoomAbout,
} from './camera-pose.ts'
import { weekColumnAt, weekColumnNearCentre, weekColumnZoom } from './camera-week.ts'
import { clampZoomStep, ZOOM_FLOOR } from './zoom.ts'

export interface PinchStart {
  readonly pose: CameraPose
  readonly centre: Point
  /** The pinch stops at the whole page. */
  readonly detent: boolean
}

/** Only dated pages lie on a desk. */
export const hasDesk = (aims: CameraAims): boolean => !aims.deskOff && (aims.isDay || aims.isWeek)

/**
 * Works from the start each time and not from the last pose, so `ratio` and `centre` must be
 * measured against the pinch's beginning.
 */
export function pinchPose(aims: CameraAims, start: PinchStart, ratio: number, centre: Point): CameraPose {
  const { fitU } = aims
  const wanted = start.pose.u * ratio
  // The point of the page that lay between the fingers at the start stays between them.
  const underFingers = (u: number) => poseShowing(u, designPointAt(start.pose, start.centre), centre)
  if (start.detent && wanted < ZOOM_FLOOR.blend * fitU) {
    const u = Math.max(fitU, wanted)
    const from = Math.min(ZOOM_FLOOR.blend, start.pose.u / fitU)
    // A pinch that began at or below the fit is centred at once, which also avoids dividing by
    // zero. Begun at 1.1 of the fit and now at 1.05, it is half centred.
    const share = from - 1 < 1e-6 ? 1 : clamp01((from - wanted / fitU) / (from - 1))
    return blendPoses(underFingers(u), aims.centredCam(u), share)
  }
  // Gives a little beyond both limits, up to 1.32; `pinchRest` brings it back.
  const u = clamp(wanted, 0.85 * aims.uMin, 1.1 * MAX_PAPER_ZOOM)
  if (!hasDesk(aims) || start.pose.u > 1.02 * fitU || u >= fitU) return pinchClamp(aims, underFingers(u))
  // On its way out to the desk the page drifts to the middle, wherever the fingers are.
  const out = (zoom: number) => clamp01((fitU - zoom) / (fitU * (1 - ZOOM_FLOOR.zMin)))
  const [begun, now] = [out(start.pose.u), out(u)]
  // Counted from where the pinch began, so the page does not jump at its start: from 0.5 out to
  // 0.75 gives a share of 0.5.
  const share = begun >= 0.999 ? Number(now >= 0.999) : clamp01((now - begun) / (1 - begun))
  const inPlace = poseShowing(u, aims.centre, screenPointOf(start.pose, aims.centre))
  return pinchClamp(aims, blendPoses(inPlace, aims.centredCam(u), share))
}

/** The desk's limits pass into the page's just above the fit, so that nothing jumps. */
function pinchClamp(aims: CameraAims, pose: CameraPose): CameraPose {
  const onPage = clampPose(aims.kind, pose, aims.pageArea, 60)
  if (aims.deskOff) return onPage
  // All desk up to the fit, all page from 1.15 of it, half of each at 1.075.
  return blendPoses(deskClamp(aims.kind, pose, aims.pageArea), onPage, clamp01((pose.u / aims.fitU - 1) / 0.15))
}

export interface PinchRest {
  readonly view: CameraView
  readonly pose: CameraPose
  readonly col: number
}

/**
 * The order matters: desk, whole page, a near view, the week's columns, and free when nothing else
 * fits.
 */
export function pinchRest(aims: CameraAims, pose: CameraPose, col: number): PinchRest {
  const { fitU, pageArea: area, shown } = aims
  const into = (view: CameraView, at = col): PinchRest => ({
    view,
    col: at,
    pose: aims.targetFor(view, pose, at, aims.centreFocus(pose)),
  })
  const share = clampZoomStep(pose.u / fitU, 'phone')
  if (hasDesk(aims) && share < 1)
    return { view: 'free', col, pose: deskClamp(aims.kind, zoomAbout(pose, share * fitU, rectCentre(area)), area) }
  // Also catches pages without a desk that were pinched below the fit.
  if (pose.u <= 1.04 * fitU) return into('page')

  const isNear = (u: number) => Math.abs(pose.u / u - 1) <= 0.06
  // A view that `possible` would swap for another is left out: without hours only writing stays.
  const views = (['write', 'time'] as const).filter((view) => aims.possible(view) === view)
  const near = aims.byColumns ? weekColumnNearCentre(pose, area, shown.sheet) : col
  // Writing is tried first, so it wins where both are near.
  const match = views
    .map((view) => into(view, near))
    .find((rest) => isNear(rest.pose.u) && (aims.byColumns || Math.abs(rest.pose.x - pose.x) < 24))
  if (match) return match
  if (aims.byColumns && isNear(weekColumnZoom(area).u)) return into('page', weekColumnAt(pose, area, shown.sheet, col))
  return into('free')
}

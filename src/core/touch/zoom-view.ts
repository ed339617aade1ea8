// A layer of paper under one transform: how far it may move, and how it zooms about a point.
import { clamp } from '../base/numbers.ts'
import { type Point, type Rect, rectCentre, type Size } from '../base/rect.ts'
import { overlapArea } from '../window/rects.ts'
import { clampZoomStep, doubleTapZoom, isWholeZoom, rubberZoom, ZOOM_EPSILON } from './zoom.ts'

/** A point p of the layer shows at z · p + (x, y). */
export interface ZoomView extends Point {
  readonly z: number
}

export interface ZoomFrame extends Size {
  readonly paper: Rect
  readonly pageHeight: number
  /** What no bar covers. */
  readonly visible: Rect
}

export const IDENTITY_VIEW: ZoomView = Object.freeze({ z: 1, x: 0, y: 0 })

export const isFitView = ({ z, x, y }: ZoomView) => isWholeZoom(z) && Math.abs(x) < 0.01 && Math.abs(y) < 0.01

export const toPageCoords = ({ z, x, y }: ZoomView, point: Point): Point => ({
  x: (point.x - x) / z,
  y: (point.y - y) / z,
})

export const toScreenPoint = ({ z, x, y }: ZoomView, point: Point): Point => ({
  x: z * point.x + x,
  y: z * point.y + y,
})

export const toScreenRect = (view: ZoomView, rect: Rect): Rect => ({
  ...toScreenPoint(view, rect),
  width: view.z * rect.width,
  height: view.z * rect.height,
})

export const viewCenter = (frame: ZoomFrame): Point => rectCentre(frame.visible)

/** Whether the paper was pushed away on the desk until hardly any of it is left to see. */
export function isPushedAway(frame: ZoomFrame, view: ZoomView): boolean {
  const paper = toScreenRect(view, frame.paper)
  return view.z < 1 && overlapArea(paper, frame.visible) < (paper.width * paper.height) / 4
}

export const viewTransform = (view: ZoomView): string =>
  isFitView(view) ? '' : `translate(${view.x}px, ${view.y}px) scale(${view.z})`

/** The view of a zoom that shows a point of the layer at a point of the screen. */
export const viewShowing = (z: number, page: Point, screen: Point): ZoomView => ({
  z,
  x: screen.x - z * page.x,
  y: screen.y - z * page.y,
})

type Range = readonly [low: number, high: number]

/** Zoomed in, the layer keeps covering the frame. Zoomed out, the view stays on a desk one page wider than the paper. */
export function panBounds(frame: ZoomFrame, z: number): { readonly x: Range; readonly y: Range } {
  if (isWholeZoom(z)) return { x: [0, 0], y: [0, 0] }
  if (z > 1) return { x: [frame.width - z * frame.width, 0], y: [frame.height - z * frame.height, 0] }
  const { paper, pageHeight, visible } = frame
  const along = (paperAt: number, paperSize: number, at: number, room: number): Range => {
    const [start, size] = [paperAt - pageHeight, paperSize + 2 * pageHeight]
    if (z * size > room + 0.5) return [at + room - z * (start + size), at - z * start]
    const centred = at + room / 2 - z * (start + size / 2)
    return [centred, centred]
  }
  return {
    x: along(paper.x, paper.width, visible.x, visible.width),
    y: along(paper.y, paper.height, visible.y, visible.height),
  }
}

/** Whether the desk is larger than the view. */
export function canPan(frame: ZoomFrame, z: number): boolean {
  return z < 1 && Object.values(panBounds(frame, z)).some(([low, high]) => high - low > 0.5)
}

export function clampView(frame: ZoomFrame, { z, x, y }: ZoomView): ZoomView {
  const bounds = panBounds(frame, z)
  return { z, x: clamp(x, ...bounds.x), y: clamp(y, ...bounds.y) }
}

/** How much of a pull beyond a bound shows; never as much as the limit. */
export const rubberBand = (distance: number, limit = 600): number =>
  distance > 0 ? (1 - 1 / ((0.55 * distance) / limit + 1)) * limit : 0

export function rubberView(frame: ZoomFrame, view: ZoomView): ZoomView {
  const held = clampView(frame, view)
  const give = (wanted: number, bound: number) =>
    bound + Math.sign(wanted - bound) * rubberBand(Math.abs(wanted - bound))
  return { z: view.z, x: give(view.x, held.x), y: give(view.y, held.y) }
}

export const zoomAroundPoint = (frame: ZoomFrame, z: number, page: Point, screen: Point): ZoomView =>
  isWholeZoom(z) ? IDENTITY_VIEW : clampView(frame, viewShowing(z, page, screen))

export const zoomKeepingPoint = (frame: ZoomFrame, view: ZoomView, z: number, screen = viewCenter(frame)): ZoomView =>
  zoomAroundPoint(frame, z, toPageCoords(view, screen), screen)

/** What lay between the fingers at the start stays between them. */
export const pinchView = (start: ZoomView, startCentre: Point, ratio: number, centre: Point): ZoomView =>
  viewShowing(rubberZoom(start.z * ratio), toPageCoords(start, startCentre), centre)

export const settledPinchView = (
  frame: ZoomFrame,
  start: ZoomView,
  startCentre: Point,
  view: ZoomView,
  centre: Point,
) => zoomAroundPoint(frame, clampZoomStep(view.z), toPageCoords(start, startCentre), centre)

export const doubleTapView = (frame: ZoomFrame, view: ZoomView, point: Point): ZoomView =>
  zoomAroundPoint(frame, doubleTapZoom(view.z), toPageCoords(view, point), viewCenter(frame))

/** The zoom changes by equal factors about the one point that both views show at the same place: no detour is seen. */
export function blendViews(a: ZoomView, b: ZoomView, t: number): ZoomView {
  if (t <= 0) return a
  if (t >= 1) return b
  const z = a.z * (b.z / a.z) ** t
  const share = Math.abs(b.z - a.z) > ZOOM_EPSILON ? (z - a.z) / (b.z - a.z) : t
  return { z, x: a.x + (b.x - a.x) * share, y: a.y + (b.y - a.y) * share }
}

export const easeInOutCubic = (t: number): number => (t < 0.5 ? 4 * t ** 3 : 1 - (2 - 2 * t) ** 3 / 2)
export const easeOutCubic = (t: number): number => 1 - (1 - t) ** 3

/** Whether no desk shows beside the layer. */
export function coversViewport({ z, x, y }: ZoomView, { width, height }: Size): boolean {
  return z >= 1 - ZOOM_EPSILON && x <= 0.5 && y <= 0.5 && x + z * width >= width - 0.5 && y + z * height >= height - 0.5
}

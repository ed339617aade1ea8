// The crop as the editor shows it: a box on a stage, in screen pixels.
import { clamp } from '../base/numbers.ts'
import { type Point, type Rect, rectBottom, rectMidX, rectMidY, rectRight, rectXYWH, type Size } from '../base/rect.ts'
import { panCrop, photoFrameBox, setCropAspect, zoomCrop } from './crop.ts'
import type { PhotoCrop } from './record.ts'

const SMALLEST_BOX = 48

export function cropStageBox({ width, height }: Size, { w, h }: PhotoCrop): Rect {
  const margin = Math.min(40, 0.06 * width)
  const scale = Math.min(Math.max(40, width - 2 * margin) / w, Math.max(40, height - 2 * margin) / h)
  return rectXYWH((width - w * scale) / 2, (height - h * scale) / 2, w * scale, h * scale)
}

/** What lies under the point stays there. */
export function zoomCropAbout(
  crop: PhotoCrop,
  factor: number,
  box: Rect,
  { x, y }: Point,
  W: number,
  H: number,
): PhotoCrop {
  const zoomed = zoomCrop(crop, factor, W, H)
  // By what the zoom came to: at its limit the picture must not wander.
  const shift = (crop.w - zoomed.w) / box.width
  return panCrop(zoomed, (rectMidX(box) - x) * shift, (rectMidY(box) - y) * shift, W, H)
}

/** Out to the widest crop of its shape, or, when it is that already, twice as near. */
export function toggleCropZoom(crop: PhotoCrop, box: Rect, at: Point, W: number, H: number): PhotoCrop {
  const { Wn, Hn } = photoFrameBox(W, H, crop.q)
  const widest = zoomCrop(crop, crop.w / Math.min(Wn, (Hn * crop.w) / crop.h), W, H)
  return crop.w < 0.9 * widest.w ? widest : zoomCropAbout(setCropAspect(crop, crop.ar, W, H), 2, box, at, W, H)
}

/** Across and down: -1 and 1 name the edges that it moves, 0 none. */
export type CropHandle = readonly [across: number, down: number]

export function draggedCropBox(
  box: Rect,
  [across, down]: CropHandle,
  by: Point,
  stage: Size,
  keepsAspect: boolean,
): Rect {
  const most = {
    width: across < 0 ? rectRight(box) : stage.width - box.x,
    height: down < 0 ? rectBottom(box) : stage.height - box.y,
  }
  let width = across ? clamp(box.width + across * by.x, SMALLEST_BOX, most.width) : box.width
  let height = down ? clamp(box.height + down * by.y, SMALLEST_BOX, most.height) : box.height
  if (keepsAspect) {
    const wanted = Math.abs(by.x) >= Math.abs(by.y) ? width / box.width : height / box.height
    const least = Math.min(1, SMALLEST_BOX / Math.min(box.width, box.height))
    const scale = clamp(wanted, least, Math.min(most.width / box.width, most.height / box.height))
    ;[width, height] = [box.width * scale, box.height * scale]
  }
  return rectXYWH(
    across < 0 ? rectRight(box) - width : box.x,
    down < 0 ? rectBottom(box) - height : box.y,
    width,
    height,
  )
}

/** The crop of what lies within `dragged`, while `box` shows `crop`. */
export function cropWithin(crop: PhotoCrop, box: Rect, dragged: Rect, W: number, H: number): PhotoCrop {
  const units = crop.w / box.width
  const sized = { ...crop, w: dragged.width * units, h: dragged.height * units }
  const [dx, dy] = [rectMidX(box) - rectMidX(dragged), rectMidY(box) - rectMidY(dragged)]
  return panCrop(sized, dx * units, dy * units, W, H)
}

// Which part of a picture fills a photo's window or the whole cover. The picture always covers its frame.
import { isRecord } from '../base/json.ts'
import { clamp } from '../base/numbers.ts'
import type { Point } from '../base/rect.ts'
import { roundHalfAway as round } from '../base/text.ts'
import { roundWithin } from './boxes.ts'
import { type CoverCrop, cropToThousandths } from './photo.ts'
import { COVER_SIZE, coverLimits } from './tables.ts'

/** The centre of what shows, in thousandths of the picture; `z` is 1000 where the picture just covers the frame. */
export interface LayerCrop extends Point {
  readonly z: number
}

type Sides = Readonly<Record<'w' | 'h', number>>

export const WHOLE_CROP: LayerCrop = { x: 500, y: 500, z: 1000 }
export const COVER_FRAME: Sides = { w: COVER_SIZE.width, h: COVER_SIZE.height }

export function readCrop(value: unknown): LayerCrop {
  if (!isRecord(value) || ![value.x, value.y, value.z].every(Number.isInteger)) return WHOLE_CROP
  const { x, y, z } = value as unknown as LayerCrop
  return { x: clamp(x, 0, 1000), y: clamp(y, 0, 1000), z: clamp(z, ...coverLimits.zoom) }
}

/** In the picture's pixels; `s` is the frame's units for each of them. */
export function cropWindow(picture: Sides, frame: Sides, crop: LayerCrop) {
  const s = (Math.max(frame.w / picture.w, frame.h / picture.h) * crop.z) / 1000
  const [w, h] = [frame.w / s, frame.h / s]
  const start = (share: number, side: number, shown: number) =>
    clamp((share * side) / 1000 - shown / 2, 0, side - shown)
  return { x: start(crop.x, picture.w, w), y: start(crop.y, picture.h, h), w, h, s }
}

/** The picture follows the travel, which is in the frame's units. */
export function panCoverCrop(picture: Sides, frame: Sides, crop: LayerCrop, travel: Point): LayerCrop {
  const { x, y, w, h, s } = cropWindow(picture, frame, crop)
  const share = (start: number, side: number, shown: number) =>
    round(((clamp(start, 0, side - shown) + shown / 2) * 1000) / side)
  return { x: share(x - travel.x / s, picture.w, w), y: share(y - travel.y / s, picture.h, h), z: crop.z }
}

export const zoomCoverCrop = (crop: LayerCrop, factor: number): LayerCrop => ({
  ...crop,
  z: roundWithin(crop.z * factor, coverLimits.zoom),
})

/** The square that a version without free covers shows of a background picture. */
export function classicCropOf(picture: Sides, crop: LayerCrop): CoverCrop {
  const { x, y, w, h } = cropWindow(picture, COVER_FRAME, crop)
  const s = Math.min(w, h)
  return cropToThousandths(picture.w, picture.h, { x: x + (w - s) / 2, y: y + (h - s) / 2, s })
}

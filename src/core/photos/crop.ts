// Which part of a picture a photo shows. `W` and `H` are the picture's pixels; every change ends in a crop that lies inside it.
import { clamp } from '../base/numbers.ts'
import { roundHalfAway } from '../base/text.ts'
import { type CropAspect, isCropAspect, MOST_STRAIGHTENING, type PhotoCrop, quarterTurns } from './record.ts'

export const CROP_UNITS = 10_000
const SMALLEST = { units: 2500, pixels: 80 }
const LEVEL_WITHIN = 5
/** Sums of sines miss a whole number by a hair. */
const HAIR = 1e-9

const SWAPPED_ASPECTS: Partial<Record<CropAspect, CropAspect>> = {
  '4:3': '3:4',
  '3:4': '4:3',
  '16:9': '9:16',
  '9:16': '16:9',
}

/** The picture after its quarter turns: in pixels, and as `Wn` and `Hn` in the units of a crop. */
export function photoFrameBox(width: number, height: number, q: number) {
  const [W, H] = q % 2 ? [height, width] : [width, height]
  const L = Math.max(W, H)
  return { W, H, L, Wn: (CROP_UNITS * W) / L, Hn: (CROP_UNITS * H) / L }
}

export const tenthDegToRad = (tenths: number): number => (tenths * Math.PI) / 1800

/** Half of what a box covers across and down when it is turned by `tenths`. */
export function rotatedExtent(w: number, h: number, tenths: number): { ex: number; ey: number } {
  const [cos, sin] = [Math.abs(Math.cos(tenthDegToRad(tenths))), Math.abs(Math.sin(tenthDegToRad(tenths)))]
  return { ex: (w * cos + h * sin) / 2, ey: (w * sin + h * cos) / 2 }
}

export function largestCropBox(W: number, H: number, ratio: number, tenths: number): { w: number; h: number } {
  const { ex, ey } = rotatedExtent(ratio, 1, tenths)
  const h = Math.min(W / (2 * ex), H / (2 * ey))
  return { w: ratio * h, h }
}

export function cropAspectRatio(aspect: CropAspect, W: number, H: number, q: number): number {
  const turned = photoFrameBox(W, H, q)
  const [across, down] = aspect === 'free' || aspect === 'orig' ? [turned.W, turned.H] : aspect.split(':').map(Number)
  return across! / down!
}

export function normaliseCrop(crop: PhotoCrop, W: number, H: number): PhotoCrop {
  const q = quarterTurns(crop.q)
  const a = clamp(roundHalfAway(crop.a), -MOST_STRAIGHTENING, MOST_STRAIGHTENING) || 0
  const { L, Wn, Hn } = photoFrameBox(W, H, q)
  const asked = { w: Math.max(1, crop.w), h: Math.max(1, crop.h) }
  const grown = Math.max(SMALLEST.units, (SMALLEST.pixels * CROP_UNITS) / L) / Math.max(asked.w, asked.h)
  const reach = rotatedExtent(asked.w, asked.h, a)
  const scale = Math.min(Math.max(1, grown), Wn / (2 * reach.ex), Hn / (2 * reach.ey))
  const side = (length: number) => Math.max(1, Math.floor(length * scale + HAIR))
  const [w, h] = [side(asked.w), side(asked.h)]
  const { ex, ey } = rotatedExtent(w, h, a)
  const centre = (at: number, half: number, room: number) =>
    clamp(roundHalfAway(at), Math.ceil(half - HAIR), Math.floor(room - half + HAIR))
  const ar = isCropAspect(crop.ar) ? crop.ar : 'free'
  return { x: centre(crop.x, ex, Wn), y: centre(crop.y, ey, Hn), w, h, q, f: crop.f ? 1 : 0, a, ar }
}

export function defaultPhotoCrop(W: number, H: number, aspect: CropAspect = 'orig'): PhotoCrop {
  const { Wn, Hn } = photoFrameBox(W, H, 0)
  const size = largestCropBox(Wn, Hn, cropAspectRatio(aspect, W, H, 0), 0)
  return normaliseCrop({ x: Wn / 2, y: Hn / 2, ...size, q: 0, f: 0, a: 0, ar: aspect }, W, H)
}

export function setCropAspect(crop: PhotoCrop, ar: CropAspect, W: number, H: number): PhotoCrop {
  const { Wn, Hn } = photoFrameBox(W, H, crop.q)
  const size = ar === 'free' ? null : largestCropBox(Wn, Hn, cropAspectRatio(ar, W, H, crop.q), crop.a)
  return normaliseCrop({ ...crop, ...size, ar }, W, H)
}

/** A quarter to the left, as it is seen. */
export function rotateCropQuarter(crop: PhotoCrop, W: number, H: number): PhotoCrop {
  const { x, y, w, h, q, f, ar } = crop
  const turned = { x: y, y: photoFrameBox(W, H, q).Wn - x, w: h, h: w, q: q + (f ? 1 : 3) }
  return normaliseCrop({ ...crop, ...turned, ar: SWAPPED_ASPECTS[ar] ?? ar }, W, H)
}

export function flipCrop(crop: PhotoCrop, W: number, H: number): PhotoCrop {
  return normaliseCrop({ ...crop, f: 1 - crop.f, x: photoFrameBox(W, H, crop.q).Wn - crop.x, a: -crop.a }, W, H)
}

/** For a hand, which does not hit level by itself. */
export function tiltCrop(crop: PhotoCrop, tenths: number, W: number, H: number): PhotoCrop {
  return tiltCropBy(crop, Math.abs(tenths) <= LEVEL_WITHIN ? 0 : tenths, W, H)
}

/** For keys, which must be able to leave level by a tenth. */
export function tiltCropBy(crop: PhotoCrop, tenths: number, W: number, H: number): PhotoCrop {
  return normaliseCrop({ ...crop, a: tenths }, W, H)
}

/** The picture follows the drag, so the crop goes the other way. */
export function panCrop(crop: PhotoCrop, dx: number, dy: number, W: number, H: number): PhotoCrop {
  const [cos, sin] = [Math.cos(tenthDegToRad(crop.a)), Math.sin(tenthDegToRad(crop.a))]
  return normaliseCrop({ ...crop, x: crop.x - (cos * dx + sin * dy), y: crop.y - (cos * dy - sin * dx) }, W, H)
}

export function zoomCrop(crop: PhotoCrop, factor: number, W: number, H: number): PhotoCrop {
  return normaliseCrop({ ...crop, w: crop.w / factor, h: crop.h / factor }, W, H)
}

export type Matrix = readonly [a: number, b: number, c: number, d: number, e: number, f: number]

/** From the picture's pixels to a box that the crop covers. */
export function cropMatrix(crop: PhotoCrop, W: number, H: number, boxW: number, boxH: number): Matrix {
  const turned = photoFrameBox(W, H, crop.q)
  const [cos, sin] = [Math.cos(tenthDegToRad(crop.a)), Math.sin(tenthDegToRad(crop.a))]
  const toUnits = CROP_UNITS / turned.L
  const toBox = Math.max(boxW / crop.w, boxH / crop.h)
  const turns: readonly Matrix[] = [
    [1, 0, 0, 1, 0, 0],
    [0, 1, -1, 0, H, 0],
    [-1, 0, 0, -1, W, H],
    [0, -1, 1, 0, 0, W],
  ]
  const steps: readonly Matrix[] = [
    turns[crop.q]!,
    crop.f ? [-1, 0, 0, 1, turned.W, 0] : turns[0]!,
    [toUnits, 0, 0, toUnits, -crop.x, -crop.y],
    [cos, sin, -sin, cos, 0, 0],
    [toBox, 0, 0, toBox, boxW / 2, boxH / 2],
  ]
  return steps.reduce(followedBy)
}

function followedBy([a, b, c, d, e, f]: Matrix, [A, B, C, D, E, F]: Matrix): Matrix {
  return [A * a + C * b, B * a + D * b, A * c + C * d, B * c + D * d, A * e + C * f + E, B * e + D * f + F]
}

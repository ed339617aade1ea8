// The one photo that a cover may show: how it is stored in its planner, cut to a square, and matched with a cover colour.

import { hex, sha256 } from '../base/digest.ts'
import { isRecord } from '../base/json.ts'
import { roundHalfAway } from '../base/text.ts'
import { CATEGORY_PALETTE } from '../page/colours.ts'
import { rectXYWH, type Rect, type Size } from '../base/rect.ts'
import { extEntries, extPatch, extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import { isWhole } from '../records/reading.ts'
import type { ExtRecord, PageKind, PlannerDraft } from '../records/types.ts'

const COVER = 'cover'
const PHOTO = 'photo'

/** A square of the picture in thousandths of its long side, so that it survives any other size of the picture. */
export interface CoverCrop {
  readonly x: number
  readonly y: number
  readonly s: number
}

export interface CoverPhoto {
  readonly id: string
  readonly mime: string
  readonly w: number
  readonly h: number
  readonly b64: string
}

export type CoverLook =
  | { readonly kind: 'color' }
  | { readonly kind: 'photo'; readonly photo: string; readonly crop: CoverCrop | null }

/** Qualities are tried in order until the picture is small enough. */
export const COVER_PHOTO_COMPRESSION = {
  longSide: 1200,
  mime: 'image/jpeg',
  qualities: [0.82, 0.74, 0.66, 0.58, 0.5],
  targetBytes: 300_000,
  limitBytes: 600_000,
} as const

/** The window in the cover through which the photo shows. */
export function coverPhotoFrame(kind: PageKind): Rect {
  return kind === 'daily' ? rectXYWH(36, 340, 1241, 1241) : rectXYWH(0, 260, 2000, 740)
}

// Stored records

export function readCoverCrop(value: unknown): CoverCrop | null {
  if (!isRecord(value)) return null
  const { x, y, s } = value
  return isWhole(x) && isWhole(y) && isWhole(s) && x >= 0 && y >= 0 && s > 0 ? { x, y, s } : null
}

export function coverLookOf(data: HasExt): CoverLook {
  const look = extRecord(data, COVER, 'look')?.look
  if (!isRecord(look) || look.kind !== 'photo' || typeof look.photo !== 'string' || !look.photo)
    return { kind: 'color' }
  return { kind: 'photo', photo: look.photo, crop: readCoverCrop(look.crop) }
}

/** The picture that the cover shows with its crop; null when it shows none or the picture is missing. */
export function coverPhotoOf(data: HasExt): { photo: CoverPhoto; crop: CoverCrop | null } | null {
  const look = coverLookOf(data)
  const photo = look.kind === 'photo' ? readPhoto(look.photo, extRecord(data, PHOTO, look.photo)) : null
  return photo && look.kind === 'photo' ? { photo, crop: look.crop } : null
}

function readPhoto(id: string, record: ExtRecord | null): CoverPhoto | null {
  const { mime, w, h, b64 } = record ?? {}
  const sound = typeof mime === 'string' && typeof b64 === 'string' && b64 && isWhole(w) && isWhole(h) && w > 0 && h > 0
  return sound ? { id, mime, w, h, b64 } : null
}

/** Replaces the photo: a planner keeps one at most. */
export function setCoverPhotoIn(data: PlannerDraft, photo: CoverPhoto, crop?: CoverCrop): void {
  const { id, mime, w, h, b64 } = photo
  removePhotos(data, (other) => other !== id)
  extSet(data, PHOTO, id, { mime, w, h, b64 })
  const look = { kind: 'photo', photo: id, ...(crop && { crop }) }
  extSet(data, COVER, 'look', { ...extRecord(data, COVER, 'look'), look })
}

export function setCoverCropIn(data: PlannerDraft, crop: CoverCrop): boolean {
  const look = coverLookOf(data)
  if (look.kind !== 'photo') return false
  const before = look.crop
  if (before && before.x === crop.x && before.y === crop.y && before.s === crop.s) return false
  const stored = extRecord(data, COVER, 'look')?.look as ExtRecord
  extPatch(data, COVER, 'look', { look: { ...stored, crop } })
  return true
}

export function clearCoverPhotoIn(data: PlannerDraft): boolean {
  const removed = removePhotos(data)
  const record = extRecord(data, COVER, 'look')
  const look = record?.look
  const changes = look !== undefined && !(isRecord(look) && look.kind === 'color')
  if (changes) extPatch(data, COVER, 'look', { look: { kind: 'color' } })
  return removed || changes
}

/** Whether anything was removed. */
export function removePhotos(data: PlannerDraft, which: (id: string) => boolean = () => true): boolean {
  const ids = extEntries(data, PHOTO).flatMap(([id]) => (which(id) ? id : []))
  for (const id of ids) extRemove(data, PHOTO, id)
  return ids.length > 0
}

// A new picture

export function fitLongSide(
  w: number,
  h: number,
  most: number = COVER_PHOTO_COMPRESSION.longSide,
): { w: number; h: number } {
  const long = Math.max(w, h)
  if (long <= most) return { w, h }
  const side = (value: number) => Math.max(1, roundHalfAway((value * most) / long))
  return { w: side(w), h: side(h) }
}

export type CompressedPhoto =
  | { readonly ok: true; readonly bytes: Uint8Array; readonly quality: number }
  | { readonly ok: false; readonly reason: 'tooBig' }

/** `encode` makes the picture's bytes at a quality. */
export async function compressCoverPhoto(encode: (quality: number) => Promise<Uint8Array>): Promise<CompressedPhoto> {
  const { qualities, targetBytes, limitBytes } = COVER_PHOTO_COMPRESSION
  const last = qualities.length - 1
  for (const [at, quality] of qualities.entries()) {
    const bytes = await encode(quality)
    if (bytes.length <= (at === last ? limitBytes : targetBytes)) return { ok: true, bytes, quality }
  }
  return { ok: false, reason: 'tooBig' }
}

export const photoIdOf = (bytes: Uint8Array): string => hex(sha256(bytes).subarray(0, 16))

// Crops

export function centredSquareCrop(w: number, h: number): CoverCrop {
  return cropToThousandths(w, h, cropInPixels(w, h, null))
}

/** The crop within the picture; without one the centred square. */
export function cropInPixels(w: number, h: number, crop: CoverCrop | null | undefined): CoverCrop {
  const [short, long] = [Math.min(w, h), Math.max(w, h)]
  const valid = readCoverCrop(crop)
  if (!valid) return { x: (w - short) / 2, y: (h - short) / 2, s: short }
  const pixels = (thousandths: number) => (thousandths * long) / 1000
  const s = Math.min(short, Math.max(1, pixels(valid.s)))
  return { x: Math.min(pixels(valid.x), w - s), y: Math.min(pixels(valid.y), h - s), s }
}

export function cropToThousandths(w: number, h: number, { x, y, s }: CoverCrop): CoverCrop {
  const share = (value: number) => roundHalfAway((value * 1000) / Math.max(w, h))
  return { x: share(x), y: share(y), s: share(s) }
}

export const clampCoverCrop = (crop: CoverCrop, w: number, h: number): CoverCrop =>
  cropToThousandths(w, h, cropInPixels(w, h, crop))

/** The part of the crop that fills a frame of that width for each unit of height, in pixels. */
export function coverCropBox(w: number, h: number, crop: CoverCrop | null | undefined, ratio: number): Rect {
  const { x, y, s } = cropInPixels(w, h, crop)
  const [width, height] = ratio >= 1 ? [s, s / ratio] : [s * ratio, s]
  return rectXYWH(x + (s - width) / 2, y + (s - height) / 2, width, height)
}

/** Size and place of the whole picture, so that its crop fills the frame. */
export function cropImageStyle(crop: CoverCrop | null | undefined, w: number, h: number, frame: Size) {
  const box = coverCropBox(w, h, crop, frame.width / frame.height)
  const scale = frame.width / box.width
  return { width: w * scale, height: h * scale, left: 0 - box.x * scale, top: 0 - box.y * scale }
}

// Colours

type Rgb = readonly [red: number, green: number, blue: number]

/** The mean colour of whole pixels, four bytes each. */
export function averageColour(rgba: ArrayLike<number>): Rgb {
  const count = Math.floor(rgba.length / 4)
  if (!count) return [255, 255, 255]
  const sums = [0, 0, 0]
  for (let at = 0; at < count * 4; at += 4) for (let c = 0; c < 3; c++) sums[c]! += rgba[at + c]!
  const [red, green, blue] = sums.map((sum) => Math.floor((sum + Math.floor(count / 2)) / count))
  return [red!, green!, blue!]
}

/** The cover colour that goes best with a picture. */
export function nearestCoverColourOf(colour: Rgb): number {
  const distances = CATEGORY_PALETTE.map(({ accent, tint }) =>
    Math.min(colourDistance(colour, rgbOf(accent)), colourDistance(colour, rgbOf(tint))),
  )
  return distances.indexOf(Math.min(...distances))
}

function rgbOf(colour: string): Rgb {
  const value = Number.parseInt(colour.slice(1), 16)
  return [value >> 16, (value >> 8) & 255, value & 255]
}

/** As the eye weighs the channels. */
function colourDistance(a: Rgb, b: Rgb): number {
  const red = (a[0] + b[0]) / 2
  const [dr, dg, db] = [a[0] - b[0], a[1] - b[1], a[2] - b[2]]
  return (2 + red / 256) * dr ** 2 + 4 * dg ** 2 + (2 + (255 - red) / 256) * db ** 2
}

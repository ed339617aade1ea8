// Decodes a picture and encodes it anew until it is small enough. Only pixels get through: no place, no time, no camera.
import { base64Of } from '../../core/base/base64.ts'
import { hex, sha256 } from '../../core/base/digest.ts'
import {
  averageColour,
  compressCoverPhoto,
  COVER_PHOTO_COMPRESSION,
  type CoverPhoto,
  fitLongSide,
  nearestCoverColourOf,
  photoIdOf,
} from '../../core/cover/photo.ts'
import { type ImageHeader, orientedSize } from '../../core/images/header.ts'
import { PIXEL_LIMITS } from '../../core/images/limits.ts'
import {
  chooseTry,
  coverImageBudget,
  type EncodePlan,
  type ImageKind,
  imagePlan,
  imageTryKey,
  PHOTO_BUDGET,
} from '../../core/images/plans.ts'
import type { StoredImage } from '../../core/images/stored.ts'
import { type Drawable, ImageCodec, ImageImportError, type Surface } from './codec.ts'

export interface ImportRequest {
  readonly kind: ImageKind
  /** Bytes of the stored pictures that count against the budget of this kind. */
  readonly used: number
}

export interface ImportedImage extends StoredImage {
  readonly ok: true
  /** From the digest of its bytes: the same picture is stored once. */
  readonly id: string
  /**
   * Length of the encoded picture itself; `b64` is about a third longer.
   */
  readonly bytes: number
  readonly avg: readonly [red: number, green: number, blue: number]
  readonly alpha: boolean
}

export interface ClassicPhoto {
  readonly ok: true
  readonly photo: CoverPhoto
  /** The cover colour that goes with it. */
  readonly cover: number
  readonly bytes: number
}

export interface ImportFailure<Reason = 'format' | 'tooBig' | 'budget'> {
  readonly ok: false
  readonly reason: Reason
}

/**
 * `const` keeps the literal: `refusal('tooBig')` is an `ImportFailure<'tooBig'>` and not one of
 * any string.
 */
export const refusal = <const Reason>(reason: Reason): ImportFailure<Reason> => ({ ok: false, reason })

const PAPER = '#FCFBF7'
const WHITE = '#FFFFFF'
const SMALL_PNG_SIDES = [556, 461, 383, 318]
/**
 * The probe has 64 * 64 = 4096 pixels, so at least 41 of them must have an alpha below 250 before
 * a picture counts as see-through.
 */
const ALPHA_PROBE = { side: 64, below: 250, share: 0.01 }

export async function shrinkImage(
  file: Blob,
  header: ImageHeader | null,
  { kind, used }: ImportRequest,
  codec = ImageCodec,
): Promise<ImportedImage | ImportFailure> {
  const side = kind === 'diary' ? PHOTO_BUDGET.photo.long : coverImageBudget[kind].long
  const picture = await decodeFor(side, file, header, codec)
  if ('reason' in picture) return picture
  try {
    // Only a layer can stay see-through. Without a header the pixels decide; a header that denies
    // alpha saves the probe.
    const seeThrough = kind === 'layer' && (header?.alpha ?? true) && alphaShare(codec, picture) > ALPHA_PROBE.share
    // A see-through layer gets a second, opaque round when the first finds nothing small enough. A
    // refused plan ends the import at once, in either round.
    for (const alpha of seeThrough ? [true, false] : [false]) {
      const plan = imagePlan(kind, used, alpha)
      if ('refused' in plan) return refusal(plan.refused)
      // Only the see-through round has this second climb, with smaller sides; the opaque one goes
      // straight to `continue`.
      const made =
        (await climb(plan, picture, codec)) ?? (alpha && (await climb(smaller(plan, picture), picture, codec)))
      if (!made) continue
      const { bytes, w, h } = made
      const id = hex(sha256(bytes)).slice(0, kind === 'bg' ? 32 : 27)
      const avg = averageOf(codec, picture)
      return { ok: true, id, mime: plan.mime, w, h, b64: base64Of(bytes), bytes: bytes.length, avg, alpha }
    }
    return refusal('tooBig')
  } finally {
    // Runs on every way out, also after a refusal or an error. Whatever draws from the picture, as
    // `averageOf` does, has to come before.
    picture.close()
  }
}

/** The one photo of a standard cover. */
export async function shrinkClassicPhoto(
  file: Blob,
  codec = ImageCodec,
): Promise<ClassicPhoto | ImportFailure<'tooBig'>> {
  const picture = await codec.decode(file, null, null)
  try {
    const { mime, longSide } = COVER_PHOTO_COMPRESSION
    const size = fitLongSide(picture.width, picture.height, longSide)
    const surface = codec.draw(picture, size, WHITE)
    // The surface is drawn once and encoded again for each quality that is asked for.
    const made = await compressCoverPhoto((quality) => surface.encode(mime, quality))
    if (!made.ok) return made
    const photo = { id: photoIdOf(made.bytes), mime, ...size, b64: base64Of(made.bytes) }
    return { ok: true, photo, cover: nearestCoverColourOf(averageOf(codec, picture)), bytes: made.bytes.length }
  } finally {
    picture.close()
  }
}

export function alphaShare(codec: ImageCodec, picture: Drawable): number {
  const { side, below } = ALPHA_PROBE
  const pixels = codec.draw(picture, { w: side, h: side }, null).pixels()
  // Four values make a pixel and the fourth is its alpha. If 1024 of the 4096 pixels are
  // see-through, the answer is 0.25.
  return pixels.filter((value, at) => at % 4 === 3 && value < below).length / side ** 2
}

/** Twice the wanted side leaves enough for a smooth result. */
async function decodeFor(side: number, file: Blob, header: ImageHeader | null, codec: ImageCodec) {
  const { w, h } = header ? orientedSize(header) : { w: 0, h: 0 }
  // Without a header both sides are 0 and nothing is shrunk here. For a wanted side of 1000, a
  // picture of 5000 by 3000 stays below the pixel limit but is longer than 4000, so it is fitted
  // to 2000.
  const target = w * h > PIXEL_LIMITS.shrink || Math.max(w, h) > 4 * side ? fitLongSide(w, h, 2 * side) : null
  try {
    return await codec.decode(file, target, header)
  } catch (error) {
    if (error instanceof ImageImportError) return refusal('tooBig')
    // Without a target the second attempt below would be the very same call.
    if (!target) return refusal('format')
    // A shrinking decode that failed is repeated at full size only up to this limit: 30 million
    // pixels are tried again, 60 million are refused.
    if (w * h > PIXEL_LIMITS.retry) return refusal('tooBig')
    return codec.decode(file, null, header).catch(() => refusal('format'))
  }
}

/** Null when no try is within the plan's hard limit. */
async function climb(plan: EncodePlan, picture: Drawable, codec: ImageCodec) {
  const surfaces = new Map<number, Surface>()
  const encoded = new Map<string, Uint8Array>()
  const sizeAt = (long: number) => fitLongSide(picture.width, picture.height, long)
  for (const one of plan.tries) {
    // Tries of the same length share one surface, and the first of them settles its background:
    // paper if it has a quality, none if it has not.
    if (!surfaces.has(one.long)) surfaces.set(one.long, codec.draw(picture, sizeAt(one.long), one.q ? PAPER : null))
    const bytes = await surfaces.get(one.long)!.encode(plan.mime, one.q)
    encoded.set(imageTryKey(one), bytes)
    // The order of the tries matters: the first one within the target ends the climb, and
    // `chooseTry` sees only the sizes reached so far.
    if (bytes.length <= plan.target) break
  }
  const chosen = chooseTry(plan, Object.fromEntries([...encoded].map(([key, bytes]) => [key, bytes.length])))
  return 'refused' in chosen ? null : { bytes: encoded.get(imageTryKey(chosen))!, ...sizeAt(chosen.long) }
}

/** A cut-out picture rather gets small than loses its shape. */
function smaller(plan: EncodePlan, { width, height }: Drawable): EncodePlan {
  // Never enlarges: a picture of 400 is tried at 383 and 318, one of 300 not at all. With the hard
  // limit as target, the climb stops at the first size that is allowed.
  const sides = SMALL_PNG_SIDES.filter((side) => side < Math.max(width, height))
  return { ...plan, target: plan.hard, tries: sides.map((long) => ({ long, q: null })) }
}

/**
 * Clear parts count as white, since the 256 pixels are drawn on it.
 */
const averageOf = (codec: ImageCodec, picture: Drawable) =>
  averageColour(codec.draw(picture, { w: 16, h: 16 }, WHITE).pixels())

// A photo of the diary as it is stored, and what it may be.
import { isRecord } from '../base/json.ts'
import { clamp } from '../base/numbers.ts'
import { cutCharacters } from '../base/text.ts'
import { isWhole } from '../records/reading.ts'
import type { PageKey } from '../records/types.ts'

export const PHOTO_LIMITS = {
  perPage: 4,
  w: [160, 1171],
  h: [60, 1752],
  /** Degrees; a tilt within `snapR` lies level. */
  r: [-15, 15],
  snapR: 1.5,
  cap: 24,
  /** The longer side of a new photo's window. */
  defaultWindowLong: 480,
} as const

/** The first tone is the usual one, and is not stored. */
export const FRAME_TONES = {
  basic: [],
  print: ['white', 'cream', 'black'],
  frame: ['wood', 'brass', 'black', 'white'],
  instant: ['white', 'cream', 'black'],
  ticket: ['cream', 'mint', 'pink', 'sky'],
} as const

export type PhotoFrame = keyof typeof FRAME_TONES
export type FrameTone = (typeof FRAME_TONES)[PhotoFrame][number]

export const DIARY_PHOTO_FRAMES = Object.keys(FRAME_TONES) as readonly PhotoFrame[]
export const isPhotoFrame = (value: unknown): value is PhotoFrame => DIARY_PHOTO_FRAMES.includes(value as PhotoFrame)
export const tonesOf = (frame: PhotoFrame): readonly FrameTone[] => FRAME_TONES[frame]

/** The tone that shows. */
export function toneIn(frame: PhotoFrame, tone: unknown): FrameTone | null {
  return tonesOf(frame).find((known) => known === tone) ?? tonesOf(frame)[0] ?? null
}

/** The tone that is stored. */
export function storedTone(frame: PhotoFrame, tone: unknown): FrameTone | null {
  return tonesOf(frame).find((known, at) => at > 0 && known === tone) ?? null
}

export const CROP_ASPECTS = ['free', 'orig', '1:1', '4:3', '3:4', '16:9', '9:16'] as const
export type CropAspect = (typeof CROP_ASPECTS)[number]
export const isCropAspect = (value: unknown): value is CropAspect => CROP_ASPECTS.includes(value as CropAspect)

/** Tenths of a degree, to either side. */
export const MOST_STRAIGHTENING = 450

/** Centre and size count in ten-thousandths of the turned picture's longer side. */
export interface PhotoCrop {
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  /** Quarter turns to the right. */
  readonly q: number
  /** 1 when it is mirrored after the turns. */
  readonly f: number
  /** Straightening, in tenths of a degree. */
  readonly a: number
  readonly ar: CropAspect
}

/** The whole frame in page units: its centre, its size, and its tilt in degrees. */
export type PhotoBox = Readonly<Record<'x' | 'y' | 'w' | 'h' | 'r', number>>

export interface DiaryPhoto extends PhotoBox {
  readonly at: PageKey
  readonly part: 1 | 2
  /** The id of its picture. */
  readonly img: string
  readonly cr: PhotoCrop | null
  readonly fr: PhotoFrame
  readonly tone: FrameTone | null
  /** Only the instant frame shows it. The words stay for whoever comes back to that one. */
  readonly cap: string
  readonly z: number
  readonly t: string
}

export const isPhotoImageId = (id: unknown): id is string => typeof id === 'string' && /^[0-9a-f]{27}$/.test(id)
export const photoCaption = (text: string) => cutCharacters(text.replace(/[\r\n]+/g, ' '), PHOTO_LIMITS.cap)

export function parseDiaryPhoto(record: unknown): DiaryPhoto | null {
  if (!isRecord(record) || record.k === 'keep' || !isRecord(record.loc)) return null
  const { w, h, r, img, cap, z, t } = record
  const { at, pg, x, y } = record.loc
  if (typeof at !== 'string' || !/^i:./.test(at) || (pg !== 'i' && pg !== 'i2')) return null
  if (!isWhole(x) || !isWhole(y) || !isSide(w) || !isSide(h) || !isPhotoImageId(img)) return null
  const fr = isPhotoFrame(record.fr) ? record.fr : 'basic'
  return {
    at,
    part: pg === 'i2' ? 2 : 1,
    x,
    y,
    w: clamp(w, ...PHOTO_LIMITS.w),
    h: clamp(h, ...PHOTO_LIMITS.h),
    r: isWhole(r) ? clamp(r, ...PHOTO_LIMITS.r) : 0,
    img,
    cr: readCrop(record.cr),
    fr,
    tone: toneIn(fr, record.ft),
    cap: typeof cap === 'string' ? photoCaption(cap) : '',
    z: isWhole(z) ? z : 0,
    t: typeof t === 'string' ? t : '',
  }
}

export const quarterTurns = (q: number): number => ((q % 4) + 4) % 4

export const isSide = (value: unknown): value is number => isWhole(value) && value > 0

function readCrop(crop: unknown): PhotoCrop | null {
  if (!isRecord(crop)) return null
  const { x, y, w, h, q, f, a, ar } = crop
  if (!isWhole(x) || !isWhole(y) || !isSide(w) || !isSide(h)) return null
  return {
    x,
    y,
    w,
    h,
    q: isWhole(q) ? quarterTurns(q) : 0,
    f: f === 1 ? 1 : 0,
    a: isWhole(a) ? clamp(a, -MOST_STRAIGHTENING, MOST_STRAIGHTENING) : 0,
    ar: isCropAspect(ar) ? ar : 'free',
  }
}

// Where a photo may lie on its page, and how large. All in units of the page.
import { clamp } from '../base/numbers.ts'
import type { Point } from '../base/rect.ts'
import { roundHalfAway } from '../base/text.ts'
import type { DiaryBounds } from '../diary/layout.ts'
import { rotatedBounds } from '../diary/rows.ts'
import { rotatedExtent } from './crop.ts'
import { frameGeometry, photoFrameFit } from './frames.ts'
import { PHOTO_LIMITS, type PhotoBox, type PhotoFrame } from './record.ts'

export const boxOf = ({ x, y, w, h, r }: PhotoBox): PhotoBox => ({ x, y, w, h, r })

export function snapPhotoRotation(degrees: number): number {
  return Math.abs(degrees) <= PHOTO_LIMITS.snapR ? 0 : clamp(roundHalfAway(degrees), ...PHOTO_LIMITS.r)
}

export function resizePhotoKeepAspect(box: PhotoBox, width: number): PhotoBox {
  const w = clamp(roundHalfAway(width), ...PHOTO_LIMITS.w)
  return { ...box, w, h: Math.max(PHOTO_LIMITS.h[0], roundHalfAway((box.h * w) / box.w)) }
}

/** Shrunk only when it must be, and moved no further than it must. */
export function clampPhotoToZone(box: PhotoBox, { x0, y0, x1, y1 }: DiaryBounds): PhotoBox {
  const reach = rotatedExtent(box.w, box.h, box.r * 10)
  const scale = Math.min(1, (x1 - x0) / (2 * reach.ex), (y1 - y0) / (2 * reach.ey))
  const side = (length: number, least: number) => Math.max(least, Math.floor(length * scale + 1e-9))
  // Anything smaller would be read as the smallest size, and then reach out of the zone.
  const [w, h] = [side(box.w, PHOTO_LIMITS.w[0]), side(box.h, PHOTO_LIMITS.h[0])]
  const { ex, ey } = rotatedExtent(w, h, box.r * 10)
  const centre = (at: number, from: number, to: number) => clamp(roundHalfAway(at), Math.ceil(from), Math.floor(to))
  return { x: centre(box.x, x0 + ex, x1 - ex), y: centre(box.y, y0 + ey, y1 - ey), w, h, r: box.r }
}

/** As wide as before, and as high as the frame asks for a window of that aspect. */
export function refitBox(box: PhotoBox, frame: PhotoFrame, aspect: number): PhotoBox {
  return { ...boxOf(box), h: clamp(frameGeometry(frame, box.w, aspect).hInt, ...PHOTO_LIMITS.h) }
}

/** Photos that are stuck at one place lie so far aside from each other. */
const PHOTO_STEP = 30

/** Further down and to the right with each step. */
function newPhotoBox(frame: PhotoFrame, aspect: number, zone: DiaryBounds, at: Point, steps: number): PhotoBox {
  const w = clamp(photoFrameFit(frame, aspect, PHOTO_LIMITS.defaultWindowLong), ...PHOTO_LIMITS.w)
  const step = PHOTO_STEP * steps
  return clampPhotoToZone(refitBox({ x: at.x + step, y: at.y + step, w, h: w, r: 0 }, frame, aspect), zone)
}

const hides = (box: PhotoBox, other: PhotoBox): boolean => {
  const [own, below] = [rotatedBounds(box), rotatedBounds(other)]
  return own.x0 <= below.x0 && own.y0 <= below.y0 && own.x1 >= below.x1 && own.y1 >= below.y1
}

export interface PhotoPlaces {
  readonly zone: DiaryBounds
  readonly textBoxes: readonly DiaryBounds[]
  /** The photos that lie there. */
  readonly there: readonly PhotoBox[]
}

/** Each new photo lies a little aside from those that would be hidden under it: below and to the right, or where the page ends there, the other way. */
export function placeForPhoto(frame: PhotoFrame, aspect: number, places: PhotoPlaces, at?: Point): PhotoBox {
  const { zone, textBoxes, there } = places
  const middle = { x: (zone.x0 + zone.x1) / 2, y: (zone.y0 + zone.y1) / 2 }
  const first = newPhotoBox(frame, aspect, zone, at ?? middle, 0)
  const steps = there.map((_, index) => index + 1)
  const boxes = [0, ...steps, ...steps.map((step) => -step)].map((step) =>
    avoidTextBoxes(newPhotoBox(frame, aspect, zone, first, step), textBoxes, zone),
  )
  const isFree = (box: PhotoBox) => there.every((each) => distance(box, each) >= PHOTO_STEP && !hides(box, each))
  return boxes.find(isFree) ?? boxes.at(-1)!
}

export function coversAny(box: PhotoBox, others: readonly DiaryBounds[]): boolean {
  const own = rotatedBounds(box)
  return others.some(({ x0, y0, x1, y1 }) => own.x0 < x1 && x0 < own.x1 && own.y0 < y1 && y0 < own.y1)
}

const AVOIDING_STEPS = Array.from({ length: 29 }, (_, step) => 40 * (step + 1))

/** Further down, else further up, else where it was. */
export function avoidTextBoxes(box: PhotoBox, textBoxes: readonly DiaryBounds[], zone: DiaryBounds): PhotoBox {
  const moves = [0, ...AVOIDING_STEPS, ...AVOIDING_STEPS.map((step) => -step)]
  const places = moves.map((down) => clampPhotoToZone({ ...box, y: box.y + down }, zone))
  return places.find((place) => !coversAny(place, textBoxes)) ?? box
}

// What a hand does to it

/** -1 or 1 across and down. */
export type Corner = readonly [across: number, down: number]

/** The opposite corner stays where it is. */
export function resizedByCorner(box: PhotoBox, [across, down]: Corner, from: Point, to: Point): PhotoBox {
  const [cos, sin] = [Math.cos((box.r * Math.PI) / 180), Math.sin((box.r * Math.PI) / 180)]
  const toCorner = ({ w, h }: PhotoBox) => ({
    x: (across * w * cos - down * h * sin) / 2,
    y: (across * w * sin + down * h * cos) / 2,
  })
  const anchor = { x: box.x - toCorner(box).x, y: box.y - toCorner(box).y }
  const sized = resizePhotoKeepAspect(box, (box.w * distance(anchor, to)) / Math.max(1, distance(anchor, from)))
  return { ...sized, x: anchor.x + toCorner(sized).x, y: anchor.y + toCorner(sized).y }
}

/** Its top looks towards the point. */
export const turnedTowards = (box: PhotoBox, { x, y }: Point): PhotoBox => ({
  ...box,
  r: snapPhotoRotation((Math.atan2(x - box.x, box.y - y) * 180) / Math.PI),
})

export function pinched(box: PhotoBox, from: readonly [Point, Point], to: readonly [Point, Point]): PhotoBox {
  const angle = ([a, b]: readonly [Point, Point]) => (Math.atan2(b.y - a.y, b.x - a.x) * 180) / Math.PI
  const turn = ((angle(to) - angle(from) + 540) % 360) - 180
  return {
    ...resizePhotoKeepAspect(box, (box.w * distance(...to)) / Math.max(1, distance(...from))),
    r: snapPhotoRotation(box.r + turn),
  }
}

export const distance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y)

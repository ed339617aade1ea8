// Where words fit on a free cover without lying on a photo or on other words.
import { insetRect, type Point, type Rect, rectBottom, rectRight, rectXYWH, type Size } from '../base/rect.ts'
import { rectsOverlap } from '../window/rects.ts'
import { boxBounds, type LayerBox } from './boxes.ts'
import type { PhotoLayer, TextLayer, TextStyle, TitleLayer } from './layer-records.ts'
import type { CoverModel } from './model.ts'
import { TEXT_SIZE, type TextCard } from './tables.ts'
import { ALIGN_SHARE, periodRoom, titleCardLayout } from './title-layout.ts'

export const TEXT_WIDTH = 640

const USUAL: Point = { x: 641, y: 1500 }
/** Between the head line and the lower edge. */
const PLACES = rectXYWH(71, 86, 1140, 1889)

/** What a line and its card take, in font sizes. */
const THICK = { none: 1.4, mark: 1.4, label: 1.85, tape: 1.75 } satisfies Record<TextCard, number>

function boundsOf(box: LayerBox): Rect {
  const { x0, y0, x1, y1 } = boxBounds(box)
  return rectXYWH(x0, y0, x1 - x0, y1 - y0)
}

/** A letter of a handwriting is about as wide as this in font sizes, so the card's size is known without measuring. */
const LETTER = 0.85

function textBounds({ text, box, fs, vt, card, al }: TextLayer): Rect {
  const lengths = text.split('\n').map((line) => Math.max(1, line.length) * (vt ? 1 : LETTER) * fs)
  const lines = lengths.reduce((sum, length) => sum + Math.ceil(length / box.w), 0)
  const long = Math.min(box.w, Math.max(...lengths)) + 0.8 * fs
  const thick = (1.28 * (lines - 1) + THICK[card]) * fs
  const aside = vt ? 0 : (box.w - long) * (ALIGN_SHARE[al] - 0.5)
  return boundsOf({ ...box, x: box.x + aside, w: vt ? thick : long, h: vt ? long : thick })
}

function titleBounds(title: TitleLayer): Rect[] {
  const { card, tag } = titleCardLayout(title)
  const { x, y, width, height } = card
  const turned = boundsOf({ x: x + width / 2, y: y + height / 2, w: width, h: height, r: title.r })
  return [turned, periodRoom(title), tag].filter((room) => room !== null)
}

/**
 * The usual place for a new text, or the nearest that is free. Where room is scarce its card may reach over the edge of a photo, and on
 * a cover full of photos it lies on one, but never on words.
 */
export function newTextPlace({ photos, texts, title }: CoverModel, style: Partial<TextStyle> = {}): Point {
  const { fs = TEXT_SIZE, card = 'none' } = style
  const words = [...texts.map(textBounds), ...(title.off ? [] : titleBounds(title))]
  const pictures = photos.map(({ box }) => boundsOf(box))
  const room = { width: TEXT_WIDTH, height: THICK[card] * fs }
  const over = ((THICK[card] - THICK.none) * fs) / 2
  const inner = pictures.map((picture) => insetRect(picture, over, 0, over, 0))
  return (
    nearestFree(room, [...pictures, ...words]) ??
    nearestFree(room, [...inner, ...words]) ??
    nearestFree({ ...room, width: 0.75 * TEXT_WIDTH }, [...inner, ...words]) ??
    nearestFree(room, words) ??
    USUAL
  )
}

const BAND_BELOW = 80
const PHOTO_GAP = 24

/** Where a new photo covers neither words nor another photo, as near to the middle as there is room; else where it covers no words. */
export function newPhotoPlace({ photos, texts, title }: CoverModel, size: Size): Point {
  const days = title.off ? null : periodRoom(title)
  const words = [
    ...texts.map(textBounds),
    ...(title.off ? [] : titleBounds(title)),
    // On a classic cover the days stand lower, beneath its band.
    ...(days ? [{ ...days, height: days.height + BAND_BELOW }] : []),
  ].map((room) => insetRect(room, -PHOTO_GAP, -PHOTO_GAP, -PHOTO_GAP, -PHOTO_GAP))
  const step = (photos.length % 8) * 40
  const usual = { x: 641 + step, y: 900 + step }
  const pictures = photos.map(({ box }) => boundsOf(box))
  const middles = pictures.map((each) =>
    insetRect(each, each.height / 3, each.width / 3, each.height / 3, each.width / 3),
  )
  return (
    nearestFree(size, [...pictures, ...words], usual) ??
    nearestFree(size, [...middles, ...words], usual) ??
    nearestFree(size, words, usual) ??
    usual
  )
}

function nearestFree({ width, height }: Size, taken: readonly Rect[], usual = USUAL): Point | null {
  let [best, nearest]: [Point | null, number] = [null, Infinity]
  const consider = (place: Point) => {
    const distance = Math.hypot(place.x - usual.x, place.y - usual.y)
    const room = rectXYWH(place.x - width / 2, place.y - height / 2, width, height)
    if (distance < nearest && !taken.some((other) => rectsOverlap(room, other))) [best, nearest] = [place, distance]
  }
  consider(usual)
  const [left, top] = [PLACES.x + width / 2, Math.ceil(PLACES.y + height / 2)]
  for (let y = top; y <= rectBottom(PLACES) - height / 2 && nearest; y += 4)
    for (let x = left; x <= rectRight(PLACES) - width / 2; x += 50) consider({ x, y })
  return best
}

/** Days that stand above a title low on the cover would be printed across what is there. */
export function daysCrossPhoto(title: TitleLayer, photos: readonly PhotoLayer[]): boolean {
  const days = periodRoom(title)
  if (!days || days.y > titleCardLayout(title).card.y) return false
  return photos.some(({ img, box }) => img !== null && rectsOverlap(days, boundsOf(box)))
}

// What lies below a word that is printed on a free cover: a photo, the picture of the background, or a plain colour.
import { type Rect, rectXYWH, type Size } from '../base/rect.ts'
import { coverBackgroundTone } from './backgrounds.ts'
import { boxHolds, fitPortrait } from './boxes.ts'
import { coverFrameGeometry } from './frames.ts'
import { type CoverImage, layerImageOf } from './images.ts'
import { cropWindow, type LayerCrop } from './layer-crop.ts'
import { backgroundImageOf, type CoverBook, readCoverModel } from './model.ts'

/** The part of a picture, in its pixels. */
export interface PicturePart {
  readonly image: CoverImage
  readonly part: Rect
}

/** `word` is a place on a page of that size. Null where nobody can tell. */
export function groundUnder(book: CoverBook, page: Size, word: Rect): PicturePart | string | null {
  const { photos, background, concept } = readCoverModel(book)
  const { s, dx, dy } = fitPortrait(page)
  const own = rectXYWH((word.x - dx) / s, (word.y - dy) / s, word.width / s, word.height / s)
  const ends = [own.x, own.x + own.width].flatMap((x) => [own.y, own.y + own.height].map((y) => ({ x, y })))
  const photo = photos.findLast(({ img, box }) => img && ends.every((end) => boxHolds(box, end)))
  const image = photo && layerImageOf(book, photo.img)
  if (photo && image) {
    const { photo: opening } = coverFrameGeometry(photo.fr, photo.box.w, photo.box.h)
    const { x, y, w, h } = photo.box
    const [left, top] = [own.x - (x - w / 2) - opening.x, own.y - (y - h / 2) - opening.y]
    return partOf(image, opening, photo.crop, { ...own, x: left, y: top })
  }
  const picture = background.kind === 'image' && backgroundImageOf(book)
  if (background.kind !== 'image' || !picture) return coverBackgroundTone(background, concept)
  return partOf(picture, { w: page.width, h: page.height }, background.crop, word)
}

function partOf(
  image: CoverImage,
  frame: Readonly<Record<'w' | 'h', number>>,
  crop: LayerCrop,
  word: Rect,
): PicturePart {
  const { x, y, s } = cropWindow(image, frame, crop)
  return { image, part: rectXYWH(x + word.x / s, y + word.y / s, word.width / s, word.height / s) }
}

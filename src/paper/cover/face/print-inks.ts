// The ink of words that are printed on a free cover: light where a picture is dark below them. Each picture is looked at once.
import { useLayoutEffect, useState } from 'react'
import { isDarkColor } from '../../../core/cover/colours.ts'
import type { CoverImage } from '../../../core/cover/images.ts'
import { averageColour } from '../../../core/cover/photo.ts'
import type { PicturePart } from '../../../core/cover/under-words.ts'
import { hexOf, PAPER_INK } from '../../../core/page/colours.ts'
import { holdPicturesFor } from '../../../ui/first-need.tsx'
import type { PrintInk } from '../cover-head.tsx'
import { imageSource } from './image-source.ts'

const SIDE = 64

/** The whole picture in so many pixels each way; null for one that cannot be decoded. */
const small = new WeakMap<CoverImage, ImageData | null>()
const looks = new WeakMap<CoverImage, Promise<void>>()

function lookAt(image: CoverImage): Promise<void> {
  if (!looks.has(image)) looks.set(image, shrink(image))
  return looks.get(image)!
}

async function shrink(image: CoverImage): Promise<void> {
  try {
    const picture = new Image()
    picture.src = await imageSource(image)
    await picture.decode()
    const surface = new OffscreenCanvas(SIDE, SIDE).getContext('2d', { willReadFrequently: true })!
    surface.drawImage(picture, 0, 0, SIDE, SIDE)
    small.set(image, surface.getImageData(0, 0, SIDE, SIDE))
  } catch (error) {
    small.set(image, null)
    console.warn('[cover] a picture could not be looked at', error)
  }
}

function toneOf({ image, part }: PicturePart): string | null {
  const pixels = small.get(image)
  if (!pixels) return null
  const cells = (start: number, length: number, side: number) => {
    const first = Math.min(SIDE - 1, Math.max(0, Math.floor((start / side) * SIDE)))
    return [first, Math.max(first + 1, Math.min(SIDE, Math.ceil(((start + length) / side) * SIDE)))] as const
  }
  const [left, right] = cells(part.x, part.width, image.w)
  const [top, bottom] = cells(part.y, part.height, image.h)
  const rows = Array.from({ length: bottom - top }, (_, row) => {
    const from = (top + row) * SIDE
    return [...pixels.data.subarray(4 * (from + left), 4 * (from + right))]
  })
  return hexOf(averageColour(rows.flat())).slice(1)
}

/** The ink for each ground. It is dark where nobody can tell, or not yet. */
export function usePrintInks(grounds: readonly (PicturePart | string | null)[]): PrintInk[] {
  const [, setSeen] = useState(0)
  const unseen = grounds.flatMap((ground) => (isPicture(ground) && !small.has(ground.image) ? ground.image : []))
  useLayoutEffect(() => {
    if (unseen.length) holdPicturesFor(Promise.all(unseen.map(lookAt)).then(() => setSeen((count) => count + 1)))
  })
  return grounds.map((ground) => ({
    fill: isDarkColor(isPicture(ground) ? toneOf(ground) : ground) ? PAPER_INK.paper : PAPER_INK.print,
    onPicture: isPicture(ground),
  }))
}

const isPicture = (ground: PicturePart | string | null): ground is PicturePart =>
  ground !== null && typeof ground === 'object'

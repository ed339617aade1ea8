// When the picture of a cover must be drawn again, and the strip of plain colour that its board's sides are taken from.
import { sha256Hex } from '../../core/base/digest.ts'
import { canonicalJson } from '../../core/base/json.ts'
import { coverDecorations } from '../../core/cover/design.ts'
import { extNames } from '../../core/records/ext-bag.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'

const PICTURES = /^(?:cimg-|coverPhoto)/

/**
 * Whatever changes the drawn cover has to go in here, or the key stays the same and cannot tell
 * the new look from the old. Of an item's text only the first 40 characters count.
 */
export function coverPictureKey({ id, name, cover, start, end }: BookEntry, data: Pick<PlannerData, 'ext'>): string {
  const ext = data.ext ?? {}
  const pictures = extNames(data, PICTURES)
  const items = coverDecorations(data).map((item) => [
    [item.id, item.kind, item.x, item.y, item.z, item.s, item.r, item.look, item.text.slice(0, 40)],
    [item.sz, item.fold, item.al ?? null, item.tsz ?? null, item.k, item.ink ?? null],
  ])
  // Absent values become null, and the photo names are sorted so that the order in which they were
  // added does not change the key.
  const design = [ext.cover ?? null, pictures, Object.keys(ext.photo ?? {}).sort(), items]
  return sha256Hex(canonicalJson([id, name, cover, start ?? null, end ?? null, ...design])).slice(0, 16)
}

/** Empties `picture`. */
export function drawCoverPicture(picture: HTMLCanvasElement, edge: string): HTMLCanvasElement {
  // A picture 640 wide gets a strip of 10 pixels, so the canvas is 650 wide; narrow pictures still
  // get 4.
  const strip = Math.max(4, Math.round(picture.width / 63))
  const canvas = Object.assign(document.createElement('canvas'), {
    width: picture.width + strip,
    height: picture.height,
  })
  const context = canvas.getContext('2d')
  if (context) {
    context.drawImage(picture, 0, 0)
    context.fillStyle = edge
    context.fillRect(picture.width, 0, strip, picture.height)
  }
  // Only after the copy: setting a canvas's size clears it.
  picture.width = picture.height = 0
  return canvas
}

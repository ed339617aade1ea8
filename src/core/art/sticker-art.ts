// A sticker as a drawing around (0, 0): the art of a pack, a catalog picture, or the dashed stand-in for one that is missing.
import { currentLanguage } from '../texts/translate.ts'
import { BASE_PACK } from './base-pack.ts'
import { catalogSticker } from './catalog-store.ts'
import { lookupPackItem, missingStickerName, packItemName } from './lookup.ts'
import { type ArtOp, missingFrame, packShapePaths, resolvePadColour } from './ops.ts'
import type { StickerLabel } from './pack.ts'
import { rectPath } from './path.ts'

export interface StickerDrawing {
  readonly known: boolean
  readonly w: number
  readonly h: number
  readonly ops: readonly ArtOp[]
  /** Written by the renderer, in the interface's font. */
  readonly label: StickerLabel | null
  readonly name: string
  /** To be drawn in the middle of the box, keeping its aspect. */
  readonly image?: string
}

export interface StickerAsk {
  /** The sticker's reference. */
  readonly k: unknown
  /** Its size in percent. */
  readonly s?: number
  readonly scale: number
  readonly accent?: string | null
}

export function stickerArtOps({ k, s = 100, scale, accent = null }: StickerAsk): StickerDrawing {
  const unit = (s / 100) * scale
  const item = lookupPackItem(k, 'sticker')
  if (!item?.size) {
    const published = catalogSticker(k)
    const [width, height] = published ? [published.w, published.h] : BASE_PACK.sticker.missing.size
    const [w, h] = [width * unit, height * unit]
    if (!published?.url) return placeholder(w, h, unit)
    return { known: true, w, h, ops: [], label: null, name: published.name[currentLanguage()], image: published.url }
  }

  const [w, h] = [item.size[0] * unit, item.size[1] * unit]
  const name = packItemName(item)
  const label = item.label && { ...item.label, s: name, size: Math.min(item.label.size, LABEL_ROOM / emsOf(name)) }
  return {
    known: true,
    w,
    h,
    ops: item.paths.flatMap((path) => packShapePaths(path, item, accent, unit, -w / 2, -h / 2)),
    label: label
      ? {
          ...label,
          x: label.x * unit - w / 2,
          y: label.y * unit - h / 2,
          size: label.size * unit,
          color: resolvePadColour(label.color, item, accent),
        }
      : null,
    name,
  }
}

/** Of the art's 200, beside its little picture. */
const LABEL_ROOM = 88

/** About how wide bold letters are: Korean ones as wide as high, Latin ones a little more than half. */
const emsOf = (name: string) => [...name].reduce((ems, letter) => ems + (letter < '\u0250' ? 0.6 : 1), 0)

function placeholder(w: number, h: number, unit: number): StickerDrawing {
  const ops: ArtOp[] = [
    { op: 'fill', color: BASE_PACK.colors.missingBg, d: rectPath(-w / 2, -h / 2, w, h) },
    missingFrame(-w / 2, -h / 2, w, h, unit),
  ]
  return { known: false, w, h, ops, label: null, name: missingStickerName() }
}

// Every layer as a box that a hand can take, and the layer that a changed box makes of it.
import { type Point, rectCentre } from '../../../../core/base/rect.ts'
import {
  clampToCover,
  type Corner,
  type Edge,
  type LayerBox,
  normAngle,
  resizeByHandle,
  roundWithin,
  scaleBox,
  turnedBy,
} from '../../../../core/cover/boxes.ts'
import type { CoverLayer } from '../../../../core/cover/model.ts'
import type { TextLayer } from '../../../../core/cover/layer-records.ts'
import { coverLimits } from '../../../../core/cover/tables.ts'
import { titleCardLayout } from '../../../../core/cover/title-layout.ts'
import type { HandFontId } from '../../../../core/lettering/fonts.ts'
import { coverBoxOf } from '../../../pads/cover/cover-item.tsx'
import { padTextCardLayout } from '../../face/lettering.ts'

export function itemBox(layer: CoverLayer, hand: HandFontId): LayerBox {
  if (layer.kind === 'photo') return layer.box
  if (layer.kind === 'text') return padTextCardLayout(layer, hand).box
  const rect = layer.kind === 'title' ? titleCardLayout(layer).card : coverBoxOf(layer, layer)
  return { ...rectCentre(rect), w: rect.width, h: rect.height, r: layer.r }
}

/** The part of a text's box that its words take. */
export function writtenBox(layer: TextLayer, hand: HandFontId): LayerBox {
  const { box, cardRect } = padTextCardLayout(layer, hand)
  const middle = turnedBy({ x: cardRect.x + (cardRect.width - box.w) / 2, y: 0 }, box.r)
  return { ...box, x: box.x + middle.x, y: box.y + middle.y, w: cardRect.width }
}

/** With its centre at a point, at an angle, and larger by a factor as far as its limits let it. Pads only move. */
export function posed(layer: CoverLayer, centre: Point, angle: number, factor = 1): CoverLayer {
  const [at, r] = [clampToCover(centre), normAngle(angle)]
  switch (layer.kind) {
    case 'photo':
      return { ...layer, box: { ...scaleBox(layer.box, factor), ...at, r } }
    case 'text': {
      const fs = roundWithin(layer.fs * factor, coverLimits.fs)
      return { ...layer, fs, box: { ...at, r, w: roundWithin((layer.box.w * fs) / layer.fs, coverLimits.box) } }
    }
    case 'title':
      return { ...layer, xy: at, r, size: roundWithin(layer.size * factor, coverLimits.titleSize) }
    case 'deco':
      return { ...layer, ...at, r, s: roundWithin(layer.s * factor, coverLimits.stickerScale) }
    case 'pad': {
      const { width, height } = coverBoxOf(layer, layer)
      return { ...layer, x: at.x - width / 2, y: at.y - height / 2 }
    }
  }
}

/** `box` is the layer's own. Only a photo can give up its ratio at a corner; title and stickers grow about their centre. */
export function resized(
  layer: CoverLayer,
  box: LayerBox,
  handle: Corner | Edge,
  pointer: Point,
  freely: boolean,
): CoverLayer {
  const next = resizeByHandle(box, handle, pointer, !freely || layer.kind !== 'photo')
  if (layer.kind === 'photo') return { ...layer, box: next }
  if (layer.kind !== 'text') return posed(layer, box, box.r, next.w / box.w)
  if (handle.length === 2) return posed(layer, next, box.r, next.w / box.w)
  return {
    ...layer,
    box: { x: next.x, y: next.y, r: box.r, w: roundWithin(layer.box.w + next.w - box.w, coverLimits.box) },
  }
}

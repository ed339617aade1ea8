// Where the desktop cannot shine through a window, the window is cut to what it draws. These are the outlines.
import type { ArtOp } from '../../core/art/ops.ts'
import { padArtwork } from '../../core/art/pad-art.ts'
import { rectPath } from '../../core/art/path.ts'
import type { Rect } from '../../core/base/rect.ts'
import { PAD_SIDE, type PadSize } from '../../core/pads/geometry.ts'
import { cardRegion } from '../../core/window/region.ts'
import { paintArtOps } from '../../paper/pads/art/painter.ts'

export interface PadShape {
  readonly look: string | null
  readonly sz: PadSize
  readonly s: number
  readonly fold: boolean
  /** Degrees about its middle. */
  readonly tilt: number
  /** How far the outline stands off the drawing. */
  readonly edge: number
}

export interface PadOutline {
  /** From the pad's corner. */
  readonly parts: readonly Rect[]
  readonly path: string
}

const MARGIN = 24
const MOST_KEPT = 400
const kept = new Map<string, PadOutline>()

export function padOutline(shape: PadShape): PadOutline {
  const key = JSON.stringify(shape)
  if (!kept.has(key)) {
    if (kept.size >= MOST_KEPT) kept.clear()
    const parts = traced(shape)
    kept.set(key, {
      parts,
      path: parts.map(({ x, y, width, height }) => `M${x} ${y}h${width}v${height}h${-width}z`).join(''),
    })
  }
  return kept.get(key)!
}

function traced({ look, sz, s, fold, tilt, edge }: PadShape): Rect[] {
  const { w, h, rise, ops } = padArtwork({ look, sz, k: s / PAD_SIDE[sz], fold })
  const top = Math.ceil(rise) + MARGIN
  const [width, height] = [Math.ceil(w) + 2 * MARGIN, Math.ceil(h) + top + MARGIN]
  const surface = () => new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  const drawing = surface()
  drawing.translate(MARGIN + w / 2, top + h / 2)
  drawing.rotate((tilt * Math.PI) / 180)
  // A picture may not have loaded yet.
  const asPaper = (op: ArtOp): ArtOp =>
    op.op === 'image' ? { op: 'fill', color: 'FFFFFF', d: rectPath(op.x, op.y, op.w, op.h) } : op
  paintArtOps(drawing, ops.map(asPaper), -w / 2, -h / 2)
  const grown = surface()
  for (const [dx, dy] of [
    [-1, 0],
    [1, 0],
    [0, -1],
    [0, 1],
    [0, 0],
  ] as const)
    grown.drawImage(drawing.canvas, dx * edge, dy * edge)

  const { data } = grown.getImageData(0, 0, width, height)
  const isDrawn = (x: number, y: number) => x < width && data[(y * width + x) * 4 + 3]! > 127
  const parts: { x: number; y: number; width: number; height: number }[] = []
  let above: typeof parts = []
  for (let y = 0; y < height; y++) {
    const row: typeof parts = []
    for (let x = 0; x < width; x++) {
      if (!isDrawn(x, y)) continue
      const from = x
      while (isDrawn(x, y)) x++
      const run = { x: from - MARGIN, y: y - top, width: x - from, height: 1 }
      const same = above.find((part) => part.x === run.x && part.width === run.width)
      if (same) same.height++
      else parts.push(run)
      row.push(same ?? run)
    }
    above = row
  }
  return parts
}

/** By the element of a pad. */
export const drawnOutlines = new WeakMap<Element, PadOutline>()

/** All that is drawn just now: pads by their own outline, anything else as a card with round corners. */
function windowOutline(): Rect[] {
  return [...document.querySelectorAll<HTMLElement>('[data-cut], .qm-menu')].flatMap((element) => {
    const own = drawnOutlines.get(element)
    if (!own) {
      const { left, top, right, bottom } = element.getBoundingClientRect()
      const [x, y] = [Math.round(left), Math.round(top)]
      const card = { x, y, width: Math.round(right) - x, height: Math.round(bottom) - y }
      return cardRegion(card, Number.parseFloat(getComputedStyle(element).borderTopLeftRadius) || 0)
    }
    const { offsetLeft, offsetTop, dataset } = element
    const until = Number(dataset.cut || Infinity)
    return own.parts.flatMap((part) => {
      const x = part.x + offsetLeft
      return x < until ? { ...part, x, y: part.y + offsetTop, width: Math.min(part.width, until - x) } : []
    })
  })
}

/** Sends the outline when it has changed: once for each frame, and on for as long as something flies. */
export function watchOutline(send: (parts: Rect[]) => void): () => void {
  let sent = '[]'
  let frame = 0
  const look = () => {
    frame = 0
    const parts = windowOutline()
    const text = JSON.stringify(parts)
    if (text !== sent) send(parts)
    sent = text
    if (document.getAnimations().length > 0) soon()
  }
  const soon = () => void (frame ||= requestAnimationFrame(look))
  const changes = new MutationObserver(soon)
  changes.observe(document.body, { subtree: true, childList: true, attributes: true })
  soon()
  return () => {
    changes.disconnect()
    cancelAnimationFrame(frame)
  }
}

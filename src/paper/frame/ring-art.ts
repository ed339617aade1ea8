// The binding as vector art, for pictures of pages and for pages that lie flat on a touch screen.

import { twoDecimals } from '../../core/base/numbers.ts'
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import {
  RING_HOLES,
  RING_STYLE,
  RINGS_INSIDE,
  RINGS_OUTSIDE,
  ringWirePaths,
  type WirePaths,
} from '../../core/page/rings.ts'
import { bindingEdgeOf, PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'

/** Room around the art for its shadow. */
const MARGIN = 8

const pathsByKind = new Map<PageKind, readonly WirePaths[]>()

/** Two wires for each hole, in the order of the holes. */
export function ringPathsOf(kind: PageKind): readonly WirePaths[] {
  const paths =
    pathsByKind.get(kind) ??
    RING_HOLES.holes(kind)
      .flatMap((hole) => [ringWirePaths(kind, hole, -1), ringWirePaths(kind, hole, 1)])
      .map(({ back, front, highlight }) => ({ back: short(back), front: short(front), highlight: short(highlight) }))
  pathsByKind.set(kind, paths)
  return paths
}

/** A whole document for a binding of `length` units shown at the scale `u`; its shadow is equally soft on screen at every scale. */
export function ringStripSvg(kind: PageKind, length: number, u: number): { doc: string; viewBox: Rect } {
  const viewBox = grown(boxOf(kind, length))
  return { doc: documentOf(wires(kind, 'strip', Math.min(6, 0.8 / Math.max(0.1, u))), viewBox), viewBox }
}

/** A fragment in the units of the page. `idPrefix` keeps the filters of several pictures in one document apart. */
export function ringBindingSvg(kind: PageKind, idPrefix = 'rings'): { svg: string; box: Rect } {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  return { svg: wires(kind, idPrefix, 1.1), box: boxOf(kind, isLeading(kind) ? height : width) }
}

export function ringBindingDataUrl(kind: PageKind): { src: string; box: Rect } {
  const art = ringBindingSvg(kind, `ph-rings-${kind}`)
  const box = grown(art.box)
  return { src: svgDataUrl(documentOf(art.svg, box)), box }
}

export const ringShadowFilter = (size: number): string =>
  `drop-shadow(${twoDecimals(0.03 * size)}px ${twoDecimals(0.06 * size)}px ${twoDecimals(0.05 * size)}px rgba(30, 24, 20, 0.38))`

export const svgDataUrl = (doc: string): string => `data:image/svg+xml;charset=utf-8,${encodeURIComponent(doc)}`

/** No wire touches another, so each layer of all wires is one path. */
function wires(kind: PageKind, idPrefix: string, blur: number): string {
  const { wire, dark, mid, light, shadowAlpha } = RING_STYLE
  const shadow = isLeading(kind) ? RING_STYLE.shadowLeading : RING_STYLE.shadowTop
  const layer = (part: keyof WirePaths, colour: string, share: number, opacity = 1, more = '') => {
    const data = ringPathsOf(kind).map((paths) => paths[part])
    return `<path d="${data.join('')}" stroke="${colour}" stroke-width="${twoDecimals(share * wire)}" opacity="${opacity}"${more}/>`
  }
  return [
    `<filter id="${idPrefix}-blur" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="${twoDecimals(blur)}"/></filter>`,
    '<g fill="none" stroke-linecap="round">',
    layer(
      'front',
      '#000',
      1,
      shadowAlpha,
      ` transform="translate(${shadow.x} ${shadow.y})" filter="url(#${idPrefix}-blur)"`,
    ),
    layer('back', dark, 1),
    layer('back', mid, 0.45, 0.9),
    layer('front', dark, 1),
    layer('front', mid, 0.7),
    layer('highlight', light, 0.28, 0.9),
    '</g>',
  ].join('')
}

function boxOf(kind: PageKind, length: number): Rect {
  const across = RINGS_OUTSIDE + RINGS_INSIDE
  return isLeading(kind) ? rectXYWH(-RINGS_OUTSIDE, 0, across, length) : rectXYWH(0, -RINGS_OUTSIDE, length, across)
}

const documentOf = (art: string, { x, y, width, height }: Rect) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${x} ${y} ${width} ${height}" preserveAspectRatio="none">${art}</svg>`

const grown = ({ x, y, width, height }: Rect) =>
  rectXYWH(x - MARGIN, y - MARGIN, width + 2 * MARGIN, height + 2 * MARGIN)
const isLeading = (kind: PageKind) => bindingEdgeOf(kind) === 'leading'
const short = (path: string) => path.replace(/\d+\.\d{3,}/g, (digits) => String(twoDecimals(Number(digits))))

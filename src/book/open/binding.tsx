// The punched edge of the desktop's two pages. It is markup in design units, since a picture of the page needs the very same.

import { memo, useId } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { COIL_GEOMETRY } from '../../core/page/coil.ts'
import type { PageSide } from '../../core/page/rings.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import type { BookBinding } from './book-stage.ts'

const { width: W, height: H } = PAGE_DESIGN_SIZE.daily
const FOLD_WIDTH = 64

/** Names of gradients count for the whole document, and a hidden page's are not drawn: each page has its own by `suffix`. */
export function bindingHolesSvg(side: PageSide, { centers, hole }: BookBinding, suffix = ''): string {
  const id = `qm-bind-${side}${suffix}`
  const radius = 0.42 * Math.min(hole.width, hole.height)
  const x = COIL_GEOMETRY.holeInset - hole.width / 2
  const holes = centers.map((centre) => {
    const [top, lit] = [centre - hole.height / 2, centre + hole.height / 2 - 0.9]
    return (
      `<rect x="${x}" y="${top}" width="${hole.width}" height="${hole.height}" rx="${radius}" fill="url(#${id}-hole)" ` +
      `stroke="#000" stroke-opacity="0.22" stroke-width="0.8"/>` +
      `<path d="M${x + 0.8 * radius} ${lit}h${hole.width - 1.6 * radius}" stroke="#fff" stroke-opacity="0.5" ` +
      `stroke-width="1.2" stroke-linecap="round"/>`
    )
  })
  return (
    `<defs><linearGradient id="${id}-fold"><stop stop-opacity="0.11"/><stop offset="0.3" stop-opacity="0.045"/>` +
    `<stop offset="1" stop-opacity="0"/></linearGradient>` +
    `<linearGradient id="${id}-hole" x2="0" y2="1"><stop stop-color="#26282C"/><stop offset="1" stop-color="#4A4D53"/>` +
    `</linearGradient></defs>` +
    `<g${side === 'verso' ? ` transform="matrix(-1 0 0 1 ${W} 0)"` : ''}>` +
    `<rect width="${FOLD_WIDTH}" height="${H}" fill="url(#${id}-fold)"/>` +
    `<path d="M10 0.55H0.55V${H - 0.55}H10" fill="none" stroke="#000" stroke-opacity="0.14" stroke-width="1.1"/>` +
    `${holes.join('')}</g>`
  )
}

export const LeafBinding = memo(function LeafBinding(props: { side: PageSide; rect: Rect; binding: BookBinding }) {
  const suffix = useId()
  return (
    <svg
      className="tb-leaf-binding"
      viewBox={`0 0 ${W} ${H}`}
      preserveAspectRatio="none"
      style={rectStyle(props.rect)}
      aria-hidden
      dangerouslySetInnerHTML={{ __html: bindingHolesSvg(props.side, props.binding, suffix) }}
    />
  )
})

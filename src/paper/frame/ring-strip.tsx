// The vector rings as images: beside a page on screen, and over a picture of a page.

import { type CSSProperties, useMemo } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { bindingEdgeOf } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { rectStyle } from './page-drawing.tsx'
import { ringBindingDataUrl, ringShadowFilter, ringStripSvg, svgDataUrl } from './ring-art.ts'

/** The size of the rings' shadow in units of the page. */
const SHADOW_SIZE = 2000 / 21

/** Along the bound edge of a page that lies at `rect` of the window, at `u` pixels for each unit. */
export function RingStrip({ kind, rect, u }: { kind: PageKind; rect: Rect; u: number }) {
  const length = (bindingEdgeOf(kind) === 'leading' ? rect.height : rect.width) / u
  const art = useMemo(() => {
    const { doc, viewBox } = ringStripSvg(kind, length, u)
    return { src: svgDataUrl(doc), ...viewBox }
  }, [kind, length, u])
  if (!(u > 0)) return null
  const place = { left: rect.x + art.x * u, top: rect.y + art.y * u, width: art.width * u, height: art.height * u }
  return (
    <RingImage
      className="tb-rings"
      src={art.src}
      style={{ position: 'fixed', ...place, zIndex: 6, filter: ringShadowFilter(u * SHADOW_SIZE) }}
    />
  )
}

/** Stands inside a page, in its units. */
export function PagePictureRings({ kind }: { kind: PageKind }) {
  const { src, box } = useMemo(() => ringBindingDataUrl(kind), [kind])
  if (kind === 'monthly') return null
  return <RingImage src={src} style={{ ...rectStyle(box), zIndex: 5, filter: ringShadowFilter(SHADOW_SIZE) }} />
}

const RingImage = ({ style, ...rest }: { src: string; className?: string; style: CSSProperties }) => (
  <img
    {...rest}
    alt=""
    aria-hidden
    draggable={false}
    data-qm-rings=""
    style={{ maxWidth: 'none', pointerEvents: 'none', ...style }}
  />
)

// The part of the binding that hangs over the edge of the paper. The host keeps this window beside the page.
import { useEffect, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { RingsLayout } from '../../bridge/records.ts'
import { ringSideOf } from '../../core/page/rings.ts'
import { MORPH_TIMINGS } from '../../core/window/motion.ts'
import { useWindowRoom } from '../../paper/frame/page-frame.tsx'
import { BindingRings } from '../../paper/frame/rings.tsx'

export function RingsWindowView() {
  const [layout, setLayout] = useState<RingsLayout | null>(null)
  const { width, height } = useWindowRoom()
  // The listener is set up once. What onLayout returns serves as the effect's cleanup, and a
  // bridge without rings leaves the layout null, so nothing is ever drawn.
  useEffect(() => {
    document.title = 'Quillmoor'
    document.documentElement.style.background = 'transparent'
    return getBridge().rings?.onLayout(setLayout)
  }, [])
  // This must stay below the hooks, which React needs to run in the same order on every render.
  if (!layout) return null

  const { kind, u, outside, along = 0, visible, clip } = layout
  // The inset values run top, right, bottom, left. With a clip of 12, rings on the left side give
  // "0 0 0 12px" and lose 12 pixels at the left edge; otherwise the cut is at the top. Hidden
  // rings stay mounted at opacity 0, so that they can fade out as well as in.
  const cut = ringSideOf(kind) === 'left' ? `0 0 0 ${clip}px` : `${clip}px 0 0 0`
  return (
    <BindingRings
      kind={kind}
      u={u}
      outside={outside}
      along={along}
      width={width}
      height={height}
      part="outside"
      style={{
        position: 'fixed',
        left: 0,
        top: 0,
        clipPath: clip > 0 ? `inset(${cut})` : undefined,
        opacity: visible ? 1 : 0,
        transition: visible
          ? `opacity ${MORPH_TIMINGS.ringsIn}ms ease-out`
          : `opacity ${MORPH_TIMINGS.ringsOut}ms ease-in`,
      }}
    />
  )
}

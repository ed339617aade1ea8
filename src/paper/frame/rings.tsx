// The binding as it is shown: the rings of a strip, and the strands that lie over the bound edge of a page.

import { memo, useLayoutEffect, useRef, useSyncExternalStore, type CSSProperties } from 'react'
import { ringStripWidths } from '../../core/page/rings.ts'
import { bindingEdgeOf, PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { drawBindingRings, type RingDrawing } from './draw-rings.ts'
import { usePaperView } from './page-context.ts'

interface BindingRingsProps extends RingDrawing {
  readonly width: number
  readonly height: number
  readonly style?: CSSProperties
}

/** A strip of rings in screen pixels, drawn at the resolution of the display. */
export const BindingRings = memo(function BindingRings(props: BindingRingsProps) {
  const { kind, u, outside, width, height, part = 'all', along = 0, style } = props
  const canvas = useRef<HTMLCanvasElement>(null)
  const ratio = usePixelRatio()
  const deviceWidth = Math.max(1, Math.round(width * ratio))
  const deviceHeight = Math.max(1, Math.round(height * ratio))

  useLayoutEffect(() => {
    const surface = canvas.current?.getContext('2d')
    if (!surface) return
    if (surface.canvas.width !== deviceWidth) surface.canvas.width = deviceWidth
    if (surface.canvas.height !== deviceHeight) surface.canvas.height = deviceHeight
    surface.clearRect(0, 0, deviceWidth, deviceHeight)
    drawBindingRings(surface, { kind, u, outside, part, along }, ratio)
  }, [kind, u, outside, deviceWidth, deviceHeight, part, along, ratio])

  // The strip is narrow: stretched to its own width, its pixels would carry the last ring of a long page far from its hole.
  const size = { width: deviceWidth / ratio, height: deviceHeight / ratio }
  return <canvas ref={canvas} style={{ ...size, pointerEvents: 'none', ...style }} />
})

/** The strands over a page whose scaled corner lies at (left, top). */
export function PaperStrands({ kind, u, left, top }: { kind: PageKind; u: number; left: number; top: number }) {
  const { strands } = usePaperView()
  const shared = useShared((view) => view.paperStrands)
  if (strands === 'off' || !(u > 0)) return null

  const page = PAGE_DESIGN_SIZE[kind]
  const { inside } = ringStripWidths(kind, page.width * u)
  const leading = bindingEdgeOf(kind) === 'leading'
  const shown = strands === 'always' || shared
  return (
    <BindingRings
      kind={kind}
      u={u}
      outside={0}
      width={leading ? inside : page.width * u}
      height={leading ? page.height * u : inside}
      part="paper"
      style={{
        position: 'absolute',
        left,
        top,
        opacity: shown ? 1 : 0,
        transition: strands === 'live' ? (shown ? 'opacity 220ms ease-out' : 'opacity 120ms ease-in') : undefined,
      }}
    />
  )
}

/** Device pixels for each screen pixel, also after the window moved to another display. */
export function usePixelRatio(): number {
  return useSyncExternalStore(watchPixelRatio, () => window.devicePixelRatio || 1)
}

function watchPixelRatio(changed: () => void): () => void {
  let stop = () => {}
  const watch = () => {
    const query = window.matchMedia(`(resolution: ${window.devicePixelRatio}dppx)`)
    const next = () => {
      stop()
      watch()
      changed()
    }
    query.addEventListener('change', next)
    stop = () => query.removeEventListener('change', next)
  }
  watch()
  return () => stop()
}

// The blank sheet under every page: paper colour, grain, the shade along the bound edge and the punched holes.

import { memo, type CSSProperties } from 'react'
import { insetRect } from '../../core/base/rect.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { RING_HOLES, ringHolesFor } from '../../core/page/rings.ts'
import { bindingEdgeOf, PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { usePageScale, usePaperView } from './page-context.ts'
import { grainTileSize, paperNoiseTexture } from './paper-noise.ts'

/**
 * Shared by the grain and the drawing of the holes. Both lie over the whole sheet, so without
 * `pointerEvents: 'none'` they would catch the presses meant for what is beneath them.
 */
const cover: CSSProperties = { position: 'absolute', inset: 0, pointerEvents: 'none' }

/** The grain over its parent. */
export function PaperGrain({ opacity, style }: { opacity: number; style?: CSSProperties }) {
  // The tile is counted in page units and shrinks or grows with the page. At a scale of 0.5 it is
  // 180 / 0.5 = 360 units, which the page's transform brings back to 180 screen pixels.
  const tile = grainTileSize(usePageScale())
  return (
    <div
      style={{
        ...cover,
        backgroundImage: `url(${paperNoiseTexture()})`,
        backgroundSize: `${tile}px ${tile}px`,
        opacity,
        ...style,
      }}
    />
  )
}

/**
 * Looked up by the bound edge and then by the side. The gradient is darkest where it starts, so
 * each direction has to lead away from the binding, and on a verso the binding is at the opposite
 * edge.
 */
const shadeFrom = {
  leading: { recto: 'to right', verso: 'to left' },
  top: { recto: 'to bottom', verso: 'to top' },
}
/** So much of the sheet has it. */
const SHADE = 0.05

/**
 * Both props are plain values, so `memo` spares the sheet when the page around it is drawn again
 * with new children. Changes of the view still reach the parts inside, which read it from their
 * context.
 */
export const PaperSheet = memo(function PaperSheet({ kind, printing = false }: { kind: PageKind; printing?: boolean }) {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  const sheet: CSSProperties = { position: 'absolute', left: 0, top: 0, width, height, pointerEvents: 'none' }
  // A printed sheet is plain white: it leaves out the grain, the shade and the holes together.
  if (printing) return <div style={{ ...sheet, background: '#fff' }} />
  return (
    <div style={{ ...sheet, background: PAPER_INK.paper }}>
      <PaperGrain opacity={0.5} />
      <BoundEdge kind={kind} />
    </div>
  )
})

/** What makes a page of any paper: the shade along the edge and the holes. */
export function BoundEdge({ kind }: { kind: PageKind }) {
  const { side } = usePaperView()
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  const edge = bindingEdgeOf(kind)
  // Start of the shaded strip as a share of the sheet. On a verso it is 1 - 0.05 = 0.95, so on a
  // sheet 1000 units wide the strip runs from 950 to 1000 and ends flush with the edge.
  const far = side === 'verso' ? 1 - SHADE : 0
  const shaded =
    edge === 'top'
      ? { top: far * height, width, height: SHADE * height }
      : { left: far * width, width: SHADE * width, height }
  return (
    <>
      <div
        style={{
          position: 'absolute',
          pointerEvents: 'none',
          ...shaded,
          background: `linear-gradient(${shadeFrom[edge][side]}, rgba(0,0,0,0.05), rgba(0,0,0,0))`,
        }}
      />
      <PaperHoles kind={kind} />
    </>
  )
}

/** With `halo` they are punched through something that covers the sheet. */
export function PaperHoles({ kind, halo = false }: { kind: PageKind; halo?: boolean }) {
  const { side, unpunched } = usePaperView()
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  return (
    <svg width={width} height={height} viewBox={`0 0 ${width} ${height}`} style={cover}>
      {(unpunched ? [] : ringHolesFor(kind, side)).map((hole, index) => (
        <g key={index}>
          {halo && <rect {...insetRect(hole, -2.5, -2.5, -2.5, -2.5)} rx={5} fill="rgba(252, 251, 247, 0.55)" />}
          <rect {...hole} rx={RING_HOLES.holeRadius} fill={RING_HOLES.holeFill} />
          <rect
            x={hole.x - 0.8}
            y={hole.y - 0.8}
            width={hole.width + 1.6}
            height={hole.height + 1.6}
            rx={3.5}
            fill="none"
            stroke={RING_HOLES.holeStroke}
            strokeWidth={1.2}
          />
        </g>
      ))}
    </svg>
  )
}

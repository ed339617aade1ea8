// What makes the open pages a book on a desk: its shadow, the edges of the leaves below them, and the rim of the covers.

import type { CSSProperties } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import type { PageSide } from '../../core/page/rings.ts'
import { stackEdgeCount } from '../../core/page-plan/leaves.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import type { BookAxis, OpenBookGeometry } from './leaf-turn.ts'
import { type BoundEdge, PaperDepth } from './paper-depth.tsx'

interface SideProps {
  readonly geo: OpenBookGeometry
  readonly side: PageSide
  /** Of the leaves on that side, in pixels. */
  readonly depth: number
}

const boundEdges = {
  h: { verso: 'right', recto: 'left' },
  v: { verso: 'bottom', recto: 'top' },
} as const satisfies Record<BookAxis, Record<PageSide, BoundEdge>>

/** The pile leans away from the hinge, and a little toward the reader. */
function lean({ geo, side }: SideProps, by: number): readonly [x: number, y: number] {
  const outward = side === 'verso' ? -by : by
  return geo.axis === 'h' ? [outward, 0.6 * by] : [0.6 * by, outward]
}

export function BookShadow(props: SideProps) {
  const { geo, side, depth } = props
  const { x, y, width, height } = geo[side]
  const [dx, dy] = lean(props, depth)
  const box: Rect = {
    x: x + Math.min(0, dx),
    y: y + Math.min(0, dy),
    width: width + Math.abs(dx),
    height: height + Math.abs(dy),
  }
  return (
    <>
      <div className="qm-paper-shadow tb-book-shadow" style={rectStyle(box)} />
      <PaperDepth rect={geo[side]} layer="under" edge={boundEdges[geo.axis][side]} fixed={false} />
    </>
  )
}

const RIM_PX = 2.5

/** `rim` is the colour of the cover that lies under the pile. */
export function StackEdges({ rim, ...props }: SideProps & { readonly rim: string | null }) {
  const { geo, side, depth } = props
  const count = stackEdgeCount(depth)
  if (count === 0) return null
  const at = (offset: number): CSSProperties => {
    const [dx, dy] = lean(props, offset)
    return {
      ...rectStyle(geo[side]),
      transform: `translate(${dx.toFixed(2)}px, ${dy.toFixed(2)}px)`,
      clipPath: stackEdgeClip(geo.axis, side, Math.abs(dx), Math.abs(dy)),
    }
  }
  return (
    <div className="tb-stack">
      {rim && <div className="tb-stack-rim" style={{ ...at(depth + RIM_PX), background: rim }} />}
      {Array.from({ length: count }, (_, index) => count - index).map((edge) => (
        <div
          key={edge}
          className="tb-stack-edge"
          style={{ ...at((depth * edge) / count), filter: `brightness(${1 - 0.03 * edge})` }}
        />
      ))}
    </div>
  )
}

/** Only the corner that shows beyond the page: under a lifted cover there must be nothing. */
function stackEdgeClip(axis: BookAxis, side: PageSide, dx: number, dy: number): string {
  const [right, bottom] = [`calc(100% - ${dx}px)`, `calc(100% - ${dy}px)`]
  if (side === 'recto') return `polygon(${right} 0, 100% 0, 100% 100%, 0 100%, 0 ${bottom}, ${right} ${bottom})`
  return axis === 'h'
    ? `polygon(0 0, ${dx}px 0, ${dx}px ${bottom}, 100% ${bottom}, 100% 100%, 0 100%)`
    : `polygon(0 0, 100% 0, 100% 100%, ${right} 100%, ${right} ${dy}px, 0 ${dy}px)`
}

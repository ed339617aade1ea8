// The silver coil of the open book: the half of each ring behind the pages, and the half in front of them.

import { memo, useId } from 'react'
import { rectMidX, rectMidY } from '../../core/base/rect.ts'
import { COIL_GEOMETRY, coilRadius, coilWirePositions, coilWireWidth } from '../../core/page/coil.ts'
import { RING_HOLES, RING_STYLE } from '../../core/page/rings.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { OpenBookGeometry } from './leaf-turn.ts'

/**
 * Draws the rings as SVG strokes in two layers, one for the half behind the pages and one for the
 * half in front. ringsOf works out the wire positions once and returns a function that builds one
 * path through all rings between two angles. CoilUnder asks it for the half from 1 to 2 and cuts
 * that to the gap between the pages; CoilOverlay asks for 0 to 1 and adds shadow, highlights and
 * the ends of the wires.
 */
interface CoilProps {
  readonly kind: PageKind
  readonly geo: OpenBookGeometry
  readonly u: number
  readonly leftEmpty: boolean
  readonly rightEmpty: boolean
  /** In place of those of the kind's own holes. */
  readonly centers: readonly number[] | undefined
}

const BACK_WIRE = { dark: '#3F4247', light: '#73767D' }
/**
 * How far the clip reaches on a side without a page, where no paper hides the wire.
 */
const FAR = 4000

/** Paths through all rings; angles are in half turns from the right or lower page. */
function ringsOf({ kind, geo, u, centers }: CoilProps) {
  const upright = geo.axis === 'h'
  // Daily pages have their holes one below the other, so the y of each centre counts; for the
  // other kinds it is the x.
  const holes = centers ?? RING_HOLES.holes(kind).map(kind === 'daily' ? rectMidY : rectMidX)
  const wires = coilWirePositions(holes, u).map((at) => at + (upright ? geo.verso.y : geo.verso.x))
  const radius = coilRadius(geo.gutter, u)
  // Turn 0 lies one radius past the hinge, 0.5 on the hinge itself and 1 one radius before it. The
  // sine slants the wire along the binding, most at 0.5 and not at all at 0 and 1.
  const point = (wire: number, turn: number) => {
    const across = (geo.hinge + radius * Math.cos(turn * Math.PI)).toFixed(2)
    const along = (wire + COIL_GEOMETRY.oblique * radius * Math.sin(turn * Math.PI)).toFixed(2)
    return upright ? `${across} ${along}` : `${along} ${across}`
  }
  // With 24 steps a half ring has a point every 7.5 degrees. When from equals to, the points
  // coincide, and SVG paints such a segment only where the line cap is round or square.
  return (from: number, to: number, steps = 24, shift = 0) =>
    wires
      .map((wire) => {
        const points = Array.from({ length: steps + 1 }, (_, step) =>
          point(wire + shift, from + ((to - from) * step) / steps),
        )
        return `M${points.join('L')}`
      })
      .join('')
}

export const CoilUnder = memo(function CoilUnder(props: CoilProps) {
  const { geo, u, leftEmpty, rightEmpty } = props
  // References such as url(#id) are looked up in the whole document, so each coil on screen needs
  // an id of its own.
  const id = useId()
  const d = ringsOf(props)(1, 2)
  // With the hinge at 500 and a gutter of 40, two pages leave 480 to 520 visible. If the left is
  // empty, the clip starts at -3500 and is 4020 wide, so it still ends at 520.
  const from = geo.hinge - (leftEmpty ? FAR : geo.gutter / 2)
  const across = geo.hinge + (rightEmpty ? FAR : geo.gutter / 2) - from
  const seen =
    geo.axis === 'h'
      ? { x: from, y: -FAR, width: across, height: 2 * FAR }
      : { x: -FAR, y: from, width: 2 * FAR, height: across }
  return (
    <div className="tb-coil under">
      <svg aria-hidden>
        <clipPath id={id}>
          <rect {...seen} />
        </clipPath>
        <g clipPath={`url(#${id})`} strokeOpacity={0.9}>
          <path d={d} stroke={BACK_WIRE.dark} strokeWidth={coilWireWidth(u)} />
          <path d={d} stroke={BACK_WIRE.light} strokeWidth={0.5 * coilWireWidth(u)} />
        </g>
      </svg>
    </div>
  )
})

export const CoilOverlay = memo(function CoilOverlay(props: CoilProps) {
  const { geo, u, leftEmpty, rightEmpty } = props
  const id = useId()
  const arcs = ringsOf(props)
  const d = arcs(0, 1)
  const wire = coilWireWidth(u)
  const shadow = geo.axis === 'h' ? RING_STYLE.shadowLeading : RING_STYLE.shadowTop
  // Where a wire goes into the paper.
  const ends = (rightEmpty ? '' : arcs(0, 0, 1)) + (leftEmpty ? '' : arcs(1, 1, 1))
  return (
    <div className="tb-coil over">
      <svg aria-hidden>
        <filter id={id} x="-50%" y="-50%" width="200%" height="200%">
          <feGaussianBlur stdDeviation={Math.max(0.4, RING_STYLE.shadowBlur * u)} />
        </filter>
        <path
          d={d}
          stroke="#000"
          strokeOpacity={RING_STYLE.shadowAlpha}
          strokeWidth={wire}
          transform={`translate(${shadow.x * u} ${shadow.y * u})`}
          filter={`url(#${id})`}
        />
        <path d={d} stroke={RING_STYLE.dark} strokeWidth={wire} />
        <path d={d} stroke={RING_STYLE.mid} strokeWidth={0.7 * wire} />
        <path
          d={arcs(0.22, 0.78, 14, -0.18 * wire)}
          stroke={RING_STYLE.light}
          strokeOpacity={0.9}
          strokeWidth={0.28 * wire}
        />
        <path d={ends} stroke={RING_STYLE.dark} strokeOpacity={0.9} strokeWidth={1.2 * wire} />
      </svg>
    </div>
  )
})

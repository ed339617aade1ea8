// A layer of ink as paths. A canvas would reach the paper as a picture of the screen's resolution.
import type { CSSProperties } from 'react'
import { drawableOf } from '../../core/ink/drawables.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import type { InkLayerName, PlacedStroke } from './layer-painter.ts'
import { type InkRoom, runsOfOneWidth } from './paint.ts'

interface PrintedInkProps extends InkRoom {
  readonly strokes: readonly PlacedStroke[]
  readonly layer: InkLayerName
  readonly style?: CSSProperties
}

/**
 * The viewBox counts in ink units, so placements and widths go in unconverted: a width of 300 with
 * a unit of 0.3 spans 1000.
 */
export function PrintedInk({ strokes, layer, w, h, unit = 1, style }: PrintedInkProps) {
  return (
    <svg
      data-ink-layer={layer}
      width={w}
      height={h}
      viewBox={`0 0 ${w / unit} ${h / unit}`}
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      style={{
        position: 'absolute',
        left: 0,
        top: 0,
        ...(layer === 'paint' && { mixBlendMode: 'multiply' }),
        ...style,
      }}
    >
      {strokes.map(({ stroke, at }, index) => {
        const drawable = drawableOf(stroke)
        // A dot is a line of no length, which the round caps turn into a disc as wide as the
        // stroke. Other strokes share the canvas's grouping by width. Each run has a width of its
        // own, so the width can serve as key.
        const runs =
          'dot' in drawable
            ? [{ width: drawable.dot[2], path: `M${drawable.dot[0]} ${drawable.dot[1]}h0` }]
            : runsOfOneWidth(drawable, () => new PathText())
        // Scales first and then moves, as `paintPlaced` does on a canvas. The stroke width grows
        // along with the group.
        return (
          <g
            key={index}
            transform={`translate(${at.x} ${at.y}) scale(${at.s / InkLimits.scale.usual})`}
            stroke={`#${drawable.color}`}
            strokeOpacity={layer === 'marker' ? InkLimits.markerAlpha : 1}
          >
            {runs.map(({ width, path }) => (
              <path key={width} d={path.toString()} strokeWidth={width} />
            ))}
          </g>
        )
      })}
    </svg>
  )
}

/**
 * Takes the place of a `Path2D` in `runsOfOneWidth`, which needs only these two methods, and
 * gathers path data instead: a move to 10, 5 and a line to 12.34, 5 give "M10.0 5.0L12.3 5.0".
 */
class PathText {
  #text = ''
  moveTo(x: number, y: number): void {
    this.#text += `M${x.toFixed(1)} ${y.toFixed(1)}`
  }
  lineTo(x: number, y: number): void {
    this.#text += `L${x.toFixed(1)} ${y.toFixed(1)}`
  }
  toString(): string {
    return this.#text
  }
}

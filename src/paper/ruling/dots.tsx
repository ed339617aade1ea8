// The dots of a ruling. A PDF keeps each round dot as four curves, which would be most of its file: in print a dot is a line
// without length, and its round cap draws it.
import type { SVGProps } from 'react'
import { twoDecimals } from '../../core/base/numbers.ts'
import { usePaperView } from '../frame/page-context.ts'

const ROUND_DOT = /M(-?[\d.]+) (-?[\d.]+)a([\d.]+) \3 0 1 0 ([\d.]+) 0a\3 \3 0 1 0 -\4 0/g

/** A filled path. What `dot` and `dotRun` have made of it is printed in the lighter form. */
export function Dots({ d, fill, ...rest }: SVGProps<SVGPathElement> & { d: string; fill: string }) {
  if (usePaperView().mode !== 'print') return <path d={d} fill={fill} {...rest} />
  const byRadius = new Map<number, string>()
  for (const [, left, y, radius] of d.matchAll(ROUND_DOT))
    byRadius.set(+radius!, (byRadius.get(+radius!) ?? '') + point(+left! + +radius!, +y!))
  return (
    <g {...rest}>
      <path d={d.replace(ROUND_DOT, '')} fill={fill} />
      {Array.from(byRadius, ([radius, points]) => (
        <path key={radius} d={points} fill="none" stroke={fill} strokeWidth={2 * radius} strokeLinecap="round" />
      ))}
    </g>
  )
}

/** Lines without length, `step` apart from one place towards another. The last stands short of the end. */
export function pointRun(x0: number, y0: number, x1: number, y1: number, step: number): string {
  const steps = Math.hypot(x1 - x0, y1 - y0) / step
  return Array.from({ length: Math.ceil(steps - 1e-6) }, (_, at) =>
    point(x0 + ((x1 - x0) * at) / steps, y0 + ((y1 - y0) * at) / steps),
  ).join('')
}

const point = (x: number, y: number) => `M${twoDecimals(x)} ${twoDecimals(y)}h0`

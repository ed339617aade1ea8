// A drawing's operations as elements of a vector picture.
import { memo, type ReactNode, useId } from 'react'
import type { ArtOp } from '../../../core/art/ops.ts'
import { compactJoin, mapPath } from '../../../core/art/path.ts'
import { twoDecimals } from '../../../core/base/numbers.ts'

// A crowded page has hundreds of these, and what it costs to open is their number and their attributes. So what most paths share
// stands on their group, and a filled shape with an outline is one element.
export const PackLookSvg = memo(function PackLookSvg({ ops }: { ops: readonly ArtOp[] }) {
  return (
    <g fill="none" strokeLinecap="round" strokeLinejoin="round">
      {elementsOf(ops, `pk${useId().replace(/[^\w-]/g, '')}c`)}
    </g>
  )
})

function elementsOf(ops: readonly ArtOp[], clipPrefix: string): ReactNode[] {
  let next = 0
  let clips = 0
  function scope(inClip: boolean): ReactNode[] {
    const elements: ReactNode[] = []
    while (next < ops.length) {
      const key = next++
      const op = ops[key]!
      if (op.op === 'restore') {
        if (inClip) break
      } else if (op.op === 'clip') {
        const id = `${clipPrefix}${clips++}`
        elements.push(
          <clipPath key={id} id={id}>
            <path d={compactJoin(op.d)} />
          </clipPath>,
          <g key={key} clipPath={`url(#${id})`}>
            {scope(true)}
          </g>,
        )
      } else {
        const after = ops[next]
        const outline = op.op === 'fill' && after?.op === 'stroke' && after.d === op.d ? after : null
        if (outline) next++
        if (!kept.has(op)) kept.set(op, elementOf(op, outline, key))
        elements.push(kept.get(op))
      }
    }
    return elements
  }
  return scope(false)
}

type PaintOp = Exclude<ArtOp, { op: 'clip' | 'restore' }>

/** Writing a path out costs more than drawing it, and every star on a page is the same star. */
const kept = new WeakMap<PaintOp, ReactNode>()

function elementOf(op: PaintOp, outline: Extract<ArtOp, { op: 'stroke' }> | null, key: number): ReactNode {
  if (op.op === 'image')
    return <image key={key} href={op.url} x={op.x} y={op.y} width={op.w} height={op.h} preserveAspectRatio="none" />
  const stroke = op.op === 'stroke' ? op : outline
  return (
    <path
      key={key}
      d={compactJoin(mapPath(op.d, (x, y) => [twoDecimals(x), twoDecimals(y)]))}
      {...(op.op === 'fill' && { fill: `#${op.color}`, fillOpacity: op.a })}
      {...(stroke && {
        stroke: `#${stroke.color}`,
        strokeOpacity: stroke.a,
        strokeWidth: stroke.w,
        strokeLinecap: stroke.cap === 'round' ? undefined : stroke.cap,
        strokeLinejoin: stroke.join === 'round' ? undefined : stroke.join,
        strokeDasharray: stroke.dash?.join(' '),
      })}
    />
  )
}

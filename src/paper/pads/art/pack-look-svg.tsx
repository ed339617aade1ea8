// A drawing's operations as elements of a vector picture.
import { memo, type ReactNode, useId } from 'react'
import type { ArtOp } from '../../../core/art/ops.ts'
import { compactJoin } from '../../../core/art/path.ts'

export const PackLookSvg = memo(function PackLookSvg({ ops }: { ops: readonly ArtOp[] }) {
  return elementsOf(ops, `pk${useId().replace(/[^\w-]/g, '')}c`)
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
      } else elements.push(keptElement(op, key))
    }
    return elements
  }
  return scope(false)
}

type PaintOp = Exclude<ArtOp, { op: 'clip' | 'restore' }>

/** Writing a path out costs more than drawing it, and every star on a page is the same star. */
const kept = new WeakMap<PaintOp, ReactNode>()

function keptElement(op: PaintOp, key: number): ReactNode {
  if (!kept.has(op)) kept.set(op, elementOf(op, key))
  return kept.get(op)
}

function elementOf(op: PaintOp, key: number): ReactNode {
  if (op.op === 'image')
    return <image key={key} href={op.url} x={op.x} y={op.y} width={op.w} height={op.h} preserveAspectRatio="none" />
  if (op.op === 'fill') return <path key={key} d={compactJoin(op.d)} fill={`#${op.color}`} fillOpacity={op.a} />
  return (
    <path
      key={key}
      d={compactJoin(op.d)}
      fill="none"
      stroke={`#${op.color}`}
      strokeOpacity={op.a}
      strokeWidth={op.w}
      strokeLinecap={op.cap}
      strokeLinejoin={op.join}
      strokeDasharray={op.dash?.join(' ')}
    />
  )
}

// The thickness of paper and the light on it. Both come in with the desk, as the page is seen from further away.

import type { CSSProperties } from 'react'
import type { Rect, Size } from '../../core/base/rect.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { registerDeskFade } from '../../ui/state/desk-fade.ts'
import './paper-depth.css'

export type BoundEdge = 'left' | 'right' | 'top' | 'bottom'

/** Pixels for a centimetre of a page that is 21 of them long. */
export const paperUnit = ({ width, height }: Size): number => Math.min(width, height) / (21 * 0.6385)

interface PaperDepthProps {
  readonly rect: Rect
  readonly layer: 'under' | 'over'
  readonly edge: BoundEdge
  readonly pb?: number
  readonly fixed?: boolean
}

export function PaperDepth({ rect, layer, edge, pb = paperUnit(rect), fixed = true }: PaperDepthProps) {
  const style = { ...rectStyle(rect), position: fixed ? 'fixed' : 'absolute', '--qm-pb': `${pb}px` } as CSSProperties
  return <div ref={registerDeskFade} className={`qm-depth qm-depth-${layer}`} data-edge={edge} style={style} />
}

/** What lies under a single page. */
export function PaperUnderlay({ rect, edge = 'left' }: { rect: Rect; edge?: BoundEdge }) {
  return (
    <>
      <div className="qm-paper-shadow" style={{ ...rectStyle(rect), position: 'fixed' }} />
      <PaperDepth rect={rect} layer="under" edge={edge} />
    </>
  )
}

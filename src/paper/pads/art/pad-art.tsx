// A pad's paper and art as a picture. Its holder is the paper's box; ears and heads stand out above it.
import { type CSSProperties, memo } from 'react'
import { usePadDrawing } from './kept-drawings.ts'
import { useDrawnArt } from './pack-look-svg.tsx'
import { usePaperView } from '../../frame/page-context.ts'

const overHolder: CSSProperties = { position: 'absolute', left: 0, overflow: 'visible', pointerEvents: 'none' }

interface PadArtProps {
  look: string | null
  sz: string
  /** 1 draws the pad at its side in page units. */
  k: number
  fold?: boolean
  style?: CSSProperties
  className?: string
}

export const PadArt = memo(function PadArt({ look, sz, k, fold = false, style, className }: PadArtProps) {
  const { known, w, h, rise, ops } = usePadDrawing(look, sz, fold)
  return (
    <svg
      ref={useDrawnArt(ops)}
      className={className}
      width={w * k}
      height={(h + rise) * k}
      viewBox={`0 ${-rise} ${w} ${h + rise}`}
      style={{ ...overHolder, top: -rise * k, ...style }}
      data-pack-look={known ? look : 'missing'}
      aria-hidden
    />
  )
})

const ruleAt = (share: string) =>
  `linear-gradient(transparent calc(${share} - 0.75px), #C9C6BF 0 calc(${share} + 0.75px), transparent 0)`

export const MEMO_BOX_SWATCH_STYLE: CSSProperties = {
  background: `${ruleAt('100% / 3')}, ${ruleAt('200% / 3')}, #FCFBF7`,
  boxShadow: 'inset 0 1.5px 0 #2B2B2F, inset 0 -1.5px 0 #2B2B2F, 0 1px 2px rgba(40, 36, 30, 0.14)',
}

/**
 * In print a filter turns all that it covers into a picture, words too. There a pad's shadow falls from a second drawing, which
 * lies under the first.
 */
export function usePrintedShadow<Style extends CSSProperties | undefined>(
  style: Style,
): [own: Style, under: CSSProperties | null] {
  const printing = usePaperView().mode === 'print'
  if (!printing || !style?.filter || style.filter === 'none') return [style, null]
  return [{ ...style, filter: 'none' }, { filter: style.filter }]
}

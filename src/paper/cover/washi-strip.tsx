// A strip of washi tape under the words of a cover.
import type { Rect } from '../../core/base/rect.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { PaperGrain } from '../frame/paper-sheet.tsx'
import { type Tape, tapeBackground, tornEdgeClip } from './tape.ts'

/** It lies on the cover by a hair. */
const SHADOW = 'drop-shadow(0 1px 1.5px rgba(40, 34, 28, 0.28))'

interface WashiStripProps {
  readonly rect: Rect
  readonly tape: Tape
  readonly upright?: boolean
  /** Whether the material shows; never in print, where a filter would become a picture. */
  readonly grain: boolean
}

export function WashiStrip({ rect, tape, upright = false, grain }: WashiStripProps) {
  const strip = { clipPath: tornEdgeClip(rect.width, rect.height, upright), background: tapeBackground(tape, upright) }
  return (
    <div data-cover-card="tape" style={{ ...rectStyle(rect), filter: grain ? SHADOW : undefined }}>
      <div style={{ position: 'absolute', inset: 0, ...strip }}>{grain && <PaperGrain opacity={0.3} />}</div>
    </div>
  )
}

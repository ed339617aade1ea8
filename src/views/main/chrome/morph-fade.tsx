// The veil of paper over a page whose window takes another shape.
import { useEffect, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { PageSide } from '../../../core/page/rings.ts'
import { spreadHalves } from '../../../core/page/spread.ts'
import type { PageKind } from '../../../core/records/types.ts'
import { PaperViewContext, plainPaper } from '../../../paper/frame/page-context.ts'
import { useWindowRoom } from '../../../paper/frame/page-frame.tsx'
import { grainTileSize, paperNoiseTexture } from '../../../paper/frame/paper-noise.ts'
import { BoundEdge } from '../../../paper/frame/paper-sheet.tsx'
import { useShared } from '../../../store/shared/view-state.ts'
import { bringPages } from '../../../ui/input/gate.ts'
import { endMorph, isReshaping, type Morph, morphStore, shapeOf, shapeStillThere, useMorph } from './morph.ts'
import './chrome.css'

export function MorphFade() {
  const morph = useMorph((state) => state)
  useEffect(() => bringPages({ isComing: isReshaping, hurry: uncover }), [])
  return morph.phase === 'idle' ? null : <Veil morph={morph} />
}

/** The press may go on at once, and must not find the veil there. */
const uncover = () => morphStore.getState().phase === 'in' && flushSync(endMorph)

function Veil({ morph: { phase, ms } }: { morph: Morph }) {
  const veil = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const element = veil.current!
    const from = Number(getComputedStyle(element).opacity) || 0
    const easing = phase === 'out' ? 'cubic-bezier(0.42, 0, 1, 1)' : 'cubic-bezier(0, 0, 0.58, 1)'
    const fade = element.animate([{ opacity: from }, { opacity: phase === 'out' ? 1 : 0 }], {
      duration: ms,
      easing,
      fill: 'forwards',
    })
    // Not from its first frame on: a slow computer has covered the page with that one.
    fade.startTime = performance.now()
    if (phase === 'in') fade.onfinish = endMorph
    // The next fade begins where this one stands.
    return () => {
      element.style.opacity = getComputedStyle(element).opacity
      fade.cancel()
    }
  }, [phase, ms])
  return (
    <div ref={veil} className="wc-veil">
      <VeilPaper />
      <VeilSheet />
    </div>
  )
}

/**
 * As large as the screen, so that a window that glides only uncovers more of it. In one piece with its colour it hides the page below, which
 * the browser then need not draw.
 */
function VeilPaper() {
  const [{ width, height }] = useState(screen)
  const { paper } = PAPER_INK
  const half = `${paper}80`
  return (
    <div
      style={{
        position: 'absolute',
        width,
        height,
        minWidth: '100%',
        minHeight: '100%',
        background: `linear-gradient(${half}, ${half}), url(${paperNoiseTexture()}) 0 0 / ${grainTileSize(1)}px, ${paper}`,
      }}
    />
  )
}

/** An empty page that grows and shrinks with the window. Its paper is that of the veil: a second one would be painted at each step. */
function VeilSheet() {
  const room = useWindowRoom()
  const next = useShared(shapeOf)
  const shape = shapeStillThere(room) ?? next
  if (shape !== 'spread')
    return <EmptySheet kind={shape} side="recto" left={0} scale={room.width / PAGE_DESIGN_SIZE[shape].width} />
  const { recto } = spreadHalves(room)
  // The pages have their height at once, and the left one comes out from the edge as the window widens.
  const scale = room.height / PAGE_DESIGN_SIZE.daily.height
  return (
    <>
      <EmptySheet kind="daily" side="verso" left={recto.width - scale * PAGE_DESIGN_SIZE.daily.width} scale={scale} />
      <EmptySheet kind="daily" side="recto" left={recto.x} scale={scale} />
    </>
  )
}

function EmptySheet({ kind, side, left, scale }: { kind: PageKind; side: PageSide; left: number; scale: number }) {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  const view = useMemo(() => ({ ...plainPaper, side, scale }), [side, scale])
  return (
    <PaperViewContext value={view}>
      <div style={{ position: 'absolute', left, width, height, transform: `scale(${scale})`, transformOrigin: '0 0' }}>
        <BoundEdge kind={kind} />
      </div>
    </PaperViewContext>
  )
}

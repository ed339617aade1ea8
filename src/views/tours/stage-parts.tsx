// What both tours draw: the curtain with its lit holes, what keeps pointers from the planner, and the paper of a bubble.
import { useId, useLayoutEffect, useRef, useState } from 'react'
import type { Rect, Size } from '../../core/base/rect.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { type BubblePlace, coachMarkPath, HOLE_RADIUS, spotlightPath } from '../../core/tours/shapes.ts'
import { grainTileSize, paperNoiseTexture } from '../../paper/frame/paper-noise.ts'
import '../onboarding/kit/paper.css'
import './stage-parts.css'

/** As styles, so that a hole can glide to its next place. */
const holeStyle = ({ x, y, width, height }: Rect) => ({ x, y, width, height })

/** What lies under `bare` shines through without a rim: it has one of its own. */
export function TourCurtain({ holes, bare = [] }: { holes: readonly Rect[]; bare?: readonly Rect[] }) {
  const mask = useId()
  const rects = (className: string, all = holes) =>
    all.map((hole, at) => <rect key={at} className={className} style={holeStyle(hole)} rx={HOLE_RADIUS} />)
  return (
    <svg className="tour-fill" aria-hidden>
      <mask id={mask}>
        <rect width="100%" height="100%" fill="#fff" />
        {rects('tour-hole')}
        {rects('tour-bare', bare)}
      </mask>
      <rect className="tour-scrim" width="100%" height="100%" mask={`url(#${CSS.escape(mask)})`} />
      {rects('tour-hole tour-rim-glow')}
      {rects('tour-hole tour-rim')}
    </svg>
  )
}

export const TourBlocker = ({ size, open }: { size: Size; open: readonly Rect[] }) => (
  <svg className="tour-fill" aria-hidden>
    <path className="tour-blocker" d={spotlightPath(size, open)} onContextMenu={(event) => event.preventDefault()} />
  </svg>
)

export function BubblePaper({ width, height, arrow }: BubblePlace) {
  const grain = useId()
  const outline = coachMarkPath(width, height, arrow)
  const tile = { width: grainTileSize(1), height: grainTileSize(1) }
  return (
    <svg className="tour-paper" width={width} height={height} aria-hidden>
      <pattern id={grain} patternUnits="userSpaceOnUse" {...tile}>
        <image href={paperNoiseTexture()} {...tile} opacity={0.45} />
      </pattern>
      <path d={outline} fill={PAPER_INK.paper} />
      <path d={outline} fill={`url(#${CSS.escape(grain)})`} stroke={PAPER_INK.rule} strokeWidth={0.8} />
    </svg>
  )
}

/** Places a bubble by the heights that a hidden copy of its words takes at the widths that are tried. Anew with each `key`. */
export function usePlacedBubble<Place>(key: string, place: (heightAt: (width: number) => number) => Place) {
  const copy = useRef<HTMLDivElement>(null)
  const [placed, setPlaced] = useState<Place | null>(null)
  const [fontsLoaded, setFontsLoaded] = useState(0)
  useLayoutEffect(() => {
    // Letters are fetched in pieces as they are first needed, and the lines then break elsewhere.
    const count = () => setFontsLoaded((before) => before + 1)
    document.fonts.addEventListener('loadingdone', count)
    return () => document.fonts.removeEventListener('loadingdone', count)
  }, [])
  useLayoutEffect(() => {
    const heights = new Map<number, number>()
    const heightAt = (width: number) => {
      if (!heights.has(width)) {
        copy.current!.style.width = `${width}px`
        heights.set(width, Math.ceil(copy.current!.getBoundingClientRect().height))
      }
      return heights.get(width)!
    }
    setPlaced(place(heightAt))
    // oxlint-disable-next-line react/exhaustive-deps, react/exhaustive-effect-dependencies
  }, [key, fontsLoaded])
  return [placed, copy] as const
}

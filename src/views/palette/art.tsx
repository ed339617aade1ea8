// What turns the palette's pictures upright above and below the paper, and fits their labels.
import { type ReactNode, useId, useLayoutEffect, useRef } from 'react'
import { isSideEdge, type PaletteSide } from '../../core/window/palette-edge.ts'

interface UprightProps {
  side: PaletteSide
  width: number
  height: number
  /** How much smaller the art is when it stands. */
  upright?: number
  children: ReactNode
}

/** Beside the page the art lies; above and below it stands, with its tip to the page. */
export function UprightArt({ side, width, height, upright = 0.74, children }: UprightProps) {
  const lying = isSideEdge(side)
  const box = lying ? { width, height } : { width: Math.round(height * upright), height: Math.round(width * upright) }
  const turn = lying ? undefined : `rotate(${side === 'top' ? -90 : 90}deg) scale(${upright})`
  return (
    <span className="pal-art" style={box}>
      <span style={{ width, height, transform: turn }}>{children}</span>
    </span>
  )
}

interface FitLabelProps {
  readonly text: string
  readonly most: number
  readonly least: number
  /** There is room for a second line. */
  readonly wraps?: boolean
}

/** A short text that becomes smaller when it is wider than its place, down to `least`; what is longer still is cut. */
export function FitLabel({ text, most, least, wraps = false }: FitLabelProps) {
  const label = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    const element = label.current!
    const fit = () => {
      const scale = Math.min(1, Math.max(least, most / Math.max(1, element.offsetWidth)))
      element.style.transform = scale < 1 ? `scale(${scale})` : ''
      // A transform leaves the room as it was, which would push an icon beside the label to the edge of its chip.
      element.style.marginInline = `${((scale - 1) * element.offsetWidth) / 2}px`
    }
    fit()
    let current = true
    void document.fonts?.ready.then(() => current && fit())
    return () => void (current = false)
  }, [text, most, least])
  return (
    <span className="pal-fit" data-wraps={wraps || undefined} style={{ width: most }}>
      <span ref={label} style={{ maxWidth: most / least }}>
        {wraps ? text.replace(/[/·](?=\S)/, '$&\u200b') : text}
      </span>
    </span>
  )
}

const arrows = {
  left: 'M15 4.5 7.5 12l7.5 7.5',
  right: 'M9 4.5 16.5 12 9 19.5',
  top: 'M4.5 15.5 12 8l7.5 7.5',
  bottom: 'M4.5 8.5 12 16l7.5-7.5',
} satisfies Record<PaletteSide, string>

export function PaletteArrow({ toward, size = 9 }: { toward: PaletteSide; size?: number }) {
  return (
    <svg className="pal-arrow" viewBox="0 0 24 24" width={size} height={size} aria-hidden>
      <path d={arrows[toward]} />
    </svg>
  )
}

export function GearIcon({ size = 16.5 }: { size?: number }) {
  const id = useId()
  return (
    <svg viewBox="0 0 24 24" width={size} height={size} fill="currentColor" aria-hidden>
      <mask id={id}>
        <rect width="24" height="24" fill="#fff" />
        <circle cx="12" cy="12" r="3.15" fill="#000" />
      </mask>
      <g mask={`url(#${id})`}>
        <circle cx="12" cy="12" r="8.15" />
        {[0, 45, 90, 135, 180, 225, 270, 315].map((angle) => (
          <rect key={angle} x="9.85" y="1.4" width="4.3" height="4.4" rx="1.45" transform={`rotate(${angle} 12 12)`} />
        ))}
      </g>
    </svg>
  )
}

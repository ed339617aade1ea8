// The pictures of the palette: pens that look like pens, and what turns them upright above and below the paper.
import { type CSSProperties, type ReactNode, useId, useLayoutEffect, useRef } from 'react'
import { isSideEdge, type PaletteSide } from '../../core/window/palette-edge.ts'

const PEN = { width: 53, height: 16 }
const ERASER = { width: 42, height: 18 }

/** The tip points at the paper: to the left, as on the right of a page, unless flipped. */
const flipped = (flip: boolean): CSSProperties | undefined => (flip ? { transform: 'scaleX(-1)' } : undefined)

export function PalettePenArt({ colour, flip = false }: { colour: string; flip?: boolean }) {
  const id = useId()
  return (
    <svg {...PEN} viewBox="0 0 53 16" style={flipped(flip)} aria-hidden>
      <linearGradient id={`${id}b`} x2="0" y2="1">
        <stop offset="0" stopColor={colour} stopOpacity="0.8" />
        <stop offset="0.45" stopColor={colour} />
        <stop offset="1" stopColor={colour} stopOpacity="0.85" />
      </linearGradient>
      <linearGradient id={`${id}c`} x2="0" y2="1">
        <stop offset="0" stopColor="#fff" />
        <stop offset="1" stopColor="#E9E7E2" />
      </linearGradient>
      <path d="M.8 11.2 4.6 5.3h4.6v5.9Z" fill={colour} />
      <path
        d="M8.4 4.7 13.6 2.4v11.2L8.4 11.6Z"
        fill={`url(#${id}c)`}
        stroke="#2B2B2F"
        strokeOpacity=".12"
        strokeWidth=".5"
      />
      <rect x="13.2" y="1.9" width="25" height="12.2" rx="1.6" fill="#fff" />
      <rect x="13.2" y="1.9" width="25" height="12.2" rx="1.6" fill={`url(#${id}b)`} />
      <rect x="15.4" y="3.9" width="20" height="1.9" rx=".95" fill="#fff" opacity=".5" />
      <rect
        x="36.6"
        y="1.25"
        width="15.8"
        height="13.5"
        rx="2.6"
        fill={`url(#${id}c)`}
        stroke="#2B2B2F"
        strokeOpacity=".14"
        strokeWidth=".5"
      />
      <rect x="40.2" y="1.5" width="3" height="13" fill={colour} />
    </svg>
  )
}

export function PaletteEraserArt({ flip = false }: { flip?: boolean }) {
  return (
    <svg {...ERASER} viewBox="0 0 42 18" style={flipped(flip)} aria-hidden>
      <rect x=".5" y=".5" width="20" height="17" rx="4" fill="#fff" stroke="#2B2B2F" strokeOpacity=".2" />
      <path d="M16 0h22a4 4 0 0 1 4 4v10a4 4 0 0 1-4 4H16Z" fill="#7FA7E0" />
      <path d="M16 0h2.2v18H16Z" fill="#fff" opacity=".45" />
      <path
        d={SLEEVE_PRINT}
        fill="none"
        stroke="#fff"
        strokeWidth=".9"
        strokeLinejoin="round"
        style={flip ? unflipped : undefined}
      />
    </svg>
  )
}

/** "ERASE", drawn and not written: it belongs to the picture, and is no name of the button. */
const SLEEVE_PRINT =
  'M23.4 7.2h-2.2v3.6h2.2M21.2 9h2M25 11.2v-4h1.3a1 1 0 0 1 0 2H25m1.2 0l1.3 2M28.5 11.2l1.4-4 1.4 4M29 10h1.8' +
  'M34.7 7.9c-.3-1-2.3-1-2.3.1 0 1.3 2.4.7 2.4 2 0 1.1-2.2 1.2-2.5 0M38.8 7.2h-2.2v3.6h2.2M36.6 9h2'

/** The word stays readable on a mirrored eraser. */
const unflipped: CSSProperties = { transform: 'scaleX(-1)', transformOrigin: '30px 0' }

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

export const penSize = PEN
export const eraserSize = ERASER

/** A short text that becomes smaller when it is wider than its place, down to `least`; what is longer still is cut. */
export function FitLabel({ text, most, least }: { text: string; most: number; least: number }) {
  const label = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => {
    const element = label.current!
    const fit = () => {
      const scale = Math.min(1, Math.max(least, most / Math.max(1, element.offsetWidth)))
      element.style.transform = scale < 1 ? `scale(${scale})` : ''
    }
    fit()
    let current = true
    void document.fonts?.ready.then(() => current && fit())
    return () => void (current = false)
  }, [text, most, least])
  return (
    <span className="pal-fit" style={{ width: most }}>
      <span ref={label} style={{ maxWidth: most / least }}>
        {text}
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

// Tools that look like the things themselves, for the palette and for the bar over the paper.
import { type CSSProperties, useId } from 'react'

export const PEN_ART = { width: 53, height: 16 }
export const ERASER_ART = { width: 42, height: 18 }

/** The tip points at the paper: to the left, as on the right of a page, unless flipped. */
const flipped = (flip: boolean): CSSProperties | undefined => (flip ? { transform: 'scaleX(-1)' } : undefined)

export function PalettePenArt({ colour, flip = false }: { colour: string; flip?: boolean }) {
  const id = useId()
  return (
    <svg {...PEN_ART} viewBox="0 0 53 16" style={flipped(flip)} aria-hidden>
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

/** The pen that writes by hand: slimmer than a highlighter, with a steel point. */
export function WritingPenArt({ colour, flip = false }: { colour: string; flip?: boolean }) {
  const id = useId()
  return (
    <svg {...PEN_ART} viewBox="0 0 53 16" style={flipped(flip)} aria-hidden>
      <linearGradient id={id} x2="0" y2="1">
        <stop offset="0" stopColor="#fff" />
        <stop offset="1" stopColor="#DDDAD3" />
      </linearGradient>
      <path d="M1.2 8H5" stroke={colour} strokeWidth="1.7" strokeLinecap="round" />
      <path d="M4.2 6.9 14 3.9v8.2L4.2 9.1Z" fill="#C9C7CC" stroke="#2B2B2F" strokeOpacity=".22" strokeWidth=".5" />
      <rect x="13.6" y="3.5" width="27" height="9" rx="1.4" fill={colour} />
      <rect x="15.8" y="5" width="21" height="1.5" rx=".75" fill="#fff" opacity=".4" />
      <rect
        x="39"
        y="3"
        width="13.4"
        height="10"
        rx="2.6"
        fill={`url(#${id})`}
        stroke="#2B2B2F"
        strokeOpacity=".16"
        strokeWidth=".5"
      />
      <rect x="42" y="3.25" width="2.4" height="9.5" fill={colour} />
    </svg>
  )
}

export function PaletteEraserArt({ flip = false }: { flip?: boolean }) {
  return (
    <svg {...ERASER_ART} viewBox="0 0 42 18" style={flipped(flip)} aria-hidden>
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

// Small pictures of highlighter pens: a stroke of one, and the colours of a set.

import './pens.css'

/** A short stroke in the colour of a pen. */
export function PenSwatch({ hex, width: w = 44, height: h = 15 }: { hex: string; width?: number; height?: number }) {
  const path =
    `M${0.12 * h} ${0.18 * h}L${w - 0.22 * h} ${0.08 * h}Q${w} ${0.48 * h} ${w - 0.12 * h} ${0.88 * h}` +
    `L${0.16 * h} ${0.95 * h}Q0 ${0.56 * h} ${0.12 * h} ${0.18 * h}Z`
  return (
    <svg className="pn-swatch" width={w} height={h} aria-hidden>
      <path d={path} fill={`#${hex}`} fillOpacity={0.92} />
    </svg>
  )
}

export function ColourDots({ hexes }: { hexes: readonly string[] }) {
  return (
    <span className="pn-dots" aria-hidden>
      {hexes.slice(0, 12).map((hex, index) => (
        <i key={index} style={{ background: `#${hex}` }} />
      ))}
    </span>
  )
}

interface ColourFieldProps {
  readonly hex: string
  readonly label: string
  readonly title: string
  readonly onChange: (hex: string) => void
}

/** A round patch of colour that opens the system's colour picker. */
export function ColourField({ hex, label, title, onChange }: ColourFieldProps) {
  return (
    <label className="pn-colour" title={title} style={{ background: `#${hex}` }}>
      <input
        type="color"
        aria-label={label}
        value={`#${hex.toLowerCase()}`}
        onChange={(event) => onChange(event.target.value.replace('#', '').toUpperCase())}
      />
    </label>
  )
}

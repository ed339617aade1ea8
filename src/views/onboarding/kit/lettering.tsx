// Type and pen marks of the welcome and the tours, in the paper's own hand and inks.
import type { CSSProperties, ReactNode } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { FONT_STACKS } from '../../../core/lettering/fonts.ts'
import { highlightStroke, taskMarkPath } from '../../../core/lettering/hand-shapes.ts'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { currentHandFontId } from '../../../core/lettering/current-font.ts'
import { normaliseHex, PAPER_INK } from '../../../core/page/colours.ts'
import { DEFAULT_CATEGORIES } from '../../../core/records/planner.ts'
import type { Mark } from '../../../core/records/types.ts'
import './paper.css'

/** The colour of a default pen, whatever pens the person's planner has. */
export const penInk = (pen: number): string => normaliseHex(DEFAULT_CATEGORIES[pen]!.hex)

export const handTextStyle = (size: number): CSSProperties => ({
  fontFamily: FONT_STACKS.hand,
  fontSize: size * FONT_STACKS.handScale,
  fontWeight: 400,
  lineHeight: 1.25,
})

/** On one line, smaller where it would be wider than `room`. */
export const fittedHandStyle = (text: string, size: number, room: number, floor = 0.55): CSSProperties => ({
  ...handTextStyle(size * TextFit.oneLineScale(text, size, room, floor, currentHandFontId())),
  whiteSpace: 'nowrap',
})

export const printTextStyle = (fontSize: number, fontWeight = 500): CSSProperties => ({
  fontFamily: FONT_STACKS.print,
  fontSize,
  fontWeight,
})

export const stampTextStyle = (fontSize: number): CSSProperties => ({
  fontFamily: FONT_STACKS.stamp,
  fontSize,
  fontWeight: 900,
})

/** Words over the stroke of a highlighter. */
export function Marked({ text, tint, style }: { text: string; tint: string; style?: CSSProperties }) {
  // The stroke is stretched to the words; drawn about as long as they are, its ends keep their lean.
  const length = Math.max(40, text.length * 14)
  return (
    <span className="marked" style={style}>
      <svg viewBox={`0 0 ${length} 10`} preserveAspectRatio="none" aria-hidden>
        <path d={highlightStroke(rectXYWH(0, 0, length, 10))} fill={tint} opacity={0.8} />
      </svg>
      {text}
    </span>
  )
}

/** Inside of a drawing. */
export const MarkPath = ({
  mark,
  x,
  y,
  size,
  width,
}: {
  mark: Mark
  x: number
  y: number
  size: number
  width: number
}) => (
  <path
    d={taskMarkPath(mark, rectXYWH(x, y, size, size))}
    fill="none"
    stroke={PAPER_INK.red}
    strokeWidth={width}
    strokeLinecap="round"
    strokeLinejoin="round"
  />
)

export const MarkGlyph = ({ mark, size, width = 1.8 }: { mark: Mark; size: number; width?: number }) => (
  <svg width={size} height={size} aria-hidden style={{ flex: 'none', overflow: 'visible' }}>
    <MarkPath mark={mark} x={0} y={0} size={size} width={width} />
  </svg>
)

/** A printed word and the rule that fills its line; children stand behind the rule. */
export const SectionLabel = ({
  text,
  size = 8.5,
  children,
}: {
  text: string
  size?: number | string
  children?: ReactNode
}) => (
  <div className="section-label" style={{ fontSize: size }}>
    {text}
    <i />
    {children}
  </div>
)

const lines = {
  turnDownRight: 'M5 4v8a4 4 0 0 0 4 4h11M15 11l5 5-5 5',
  scribble: 'M3 19c2-3 3-3 4.5-1s2.5 2 4.5 0M12.5 14.5l.8-3.3 6.2-6.2a1.7 1.7 0 0 1 2.4 2.4l-6.2 6.2z',
}

export const LineIcon = ({ name, size, weight = 1.8 }: { name: keyof typeof lines; size: number; weight?: number }) => (
  <svg viewBox="0 0 24 24" width={size} height={size} aria-hidden style={{ flex: 'none' }}>
    <path
      d={lines[name]}
      fill="none"
      stroke="currentColor"
      strokeWidth={weight}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  </svg>
)

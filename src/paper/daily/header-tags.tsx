// Small tags at the top right of the left column: a day that is hidden elsewhere, and a page kept from before its type changed.

import { headerTagText } from '../../core/daily/texts.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'

/**
 * Draws small outlined labels whose right edge is fixed and which grow to the left with their
 * text. A hidden-day tag stands at the column's end, and a kept tag moves left of it when both are
 * shown. The two never measure each other on the page: each computes the widths from the same text
 * and type settings, so those must stay shared.
 */
export type HiddenDayReason = 'weekend' | 'offDay' | 'holiday'

const grey = '#8F8B93'
const gap = 10
const fontSize = 16
const tracking = 0.6

export function HiddenDayTag({ reason }: { reason: HiddenDayReason }) {
  const text = headerTagText(reason)
  return (
    <HeaderTag text={text} label={text} width={hiddenTagWidth(reason)} right={P.leftEnd} colour={grey} fill={0.1} />
  )
}

/** `beside` is the reason of the hidden-day tag that already stands at the edge. */
export function KeptTag({ beside, accent }: { beside: HiddenDayReason | null; accent: string }) {
  // If the hidden-day tag is 90 wide, this one ends 100 units left of the column's end. Without a
  // neighbour it ends at the edge itself.
  return <KeptTagAt right={P.leftEnd - (beside ? hiddenTagWidth(beside) + gap : 0)} accent={accent} />
}

/**
 * `place` carries `right` and perhaps `top`. A missing `top` falls back to the default in
 * `HeaderTag`.
 */
export function KeptTagAt({ accent, ...place }: { right: number; top?: number; accent: string }) {
  const text = headerTagText('kept')
  const label = `${text} — ${headerTagText('keptHelp')}`
  return <HeaderTag text={text} label={label} width={tagWidth(text)} {...place} colour={accent} fill={0.08} />
}

const hiddenTagWidth = (reason: HiddenDayReason) => tagWidth(headerTagText(reason))

/**
 * Size, weight and tracking must match what `HeaderTag` draws, or the text would not fit its
 * frame. The 29 units are side padding, about 14.5 each: a text of 61.3 makes a tag of 90.
 */
const tagWidth = (text: string) => Math.round(29 + measureText(text, 'ui', fontSize, 700, tracking))

interface HeaderTagProps {
  readonly text: string
  readonly label: string
  readonly width: number
  readonly right: number
  readonly top?: number
  readonly colour: string
  readonly fill: number
}

/**
 * By default the tag, 26 high, ends 10 units above the date rule.
 */
function HeaderTag({ text, label, width, right, top = P.dateRuleY - 36, colour, fill }: HeaderTagProps) {
  const x = right - width
  return (
    <PageDrawing>
      <g role="img" aria-label={label}>
        <rect
          x={x}
          y={top}
          width={width}
          height={26}
          rx={4}
          fill={hexWithAlpha(colour, fill)}
          stroke={colour}
          strokeWidth={1.3}
        />
        <text
          x={x + width / 2}
          y={top + 19}
          textAnchor="middle"
          fontFamily={FONT_STACKS.ui}
          fontWeight={700}
          fontSize={fontSize}
          letterSpacing={tracking}
          fill={colour}
        >
          {text}
        </text>
      </g>
    </PageDrawing>
  )
}

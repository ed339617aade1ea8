// Small tags at the top right of the left column: a day that is hidden elsewhere, and a page kept from before its type changed.

import { headerTagText } from '../../core/daily/texts.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'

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
  const text = headerTagText('kept')
  const right = P.leftEnd - (beside ? hiddenTagWidth(beside) + gap : 0)
  const label = `${text} — ${headerTagText('keptHelp')}`
  return <HeaderTag text={text} label={label} width={tagWidth(text)} right={right} colour={accent} fill={0.08} />
}

const hiddenTagWidth = (reason: HiddenDayReason) => tagWidth(headerTagText(reason))

const tagWidth = (text: string) => Math.round(29 + measureText(text, 'ui', fontSize, 700, tracking))

function HeaderTag(props: { text: string; label: string; width: number; right: number; colour: string; fill: number }) {
  const { text, label, width, right, colour, fill } = props
  const x = right - width
  return (
    <PageDrawing>
      <g role="img" aria-label={label}>
        <rect
          x={x}
          y={P.dateRuleY - 36}
          width={width}
          height={26}
          rx={4}
          fill={hexWithAlpha(colour, fill)}
          stroke={colour}
          strokeWidth={1.3}
        />
        <text
          x={x + width / 2}
          y={P.dateRuleY - 17}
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

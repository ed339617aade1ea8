// The countdowns of a day, two at most.

import { memo } from 'react'
import { ddayLabel } from '../../core/ddays/ddays.ts'
import { DailyPageGeometry as P, headerBoxInner } from '../../core/daily/layout.ts'
import type { DayKey, DDay } from '../../core/records/types.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { handStyleOf, rectStyle, type DayColour } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'

const box = headerBoxInner(P.ddayBox)
const gap = 14

export interface DailyDDayStripProps {
  readonly day: DayKey
  readonly ddays: readonly DDay[]
  readonly colour: DayColour
}

export const DailyDDayStrip = memo(function DailyDDayStrip({ day, ddays, colour }: DailyDDayStripProps) {
  const hand = useHand()
  const [titleSize, countSize] = ddays.length > 1 ? [38, 46] : [48, 64]
  return (
    <div
      style={{
        ...rectStyle(box),
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: ddays.length > 1 ? 2 : 0,
        pointerEvents: 'none',
      }}
    >
      {ddays.map((dday) => {
        const title = dday.title || 'D-day'
        const count = ddayLabel(dday.date, day, dday.wd === true)
        const natural = TextFit.width(title, titleSize, hand.id) + gap + TextFit.width(count, countSize, hand.id)
        const scale = Math.max(0.5, Math.min(1, (box.width - 20) / natural))
        const drawn = hand.scale * scale
        return (
          <div key={dday.id} style={{ display: 'flex', alignItems: 'baseline', gap: gap * scale, maxWidth: '100%' }}>
            {/* A title that is too long even at half its size ends early, so that the count stays on the paper. */}
            <span
              style={{
                ...handStyleOf(hand, titleSize * drawn),
                minWidth: 0,
                overflowX: 'clip',
                textOverflow: 'ellipsis',
              }}
            >
              {title}
            </span>
            <span style={{ ...handStyleOf(hand, countSize * drawn, colour.accent), flexShrink: 0 }}>{count}</span>
          </div>
        )
      })}
    </div>
  )
})

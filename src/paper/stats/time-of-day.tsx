// One day as a strip, darker where the last four weeks were painted more often.
import { rectXYWH } from '../../core/base/rect.ts'
import { normaliseHex, PAPER_INK } from '../../core/page/colours.ts'
import { STATS_PAGE_LAYOUT } from '../../core/stats/layout.ts'
import { heatOpacity, heatRuns } from '../../core/stats/scales.ts'
import { hourRangeLabel } from '../../core/stats/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { useTimetableClock } from '../../ui/state/timetable-clock.ts'
import { PaperText } from '../text/paper-text.tsx'
import { TEXT_WEIGHTS } from '../text/role-text.ts'
import { type ChartProps, Dots, Label, multiplied, Rule, StripedStroke, Written } from './parts.tsx'

const { x, y, width, height } = STATS_PAGE_LAYOUT.heat
const HOURS = Array.from({ length: 24 }, (_, row) => row)
/**
 * The dotted lines and the labels step by this width, while the painted runs step by the width of
 * one heat entry. Both divide the same total width, so they line up only while the heat covers
 * exactly one day.
 */
const HOUR_WIDTH = width / HOURS.length
const WORDS_Y = 950

/**
 * The layers go from back to front: dotted hour lines, painted runs, the two rules, then words.
 * The heat passes through `clock.toDisplay` before `heatRuns` joins neighbours, so a run's `from`
 * counts entries in display order and gives its x directly. The order matters, because runs joined
 * before the reordering would carry positions of another order.
 */
export function StatsTimeOfDay({ stats: { heat, peakHour }, colour }: ChartProps) {
  const clock = useTimetableClock()
  // The entry width comes from the length of the heat rather than from 24, so entries may be finer
  // than an hour. With 144 entries, for example, six of them fill one hour column.
  const cell = width / heat.length
  // The first entry with a pen lends the legend its colour. On an empty strip this stays undefined
  // and the legend falls back to the soft ink.
  const somePen = heat.find(({ pen }) => pen)?.pen
  return (
    <>
      <Dots
        gap={6.2}
        d={HOURS.slice(1)
          .map((row) => `M${x + row * HOUR_WIDTH} ${y + 5}v${height - 10}`)
          .join('')}
      />
      <StripedStroke rect={rectXYWH(x, y + 3, width, height - 6)}>
        {heatRuns(clock.toDisplay(heat)).map(({ from, count, hex, strength }) => (
          <rect
            key={from}
            {...rectXYWH(x + from * cell, y, count * cell, height)}
            fill={normaliseHex(hex)}
            opacity={heatOpacity(strength / 10)}
            // Smoothed edges would leave a light seam between neighbours.
            shapeRendering="crispEdges"
          />
        ))}
      </StripedStroke>
      <Rule from={x} to={x + width} y={y} />
      <Rule from={x} to={x + width} y={y + height} />
      {HOURS.map((row) => (
        <Label
          key={row}
          x={x + (row + 0.5) * HOUR_WIDTH}
          y={915}
          anchor="center"
          size={15}
          weight={TEXT_WEIGHTS.bold}
          fill={PAPER_INK.print}
        >
          {clock.hourLabel(row)}
        </Label>
      ))}
      {peakHour === null ? (
        <Written x={x + 4} y={WORDS_Y} size={26}>
          {translate('자주 칠하는 시간대가 진하게 보여요')}
        </Written>
      ) : (
        <PaperText
          x={x + 4}
          y={WORDS_Y}
          role="hand"
          runs={[
            { text: translate('가장 자주 칠한 시간  '), size: 26, fill: PAPER_INK.soft },
            { text: hourRangeLabel(standardClock.hour(peakHour)), size: 30, fill: colour.accent },
          ]}
        />
      )}
      <Legend fill={somePen ? normaliseHex(somePen.hex) : PAPER_INK.soft} />
    </>
  )
}

/**
 * The swatches go through the same `heatOpacity` as the strip, with shares 0.2, 0.4, 0.6, 0.8 and
 * 1, so the two can be compared; the strip's strength of 10 also becomes 1. Swatches start at
 * 1006, 1037, 1068, 1099 and 1130, each 26 wide with a gap of 5, and the last ends at 1156. The
 * first word is anchored at 996, ten units before them.
 */
const Legend = ({ fill }: { fill: string }) => (
  <>
    <Written x={996} y={WORDS_Y} anchor="trailing" size={24}>
      {translate('드물게')}
    </Written>
    {[0, 1, 2, 3, 4].map((step) => (
      <rect
        key={step}
        {...rectXYWH(1006 + 31 * step, 941, 26, 18)}
        rx={3}
        fill={fill}
        opacity={heatOpacity((step + 1) / 5)}
        style={multiplied}
      />
    ))}
    <Written x={x + width} y={WORDS_Y} anchor="trailing" size={24} room={42}>
      {translate('자주')}
    </Written>
  </>
)

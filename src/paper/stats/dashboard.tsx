// The statistics of any planner as a page that was filled in by hand: the whole of it, or one section.
import { type ComponentType, memo, useMemo } from 'react'
import { PAPER_INK, paletteColour } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { computeBookStats, type PlannerStats } from '../../core/stats/compute.ts'
import { STATS_SECTION_IDS, STATS_SECTIONS, type StatsSectionId } from '../../core/stats/layout.ts'
import { sectionSubtitles } from '../../core/stats/texts.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { useToday } from '../../ui/state/today.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { AlignedSvgText } from '../text/paper-text.tsx'
import { measureText, TEXT_WEIGHTS } from '../text/role-text.ts'
import { HandContext, handOfPlanner, useLoadedHand } from '../text/use-hand-font.ts'
import { StatsPensChart, StatsWeekdaysChart, StatsWeeksChart } from './bar-charts.tsx'
import { StatsCalendar } from './calendar.tsx'
import { StatsDDays, StatsOverview } from './head.tsx'
import { StatsMarksChart } from './marks-chart.tsx'
import { type ChartProps, Label, Rule } from './parts.tsx'
import { StatsTimeOfDay } from './time-of-day.tsx'

/**
 * Puts the statistics page together as one SVG of the monthly page size, with a head and a drawing
 * for each section. `useBookStats` computes the figures, `StatsDashboard` hands the same data,
 * stats and colour to the drawings, and this table says which component draws which section. Its
 * type demands an entry for each section id, so a new id does not compile until it has a drawing.
 * The handwriting font travels by context instead of props.
 */
const drawings: Readonly<Record<StatsSectionId, ComponentType<ChartProps & { data: PlannerData }>>> = {
  overview: StatsOverview,
  dday: StatsDDays,
  weeks: StatsWeeksChart,
  highlighters: StatsPensChart,
  timeOfDay: StatsTimeOfDay,
  calendar: StatsCalendar,
  weekdays: StatsWeekdaysChart,
  marks: StatsMarksChart,
}

/**
 * Recomputes when one of the four inputs changes identity, so a planner changed in place would
 * keep its old figures. Otherwise the same object comes back, which lets the memoised dashboard
 * skip a render.
 */
export function useBookStats(data: PlannerData, book: BookEntry | undefined): PlannerStats {
  const today = useToday()
  const weekStart = useWeekStart()
  return useMemo(() => computeBookStats(data, today, weekStart, book), [data, today, weekStart, book])
}

interface DashboardProps {
  readonly data: PlannerData
  readonly stats: PlannerStats
  /** Every section, when absent. */
  readonly only?: StatsSectionId
}

export const StatsDashboard = memo(function StatsDashboard({ data, stats, only }: DashboardProps) {
  useFontsVersion()
  // The sections read this hand through `useHand` for both measuring and writing, so they have to
  // be rendered inside the `HandContext` below.
  const hand = useLoadedHand(handOfPlanner(data.ext))
  const colour = paletteColour(data.prefs.defaultTheme)
  return (
    <HandContext value={hand}>
      <svg
        {...PAGE_DESIGN_SIZE.monthly}
        style={{ position: 'absolute', left: 0, top: 0, isolation: 'isolate', pointerEvents: 'none' }}
      >
        {(only ? [only] : STATS_SECTION_IDS).map((id) => {
          // Drawings place themselves in page coordinates, so a single section appears where it
          // stands on the whole page, not at the top left.
          const Drawing = drawings[id]
          return (
            <g key={id} data-stats-section={id}>
              <SectionHead id={id} />
              <Drawing data={data} stats={stats} colour={colour} />
            </g>
          )
        })}
      </svg>
    </HandContext>
  )
})

/**
 * Spread into the text and also passed to `measureText`, so that the rule starts where the title
 * really ends.
 */
const TITLE = { size: 19.8, weight: TEXT_WEIGHTS.demiBold, tracking: -0.6 }
const SUBTITLE = { size: 15.5, weight: TEXT_WEIGHTS.medium }
const GAP = 13

/**
 * The title stands at the left, the subtitle ends at the right, and the rule fills what lies
 * between. Without a subtitle the rule runs to the right edge.
 */
function SectionHead({ id }: { id: StatsSectionId }) {
  const { title, from, to, headY } = STATS_SECTIONS[id]
  const subtitle = sectionSubtitles[id]?.()
  const y = headY - 1
  // A title measured at 100 starts the rule at `from` + 100 + 13 - 0.6, or 112.4 further on. The
  // negative tracking is added once more to keep the gap even.
  const start = from + measureText(title, 'print', TITLE.size, TITLE.weight, TITLE.tracking) + GAP + TITLE.tracking
  // With `to` at 600 and a subtitle 80 wide the rule ends at 507. Should the texts leave no space,
  // `Rule` draws a width of 0.
  const end = subtitle ? to - measureText(subtitle, 'print', SUBTITLE.size, SUBTITLE.weight) - GAP : to
  return (
    <>
      <AlignedSvgText text={title} x={from} baseline={y + 7} {...TITLE} />
      <Rule from={start} to={end} y={y} height={2.7} fill={PAPER_INK.print} />
      {subtitle && (
        <Label x={to} y={y} anchor="trailing" {...SUBTITLE}>
          {subtitle}
        </Label>
      )}
    </>
  )
}

// The statistics on a phone: the page cut into its sections, each on a card of paper.
import { type CSSProperties, useMemo } from 'react'
import type { BookEntry, PlannerData } from '../../../core/records/types.ts'
import type { PlannerStats } from '../../../core/stats/compute.ts'
import { homeCardSize, STATS_SECTION_IDS, STATS_SECTIONS, type StatsSectionId } from '../../../core/stats/layout.ts'
import { PaperViewContext, plainPaper } from '../../../paper/frame/page-context.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { StatsDashboard, useBookStats } from '../../../paper/stats/dashboard.tsx'
import { StatsHits, type StatsPress } from '../../../paper/stats/hits.tsx'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useDevice } from '../../../ui/state/device.ts'
import './stats.css'

/**
 * Lays the sections of the statistics page out as a column of cards fitted to the window's width.
 * The figures are computed once for the whole dashboard and shared by the cards. A card then draws
 * the page at its own scale, limited to one section, and shifts it so that this section fills the
 * card's window. Presses go to the caller, or run directly when it gives no handler.
 */
interface HomeDashboardProps {
  /** Where the cards begin, in pixels from the window's top; below the form's own bar when absent. */
  readonly top?: number
  readonly book: BookEntry
  /** The open planner, when absent. */
  readonly data?: PlannerData
  readonly onPress?: (press: StatsPress) => void
}

export function HomeDashboard({ top, book, data: given, onPress = ({ run }) => run() }: HomeDashboardProps) {
  // Data from the caller wins; otherwise the component follows the open planner in the store.
  const data = usePlannerStore((planner) => given ?? planner.data)
  const stats = useBookStats(data, book)
  const { stable, insets, reserve } = useDevice((device) => device)
  const room = stable.width - insets.left - insets.right
  // With a given top the padding is a plain 12. Without one it also clears the inset and the
  // reserved bar: an inset of 47 and a reserve of 44 make 103.
  const frame: CSSProperties = {
    top: top ?? 0,
    left: insets.left,
    right: insets.right,
    paddingTop: 12 + (top === undefined ? insets.top + (reserve.top ?? 0) : 0),
    paddingBottom: insets.bottom + 18,
  }
  return (
    <div className="sx-home" style={frame}>
      {STATS_SECTION_IDS.map((id) => (
        <SectionCard key={id} id={id} room={room} data={data} stats={stats} onPress={onPress} />
      ))}
      <span className="sx-home-foot" aria-hidden>
        quillmoor
      </span>
    </div>
  )
}

interface CardProps {
  readonly id: StatsSectionId
  readonly room: number
  readonly data: PlannerData
  readonly stats: PlannerStats
  readonly onPress: (press: StatsPress) => void
}

/**
 * Delay between the entrances of neighbouring cards: the first starts at 0 ms, the third at 70.
 */
const NEXT_CARD_MS = 35

function SectionCard({ id, room, data, stats, onPress }: CardProps) {
  const { title, rect } = STATS_SECTIONS[id]
  // The same scale serves the card's size and the transform. The shift applies before the scaling,
  // so it is in page units: with rect.x 100 and scale 0.5, page x 300 lands at 100.
  const { width, height, scale } = homeCardSize(room, rect)
  // Memoised so that the context value changes with the scale alone; a fresh object would redraw
  // its consumers on each render.
  const view = useMemo(() => ({ ...plainPaper, scale }), [scale])
  return (
    <section
      className="sx-card"
      aria-label={title}
      style={{ width, height, animationDelay: `${STATS_SECTION_IDS.indexOf(id) * NEXT_CARD_MS}ms` }}
    >
      <PaperGrain opacity={0.5} />
      <div className="sx-card-window">
        <div style={{ transform: `scale(${scale}) translate(${-rect.x}px, ${-rect.y}px)` }}>
          <PaperViewContext value={view}>
            <StatsDashboard data={data} stats={stats} only={id} />
            <StatsHits data={data} stats={stats} only={id} onPress={onPress} />
          </PaperViewContext>
        </div>
      </div>
    </section>
  )
}

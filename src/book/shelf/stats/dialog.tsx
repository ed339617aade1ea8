// The statistics on the desktop: a page in the place of the shelf.
import { useEffect, useRef } from 'react'
import type { PlannerData } from '../../../core/records/types.ts'
import { PageFrame, usePagePlace } from '../../../paper/frame/page-frame.tsx'
import { StatsDashboard, useBookStats } from '../../../paper/stats/dashboard.tsx'
import { StatsHits } from '../../../paper/stats/hits.tsx'
import { useEscape } from '../../../ui/overlays/floating.tsx'
import { StatsCorner, type StatsFrameProps, StatsMessage, statsTitle, useStatsSource } from './source.tsx'

/**
 * In units of the page, so it is multiplied by the page's scale: at a scale of 0.5 the corner sits
 * 14 pixels below the page's top.
 */
const BELOW_RINGS = 28

/**
 * The data is a string while the planner is being read or when it cannot be read, and an object
 * once there is something to draw. The place is asked for with the same kind as the frame, so the
 * corner lines up with the page.
 */
export function StatsDialog({ book, name, onClose, onPress }: StatsFrameProps) {
  const { open, data } = useStatsSource(book)
  const page = usePagePlace('monthly')
  const root = useRef<HTMLDivElement>(null)
  // Moves the focus into the dialog once, when it appears; the tabIndex of -1 lets a plain div
  // take it.
  useEffect(() => root.current?.focus({ preventScroll: true }), [])
  useEscape(onClose)
  return (
    <div ref={root} className="sx-root" role="dialog" aria-label={statsTitle(name)} tabIndex={-1}>
      <PageFrame kind="monthly">
        {typeof data === 'string' ? (
          <StatsMessage state={data} />
        ) : (
          <StatsPage book={book} data={data} onPress={onPress} />
        )}
      </PageFrame>
      <StatsCorner
        open={open}
        onClose={onClose}
        style={{ left: page.x + page.width - 10, top: page.y + BELOW_RINGS * page.scale, translate: '-100% 0' }}
      />
    </div>
  )
}

/**
 * A component of its own because useBookStats is a hook and needs real data, which the dialog may
 * not have yet. The drawing and the press areas share one result, so they agree.
 */
export function StatsPage({
  book,
  data,
  onPress,
}: Pick<StatsFrameProps, 'book' | 'onPress'> & { readonly data: PlannerData }) {
  const stats = useBookStats(data, book)
  return (
    <div className="sx-page">
      <StatsDashboard data={data} stats={stats} />
      <StatsHits data={data} stats={stats} onPress={onPress} />
    </div>
  )
}

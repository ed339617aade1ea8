// The statistics over the shelf: a ringed page on a tablet, cards on a phone.
import { useMemo } from 'react'
import { PaperUnderlay } from '../../../book/open/paper-depth.tsx'
import { StatsPage } from '../../../book/shelf/stats/dialog.tsx'
import {
  StatsCorner,
  type StatsFrameProps,
  StatsMessage,
  statsTitle,
  useStatsSource,
} from '../../../book/shelf/stats/source.tsx'
import type { PlannerData } from '../../../core/records/types.ts'
import { PageFrameContext } from '../../../paper/frame/page-context.ts'
import { PageFrame } from '../../../paper/frame/page-frame.tsx'
import { RingStrip } from '../../../paper/frame/ring-strip.tsx'
import type { StatsPress } from '../../../paper/stats/hits.tsx'
import { useClosedByLock, useEscape } from '../../../ui/overlays/floating.tsx'
import { useDevice } from '../../../ui/state/device.ts'
import { useRailSide, useTabletPlan } from '../../tablet/plan.ts'
import { HomeDashboard } from './home-dashboard.tsx'
import './stats.css'

/**
 * Puts the statistics of one planner in a modal layer over the shelf. The source yields either the
 * planner's data or a word for its state, which is shown as a message instead. With data, a wide
 * enough tablet gets the ringed page and other windows the column of cards. A press in either
 * takes the same way: the sheet closes, then the caller acts on it.
 */
const BAR_HEIGHT = 56
/** In a narrower window the page would be too small to read. */
const PAGE_FROM = 600

export function TouchStatsSheet({ book, name, onClose, onPress }: StatsFrameProps) {
  const { open, data } = useStatsSource(book)
  const insets = useDevice((device) => device.insets)
  // Both conditions count: a tablet window 599 wide gets the cards, one of 600 the page.
  const paged = useDevice(({ layout, stable }) => layout.device === 'tablet' && stable.width >= PAGE_FROM)
  // The hook is called first in the expression, so it runs on every render. The corner buttons
  // move left only beside the ringed page.
  const onLeft = useRailSide() === 'left' && paged
  useEscape(onClose)
  useClosedByLock(onClose)
  // Closes before passing the press on, so the sheet is not left lying over the place the press
  // leads to.
  function press(meant: StatsPress): void {
    onClose()
    onPress(meant)
  }
  return (
    <div className="sx-root touch" role="dialog" aria-modal="true" aria-label={statsTitle(name)}>
      {typeof data === 'string' ? (
        <StatsMessage state={data} />
      ) : paged ? (
        <RingedPage book={book} data={data} onPress={press} />
      ) : (
        <HomeDashboard top={insets.top + BAR_HEIGHT} book={book} data={data} onPress={press} />
      )}
      <StatsCorner
        open={open}
        onClose={onClose}
        style={{ top: insets.top + 8, ...(onLeft ? { left: insets.left + 10 } : { right: insets.right + 10 }) }}
      />
    </div>
  )
}

/** Lies where the tablet puts a month. */
function RingedPage({
  book,
  data,
  onPress,
}: Pick<StatsFrameProps, 'book' | 'onPress'> & { readonly data: PlannerData }) {
  // Borrows the monthly plan's first page and its unit, so the statistics page keeps the measures
  // of a month.
  const { pages, u } = useTabletPlan('monthly').layout
  const [{ rect }] = pages
  const room = useMemo(() => ({ ...rect, u }), [rect, u])
  return (
    <PageFrameContext value={room}>
      <PaperUnderlay rect={rect} edge="top" />
      <PageFrame kind="monthly">
        <StatsPage book={book} data={data} onPress={onPress} />
      </PageFrame>
      <RingStrip kind="monthly" rect={rect} u={u} />
    </PageFrameContext>
  )
}

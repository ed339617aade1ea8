// A page of any planner at a small size, only to be looked at.
import { type CSSProperties, memo, useEffect, useMemo, useRef, useState } from 'react'
import { weekKeyOf } from '../core/calendar/weeks.ts'
import { PAGE_DESIGN_SIZE } from '../core/page/sizes.ts'
import type { PageSide } from '../core/page/rings.ts'
import type { DayKey, PageKind } from '../core/records/types.ts'
import { useWeekStart } from '../store/device/week-start.ts'
import type { FrontPage } from '../store/nav/position.ts'
import { type PlannerStore, PlannerStoreContext } from '../store/planner-store.ts'
import { PageFrameContext, type PaperView, PaperViewContext, plainPaper } from './frame/page-context.ts'
import { PageFace } from './page-face.tsx'

export interface PageThumbProps {
  /** Null shows bare paper, while the planner is still being built. */
  readonly store: PlannerStore | null
  readonly kind?: PageKind
  readonly day: DayKey
  readonly slot?: number
  readonly front?: FrontPage | null
  readonly side?: PageSide
  readonly width: number
  /** Drawn at once; others wait until they come into view. */
  readonly eager?: boolean
  readonly className?: string
}

export const thumbHeight = (kind: PageKind, width: number): number =>
  (width * PAGE_DESIGN_SIZE[kind].height) / PAGE_DESIGN_SIZE[kind].width

/** A page rules its lines in whole pixels of the screen, which at the size of a stamp would be bars. */
const RULED_AS = 0.2

const box: CSSProperties = {
  display: 'block',
  flex: 'none',
  // A page is fixed to the window unless something contains it.
  contain: 'strict',
  pointerEvents: 'none',
  textAlign: 'start',
  fontWeight: 400,
  background: '#FCFBF7',
  boxShadow: '0 0 0 0.5px rgba(43, 38, 56, 0.14), 0 1px 4px rgba(43, 38, 56, 0.16)',
}

export const PageThumb = memo(function PageThumb(props: PageThumbProps) {
  const { store, kind = 'daily', day, slot = 0, front = null, side = 'recto', width, eager = false, className } = props
  const height = thumbHeight(kind, width)
  const { ref, seen } = useSeen(eager)
  const week = weekKeyOf(day, useWeekStart())
  const room = useMemo(
    () => ({
      x: 0,
      y: 0,
      width,
      height,
      exact: true,
      screenU: Math.max(RULED_AS, width / PAGE_DESIGN_SIZE[kind].width),
    }),
    [kind, width, height],
  )
  const view = useMemo<PaperView>(() => ({ ...plainPaper, mode: 'still', side }), [side])
  return (
    <div
      ref={ref}
      inert
      data-thumb={kind}
      className={className}
      style={{ ...box, width, height, borderRadius: Math.max(2, width * 0.012) }}
    >
      {store && seen && (
        <PlannerStoreContext value={store}>
          <PaperViewContext value={view}>
            <PageFrameContext value={room}>
              <PageFace kind={kind} day={day} week={week} front={front} slot={slot} interactive={false} />
            </PageFrameContext>
          </PaperViewContext>
        </PlannerStoreContext>
      )}
    </div>
  )
})

function useSeen(eager: boolean) {
  const ref = useRef<HTMLDivElement>(null)
  const [seen, setSeen] = useState(eager)
  useEffect(() => {
    if (seen) return
    const watcher = new IntersectionObserver((boxes) => boxes.some((one) => one.isIntersecting) && setSeen(true))
    watcher.observe(ref.current!)
    return () => watcher.disconnect()
  }, [seen])
  return { ref, seen }
}

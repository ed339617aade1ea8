// The month of the touch forms: an upright sheet of its own layout, which scrolls and zooms.
import { type ReactNode, useEffect, useMemo, useRef } from 'react'
import type { Size } from '../../../core/base/rect.ts'
import { MONTH_PAGE_LAYOUT, PHONE_MONTH_LAYOUT, phoneMonthGridBox } from '../../../core/monthly/layout.ts'
import { pageLooks } from '../../../core/page-plan/looks.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { belowTopBar } from '../../../core/touch/phone-bars.ts'
import type { FaceProps } from '../../../paper/faces.tsx'
import { PaperViewContext, usePaperView } from '../../../paper/frame/page-context.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { acquirePageLongPress } from '../../../paper/gestures/long-press.ts'
import { MonthlyPageFace } from '../../../paper/monthly/monthly-face.tsx'
import { useMonthFacts } from '../../../paper/monthly/monthly-page.tsx'
import { DatedPaperItems } from '../../../paper/pads/layer/paper-items-layer.tsx'
import { useNav } from '../../../store/nav/nav-store.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { Boundary } from '../../../ui/boundary.tsx'
import { useDevice } from '../../../ui/state/device.ts'
import { useToday } from '../../../ui/state/today.ts'
import { ZoomPill } from '../zoom-pill.tsx'
import { useLineInSight, type WritingEnd } from './line-in-sight.ts'
import { MonthSheet } from './month-sheet.tsx'
import { useNearWhileWritten } from './near-while-written.ts'
import { usePinchZoom } from './pinch-zoom.ts'
import './month.css'

/** Distances from the window's edges. */
export interface MonthFrame {
  readonly top: number
  readonly left: number
  readonly right: number
  readonly bottom: number
  readonly zIndex?: number
}

interface TouchMonthlyPageProps {
  /** The whole screen without it. */
  readonly frame?: MonthFrame
  /** Room for bars that float over the sheet. */
  readonly under?: { readonly top: number; readonly bottom: number }
  /**
   * The effect that scrolls to the written line depends on this function, so pass one that stays
   * the same between renders; a new one each time would set up the listening again.
   */
  readonly writingEnd?: WritingEnd
}

/**
 * Without a keyboard the end is infinitely far down, and the smaller value, the lower edge of the
 * scroller, holds.
 */
const atKeyboard: WritingEnd = (top) => top ?? Infinity

const MARGIN = 8

/** Pads and stickers lie on the sheet as on the page, and as far below the weekdays: those of its first days cover no weekday. */
const itemsScale = PHONE_MONTH_LAYOUT.width / PAGE_DESIGN_SIZE.monthly.width
/**
 * Chosen so that `itemsTop` plus the scaled top of the page's grid gives the top of this grid.
 */
const itemsTop = PHONE_MONTH_LAYOUT.grid.top - MONTH_PAGE_LAYOUT.grid.y * itemsScale

/**
 * The scroller fills its frame and pads itself for the bars, so the paper can pass beneath them.
 * Zooming hands the sheet a larger width, from which it is laid out anew; only during a pinch is
 * it transformed.
 */
export function TouchMonthlyPage({ frame, under, writingEnd = atKeyboard }: TouchMonthlyPageProps) {
  const month = useNav((nav) => nav.day.slice(0, 7))
  const book = usePlannerStore((planner) => planner.dataOf)
  const look = usePlannerStore((planner) => pageLooks(planner.data.ext).m)
  const insets = useDevice((device) => device.insets)
  const screenWidth = useDevice((device) => device.stable.width)
  // Without a frame only the side insets narrow the scroller. Those above and below go into the
  // padding.
  const place = frame ?? { top: 0, left: insets.left, right: insets.right, bottom: 0 }
  const room = screenWidth - place.left - place.right
  // A room of 390 leaves 374 for the paper. Below 240 it shrinks no further and reaches beyond its
  // room.
  const width = Math.max(240, room - 2 * MARGIN)
  // Bars named by the caller come first. Otherwise a frame is taken to begin below any bar, and
  // the whole screen starts under its own top bar.
  const barBottom = under?.top ?? (frame ? 0 : belowTopBar(insets.top))
  const [scroller, sheet] = [useRef<HTMLDivElement>(null), useRef<HTMLDivElement>(null)]
  // The key holds all that makes it another sheet: a change of book, month or look returns to the
  // whole width.
  const { z, reset, zoomTo } = usePinchZoom(
    scroller,
    sheet,
    { x: MARGIN, y: barBottom + 12 },
    `${book} ${month} ${look}`,
  )
  useNearWhileWritten(scroller, { z, zoomTo })
  useLineInSight(scroller, barBottom, writingEnd)
  // The function is the effect itself: React calls it on mounting, and what it answers is the
  // cleanup.
  useEffect(acquirePageLongPress, [])
  // The first value has to equal the `y` of the pad given to `usePinchZoom`, which measures from
  // there where a finger lies on the sheet.
  const padding = `${barBottom + 12}px 0 ${(under?.bottom ?? insets.bottom) + 18}px`
  return (
    <>
      <div
        ref={scroller}
        className="ph-monthly"
        data-phone-monthly={month}
        data-month-zoom={Math.round(z * 100)}
        style={{ ...place, padding }}
      >
        {/* What is open or half typed on a month ends with it. */}
        <Boundary key={`${book} ${month}`} name="month">
          <div ref={sheet} className="ph-monthly-zoom">
            {look === 'ledger' ? (
              <LedgerPages month={month} width={width * z} />
            ) : (
              <CalendarPage month={month} look={look} width={width * z} />
            )}
          </div>
        </Boundary>
        <footer>quillmoor</footer>
      </div>
      <ZoomPill zoom={z} centreX={place.left + room / 2} top={place.top + barBottom + 4} onFit={reset} />
    </>
  )
}

/**
 * Draws nothing until there are facts. Pads and stickers are only seen here: they lie in an inert
 * layer, so presses go to the sheet below.
 */
function CalendarPage({ month, look, width }: { month: string; look: 'todo' | 'events'; width: number }) {
  const facts = useMonthFacts(month)
  // Whether today falls in this month, by its first seven characters. The box is reckoned with it,
  // as only the current month has a card of today.
  const current = useToday().startsWith(month)
  if (!facts) return null
  const box = phoneMonthGridBox(facts.grid, current)
  return (
    <Paper width={width} design={{ width: PHONE_MONTH_LAYOUT.width, height: box.height }} corner={18}>
      <MonthSheet facts={facts} box={box} look={look} />
      <div className="ph-monthly-pads" inert style={{ ...PAGE_DESIGN_SIZE.monthly, top: itemsTop, scale: itemsScale }}>
        <DatedPaperItems {...faceOf(month, 0)} interactive={false} />
      </div>
    </Paper>
  )
}

/**
 * Shows the pages of the monthly spread one below the other, both at full width; with the summary
 * alone, just slot 0. Unlike on the calendar, the items can be used here.
 */
function LedgerPages({ month, width }: { month: string; width: number }) {
  const summaryOnly = usePlannerStore((planner) => pageLooks(planner.data.ext).mv === 'sum')
  return (summaryOnly ? [0] : [0, 1]).map((slot) => (
    <Paper key={slot} width={width} design={PAGE_DESIGN_SIZE.monthly} corner={12}>
      <MonthlyPageFace {...faceOf(month, slot)} />
      <DatedPaperItems {...faceOf(month, slot)} />
    </Paper>
  ))
}

/**
 * The first day stands for the month, as day and as week: '2025-03' gives '2025-03-01' for both.
 */
function faceOf(month: string, slot: number): FaceProps {
  const day = `${month}-01`
  return { kind: 'monthly', face: 'monthly', day, week: day, front: null, slot, insert: null, interactive: true }
}

/**
 * Children draw in units of `design` and are scaled as a whole. A transform takes no part in the
 * layout, so the outer box is given the scaled size: a design of 1200 by 1000 at width 600 has
 * scale 0.5 and takes 500 in height.
 */
function Paper({
  width,
  design,
  corner,
  children,
}: {
  width: number
  design: Size
  corner: number
  children: ReactNode
}) {
  const outer = usePaperView()
  const scale = width / design.width
  // Replaces only the scale of the surrounding view. Remembered, because a new object on each
  // render would make all readers of the context render too.
  const view = useMemo(() => ({ ...outer, scale }), [outer, scale])
  return (
    <div
      className="ph-monthly-sheet"
      style={{ width, height: design.height * scale, borderRadius: corner, background: PAPER_INK.paper }}
    >
      <PaperViewContext value={view}>
        <div data-page-kind="monthly" style={{ ...design, transform: `scale(${scale})` }}>
          <PaperGrain opacity={0.5} />
          {children}
        </div>
      </PaperViewContext>
    </div>
  )
}

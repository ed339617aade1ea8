// The tablet's desk, as its pads need it, and the memo page beside a single page.
import { useEffect, useMemo, useRef } from 'react'
import { useSame } from '../../book/open/book-reports.ts'
import { MemoPage } from '../../book/open/memo-page.tsx'
import { type Rect, rectCentre, rectHolds, rectRight, rectXYWH } from '../../core/base/rect.ts'
import { tabletBookFrame } from '../../core/pads/desk/book-frame.ts'
import { decorateSheetRect } from '../../core/pads/desk/decorate-sheet.ts'
import { memoFrame, memoPageDays } from '../../core/pads/desk/memo-page.ts'
import { touchCamera } from '../../core/pads/desk/touch-side.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { memoDayOf, type TabletDeskScene } from '../../core/touch/pads/model.ts'
import { bindingAxis } from '../../core/touch/tablet-layout.ts'
import { toPageCoords, toScreenRect, type ZoomView } from '../../core/touch/zoom-view.ts'
import { ZOOM } from '../../core/touch/zoom.ts'
import { useMemoView } from '../../paper/pads/desk/memo-view.ts'
import { useDeskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { usePadDrawerTab } from '../../paper/pads/drawer/drawer-store.ts'
import { writeZoomOn } from '../../store/device/desk.ts'
import { isEditable } from '../../store/kernel.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useToday } from '../../ui/state/today.ts'
import { type TouchDeskSurface, usePageInFront } from '../touch/pads/desk.ts'
import { memoLeadSlot } from '../touch/pads/memo-lead.ts'
import { TouchPadSurface } from '../touch/pads/surface.tsx'
import type { ShownPlan } from './plan.ts'
import { returnToView, useZoomUi, zoomController } from './zoom.ts'

/** A pad is brought closer until it is this wide, but the desk stays in view. */
const WRITING = { side: 220, mostZoom: 0.9 }

/**
 * Draws the pads from the surface that `useTabletSurface` makes, and nothing while that is null.
 * In a single layout the memo page is drawn here too, before the pads.
 */
export function TabletDeskPads({ plan }: { plan: ShownPlan }) {
  const surface = useTabletSurface(plan)
  if (!surface) return null
  const { scene } = surface
  const { pages, book } = plan.layout
  const beside =
    scene.memo && !book && memoFrame({ layout: 'single', axis: 'h', kind: 'daily', page: pages[0].rect, memo: true }).M
  // Also the key of the memo page, so another day mounts a fresh one instead of changing the old
  // one.
  const day = memoDayOf(scene)
  return (
    <>
      {beside && scene.memoPage && day && (
        <MemoPage key={day} page={scene.memoPage} rect={beside} spoken={dayLabel(day)} fadeIn shadow />
      )}
      <TouchPadSurface surface={surface} />
    </>
  )
}

/**
 * Gathers what the scene depends on from the stores and hands it to `touchWorldPages`. The hooks
 * run on every render, also while the planner is not yet editable and the answer is null.
 */
function useTabletSurface(plan: ShownPlan) {
  const ready = usePlannerStore(isEditable)
  const page = usePageInFront()
  const today = useToday()
  const rest = useZoomUi((ui) => ui.rest)
  // The selector answers with a boolean, so planner changes render this again only when the answer
  // flips.
  const leads = usePlannerStore((planner) => memoLeadSlot(planner) === null)
  const memoView = useMemoView()
  const inBook = useSame(useDeskSpreadView(({ view }) => view?.memo?.page ?? null))
  const menuOpen = usePadDrawerTab() !== null
  const memoPage = inBook ?? page
  const beside = memoView && !plan.layout.book
  // With the memo view on and no book, a memo page needs both a null lead slot and at least one
  // memo day. In the other cases the open spread decides by having a memo page or not.
  const memo = beside ? leads && memoPageDays(memoPage, today).length > 0 : inBook !== null
  useViewOfMemo(beside, memo)
  return useMemo(
    () => (ready ? touchWorldPages(plan, rest, { inFront: page, today, memoPage, memo, menuOpen }) : null),
    [ready, plan, rest, page, today, memoPage, memo, menuOpen],
  )
}

/** A page that has no memo page beside it, or none any more, is shown whole, and the next one that has one as it was seen before. */
function useViewOfMemo(open: boolean, memo: boolean): void {
  // A ref, since it only carries the last state from one effect to the next and must not cause a
  // render.
  const before = useRef<{ readonly memo: boolean; readonly left: ZoomView | null } | null>(null)
  useEffect(() => {
    const [last, { view }] = [before.current, zoomController]
    // Only a view smaller than the whole page is left and remembered. Say a page with a memo is
    // seen at 0.8 and the next has none: `left` keeps that view and the zoom fits. When a memo
    // page comes again, `returnToView` gets the 0.8 view back. Once `open` is false, the memory is
    // dropped.
    const leaves = !memo && last?.memo && view.z < 1
    before.current = open ? { memo, left: leaves ? view : null } : null
    if (leaves) zoomController.fit()
    else if (open && memo && last?.left) returnToView(last.left)
  }, [open, memo])
}

type OnPaper = Pick<TabletDeskScene, 'inFront' | 'today' | 'memoPage' | 'memo'> & { readonly menuOpen: boolean }

/**
 * Builds the scene in screen coordinates from the layout, which is in page coordinates, and adds
 * the functions by which pads move the camera.
 */
function touchWorldPages(
  { layout: { book, pages, u, bar }, visible, kind, side, railRoom, screen }: ShownPlan,
  rest: ZoomView,
  { menuOpen, ...shown }: OnPaper,
): TouchDeskSurface & { readonly scene: TabletDeskScene } {
  // Uses the view at rest and not the one in motion, so the scene keeps still during a pinch and
  // is made anew when `rest` changes.
  const seen = (rect: Rect) => toScreenRect(rest, rect)
  const { z } = rest
  const paper = book?.bounds ?? pages[0].rect
  // The strip lies just outside `visible`: on the left it ends where `visible` begins, on the
  // right it starts at its right edge. It serves as the bar when the layout has none.
  const rail = rectXYWH(side === 'left' ? visible.x - railRoom : rectRight(visible), 0, railRoom, screen.height)
  const sheet = kind === 'daily' ? 'daily' : 'weekly'
  const { rings } = tabletBookFrame({ page: sheet, u, pages: [paper], zoom: rest }, { view: visible })
  const scene: TabletDeskScene = {
    device: 'tablet',
    ...shown,
    ...(book
      ? { layout: 'book', verso: seen(book.verso), recto: seen(book.recto) }
      : { layout: 'single', page: seen(paper), attachments: rings ? [rings] : [] }),
    axis: bindingAxis(kind),
    kind: kind === 'monthly' ? 'month' : kind,
    papers: pages.filter(({ slot }) => slot !== 'verso' || !shown.memo).map(({ rect }) => seen(rect)),
    menu: menuOpen ? decorateSheetRect(visible) : null,
    bars: [bar ?? rail],
    visible,
    z,
  }
  // The layer's scale is the inverse of the zoom at rest: at z 0.8 it is 1.25.
  return {
    scene,
    layer: { ox: rest.x, oy: rest.y, scale: 1 / z },
    approach,
    reveal(pads) {
      // Works in screen coordinates under `rest`, so the centre of the answer must go back through
      // `toPageCoords` with that same view before the zoom can show it.
      const shows = touchCamera({ paper: seen(paper), pads, view: visible, z, minZ: ZOOM.min, maxZ: 0.98, margin: 6 })
      zoomController.show(shows.z, toPageCoords(rest, rectCentre(shows.box)))
    },
    fit: () => zoomController.fit(),
    keepView() {
      // The view is read when `keepView` is called, and the function it returns drives back to
      // just that one.
      const { view } = zoomController
      return () => zoomController.drive(view)
    },
  }
}

/**
 * Answers null when it moved nothing, else a function that undoes the move.
 */
function approach(box: Rect): (() => void) | null {
  const { view, enabled, currentFrame: frame } = zoomController
  if (!enabled || !frame) return null
  // With the writing zoom on, a pad 165 wide at z 0.5 asks for 0.5 × 220 / 165, about 0.67. One
  // 110 wide asks for 1 and is held at 0.9 below. The lower bound of 1 keeps an empty box from
  // dividing by zero.
  const wanted = writeZoomOn() ? (view.z * WRITING.side) / Math.max(1, box.width) : view.z
  const z = Math.min(WRITING.mostZoom, wanted)
  // A pad already in sight is left alone unless it would come visibly closer. One out of sight is
  // shown in any case, even if z gets smaller by it.
  if (z <= view.z + 0.001 && rectHolds(frame.visible, box)) return null
  zoomController.show(z, toPageCoords(view, rectCentre(box)))
  // On a tablet that was turned meanwhile the view would lie elsewhere.
  return () => (zoomController.currentFrame?.width === frame.width ? returnToView(view) : zoomController.fit())
}

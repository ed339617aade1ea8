// The tablet's desk and what lies on it: one page or the open book, in layers that shift, zoom and lift.
import { memo, type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { DeskStripCanvas } from '../../book/desk/desk-strip.tsx'
import { DeskLight, DeskWorld } from '../../book/desk/world-layers.tsx'
import { OpenBook } from '../../book/open/open-book.tsx'
import { PaperDepth, PaperUnderlay } from '../../book/open/paper-depth.tsx'
import { SlotFlip } from '../../book/open/slot-flip.tsx'
import type { Rect } from '../../core/base/rect.ts'
import { rectKey } from '../../core/desk/layout.ts'
import { memoFrame } from '../../core/pads/desk/memo-page.ts'
import { ringSideOf } from '../../core/page/rings.ts'
import type { PageKind } from '../../core/records/types.ts'
import { liftedLayout, type TabletLayout } from '../../core/touch/tablet-layout.ts'
import type { TouchedPaper } from '../../core/touch/tablet-zones.ts'
import { PageFrameContext } from '../../paper/frame/page-context.ts'
import { RingStrip } from '../../paper/frame/ring-strip.tsx'
import { acquirePageLongPress } from '../../paper/gestures/long-press.ts'
import { deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { tabletDeskCamera } from '../touch/desk/tablet-camera.ts'
import { installScrollGuard } from '../touch/scroll-guard.ts'
import { TouchPage } from '../touch/touch-page.tsx'
import { TabletDesk, TabletDeskLight } from './desk.tsx'
import { connectZoom } from './desk-keys.ts'
import { shownLift, useFieldLift } from './field-lift.ts'
import { bindTouchGestures } from './gestures.ts'
import type { ShownPlan } from './plan.ts'
import { zoomController } from './zoom.ts'

interface TabletStageProps {
  readonly plan: ShownPlan
  /** Something else shows in the paper's place. */
  readonly bare: boolean
  /** What lies beside the paper and moves with it. */
  readonly children?: ReactNode
}

/**
 * Three nested elements carry the movement: `group` goes to the touch gestures, `zoom` to the
 * zoom, and `lifted` is shifted up by this component itself. With an element apiece, one layer's
 * shift or scale does not overwrite another's. The desk and its lights lie outside all three, so
 * they are not moved along with the paper.
 */
export function TabletStage({ plan, bare, children }: TabletStageProps) {
  const { screen, kind, layout } = plan
  const stage = useRef<HTMLDivElement>(null)
  const group = useRef<HTMLDivElement>(null)
  const zoom = useRef<HTMLDivElement>(null)
  const lifted = useRef<HTMLDivElement>(null)
  const lift = useFieldLift(lifted)

  // The touch areas are worked out when a gesture asks, not when React draws, because they depend
  // on things that change without a new plan: the lift read from the element, the memo found in
  // the document and the state of the spread. The layout is shifted by the lift first, so a finger
  // is matched with the paper where it is seen.
  const paper = useLatest(() => (bare ? null : touchedPaper(kind, liftedLayout(layout, shownLift(lifted.current)))))
  useLayoutEffect(() => connectZoom(stage.current!, zoom.current!), [])
  // The arrow reads `paper.current` at the time of the call. Handing over the function found there
  // now would tie the gestures to the plan and `bare` of this one render.
  useEffect(() => bindTouchGestures(stage.current!, group.current!, () => paper.current()), [paper])
  useEffect(() => installScrollGuard('.tb-stage'), [])
  useEffect(acquirePageLongPress, [])
  // A layout effect, so the zoom controller knows the new frame before the browser paints it.
  // While the stage is bare there is no paper to zoom, and the controller gets no frame.
  useLayoutEffect(() => tellFrame(bare ? null : plan), [plan, bare])

  return (
    <div ref={stage} className="tb-stage" style={{ width: screen.width, height: screen.height }}>
      <TabletDesk />
      <DeskWorld camera={tabletDeskCamera} frameKey={[screen.width, screen.height, rectKey(paperBox(layout))].join()} />
      <div ref={group} className="tb-group">
        <div ref={zoom} className="tb-zoom">
          <div ref={lifted} className="tb-lift" style={{ translate: lift ? `0 ${-lift}px` : undefined }}>
            {!bare && <Paper kind={kind} layout={layout} />}
            {children}
          </div>
        </div>
      </div>
      <TabletDeskLight />
      <DeskLight camera={tabletDeskCamera} />
      {lift > 0 && screen.insets.top > 0 && (
        <div className="tb-status-scrim" style={{ height: screen.insets.top }}>
          <DeskStripCanvas y={0} height={screen.insets.top} />
        </div>
      )}
    </div>
  )
}

/**
 * The bounds of the open book, or the rectangle of the single page. It hands out the object held
 * by the layout and not a copy, and `Paper` relies on that when it compares boxes by identity.
 */
const paperBox = ({ book, pages }: TabletLayout): Rect => book?.bounds ?? pages[0].rect

/**
 * Gives the controller the measurements and, apart from them, a `form` that names the arrangement.
 * Joined into one string, the form can be compared by value although every plan is an object of
 * its own.
 */
function tellFrame(plan: ShownPlan | null): void {
  if (!plan) return zoomController.setFrame(null, null)
  const { screen, kind, layout, visible, side, railRoom } = plan
  const size = { width: screen.width, height: screen.height }
  zoomController.setFrame(
    { ...size, visible, paper: paperBox(layout), pageHeight: layout.pages[0].rect.height },
    { ...size, form: [kind, layout.arrangement, side, railRoom].join() },
  )
}

/** A closed book has a page on one side only. */
function touchedPaper(kind: PageKind, { book, pages, u }: TabletLayout): TouchedPaper {
  // No open book: the first page serves as the frame for the memo. The memo counts as open only on
  // a daily page and only if its element is in the document; where `memoFrame` yields no place for
  // it, the answer is null.
  if (!book) {
    const open = kind === 'daily' && document.querySelector('[data-memo-page]') !== null
    return {
      kind,
      pages,
      u,
      memo: memoFrame({ layout: 'single', axis: 'h', kind: 'daily', page: pages[0].rect, memo: open }).M ?? null,
    }
  }
  const { view } = deskSpreadView.getState()
  // The spread state can be empty or still belong to another kind than the plan. Until the two
  // agree no page can be touched, so a finger does not reach a page that is not the one shown.
  if (view?.kind !== kind) return { kind, pages: [], u, memo: null }
  // Tells which sides have a page at this spread. With `last` at 3, spread 0 has the recto alone,
  // spreads 1 and 2 have both sides, and spread 3 has the verso alone. A `last` of null sets no
  // end, so the recto is there on every spread. The slot `main` belongs to the single page and is
  // refused here.
  const holds = { verso: view.spread > 0, recto: view.last === null || view.spread < view.last, main: false }
  return { kind, pages: pages.filter(({ slot }) => holds[slot]), u, memo: view.memo ? book.verso : null }
}

/**
 * Memoised so that a change of the lift, which redraws the stage, leaves the paper alone. The
 * comparison is shallow: a layout rebuilt with equal numbers still draws the paper again.
 */
const Paper = memo(function Paper({ kind, layout }: { kind: PageKind; layout: TabletLayout }) {
  const { book, u } = layout
  const box = paperBox(layout)
  // A book springs out of the page that lay there before it, and the page out of the book.
  const [seen, setSeen] = useState<{ box: Rect; before: Rect | null }>({ box, before: null })
  // Setting state during the render makes React start this component over before it draws the
  // children, so they get the new box together with the one before it. The test is by identity and
  // settles on the second pass, because the box comes from the same layout object. A box built
  // afresh in each render would loop.
  if (seen.box !== box) setSeen({ box, before: seen.box })
  // The slot is also the key of `SlotFlip`. Going from page to book mounts a new one, which enters
  // from the earlier box; a change of size within the same slot keeps the mounted one.
  const slot = book ? 'book' : 'main'
  return (
    <SlotFlip key={slot} slot={slot} rect={box} kind={kind} enterFrom={seen.before}>
      {book ? <OpenBook kind={kind} geo={book} u={u} /> : <SinglePage kind={kind} rect={box} u={u} />}
    </SlotFlip>
  )
})

function SinglePage({ kind, rect, u }: { kind: PageKind; rect: Rect; u: number }) {
  // Kept by `useMemo` because it is a context value: a new object in every render would redraw all
  // that read the context, even with the same rectangle.
  const room = useMemo(() => ({ ...rect, u }), [rect, u])
  const edge = ringSideOf(kind)
  return (
    <PageFrameContext value={room}>
      <PaperUnderlay rect={rect} edge={edge} />
      <TouchPage kind={kind} />
      <PaperDepth rect={rect} layer="over" edge={edge} />
      {kind === 'monthly' && <RingStrip kind={kind} rect={rect} u={u} />}
    </PageFrameContext>
  )
}

// The open page in the planner window. A window in the shape of the page is the page; a larger one is the desk it lies on.
import { memo, type ReactNode, useEffect, useMemo } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { usePlannerPicker } from '../../book/shelf/planner-picker.ts'
import { CornerTurnTargets } from '../../book/turn/corner-target.tsx'
import { PageLayer } from '../../book/turn/page-layer.tsx'
import { installTouchTurns } from '../../book/turn/touch-turns.ts'
import { ringStripRect } from '../../core/page/rings.ts'
import { fitPage, pageLetterboxed } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { pageOnDesk } from '../../core/window/page-frames.ts'
import { spreadInWindow, spreadOnDesk } from '../../core/window/spread-frames.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { PageFrameContext, PaperViewContext, type PaperView } from '../../paper/frame/page-context.ts'
import { BindingRings } from '../../paper/frame/rings.tsx'
import { useNav } from '../../store/nav/nav-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { shapeOf, useLaidOutUnderVeil, usePageRoom } from './chrome/morph.ts'
import { holdOnePage } from './spread/spread-hold.ts'
import { afterStart, beforeFirstNeed } from '../../ui/after-start.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { openComposerCreate } from '../../ui/state/composer.ts'
import './main.css'

/**
 * These modules are named only inside functions, so loading this one does not by itself pull them
 * in.
 */
const CapturePaperCurl = afterStart(async () => (await import('../../book/turn/curl-overlay.tsx')).CapturePaperCurl)
const DeskHome = beforeFirstNeed(async () => (await import('../../book/shelf/desk-home.tsx')).DeskHome)
const PagePalette = afterStart(async () => (await import('../palette/page-palette.tsx')).PagePalette)
const DeskSpreadView = onFirstNeed(async () => (await import('./spread/desk-spread-view.tsx')).DeskSpreadView)

export function OpenPage() {
  // While the veil comes, this may lag behind the shared state. Kind and spread are both taken
  // from this one value, so that the page and the room it is laid out for change together.
  const shape = useLaidOutUnderVeil(useShared(shapeOf))
  const kind = shape === 'spread' ? 'daily' : shape
  const atHome = usePlannerPicker((picker) => picker.open)
  // What holdOnePage returns serves as the cleanup, so the hold ends when the picker closes or
  // this view goes.
  useEffect(() => (atHome ? holdOnePage() : undefined), [atHome])
  return (
    <Desk kind={kind} spread={shape === 'spread'}>
      <SinglePage kind={kind} hidden={atHome} />
      {atHome && <DeskHome kind={kind} onNewPlanner={openComposerCreate} />}
    </Desk>
  )
}

/**
 * Reads the position itself, so turning a page renders this part and not the desk around it. When
 * the picker opens it is hidden rather than unmounted and keeps its state; otherwise `contents`
 * leaves the wrapper without a box of its own.
 */
const SinglePage = memo(function SinglePage({ kind, hidden }: { kind: PageKind; hidden: boolean }) {
  const { day, week, front, slot } = useNav((nav) => nav)
  // The empty list installs the touch turns once per mount, with the returned function as cleanup.
  useEffect(installTouchTurns, [])
  return (
    <div className="mv-page" style={{ display: hidden ? 'none' : 'contents' }}>
      <PageLayer kind={kind} day={day} week={week} front={front} slot={slot} />
      <CapturePaperCurl kind={kind} />
      <CornerTurnTargets kind={kind} />
    </div>
  )
})

/** Gives its pages their place in the window; with `spread` the open book lies there in place of them. */
export function Desk({ kind, spread = false, children }: { kind: PageKind; spread?: boolean; children?: ReactNode }) {
  // Hides the global `window` in this function. During a glide the answer depends on the shape
  // asked for: the page being left gets its old room, another one the room that is coming.
  const window = usePageRoom(spread ? 'spread' : kind)
  const edge = useShared((shared) => shared.paletteEdge)
  // Without a window of its own the palette lies on the desk as well.
  const hasPalette = getBridge().palette.window === 'none'
  // A single page without a palette gets the window's own rectangle, the same object. Memoised
  // because it is a context value, where a new object would render its readers again, and because
  // its identity is compared below.
  const room = useMemo(() => {
    if (spread) return hasPalette ? spreadOnDesk(window, edge) : spreadInWindow(window)
    return hasPalette ? pageOnDesk(window, kind, edge) : window
  }, [hasPalette, window, kind, spread, edge])
  // For a spread this compares objects, not sizes: an equal copy of the window's rectangle would
  // count as lying on a desk. A single page is on the desk beside a palette, or when its shape
  // leaves part of the window free.
  const onDesk = spread ? room !== window : hasPalette || pageLetterboxed(window, kind)
  // On the desk the rings are drawn whole; beside a window in the shape of the page they have a window of their own.
  const view = useMemo<PaperView>(
    () => ({ mode: 'live', side: 'recto', scale: 1, strands: hasPalette ? 'off' : 'live', nowLine: true }),
    [hasPalette],
  )
  // Both contexts enclose the palette and the rings as well as the pages, so all of them read the
  // same room. An open book gets neither the single page's shadow nor these rings.
  return (
    <PaperViewContext value={view}>
      <PageFrameContext value={room}>
        {onDesk && <DeskTop page={spread ? null : fitPage(kind, room)} />}
        {spread ? <DeskSpreadView room={room} onDesk={onDesk} /> : children}
        {hasPalette && !spread && <DeskRings kind={kind} page={fitPage(kind, room)} />}
        {hasPalette && <PagePalette kind={kind} page={room} room={window} />}
      </PageFrameContext>
    </PaperViewContext>
  )
}

type PlacedPage = ReturnType<typeof fitPage>

const DeskTop = ({ page }: { page: PlacedPage | null }) => (
  <div className="mv-desk">{page && <div className="mv-shadow" style={rectStyle(page)} />}</div>
)

/**
 * Takes the page as already fitted, so its scale and place have to come from the same room as the
 * page that is drawn.
 */
export function DeskRings({ kind, page }: { kind: PageKind; page: PlacedPage }) {
  // The strip may reach past the page to the left or at the top, and the larger of the two
  // distances is how far it stands out. With the page at 100, 40 and the strip at 80, 40 that is
  // max(20, 0) = 20.
  const { x, y, width, height } = ringStripRect(page, kind)
  return (
    <div data-qm-rings="" className="mv-rings">
      <BindingRings
        kind={kind}
        u={page.scale}
        outside={Math.max(page.x - x, page.y - y)}
        width={width}
        height={height}
        style={{ position: 'absolute', left: x, top: y }}
      />
    </div>
  )
}

// The open page in the planner window. A window in the shape of the page is the page; a larger one is the desk it lies on.
import { type ReactNode, useEffect, useMemo } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { DeskHome } from '../../book/shelf/desk-home.tsx'
import { usePlannerPicker } from '../../book/shelf/planner-picker.ts'
import { CornerTurnTargets } from '../../book/turn/corner-target.tsx'
import { CapturePaperCurl } from '../../book/turn/curl-overlay.tsx'
import { PageLayer } from '../../book/turn/page-layer.tsx'
import { installTouchTurns } from '../../book/turn/touch-turns.ts'
import { ringStripRect } from '../../core/page/rings.ts'
import { fitPage, pageLetterboxed } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { pageOnDesk } from '../../core/window/page-frames.ts'
import { PageFrameContext, PaperViewContext, type PaperView } from '../../paper/frame/page-context.ts'
import { BindingRings } from '../../paper/frame/rings.tsx'
import { useNav } from '../../store/nav/nav-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { PagePalette } from '../palette/page-palette.tsx'
import { usePageRoom } from './chrome/morph.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import './main.css'

export function OpenPage() {
  const kind = useShared((shared) => shared.kind)
  const { day, week, front, slot } = useNav((nav) => nav)
  useEffect(installTouchTurns, [])
  const atHome = usePlannerPicker((picker) => picker.open)
  return (
    <Desk kind={kind}>
      <div style={{ display: atHome ? 'none' : 'contents' }}>
        <PageLayer kind={kind} day={day} week={week} front={front} slot={slot} />
        <CapturePaperCurl kind={kind} />
        <CornerTurnTargets kind={kind} />
      </div>
      {atHome && <DeskHome kind={kind} onNewPlanner={askForPlanner} />}
    </Desk>
  )
}

const askForPlanner = () => overlayStore.getState().setOnboarding(true)

/** Gives its pages their place in the window. */
export function Desk({ kind, children }: { kind: PageKind; children: ReactNode }) {
  const window = usePageRoom()
  const edge = useShared((shared) => shared.paletteEdge)
  // Without a window of its own the palette lies on the desk as well.
  const hasPalette = getBridge().palette.window === 'none'
  const onDesk = hasPalette || pageLetterboxed(window, kind)
  const room = useMemo(() => (hasPalette ? pageOnDesk(window, kind, edge) : window), [hasPalette, window, kind, edge])
  // On the desk the rings are drawn whole; beside a window in the shape of the page they have a window of their own.
  const view = useMemo<PaperView>(
    () => ({ mode: 'live', side: 'recto', scale: 1, strands: hasPalette ? 'off' : 'live', nowLine: true }),
    [hasPalette],
  )
  return (
    <PaperViewContext value={view}>
      <PageFrameContext value={room}>
        {onDesk && <DeskTop page={fitPage(kind, room)} />}
        {children}
        {hasPalette && <DeskRings kind={kind} page={fitPage(kind, room)} />}
        {hasPalette && <PagePalette kind={kind} page={room} room={window} />}
      </PageFrameContext>
    </PaperViewContext>
  )
}

type PlacedPage = ReturnType<typeof fitPage>

const DeskTop = ({ page: { x, y, width, height } }: { page: PlacedPage }) => (
  <div className="mv-desk">
    <div className="mv-shadow" style={{ left: x, top: y, width, height }} />
  </div>
)

export function DeskRings({ kind, page }: { kind: PageKind; page: PlacedPage }) {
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

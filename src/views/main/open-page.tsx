// The open page in the planner window. A window in the shape of the page is the page; a larger one is the desk it lies on.
import { type ReactNode, useEffect, useMemo } from 'react'
import { CornerTurnTargets } from '../../book/turn/corner-target.tsx'
import { PageLayer } from '../../book/turn/page-layer.tsx'
import { installTouchTurns } from '../../book/turn/touch-turns.ts'
import type { Rect } from '../../core/page/rect.ts'
import { ringStripRect } from '../../core/page/rings.ts'
import { fitPage, pageLetterboxed } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { PageFrameContext, PaperViewContext, type PaperView } from '../../paper/frame/page-context.ts'
import { useWindowRoom } from '../../paper/frame/page-frame.tsx'
import { BindingRings } from '../../paper/frame/rings.tsx'
import { useNav } from '../../store/nav/nav-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import './main.css'

/** Room around the page on its desk, in pixels. */
const MARGIN = 28

export function OpenPage() {
  const kind = useShared((shared) => shared.kind)
  const { day, week, front, slot } = useNav((nav) => nav)
  useEffect(installTouchTurns, [])
  return (
    <Desk kind={kind}>
      <PageLayer kind={kind} day={day} week={week} front={front} slot={slot} />
      <CornerTurnTargets kind={kind} />
    </Desk>
  )
}

/** Gives its pages their place in the window. */
export function Desk({ kind, children }: { kind: PageKind; children: ReactNode }) {
  const window = useWindowRoom()
  const onDesk = pageLetterboxed(window, kind)
  const room = useMemo(() => (onDesk ? inset(window) : window), [onDesk, window])
  // On the desk the rings are drawn whole; a window in the shape of the page has a window of their own beside it.
  const view = useMemo<PaperView>(
    () => ({ mode: 'live', side: 'recto', scale: 1, strands: onDesk ? 'off' : 'live', nowLine: true }),
    [onDesk],
  )
  return (
    <PaperViewContext value={view}>
      <PageFrameContext value={room}>
        {onDesk && <DeskTop page={fitPage(kind, room)} />}
        {children}
        {onDesk && <DeskRings kind={kind} page={fitPage(kind, room)} />}
      </PageFrameContext>
    </PaperViewContext>
  )
}

type PlacedPage = ReturnType<typeof fitPage>

function inset({ width, height }: Rect): Rect {
  const margin = Math.min(MARGIN, width * 0.04, height * 0.04)
  return { x: margin, y: margin, width: width - 2 * margin, height: height - 2 * margin }
}

const DeskTop = ({ page: { x, y, width, height } }: { page: PlacedPage }) => (
  <div className="mv-desk">
    <div className="mv-shadow" style={{ left: x, top: y, width, height }} />
  </div>
)

function DeskRings({ kind, page }: { kind: PageKind; page: PlacedPage }) {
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

// The bottom corners of the open page: a press turns it, a pull curls it, and pointing at one lifts it a little.

import { useEffect, useRef, type PointerEvent } from 'react'
import { cornerTurnLabel, cornerTurnZones, turnSign, type CornerZone } from '../../core/page/corners.ts'
import type { Rect } from '../../core/base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { DAILY_HABIT_ROW } from '../../paper/daily/habit-row.tsx'
import { usePagePlace } from '../../paper/frame/page-frame.tsx'
import { isInking } from '../../paper/ink/session-store.ts'
import { flip } from '../../store/nav/flip.ts'
import { PointerTracker } from '../curl/finger.ts'
import { attachedCurl } from './attached-curl.ts'

export function CornerTurnTargets({ kind }: { kind: PageKind }) {
  const page = usePagePlace(kind)
  return cornerTurnZones(kind, page).map((zone) => (
    <CornerTurnTarget key={zone.direction} zone={besideHabits(zone, kind, page)} page={page} />
  ))
}

/** The first habit of a day stands in the corner: a press on its box ticks it and leaves the page. */
export function besideHabits(zone: CornerZone, kind: PageKind, page: Rect): CornerZone {
  // Only the backward corner of a daily page is narrowed; every other zone passes through
  // unchanged.
  if (kind !== 'daily' || zone.direction === 'forward') return zone
  // The habit position is in design units, so it is scaled to the page as drawn: a box at 80 on a
  // page at half its design width lies at 40, and a zone from 0 that is 60 wide shrinks to 40.
  const habits = (DAILY_HABIT_ROW.press(0).x * page.width) / PAGE_DESIGN_SIZE.daily.width
  return { ...zone, width: Math.min(zone.width, habits - zone.x) }
}

function CornerTurnTarget({ zone, page }: { zone: CornerZone; page: Rect }) {
  const { direction } = zone
  // Null unless a press is under way, which is how the handlers below tell a press from mere
  // pointing.
  const tracker = useRef<PointerTracker | null>(null)
  const hovered = useRef(false)

  const hover = (on: boolean) => {
    // The curl hears only of changes, so repeated calls with the same value are harmless.
    if (hovered.current === on) return
    hovered.current = on
    attachedCurl()?.hover(direction, on)
  }
  useEffect(
    () => () => {
      // A target that goes away while pointed at gets no leave event, so the corner would stay
      // lifted.
      if (hovered.current) attachedCurl()?.hover(direction, false)
    },
    [direction],
  )
  const pointOf = ({ clientX, clientY }: PointerEvent) => ({ x: clientX - page.x, y: clientY - page.y })

  const move = (event: PointerEvent) => {
    const { current } = tracker
    const moved = current?.move(pointOf(event), event.timeStamp)
    if (!current || moved === 'none') return
    // The curl first gets the point where the press began, then the latest one, so the pull made
    // before the drag counted is not lost.
    if (moved === 'begin') attachedCurl()?.dragBegan(direction, current.start)
    attachedCurl()?.dragChanged(current.last)
  }
  const end = (event: PointerEvent, cancelled: boolean) => {
    const { current } = tracker
    if (!current) return
    // This has to come before the tracker is cleared, since `move` reads it.
    if (!cancelled) move(event)
    // Lifting the pointer also loses its capture, which calls `end` again; the empty tracker makes
    // that second call return early.
    tracker.current = null
    const curl = attachedCurl()
    // A cancelled drag predicts its own last point, so no throw is added. Without a drag, or
    // without a curl to take it, a release turns the page by `flip`, and a cancel does nothing.
    if (current.dragging && curl?.takesTurns())
      curl.dragEnded(current.last, cancelled ? current.last : current.predictedEnd(event.timeStamp))
    else if (!cancelled) flip(turnSign(direction))
    // Leaving is ignored during a press, so whether the pointer is still here is checked now.
    const over = document.elementFromPoint(event.clientX, event.clientY)
    if (over !== event.currentTarget) hover(false)
  }

  return (
    <div
      data-curl-corner={direction}
      title={cornerTurnLabel(direction)}
      style={{
        position: 'fixed',
        left: page.x + zone.x,
        top: page.y + zone.y,
        width: zone.width,
        height: zone.height,
        zIndex: 5,
        touchAction: 'none',
      }}
      onPointerEnter={(event) => event.pointerType === 'mouse' && event.buttons === 0 && hover(true)}
      onPointerLeave={() => tracker.current === null && hover(false)}
      onPointerDown={(event) => {
        if (event.button !== 0 || tracker.current || isInking()) return
        // With the pointer captured, moves keep arriving after it has left the small corner.
        event.currentTarget.setPointerCapture(event.pointerId)
        tracker.current = new PointerTracker(direction, pointOf(event), event.timeStamp)
      }}
      onPointerMove={move}
      onPointerUp={(event) => end(event, false)}
      onPointerCancel={(event) => end(event, true)}
      onLostPointerCapture={(event) => end(event, true)}
    />
  )
}

// The outer bottom corners of the two pages: a press turns a leaf, and a pull takes it along.
import { type PointerEvent, useRef } from 'react'
import { PointerTracker } from '../../../book/curl/finger.ts'
import type { OpenBookGeometry } from '../../../book/open/leaf-turn.ts'
import { besideHabits } from '../../../book/turn/corner-target.tsx'
import type { Rect } from '../../../core/base/rect.ts'
import { cornerTurnLabel, cornerTurnZones, type TurnDirection, turnSign } from '../../../core/page/corners.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { isInking } from '../../../paper/ink/session-store.ts'
import { deskSpreadHost } from '../../../paper/pads/desk/spread-state.ts'
import { flip } from '../../../store/nav/flip.ts'

/**
 * Each zone is measured from the corner of its own page, so the page's origin is added to place it
 * in the window. The forward zone goes with the recto, the other with the verso.
 */
export function SpreadTurnCorners({ geo }: { geo: OpenBookGeometry }) {
  return cornerTurnZones('daily', geo.recto).map((zone) => {
    const { direction } = zone
    const page = direction === 'forward' ? geo.recto : geo.verso
    // No holes lie at the outer edge of the left page.
    const { x, y, width, height } = besideHabits(direction === 'forward' ? zone : { ...zone, x: 0 }, 'daily', page)
    return (
      <SpreadCornerButton
        key={direction}
        direction={direction}
        rect={{ x: page.x + x, y: page.y + y, width, height }}
      />
    )
  })
}

/** A pointer that has rested this long is not thrown. */
const RESTED_MS = 80

/**
 * A press stays 'pressed' until the tracker reports a move, and the first drag offered to the host
 * then decides it. It is 'lifted' if taken, or else 'refused', and a refused press ignores further
 * moves and turns nothing when it ends.
 */
interface Press {
  readonly tracker: PointerTracker
  state: 'pressed' | 'lifted' | 'refused'
  time: number
  speed: number
}

function SpreadCornerButton({ direction, rect }: { direction: TurnDirection; rect: Rect }) {
  const pressed = useRef<Press | null>(null)
  const zone = turnSign(direction)

  const move = ({ clientX: x, clientY: y, timeStamp }: PointerEvent) => {
    const press = pressed.current
    if (!press || press.state === 'refused') return
    const { tracker } = press
    // In pixels per millisecond since the last event: 12 pixels in 8 ms give 1.5. Two events with
    // the same time stamp would divide by zero, hence the 1. It is read before the tracker is
    // given the new point.
    press.speed = (x - tracker.last.x) / Math.max(1, timeStamp - press.time)
    press.time = timeStamp
    if (tracker.move({ x, y }) === 'none') return
    const taken = deskSpreadHost()?.drag({ axis: 'x', x0: tracker.start.x, y0: tracker.start.y, x, y, zone })
    if (press.state === 'pressed') press.state = taken ? 'lifted' : 'refused'
  }
  const end = ({ clientX, timeStamp }: PointerEvent, cancelled: boolean) => {
    const press = pressed.current
    // Letting go also ends the pointer capture, which calls this once more as cancelled. By then
    // no press is left, so the leaf is not released twice.
    pressed.current = null
    if (press?.state === 'pressed' && !cancelled) flip(zone)
    if (press?.state !== 'lifted') return
    // The speed dates from the last move. If 100 ms have passed since, the hand has stopped and
    // the leaf is let go with no speed.
    const v = timeStamp - press.time > RESTED_MS ? 0 : press.speed
    deskSpreadHost()?.release(cancelled ? null : { axis: 'x', distance: clientX - press.tracker.start.x, v })
  }

  return (
    <div
      className="ds-corner"
      data-turn={direction === 'forward' ? 'next' : 'prev'}
      title={cornerTurnLabel(direction)}
      style={rectStyle(rect)}
      onPointerDown={({ button, currentTarget, pointerId, clientX: x, clientY: y, timeStamp }) => {
        if (button !== 0 || isInking()) return
        currentTarget.setPointerCapture(pointerId)
        pressed.current = {
          tracker: new PointerTracker(direction, { x, y }),
          state: 'pressed',
          time: timeStamp,
          speed: 0,
        }
      }}
      onPointerMove={move}
      onPointerUp={(event) => end(event, false)}
      onPointerCancel={(event) => end(event, true)}
      onLostPointerCapture={(event) => end(event, true)}
    />
  )
}

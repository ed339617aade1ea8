// The bottom corners of a whole day on the phone: a tap turns the page, a pull curls it.
import { type PointerEvent, useEffect, useRef } from 'react'
import { PointerTracker } from '../../../book/curl/finger.ts'
import { besideHabits } from '../../../book/turn/corner-target.tsx'
import { mobileCurlSession } from '../../../book/turn/raster-curl.ts'
import { getBridge } from '../../../bridge/current.ts'
import type { Point } from '../../../core/base/rect.ts'
import { cornerTurnZones, type CornerZone, turnSign } from '../../../core/page/corners.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { translate } from '../../../core/texts/translate.ts'
import { monthHabitsOf } from '../../../core/month-plan/habits.ts'
import { movedBeyond, pressSlop } from '../../../core/timetable/strokes.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { canFlip, flip } from '../../../store/nav/flip.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'

/**
 * The whole page in its own design units, with its corner at zero; the zones are cut from it.
 */
const page = { x: 0, y: 0, ...PAGE_DESIGN_SIZE.daily }

export function PhoneCorners() {
  const rest = usePhoneUi((ui) => ui.rest)
  const day = useNav((nav) => nav.day)
  const habits = usePlannerStore(({ data }) => monthHabitsOf(data, day).length > 0)
  // The system's own gesture from the edge must not take a pull of a corner.
  useEffect(() => {
    // The rectangles are measured on screen, where the zoom counts, so they are measured again for
    // each new resting pose. The cleanup hands over an empty list, else the edge would stay
    // reserved after the corners are gone.
    const { system } = getBridge()
    const rects = [...document.querySelectorAll('.ph-corner')].map((corner) => {
      const { x, y, width, height } = corner.getBoundingClientRect()
      return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) }
    })
    system?.gestureExclusion?.(rects)
    return () => system?.gestureExclusion?.([])
  }, [rest])
  // Until the camera has rested once there is no scale to go by, and 0.3 stands in.
  const u = rest?.u ?? 0.3
  // Dividing by the scale keeps a corner the same size under the finger: at 0.4 it is 56 / 0.4 =
  // 140 units wide, which is 56 pixels on screen. Where the month has habits, the zone is fitted
  // beside them.
  return cornerTurnZones('daily', page, { width: 56 / u, height: 44 / u }).map((zone) => (
    <Corner key={zone.direction} zone={habits ? besideHabits(zone, 'daily', page) : zone} />
  ))
}

/**
 * The one pointer that holds a corner. The start is in screen pixels, to tell a tap from a pull;
 * the tracker counts in units of the page.
 */
interface Press {
  readonly id: number
  readonly start: Point
  readonly tracker: PointerTracker
}

/**
 * A press goes through down, move and end, which share the press ref. While it is empty, move and
 * end do nothing, so whatever down turns away needs no handling later.
 */
function Corner({ zone }: { zone: CornerZone }) {
  const { direction } = zone
  const step = turnSign(direction)
  const press = useRef<Press | null>(null)
  const onPage = ({ clientX: x, clientY: y }: PointerEvent) => activePaperCamera()?.designAt({ x, y }) ?? { x, y }
  // A corner that goes while it is pressed gets no end, so its hover is taken back here.
  useEffect(() => () => mobileCurlSession()?.hover(direction, false), [direction])

  const down = (event: PointerEvent) => {
    // A second finger is ignored while the first holds the corner, as is any button but the main
    // one.
    if (press.current || event.button !== 0) return
    event.preventDefault()
    // With no page to turn to, no press is noted, and so the release does not flip either.
    if (!canFlip(step)) return hapticFeedback.bump()
    // The pull soon leaves the small button; capture keeps its moves and its release coming here.
    event.currentTarget.setPointerCapture(event.pointerId)
    const tracker = new PointerTracker(direction, onPage(event), event.timeStamp)
    press.current = { id: event.pointerId, start: { x: event.clientX, y: event.clientY }, tracker }
    hapticFeedback.prepare()
    // Only an idle session is given the hover, so that a turn under way is left alone.
    if (mobileCurlSession()?.isIdle) mobileCurlSession()?.hover(direction, true)
  }
  const move = (event: PointerEvent) => {
    if (press.current?.id !== event.pointerId) return
    const { tracker, start } = press.current
    // The tracker counts in units of the page, of which a trembling tap covers several.
    if (!tracker.dragging && !movedBeyond(start, { x: event.clientX, y: event.clientY }, pressSlop(event.pointerType)))
      return
    // The curl is told of the beginning before its first change, with the point where the tracker
    // began.
    if (tracker.move(onPage(event), event.timeStamp) === 'begin')
      mobileCurlSession()?.dragBegan(direction, tracker.start)
    mobileCurlSession()?.dragChanged(tracker.last)
  }
  // Release, cancel and lost capture all lead here. A release is followed by a lost capture, which
  // finds the press already cleared and stops at the first check.
  const end = (event: PointerEvent, cancelled: boolean) => {
    if (press.current?.id !== event.pointerId) return
    const { tracker } = press.current
    // The release point still counts for the pull. This has to come before the press is cleared,
    // because move reads it.
    if (!cancelled) move(event)
    press.current = null
    const curl = mobileCurlSession()
    // A pull that no curl can take turns the page plainly, as a tap does. A cancelled pull ends
    // where it began, with no distance covered; a finished one also hands on where the finger was
    // heading.
    if (tracker.dragging && curl?.takesTurns()) {
      if (cancelled) curl.dragEnded(tracker.start, tracker.start)
      else curl.dragEnded(tracker.last, tracker.predictedEnd(event.timeStamp))
    } else if (!cancelled) flip(step)
    curl?.hover(direction, false)
  }
  return (
    <button
      type="button"
      className="qm-ui ph-corner"
      aria-label={translate(step > 0 ? '다음 장' : '이전 장')}
      data-no-camera=""
      data-turn-control=""
      data-curl-corner={direction}
      style={rectStyle(zone)}
      onPointerDown={down}
      onPointerMove={move}
      onPointerUp={(event) => end(event, false)}
      onPointerCancel={(event) => end(event, true)}
      onLostPointerCapture={(event) => end(event, true)}
      // A pointer has acted by now; this is a key or a screen reader.
      onClick={({ detail }) => detail === 0 && flip(step)}
    />
  )
}

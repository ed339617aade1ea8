// While the paper is tilted, fingers belong to the desk: a tap on the book, or two fingers that spread, bring the paper back.
import { type PointerEvent as ReactPointerEvent, useEffect, useRef } from 'react'
import type { Point } from '../../core/base/rect.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { useDeskTiltUi } from './tilt-ui.ts'
import { deskTilt } from './tilt.ts'

/**
 * Turns touches into calls on `deskTilt` while the tilt is on. `Touches` is mounted only then, so
 * its listeners come and go with the tilt. Single presses are followed through React's handlers on
 * the layer, while `watchBackPinch` listens on the window for two fingers. The two meet in
 * `press`: a pinch that begins clears it, so that lifting those fingers does not count as a tap as
 * well.
 */
const TAP = { mostPx: 12, mostMs: 600 }

export function DeskTouchLayer() {
  return useDeskTiltUi(({ on }) => on) && <Touches />
}

export function ForwardHint({ centreX, top }: { centreX: number; top: number }) {
  return (
    useDeskTiltUi(({ hint }) => hint) && (
      <div className="fw-hint touch-glass" role="status" style={{ left: centreX, top }}>
        {shelfText('forward.hint')}
      </div>
    )
  )
}

function Touches() {
  const box = useDeskTiltUi(({ deskBox }) => deskBox)
  // Null means that the touch under way can no longer become a tap.
  const press = useRef<(Point & { readonly id: number; readonly at: number }) | null>(null)
  useEffect(() => watchBackPinch(() => (press.current = null)), [])

  function down({ pointerId: id, clientX: x, clientY: y, timeStamp: at, isPrimary }: ReactPointerEvent) {
    press.current = isPrimary ? { id, x, y, at } : null
  }
  function move({ clientX, clientY }: ReactPointerEvent) {
    const start = press.current
    // Measured from the first point, and final: 9 px across and 8 px down make about 12.04, so the
    // press is dropped even if the finger comes back.
    if (start && Math.hypot(clientX - start.x, clientY - start.y) >= TAP.mostPx) press.current = null
  }
  function up(event: ReactPointerEvent) {
    // The place of release counts too, since the last move may have been reported short of it.
    move(event)
    const start = press.current
    press.current = null
    if (start?.id === event.pointerId && event.timeStamp - start.at < TAP.mostMs) deskTilt.tap(start)
  }
  return (
    <div className="fw-touch" onPointerDown={down} onPointerMove={move} onPointerUp={up}>
      {box && (
        <button
          type="button"
          className="fw-desk-book"
          aria-label={shelfText('a11y.desk')}
          style={{ left: box.x, top: box.y, width: box.width, height: box.height }}
          onClick={() => deskTilt.exit('fit')}
        />
      )}
    </div>
  )
}

/** On the window, so that it also works over the shelf's panes. The answer ends it. */
function watchBackPinch(onBegin: () => void): () => void {
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  const fingers = new Map<number, Point>()
  let pinching = false
  // A Map keeps the order of insertion, also when a value is replaced, so the same two fingers
  // lead until one lifts; then the next in line moves up.
  const firstTwo = () => [...fingers.values()].slice(0, 2) as [Point, Point]

  function down(event: PointerEvent) {
    // A sheet or an editor over the desk has its own uses for two fingers.
    if (event.pointerType !== 'touch' || isOverlayOpen()) return
    if (event.isPrimary) fingers.clear()
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    // A third finger is noted, but does not begin the pinch again.
    if (pinching || fingers.size < 2) return
    pinching = true
    event.stopPropagation()
    onBegin()
    deskTilt.backBegin(...firstTwo(), event.timeStamp)
  }
  function move(event: PointerEvent) {
    if (!fingers.has(event.pointerId)) return
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    if (!pinching) return
    event.stopPropagation()
    deskTilt.backMove(...firstTwo(), event.timeStamp)
  }
  function up(event: PointerEvent) {
    if (!fingers.delete(event.pointerId) || !pinching) return
    event.stopPropagation()
    if (fingers.size >= 2) return
    pinching = false
    deskTilt.backEnd(event.type === 'pointerup')
  }
  addEventListener('pointerdown', down, options)
  addEventListener('pointermove', move, options)
  addEventListener('pointerup', up, options)
  addEventListener('pointercancel', up, options)
  // `touches` holds the fingers still on the screen, so this comes with the last one to leave,
  // pinch or not.
  for (const end of ['touchend', 'touchcancel'] as const)
    addEventListener(end, ({ touches }) => touches.length === 0 && deskTilt.letGo(), options)
  return () => {
    listeners.abort()
    // The listeners are gone by now, so a pinch still under way has to be ended here.
    if (pinching) deskTilt.backEnd()
  }
}

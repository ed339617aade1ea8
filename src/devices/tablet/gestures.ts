// Fingers on the tablet's desk. Every pointer comes by here before the page sees it; the arbiter says what it means, and what
// has become a gesture is kept from the page.
import { fingerTurn } from '../../book/turn/finger-turn.ts'
import { type Point, rectContains } from '../../core/base/rect.ts'
import {
  edgeDirection,
  type GestureFeedback,
  type GestureTap,
  type GestureVerdict,
  type SwipeTrack,
  TouchGestureArbiter,
  type TouchRegion,
} from '../../core/touch/arbiter.ts'
import { bindingAxis } from '../../core/touch/tablet-layout.ts'
import {
  cornerTapTurn,
  doubleTapZoomsAt,
  isEdgeFling,
  nearScreenEdge,
  pageEdgeZone,
  type TouchedPaper,
  touchRegionAndSpot,
} from '../../core/touch/tablet-zones.ts'
import { canPan, isFitView, toPageCoords, type ZoomView } from '../../core/touch/zoom-view.ts'
import { gestureRights, isZoomedIn, ZOOM } from '../../core/touch/zoom.ts'
import { isInking } from '../../paper/ink/session-store.ts'
import { selectedPad } from '../../paper/pads/selection.ts'
import { flip } from '../../store/nav/flip.ts'
import { isTurning } from '../../store/nav/nav-store.ts'
import { longPressEvents, peelEvents } from '../../ui/input/events.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { penModeStore, penRefusal } from '../../ui/input/pen-mode.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { takeBackTouch } from '../touch/take-back.ts'
import { shownPagesKey } from './desk-keys.ts'
import { createPaperShift } from './paper-shift.ts'
import { beginSwipeTurn, type HeldTurn } from './swipe-turn.ts'
import { zoomController } from './zoom.ts'

/** What is settled when the first finger comes down, and what became of it. */
interface Touch {
  /**
   * The first finger. While it is alone, lifts of other pointers are passed over.
   */
  readonly id: number
  readonly target: Element
  readonly paper: TouchedPaper
  /**
   * The view as the finger came down. Tracks and taps are converted with it, so they stay in one
   * system of coordinates even if the zoom changes meanwhile.
   */
  readonly view: ZoomView
  readonly region: TouchRegion
  /**
   * The key of the pages at the start; comparing it after the lift tells whether the touch turned
   * something.
   */
  readonly pages: string
  /** Set where a swipe would turn the page if it were not zoomed in, or if nobody wrote there. */
  readonly flingFrom: Point | null
  /**
   * While this is 'later', a drag with a track asks `beginSwipeTurn`. After `dropTurn` it is
   * 'never', and this touch can turn no page any more.
   */
  turn: HeldTurn | 'later' | 'never'
  moved: boolean
}

/**
 * The browser sends its click after the finger lifts, so clicks are held back for this long after
 * a gesture.
 */
const CLICKS_BLOCKED_MS = 350
/**
 * A second tap 300 ms later and 30 px away makes a pair; one after 330 ms starts anew.
 */
const DOUBLE_TAP = { ms: 320, px: 36 }
const CONTROLS = 'button, a, input, textarea, select, [role="button"], [contenteditable="true"], [data-timetable]'

const sampleOf = ({ pointerId, clientX, clientY, timeStamp }: PointerEvent) => ({
  id: pointerId,
  x: clientX,
  y: clientY,
  t: timeStamp,
})

const zoomMayStart = () => !isTurning() && !fingerTurn()?.active

/** `stage` holds the desk and `group`, the paper; `paperNow` is null while no paper is to be touched. The answer ends it. */
export function bindTouchGestures(
  stage: HTMLElement,
  group: HTMLElement,
  paperNow: () => TouchedPaper | null,
): () => void {
  const arbiter = new TouchGestureArbiter()
  const shift = createPaperShift(group)
  let touch: Touch | null = null
  let lastTap: GestureTap | null = null
  // Despite its name this is the end of the block: clicks on the stage are swallowed while
  // `nowMs()` is below it.
  let clicksFrom = 0
  /** The pointer under which the paper stands still until it lifts or moves the paper itself. */
  let holder: number | null = null
  let refusalTimer: ReturnType<typeof setTimeout> | undefined

  const blockClicks = () => void (clicksFrom = nowMs() + CLICKS_BLOCKED_MS)
  const heldTurn = () => (typeof touch?.turn === 'object' ? touch.turn : null)
  function dropTurn(): void {
    heldTurn()?.end(null)
    if (touch) touch.turn = 'never'
  }

  // Stops a running zoom and the shifted paper under the finger. The pointer is remembered because
  // only its own lift, or a gesture that moves the paper, lets them go on.
  function holdStill(event: PointerEvent): void {
    if (!stage.contains(event.target as Node)) return
    holder = event.pointerId
    zoomController.holdStill()
    shift.holdStill()
  }
  function goOn(): void {
    holder = null
    zoomController.goOn()
    shift.goOn()
  }

  /** Leaves everything at rest, and turns nothing. */
  function giveUp(): void {
    clearTimeout(refusalTimer)
    goOn()
    dropTurn()
    arbiter.cancel()
    shift.release()
    zoomController.pinchEnd()
    zoomController.panEnd()
    // Comes last, since `dropTurn` still needs the touch to end its held turn.
    touch = lastTap = null
  }

  function first(event: PointerEvent, target: Element, paper: TouchedPaper): void {
    const { view, currentFrame: frame, enabled, isReturning } = zoomController
    const sample = sampleOf(event)
    const point = toPageCoords(view, sample)
    // A zoom on its way back counts as zoomed in, though its z may already be close to the whole
    // page.
    const zoomed = isZoomedIn(view.z) || isReturning
    const kept = isEditableTarget(target) || nearScreenEdge(sample.x, innerWidth)
    const editing = kept || isEditableTarget(document.activeElement)
    // Letters that reach over the edge of the timetable lie on the page.
    const hours = target.closest('[data-timetable]')?.getBoundingClientRect()
    const zone = hours && rectContains(hours, sample) ? 'timetable' : pageEdgeZone(paper, point)
    const onPad = target.closest('[data-touch-desk-pad]') !== null
    // While zoomed in, an edge zone counts as plain paper, so a finger put down there does not get
    // the rights of a page edge.
    const { region, spot } = touchRegionAndSpot(paper, zoomed && edgeDirection(zone) ? 'paper' : zone, point, onPad)
    const boardBigger = frame !== null && canPan(frame, view.z)
    const { turns, moves } = gestureRights(zoomed ? ZOOM.doubleTap : view.z, spot, { boardBigger })
    arbiter.penActive = penModeStore.getState().penActive
    const rights = { turns, pans: moves && enabled, twoFingerTurns: isFitView(view) }
    arbiter.down(sample, region, editing, bindingAxis(paper.kind), rights)
    const wouldTurn = spot === 'page' || spot === 'memo' || (spot === 'timetable' && arbiter.penActive)
    // Kept only where a swipe might be expected to turn but may not: zoomed in or while something
    // is written. Fields and the rim of the screen are left out. `up` measures the fling from
    // here.
    const flingFrom = (zoomed || editing) && wouldTurn && !kept ? sample : null
    const pages = shownPagesKey()
    touch = { id: sample.id, target, paper, view, region, pages, flingFrom, turn: 'later', moved: false }
  }

  function down(event: PointerEvent): void {
    clearTimeout(refusalTimer)
    // A new first finger also says that the end of the last touch was never told.
    if (arbiter.active && (event.pointerType === 'pen' || (event.pointerType === 'touch' && event.isPrimary))) giveUp()
    // Before the kinds of pointer part ways, so a pen or a mouse stops the moving paper as well.
    if (!arbiter.active) holdStill(event)
    // Anything but a finger also breaks a pair of taps, so taps before and after a pen stroke do
    // not zoom.
    if (event.pointerType !== 'touch') return void (lastTap = null)
    if (arbiter.active) {
      // A second finger makes a turn impossible for the rest of this touch: the held sheet goes
      // back before the arbiter hears of the finger.
      dropTurn()
      lastTap = null
      return carryOut(arbiter.down(sampleOf(event), 'paper'), event)
    }
    const [paper, { target }] = [paperNow(), event]
    if (!paper || selectedPad() || !(target instanceof Element)) return
    if (stage.contains(target) && !target.closest('[data-pad-hold]')) first(event, target, paper)
  }

  /** A finger that writes by hand turns nothing, but a second one still makes a pinch of it. */
  const writes = () => arbiter.state === 'one' && isInking()

  function move(event: PointerEvent): void {
    if (event.pointerType === 'touch' && arbiter.active && !writes()) carryOut(arbiter.move(sampleOf(event)), event)
  }

  function up(event: PointerEvent): void {
    // Events made by script are passed over here and below; only a real lift ends the standstill
    // or the touch.
    if (event.isTrusted && event.pointerId === holder) goOn()
    if (event.pointerType !== 'touch' || !touch || !event.isTrusted) return
    // Must be read before the arbiter is told, because `up` and `cancel` change its state.
    const alone = arbiter.state === 'one'
    if (alone && event.pointerId !== touch.id) return
    // A pointer that the browser cancelled, or a finger that was writing, is cancelled in the
    // arbiter too, so it cannot end as a tap or a turn.
    const lifted = event.type === 'pointerup' && !writes()
    const verdict = lifted ? arbiter.up(sampleOf(event)) : arbiter.cancel(event.pointerId)
    const [turn, { release }, { view, flingFrom }] = [heldTurn(), verdict, touch]
    if (verdict.claim || release) blockClicks()
    // The sheet is moved in page coordinates, so screen distances are divided by the zoom: 120 px
    // at 0.8 become 150. A held turn takes the release itself, and `carryOut` is left out so that
    // the same swipe does not flip a second time.
    if (turn) turn.end(release ? { ...release, d: release.d / view.z, v: release.v / view.z } : null)
    else carryOut(verdict, event)
    if (alone && lifted && !verdict.claim) {
      tellRefusalOnceSettled(touch)
      // Without a starting point the way is 0 in both directions.
      const [dx, dy] = flingFrom ? [event.clientX - flingFrom.x, event.clientY - flingFrom.y] : [0, 0]
      const sideways = isEdgeFling(dx, dy)
      const writing = isEditableTarget(document.activeElement)
      if (sideways && !writing) zoomController.onEdgeFling?.()
      // The words come first: this stroke puts the keyboard away, and the next one turns.
      if (writing && (sideways || (bindingAxis(touch.paper.kind) === 'v' && isEdgeFling(dy, dx)))) endEdit()
    }
    if (!arbiter.active) touch = null
  }

  // Turns the arbiter's verdict into deeds. The event is kept from the page first, then the page's
  // own touch is taken back, and only then do the paper and the zoom move.
  function carryOut({ claim, cancel, feedback, decision }: GestureVerdict, event: PointerEvent): void {
    if (claim) keepFromPage(event)
    if (touch && cancel === touch.id) takeBackTouch(touch.target, cancel)
    if (feedback) show(feedback, event.timeStamp)
    if (decision?.type === 'tap') tap(decision)
    else if (decision?.type === 'zoomEnd') zoomController.pinchEnd(event.type === 'pointerup')
    else if (decision?.type === 'panEnd') zoomController.panEnd(decision.vx, decision.vy)
    else if (decision) {
      hapticFeedback.prepare()
      flip(decision.delta)
    }
  }

  function show(feedback: GestureFeedback, t: number): void {
    if (feedback.type === 'none') return shift.release()
    goOn()
    if (touch) touch.moved = true
    // When a turn holds the sheet, the sheet itself follows the finger and the group stays at 0.
    // Otherwise the whole paper gives way by `dx`.
    if (feedback.type === 'drag') return shift.to(feedback.track && turnsBy(feedback.track) ? 0 : feedback.dx)
    // A pan or pinch does not begin while a page is turning.
    const begins = feedback.begin && zoomMayStart()
    // A drag may have shifted the paper before the second finger came; the zoom starts from its
    // proper place.
    if (feedback.begin) shift.to(0)
    if (feedback.type === 'pan') {
      if (begins) zoomController.panBegin()
      zoomController.panMove(feedback.dx, feedback.dy)
    } else if (begins) zoomController.pinchBegin(feedback)
    else zoomController.pinchMove(feedback.ratio, feedback, t)
  }

  // Answers whether a sheet follows the finger. The first track asks for a turn, the later ones
  // move it. Both ends of the track are converted with the view of the touch's start, as the turn
  // reckons in page coordinates.
  function turnsBy(seen: SwipeTrack): boolean {
    if (!touch) return false
    const { x: x0, y: y0 } = toPageCoords(touch.view, { x: seen.x0, y: seen.y0 })
    const track = { ...seen, ...toPageCoords(touch.view, seen), x0, y0 }
    if (touch.turn === 'later') touch.turn = beginSwipeTurn(touch.paper, touch.region, track)
    else heldTurn()?.move(track)
    return heldTurn() !== null
  }

  function tap(now: GestureTap): void {
    if (!touch) return
    const [{ paper, view, target }, before] = [touch, lastTap]
    // Cleared before the checks below, so a tap that presses a button or turns a corner does not
    // count as the first of a pair.
    lastTap = null
    // A button in a corner is pressed, and turns nothing.
    if (target.closest(CONTROLS)) return
    const point = toPageCoords(view, now)
    // A corner goes before the double tap: it turns at once and does not wait for a second tap.
    const corner = now.allowed ? cornerTapTurn(paper, now.region, point) : 0
    if (corner) {
      blockClicks()
      return flip(corner)
    }
    if (!zoomController.enabled || !doubleTapZoomsAt(paper, point, edgeDirection(now.region) !== 0)) return
    const twice =
      before && now.t - before.t <= DOUBLE_TAP.ms && Math.hypot(now.x - before.x, now.y - before.y) <= DOUBLE_TAP.px
    // The first tap is only remembered. After a pair nothing is remembered, so a third quick tap
    // starts a new one.
    if (!twice) return void (lastTap = now)
    blockClicks()
    zoomController.doubleTap(now)
  }

  /** A finger that was not allowed to paint is told why, unless it turns out to have turned the page. */
  function tellRefusalOnceSettled(ended: Touch, waitedMs = 0): void {
    refusalTimer = setTimeout(() => {
      // While a page is turning, this looks again every 100 ms, for about three seconds at most.
      // Then the key decides: if other pages are open, the touch did turn and nothing is told.
      if (!zoomMayStart() && waitedMs < 3000) tellRefusalOnceSettled(ended, waitedMs + 100)
      else if (ended.pages === shownPagesKey()) penRefusal.tap(ended.id)
    }, 100)
  }

  const listeners = new AbortController()
  // Capturing on the document puts these listeners ahead of those on the elements below, which is
  // how a gesture can be kept from them.
  const options = { capture: true, signal: listeners.signal }
  document.addEventListener('pointerdown', down, options)
  document.addEventListener('pointermove', move, options)
  document.addEventListener('pointerup', up, options)
  document.addEventListener('pointercancel', up, options)
  document.addEventListener('click', blockClick, options)
  document.addEventListener('visibilitychange', () => document.hidden && giveUp(), options)
  function blockClick(event: MouseEvent): void {
    // Limited to the stage, so a toolbar outside it can be pressed right after a gesture.
    if (nowMs() < clicksFrom && stage.contains(event.target as Node)) keepFromPage(event)
  }

  // Else the browser flings what it may not scroll, and takes the next tap only to stop that.
  const keepFromBrowser = (event: TouchEvent) => {
    const ours = touch && (touch.moved || touch.flingFrom || touch.region === 'timetable' || isInking())
    const carriesPad = selectedPad() !== null && !isEditableTarget(event.target)
    // A touch move that the browser has already made into scrolling is no longer cancelable, so it
    // is left alone.
    if ((ours || carriesPad) && event.cancelable) event.preventDefault()
  }
  // `preventDefault` works only in a listener that is not passive.
  stage.addEventListener('touchmove', keepFromBrowser, { ...options, passive: false })

  let { innerWidth: width } = window
  // The left side is read before the assignment, so the old width is compared with the new one and
  // replaced in the same step. A change of height alone, as by a soft keyboard, does not end the
  // touch.
  addEventListener('resize', () => width !== (width = innerWidth) && giveUp(), options)

  const stops = [
    longPressEvents.on(({ pointerType }) => {
      // A long press ends the touch of a lone finger, but not when a sheet is already held; the
      // turn then goes on.
      if (pointerType === 'touch' && arbiter.state === 'one' && !heldTurn()) giveUp()
    }),
    peelEvents.on(({ pointerType, pointerId }) => {
      if (pointerType !== 'touch' || !touch) return false
      // With a second finger, or once this finger has moved something, the answer is true and the
      // gesture stays. Else the touch is given up, so that finger and peel do not both act.
      if (arbiter.state !== 'one' || (pointerId === touch.id && touch.moved)) return true
      giveUp()
      return false
    }),
  ]
  return () => {
    // Listeners and subscriptions go first, so nothing can start a new touch while `giveUp` clears
    // the old one. Then the paper is set back to 0.
    listeners.abort()
    for (const stop of stops) stop()
    giveUp()
    shift.to(0)
  }
}

function keepFromPage(event: Event): void {
  // Also silences other listeners on the same node, which `stopPropagation` alone would still let
  // run.
  event.stopImmediatePropagation()
  event.preventDefault()
}

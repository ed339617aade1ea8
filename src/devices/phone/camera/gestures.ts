// Fingers, a mouse and its wheel on the phone's paper. A press belongs to the page until it has moved far enough, and for good when
// something on the page has taken it; a second finger takes it back for a pinch.
import { clamp } from '../../../core/base/numbers.ts'
import type { Point } from '../../../core/base/rect.ts'
import { inkText } from '../../../core/ink/texts.ts'
import { movedBeyond } from '../../../core/timetable/strokes.ts'
import { classifyGesture, panned } from '../../../core/touch/camera-drag.ts'
import { MAX_PAPER_ZOOM, zoomAbout } from '../../../core/touch/camera-pose.ts'
import { weekColumnAt } from '../../../core/touch/camera-week.ts'
import { swallowNextClick } from '../../../paper/gestures/held-drag.ts'
import { runningInkDrag } from '../../../paper/ink/gesture.ts'
import { INK_PLACES } from '../../../paper/ink/listeners.ts'
import { insideSelectedPaperPad } from '../../../paper/pads/selection.ts'
import { strokeDraft } from '../../../paper/timetable/stroke-draft.ts'
import { longPressEvents, peelEvents } from '../../../ui/input/events.ts'
import { isEditableTarget } from '../../../ui/input/focus.ts'
import { penJustUsed, penRefusal } from '../../../ui/input/pen-mode.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { editStore, endEdit } from '../../../ui/state/editing.ts'
import { paperInk } from '../../../ui/state/paper-tools.ts'
import { takeBackTouch } from '../../touch/take-back.ts'
import { beginDrag, type FingerDrag } from './drags.ts'
import type { PaperCamera } from './paper-camera.ts'
import { Pinch } from './pinch.ts'

const SLOP = 10
const EDGE = 24
const CLICK_MS = 400
/** The click of a tap comes this long after the finger has lifted at most. Some taps have none. */
const TAP_MS = 150
const WHEEL_REST_MS = 160
/** A finger that stood still for so long before it lifted throws nothing. */
const STILL_MS = 100
const DOUBLE_TAP = { pressMs: 250, betweenMs: 320, px: 36 }

interface Finger {
  readonly down: PointerEvent
  readonly start: Point
  at: Point
  time: number
  speed: Point
}

/** `waiting` has not moved far enough; `lost` is left alone until it lifts. */
type Gesture =
  | { readonly is: 'waiting' | 'lost' }
  | { readonly is: 'drag'; readonly drag: FingerDrag }
  | { readonly is: 'pinch'; readonly pinch: Pinch }

const pointOf = ({ clientX: x, clientY: y }: MouseEvent): Point => ({ x, y })
const wayOf = ({ at, start }: Finger): Point => ({ x: at.x - start.x, y: at.y - start.y })

const mayTurn = () =>
  !deviceStore.getState().keyboard.visible &&
  editStore.getState().key === null &&
  !isEditableTarget(document.activeElement)

function isClaimed({ defaultPrevented, target, pointerId }: PointerEvent): boolean {
  const element = target as Element
  return (
    defaultPrevented ||
    isEditableTarget(element) ||
    element.closest('[data-no-camera], [data-note]') !== null ||
    insideSelectedPaperPad(element) ||
    strokeDraft()?.press.pointerId === pointerId ||
    runningInkDrag()?.press.pointerId === pointerId
  )
}

/** Over a whole page a stroke by hand meets only what brings that closer. */
const isUndrawn = ({ target }: PointerEvent) =>
  paperInk.getState().on && (target as Element).closest('[data-tap]') !== null

function tellOfUndrawn({ clientX, clientY }: PointerEvent): void {
  const takesInk = document.elementsFromPoint(clientX, clientY).some((element) => element.closest(INK_PLACES))
  showInfo(inkText(takesInk ? 'inkCloser' : 'inkOnlyHere'))
}

/** Answers the function that ends it. */
export function installCameraGestures(camera: PaperCamera, viewport: HTMLElement): () => void {
  const fingers = new Map<number, Finger>()
  let gesture: Gesture = { is: 'lost' }
  let deskTap: (Point & { readonly time: number }) | null = null
  let wheelTimer: ReturnType<typeof setTimeout> | undefined
  let tapTimer: ReturnType<typeof setTimeout> | undefined

  const firstTwo = () => [...fingers.values()].slice(0, 2).map(({ at }) => at) as [Point, Point]
  const isOurs = ({ target }: Event) =>
    target instanceof Element && (viewport.contains(target) || target.closest('[data-off-pill]') !== null)

  function goOn(): void {
    clearTimeout(tapTimer)
    camera.stage.goOn()
  }

  /** Leaves the paper at rest, whatever was under way. */
  function letGo(): void {
    goOn()
    const [ended, [finger]] = [gesture, fingers.values()]
    gesture = { is: 'lost' }
    if (ended.is === 'pinch') ended.pinch.end()
    else if (ended.is === 'drag' && finger) ended.drag.end(wayOf(finger), { x: 0, y: 0 }, true)
  }

  function forgetAll(): void {
    letGo()
    fingers.clear()
  }

  function onDown(event: PointerEvent): void {
    const { pointerId, pointerType, isPrimary, button, timeStamp } = event
    // A stylus comes first; and a first finger means that the end of the last touch was lost.
    if (isPrimary && !(pointerType === 'touch' && penJustUsed())) forgetAll()
    if (!isOurs(event) || button !== 0 || (pointerType === 'touch' && penJustUsed())) return
    const [first] = fingers.values()
    if (first && first.down.pointerType !== pointerType) return
    const at = pointOf(event)
    fingers.set(pointerId, { down: event, start: at, at, time: timeStamp, speed: { x: 0, y: 0 } })
    if (!first) {
      camera.stage.hold()
      return void (gesture = { is: 'waiting' })
    }
    // Two fingers on a picked pad are the pad's.
    if (insideSelectedPaperPad(first.down.target as Element)) return
    event.stopPropagation()
    if (fingers.size > 2 || gesture.is === 'pinch') return
    letGo()
    takeBackTouch(first.down.target as Element, first.down.pointerId)
    gesture = { is: 'pinch', pinch: new Pinch(camera, firstTwo()) }
  }

  function onMove(event: PointerEvent): void {
    const finger = fingers.get(event.pointerId)
    if (!finger) return
    const at = pointOf(event)
    const ms = Math.max(1, event.timeStamp - finger.time)
    const smooth = (axis: 'x' | 'y') => (0.7 * (at[axis] - finger.at[axis])) / ms + 0.3 * finger.speed[axis]
    Object.assign(finger, { speed: { x: smooth('x'), y: smooth('y') }, at, time: event.timeStamp })
    if (gesture.is === 'pinch') return gesture.pinch.move(firstTwo(), event.timeStamp)
    if (gesture.is === 'waiting' && movedBeyond(finger.start, at, SLOP)) {
      gesture = { is: 'lost' }
      // What draws on the paper finds it where it came down until it lifts.
      if (isClaimed(finger.down)) return
      goOn()
      const undrawn = isUndrawn(finger.down)
      // A finger may turn the page; a stylus writes whichever way it goes.
      const isStroke = undrawn && finger.down.pointerType === 'pen'
      const drag = isStroke ? null : beginDrag(camera, modeOf(finger), wayOf(finger))
      if (drag) gesture = { is: 'drag', drag }
      else if (undrawn) tellOfUndrawn(finger.down)
    }
    if (gesture.is === 'drag') gesture.drag.move(wayOf(finger))
  }

  function modeOf(finger: Finger) {
    const { start, down } = finger
    const aims = camera.reaim()
    const { width, height, insets } = aims.geometry.screen
    const touch = down.pointerType !== 'mouse'
    const edge = touch && (start.x < EDGE || start.x > width - EDGE)
    const edgeY = touch && (start.y < insets.top + 8 || start.y > height - Math.max(insets.bottom + 16, EDGE))
    const drag = { way: wayOf(finger), start, edge, edgeY, mayTurn: true }
    const mode = classifyGesture(aims, camera.view, camera.stage.pose, drag)
    if (mayTurn()) return mode
    // The words come first: this stroke puts the keyboard away, and the next one turns.
    if (mode === 'turn' || mode === 'swipe') endEdit()
    return classifyGesture(aims, camera.view, camera.stage.pose, { ...drag, mayTurn: false })
  }

  function onUp(event: PointerEvent): void {
    const finger = fingers.get(event.pointerId)
    // The page's own parts send one another cancels.
    if (!finger || !event.isTrusted) return
    const [ended, cancelled] = [gesture, event.type === 'pointercancel']
    const holdsPinch = [...fingers.keys()].indexOf(event.pointerId) < 2
    fingers.delete(event.pointerId)
    if (fingers.size === 0) tapTimer = setTimeout(goOn, TAP_MS)
    if (ended.is === 'pinch' && !holdsPinch) return
    gesture = { is: 'lost' }
    if (ended.is === 'pinch') ended.pinch.end(!cancelled)
    else if (ended.is === 'drag') {
      const still = cancelled || event.timeStamp - finger.time > STILL_MS
      swallowNextClick(CLICK_MS)
      ended.drag.end(wayOf(finger), still ? { x: 0, y: 0 } : finger.speed, cancelled)
    } else if (ended.is === 'lost' && !cancelled) penRefusal.tap(event.pointerId)
    noteTap(ended.is === 'waiting' && !cancelled ? finger : null, event.timeStamp)
  }

  /** Two taps on the bare desk bring the whole page back. */
  function noteTap(finger: Finger | null, time: number): void {
    const before = deskTap
    const onDesk = finger?.down.target === viewport && finger.down.pointerType !== 'mouse' && camera.inDeskView
    deskTap = onDesk && time - finger.down.timeStamp <= DOUBLE_TAP.pressMs ? { ...finger.at, time } : null
    if (!before || !deskTap || time - before.time > DOUBLE_TAP.betweenMs || movedBeyond(before, deskTap, DOUBLE_TAP.px))
      return
    deskTap = null
    swallowNextClick(CLICK_MS)
    camera.go('page')
  }

  function onWheel(event: WheelEvent): void {
    const { stage, view } = camera
    const [aims, pose] = [camera.reaim(), stage.current()]
    const way = { x: -event.deltaX, y: -event.deltaY }
    if (event.ctrlKey) {
      const u = clamp(pose.u * Math.exp(0.01 * way.y), aims.uMin, MAX_PAPER_ZOOM)
      camera.commitView('free')
      camera.drive(aims.clampAny(zoomAbout(pose, u, pointOf(event))))
    } else if (
      classifyGesture(aims, view, pose, { way, start: null, edge: false, edgeY: false, mayTurn: mayTurn() }) === 'pan'
    ) {
      camera.drive(panned(aims, view, pose, way, 0))
      if (aims.isWeek) camera.col = weekColumnAt(stage.pose, aims.pageArea, aims.shown.sheet, camera.col)
    } else return
    event.preventDefault()
    clearTimeout(wheelTimer)
    wheelTimer = setTimeout(() => fingers.size === 0 && !stage.isAnimating && stage.apply(stage.pose), WHEEL_REST_MS)
  }

  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  addEventListener('pointerdown', onDown, options)
  addEventListener('pointermove', onMove, options)
  addEventListener('pointerup', onUp, options)
  addEventListener('pointercancel', onUp, options)
  addEventListener('click', goOn, options)
  viewport.addEventListener('wheel', onWheel, { passive: false, signal: listeners.signal })
  // Else the browser coasts on unseen after a quick stroke, and takes the next tap for the one that stops it.
  const keepFromBrowser = (event: TouchEvent) => {
    if (event.cancelable && gesture.is !== 'waiting' && !isEditableTarget(event.target)) event.preventDefault()
  }
  viewport.addEventListener('touchmove', keepFromBrowser, { passive: false, signal: listeners.signal })
  document.addEventListener('visibilitychange', forgetAll, options)
  const leaveToPage = () => void (gesture.is === 'waiting' && (gesture = { is: 'lost' }))
  const stops = [
    deviceStore.subscribe((now, before) => now.stable.width !== before.stable.width && letGo()),
    longPressEvents.on(leaveToPage),
    peelEvents.on(({ pointerId, pointerType }) => {
      leaveToPage()
      return pointerType !== 'mouse' && fingers.has(pointerId) && gesture.is !== 'lost'
    }),
  ]
  return () => {
    forgetAll()
    clearTimeout(wheelTimer)
    listeners.abort()
    for (const stop of stops) stop()
  }
}

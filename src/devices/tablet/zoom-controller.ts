// Zooms and moves the tablet's paper: by two fingers, by one, by keys, and back to the whole page before a turn.
import { createStore } from 'zustand/vanilla'
import type { TiltHook } from '../../book/desk/tilt-adapter.ts'
import { clamp, clamp01 } from '../../core/base/numbers.ts'
import type { Point, Size } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import {
  centredView,
  detentPinchView,
  flingsAtEdge,
  freePinchView,
  glideStep,
  type PinchStart,
  releaseView,
} from '../../core/touch/zoom-motion.ts'
import {
  blendViews,
  clampView,
  doubleTapView,
  easeInOutCubic,
  easeOutCubic,
  IDENTITY_VIEW,
  isFitView,
  isPushedAway,
  rubberView,
  viewCenter,
  zoomAroundPoint,
  type ZoomFrame,
  zoomKeepingPoint,
  type ZoomView,
} from '../../core/touch/zoom-view.ts'
import {
  clampZoomStep,
  isWholeZoom,
  isZoomedIn,
  nextZoomStep,
  PinchSpeed,
  pinchToDesk,
  ZOOM,
  ZOOM_EPSILON,
  ZOOM_FLOOR,
  type ZoomFloor,
  zoomFloorFor,
} from '../../core/touch/zoom.ts'
import { pinchToShelfOn } from '../../store/device/desk.ts'
import { createEventBus } from '../../ui/input/events.ts'
import { ZoomLayer } from './zoom-layer.ts'

export interface ZoomEnv {
  raf(callback: () => void): number
  caf(id: number): void
  now(): number
  reducedMotion(): boolean
  /** Lets the stop at the whole page be felt. */
  tick(): void
}

export interface ZoomUi {
  /** Where the paper last lay still. */
  readonly rest: ZoomView
  readonly z: number
  readonly moving: boolean
  /** Something that came down on it holds it. */
  readonly still: boolean
  /** It is on its way back to the whole page, and takes no other zoom meanwhile. */
  readonly returning: boolean
  readonly off: boolean
}

/** What a frame was made from. A zoom outlasts a new frame only within the same layout. */
export interface ZoomLayout extends Size {
  /** Kind of page, arrangement, and the form of the rail. */
  readonly form: string
}

interface Pinch extends PinchStart {
  readonly plan: ZoomFloor
  readonly speed: PinchSpeed
  centre: Point
  tilted: boolean
  stopped: boolean
}

const sameLayout = (a: ZoomLayout, b: ZoomLayout) =>
  a.form === b.form && Math.abs(a.width - b.width) < 1 && Math.abs(a.height - b.height) <= Math.max(1, a.height / 10)

export class ZoomController {
  readonly ui = createStore<ZoomUi>(() => ({
    rest: IDENTITY_VIEW,
    z: 1,
    moving: false,
    still: false,
    returning: false,
    off: false,
  }))
  readonly layer = new ZoomLayer()
  tilt: TiltHook | null = null
  /** A fling that would turn the page if it were not zoomed in. */
  onEdgeFling: (() => void) | null = null

  readonly #env: ZoomEnv
  readonly #watchers = createEventBus<ZoomView>()
  readonly #offReasons = new Set<string>()
  readonly #afterFit: (() => void)[] = []
  #frame: ZoomFrame | null = null
  #layout: ZoomLayout | null = null
  #view = IDENTITY_VIEW
  /** A tween has an aim, a glide none. */
  #motion: { readonly aim: ZoomView | null; readonly id: number | null } | null = null
  #pinch: Pinch | null = null
  #panStart: ZoomView | null = null
  #returning = false

  constructor(env: ZoomEnv) {
    this.#env = env
  }

  get view(): ZoomView {
    return this.#view
  }

  get currentFrame(): ZoomFrame | null {
    return this.#frame
  }

  get held(): boolean {
    return this.#pinch !== null || this.#panStart !== null
  }

  get moving(): boolean {
    return this.held || this.#motion !== null
  }

  get isReturning(): boolean {
    return this.#returning
  }

  get enabled(): boolean {
    return this.#offReasons.size === 0 && this.#frame !== null
  }

  get tilting(): boolean {
    return this.#pinch?.tilted === true
  }

  /** Told of every view, also of those on the way. The answer ends it. */
  watch(listener: (view: ZoomView) => void): () => void {
    return this.#watchers.on(listener)
  }

  setFrame(frame: ZoomFrame | null, layout: ZoomLayout | null): void {
    const before = this.#layout
    this.#frame = frame
    this.#layout = layout
    if (!frame || !layout || (before && !sameLayout(before, layout))) this.reset()
    else if (!this.moving) this.#set(clampView(frame, this.#view))
  }

  setOff(reason: string, on: boolean): void {
    if (on === this.#offReasons.has(reason)) return
    if (on) {
      this.#offReasons.add(reason)
      this.reset()
    } else {
      this.#offReasons.delete(reason)
      this.#set(this.#view)
    }
  }

  pinchBegin(centre: Point): boolean {
    if (!this.#freeFrame) return false
    this.#letGo()
    const start = this.#view
    const plan = zoomFloorFor({ z0: start.z, shelf: pinchToShelfOn(), a11y: false })
    const speed = new PinchSpeed()
    this.#pinch = { start, c0: centre, centre, plan, speed, tilted: false, stopped: false }
    if (plan.forward) this.tilt?.prepare?.()
    this.#set(start)
    return true
  }

  /** `t` is when the fingers were there. */
  pinchMove(ratio: number, centre: Point, t: number): void {
    const [pinch, frame, { tilt }] = [this.#pinch, this.#frame, this]
    if (!pinch || !frame) return
    pinch.centre = centre
    pinch.speed.add(t, ratio)
    const raw = pinch.start.z * ratio
    if (pinch.plan.detent && raw < Math.min(ZOOM_FLOOR.blend, Math.max(1, pinch.start.z))) {
      if (raw <= 1 && !pinch.stopped) this.#env.tick()
      pinch.stopped ||= raw <= 1
      this.#set(detentPinchView(frame, pinch, raw, centre))
    } else if (tilt && raw < ZOOM.min && (pinch.tilted || (pinch.plan.forward && tilt.allowed()))) {
      const { z, p } = pinchToDesk({ zRaw: raw, zMin: ZOOM.min })
      pinch.tilted = true
      this.#set(centredView(frame, z))
      tilt.pinch(p)
    } else {
      if (pinch.tilted) tilt?.pinch(0)
      this.#set(freePinchView(frame, pinch, ratio, centre))
    }
  }

  /** Fingers that were called off throw nothing. */
  pinchEnd(thrown = false): void {
    const [pinch, frame, view] = [this.#pinch, this.#frame, this.#view]
    if (!pinch || !frame) return
    this.#pinch = null
    if (pinch.tilted && this.tilt) {
      const smallest = { ...view, z: ZOOM.min }
      if (this.tilt.release(thrown ? pinch.speed.rate : 0) === 'forward') return this.#set(smallest)
      if (view.z <= ZOOM.min + ZOOM_EPSILON) return this.#goTo(clampView(frame, smallest))
    }
    this.#goTo(releaseView(frame, pinch, view, pinch.centre))
  }

  panBegin(): boolean {
    if (!this.#freeFrame || isFitView(this.#view)) return false
    this.#letGo()
    this.#panStart = this.#view
    this.#set(this.#view)
    return true
  }

  panMove(dx: number, dy: number): void {
    const [start, frame] = [this.#panStart, this.#frame]
    if (start && frame) this.#set(rubberView(frame, { z: start.z, x: start.x + dx, y: start.y + dy }))
  }

  /** The speed is in pixels for each millisecond. */
  panEnd(vx = 0, vy = 0): void {
    const [start, frame] = [this.#panStart, this.#frame]
    if (!start || !frame) return
    this.#panStart = null
    if (clampZoomStep(start.z) === 1) return this.fit()
    if (isZoomedIn(start.z) && flingsAtEdge(frame, start, vx, vy)) this.onEdgeFling?.()
    let speed: Point | null = { x: vx * 1000, y: vy * 1000 }
    let last = this.#env.now()
    this.#run(null, (now) => {
      const step = glideStep(this.#frame ?? frame, this.#view, speed!, now - last)
      speed = step.speed
      last = now
      return { view: step.view, ended: speed === null }
    })
  }

  fit(animate = true): void {
    if (animate && (this.moving || !isFitView(this.#view))) this.#goTo(IDENTITY_VIEW)
    else this.reset()
  }

  /** True when `callback` has to wait for the whole page, and runs then. Paper that is in sight on the desk waits for `strict` alone. */
  whenFit(callback: () => void, strict = false): boolean {
    const frame = this.#frame
    const mustFit = (view: ZoomView) =>
      strict ? !isFitView(view) : isZoomedIn(view.z) || (frame !== null && isPushedAway(frame, view))
    const away = [this.#view, this.#aim].some(mustFit)
    if (!away && !this.#returning) return false
    this.#afterFit.push(callback)
    if (!this.#returning) this.fit()
    return true
  }

  /** The whole page, at once. */
  reset(): void {
    this.drive(IDENTITY_VIEW)
    for (const callback of this.#afterFit.splice(0)) callback()
  }

  step(direction: number): void {
    this.zoomTo(nextZoomStep(this.#aim.z, direction))
  }

  zoomTo(z: number, point?: Point, animate = true): void {
    const frame = this.#freeFrame
    if (!frame) return
    if (isWholeZoom(z)) return this.fit(animate)
    const target = zoomKeepingPoint(frame, this.#view, z, point)
    if (animate) this.#goTo(target)
    else this.drive(target)
  }

  /** Brings a point of the layer to a point of the screen. */
  show(z: number, page: Point, screen?: Point): void {
    const frame = this.#freeFrame
    if (frame) this.#goTo(zoomAroundPoint(frame, clamp(z, ZOOM.min, ZOOM.max), page, screen ?? viewCenter(frame)))
  }

  nudge(dx: number, dy: number): void {
    const [frame, { z, x, y }] = [this.#freeFrame, this.#view]
    if (frame && !this.held) this.drive(clampView(frame, { z, x: x + dx, y: y + dy }))
  }

  doubleTap(point: Point): void {
    const frame = this.#freeFrame
    if (frame) this.#goTo(doubleTapView(frame, this.#view, point))
  }

  /** Until `goOn` the paper stands still under what came down on it. That ends a glide; a zoom waits. */
  holdStill(): void {
    this.ui.setState({ still: true })
    const motion = this.#motion
    if (motion?.id) this.#env.caf(motion.id)
    if (motion?.aim === null) this.drive(this.#view)
  }

  goOn(): void {
    if (!this.ui.getState().still) return
    this.ui.setState({ still: false })
    if (this.#motion?.aim) this.#goTo(this.#motion.aim)
  }

  /** For whoever moves the paper themselves; `atRest` is false for the views on their way. */
  drive(view: ZoomView, atRest = true): void {
    this.#letGo()
    this.#returning = false
    this.#set(view, atRest)
  }

  get #aim(): ZoomView {
    return this.#motion?.aim ?? this.#view
  }

  /** The frame, while a new zoom may begin. */
  get #freeFrame(): ZoomFrame | null {
    return this.enabled && !this.#returning ? this.#frame : null
  }

  #letGo(): void {
    if (this.#motion?.id) this.#env.caf(this.#motion.id)
    this.#motion = this.#pinch = this.#panStart = null
  }

  #goTo(target: ZoomView): void {
    this.#letGo()
    this.#returning = isFitView(target)
    const [from, began] = [this.#view, this.#env.now()]
    const [duration, ease] = this.#env.reducedMotion() ? [ZOOM.quickMs, easeOutCubic] : [ZOOM.fitMs, easeInOutCubic]
    this.#run(target, (now) => {
      const progress = clamp01((now - began) / duration)
      return { view: blendViews(from, target, ease(progress)), ended: progress === 1 }
    })
  }

  #run(aim: ZoomView | null, viewAt: (now: number) => { view: ZoomView; ended: boolean }): void {
    const next = () => (aim && this.ui.getState().still ? null : this.#env.raf(advance))
    const advance = () => {
      const { view, ended } = viewAt(this.#env.now())
      if (ended && this.#returning) return this.reset()
      this.#motion = ended ? null : { aim, id: next() }
      this.#set(view)
    }
    this.#motion = { aim, id: next() }
    this.#set(this.#view)
  }

  #set(view: ZoomView, atRest = true): void {
    const { moving } = this
    const before = this.ui.getState()
    this.#view = view
    this.layer.show(view, this.#frame, moving)
    this.#watchers.emit(view)
    const rest = atRest && !moving && !sameJson(view, before.rest) ? view : before.rest
    const now = { ...before, rest, z: view.z, moving, returning: this.#returning, off: this.#offReasons.size > 0 }
    if (!sameJson(now, before)) this.ui.setState(now)
  }
}

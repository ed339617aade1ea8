// Turns one page, or one leaf of the open book, with the curl. It takes what a person does (a pull, a swipe, pointing at a
// corner, a key), moves the free corner frame by frame and tells its host when a turn is decided. It knows no planner, no page
// and no GPU.

import type { TurnDirection } from '../../core/page/corners.ts'
import type { Size, Point } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import type { BindingEdge } from '../../core/page/sizes.ts'
import { springStep } from './finger.ts'
import { CurlPath } from './glide.ts'
import { commitsOnRelease, CurlGlide, CurlTracking, type Corner } from './motion.ts'
import { CurlOverlay } from './overlay.ts'
import type { CurlSpreadGeometry } from './spread-leaf.ts'
import { curlProgress, leafCovers, leafTurn, pageTurn, peekPoint, stepOf, type CurlTurn } from './turn-kinds.ts'
import {
  CURL_TUNING,
  type CurlHost,
  type CurlPhase,
  type PendingFlip,
  type TurnAction,
  type TurnPictures,
} from './types.ts'
import { vectorOps, zeroPoint } from './vectors.ts'

interface Loading extends PendingFlip {
  action: TurnAction
}

const RESIZE_S = 0.25
const MOVED_PX = 1e-4
/** A page without pictures waits for the hand on it, which is looked at this often. */
const HELD_MS = 50

const unseenPage = { current: null, neighbor: null }
const unseenLeaf = { front: null, back: null, revealed: null, stiffness: 1, rim: null }

export class PageCurlController<Picture> {
  /** The bound edge of the pages. */
  edge: BindingEdge = 'leading'
  private readonly host: CurlHost<Picture>
  private readonly overlay: CurlOverlay
  private size: Size = { width: 0, height: 0 }
  private phase: CurlPhase = 'idle'
  private turn: CurlTurn<Picture> | null = null
  private corner: Corner = { at: zeroPoint, speed: zeroPoint }
  private peekTarget: Point | null = null
  private tracking: CurlTracking | null = null
  private glide: CurlGlide | null = null
  /** Asked for while another turn runs. A further one has both land, so that each counts. */
  private pending: PendingFlip | null = null
  private loading: Loading | null = null
  private needsDraw = false
  private resizingUntil = 0
  /** Of an open book; null for a single page. */
  private spread: CurlSpreadGeometry | null = null
  private lifted: TurnDirection | null = null

  constructor(host: CurlHost<Picture>) {
    this.host = host
    this.overlay = new CurlOverlay(host, {
      step: (seconds) => this.step(seconds),
      done: () => this.phase === 'finishing' && this.hide(),
    })
  }

  get currentPhase(): CurlPhase {
    return this.phase
  }
  get isIdle(): boolean {
    return this.phase === 'idle'
  }
  /** Whether the overlay is shown. */
  get isActive(): boolean {
    return this.overlay.isShown
  }
  /** A turn that nobody holds is on its way, or its last picture still lies over the page. */
  get turnsByItself(): boolean {
    const { phase, loading } = this
    return phase === 'gliding' || phase === 'finishing' || (phase === 'loading' && this.isDecided(loading))
  }
  /** Another turn waits behind the one that runs by itself. */
  get hasWaiting(): boolean {
    return this.pending !== null && this.turnsByItself
  }
  /** 0 at rest, 1 landed; null without a page in hand. */
  get progress(): number | null {
    return this.turn && curlProgress(this.turn, this.corner.at)
  }
  get pageSize(): Size {
    return this.size
  }
  set pageSize({ width, height }: Size) {
    const before = this.size
    this.size = { width, height }
    if (Math.abs(width - before.width) <= 0.5 && Math.abs(height - before.height) <= 0.5) return
    if (before.width > 0 && before.height > 0) this.resizingUntil = this.host.now() + RESIZE_S
    this.land()
  }

  layoutSpread(geometry: CurlSpreadGeometry): void {
    if (sameJson(geometry, this.spread)) return
    this.spread = geometry
    this.land()
  }

  /** Turns by itself. `landingOffset` is the page step of a jump. */
  flip(direction: TurnDirection, landingOffset?: number): void {
    const wanted: PendingFlip = { direction, delta: stepOf(direction, landingOffset) }
    if (this.hasWaiting) this.finishAll()
    const { loading } = this
    if (this.phase === 'loading' && loading) {
      if (!isPassing(loading.action)) {
        this.pending = wanted
        return
      }
      if (isSameTurn(loading, wanted)) {
        this.host.willTurn()
        loading.action = { kind: 'flip', rate: 1 }
        this.limitWait(loading)
        return
      }
      this.loading = null
      this.phase = this.overlay.isShown ? 'finishing' : 'idle'
    }
    if (this.phase === 'tracking' || this.phase === 'gliding') {
      if (this.reverses(wanted)) return
      this.pending = wanted
      if (this.glide) this.glide.rateTarget = CURL_TUNING.hurryRate
      return
    }
    if (this.isResizing) {
      this.host.willTurn()
      this.commitPlainly(wanted.delta)
      return
    }
    const rate = this.phase === 'finishing' ? CURL_TUNING.chainRate : 1
    const got = this.acquire(wanted, { kind: 'flip', rate })
    if (got === 'ready') this.glideTo(true, rate)
    else if (got === 'failed') this.commitPlainly(wanted.delta)
  }

  /** A leaf that is not over the hinge yet goes back by the other key, and one that falls back goes on by its own. */
  private reverses(wanted: PendingFlip): boolean {
    const { turn, glide } = this
    if (!turn?.leaf || !glide) return false
    const against = wanted.direction !== turn.direction && this.progress! < 0.5
    if (!(glide.commits ? against : isSameTurn(turn, wanted))) return false
    this.pending = null
    this.glideTo(!glide.commits)
    return true
  }

  /** Catches a leaf in the air; false when none lies under the point. */
  grab(point: Point): boolean {
    if (this.phase !== 'gliding' || !this.turn || !leafCovers(this.turn, this.corner.at, point)) return false
    this.pending = null
    this.track('pointer', point)
    this.tracking!.holdsGrab = true
    return true
  }

  /** The pointer came to a corner, or left it. */
  hover(direction: TurnDirection, on: boolean): void {
    const { loading } = this
    if (!on) {
      if (this.phase === 'peek' && this.turn?.direction === direction) this.peekTarget = null
      if (loading?.action.kind === 'peek' && loading.direction === direction) loading.action = { kind: 'none' }
      return
    }
    if (this.isResizing) return
    if (this.phase === 'loading') {
      if (loading?.action.kind === 'none' && loading.direction === direction) loading.action = { kind: 'peek' }
    } else if (this.isFree && this.acquire(single(direction), { kind: 'peek' }) === 'ready') this.startPeek()
  }

  /** Points of drags are in pixels of the page as it is seen. */
  dragBegan(direction: TurnDirection, start: Point, holdTop = false): void {
    if (this.isResizing || this.phase === 'tracking' || this.phase === 'gliding') return
    const action: TurnAction = { kind: 'drag', start, holdTop, latest: null, released: false }
    if (this.phase === 'loading') this.takeOverLoading(direction, action)
    else if (this.acquire(single(direction), action) === 'ready') this.track('pointer', start)
  }

  dragChanged(point: Point): void {
    const action = this.loading?.action
    if (action?.kind === 'drag' && !action.released) action.latest = point
    if (this.tracking?.input !== 'pointer') return
    this.tracking.pull(point, this.host.now())
    this.needsDraw = true
  }

  dragEnded(point: Point, predicted = point): void {
    const action = this.loading?.action
    if (action?.kind === 'drag' && !action.released) {
      action.latest = point
      action.released = true
    }
    const { tracking } = this
    if (tracking?.input !== 'pointer') return
    const now = this.host.now()
    tracking.pull(point, now)
    this.release(tracking.progress, tracking.fling(now, predicted))
  }

  dragCancelled(): void {
    const action = this.loading?.action
    if (action?.kind === 'drag') action.released = true
    if (this.tracking?.input === 'pointer') this.release(this.tracking.progress, 0)
  }

  /**
   * `delta` is a step in pixels, negative toward the next page. A finger's `speed` at its end is in pixels for each millisecond of
   * its own events: when these are handled late and all at once, the clock would know of no speed.
   */
  swipe(phase: 'began' | 'changed' | 'ended' | 'cancelled', delta: number, speed?: number): void {
    const action = this.loading?.action
    if (phase === 'began') this.swipeBegan(delta)
    else if (phase === 'changed') {
      if (action?.kind === 'swipe' && !action.released) action.deltaX += delta
      this.swipeBy(delta)
    } else {
      if (action?.kind === 'swipe') Object.assign(action, { released: true, speed })
      const { tracking } = this
      if (tracking?.input !== 'swipe') return
      const fling = speed === undefined ? tracking.fling(this.host.now()) : tracking.flingAt(speed)
      this.release(tracking.progress, fling)
    }
  }

  private swipeBegan(delta: number): void {
    const direction = delta < 0 ? 'forward' : 'backward'
    if (this.phase === 'tracking' || this.phase === 'gliding') {
      this.flip(direction)
      return
    }
    if (this.isResizing) return
    const action: TurnAction = { kind: 'swipe', deltaX: delta, released: false }
    if (this.phase === 'loading') {
      const running = this.loading!.action
      if (running.kind === 'swipe') running.deltaX += delta
      else this.takeOverLoading(direction, action)
    } else if (this.acquire(single(direction), action) === 'ready') {
      this.track('swipe', zeroPoint)
      this.swipeBy(delta)
    }
  }

  private swipeBy(delta: number): void {
    if (this.tracking?.input !== 'swipe') return
    this.tracking.swipe(delta, this.host.now())
    this.needsDraw = true
  }

  /** The new page is in its place under the overlay. */
  pageShown(): void {
    if (this.phase === 'finishing') this.overlay.pageShown()
  }

  /** Ends whatever runs at once; a turn that was decided still happens. */
  finishNow(): void {
    this.land()
    if (this.phase === 'finishing') this.hide()
  }

  /** The same with the turn that waits behind it. */
  finishAll(): void {
    const waiting = this.phase === 'gliding' ? this.pending : null
    this.finishNow()
    if (waiting) this.commitPlainly(waiting.delta)
  }

  dropWaiting(): void {
    this.pending = null
  }

  /** Drops everything; no page changes. */
  reset(): void {
    this.pending = null
    this.loading = null
    if (this.phase !== 'idle') this.hide()
  }

  private get isResizing(): boolean {
    return this.host.now() < this.resizingUntil
  }

  /** No page is in anybody's hand. */
  private get isFree(): boolean {
    return this.phase === 'idle' || this.phase === 'peek' || this.phase === 'finishing'
  }

  /** Takes the page in hand: the lifted one when it is the same, else with new pictures. */
  private acquire(wanted: PendingFlip, action: TurnAction): 'ready' | 'loading' | 'failed' {
    if (this.phase === 'peek' && this.turn && isSameTurn(this.turn, wanted)) {
      if (action.kind !== 'peek') this.host.willTurn()
      return 'ready'
    }
    const got = this.begin(wanted, action)
    if (got === 'failed' && this.phase === 'peek') this.hide()
    if (got === 'ready') this.present()
    return got
  }

  private begin(wanted: PendingFlip, action: TurnAction): 'ready' | 'loading' | 'failed' {
    if (action.kind !== 'peek') this.host.willTurn()
    const { width, height } = this.size
    if (!this.spread && !(width > 0 && height > 0)) return 'failed'
    const pictures = this.host.snapshot(wanted.delta)
    if (pictures === null) return 'failed'
    if (!(pictures instanceof Promise)) return this.take(wanted, action, pictures) ? 'ready' : 'failed'
    const loading: Loading = { ...wanted, action }
    this.loading = loading
    this.overlay.pause()
    this.phase = 'loading'
    pictures.then(
      (found) => this.loaded(loading, found),
      () => this.loaded(loading, null),
    )
    if (action.kind === 'flip') this.limitWait(loading)
    return 'loading'
  }

  /** Whoever presses a key wants the next page: when its pictures are late it comes without them. */
  private limitWait(loading: Loading): void {
    const { flipWait, jumpWait } = CURL_TUNING
    const ms = this.host.missWait?.() ?? (Math.abs(loading.delta) > 1 ? jumpWait : flipWait) * 1000
    this.host.timer(ms, () => this.loaded(loading, null))
  }

  private take(wanted: PendingFlip, action: TurnAction, pictures: TurnPictures<Picture>): boolean {
    const { direction, delta } = wanted
    const holdTop = action.kind === 'drag' && action.holdTop
    const turn =
      'current' in pictures
        ? pageTurn(this.edge, this.size, wanted, pictures)
        : this.spread && leafTurn({ geometry: this.spread, direction, holdTop }, delta, pictures)
    if (!turn) return false
    this.turn = turn
    this.corner = { at: turn.rest, speed: zeroPoint }
    this.peekTarget = this.tracking = this.glide = null
    this.phase = 'gliding'
    this.needsDraw = true
    return true
  }

  /** A turn that waits for its pictures becomes another one, unless somebody has it in hand. */
  private takeOverLoading(direction: TurnDirection, action: TurnAction): void {
    const { loading } = this
    if (!loading || loading.direction !== direction || !isPassing(loading.action)) return
    this.host.willTurn()
    loading.action = action
  }

  private loaded(loading: Loading, pictures: TurnPictures<Picture> | null): void {
    // Meanwhile another turn may have taken its place.
    if (this.loading !== loading || this.phase !== 'loading') return
    const { action, delta } = loading
    if (!pictures && isHeld(action) && this.host.pointerDown()) {
      this.host.timer(HELD_MS, () => this.loaded(loading, null))
      return
    }
    this.loading = null
    if (action.kind === 'none' || !pictures || !this.take(loading, action, pictures)) {
      const decided = this.isDecided(loading)
      this.hide()
      if (decided) this.host.commit(delta)
      this.commitPending()
      return
    }
    this.present()
    if (action.kind === 'flip') this.glideTo(true, action.rate)
    else if (action.kind === 'peek') this.startPeek()
    else if (action.kind === 'drag') {
      this.track('pointer', action.start)
      if (action.latest) this.dragChanged(action.latest)
      if (action.released) this.dragEnded(action.latest ?? action.start)
    } else {
      this.track('swipe', zeroPoint)
      this.swipeBy(action.deltaX)
      if (action.released) this.swipe('ended', 0, action.speed)
    }
  }

  /** By a key, or by a hand that has let go already: that page comes, with or without pictures. */
  private isDecided(loading: Loading | null): boolean {
    const action = loading?.action
    if (!action || isPassing(action) || isHeld(action)) return false
    if (action.kind !== 'drag' && action.kind !== 'swipe') return true
    const { spread: geometry } = this
    const { direction, delta } = loading
    const turn = geometry
      ? leafTurn({ geometry, direction, holdTop: action.kind === 'drag' && action.holdTop }, delta, unseenLeaf)
      : pageTurn(this.edge, this.size, loading, unseenPage)
    if (!turn) return false
    const now = this.host.now()
    if (action.kind === 'drag') {
      const pull = new CurlTracking(turn, 'pointer', turn.rest, action.start, now)
      pull.pull(action.latest ?? action.start, now)
      return commitsOnRelease(pull.progress, 0)
    }
    const swipe = new CurlTracking(turn, 'swipe', turn.rest, zeroPoint, now)
    swipe.swipe(action.deltaX, now)
    return commitsOnRelease(swipe.progress, action.speed === undefined ? 0 : swipe.flingAt(action.speed))
  }

  private startPeek(): void {
    this.phase = 'peek'
    this.peekTarget = peekPoint(this.turn!)
    this.needsDraw = true
    this.overlay.run()
  }

  private track(input: 'pointer' | 'swipe', start: Point): void {
    this.peekTarget = this.glide = null
    this.tracking = new CurlTracking(this.turn!, input, this.corner.at, start, this.host.now())
    this.phase = 'tracking'
    this.overlay.run()
  }

  private release(progress: number, fling: number): void {
    this.glideTo(commitsOnRelease(progress, fling))
  }

  private glideTo(commits: boolean, rate = 1): void {
    const { frame, fromCorner, duration } = this.turn!
    this.tracking = this.peekTarget = null
    this.needsDraw = true
    const path = CurlPath.make(frame, this.corner.at, this.corner.speed, commits === fromCorner, 0, duration)
    if (!path) {
      this.finish(commits)
      return
    }
    this.glide = new CurlGlide(path, commits, this.pending ? Math.max(rate, CURL_TUNING.hurryRate) : rate)
    this.phase = 'gliding'
    this.overlay.run()
  }

  /** The page has come to rest at one of its ends. */
  private finish(commits: boolean): void {
    const { land, rest, delta } = this.turn!
    this.glide = this.tracking = this.peekTarget = null
    this.corner = { at: commits ? land : rest, speed: zeroPoint }
    this.phase = 'finishing'
    this.needsDraw = true
    // The owner may show the page while it is told of it.
    this.overlay.endLater(commits)
    this.lift(null)
    if (commits) this.host.commit(delta)
    const next = this.pending
    this.pending = null
    if (!next || this.phase !== 'finishing') return
    const got = this.begin(next, { kind: 'flip', rate: CURL_TUNING.chainRate })
    if (got === 'ready') {
      this.present()
      this.glideTo(true, CURL_TUNING.chainRate)
    } else if (got === 'failed') this.host.commit(next.delta)
  }

  private hide(): void {
    this.phase = 'idle'
    this.turn = this.glide = this.tracking = this.peekTarget = this.loading = null
    this.overlay.hide()
    this.lift(null)
    this.host.idle()
  }

  private lift(direction: TurnDirection | null): void {
    if (direction === this.lifted) return
    this.lifted = direction
    this.host.lift?.(direction)
  }

  private commitPlainly(delta: number): void {
    if (this.phase === 'finishing') this.hide()
    this.host.commit(delta)
  }

  private commitPending(): void {
    const next = this.pending
    this.pending = null
    if (next) this.commitPlainly(next.delta)
  }

  /** The page under the turn is no longer what it was: a decided turn happens at once, any other is dropped. */
  private land(): void {
    const { loading } = this
    if (this.phase === 'loading') {
      const decided = this.isDecided(loading)
      this.hide()
      if (decided) this.host.commit(loading!.delta)
      this.commitPending()
    } else if (this.phase !== 'idle' && this.phase !== 'finishing') {
      this.pending = null
      this.finish(this.glide?.commits ?? false)
      this.hide()
    }
  }

  private present(): void {
    // The pictures of the turn before may go from now on.
    this.draw()
    this.overlay.show()
    this.lift(this.turn?.leaf?.direction ?? null)
  }

  private step(seconds: number): boolean {
    this.advance(seconds)
    // Whatever the step has led to may have begun anew.
    if (!this.turn) return false
    if (this.needsDraw) this.draw()
    return this.phase === 'peek' || this.phase === 'tracking' || this.phase === 'gliding'
  }

  private draw(): void {
    this.needsDraw = false
    this.turn?.draw(this.host, this.corner.at)
  }

  private advance(seconds: number): void {
    if (!this.turn || seconds <= 0) return
    if (this.phase === 'peek') this.advancePeek(seconds, this.turn.rest)
    else if (this.phase === 'tracking' && this.tracking) {
      const { tracking } = this
      this.moveTo(tracking.advance(this.corner, seconds))
      if (tracking.isLost(this.host.now(), () => this.host.pointerDown())) this.release(tracking.progress, 0)
    } else if (this.phase === 'gliding' && this.glide) {
      this.corner = this.glide.advance(seconds)
      this.needsDraw = true
      if (this.glide.ended) this.finish(this.glide.commits)
    }
  }

  private advancePeek(seconds: number, rest: Point): void {
    const { peekTarget } = this
    const { at, speed } = this.corner
    const damping = peekTarget ? CURL_TUNING.peekDamping : 1
    const { x, v } = springStep(at, speed, peekTarget ?? rest, CURL_TUNING.peekOmega, damping, seconds)
    this.moveTo({ at: x, speed: v })
    if (!peekTarget && vectorOps.len(vectorOps.sub(x, rest)) < 0.2 && vectorOps.len(v) < 3) this.finish(false)
  }

  private moveTo(corner: Corner): void {
    if (vectorOps.len(vectorOps.sub(corner.at, this.corner.at)) > MOVED_PX) this.needsDraw = true
    this.corner = corner
  }
}

const single = (direction: TurnDirection): PendingFlip => ({ direction, delta: stepOf(direction) })

/** Nobody has decided anything yet: the corner is only pointed at, or no longer. */
const isPassing = ({ kind }: TurnAction) => kind === 'peek' || kind === 'none'

const isHeld = (action: TurnAction) => (action.kind === 'drag' || action.kind === 'swipe') && !action.released

const isSameTurn = (a: PendingFlip, b: PendingFlip) => a.direction === b.direction && a.delta === b.delta

// Tips the paper back until it lies on the desk as a book, and brings it back: by a pinch, a button, a tap or a key.
import { getBridge } from '../../bridge/current.ts'
import { type Point, rectXYWH, unionOfRects } from '../../core/base/rect.ts'
import { DESK_VIEW } from '../../core/desk/desk-view.ts'
import { insideQuad, type Quad, setDeskBottomReserve, tiltCamera } from '../../core/desk/tilt-camera.ts'
import { easeOutQuad, pinchBack, pinchDecision, tiltDuration, type TiltEnd } from '../../core/desk/tilt-pinch.ts'
import { cssTransform3d } from '../../core/desk/tilt-transform.ts'
import { easeInOutCubic } from '../../core/touch/zoom-view.ts'
import { PinchSpeed, ZOOM } from '../../core/touch/zoom.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { guideTourShowing } from '../../store/tours/presence.ts'
import { backStep } from '../../ui/input/back-step.ts'
import { notifyBackTargets } from '../../ui/input/back-targets.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import { soundPlayer } from '../../ui/sound/player.ts'
import { onDeskFadeFull } from '../../ui/state/desk-fade.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { FrameScheduler } from '../book3d/clocks.ts'
import { bookHost } from '../book3d/host.ts'
import { crossFade } from './cross-fade.ts'
import { nextIdle } from './idle.ts'
import type { DeskTiltAdapter, PaperMove } from './tilt-adapter.ts'
import { TiltChrome } from './tilt-chrome.ts'
import { sceneTransform, TILT_BOTTOM_EXTRA, TiltScene } from './tilt-scene.ts'
import { deskTiltUi } from './tilt-ui.ts'

const { timing, pinch } = DESK_VIEW
/** How far into the tilt the book is heard to land. */
const LANDS_AT = 0.6
/**
 * Keeps the ratio of two gaps finite when the fingers touch down almost on one spot.
 */
const LEAST_FINGER_GAP = 10

interface BackGesture {
  readonly gap: number
  readonly speed: PinchSpeed
  /** The paper is back, and the fingers go on to zoom it. */
  handed: boolean
}

export const isSmallestZoom = (z: number): boolean => z <= ZOOM.min + 0.001

/**
 * Fingers and timed motions both end in frame, which draws one value of p, and in settle, which
 * either rests on the desk or finishes. Only finish leads back to "off". Apart from begin, the
 * mode is changed through setMode alone, because that also drops the running motion and ends a
 * gesture that no longer applies.
 */
export class DeskTilt {
  adapter: DeskTiltAdapter | null = null
  /** From the flat paper (0) to the book on the desk (1). */
  p = 0
  screenReader = false
  /**
   * "live" follows the fingers, "anim" is a timed motion or a cross-fade, and "rest" is the book
   * lying on the desk.
   */
  private mode: 'off' | 'live' | 'anim' | 'rest' = 'off'
  /** With reduced motion the paper keeps still, and this is where the fingers are. */
  private quietP = 0
  /**
   * The paper's corners in the last frame drawn. Taps are tested against them, and the resting
   * book's box is made from them.
   */
  private quad: Quad | null = null
  private back: BackGesture | null = null
  private navHeldUntil = 0
  /** The animation or the cross-fade that is under way; whatever replaces it drops it. */
  private motion: { stop(): void } | null = null
  /** The end that it leads to. */
  private heading: 0 | 1 = 0
  private stops: (() => void)[] = []
  private readonly chrome = new TiltChrome()
  private readonly scene = new TiltScene()

  /** For the pinch of the paper's own zoom. */
  readonly hook = {
    // Once the back gesture is handed to the zoom, the tilt must not claim that same pinch again
    // through this hook.
    allowed: () => this.allowed && this.mode !== 'anim' && !this.back?.handed,
    pinch: (p: number) => this.pinchTilt(p),
    release: (rate: number) => this.pinchRelease(rate),
    prepare: () => {
      if (this.active || !this.allowed) return
      this.prepare(true)
      bookHost.prewarm()
    },
  }

  get active(): boolean {
    return this.mode !== 'off'
  }

  get resting(): boolean {
    return this.mode === 'rest'
  }

  private get allowed(): boolean {
    return !guideTourShowing() && this.adapter?.allowed() === true
  }

  /** The answer takes it away. */
  attach(adapter: DeskTiltAdapter): () => void {
    this.adapter = adapter
    // Given to the host as a function, so that each call looks afresh. It answers null once a tilt
    // has begun, another adapter has taken over or tilting is not allowed.
    const stageNow = () => {
      const place = this.adapter === adapter && !this.active && adapter.allowed() ? adapter.paperNow() : null
      return place && { form: adapter.form, paper: place.paper, view: adapter.view() }
    }
    const prepareHost = () => void (stageNow() && bookHost.prepare(stageNow))
    bookHost.prefetchSoon(prepareHost)
    const stopListening = onDeskFadeFull(prepareHost)
    return () => {
      stopListening()
      // A later attach may already have put its own adapter here; the older answer must not stop
      // that one's tilt. The stop comes before the adapter is cleared, because finish still needs
      // it to remove the prefix.
      if (this.adapter !== adapter) return
      this.stop()
      this.adapter = null
    }
  }

  bindScene(element: HTMLElement | null): void {
    this.chrome.scene = element
    // A layer that mounts during a tilt has missed the earlier frames, so the current one is drawn
    // again.
    if (this.active) this.frame(this.p)
  }

  bindGlass(element: HTMLElement | null): void {
    this.chrome.glass = element
    if (this.active) this.frame(this.p)
  }

  pinchTilt(p: number): void {
    // A pinch at 0 or below starts nothing, but a tilt that is under way still follows it back
    // down to flat.
    if (!this.adapter || (p <= 0 && !this.active)) return
    this.begin()
    this.setMode('live')
    this.quietP = p
    this.frame(prefersReducedMotion() ? 0 : p)
  }

  pinchRelease(rate: number): TiltEnd {
    if (!this.active) return 'desk'
    const end = pinchDecision({ from: 'desk', p: this.quietP, rate })
    if (end === 'forward') playLanding(tiltDuration(this.p, 1))
    this.comeToRest(end)
    return end
  }

  /** For fingers that have gone without a word: the camera gives up its pinch when the device turns. */
  letGo(): void {
    if (this.back) this.backEnd()
    else if (this.mode === 'live') this.pinchRelease(0)
  }

  enter(): boolean {
    if (!this.adapter || !this.allowed) return false
    if (this.resting) return true
    usageCount('book3d.open/front')
    usageCount('bg.front_view')
    usageFirstUse('book3d')
    playLanding(timing.tilt)
    const move = this.adapter.move('min')
    this.begin()
    this.travel(1, timing.tilt, move)
    return true
  }

  /** "desk" leaves the paper as small as it is; "fit" brings the whole page back. */
  exit(to: 'desk' | 'fit' = 'desk', then?: () => void): void {
    // With no tilt to undo, the follow-up runs at once. Otherwise it runs after the paper has
    // settled, and not at all if another motion replaces this one.
    if (!this.adapter || !this.active) return then?.()
    if (to === 'fit') this.travel(0, timing.tilt, this.adapter.move('fit'), then)
    else this.travel(0, tiltDuration(this.p, 0), null, then)
  }

  stop(immediate = true, fit = false): void {
    if (!this.active) return
    if (!immediate) return this.exit(fit ? 'fit' : 'desk')
    if (fit) jump(this.adapter?.move('fit'))
    this.settle(0)
  }

  /**
   * The answer says whether the tap was used. On a phone an open card takes it first, wherever it
   * lands.
   */
  tap(point: Point): boolean {
    if (!this.resting) return false
    if (this.adapter?.form === 'phone' && deskTiltUi.getState().cardOpen) this.setCardOpen(false)
    else if (this.quad && insideQuad(point, this.quad)) this.exit('fit')
    else return false
    return true
  }

  /** `t` is when the fingers were there. */
  backBegin(a: Point, b: Point, t: number): void {
    if (!this.active) return
    this.setMode('live')
    // Fingers that are set down and lifted without moving are judged from where the paper already
    // is, so a resting book stays at rest.
    this.quietP = this.p
    this.back = { gap: gapOf(a, b), speed: new PinchSpeed(), handed: false }
    this.back.speed.add(t, 1)
  }

  backMove(a: Point, b: Point, t: number): void {
    const { back, adapter } = this
    if (!back || !adapter) return
    const r = gapOf(a, b) / back.gap
    back.speed.add(t, r)
    const middle = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }
    // The paper is laid flat before the zoom begins. Dividing by the same limit afterwards lets
    // the zoom start near 1 without a jump: fingers at 1.1 times the limit zoom by 1.1. Closing
    // them again zooms out and does not resume the tilt.
    if (!back.handed && r > pinch.backFull) {
      back.handed = true
      this.frame(0)
      adapter.zoomBegin(middle)
    }
    if (back.handed) return adapter.zoomMove(r / pinch.backFull, middle, t)
    this.quietP = pinchBack({ scale: r, zMin: ZOOM.min }).p
    if (!prefersReducedMotion()) this.frame(this.quietP)
  }

  /** Fingers that were called off throw nothing. */
  backEnd(thrown = false): void {
    const { back } = this
    if (!back) return
    // The gesture is left in place here, because finish ends the zoom only if it still finds it
    // marked as handed over.
    if (back.handed) return this.finish()
    this.back = null
    this.comeToRest(pinchDecision({ from: 'forward', p: this.quietP, rate: thrown ? back.speed.rate : 0 }))
  }

  select(selected: string | null, cardOpen = deskTiltUi.getState().cardOpen): void {
    deskTiltUi.setState({ selected, cardOpen })
  }

  setCardOpen(cardOpen: boolean): void {
    deskTiltUi.setState({ cardOpen })
  }

  /** For a change that is made on the shelf itself: the page may move under it without ending the tilt. */
  holdNav(ms: number): void {
    this.navHeldUntil = nowMs() + ms
  }

  get navHeldNow(): boolean {
    return nowMs() < this.navHeldUntil
  }

  /** Makes the picture of what stands behind the desk. */
  prepare(whenIdle = false): void {
    if (whenIdle) return void nextIdle(300).then(() => this.prepare())
    if (this.adapter) this.scene.prepare(this.adapter)
    // Outside a tilt the picture is only a guess at what comes next, so its release timer is
    // started; begin holds it.
    if (!this.active) this.scene.release.letGo()
  }

  /** The view has another size, or the paper another shape. */
  relayout(): void {
    // Ending the gesture can finish the tilt altogether, hence the check that follows. It is made
    // again inside the callback, which may run after a stop.
    this.letGo()
    if (!this.active) return
    const layOut = () => {
      const { adapter } = this
      if (!adapter || !this.active) return
      // The host looks for the pages where they lie flat.
      adapter.setPrefix('')
      // A book that is still on its way has lost what it was moving by.
      const forward = this.mode === 'anim' ? this.heading === 1 : this.resting
      // The stage is measured only after this jump, so that the host gets the paper at its
      // smallest size and not at one halfway there.
      if (forward && !isSmallestZoom(adapter.zNow())) jump(adapter.move('min'))
      this.takeStage(adapter)
      if (forward) this.settle(1)
      else if (this.mode === 'anim') this.settle(0)
      else this.frame(this.p)
    }
    crossFade(layOut)
  }

  private begin(): void {
    if (this.active || !this.adapter) return
    this.scene.release.hold()
    endEdit()
    // From here on a second begin does nothing until finish. The callers set the mode they mean
    // right afterwards.
    this.mode = 'anim'
    this.takeStage(this.adapter)
    deskTiltUi.setState({ on: true, selected: plannerStore.getState().library.activeID ?? null, cardOpen: false })
    document.documentElement.toggleAttribute('data-forward', true)
    const leave = () => (this.exit('fit'), true)
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || event.defaultPrevented || isOverlayOpen()) return
      event.preventDefault()
      event.stopPropagation()
      leave()
    }
    // In the capture phase the key arrives here before the page's own elements. An open overlay is
    // let through first, so Escape closes a menu before it leaves the desk. Removal must repeat
    // the flag, or the listener would stay.
    addEventListener('keydown', onKey, true)
    const stopBack = getBridge().app?.onBack(() => backStep() || (!isOverlayOpen() && leave()))
    this.stops = [() => removeEventListener('keydown', onKey, true), () => stopBack?.()]
    notifyBackTargets()
  }

  private takeStage(adapter: DeskTiltAdapter): void {
    this.scene.prepare(adapter)
    const place = adapter.paperNow()
    if (place) bookHost.begin(adapter.form, place.paper, adapter.view())
  }

  private frame(p: number): void {
    const { adapter } = this
    const place = adapter?.paperNow()
    const view = adapter?.view()
    // Without a measurable paper nothing is drawn, and p and the corners keep their last values;
    // finish therefore resets both itself.
    if (!adapter || !place || !view || !(place.pageH > 0 && view.height > 0)) return
    this.p = p
    setDeskBottomReserve(adapter.insets().bottom + TILT_BOTTOM_EXTRA)
    const pose = tiltCamera({ view, ...place, p })
    this.quad = pose.quad
    adapter.setPrefix(cssTransform3d(pose, view))
    bookHost.frame(pose, view, place.paper, p)
    this.chrome.show(pose, sceneTransform({ view, ...place, p }, pose), p > 0)
  }

  /** The fingers have left. */
  private comeToRest(end: TiltEnd): void {
    const target = end === 'forward' ? 1 : 0
    if (!prefersReducedMotion()) this.animate(target, tiltDuration(this.p, target), easeOutQuad, null)
    else if (this.p === target) this.settle(target)
    else this.fade(target, null)
  }

  private travel(target: 0 | 1, ms: number, move: PaperMove | null, then?: () => void): void {
    if (prefersReducedMotion() || this.screenReader) this.fade(target, move, then)
    else this.animate(target, ms, easeInOutCubic, move, then)
  }

  private fade(target: 0 | 1, move: PaperMove | null, then?: () => void): void {
    this.setMode('anim')
    this.heading = target
    // Its stop does nothing; the object serves as a token. setMode clears or replaces it, and the
    // callback then sees that it was overtaken and skips the move, the settling and the follow-up.
    const motion = (this.motion = { stop() {} })
    crossFade(() => {
      if (this.motion !== motion) return
      jump(move)
      this.settle(target)
      then?.()
    })
  }

  private animate(target: 0 | 1, ms: number, ease: (t: number) => number, move: PaperMove | null, then?: () => void) {
    this.setMode('anim')
    this.heading = target
    // Starts from wherever the paper is, so a motion can be turned around midway. From 0.35
    // towards 1, an eased share of 0.5 gives 0.35 + 0.65 × 0.5 = 0.675. The last frame lands on
    // the target exactly.
    const [from, began] = [this.p, nowMs()]
    const frames: FrameScheduler = new FrameScheduler(() => {
      const share = (nowMs() - began) / ms
      if (share >= 1) {
        jump(move)
        this.settle(target)
        return then?.()
      }
      frames.invalidate()
      move?.step(ease(share))
      this.frame(from + (target - from) * ease(share))
    })
    this.motion = frames
    frames.invalidate()
  }

  private settle(p: 0 | 1): void {
    this.frame(p)
    if (p === 0) this.finish()
    else this.setMode('rest')
  }

  private setMode(mode: DeskTilt['mode']): void {
    this.motion?.stop()
    this.motion = null
    this.mode = mode
    if (mode !== 'live') this.endBackGesture()
    const ahead = mode === 'rest'
    document.documentElement.toggleAttribute('data-forward-ahead', ahead)
    // Each corner becomes a rectangle without size, and their union is the upright box around the
    // slanted book.
    const deskBox = ahead && this.quad ? unionOfRects(this.quad.map(({ x, y }) => rectXYWH(x, y, 0, 0))) : null
    // Written only on coming to rest or leaving it, so that the frames of a pinch do not wake the
    // store's listeners.
    if (ahead || deskTiltUi.getState().ahead) deskTiltUi.setState({ ahead, deskBox })
  }

  private endBackGesture(): void {
    const handed = this.back?.handed
    this.back = null
    if (handed) this.adapter?.zoomEnd()
  }

  private finish(): void {
    // Comes first, while the gesture is still known: a zoom that was handed over gets its end
    // here.
    this.setMode('off')
    this.p = 0
    this.quad = null
    this.adapter?.setPrefix('')
    this.chrome.restore()
    // Emptying the list as it is taken keeps a later finish from undoing the same things twice.
    for (const stop of this.stops.splice(0)) stop()
    document.documentElement.removeAttribute('data-forward')
    bookHost.end()
    deskTiltUi.setState({ on: false, cardOpen: false })
    this.scene.release.letGo()
    notifyBackTargets()
  }
}

export const deskTilt = new DeskTilt()

const gapOf = (a: Point, b: Point) => Math.max(LEAST_FINGER_GAP, Math.hypot(a.x - b.x, a.y - b.y))
/**
 * The tilt is in milliseconds and the sound's start in seconds: a tilt of 500 ms lands at 0.3.
 */
const playLanding = (tiltMs: number) => soundPlayer.play('close', { at: (LANDS_AT * tiltMs) / 1000 })

/**
 * Brings a camera move to its end without frames between. No move at all is fine.
 */
function jump(move: PaperMove | null | undefined): void {
  move?.step(1)
  move?.end()
}

// The curl of the open page. It decides whether a turn can be curled, has the pages pictured in time, draws the turn over the
// page and moves the planner on when the turn is decided.

import { turnDirectionOf, type TurnDirection } from '../../core/page/corners.ts'
import type { Rect, Point } from '../../core/base/rect.ts'
import { bindingEdgeOf } from '../../core/page/sizes.ts'
import { isSpreadKind } from '../../core/page/steps.ts'
import type { PageKind } from '../../core/records/types.ts'
import { isHandwriting } from '../../paper/ink/session-store.ts'
import { commitTurn } from '../../store/nav/flip.ts'
import { canMovePosition, movePosition } from '../../store/nav/moves.ts'
import {
  activePlanner,
  currentPos,
  hooks,
  navStore,
  setTurnHook,
  setTurnQueue,
  type TurnReason,
} from '../../store/nav/nav-store.ts'
import { positionKey, type PagePosition } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { bringPages } from '../../ui/input/gate.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { turnSound } from '../../ui/sound/player.ts'
import { editStore, endEditForTurn } from '../../ui/state/editing.ts'
import { PageCurlController } from '../curl/controller.ts'
import type { CurlFold, CurlFrame } from '../curl/page-fold.ts'
import type { CurlHost } from '../curl/types.ts'
import { PageCurlRenderer } from '../gpu/renderer.ts'
import type { CurlTexture } from '../gpu/textures.ts'
import { canDrawElement, PageCaptureCache } from '../snapshots/capture-cache.ts'
import type { PictureCache } from '../snapshots/picture-cache.ts'
import { attachCurl, type AttachedCurl } from './attached-curl.ts'
import { identityOf } from './page-identity.ts'
import { keepCurl } from './curl-upkeep.ts'
import { Prewarm, PREWARM_MS } from './prewarm.ts'
import { type FrameCount, FrameMeter, qualityAfter } from './quality.ts'
import { SwipeRecognizer, wheelTargetsScroller } from './wheel-swipe.ts'

/**
 * Every call of layout() restarts this wait in milliseconds, so a run of size changes leads to one
 * resize of the canvas and one new geometry for the pictures, after the last of them.
 */
const LAYOUT_MS = 120

/**
 * Only the exact value 1 counts: ?nocurl=1 switches the curl off, ?nocurl=true does not.
 * RasterCurl asks here too.
 */
export const curlIsSwitchedOff = (): boolean => new URLSearchParams(location.search).get('nocurl') === '1'

/** Why pages of this window turn flat, or null. */
function whyFlat(): string | null {
  if (curlIsSwitchedOff()) return 'it is switched off'
  return canDrawElement() ? null : 'the engine cannot picture live pages'
}

/**
 * The controller counts in seconds while nowMs() gives milliseconds, hence the division. timer()
 * hands back its own cancel function instead of an id.
 */
export const windowClock: Pick<CurlHost<never>, 'requestFrame' | 'cancelFrame' | 'now' | 'timer'> = {
  requestFrame: (callback) => requestAnimationFrame(callback),
  cancelFrame: (id) => cancelAnimationFrame(id),
  now: () => nowMs() / 1000,
  timer(ms, callback) {
    const id = setTimeout(callback, ms)
    return () => clearTimeout(id)
  },
}

export class PaperCurl<Pictures extends PictureCache = PageCaptureCache> implements AttachedCurl {
  readonly snapshots: Pictures
  readonly renderer: PageCurlRenderer
  protected readonly canvas: HTMLCanvasElement
  readonly controller: PageCurlController<CurlTexture>
  readonly prewarm: Prewarm<PagePosition>
  private readonly meter = new FrameMeter()
  private readonly swipes: SwipeRecognizer
  protected readonly offs: (() => void)[] = []
  private kind: PageKind = 'daily'
  /**
   * The width of 0 keeps takesTurns() false until the first layout() has come.
   */
  protected page: Rect = { x: 0, y: 0, width: 0, height: 0 }
  protected pixelRatio = 1
  /**
   * Scales the canvas only. Pictures are taken at the full pixel ratio, so a change here leaves
   * them valid.
   */
  protected quality = 1
  protected quietMs = PREWARM_MS
  private pointerDown = false
  private layoutTimer: ReturnType<typeof setTimeout> | undefined
  private disposed = false
  /** The page that the window shows; a change by anybody else ends a turn. */
  private shownPage = ''
  /**
   * True while commitTurn() runs, so that pageMoved() does not take this curl's own move for
   * somebody else's.
   */
  private committing = false
  private lastTurnCurled = true

  /** Null where pages have to turn flat; the log says why. */
  static create(canvas: HTMLCanvasElement): PaperCurl | null {
    const reason = whyFlat()
    const renderer = reason ? null : PageCurlRenderer.create(canvas)
    if (renderer) return new PaperCurl(canvas, renderer, new PageCaptureCache(renderer, identityOf))
    console.debug(`[curl] pages turn flat: ${reason ?? 'there is no GPU for it'}`)
    return null
  }

  /**
   * A subclass gets its own fields only after this returns, so nothing here may reach an override
   * that reads them, such as takesTurns() of RasterCurl. The first prewarm is put off by a timer
   * and runs later.
   */
  protected constructor(canvas: HTMLCanvasElement, renderer: PageCurlRenderer, snapshots: Pictures) {
    this.canvas = canvas
    this.renderer = renderer
    this.snapshots = snapshots
    // The closures of host() look up prewarm and the other fields when they are called, so they
    // may be built before those are set.
    this.controller = new PageCurlController(this.host())
    this.swipes = new SwipeRecognizer((phase, delta) => this.controller.swipe(phase, delta))
    this.prewarm = new Prewarm(
      this.snapshots,
      () => this.mayPrewarm(),
      () => this.offsetsToPrewarm().flatMap((offset) => pageAt(offset) ?? []),
    )
    this.shownPage = pageOfWindow()
    this.listen()
    this.prewarm.schedule(PREWARM_MS.started)
  }

  /** What a log or a scene wants to know. */
  get status() {
    const { snapshots, renderer, quality } = this
    return {
      takesTurns: this.takesTurns(),
      phase: this.controller.currentPhase,
      progress: this.controller.progress,
      quality,
      broken: snapshots.broken,
      captures: snapshots.captures,
      lastError: snapshots.lastError,
      textureBytes: renderer.textureBytes,
      renderer: renderer.rendererName,
    }
  }

  /**
   * A hidden window gets no animation frames, so a curl begun there would stand still. RasterCurl
   * narrows this further once its device has proved too slow.
   */
  takesTurns(): boolean {
    return (
      !this.disposed &&
      !this.snapshots.broken &&
      this.page.width > 0 &&
      document.visibilityState === 'visible' &&
      this.renderer.ready
    )
  }

  /** Whether the page that has just come needs no flat turn. */
  showedTurn(): boolean {
    // Reading uses the answer up: after a commit without an active curl it is false once, then
    // true again for the next page.
    const curled = this.lastTurnCurled
    this.lastTurnCurled = true
    return curled && this.takesTurns()
  }

  /**
   * A turn under way was begun for the old binding edge, so it is dropped before the edge changes.
   */
  setKind(kind: PageKind): void {
    if (kind === this.kind) return
    this.kind = kind
    this.controller.reset()
    this.controller.edge = bindingEdgeOf(kind)
    this.prewarm.schedule(PREWARM_MS.moved)
  }

  /** Where the page lies in the window. */
  layout(page: Rect, pixelRatio: number): void {
    // The controller needs the size at once, while canvas and pictures wait for applyLayout().
    // RasterCurl calls that directly after this, which cancels the timer.
    this.page = page
    this.pixelRatio = pixelRatio
    this.controller.pageSize = page
    this.snapshots.awaitGeometry()
    clearTimeout(this.layoutTimer)
    this.layoutTimer = setTimeout(() => this.applyLayout(), LAYOUT_MS)
  }

  pageShown(): void {
    this.controller.pageShown()
  }

  /**
   * Leaving the corner is passed on whatever the state, so that a peek can still end after an edit
   * or handwriting has begun.
   */
  hover(direction: TurnDirection, on: boolean): void {
    // Whoever writes only passes over the corner.
    if (!on || (editStore.getState().key === null && !isHandwriting() && this.takesTurns()))
      this.controller.hover(direction, on)
  }
  dragBegan(direction: TurnDirection, point: Point): void {
    if (this.takesTurns()) this.controller.dragBegan(direction, point)
  }
  /**
   * Only the beginning of a drag is checked. Its later steps go through even if takesTurns() has
   * become false, or the page would stay in the hand.
   */
  dragChanged(point: Point): void {
    this.controller.dragChanged(point)
  }
  dragEnded(point: Point, predicted?: Point): void {
    this.controller.dragEnded(point, predicted)
  }

  /**
   * The conditions hold for the start of a swipe only; once one is active, its events go on to the
   * recognizer even over a scroller. Browsers report a pinch on a trackpad as a wheel with
   * ctrlKey, and that must stay a zoom.
   */
  wheel(event: WheelEvent): boolean {
    const { deltaX, deltaY, deltaMode, ctrlKey } = event
    if (!this.swipes.isActive && (ctrlKey || !this.takesPage() || wheelTargetsScroller(event))) return false
    return this.swipes.wheel(deltaX, deltaY, deltaMode, isSpreadKind(this.kind))
  }

  /**
   * False can only answer 'began', and means that the caller has to turn the page in another way.
   */
  touchSwipe(phase: 'began' | 'changed' | 'ended' | 'cancelled', delta: number, speed?: number): boolean {
    if (phase === 'began' && !this.takesPage()) return false
    this.controller.swipe(phase, delta, speed)
    return true
  }

  dispose(): void {
    if (this.disposed) return
    // The running turn has to finish while the curl still counts as alive and has its pictures.
    // Listeners go next, and the textures are freed last, when nothing can ask for a frame any
    // more.
    this.controller.finishNow()
    this.disposed = true
    this.prewarm.stop()
    clearTimeout(this.layoutTimer)
    for (const off of this.offs) off()
    this.controller.reset()
    this.snapshots.dispose()
    this.renderer.dispose()
  }

  /**
   * The store may already be at a page of another kind before setKind() has been called; edge and
   * size would then belong to the wrong page.
   */
  private takesPage(): boolean {
    return this.takesTurns() && currentPos().kind === this.kind
  }

  /** Answers true when the page is turned here; it moves when the turn is decided. */
  private onTurn(delta: number, jump: TurnReason): boolean {
    if (delta === 0 || !this.takesPage()) return false
    // Today, asked for while a page turns, is let go; further flips wait for their turn.
    if (!jump || this.controller.isIdle || this.controller.currentPhase === 'peek')
      this.controller.flip(turnDirectionOf(delta), Math.abs(delta) === 1 ? undefined : delta)
    // A jump that was let go counts as taken too, so that the caller does not turn the page flat
    // in the middle of the curl.
    return true
  }

  private host(): CurlHost<CurlTexture> {
    return {
      snapshot: (delta) => this.picturesOf(delta),
      commit: (delta) => this.commit(delta),
      willTurn() {
        plannerStore.writeDrafts()
        endEditForTurn()
      },
      // Both pictures are pinned before they are drawn, and stay so until setVisible(false) pins
      // an empty list.
      draw: (frame, fold, top, under) => {
        this.snapshots.pin([top, under])
        this.draw(frame, fold, top, under)
        this.meter.drawn(nowMs(), this.controller.currentPhase === 'gliding')
      },
      setVisible: (shown) => {
        this.canvas.style.visibility = shown ? 'visible' : 'hidden'
        // Taking the count also sets it back to zero. It is therefore taken on showing as well,
        // where the result is dropped, so that each turn starts from nothing.
        const count = this.meter.take()
        if (shown) return
        this.snapshots.pin([])
        this.turnHidden(count)
      },
      ...windowClock,
      pointerDown: () => this.pointerDown,
      idle: () => this.prewarm.schedule(this.quietMs.landed),
    }
  }

  protected draw(frame: CurlFrame, fold: CurlFold, top: CurlTexture, under: CurlTexture): void {
    this.renderer.draw(frame, fold, top, under, this.canvas)
  }

  /**
   * With 20 gliding frames, 15 of them slow, quality 1 falls to 0.75 at a pixel ratio of 2. At a
   * ratio of 1 it stays, since 0.75 would be less than one pixel for each of the page's.
   */
  protected turnHidden(count: FrameCount): void {
    this.adaptQuality(qualityAfter(this.quality, count, this.pixelRatio))
  }

  /**
   * The order counts: Prewarm takes the pictures one by one and may be interrupted, so the open
   * page comes first.
   */
  protected offsetsToPrewarm(): readonly number[] {
    return [0, 1, -1]
  }

  /**
   * Answers at once when both pictures are there, and with a promise when they must be taken
   * first. Null, now or later, means there is nothing to curl.
   */
  protected picturesOf(delta: number): ReturnType<CurlHost<CurlTexture>['snapshot']> {
    const current = currentPos()
    const next = current.kind === this.kind ? pageAt(delta) : null
    if (!next) return null
    const shown = this.snapshots.get(current)
    const neighbour = this.snapshots.get(next)
    if (shown && neighbour) return { current: shown, neighbor: neighbour }
    return this.snapshots
      .capture([current, next])
      .then(([top, under]) => (top && under ? { current: top, neighbor: under } : null))
  }

  protected commit(delta: number): void {
    // Read before the move, because the page that comes asks showedTurn() about it.
    this.lastTurnCurled = this.controller.isActive
    turnSound({ fast: Math.abs(delta) > 1 })
    this.committing = true
    // Even if commitTurn() throws, the flag must fall and the shown page be noted; otherwise
    // pageMoved() would stay deaf to every later change.
    try {
      commitTurn(delta)
    } finally {
      this.committing = false
      this.shownPage = pageOfWindow()
    }
  }

  /** Somebody else may open another page while one turns: the turn then leads nowhere and ends. */
  private pageMoved(): void {
    // The stores report far more than moves, so the keys are compared. The new one is noted before
    // the reset, and a call from within it then finds nothing to do.
    const shown = pageOfWindow()
    if (this.committing || shown === this.shownPage) return
    this.shownPage = shown
    this.controller.reset()
    this.prewarm.schedule(PREWARM_MS.moved)
  }

  /**
   * Prewarm asks again before each picture, so an edit or a turn that begins in between stops the
   * rest.
   */
  protected mayPrewarm(): boolean {
    return this.takesPage() && this.controller.isIdle && editStore.getState().key === null && !isHandwriting()
  }

  protected applyLayout(): void {
    clearTimeout(this.layoutTimer)
    const { page, pixelRatio } = this
    this.resizeCanvas()
    // A page of 400 by 600 at ratio 2 and quality 0.75 has pictures of 800 by 1200 but a canvas of
    // 600 by 900. The minimum of 1 avoids empty textures.
    this.snapshots.setGeometry({
      ...page,
      pixelWidth: Math.max(1, Math.round(page.width * pixelRatio)),
      pixelHeight: Math.max(1, Math.round(page.height * pixelRatio)),
    })
    this.prewarm.schedule(PREWARM_MS.moved)
  }

  protected resizeCanvas(): void {
    const { canvas, page } = this
    const scale = this.pixelRatio * this.quality
    const [width, height] = [page.width, page.height].map((side) => Math.max(1, Math.round(side * scale)))
    // Setting a canvas's width or height clears it even when the value is the same, so only real
    // changes are written.
    if (canvas.width !== width) canvas.width = width!
    if (canvas.height !== height) canvas.height = height!
  }

  protected adaptQuality(quality: number): void {
    if (quality === this.quality) return
    this.quality = quality
    console.debug(`[curl] slow frames — page curl drawn at ${Math.round(quality * 100)}% resolution`)
    this.resizeCanvas()
  }

  private listen(): void {
    const listeners = new AbortController()
    const { signal } = listeners
    const capture = { capture: true, signal }
    // Listens in the capture phase, so that a press counts even where the page stops it. Further
    // fingers are ignored, or lifting one would end the press of the first.
    addEventListener('pointerdown', ({ isPrimary }) => isPrimary && (this.pointerDown = true), capture)
    for (const name of ['pointerup', 'pointercancel'] as const)
      addEventListener(name, ({ isPrimary }) => isPrimary && (this.pointerDown = false), capture)
    // The release may never arrive once the window has lost the focus, so press and swipe end
    // here.
    addEventListener(
      'blur',
      () => {
        this.pointerDown = false
        this.swipes.end()
      },
      { signal },
    )

    // Kept in a constant because the cleanup below compares it with the hook by identity.
    const turn = (delta: number, reason: TurnReason) => this.onTurn(delta, reason)
    // A peek is not in the list: a corner lifted by hovering does not make the window busy.
    const busy = ['loading', 'tracking', 'gliding', 'finishing']
    setTurnHook(turn, () => busy.includes(this.controller.currentPhase))

    // Run in this order by dispose(). The planner's store changes with other things too, so only
    // another active book is passed on to pageMoved().
    this.offs.push(
      () => listeners.abort(),
      attachCurl(this),
      setTurnQueue(this.controller),
      bringPages({ isComing: () => this.controller.turnsByItself, land: () => this.controller.finishAll() }),
      // A newer curl may have its own by now.
      () => hooks.turn === turn && setTurnHook(null, null),
      navStore.subscribe(() => this.pageMoved()),
      sharedStore.subscribe(() => this.pageMoved()),
      plannerStore.subscribe((now, before) => now.library.activeID !== before.library.activeID && this.pageMoved()),
      keepCurl(this, () => this.prewarm.schedule(this.quietMs.edited)),
    )
  }
}

/** The page so many steps from the open one; null when there is none. */
function pageAt(offset: number): PagePosition | null {
  // Step 0 is the open page itself and needs no check. A move that ends on the same key counts as
  // no page, so nothing curls onto itself.
  const current = currentPos()
  if (offset === 0) return current
  const book = activePlanner()
  if (!canMovePosition(current, offset, book)) return null
  const page = movePosition(current, offset, book)
  return positionKey(page) === positionKey(current) ? null : page
}

/**
 * The book is part of the key, so the same position in another planner counts as another page.
 */
const pageOfWindow = () => `${plannerStore.getState().library.activeID ?? ''}|${positionKey(currentPos())}`

// The curl of the touch forms. Their page may be zoomed and lie partly off the screen: it is measured before every turn, only what
// can be seen is drawn, and its pictures are written out with their fonts.

import type { Rect } from '../../core/base/rect.ts'
import { turnDirectionOf } from '../../core/page/corners.ts'
import { hasPadSelection, padSelectionStore } from '../../paper/pads/selection.ts'
import { canFlip } from '../../store/nav/flip.ts'
import { todayKey, todayPositionOf } from '../../store/nav/moves.ts'
import { activePlanner, currentPos } from '../../store/nav/nav-store.ts'
import { bookRange, pageIndexOf } from '../../store/nav/position.ts'
import { hasNoteSelection, noteSelectionStore } from '../../ui/state/selected-note.ts'
import { HeldRegion } from '../curl/outline.ts'
import type { CurlFold, CurlFrame } from '../curl/page-fold.ts'
import { PageCurlRenderer } from '../gpu/renderer.ts'
import type { CurlTexture } from '../gpu/textures.ts'
import { PageBitmapCache, type RasterHost } from '../snapshots/bitmap-cache.ts'
import { attachedCurl } from './attached-curl.ts'
import { type FingerTurn, flatFingerTurn } from './finger-turn.ts'
import { identityOf } from './page-identity.ts'
import { curlIsSwitchedOff, PaperCurl } from './paper-curl.ts'
import { PREWARM_MS } from './prewarm.ts'
import { adaptCurlQuality, type FrameCount, type TouchQuality } from './quality.ts'

export interface MeasuredPage {
  /** In the pixels of the layer that a camera moves. */
  readonly rect: Rect
  /** Device pixels for each of them. */
  readonly scale: number
  /** The part that lies in the window, from the page's corner. */
  readonly visible: Rect
}

export interface MobileCurlHost {
  /** Null while the page is not laid out. */
  measure(): MeasuredPage | null
  /** A camera is on its way: a picture would be taken for a size that does not last. */
  isMoving(): boolean
  readonly raster: RasterHost
  /** What the lifted paper covers; nothing once it lies again. */
  cover(region: HeldRegion): void
}

const KEPT_PICTURES = 4
const SMALL_PICTURE_BYTES = 12_000_000
/** A swipe that stays silent for longer counts as lost. */
const KEEP_ALIVE_MS = 800

/** The window's curl, where it is that of a touch form. */
export function mobileCurlSession(): RasterCurl | null {
  const curl = attachedCurl()
  return curl instanceof RasterCurl ? curl : null
}

export class RasterCurl extends PaperCurl<PageBitmapCache> {
  protected override quietMs = { ...PREWARM_MS, landed: 0, edited: 350 }
  readonly finger = this.#fingerTurn()
  readonly #host: MobileCurlHost
  readonly #pointers = new Set<number>()
  #visible: Rect | null = null
  #speed: TouchQuality = { quality: 1, slowTurns: 0, leafOnly: false }
  #lastStep = 1
  #swipe: { sent: number; readonly keepAlive: ReturnType<typeof setInterval> } | null = null

  /** Null where pages have to turn flat. */
  static createRaster(canvas: HTMLCanvasElement, host: MobileCurlHost): RasterCurl | null {
    const renderer = curlIsSwitchedOff() ? null : PageCurlRenderer.create(canvas, { alpha: true })
    return renderer && new RasterCurl(canvas, renderer, host)
  }

  private constructor(canvas: HTMLCanvasElement, renderer: PageCurlRenderer, host: MobileCurlHost) {
    super(canvas, renderer, new PageBitmapCache(renderer, identityOf, host.raster, KEPT_PICTURES))
    this.#host = host
    const soon = () => this.prewarm.schedule(this.quietMs.edited)
    const listeners = new AbortController()
    const options = { capture: true, signal: listeners.signal }
    const onDown = ({ pointerId, isPrimary }: PointerEvent) => {
      // The end of an earlier touch may have been kept from us.
      if (isPrimary) this.#pointers.clear()
      this.#pointers.add(pointerId)
    }
    addEventListener('pointerdown', onDown, options)
    for (const name of ['pointerup', 'pointercancel'] as const)
      addEventListener(name, (event) => event.isTrusted && this.#pointers.delete(event.pointerId) && soon(), options)
    this.offs.push(
      () => listeners.abort(),
      () => clearInterval(this.#swipe?.keepAlive),
      noteSelectionStore.subscribe(soon),
      padSelectionStore.subscribe(soon),
    )
  }

  get isIdle(): boolean {
    return this.controller.isIdle
  }

  override takesTurns(): boolean {
    return !this.#speed.leafOnly && super.takesTurns()
  }

  /** For a camera that has come to rest at another zoom. */
  prewarmIn(ms: number): void {
    if (this.isIdle) this.remeasure()
    this.prewarm.schedule(ms)
  }

  /** Ends a running turn at once. */
  land(): void {
    this.controller.finishNow()
  }

  remeasure(): void {
    const measured = this.#host.measure()
    if (!measured) return
    const { rect, scale, visible } = measured
    const seenAlike = this.#visible !== null && isNear(this.#visible, visible)
    if (!seenAlike) this.#visible = visible
    if (!isNear(this.page, rect) || Math.abs(scale - this.pixelRatio) >= 1e-4) {
      this.layout(rect, scale)
      this.applyLayout()
    } else if (!seenAlike) this.resizeCanvas()
  }

  /** A finger may rest on the way, and one that is cancelled takes the page back however far it was. */
  override touchSwipe(phase: 'began' | 'changed' | 'ended' | 'cancelled', delta: number, speed?: number): boolean {
    const swipe = this.#swipe
    if (phase === 'changed') {
      if (swipe) swipe.sent += delta
      return super.touchSwipe(phase, delta)
    }
    clearInterval(swipe?.keepAlive)
    this.#swipe = null
    if (phase === 'cancelled' && swipe) super.touchSwipe('changed', -swipe.sent)
    const taken = super.touchSwipe(phase, delta, speed)
    if (taken && phase === 'began')
      this.#swipe = { sent: delta, keepAlive: setInterval(() => super.touchSwipe('changed', 0), KEEP_ALIVE_MS) }
    return taken
  }

  protected override picturesOf(delta: number) {
    // Between the turns of a chain the canvas shows, and must keep what is drawn.
    if (!this.controller.isActive) this.remeasure()
    return super.picturesOf(delta)
  }

  protected override commit(delta: number): void {
    this.#lastStep = Math.sign(delta)
    super.commit(delta)
  }

  protected override draw(frame: CurlFrame, fold: CurlFold, top: CurlTexture, under: CurlTexture): void {
    const part = { origin: this.#visible ?? { x: 0, y: 0 }, scale: this.pixelRatio * this.quality }
    this.renderer.draw(frame, fold, top, under, this.canvas, part)
    this.#host.cover(HeldRegion.of(frame, fold))
  }

  protected override turnHidden(count: FrameCount): void {
    this.#host.cover(HeldRegion.none)
    const before = this.#speed
    this.#speed = adaptCurlQuality(before, count)
    if (this.#speed.leafOnly && !before.leafOnly)
      console.warn('[curl] slow frames at half resolution — page turns with the flat leaf from now on')
    this.adaptQuality(this.#speed.quality)
  }

  protected override mayPrewarm(): boolean {
    const busy = this.#pointers.size > 0 || hasNoteSelection() || hasPadSelection() || this.#host.isMoving()
    if (busy || !this.isIdle) return false
    this.remeasure()
    return super.mayPrewarm()
  }

  protected override offsetsToPrewarm(): readonly number[] {
    const near = [0, this.#lastStep, -this.#lastStep]
    const bytes = this.page.width * this.page.height * this.pixelRatio ** 2 * 4
    const today = bytes <= SMALL_PICTURE_BYTES ? todayOffset() : 0
    return Math.abs(today) > 1 ? [...near, today] : near
  }

  protected override resizeCanvas(): void {
    const { canvas } = this
    const part = this.#visible ?? { ...this.page, x: 0, y: 0 }
    const scale = this.pixelRatio * this.quality
    const [width = 1, height = 1] = [part.width, part.height].map((side) => Math.max(1, Math.round(side * scale)))
    if (canvas.width !== width) canvas.width = width
    if (canvas.height !== height) canvas.height = height
    const place = { left: part.x, top: part.y, width: width / scale, height: height / scale }
    for (const [name, px] of Object.entries(place)) canvas.style.setProperty(name, `${px}px`)
  }

  /** Curls what a finger would turn flat, as long as it can. */
  #fingerTurn(): FingerTurn {
    let held: { readonly sign: number; progress: number } | null = null
    return {
      get active() {
        return held !== null || (flatFingerTurn()?.active ?? false)
      },
      begin: (step) => {
        if (this.finger.active) return 'busy'
        if (!canFlip(step)) return 'end'
        if (this.takesTurns() && !this.isIdle) {
          this.controller.flip(turnDirectionOf(step))
          return 'busy'
        }
        if (!this.touchSwipe('began', -step * 0.5)) return flatFingerTurn()?.begin(step) ?? 'busy'
        held = { sign: -step, progress: 0 }
        return 'ok'
      },
      move: (wanted) => {
        if (!held) return flatFingerTurn()?.move(wanted)
        const progress = Math.max(0, wanted)
        const extent = this.controller.edge === 'top' ? this.page.height : this.page.width
        this.touchSwipe('changed', held.sign * (progress - held.progress) * extent)
        held.progress = progress
      },
      end: (commit) => {
        if (!held) return flatFingerTurn()?.end(commit)
        held = null
        this.touchSwipe(commit ? 'ended' : 'cancelled', 0)
      },
    }
  }
}

const isNear = (a: Rect, b: Rect) =>
  (['x', 'y', 'width', 'height'] as const).every((name) => Math.abs(a[name] - b[name]) < 0.01)

/** How many pages lie between the open one and today's. */
function todayOffset(): number {
  const [here, book] = [currentPos(), activePlanner()]
  const today = todayPositionOf(here, book)
  if (today.kind !== here.kind) return 0
  return pageIndexOf(today, bookRange(book), todayKey()) - pageIndexOf(here, bookRange(book), todayKey())
}

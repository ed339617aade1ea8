// Shows the planner as a 3D book while the paper is tilted, and goes on with the flat paper wherever that cannot be.
import type { Rect, Size } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import { BOOK3D_TUNING, decide, FirstFrames, type FlatReason } from '../../core/book3d/decide.ts'
import { type BookPlacing, bookLayoutFor, type OpenBookSides, spreadUnitRect } from '../../core/book3d/layouts.ts'
import { tiltCamera, type TiltPose } from '../../core/desk/tilt-camera.ts'
import { usageCount } from '../../core/usage/usage.ts'
import { facts, noteContextLost, refreshPowerSave } from '../../store/device/book3d.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { watchDeskLook } from '../desk/desk-look.ts'
import { nextIdle } from '../desk/idle.ts'
import type { TouchForm } from '../desk/tilt-ui.ts'
import { scenePixelRatio } from './canvases.ts'
import { FrameScheduler, ReleaseTimer } from './clocks.ts'
import type { DeskBook } from './desk-book.ts'
import { framesAreJudged, judgeBookFrame } from './entry-judge.ts'
import { FlatPaper, tiltRoot, visiblePageElements } from './flat-paper.ts'
import { openBookSides } from './live-pages.ts'
import './book3d.css'

const PREFETCH_MS = { atStart: 4000, shownAgain: 2500, idle: 5000 }
const LIGHT_REFRESH_MS = 60_000
/** The first frames of a tilt also pay for the layers that the browser makes. */
const UNTIMED_FRAMES = 2

interface Placement extends BookPlacing {
  readonly form: TouchForm
  readonly sides: OpenBookSides | null
  readonly paper: Rect
  readonly view: Size
}

interface Frame {
  readonly pose: TiltPose
  readonly view: Size
  readonly paper: Rect
  readonly p: number
}

/**
 * Lives from `begin` to `end`. `frame` stays null until the first pose arrives, and `stops` undoes
 * whatever `begin` set going.
 */
interface Run {
  frame: Frame | null
  framesShown: number
  /** Null once the frames were found fast. */
  judge: FirstFrames | null
  readonly stops: (() => void)[]
}

const fetchCode = () => import('./desk-book.ts')

/**
 * A tilt goes `begin`, then `frame` for each pose, then `end`. The placement and the renderer
 * outlive the tilt, so the next one can start with both. Whatever keeps the book from being drawn
 * leads to `hide`, which gives the flat paper back.
 */
export class Book3dHost {
  book: DeskBook | null = null
  shown = false
  readonly scheduler = new FrameScheduler(() => this.draw())
  private placement: Placement | null = null
  private run: Run | null = null
  private loading = false
  /** Counts the drops: code that arrives after one makes no renderer. */
  private drops = 0
  private fellBack: FlatReason | null = null
  private onFetched: (() => void) | null = null
  private readonly flat = new FlatPaper()

  get layout(): Placement['layout'] | null {
    return this.placement?.layout ?? null
  }

  allowed(): boolean {
    const decision = decide(facts())
    const reason = decision.use3d ? null : decision.reason
    // Counted when the reason changes and not at each question: the same reason twice in a row
    // counts once, but counts again if 3D was allowed in between.
    if (reason && reason !== this.fellBack) usageCount(`book3d.fallback/${reason.toLowerCase()}`)
    this.fellBack = reason
    return decision.use3d
  }

  /** Fetches the code some time after the start and calls `onFetched`; a hidden view gives the GPU back meanwhile. */
  prefetchSoon(onFetched: () => void, delayMs = PREFETCH_MS.atStart): void {
    const first = !this.onFetched
    this.onFetched = onFetched
    // The timer and the listener are set up once; a later call only exchanges the callback.
    if (!first) return
    const fetchAfter = (ms: number) =>
      setTimeout(async () => {
        await nextIdle(PREFETCH_MS.idle)
        if (document.hidden || !this.allowed()) return
        // An import that has already loaded resolves again, so `onFetched` also runs after each
        // return to view, unless a tilt is under way. A failed fetch stays silent here.
        if ((await fetchCode().catch(() => null)) && !this.run) this.onFetched?.()
      }, ms)
    // Not at once: the tilt hears of the same change, and stops first.
    const release = new ReleaseTimer(() => this.drop(), 0)
    refreshPowerSave()
    fetchAfter(delayMs)
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) return release.letGo()
      release.hold()
      fetchAfter(PREFETCH_MS.shownAgain)
    })
  }

  prewarm(): void {
    refreshPowerSave()
    if (this.allowed()) void this.load()
  }

  /** `stageNow` is asked in an idle moment, when the paper may have moved. */
  async prepare(stageNow: () => { form: TouchForm; paper: Rect; view: Size } | null): Promise<void> {
    refreshPowerSave()
    if (this.run || !this.allowed()) return
    await nextIdle(1500)
    // Asked again after the wait, in which a tilt may have begun or the view may have been hidden.
    const stage = this.run || document.hidden ? null : stageNow()
    if (stage) this.place(stage.form, stage.paper, stage.view)
  }

  begin(form: TouchForm, paper: Rect, view: Size): void {
    this.end()
    refreshPowerSave()
    if (!this.allowed() || !this.place(form, paper, view)) return
    const timer = setInterval(() => this.update(), LIGHT_REFRESH_MS)
    // Other pages may come to lie open while the book rests.
    const pages = new MutationObserver(() => this.invalidate())
    // `place` has just found this root. Only added and removed nodes are watched, so the styles
    // and attributes that the book sets on the paper do not wake the observer, nor does the
    // canvas, which goes in beside the root.
    pages.observe(tiltRoot(form)!, { childList: true, subtree: true })
    const stops = [
      () => clearInterval(timer),
      () => pages.disconnect(),
      watchDeskLook(() => this.update()),
      plannerStore.subscribe((now, before) => {
        if (now.data.ext !== before.data.ext || now.library !== before.library) this.update()
      }),
    ]
    this.run = { frame: null, framesShown: 0, judge: framesAreJudged() ? new FirstFrames() : null, stops }
  }

  /**
   * Poses that come without a run, because 3D was refused or has ended, are ignored, and the flat
   * paper carries on.
   */
  frame(pose: TiltPose, view: Size, paper: Rect, p: number): void {
    if (!this.run) return
    this.run.frame = { pose, view, paper, p }
    this.scheduler.flush()
  }

  /** The renderer stays for the next tilt. */
  end(): void {
    // The run is cleared before `hide`, so a late call of `invalidate` finds no frame and
    // schedules nothing.
    for (const stop of this.run?.stops ?? []) stop()
    this.run = null
    this.scheduler.stop()
    this.hide()
  }

  drop(): void {
    // A renderer in use is never taken away; `lost` therefore ends the run before it drops.
    if (this.run) return
    this.drops++
    this.book?.dispose()
    this.book = null
  }

  lost(): void {
    noteContextLost()
    this.end()
    this.drop()
  }

  private place(form: TouchForm, paper: Rect, view: Size): boolean {
    const root = tiltRoot(form)
    if (!root || !(paper.width > 0 && paper.height > 0)) return false
    const sides = openBookSides(root)
    const placing = bookLayoutFor(paper, sides)
    // Only at first: after a turn of the device the pages are still springing to their new places.
    if (this.placement?.form !== form && visiblePageElements(root, paper).length === 0) return false
    // Stored before the code is there: `load` reads it through `update` as soon as the book
    // exists.
    this.placement = { ...placing, form, sides, paper, view }
    root.dataset.fw3dLayout = placing.layout
    if (this.book) this.update()
    else void this.load()
    return true
  }

  private async load(): Promise<void> {
    if (this.book || this.loading) return
    const { drops } = this
    this.loading = true
    try {
      const { DeskBook } = await fetchCode()
      // The view was hidden or the context lost during the fetch, so no renderer is made for it.
      // `loading` is cleared all the same, and a later call can try again.
      if (drops !== this.drops) return
      this.book = new DeskBook({
        isShown: () => this.shown,
        changed: () => this.invalidate(),
        lost: () => this.lost(),
        rehearse: () => this.rehearse(),
      })
      this.update()
      this.invalidate()
    } catch (error) {
      console.warn('[book3d] the 3D planner could not start:', error)
      this.lost()
    } finally {
      this.loading = false
    }
  }

  private update(): void {
    if (this.placement) this.book?.update(this.placement.layout)
  }

  private invalidate(): void {
    // Draws the last pose again, for a cover or light that changes while the paper rests. Before
    // the first pose there is nothing to repeat.
    if (this.run?.frame) this.scheduler.invalidate()
  }

  private rehearse(): void {
    // A tilt that already has a pose must not have it overwritten. Otherwise the fully tilted book
    // is rendered once from the stored placement, without `draw` and so without showing the
    // canvas.
    if (this.run?.frame || !this.placement) return
    const { view, paper } = this.placement
    this.pose({ pose: tiltCamera({ view, paper, p: 1 }), view, paper, p: 1 })
    this.book?.renderer.render()
  }

  private pose({ pose, view, paper, p }: Frame): void {
    const { book, placement } = this
    if (!book || !placement) return
    book.renderer.resize(view, scenePixelRatio())
    book.renderer.setPose(pose, view, spreadUnitRect(paper, placement), p, placement.back)
  }

  private draw(): void {
    const { run, book } = this
    const frame = run?.frame
    const root = tiltRoot(this.placement?.form ?? null)
    // At or below the hand-off the flat paper shows alone; the same goes while the book is still
    // loading or has nothing to draw.
    if (!frame || !root || !book?.renderer.hasBook || frame.p <= BOOK3D_TUNING.handOffP) return this.hide()
    if (!this.fitsStill(root, frame.paper)) return this.hide()
    const { renderer, canvas } = book
    // Moved only when it is not already in place, so the DOM is left alone on ordinary frames.
    if (root.nextElementSibling !== canvas) root.after(canvas)
    Object.assign(canvas.style, { width: `${frame.view.width}px`, height: `${frame.view.height}px` })
    this.pose(frame)
    // Frames 1 and 2 go untimed and the third is the first that can be judged. While the shaders
    // are not warm, frames are counted but not timed.
    if (++run.framesShown <= UNTIMED_FRAMES || !run.judge || !book.warm) renderer.render()
    else {
      const verdict = judgeBookFrame(run.judge, renderer.renderTimed(), nowMs())
      if (verdict === 'tooSlow') return this.end()
      // Once found fast, the run is timed no more. An open verdict asks for another frame, so that
      // judging goes on even if the paper has stopped moving.
      if (verdict === 'ok') run.judge = null
      else this.invalidate()
    }
    this.shown = true
    Object.assign(canvas.style, { opacity: renderer.morph.toFixed(3), visibility: 'visible' })
    this.flat.giveWay(root, renderer.morph)
  }

  /** Another planner may lie open at its cover, with one live side; a paper of another shape needs a new beginning. */
  private fitsStill(root: HTMLElement, paper: Rect): boolean {
    const known = this.placement!
    const sides = openBookSides(root)
    const placing = bookLayoutFor(paper, sides)
    // Compared by content, because `openBookSides` builds a new object each time. With the same
    // sides, another layout means that the paper changed shape, and the book gives way. With other
    // sides the new layout is taken over in the middle of the tilt.
    if (sameJson(sides, known.sides)) return placing.layout === known.layout
    this.placement = { ...known, ...placing, sides }
    root.dataset.fw3dLayout = placing.layout
    this.update()
    return true
  }

  private hide(): void {
    // The flat paper is restored once per showing, so `draw` may call this on every frame that it
    // refuses.
    if (!this.shown) return
    this.shown = false
    this.flat.restore()
    if (this.book) Object.assign(this.book.canvas.style, { opacity: '0', visibility: 'hidden' })
  }
}

export const bookHost = new Book3dHost()

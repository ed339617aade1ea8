// Lays closed 3D books exactly over the flat shelf of the touch forms. Whatever goes wrong, the flat shelf stays.
import { decide, FirstFrames, phoneStaysFlat } from '../../core/book3d/decide.ts'
import type { BookLayout } from '../../core/book3d/layouts.ts'
import type { CoverFaceKind } from '../../core/cover/places.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { usageCount, usageError } from '../../core/usage/usage.ts'
import { facts, noteContextLost } from '../../store/device/book3d.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { type DeviceKind, formFactor } from '../../ui/state/device.ts'
import { scenePixelRatio } from './canvases.ts'
import { FrameScheduler, ReleaseTimer } from './clocks.ts'
import { framesAreJudged, judgeShelfFrame } from './entry-judge.ts'
import { bookHost } from './host.ts'
import type { ShelfRenderer } from './scene/shelf-renderer.ts'
import type { ShelfCovers } from './shelf-covers.ts'
import { CANVAS_MARGIN_PX, shelfPlaces } from './shelf-places.ts'
import './book3d.css'

/** Books rise and panes settle for this long after a change, and no event tells of it. */
const FOLLOW_MS = 400

/**
 * The device is asked for at each call, so a changed form counts from the next call on.
 */
export const shelfDevice = (device: DeviceKind = formFactor()): boolean =>
  device !== 'desktop' && !phoneStaysFlat(device)
export const may3dShow = (): boolean => shelfDevice() && decide(facts()).use3d

/** Only the open planner lies on its side, and only while it shows weeks. */
export function shelfKind(
  id: string,
  openId = plannerStore.getState().library.activeID,
  layout: BookLayout | null = bookHost.layout,
): CoverFaceKind {
  // With no open planner the comparison fails and the kind is daily. Both `weekly` and
  // `weeklySpread` count as weeks.
  return id.toUpperCase() === openId?.toUpperCase() && layout?.startsWith('weekly') ? 'weekly' : 'daily'
}

/**
 * `attach` loads the renderer and the covers, each finished cover asks for a frame, and `draw`
 * measures the flat shelf and places the books over it. Until `show(true)` sets `data-shelf3d`,
 * the flat shelf is what counts. `detach` keeps the renderer for a while, `drop` gives it back,
 * and `giveUp` does both for good.
 */
export class Shelf3d {
  renderer: ShelfRenderer | null = null
  shown = false
  /** The measurements hold this against what should make none. */
  coversMade = 0
  readonly scheduler = new FrameScheduler(() => this.draw())
  private attached: { readonly shelf: HTMLElement; readonly stop: () => void } | null = null
  private books: readonly BookEntry[] = []
  private covers: ShelfCovers | null = null
  /**
   * Stays set after loading, so later calls of `attach` go straight on to their `then`. Only
   * `drop` clears it.
   */
  private loading: Promise<void> | null = null
  /** For the rest of the run. */
  private broken = false
  private followUntil = 0
  private readonly firstFrames = new FirstFrames()
  private readonly release = new ReleaseTimer(() => this.drop())

  allowed(): boolean {
    return !this.broken && may3dShow()
  }

  /** `shelf` is what scrolls. To be called again whenever its books or their places change. */
  attach(shelf: HTMLElement, books: readonly BookEntry[]): void {
    if (!this.allowed()) return
    this.release.hold()
    // A repeated call for the same shelf must not add a second set of listeners.
    if (shelf !== this.attached?.shelf) {
      this.attached?.stop()
      this.attached = { shelf, stop: this.watch(shelf) }
    }
    this.books = books
    void (this.loading ??= this.load()).then(() => {
      // The shelf may have been left or exchanged during the loading, or the loading may have
      // failed and detached it. `this.books` is read here, so the latest list counts.
      if (this.attached?.shelf !== shelf) return
      this.renderer?.keepOnly(this.books.map(({ id }) => id))
      void this.covers?.draw(this.books)
      this.follow(FOLLOW_MS)
    })
  }

  /** The renderer is kept a while, for a return to the shelf. */
  detach(shelf: HTMLElement): void {
    // A late call for a shelf that has already been replaced must not take down the new one.
    if (shelf !== this.attached?.shelf) return
    // Before `attached` is cleared, since `show` takes the attribute off through it.
    this.show(false)
    this.attached.stop()
    this.attached = null
    this.scheduler.stop()
    this.firstFrames.reset()
    this.covers?.pause()
    this.renderer?.stage.canvas.remove()
    this.release.letGo()
  }

  /** Makes the pictures while the shelf is still on its way. */
  async warmCovers(books: readonly BookEntry[]): Promise<void> {
    if (!this.allowed() || this.attached) return
    const covers = await this.loadCovers()
    await covers.draw(books)
    // An `attach` during the drawing has taken over the covers; pausing them now would stop its
    // pass.
    if (this.attached) return
    covers.pause()
    // Nobody may come to the shelf at all.
    if (!this.release.armed) this.release.letGo()
  }

  follow(ms: number): void {
    // A shorter wish does not cut a longer one: if frames run until 1400, asking for 100 ms at
    // 1100 leaves it at 1400.
    this.followUntil = Math.max(this.followUntil, nowMs() + ms)
    this.invalidate()
  }

  invalidate(): void {
    if (this.renderer && this.attached) this.scheduler.invalidate()
  }

  /** A picked book makes no motion. */
  pickBook(_id: string, then: () => void): void {
    then()
  }

  lost(): void {
    noteContextLost()
    this.giveUp()
  }

  drop(): void {
    if (this.attached) return
    this.renderer?.dispose()
    this.covers?.dispose()
    // Clearing `loading` also tells a load still under way that it has been dropped.
    this.renderer = this.covers = this.loading = null
  }

  private giveUp(): void {
    // Set first, so that no `attach` can start anew. `detach` then arms the release timer, which
    // is held again because `drop` follows at once.
    this.broken = true
    if (this.attached) this.detach(this.attached.shelf)
    this.release.hold()
    this.drop()
  }

  private watch(shelf: HTMLElement): () => void {
    const moved = () => this.invalidate()
    const sizes = new ResizeObserver(moved)
    sizes.observe(shelf)
    // In the scroll's own frame, or the books would trail behind their names.
    const scrolled = () => this.shown && this.scheduler.flush()
    shelf.addEventListener('scroll', scrolled, { passive: true })
    return () => {
      sizes.disconnect()
      shelf.removeEventListener('scroll', scrolled)
      shelf.removeAttribute('data-shelf3d')
    }
  }

  private async loadCovers(): Promise<ShelfCovers> {
    const { ShelfCovers } = await import('./shelf-covers.ts')
    // Assigned after the import, so `warmCovers` and `load` share one instance even when both were
    // waiting for the module.
    return (this.covers ??= new ShelfCovers({
      kindOf: (id) => shelfKind(id),
      onCover: (id, { canvas, edge, kind }) => {
        this.coversMade++
        // There may be no renderer yet; `load` hands it the covers made so far once it exists.
        this.renderer?.setCover(id, canvas, edge, kind)
        this.invalidate()
      },
    }))
  }

  private async load(): Promise<void> {
    try {
      const [{ ShelfRenderer }, { covers }] = await Promise.all([
        import('./scene/shelf-renderer.ts'),
        this.loadCovers(),
      ])
      // After the wait, `drop` may have run, and a renderer made now would belong to no one.
      if (!this.loading || this.renderer) return
      const canvas = Object.assign(document.createElement('canvas'), { className: 'fw3d-shelf', ariaHidden: 'true' })
      // Gives -8px and 100% + 16px, the same widening that `shelfPlaces` counts into its view.
      // Both must change together, or the books slide off their covers.
      Object.assign(canvas.style, { left: `${-CANVAS_MARGIN_PX}px`, width: `calc(100% + ${2 * CANVAS_MARGIN_PX}px)` })
      this.renderer = new ShelfRenderer({ canvas, pixelRatio: scenePixelRatio(), onContextLost: () => this.lost() })
      usageCount('book3d.open/shelf')
      for (const [id, cover] of covers) this.renderer.setCover(id, cover.canvas, cover.edge, cover.kind)
    } catch (error) {
      console.warn('[book3d] the 3D shelf could not start:', error)
      usageError('book3d_fail')
      this.giveUp()
    }
  }

  private draw(): void {
    const { renderer } = this
    const shelf = this.attached?.shelf
    if (!renderer || !shelf?.parentElement) return
    // Asked for before the early returns below, so the following goes on even when this frame
    // draws nothing.
    if (nowMs() < this.followUntil) this.invalidate()
    const { canvas } = renderer.stage
    if (shelf.previousElementSibling !== canvas) shelf.before(canvas)
    const places = shelfPlaces(shelf, shelf.parentElement)
    if (!(places.view.height > 0)) return
    // The first showing waits for all covers in sight, plain ones included; each new cover asks
    // for another frame. Once shown, a book without a cover no longer holds the drawing up.
    if (!this.shown && places.books.some(({ id }) => !this.covers?.covers.has(id))) return
    renderer.layout(places)
    if (this.shown || !framesAreJudged()) renderer.render()
    else {
      // Frames are timed only until the shelf is shown. `again` asks for one more while the flat
      // shelf stays, and `tooSlow` ends the 3D shelf for the rest of the run.
      const verdict = judgeShelfFrame(this.firstFrames, renderer.renderTimed(), nowMs())
      if (verdict === 'tooSlow') return this.giveUp()
      if (verdict === 'again') return this.invalidate()
    }
    this.show(true)
  }

  private show(shown: boolean): void {
    this.shown = shown
    this.attached?.shelf.toggleAttribute('data-shelf3d', shown)
    if (this.renderer) this.renderer.stage.canvas.style.visibility = shown ? 'visible' : 'hidden'
  }
}

export const shelf3d = new Shelf3d()

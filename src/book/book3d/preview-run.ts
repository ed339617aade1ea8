// What moves in the cover's preview: the picture that follows each change, and the book that sways, glides or is dragged.
import type { Size } from '../../core/base/rect.ts'
import { dragPose, easePose, PREVIEW_POSES, type PreviewPose, SWAY_MS, swayPose } from '../../core/book3d/poses.ts'
import { usageCount, usageError } from '../../core/usage/usage.ts'
import { noteContextLost } from '../../store/device/book3d.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import { releaseCanvas } from '../desk/canvas.ts'
import { scenePixelRatio } from './canvases.ts'
import { FrameScheduler } from './clocks.ts'
import { coverPictureKey } from './cover-key.ts'
import { captureCoverPicture, type CoverPicture } from './cover-pictures.tsx'
import type { CoverPreviewRenderer } from './scene/preview-renderer.ts'

/**
 * The least time from the start of one capture to the start of the next, in milliseconds.
 */
const REFRESH_MS = 100
const PICTURE_PX = 512
/**
 * Handed to `easePose` at each step; under reduced motion 1 takes its place.
 */
const GLIDE = 0.12

export class PreviewRun {
  pose: PreviewPose = PREVIEW_POSES.rest
  cover: CoverPicture | null = null
  renderer: CoverPreviewRenderer | null = null
  readonly frames = new FrameScheduler(() => this.step())
  private target: PreviewPose = PREVIEW_POSES.rest
  private swayUntil = 0

  /** Also while the panel is folded. The answer ends it. */
  feed(store: PlannerStore, bookId: string): () => void {
    // One loop at most runs per feed. `busy` marks it, and a change that comes meanwhile only sets
    // `again`, so ten changes during one capture lead to a single further picture.
    let [alive, busy, again] = [true, false, false]
    const refresh = async () => {
      again = true
      if (busy) return
      busy = true
      while (again && alive) {
        again = false
        // The pause starts before the capture, so the capture counts towards it: one of 30 ms is
        // followed by a wait of about 70 ms, one of 150 ms by none.
        const pause = new Promise((over) => setTimeout(over, REFRESH_MS))
        const picture = await this.newPicture(store, bookId)
        if (picture && alive) this.dress(picture)
        else if (picture) releaseCanvas(picture.canvas)
        await pause
      }
      busy = false
    }
    void refresh()
    const stop = store.subscribe((now, before) => {
      if (now.data.ext !== before.data.ext || now.library !== before.library) void refresh()
    })
    return () => {
      alive = false
      stop()
      if (this.cover) releaseCanvas(this.cover.canvas)
      this.cover = null
    }
  }

  /** Draws into `view` until the answer is called. */
  show(view: HTMLElement, size: Size, onFail: () => void): () => void {
    let alive = true
    const onContextLost = () => {
      noteContextLost()
      onFail()
    }
    // The renderer is loaded only when a preview is shown. The view may be gone by the time it
    // arrives, hence the look at `alive` before anything is built.
    import('./scene/preview-renderer.ts')
      .then(({ CoverPreviewRenderer }) => {
        if (!alive) return
        const renderer = (this.renderer = new CoverPreviewRenderer({ pixelRatio: scenePixelRatio(), onContextLost }))
        view.append(Object.assign(renderer.stage.canvas, { className: 'fw3d-preview-canvas' }))
        renderer.resize(size)
        // The feed works without a renderer, so a cover may already be waiting; one that comes
        // later goes through `dress`.
        if (this.cover) renderer.setCover(this.cover.canvas, this.cover.edge)
        usageCount('book3d.open/cover')
        this.sway()
      })
      .catch((error: unknown) => {
        console.warn('[book3d] the cover preview could not start:', error)
        usageError('book3d_fail')
        onFail()
      })
    return () => {
      alive = false
      this.frames.stop()
      this.renderer?.stage.canvas.remove()
      this.renderer?.dispose()
      this.renderer = null
    }
  }

  /**
   * Ending the sway comes with the new target, because `step` would otherwise overwrite that
   * target as long as sway time remains.
   */
  turnTo(target: PreviewPose): void {
    this.swayUntil = 0
    this.target = target
    this.frames.invalidate()
  }

  /**
   * Pose and target become the same value, so the book follows the hand directly and has no
   * distance left to glide.
   */
  drag(dx: number, dy: number): void {
    this.turnTo((this.pose = dragPose(this.pose, dx, dy)))
  }

  private async newPicture(store: PlannerStore, bookId: string): Promise<CoverPicture | null> {
    const { activeBook, dataOf, data } = store.getState()
    const entry = dataOf === bookId ? activeBook() : undefined
    // Null means nothing to do: the store holds another book, the book has no entry, or the cover
    // on show already has this key.
    if (!entry || coverPictureKey(entry, data) === this.cover?.key) return null
    return captureCoverPicture(entry, data, PICTURE_PX)
  }

  /**
   * The renderer gets the new canvas before the old one is released, so it is not left holding a
   * released picture.
   */
  private dress(picture: CoverPicture): void {
    this.renderer?.setCover(picture.canvas, picture.edge)
    if (this.cover) releaseCanvas(this.cover.canvas)
    this.cover = picture
    this.sway()
  }

  private sway(): void {
    this.swayUntil = prefersReducedMotion() ? 0 : nowMs() + SWAY_MS
    if (this.renderer) this.frames.invalidate()
  }

  private step(): void {
    const remaining = this.swayUntil - nowMs()
    if (remaining > 0) this.target = swayPose(remaining)
    const { pose, done } = easePose(this.pose, this.target, prefersReducedMotion() ? 1 : GLIDE)
    this.pose = pose
    if (!this.renderer) return
    this.renderer.setView(pose)
    this.renderer.render()
    this.renderer.stage.canvas.toggleAttribute('data-dressed', this.cover !== null)
    // Frames go on while the sway lasts or the glide is unfinished, and then stop by themselves.
    // `remaining` was taken at the start, so the last swaying frame is followed by at least one
    // that can settle.
    if (remaining > 0 || !done) this.frames.invalidate()
  }
}

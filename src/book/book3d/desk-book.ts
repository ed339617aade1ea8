// The renderer of the book on the desk with what it wears: the open planner's cover, the desk's light, and shaders made ready.
import type { BookLayout } from '../../core/book3d/layouts.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { releaseCanvas } from '../desk/canvas.ts'
import { scenePixelRatio } from './canvases.ts'
import { coverPictureKey } from './cover-key.ts'
import { captureCoverPicture, type CoverPicture } from './cover-pictures.tsx'
import { type BookViewer, DeskBookLight } from './desk-book-light.ts'
import { Book3DRenderer } from './scene/book-renderer.ts'

export interface DeskBookOwner extends BookViewer {
  lost(): void
  /** The shaders are linked: a frame that nobody sees may load the rest. */
  rehearse(): void
}

export class DeskBook {
  readonly renderer: Book3DRenderer
  readonly canvas: HTMLCanvasElement
  cover: CoverPicture | null = null
  private readonly light: DeskBookLight
  private readonly owner: DeskBookOwner
  private layout: BookLayout | null = null
  private coverWanted = ''
  private coverComing: Promise<void> = Promise.resolve()
  /** What the last warm-up was for, and whether it has ended. */
  private warmUp = { key: '', done: false }

  constructor(owner: DeskBookOwner) {
    this.owner = owner
    this.canvas = Object.assign(document.createElement('canvas'), { className: 'fw3d-canvas', ariaHidden: 'true' })
    this.renderer = new Book3DRenderer({
      canvas: this.canvas,
      livePage: true,
      pixelRatio: scenePixelRatio(),
      onContextLost: () => owner.lost(),
      onChange: () => owner.changed(),
    })
    this.light = new DeskBookLight(this.renderer, owner)
  }

  get warm(): boolean {
    return this.warmUp.done
  }

  /** Cheap while nothing has changed. */
  update(layout: BookLayout): void {
    if (layout !== this.layout) this.renderer.setLayout((this.layout = layout))
    this.light.follow(layout)
    this.followCover()
    void this.warmFor(`${layout}/${this.coverWanted}`)
  }

  dispose(): void {
    this.coverWanted = ''
    this.warmUp = { key: '', done: false }
    this.light.stop()
    this.renderer.dispose()
    this.canvas.remove()
    if (this.cover) releaseCanvas(this.cover.canvas)
  }

  private followCover(): void {
    const { activeBook, data } = plannerStore.getState()
    const entry = activeBook()
    const key = entry && coverPictureKey(entry, data)
    if (!entry || !key || key === this.coverWanted) return
    this.coverWanted = key
    this.coverComing = captureCoverPicture(entry, data).then((picture) => {
      if (!picture) return
      if (key !== this.coverWanted) return releaseCanvas(picture.canvas)
      this.renderer.setCover(picture.canvas, picture.edge)
      if (this.cover) releaseCanvas(this.cover.canvas)
      this.cover = picture
      this.owner.changed()
    })
  }

  private async warmFor(key: string): Promise<void> {
    if (key === this.warmUp.key) return
    const run = (this.warmUp = { key, done: false })
    await Promise.all([this.renderer.ready, this.coverComing, this.light.ready])
    const linked = run === this.warmUp && (await this.renderer.warm())
    if (run !== this.warmUp) return
    if (linked) this.owner.rehearse()
    // Without a key the next update tries again.
    this.warmUp = { key: linked ? key : '', done: linked }
  }
}

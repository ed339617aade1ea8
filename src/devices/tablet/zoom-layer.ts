// The elements that a zoom moves. All of it is one transform on each: nothing is laid out or drawn anew.
import {
  coversViewport,
  IDENTITY_VIEW,
  viewTransform,
  type ZoomFrame,
  type ZoomView,
} from '../../core/touch/zoom-view.ts'
import { setDeskFade, setWorldMode, zoomOutProgress } from '../../ui/state/desk-fade.ts'

export class ZoomLayer {
  #element: HTMLElement | null = null
  readonly #followers = new Set<HTMLElement>()
  #view = IDENTITY_VIEW
  #frame: ZoomFrame | null = null
  #prefix = ''
  #moving = false

  /** The answer takes it away. */
  attach(element: HTMLElement): () => void {
    this.#element = element
    this.#paint()
    return () => {
      if (this.#element === element) this.#element = null
    }
  }

  /** For the desk and its light, which lie outside the layer and move with it. The answer ends it. */
  follow(element: HTMLElement): () => void {
    this.#followers.add(element)
    this.#paint()
    return () => {
      this.#followers.delete(element)
      element.style.transform = element.style.willChange = ''
      if (this.#followers.size === 0) setWorldMode(false)
    }
  }

  /** A transform before that of the zoom, by which the desk tilts. */
  setPrefix(prefix: string): void {
    if (prefix === this.#prefix) return
    this.#prefix = prefix
    this.#paint()
  }

  show(view: ZoomView, frame: ZoomFrame | null, moving: boolean): void {
    if (moving !== this.#moving) this.#element?.toggleAttribute('data-in-motion', moving)
    this.#view = view
    this.#frame = frame
    this.#moving = moving
    this.#paint()
  }

  #paint(): void {
    if (!this.#element) return
    const [view, prefix] = [this.#view, this.#prefix]
    const transform = `${prefix} ${viewTransform(view)}`.trim()
    // Held at rest, the hint would keep the paper as coarse as it was when the zoom began.
    const hint = this.#moving && !prefix ? 'transform' : ''
    for (const { style } of [this.#element, ...this.#followers]) {
      style.transform = transform
      style.willChange = hint
    }
    if (this.#followers.size > 0) setWorldMode(prefix !== '' || (!!this.#frame && !coversViewport(view, this.#frame)))
    setDeskFade(prefix ? 1 : zoomOutProgress(view.z))
  }
}

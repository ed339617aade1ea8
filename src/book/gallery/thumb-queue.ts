// Decides when each small page of the gallery is drawn: one in a frame that has time for it, the nearest to the middle first.
// A page that was drawn moves into the next cell that asks for it.

import { clamp } from '../../core/base/numbers.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { nowMs } from '../../ui/input/motion.ts'

export const THUMB_WIDTH = 160

export interface Thumb {
  readonly id: string
  readonly position: PagePosition
  readonly element: HTMLElement
}

interface Ask {
  readonly position: PagePosition
  readonly holder: HTMLElement
  /** The middle of its cell in the content. */
  readonly y: number
  /** The page that flies in comes first, so that it is there when its copy lands. */
  readonly current: boolean
}

interface ThumbView {
  /** The middle of what is in view. */
  centre(): number
  readonly columns: number
  readonly cells: number
}

/** With so many columns a frame has less to spare. */
const DENSE_COLUMNS = 11
const STILL_AFTER_MS = 150

export class GalleryThumbQueue {
  /** The one that was used longest ago first. */
  readonly #drawn = new Map<string, Thumb>()
  readonly #asks = new Map<string, Ask>()
  #show: ((thumbs: readonly Thumb[]) => void) | null = null
  #cancel: (() => void) | null = null
  #view: ThumbView = { centre: () => 0, columns: 1, cells: 0 }
  #costMs = 8
  #quietUntil = 0
  #scrolledAt = -Infinity

  /** `show` draws the list at once, so that its cost can be measured. The answer ends all work. */
  bind(show: (thumbs: readonly Thumb[]) => void): () => void {
    this.#show = show
    this.#kick()
    return () => {
      this.#cancel?.()
      this.#show = this.#cancel = null
    }
  }

  follow(view: ThumbView): void {
    this.#view = view
  }

  want(id: string, ask: Ask): void {
    const thumb = this.#drawn.get(id)
    if (thumb) {
      this.#drawn.delete(id)
      this.#drawn.set(id, thumb)
      if (thumb.element.parentElement !== ask.holder) ask.holder.append(thumb.element)
    } else {
      this.#asks.set(id, ask)
      this.#kick()
    }
  }

  unwant(id: string, holder: HTMLElement): void {
    if (this.#asks.get(id)?.holder === holder) this.#asks.delete(id)
    const element = this.#drawn.get(id)?.element
    if (element?.parentElement === holder) element.remove()
  }

  scrolled(): void {
    this.#scrolledAt = nowMs()
  }

  quiet(ms: number): void {
    this.#quietUntil = Math.max(this.#quietUntil, nowMs() + ms)
  }

  /** Unlike `quiet` it may shorten the wait. */
  release(ms: number): void {
    this.#quietUntil = nowMs() + ms
  }

  #kick(): void {
    if (this.#cancel || !this.#show || !this.#asks.size) return
    const frame = requestAnimationFrame(() => {
      if (nowMs() < this.#quietUntil) return this.#next(false)
      if (typeof requestIdleCallback !== 'function') return this.#next(true)
      const still = nowMs() - this.#scrolledAt > STILL_AFTER_MS
      const needed = this.#view.columns >= DENSE_COLUMNS ? 1.3 * this.#costMs : Math.min(this.#costMs, 7)
      // A view that stands still must not wait for a frame with that much to spare, which a slow machine never has.
      const idle = requestIdleCallback((deadline) => this.#next(still || deadline.timeRemaining() >= needed), {
        timeout: still ? 30 : STILL_AFTER_MS,
      })
      this.#cancel = () => cancelIdleCallback(idle)
    })
    this.#cancel = () => cancelAnimationFrame(frame)
  }

  #next(draws: boolean): void {
    this.#cancel = null
    try {
      if (draws) this.#draw()
    } finally {
      this.#kick()
    }
  }

  #draw(): void {
    const centre = this.#view.centre()
    const distance = ({ y, current }: Ask) => (current ? -1 : Math.abs(y - centre))
    const [nearest] = [...this.#asks].sort(([, a], [, b]) => distance(a) - distance(b))
    if (!nearest) return
    const [id, { position, holder }] = nearest
    this.#asks.delete(id)

    const { width, height } = PAGE_DESIGN_SIZE[position.kind]
    const element = document.createElement('div')
    element.className = 'pg-thumb'
    Object.assign(element.style, { width: `${THUMB_WIDTH}px`, height: `${(THUMB_WIDTH * height) / width}px` })
    holder.append(element)
    this.#drawn.set(id, { id, position, element })
    const cap = clamp(Math.ceil(1.8 * this.#view.cells), 120, 360)
    for (const old of this.#drawn.values())
      if (this.#drawn.size > cap && !old.element.isConnected) this.#drawn.delete(old.id)

    const start = nowMs()
    this.#show?.([...this.#drawn.values()])
    this.#costMs = 0.7 * this.#costMs + 0.3 * (nowMs() - start)
  }
}

// How large and where the stage shows the cover. None of it is stored.
import { createStore } from 'zustand/vanilla'
import { clamp } from '../../../../core/base/numbers.ts'
import type { Point, Size } from '../../../../core/base/rect.ts'
import { COVER_SIZE } from '../../../../core/cover/tables.ts'

export const ZOOM_STEP = 1.25

export interface StageState {
  /** The stage without what bars take of it. */
  readonly room: Size
  readonly margin: number
  /** 1 fits the room. */
  readonly zoom: number
  /** Pixels from the middle. */
  readonly pan: Point
}

/** The cover's top left corner on the stage, and its pixels for each unit. */
export function placementOf({ room, margin, zoom, pan }: StageState): Point & { readonly scale: number } {
  const { width, height } = COVER_SIZE
  const scale = zoom * Math.max(0.05, Math.min((room.width - 2 * margin) / width, (room.height - 2 * margin) / height))
  return { scale, x: (room.width - width * scale) / 2 + pan.x, y: (room.height - height * scale) / 2 + pan.y }
}

const fitted = { zoom: 1, pan: { x: 0, y: 0 } }

export class StageView {
  readonly store = createStore<StageState>(() => ({ room: { width: 800, height: 800 }, margin: 36, ...fitted }))
  #element: HTMLElement | null = null
  /** A press pans meanwhile. */
  spaceHeld = false

  get scale(): number {
    return placementOf(this.store.getState()).scale
  }

  /** Keeps the room in step with the stage's element, until the answer is called. */
  follow(element: HTMLElement, roomIn: (size: Size) => Pick<StageState, 'room' | 'margin'>): () => void {
    const measure = () => this.store.setState(roomIn({ width: element.clientWidth, height: element.clientHeight }))
    const watcher = new ResizeObserver(measure)
    this.#element = element
    measure()
    watcher.observe(element)
    return () => watcher.disconnect()
  }

  /** From a point of the window. */
  toCover(at: Point): Point {
    const { left = 0, top = 0 } = this.#element?.getBoundingClientRect() ?? {}
    const { x, y, scale } = placementOf(this.store.getState())
    return { x: (at.x - left - x) / scale, y: (at.y - top - y) / scale }
  }

  fit(): void {
    this.store.setState(fitted)
  }

  zoomBy(factor: number): void {
    this.store.setState(({ zoom }) => ({ zoom: clamp(zoom * factor, 0.25, 4) }))
  }

  panBy(dx: number, dy: number): void {
    this.store.setState(({ pan }) => ({ pan: { x: pan.x + dx, y: pan.y + dy } }))
  }

  /** Pans until a point of the cover lies under a point of the window. */
  hold(point: Point, under: Point): void {
    const now = this.toCover(under)
    this.panBy((now.x - point.x) * this.scale, (now.y - point.y) * this.scale)
  }
}

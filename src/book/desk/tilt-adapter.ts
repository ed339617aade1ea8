// What the tilt needs of a touch form's paper camera.
import type { Point, Rect, Size } from '../../core/base/rect.ts'
import type { Edges } from '../../ui/state/device.ts'
import type { TouchForm } from './tilt-ui.ts'

export interface PaperPlace {
  /** One page or two, before any tilt. */
  readonly paper: Rect
  readonly pageH: number
}

export interface PaperMove {
  /** From 0 to 1. */
  step(t: number): void
  end(): void
}

/** Takes over a pinch that goes on below the smallest paper. */
export interface TiltHook {
  prepare?(): void
  allowed(): boolean
  pinch(progress: number): void
  release(rate: number): 'forward' | 'desk'
}

export interface DeskTiltAdapter {
  readonly form: TouchForm
  view(): Size
  insets(): Edges
  allowed(): boolean
  /** On the screen, at the zoom of the moment. */
  paperNow(): PaperPlace | null
  /** 1 is the fitted page. */
  zNow(): number
  move(to: 'min' | 'fit'): PaperMove | null
  /** The transform that goes in front of the camera's own. */
  setPrefix(transform: string): void
  zoomBegin(middle: Point): void
  /** `t` is when the fingers were there. */
  zoomMove(ratio: number, middle: Point, t: number): void
  zoomEnd(): void
  /** Gives the camera its hook, and has it tell each zoom at which it comes to rest. The answer ends both. */
  connect(hook: TiltHook, onRest: (z: number) => void): () => void
  /** The element moves with the paper until the answer is called. */
  follow(element: HTMLElement): () => void
  /** The fitted page, in the units of what follows the camera. */
  world(): (PaperPlace & { readonly zMin: number }) | null
}

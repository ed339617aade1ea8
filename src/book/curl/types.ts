// What the controller of a page turn asks of its owner, and the figures that give a turn its feel.

import type { TurnDirection } from '../../core/page/corners.ts'
import type { CurlFold, CurlFrame } from './page-fold.ts'
import type { SpreadLeaf } from './spread-leaf.ts'
import type { Point } from '../../core/base/rect.ts'

export type CurlPhase = 'idle' | 'loading' | 'peek' | 'tracking' | 'gliding' | 'finishing'

/** What to do with a turn once its pictures are there. */
export type TurnAction =
  | { readonly kind: 'flip'; readonly rate: number }
  | { readonly kind: 'peek' }
  | { readonly kind: 'none' }
  | { readonly kind: 'drag'; readonly start: Point; readonly holdTop: boolean; latest: Point | null; released: boolean }
  | { readonly kind: 'swipe'; deltaX: number; released: boolean; speed?: number | undefined }

export interface PagePictures<Picture> {
  readonly current: Picture
  readonly neighbor: Picture
}

/** Of a leaf of the open book. */
export interface LeafPictures<Picture> {
  readonly front: Picture
  readonly back: Picture
  /** Nothing lies under a cover. */
  readonly revealed: Picture | null
  readonly stiffness: number
  /** The colour of a cover's edge: red, green and blue from 0 to 1. */
  readonly rim: readonly [number, number, number] | null
}

export type TurnPictures<Picture> = PagePictures<Picture> | LeafPictures<Picture>

/** The owner of a page draws with `draw`; that of an open book gives the pictures of leaves and draws with `drawLeaf`. */
export interface CurlHost<Picture> {
  /** The pictures of the shown page and of the one `delta` pages on; null when there is no such page or picture. */
  snapshot(delta: number): TurnPictures<Picture> | null | Promise<TurnPictures<Picture> | null>
  /** Milliseconds that a flip waits for them, where that is longer than usual. */
  missWait?(): number | undefined
  /** The turn is decided: the page changes now. */
  commit(delta: number): void
  /** A flip, a drag or a swipe takes the page in hand. Only pointing at a corner does not. */
  willTurn(): void
  draw?(frame: CurlFrame, fold: CurlFold, top: Picture, under: Picture): void
  drawLeaf?(leaf: SpreadLeaf, pictures: LeafPictures<Picture>): void
  /** The curl draws this leaf from now on in place of its page; null once it lies again. */
  lift?(direction: TurnDirection | null): void
  setVisible(shown: boolean): void
  /** The callback gets the time in milliseconds, on the clock of `now`. */
  requestFrame(callback: (ms: number) => void): number
  cancelFrame(id: number): void
  /** In seconds. */
  now(): number
  /** Returns a function that cancels it. */
  timer(ms: number, callback: () => void): () => void
  /** Whether the pointer that turns the page is still down. */
  pointerDown(): boolean
  idle(): void
}

export interface PendingFlip {
  readonly direction: TurnDirection
  readonly delta: number
}

export const CURL_TUNING = {
  /** The corner follows its target like a spring; frequencies are per second. */
  followOmega: 1 / 0.03,
  /** Seconds in which the distance between finger and corner fades after a grab. */
  grabFade: 0.09,
  peekOmega: 19,
  peekDamping: 0.78,
  /** Pixels of the corner's way for each pixel of a swipe. */
  swipeGain: 1.4,
  /** From here on a release turns the page. */
  commitProgress: 0.45,
  /** A fling of more progress than this decides alone. */
  flingDecisive: 0.14,
  /** Seconds ahead that a release is thought on. */
  flingHorizon: 0.2,
  /** A glide hurries while another flip waits, and a turn that follows one is quicker. */
  hurryRate: 1.6,
  chainRate: 1.3,
  /** Seconds that a flip waits for its pictures; a jump over several pages a little longer. */
  flipWait: 0.15,
  jumpWait: 0.32,
  /** Seconds that the last frame of a turn stays up: at most until the page is there, and a little over it. */
  hideFallback: 0.5,
  hideAfterFrames: 3,
  hideAfterMin: 0.1,
} as const

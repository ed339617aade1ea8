// What those who turn the leaves know of the book as it is drawn.

import { createContext } from 'react'
import type { Point, Size } from '../../core/base/rect.ts'
import type { PageSide } from '../../core/page/rings.ts'
import type { BookPage } from '../../core/page-plan/book-layout.ts'
import type { CurlOverlayPlace } from './book-geometry.ts'
import type { OpenBookGeometry } from './leaf-turn.ts'

/** In design units. */
export interface BookBinding {
  readonly centers: readonly number[]
  readonly hole: Size
}

/** The desktop's two pages: their window has the outline of the book, and has to know of every turn. */
export interface OpenBookHost extends BookBinding {
  /** True when the turn has to wait; `retry` runs it then. */
  gate(retry: () => void): boolean
  /** Which sides hold a page while no leaf is turned flat. */
  rest(verso: boolean, recto: boolean): void
  /** The turn that begins leaves that side empty. */
  emptying(side: PageSide): void
  /** What the curled leaf covers, in pixels of the window. */
  leaf(outline: readonly Point[] | null): void
  settled(): void
}

export const openBookContext = createContext<OpenBookHost | null>(null)

export interface BookStage {
  readonly root: HTMLElement
  readonly geo: OpenBookGeometry
  readonly u: number
  readonly overlay: CurlOverlayPlace
  readonly host: OpenBookHost | null
  /** The memo view of a tablet, in which a turn is a step from one layout to the next. */
  readonly memoSteps: boolean
  /** Pictures of memo pages are taken without their pads. */
  readonly memoPlain: boolean
  /** Present while the desktop shows its memo page. */
  readonly closeDeskMemo: (() => void) | undefined
}

export function layerOf(root: HTMLElement, { P, side, memo }: BookPage): HTMLElement | null {
  return root.querySelector(
    memo
      ? `:scope > [data-memo-picture="${CSS.escape(JSON.stringify(memo))}"]`
      : `:scope > [data-book-p="${P}"][data-qm-slot="${side}"]`,
  )
}

/** No wire shows through a leaf that lies over it, but the front of a ring stays over the holes that it runs through. */
export function clipCoil(root: HTMLElement, under: string, over: string): void {
  for (const box of root.querySelectorAll<HTMLElement>(':scope > .tb-coil'))
    box.style.clipPath = box.classList.contains('under') ? under : over
}

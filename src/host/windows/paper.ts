// What the parts of the planner's window share: a window in the shape of its page, with its rings and its palette beside it.
import type { SpreadSide } from '../../bridge/records.ts'
import type { PaletteSide } from '../../core/window/palette-edge.ts'
import type { Point, Rect, Size } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { SharedState } from '../../services/shared-state.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import type { WindowChanges } from './changes.ts'
import type { WindowMemoryFile } from './window-memory.ts'

export interface Paper {
  readonly host: Host
  readonly shared: SharedState
  readonly bus: Bus
  readonly window: DesktopWindow
  readonly memory: WindowMemoryFile
  readonly changes: WindowChanges
  kind: PageKind
  /** It shows two daily pages side by side. */
  spread: boolean
  /** The half that is left of them while the book is closed. */
  solo: SpreadSide | null
  /** Where the host has put the window. Where it lies elsewhere, a person has moved it. */
  put: Rect | null
  /** The window glides to the shape of another page. */
  morphing: boolean
  /** Hears that the veil lies over the page. */
  covered: () => void
  /** Where the window lay before it was folded, and where its strip was put. */
  fold: { readonly from: Rect; readonly at: Rect } | null
  /** Where it lay before it was made as large as fits. */
  fittedFrom: Rect | null
  /** The shapes that were left as large as fits: they come back so. By kind of page and number of pages. */
  readonly leftFitted: Map<string, { readonly frame: Rect; readonly from: Rect | null }>
  /** What the view says that it draws in. */
  viewport: Size | null
  frame(): Rect
  /** Where a person has put the page. In every shape the window lies there, as far as the screen lets it. */
  spot(): Point
  /** The side of the page that the person has chosen for the palette. */
  edge(): PaletteSide
  /** What windows may use of the screen that shows most of the frame. */
  area(frame?: Rect): Rect
  /** The frame brought into its area beside the palette, smaller where it must be. */
  clamped(edge: PaletteSide): Rect
  /** Puts the window there, with its rings and its palette. */
  place(frame: Rect): void
  /** Puts rings and palette where they belong. */
  layout(): void
  /** Gives the window the least size and the shape of its page. */
  applyLimits(): void
  /** Keeps where the window lies; its size only where a person has chosen it. */
  remember(withSize: boolean): void
  /** Tells the views whether the page is as large as fits. */
  tellFitted(): void
}

// What the paper asks of the places beside it: the desktop's pad windows, and the desk of the touch forms. Each puts its answers
// here when it is there; without them the paper offers nothing that leads there.
import { createStore } from 'zustand/vanilla'
import type { Rect } from '../../core/base/rect.ts'
import type { DeskPlacement } from '../../core/pads/desk/put-back.ts'
import type { CarryAnswer, CarryRequest, CarryStart, NewPadPlace } from '../../core/pads/desk/records.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import type { PadLoc } from '../../core/pads/records.ts'
import type { PageKey } from '../../core/records/types.ts'
import type { TypedAhead } from '../../ui/input/type-ahead.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import type { PaperItemRef } from './selection.ts'

export type { CarryAnswer, CarryRequest, CarryStart }

export interface PadChoice {
  readonly look: string
  readonly sz: PadSize
}

export interface NewDeskPad extends Partial<PadChoice> {
  /** The memo board's key has asked for it: left empty, it goes again. */
  readonly shortcut?: boolean | undefined
  /** It was asked for in this window, which has the keyboard. */
  readonly ahead?: TypedAhead | undefined
  /** It was carried there from the drawer, to a place of its own if the desk has one. */
  readonly carried?: { readonly id: string; readonly loc: PadLoc | undefined }
}

export interface DeskLink {
  carry(request: CarryRequest): Promise<CarryAnswer | null>
  /** Room for a pad that is taken off the paper. */
  placeFor(pad: { bookId: string; id: string; sz: PadSize; at: PageKey }): Promise<NewPadPlace | null>
  /** A new pad beside the paper, ready for writing. */
  newPad(pad: NewDeskPad): void
  setHidden(hidden: boolean): void
  unfold(): void
  /** New places for one pad, or for all. Null when the host does not. */
  place?(pads: { bookId: string; id?: string; at?: PageKey }): Promise<readonly DeskPlacement[] | null>
}

export interface TouchDesk {
  /** The screen rectangle of a pad that a finger carries, and null when it no longer does. */
  carry?(pad: PaperItemRef, box: Rect | null): void
  /** True when the desk has taken the pad, "back" when it has refused it and said why. */
  drop?(pad: PaperItemRef, box: Rect): boolean | 'back'
  spot?(at: PageKey, sz: PadSize): PadLoc | null
  /** Whether the pads of that place are in view; undefined where they do not lie beside this page. */
  arePadsShown?(at: PageKey): boolean | undefined
  /** The answer takes them out of view again, at once. */
  showPads?(at: PageKey): () => void
  /** All of the page, which was near. The answer brings back at once what was in view. */
  showWhole?(): () => void
  /** The tablet shows its page of memos. */
  readonly tablet?: boolean
}

interface Neighbours {
  readonly desk: DeskLink | null
  readonly touch: TouchDesk
  /** Of two pages side by side, brings the one under the point to the front. */
  readonly focusSpread: ((x: number, y: number) => boolean) | null
}

const neighbours = createStore<Neighbours>(() => ({ desk: null, touch: {}, focusSpread: null }))
const useNeighbours = storeHook(neighbours)

export const deskLink = () => neighbours.getState().desk
export const useHasDeskLink = () => useNeighbours(({ desk }) => desk !== null)
export const setDeskLink = (desk: DeskLink | null) => neighbours.setState({ desk })

/** The first keys after a start may come before it. */
export function whenDeskLink(run: (desk: DeskLink) => void): void {
  const stop = neighbours.subscribe(({ desk }) => {
    if (!desk) return
    stop()
    run(desk)
  })
}

export const touchDesk = () => neighbours.getState().touch
export const setTouchDesk = (touch: TouchDesk) => neighbours.setState({ touch })

export const deskSpreadShown = () => neighbours.getState().focusSpread !== null
/** For as long as the window shows two pages. */
export const setDeskSpreadFocus = (focusSpread: Neighbours['focusSpread']) => neighbours.setState({ focusSpread })
export const focusDeskSpreadAt = (x: number, y: number): boolean => neighbours.getState().focusSpread?.(x, y) ?? false

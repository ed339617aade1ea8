// What the buttons of the rail know of the rail that they stand in.
import { createContext, useContext } from 'react'
import type { RailLayout, RailSide } from '../../../core/touch/rail-layout.ts'
import type { Anchor } from '../../../ui/state/overlay-requests.ts'

export type RailPopover = 'book' | 'kind' | 'concept' | 'pen'

export interface RailHold {
  readonly rail: RailLayout
  readonly side: RailSide
  /** Beside the rail, at the height of a button, on the side of the paper. */
  anchorAt(button: Element): Required<Anchor>
  open(what: RailPopover, button: Element): void
}

export const RailContext = createContext<RailHold | null>(null)
export const useRail = (): RailHold => useContext(RailContext)!

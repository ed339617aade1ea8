// How the column of pads beside the planner stands, as the host tells every window.
import type { SharedViewState } from '../../bridge/records.ts'
import { sharedStore, useShared } from './view-state.ts'

export interface DeskSideState {
  readonly collapsed: boolean
  /** Pads that are drawn, or tucked into the tab. */
  readonly shown: number
  readonly noRoom: number
}

const noColumn: DeskSideState = { collapsed: false, shown: 0, noRoom: 0 }

const sideOf = ({ ext }: SharedViewState): DeskSideState => ({
  ...noColumn,
  ...(ext.deskSide as Partial<DeskSideState> | undefined),
})

export const deskSideNow = () => sideOf(sharedStore.getState())
export const useDeskSide = <Part>(select: (side: DeskSideState) => Part): Part =>
  useShared((shared) => select(sideOf(shared)))

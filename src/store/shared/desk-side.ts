// How the column of pads beside the planner stands, as the host tells every window.
import { useShared } from './view-state.ts'

export interface DeskSideState {
  readonly collapsed: boolean
  /** Pads that are drawn, or tucked into the tab. */
  readonly shown: number
  readonly noRoom: number
}

const noColumn: DeskSideState = { collapsed: false, shown: 0, noRoom: 0 }

export const useDeskSide = <Part>(select: (side: DeskSideState) => Part): Part =>
  useShared(({ ext }) => select({ ...noColumn, ...(ext.deskSide as Partial<DeskSideState> | undefined) }))

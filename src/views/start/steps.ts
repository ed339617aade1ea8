// What a view sets up before it draws, in this order. A step that throws ends the start with the failure page.
import type { Bridge } from '../../bridge/contract.ts'

export interface StartingView {
  /** The name in the window's address; an unknown one shows the planner. */
  readonly view: string
  readonly bridge: Bridge
}

export const startSteps: readonly ((starting: StartingView) => void | Promise<void>)[] = []

// The way from a plan's link to its planner, as far as it has come. Its steps and screens load when a link arrives.
import { createStore } from 'zustand/vanilla'
import type { StartRange } from '../../core/partner/pack.ts'
import type { PartnerPlan, PartnerProgram } from '../../core/partner/plan.ts'
import type { DayKey } from '../../core/records/types.ts'
import { setPartnerFlowBusy } from '../../store/tours/presence.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface PartnerFlow {
  /** Empty until a program's offer has been claimed. */
  readonly code: string
  readonly sandbox: boolean
  readonly info: PartnerProgram
  readonly step: 'intro' | 'consent' | 'start'
  readonly busy: boolean
  /** Why the last press led nowhere. */
  readonly said?: string | null
  /** The offer has ended, and this device has no planner of it. */
  readonly closed?: boolean
  /** These three from the last step on. */
  readonly plan?: PartnerPlan
  readonly range?: StartRange | null
  readonly start?: DayKey | null
}

interface FlowState {
  readonly flow: PartnerFlow | null
  /** Rises with every flow that opens: an answer is for the one that asked. */
  readonly serial: number
  /** Links that are being looked into, or that the window was opened for. */
  readonly holds: number
}

export const flowStore = createStore<FlowState>(() => ({ flow: null, serial: 0, holds: 0 }))
export const useFlowState = storeHook(flowStore)

flowStore.subscribe(({ flow, holds }) => setPartnerFlowBusy(flow !== null || holds > 0))

/** Keeps the first run and the tours away until the answer is called. */
export function holdForPlan(): () => void {
  let held = true
  flowStore.setState(({ holds }) => ({ holds: holds + 1 }))
  return () => {
    if (held) flowStore.setState(({ holds }) => ({ holds: holds - 1 }))
    held = false
  }
}

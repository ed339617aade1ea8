// The ways into the planner wizard, and the request that it is showing for.
import { createStore } from 'zustand/vanilla'
import type { ComposeRequest } from '../../bridge/records.ts'
import type { BookFields } from '../../core/page-plan/draft.ts'
import type { PagePlan } from '../../core/page-plan/page-plan.ts'
import type { SharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { sendCommand } from '../commands.ts'
import { storeHook } from './store-hook.ts'

/** A request names a step by its place here. */
export const WIZARD_STEPS = ['start', 'days', 'week', 'month', 'inserts', 'cover', 'preview', 'calendar'] as const
export type WizardStep = (typeof WIZARD_STEPS)[number]

/** All that was chosen for a new planner. */
export interface PlannerOrder extends BookFields {
  readonly plan: PagePlan
  readonly penSet: SharedPenSet | undefined
  readonly coverExt: ExtBag
  readonly usageSet: string
}

export interface WizardOpenRequest extends ComposeRequest {
  /** A press beside the wizard does not close it. */
  readonly firstRun?: boolean
  /** What an earlier form has asked already; `named` and `coloured` when the person chose the name and the cover there. */
  readonly draft?: BookFields & {
    readonly named?: boolean
    readonly coloured?: boolean
    readonly penSet?: SharedPenSet | null
  }
  /** Makes the planner in the wizard's place, and answers its id. Null or an error keeps the wizard open. */
  readonly make?: (order: PlannerOrder) => Promise<string | null>
}

export const composerSheetStore = createStore<{ readonly open: WizardOpenRequest | null }>(() => ({ open: null }))
export const useComposerSheet = storeHook(composerSheetStore)

/** Over what this window shows. */
export const openComposerSheet = (open: WizardOpenRequest): void => composerSheetStore.setState({ open })
export const closeComposerSheet = (): void => composerSheetStore.setState({ open: null })

/** From any window; where the program has windows, the wizard gets one of its own. */
export const openComposerCreate = (): void => sendCommand('ui.compose', { mode: 'create' })

/** For the open planner. */
export const openComposerEdit = (step: 'days' | 'cover' = 'days'): void =>
  sendCommand('ui.compose', { mode: 'edit', step: WIZARD_STEPS.indexOf(step) })

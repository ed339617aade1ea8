// The event that is being made or changed. Nothing of it is in the planner until it is saved.

import { createStore } from 'zustand/vanilla'
import type { EventRepeatKind, MonthEvent } from '../../../core/monthly/events.ts'
import type { DayKey } from '../../../core/records/types.ts'
import type { PlannerStore } from '../../../store/planner-store.ts'
import type { KeptForm } from '../../../ui/state/form.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

export interface MonthEventFields {
  readonly text: string
  readonly s: DayKey
  /** Null for one day. */
  readonly e: DayKey | null
  readonly c: number
  /** As it is typed. */
  readonly time: string
  /** "keep" leaves a stored rule as it is that none of the kinds makes. */
  readonly repeat: EventRepeatKind | 'keep'
  readonly shift: boolean
}

export interface MonthEventDraft extends MonthEventFields {
  readonly planner: PlannerStore
  /** It is shown with this planner alone, and saved into no other. */
  readonly book: string
  /** As it was opened; null for a new event. */
  readonly stored: MonthEvent | null
  readonly opened: MonthEventFields
  readonly kept: KeptForm
}

export const monthEventDraftStore = createStore<{ readonly draft: MonthEventDraft | null }>(() => ({ draft: null }))
const useDraft = storeHook(monthEventDraftStore)

export const useMonthEventDraft = (): MonthEventDraft | null => useDraft(({ draft }) => draft)
export const setMonthEventDraft = (draft: MonthEventDraft | null): void => monthEventDraftStore.setState({ draft })

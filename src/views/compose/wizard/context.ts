// What the steps of the wizard are given.
import { createContext, useContext } from 'react'
import { useStore } from 'zustand'
import { weekStartNumber, type WeekStartNumber } from '../../../core/calendar/weeks.ts'
import { tidyBookFields } from '../../../core/page-plan/draft.ts'
import { dayPageOrder, type PageOrderEntry } from '../../../core/page-plan/page-order.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import type { WizardSession, WizardState } from './session.ts'

export interface StepRoom {
  readonly phone: boolean
  /** Of the step's own area, in pixels. */
  readonly width: number
  readonly height: number
}

export const SessionContext = createContext<WizardSession | null>(null)

/**
 * Outside a provider the value is null despite the type, so a step must be rendered inside one.
 */
export const useSession = (): WizardSession => useContext(SessionContext)!

/**
 * Redraws only when the selected value changes by identity, so select should hand back something
 * from the state and not build a new object each time.
 */
export const useWizard = <Value>(select: (state: WizardState) => Value): Value => useStore(useSession().state, select)

/**
 * Reads the end after tidying, as saving and making do.
 */
export const useHasEnd = (): boolean => useWizard(({ fields }) => tidyBookFields(fields).end !== null)

export const useFirstWeekday = (): WeekStartNumber => weekStartNumber(useWeekStart())

/** The draft's pages of so many days. */
export function usePageOrder(days: number): PageOrderEntry[] {
  const session = useSession()
  // Subscribes to the whole draft, so the order is worked out again when the draft is shown anew.
  const draft = useStore(session.draft)
  return dayPageOrder(draft.data, draft.activeBook()!, { first: session.refDay, days, weekStart: useFirstWeekday() })
}

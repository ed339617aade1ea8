// The new D-day that is typed in a sheet. It is attached as the sheet is left; whoever only goes away finds it there the next time that the
// sheet of that day opens in that planner, and once the day is over in today's: nobody turns back for it.
import { useState } from 'react'
import { createStore, type StoreApi } from 'zustand/vanilla'
import { MAX_DDAYS } from '../../core/ddays/ddays.ts'
import { type DDayForm, ddayOfForm, newDDayForm } from '../../core/ddays/sheet.ts'
import { ddayText, longDateText } from '../../core/ddays/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { keptForm, useForm } from '../../ui/state/form.ts'
import { tellStep } from '../tools/tell-step.ts'
import { tellFullDays } from './ahead.ts'

export const closeDDaySheet = (): void => overlayStore.getState().close()

export type DDayDraft = StoreApi<DDayForm>

/**
 * Whoever has picked no date hears to which one it counts. A full day leaves it to the list, where that was wanted. False where it can't be
 * kept. In an open sheet the undo key belongs to the name that is typed next.
 */
export function attachNewDDay(day: DayKey, form: DDayForm, isSheetOpen: boolean): boolean {
  const dday = ddayOfForm(form)
  if (!dday) return false
  const { title, date, save, rep, att, wd } = dday
  if (plannerStore.getState().day(day).ddays.length >= MAX_DDAYS) {
    if (!title || !(save || rep)) return false
    plannerStore.addLibraryDDay(title, date, rep, att, wd)
    tellStep(ddayText('savedToList', { name: title, n: MAX_DDAYS }), !isSheetOpen)
    return true
  }
  const id = plannerStore.addDDay(day, dday)
  if (id === null) return false
  if (title && !form.datePicked && !rep)
    tellStep(ddayText('attachedUndated', { name: title, date: longDateText(date) }), !isSheetOpen)
  tellFullDays(day, id)
  return true
}

export function useDDayDraft(day: DayKey) {
  const [book] = useState(() => plannerStore.getState().dataOf)
  const [today] = useState(todayKey)
  const names = `dday ${book} `
  const [kept] = useState(() =>
    keptForm(names + day, (other) => day === today && other.startsWith(names) && other < names + today),
  )
  const [draft] = useState(() => {
    const fresh = newDDayForm(day, today, sharedStore.getState().kind === 'monthly')
    return createStore(() => kept.begin(fresh, 'title'))
  })
  const entered = () => ({ ...draft.getState(), wd: false, datePicked: false })
  const keepTyped = () => kept.hold(entered())
  const form = useForm({
    kept,
    entered,
    opened: null,
    isTouched: () => draft.getState().title.trim() !== '',
    take() {
      if (plannerStore.getState().dataOf !== book || !attachNewDDay(day, draft.getState(), false)) keepTyped()
      return true
    },
    keep: keepTyped,
    close: closeDDaySheet,
  })
  return { draft, ...form }
}

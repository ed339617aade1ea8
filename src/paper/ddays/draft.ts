// What becomes of a new D-day that was typed but not attached when its sheet closes. A plain close attaches it, Escape drops it,
// and going away keeps it for the next time that the sheet of that day opens in that planner.
import { useEffect, useState } from 'react'
import { type DDayForm, ddayOfForm, newDDayForm } from '../../core/ddays/sheet.ts'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

const stash = new Map<string, DDayForm>()
let ending: 'attach' | 'discard' | 'hold' = 'attach'

export const closeDDaySheet = (): void => overlayStore.getState().close()

/** For Escape, just before the sheet closes. */
export const discardDDayDraft = (): void => void (ending = 'discard')

export function leaveDDaySheet(): void {
  ending = 'hold'
  closeDDaySheet()
}

/** The form of the open sheet. It is settled when the request for the sheet ends, which being mounted anew does not do. */
export function useDDayDraft(day: DayKey): [DDayForm, (form: DDayForm) => void] {
  const [book] = useState(() => plannerStore.getState().dataOf)
  const key = `${book}|${day}`
  const [form, setForm] = useState(() => stash.get(key) ?? newDDayForm(day, todayKey()))
  const latest = useLatest(form)
  useEffect(() => {
    stash.delete(key)
    ending = 'attach'
    const stop = overlayStore.subscribe((now, before) => {
      if (now.dday === before.dday) return
      stop()
      const typed = latest.current
      if (ending === 'discard' || !typed.title.trim()) return
      const dday = ending === 'attach' && plannerStore.getState().dataOf === book && ddayOfForm(typed)
      // A full day takes no more.
      if (!dday || plannerStore.addDDay(day, dday) === null) stash.set(key, { ...typed, wd: false, datePicked: false })
    })
    return stop
  }, [book, day, key, latest])
  return [form, setForm]
}

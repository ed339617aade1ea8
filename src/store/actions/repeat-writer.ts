// Writes the repeating tasks and D-days into today and the days on screen, whenever one of them may be due there.
import type { DayKey } from '../../core/records/types.ts'
import { daysFillThemselves } from '../../core/edits/opened-days.ts'
import { liveDays, onLiveDays } from '../nav/live-days.ts'
import { todayKey } from '../nav/moves.ts'
import { plannerStore } from '../planner-store.ts'
import { catchUpGate, checkCaughtUp } from '../shared/catch-up-gate.ts'

/** A little after midnight, so that the clock has surely turned. */
const AFTER_MIDNIGHT_MS = 2000

export interface Repeats {
  /** Looks again, such as when a task has been written. */
  write(): void
  stop(): void
}

/** The days on which what repeats is written at once: none while other devices may know better. */
export const repeatFillDays = (): DayKey[] => (checkCaughtUp() ? liveDays(todayKey()) : [])

/** Days on which a task is being written wait: their lines must not move under the pen. */
export function startRepeats(isBeingWritten: (day: DayKey) => boolean): Repeats {
  function write(): void {
    const { data, status } = plannerStore.getState()
    if (status !== 'ready' || !daysFillThemselves(data)) return
    const days = repeatFillDays().filter((day) => !isBeingWritten(day))
    if (days.length) plannerStore.materialize(days, todayKey())
  }

  let midnight: ReturnType<typeof setTimeout>
  function waitForMidnight(): void {
    const next = new Date()
    next.setHours(24, 0, 0, AFTER_MIDNIGHT_MS)
    midnight = setTimeout(() => {
      write()
      waitForMidnight()
    }, next.getTime() - Date.now())
  }

  write()
  waitForMidnight()
  // After every other listener: the focus may close the gate for a pull.
  const onFocus = () => setTimeout(write)
  addEventListener('focus', onFocus)
  const stops = [
    onLiveDays(write),
    catchUpGate.onOpen(write),
    plannerStore.subscribe((now, before) => {
      const opened = now.dataOf !== before.dataOf || now.status !== before.status
      const changed = now.data.ext.rtask !== before.data.ext.rtask || now.data.prefs.ddays !== before.data.prefs.ddays
      const named = before.editingDDay !== null && now.editingDDay === null
      // After the change that brought it about has reached everybody.
      if (opened || changed || named) queueMicrotask(write)
    }),
  ]
  return {
    write,
    stop() {
      clearTimeout(midnight)
      removeEventListener('focus', onFocus)
      for (const stop of stops) stop()
    },
  }
}

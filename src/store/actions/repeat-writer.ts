// Writes the repeating tasks and D-days into today and the days on screen, whenever one of them may be due there.
import type { DayKey } from '../../core/records/types.ts'
import { sameItems } from '../../core/base/lists.ts'
import { daysFillThemselves } from '../../core/edits/opened-days.ts'
import { hasPageForRepeats } from '../../core/edits/repeats.ts'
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

/** What repeats, and the days that have a page for it: one may be brought back, or get another page, while it is on screen. */
function whatIsWritten(): unknown[] {
  const { data, dataOf, status, editingDDay, activeBook } = plannerStore.getState()
  const book = activeBook() ?? null
  const days = liveDays(todayKey()).filter((day) => hasPageForRepeats(data, book, day))
  return [dataOf, status, editingDDay, data.ext.rtask, data.prefs.ddays, ...days]
}

/** Days on which a task is being written wait: their lines must not move under the pen. */
export function startRepeats(isBeingWritten: (day: DayKey) => boolean): Repeats {
  let writtenBy: readonly unknown[] = []

  function write(): void {
    writtenBy = whatIsWritten()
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
    plannerStore.subscribe(() => {
      // After the change that brought it about has reached everybody.
      if (!sameItems(whatIsWritten(), writtenBy)) queueMicrotask(write)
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

// The mirror with what it tells of the whole planner. That reads every day, so the planner window's start does not wait for it.
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { weekStart } from '../device/week-start.ts'
import { todayKey } from '../nav/moves.ts'
import { bookStats } from '../summaries/stats.ts'
import { compositionView } from '../summaries/composition-view.ts'
import type { PlannerState } from '../types.ts'
import type { ShellMirror } from './mirror.ts'
import { sendMirror } from './send-mirror.ts'

/** Returns a function that stops it. */
export const publishMirror = () => sendMirror(mirrorCounts)

export function mirrorCounts({ data, blocked, activeBook }: PlannerState): Pick<ShellMirror, 'stats' | 'composition'> {
  const book = blocked === null ? activeBook() : undefined
  return {
    stats: bookStats(data, book ?? null),
    composition: book ? compositionView(data, book, todayKey(), weekStartNumber(weekStart())) : null,
  }
}

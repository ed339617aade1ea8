// The mirror with what it tells of the whole planner. That reads every day, so the planner window's start does not wait for it.
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { daysWithoutOccurrence } from '../../core/edits/repeats.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { weekStart } from '../device/week-start.ts'
import { todayKey } from '../nav/moves.ts'
import { bookStats } from '../summaries/stats.ts'
import { compositionView } from '../summaries/composition-view.ts'
import type { PlannerState } from '../types.ts'
import type { ShellMirror } from './mirror.ts'
import { sendMirror } from './send-mirror.ts'

/** Returns a function that stops it. */
export const publishMirror = () => sendMirror(mirrorCounts)

type Counts = Pick<ShellMirror, 'stats' | 'composition'>

let counted: { readonly of: readonly unknown[]; readonly counts: Counts } | undefined

/** Another page or another kind of page changes none of it: only what it rests on is looked at then. */
export function mirrorCounts({ data, blocked, activeBook }: PlannerState): Counts {
  const book = blocked === null ? activeBook() : undefined
  const of = [data, book, todayKey(), weekStart()]
  if (!counted || of.some((each, at) => each !== counted!.of[at])) counted = { of, counts: countAll(data, book) }
  return counted.counts
}

function countAll(data: PlannerData, book: BookEntry | undefined): Counts {
  const repeatsGone = daysWithoutOccurrence(data, todayKey())
  return {
    stats: { ...bookStats(data, book ?? null), ...(repeatsGone && { repeatsGone }) },
    composition: book ? compositionView(data, book, todayKey(), weekStartNumber(weekStart())) : null,
  }
}

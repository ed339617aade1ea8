// The goals, to-dos and habits on the monthly pages of the demo planners.
import { pad2 } from '../../base/text.ts'
import { daysInMonth, isoWeekdayOfKey } from '../../calendar/day-key.ts'
import { toIsoSeconds } from '../../calendar/local-dates.ts'
import { addMonthsToKey } from '../../calendar/months.ts'
import { applyMonthPlanPatch, monthNamespaceOf, type MonthPlanOp, monthPlanPatch } from '../../month-plan/plan.ts'
import type { SampleText } from '../sample-text.ts'
import type { Demo } from './demo.ts'

/**
 * Korean first, then English, then an optional mark that the item is ticked off.
 */
type Item = readonly [...SampleText, done?: 'done']

export interface DemoMonth {
  readonly goals: readonly Item[]
  readonly todos: readonly Item[]
  /**
   * Weekdays are ISO numbers, 1 for Monday to 7 for Sunday.
   */
  readonly habits: readonly (readonly [name: SampleText, pen: number, weekdays: readonly number[]])[]
  readonly memo: SampleText
}

export type DemoMonths = readonly [before: DemoMonth, present: DemoMonth]

/** The present month's habits are ticked up to yesterday. */
export function addDemoMonths(demo: Demo, [before, present]: DemoMonths, time: Date): void {
  const month = demo.last.slice(0, 7)
  // Stepping back from the first of the month avoids days that a shorter month lacks. The 31 sets
  // no limit, since the month's own length caps it.
  addDemoMonthPlan(demo, addMonthsToKey(`${month}-01`, -1).slice(0, 7), before, time, 31)
  // A last day ending in 15 gives 14, and on the first of a month the result is 0, so no habit is
  // ticked.
  addDemoMonthPlan(demo, month, present, time, Number(demo.last.slice(8)) - 1)
}

/**
 * `say` is taken off the demo here, so it has to work without `this`.
 */
function addDemoMonthPlan({ data, say }: Demo, month: string, words: DemoMonth, time: Date, upTo: number): void {
  // Items are numbered from 1. A done item yields two operations, its text and then its tick,
  // while others yield the text alone.
  const listed = (k: 'goal' | 'todo', items: readonly Item[]) =>
    items.flatMap(([korean, english, done], index): MonthPlanOp[] => [
      { k, i: index + 1, text: say([korean, english]) },
      ...(done ? [{ k: `${k}Done`, i: index + 1, on: true } as const] : []),
    ])
  const ops: MonthPlanOp[] = [
    ...listed('goal', words.goals),
    ...listed('todo', words.todos),
    ...words.habits.flatMap(([name, c, weekdays], index): MonthPlanOp[] => [
      { k: 'habitName', i: index + 1, text: say(name) },
      { k: 'habitColor', i: index + 1, c },
      ...daysOnWeekdays(month, weekdays, upTo).map((d) => ({ k: 'habitDay', i: index + 1, d, on: true }) as const),
    ]),
    { k: 'memo', text: say(words.memo) },
  ]
  // Each operation becomes a patch of its own, applied in list order with the same time. The month
  // must be a "YYYY-MM" key for the namespace to exist.
  for (const op of ops) applyMonthPlanPatch(data, monthNamespaceOf(month)!, monthPlanPatch(op, toIsoSeconds(time)))
}

function daysOnWeekdays(month: string, weekdays: readonly number[], upTo: number): number[] {
  // The smaller number wins: 31 asked of a thirty-day month gives 30, and 0 gives an empty list.
  const length = Math.min(daysInMonth(Number(month.slice(0, 4)), Number(month.slice(5))), upTo)
  return Array.from({ length }, (_, index) => index + 1).filter((date) =>
    weekdays.includes(isoWeekdayOfKey(`${month}-${pad2(date)}`)),
  )
}

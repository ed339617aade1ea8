// The plan beside a month's days: goals, habits, to-dos and a memo, and the edits of each. It is stored in a namespace of its
// own for every month.

import { isRecord } from '../base/json.ts'
import { cutAfter, cutCharacters, roundHalfAway } from '../base/text.ts'
import { daysInMonth } from '../calendar/day-key.ts'
import { extNamespace, extPatch, extRecord, extRemove, extSet, nullsRemoved, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, PlannerDraft } from '../records/types.ts'

export const MONTH_PLAN_LIMITS = {
  goals: 3,
  ddayRows: 4,
  habits: 3,
  todo: 4,
  memoMinLines: 3,
  goalChars: 40,
  todoChars: 40,
  habitChars: 12,
  memoChars: 120,
  memoLines: 3,
} as const

/** The rows that are stored. What several have written apart may be more than a month shows. */
export const HABIT_ROWS = 9

export interface PlanLine {
  readonly text: string
  readonly done: boolean
}

export interface Habit {
  /** 1 to 3. */
  readonly slot: number
  readonly name: string
  /** A colour index, 0 to 6. */
  readonly color: number
  /** Days of the month on which it was kept, in order. */
  readonly days: readonly number[]
}

export interface MonthPlan {
  readonly goals: readonly PlanLine[]
  readonly todo: readonly PlanLine[]
  readonly habits: readonly Habit[]
  readonly memo: string
  /** Nothing is written in it. */
  readonly empty: boolean
}

/** Slots count from 1. */
export type MonthPlanOp =
  | { readonly k: 'goal' | 'todo' | 'habitName'; readonly i: number; readonly text: string }
  | { readonly k: 'goalDone' | 'todoDone'; readonly i: number; readonly on: boolean }
  | { readonly k: 'habitDay'; readonly i: number; readonly d: number; readonly on: boolean }
  | { readonly k: 'habitColor'; readonly i: number; readonly c: number }
  | { readonly k: 'habitRemove'; readonly i: number }
  | { readonly k: 'memo'; readonly text: string }
  | { readonly k: 'copyHabits'; readonly from: readonly Pick<Habit, 'name' | 'color'>[] }

/** A box that a press ticks or clears. */
export type MonthPlanBox =
  | { readonly k: 'goalDone' | 'todoDone'; readonly i: number }
  | { readonly k: 'habitDay'; readonly i: number; readonly d: number }

export function isTicked({ goals, todo, habits }: MonthPlan, box: MonthPlanBox): boolean {
  if (box.k === 'habitDay') return habits.some(({ slot, days }) => slot === box.i && days.includes(box.d))
  return (box.k === 'goalDone' ? goals : todo)[box.i - 1]?.done === true
}

/** Records with the fields to write; null removes a field. */
export type MonthPlanPatch = Readonly<Record<string, ExtRecord>>

/** Year and month of "YYYY-MM"; null for any other text. */
function monthOf(month: string): [year: number, month: number] | null {
  return /^\d{4}-(?:0[1-9]|1[0-2])$/.test(month) ? [Number(month.slice(0, 4)), Number(month.slice(5))] : null
}

export function monthNamespaceOf(month: string): string | null {
  return monthOf(month) && `month-${month}`
}

export function monthPlanOf(data: HasExt, month: string): MonthPlan {
  const name = monthNamespaceOf(month)
  return parseMonthPlan(name ? extNamespace(data, name) : null, month)
}

const isKept = (habit: ExtRecord | null) =>
  !!habit && (!!habit.name || numbersTo(31).some((day) => planFlagOn(habit[`d${day}`])))

/** The rows of habits for which the month has no room, and those that are free. */
function habitRows(data: HasExt, namespace: string) {
  const [kept, free] = [true, false].map((is) =>
    numbersTo(HABIT_ROWS).filter((row) => isKept(extRecord(data, namespace, `h${row}`)) === is),
  ) as [number[], number[]]
  const isShown = (row: number) => row <= limits.habits
  return { hidden: kept.filter((row) => !isShown(row)), free: free.filter(isShown) }
}

/** By name. They show once a row is free. */
export function hiddenHabits(data: HasExt, month: string): readonly string[] {
  const namespace = monthNamespaceOf(month) ?? ''
  const { hidden, free } = habitRows(data, namespace)
  return free.length ? [] : hidden.map((row) => clampPlanText(extRecord(data, namespace, `h${row}`)?.name, Infinity))
}

export function canMoveUpHabits(data: HasExt, month: string): boolean {
  const { hidden, free } = habitRows(data, monthNamespaceOf(month) ?? '')
  return hidden.length > 0 && free.length > 0
}

/** Each goes into a free row with all its days. */
export function moveUpHabits(data: PlannerDraft, month: string): void {
  const namespace = monthNamespaceOf(month) ?? ''
  const { hidden, free } = habitRows(data, namespace)
  for (const [at, row] of hidden.slice(0, free.length).entries()) {
    extSet(data, namespace, `h${free[at]}`, { ...extRecord(data, namespace, `h${row}`) })
    extRemove(data, namespace, `h${row}`)
  }
}

export function planFlagOn(value: unknown): boolean {
  return value === 1 || value === true
}

/** One line has no breaks; several keep the first ones. */
export function clampPlanText(value: unknown, limit: number, lines = 1): string {
  if (typeof value !== 'string') return ''
  const text =
    lines === 1
      ? value.replace(/[\r\n]+/g, ' ')
      : value
          .split(/\r\n|\r|\n/)
          .slice(0, lines)
          .join('\n')
  return cutCharacters(text, limit)
}

const limits = MONTH_PLAN_LIMITS
const memoText = (value: unknown) => clampPlanText(value, limits.memoChars, limits.memoLines)
const numbersTo = (last: number) => Array.from({ length: last }, (_, at) => at + 1)

export function parseMonthPlan(records: unknown, month: string): MonthPlan {
  const record = (id: string): ExtRecord | null => {
    const found = isRecord(records) && Object.hasOwn(records, id) ? records[id] : null
    return isRecord(found) ? found : null
  }
  const lines = (id: string, count: number, limit: number): PlanLine[] => {
    const stored = record(id) ?? {}
    return numbersTo(count).map((i) => ({
      text: clampPlanText(stored[`t${i}`], limit),
      done: planFlagOn(stored[`x${i}`]),
    }))
  }
  const civil = monthOf(month)
  const lastDay = civil ? daysInMonth(...civil) : 31
  const habits = numbersTo(limits.habits).flatMap((slot): Habit[] => {
    const stored = record(`h${slot}`)
    if (!stored) return []
    const name = clampPlanText(stored.name, limits.habitChars)
    const days = numbersTo(lastDay).filter((day) => planFlagOn(stored[`d${day}`]))
    const { c } = stored
    const color = Number.isInteger(c) && (c as number) >= 0 && (c as number) <= 6 ? (c as number) : slot - 1
    return name || days.length ? [{ slot, name, color, days }] : []
  })
  const goals = lines('goals', limits.goals, limits.goalChars)
  const todo = lines('todo', limits.todo, limits.todoChars)
  // Two people who wrote apart may have more lines than it takes. They stay until somebody rubs them out.
  const memo = clampPlanText(record('memo')?.text, Infinity, Infinity)
  return { goals, todo, habits, memo, empty: !memo && !habits.length && ![...goals, ...todo].some(({ text }) => text) }
}

/** What an edit writes in place of the `before` of a memo; every record it touches is stamped with the time. */
export function monthPlanPatch(op: MonthPlanOp, now: string, before = ''): MonthPlanPatch {
  return Object.fromEntries(Object.entries(fieldsOf(op, before)).map(([id, fields]) => [id, { ...fields, t: now }]))
}

function fieldsOf(op: MonthPlanOp, before: string): Record<string, ExtRecord> {
  switch (op.k) {
    case 'goal':
      return { goals: lineFields(op.i, clampPlanText(op.text, limits.goalChars)) }
    case 'todo':
      return { todo: lineFields(op.i, clampPlanText(op.text, limits.todoChars)) }
    case 'goalDone':
      return { goals: { [`x${op.i}`]: op.on ? 1 : null } }
    case 'todoDone':
      return { todo: { [`x${op.i}`]: op.on ? 1 : null } }
    case 'habitName':
      return { [`h${op.i}`]: { name: clampPlanText(op.text, limits.habitChars) || null } }
    case 'habitDay':
      return { [`h${op.i}`]: { [`d${op.d}`]: op.on ? 1 : null } }
    case 'habitColor':
      return { [`h${op.i}`]: { c: habitColour(op.c) } }
    case 'habitRemove':
      return { [`h${op.i}`]: { name: null, c: null, ...Object.fromEntries(numbersTo(31).map((d) => [`d${d}`, null])) } }
    case 'memo':
      return { memo: { text: cutAfter(before, op.text, memoText) || null } }
    case 'copyHabits':
      return Object.fromEntries(
        op.from
          .slice(0, limits.habits)
          .map(({ name, color }, at) => [
            `h${at + 1}`,
            { name: clampPlanText(name, limits.habitChars) || null, c: habitColour(color) },
          ]),
      )
    default:
      return {}
  }
}

/** A line without text cannot be done. */
const lineFields = (i: number, text: string): ExtRecord =>
  text ? { [`t${i}`]: text } : { [`t${i}`]: null, [`x${i}`]: null }

const habitColour = (value: number) => Math.min(Math.max(Math.trunc(value) || 0, 0), 6)

/** Whether anything was written: a record is only made for more than its time stamp. */
export function applyMonthPlanPatch(data: PlannerDraft, namespace: string, patch: MonthPlanPatch): boolean {
  const written = Object.entries(patch).map(([id, fields]) => {
    const known = extRecord(data, namespace, id) !== null
    const kept = Object.entries(fields).filter(([, value]) => value !== null)
    if (known) extPatch(data, namespace, id, nullsRemoved(fields))
    else if (kept.length > 1) extSet(data, namespace, id, Object.fromEntries(kept))
    return known || kept.length > 1
  })
  return written.includes(true)
}

// Where the parts of the plan stand on the page

/** Places of the column's parts in page units; `k` scales them. */
export function monthPlanLayout(k = 1, x = 1478, y = 52, w = 480, bottom = 1218) {
  const at = (value: number) => roundHalfAway(value * 1000) / 1000
  const label = (top: number, colour: string) => ({
    baseline: at(top + 28 * k),
    size: at(15 * k),
    tape: { x: at(x - 2), y: at(top + 6 * k), height: at(34 * k), colour },
  })
  const lines = (top: number, pitch: number, count: number, left: number, size: number) => ({
    mode: 'sit' as const,
    top: at(top),
    pitch: at(pitch * k),
    count,
    left: at(left),
    width: at(w - (left - x)),
    size: at(size * k),
  })
  const goalsTop = y + 58 * k
  const ddayLabel = goalsTop + (58 * limits.goals + 28) * k
  const ddayTop = ddayLabel + 52 * k
  const habitLabel = ddayTop + (40 * limits.ddayRows + 24) * k
  const dayNumbers = habitLabel + 56 * k
  const habitTop = dayNumbers + 12 * k
  const todoLabel = habitTop + (40 * limits.habits + 20) * k
  const todoTop = todoLabel + 56 * k
  const memoLabel = todoTop + (46 * limits.todo + 20) * k
  const memoTop = memoLabel + 50 * k
  const memoLines = Math.max(limits.memoMinLines, Math.floor((bottom - memoTop + 1) / (50 * k)))
  const step = (w - 96 * k - 4) / 31
  return {
    x,
    w,
    k,
    goals: {
      label: label(y, 'tint'),
      slots: lines(goalsTop, 58, limits.goals, x + 50 * k, 32),
      box: { x: at(x + 10), size: at(24 * k) },
    },
    ddays: {
      label: label(ddayLabel, 'yellow'),
      rows: { top: at(ddayTop), pitch: at(40 * k), count: limits.ddayRows },
      date: { x: at(x + 36 * k), size: at(15 * k) },
      title: { x: at(x + 100 * k), size: at(28 * k) },
    },
    habits: {
      label: label(habitLabel, 'mint'),
      numbers: { baseline: at(dayNumbers), size: at(11 * k), days: [1, 5, 10, 15, 20, 25, 30] },
      rows: { top: at(habitTop), pitch: at(40 * k), count: limits.habits },
      name: { x: at(x + 4), width: at(96 * k), size: at(24 * k) },
      dots: {
        x0: at(x + 96 * k),
        step: at(step),
        radius: at(0.36 * step),
        emptyRadius: at(0.3 * step),
        todayRadius: at(0.5 * step),
      },
    },
    todo: {
      label: label(todoLabel, 'sky'),
      slots: { ...lines(todoTop, 46, limits.todo, x + 44 * k, 28), dotted: true },
      box: { x: at(x + 10), size: at(20 * k) },
    },
    memo: { label: label(memoLabel, 'lavender'), slots: lines(memoTop, 50, memoLines, x + 6, 28) },
    bottom: at(memoTop + memoLines * 50 * k),
  }
}

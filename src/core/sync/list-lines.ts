// The short lines that have a fixed place in their record: a month's goals, to-dos and habits, and the rows of a ledger. When two people
// begin in the same free one, no merge can keep both there: one of them goes on in the next.
import { LEDGER_ROWS } from '../inserts/kinds.ts'
import { SHEET_ROWS } from '../ledger/rows.ts'
import { HABIT_ROWS, MONTH_PLAN_LIMITS } from '../month-plan/plan.ts'

export interface ListLine {
  readonly list: 'goal' | 'todo' | 'habit' | 'ledger'
  /** The record that holds a ledger's rows. */
  readonly page?: string
  readonly at: number
}

/** A text in such a line, by record and field. */
interface Cell {
  readonly item: string
  readonly field: string
  /** A kind or a pen alone makes no line. */
  readonly isText: boolean
}

const LEDGER_COLUMNS = ['li', 'lc', 'la', 'lk', 'lp']
/** Its name, its colour and the days on which it was kept. */
const HABIT_FIELDS = ['name', 'c', ...Array.from({ length: 31 }, (_, day) => `d${day + 1}`)]

export function listLineOf(ns: string, item: string, field: string): ListLine | null {
  if (ns.startsWith('ins-')) {
    const at = Number(/^l[ickap](\d+)$/.exec(field)?.[1] ?? LEDGER_ROWS)
    return at < LEDGER_ROWS ? { list: 'ledger', page: item, at } : null
  }
  if (!ns.startsWith('month-')) return null
  const [, habit] = (HABIT_FIELDS.includes(field) && /^h(\d)$/.exec(item)) || []
  if (habit) return { list: 'habit', at: Number(habit) }
  const [, line] = /^[tx](\d)$/.exec(field) ?? []
  return line && (item === 'goals' || item === 'todo')
    ? { list: item === 'goals' ? 'goal' : 'todo', at: Number(line) }
    : null
}

/** The list that has a line in such an item, or several. */
export function listOfItem(ns: string, item: string): Omit<ListLine, 'at'> | null {
  const line = ['li0', 't1', 'name'].map((field) => listLineOf(ns, item, field)).find(Boolean)
  return line ? { list: line.list, ...(line.page !== undefined && { page: line.page }) } : null
}

export function cellsOf({ list, page = '', at }: ListLine): Cell[] {
  if (list === 'ledger') return LEDGER_COLUMNS.map((column, i) => ({ item: page, field: column + at, isText: i < 3 }))
  if (list === 'habit') return HABIT_FIELDS.map((field, i) => ({ item: `h${at}`, field, isText: i === 0 }))
  const item = list === 'goal' ? 'goals' : 'todo'
  return [
    { item, field: `t${at}`, isText: true },
    { item, field: `x${at}`, isText: false },
  ]
}

/** Whether a person writes there, be it an amount. */
export function isWrittenCell(ns: string, item: string, field: string): boolean {
  const line = listLineOf(ns, item, field)
  return !!line && cellsOf(line).some((cell) => cell.field === field && cell.isText)
}

export const cellText = (value: unknown): string => (typeof value === 'string' ? value : '')

export function placesOf({ list }: Pick<ListLine, 'list'>): number[] {
  const { goals: goal, todo } = MONTH_PLAN_LIMITS
  const [first, count] = list === 'ledger' ? [0, LEDGER_ROWS] : [1, { goal, todo, habit: HABIT_ROWS }[list]]
  return Array.from({ length: count }, (_, at) => first + at)
}

/**
 * Whether a person can write there. What finds no room on a ledger's sheet counts, and waits behind its rows until one is free. So does a habit with
 * the days on which it was kept.
 */
export const isShownPlace = ({ list }: Pick<ListLine, 'list'>, at: number): boolean =>
  list === 'ledger' ? at < SHEET_ROWS : list !== 'habit' || at <= MONTH_PLAN_LIMITS.habits

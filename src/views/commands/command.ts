// The form of a row in the table of commands.
import { isDayKey } from '../../core/calendar/day-key.ts'
import type { CommandPayload, CommandResult } from '../../ui/commands.ts'

type Answer = CommandResult | void
type Check<Value> = (value: unknown) => value is Value
type Checked<Checks> = { [Name in keyof Checks]: Checks[Name] extends Check<infer Value> ? Value : never }

export interface Command {
  /** Refused while the open planner can't be read or changed. */
  readonly needsPlanner: boolean
  /** Null for a payload that does not fit. */
  readonly start: (payload: CommandPayload) => (() => Answer | Promise<Answer>) | null
}

/** A command with a check for each member that its payload must have; `run` looks at further members itself. */
export function command<const Checks extends Readonly<Record<string, Check<never> | Check<unknown>>>>(
  checks: Checks,
  run: (payload: CommandPayload & Checked<Checks>) => Answer | Promise<Answer>,
  options: { readonly needsPlanner?: boolean } = {},
): Command {
  return {
    needsPlanner: options.needsPlanner ?? true,
    start: (payload) => {
      const fits = Object.entries(checks).every(([name, check]) => (check as Check<unknown>)(payload[name]))
      return fits ? () => run(payload as CommandPayload & Checked<Checks>) : null
    },
  }
}

/** Commands that only move or show something work without a readable planner. */
export const free = { needsPlanner: false } as const

export const text = (value: unknown): value is string => typeof value === 'string'
export const number = (value: unknown): value is number => Number.isFinite(value)
export const flag = (value: unknown): value is boolean => typeof value === 'boolean'
export const day = (value: unknown): value is string => isDayKey(value)
export const optional =
  <Value>(check: Check<Value>): Check<Value | undefined> =>
  (value): value is Value | undefined =>
    value === undefined || check(value)
export const nullOr =
  <Value>(check: Check<Value>): Check<Value | null> =>
  (value): value is Value | null =>
    value === null || check(value)
export const oneOf =
  <const Values extends readonly unknown[]>(...values: Values): Check<Values[number]> =>
  (value): value is Values[number] =>
    values.includes(value)

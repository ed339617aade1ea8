// Small tests for what comes from another window: arguments of bridge calls and payloads of commands. They look at the form only;
// whether a planner exists is the matter of whoever serves the call.
import { isRecord, type PlainRecord } from '../core/base/json.ts'
import { isDayKey } from '../core/calendar/day-key.ts'
import type { DayKey } from '../core/records/types.ts'

export type Check<Value = unknown> = (value: unknown) => value is Value

export const text: Check<string> = (value) => typeof value === 'string'
export const flag: Check<boolean> = (value) => typeof value === 'boolean'
export const finite: Check<number> = (value): value is number => Number.isFinite(value)
export const day: Check<DayKey> = (value): value is DayKey => isDayKey(value)

export const matching =
  (form: RegExp): Check<string> =>
  (value): value is string =>
    text(value) && form.test(value)

export const uuid = matching(/^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i)
export const backupName = matching(/^(\d{4}-\d{2}-\d{2}(_\d{6})?|deleted\/\d{4}-\d{2}-\d{2}_\d{6}(-\d{1,2})?)$/)
export const pictureId = matching(/^[0-9a-f]{32}$/)

export const textUpTo =
  (most: number): Check<string> =>
  (value): value is string =>
    text(value) && value.length <= most

export const between =
  (least: number, most: number): Check<number> =>
  (value): value is number =>
    finite(value) && value >= least && value <= most

export const wholeBetween =
  (least: number, most: number): Check<number> =>
  (value): value is number =>
    Number.isInteger(value) && between(least, most)(value)

export const oneOf =
  <const Values extends readonly unknown[]>(...values: Values): Check<Values[number]> =>
  (value): value is Values[number] =>
    values.includes(value)

export const nullOr =
  <Value>(check: Check<Value>): Check<Value | null> =>
  (value): value is Value | null =>
    value === null || check(value)

export const optional =
  <Value>(check: Check<Value>): Check<Value | undefined> =>
  (value): value is Value | undefined =>
    value === undefined || check(value)

/** For arguments: one that was left out may arrive as null. */
export const maybe = <Value>(check: Check<Value>) => optional(nullOr(check))

export const list =
  <Value>(check: Check<Value>, most = Infinity): Check<readonly Value[]> =>
  (value): value is readonly Value[] =>
    Array.isArray(value) && value.length <= most && value.every(check)

/** A plain record; the named fields have to pass, others are left to the service. */
export const record =
  (fields: Readonly<Record<string, Check>> = {}): Check<PlainRecord> =>
  (value): value is PlainRecord =>
    isRecord(value) && Object.entries(fields).every(([key, check]) => check(value[key]))

/** A record that takes at most so many characters as JSON. */
export const recordUpTo =
  (most: number): Check<PlainRecord> =>
  (value): value is PlainRecord =>
    isRecord(value) && JSON.stringify(value).length <= most

/** A record of one of several forms, of which the field `tag` tells. */
export const tagged =
  <Form extends string>(tag: string, forms: Readonly<Record<Form, Readonly<Record<string, Check>>>>): Check =>
  (value): value is unknown =>
    isRecord(value) && text(value[tag]) && Object.hasOwn(forms, value[tag]) && record(forms[value[tag] as Form])(value)

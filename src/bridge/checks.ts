// Small tests for the arguments of bridge calls. They look at the form only; whether a planner exists is the service's matter.

export type Check = (value: unknown) => boolean

const uuidForm = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i
const backupForm = /^\d{4}-\d{2}-\d{2}(_\d{6})?$/

export const uuid: Check = (value) => typeof value === 'string' && uuidForm.test(value)
export const backupName: Check = (value) => typeof value === 'string' && backupForm.test(value)
export const pictureId: Check = (value) => typeof value === 'string' && /^[0-9a-f]{32}$/.test(value)
export const flag: Check = (value) => typeof value === 'boolean'
export const finite: Check = (value) => typeof value === 'number' && Number.isFinite(value)

export const between =
  (least: number, most: number): Check =>
  (value) =>
    finite(value) && (value as number) >= least && (value as number) <= most

export const wholeBetween =
  (least: number, most: number): Check =>
  (value) =>
    Number.isInteger(value) && between(least, most)(value)

export const oneOf =
  (...words: readonly unknown[]): Check =>
  (value) =>
    words.includes(value)

/** A text of at most so many characters. */
export const text =
  (most: number): Check =>
  (value) =>
    typeof value === 'string' && value.length <= most

export const matching =
  (form: RegExp): Check =>
  (value) =>
    typeof value === 'string' && form.test(value)

export const nullOr =
  (check: Check): Check =>
  (value) =>
    value === null || check(value)

export const optional =
  (check: Check): Check =>
  (value) =>
    value === undefined || value === null || check(value)

export const list =
  (check: Check, most: number): Check =>
  (value) =>
    Array.isArray(value) && value.length <= most && value.every(check)

/** A plain record; the named fields have to pass, others are left to the service. */
export const record =
  (fields: Readonly<Record<string, Check>> = {}): Check =>
  (value) =>
    typeof value === 'object' &&
    value !== null &&
    !Array.isArray(value) &&
    Object.entries(fields).every(([key, check]) => check((value as Record<string, unknown>)[key]))

/** A record that takes at most so many characters as JSON. */
export const recordUpTo =
  (most: number): Check =>
  (value) =>
    record()(value) && JSON.stringify(value).length <= most

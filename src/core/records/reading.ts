// How stored records are read: what is missing gets its empty value, what has the wrong type names its place.
// Everything read here is untrusted; what comes out can always be written and read again.

import { isRecord, type PlainRecord } from '../base/json.ts'
import { isUuid } from '../base/ids.ts'

/** A stored text that is no valid file. The message begins with the path of the bad field: "days.2026-03-01.tasks[2].id". */
export class DecodeError extends Error {
  readonly path: string
  readonly problem: string

  constructor(path: string, problem: string) {
    super(`${path.replace(/^\./, '') || 'file'}: ${problem}`)
    this.name = 'DecodeError'
    this.path = path
    this.problem = problem
  }
}

/** The same failure seen from further out. Steps are added on the way up, so that reading good data costs nothing. */
export function within(step: string, error: unknown): unknown {
  return error instanceof DecodeError ? new DecodeError(step + error.path, error.problem) : error
}

/** The deepest nesting of free values; deeper ones could not be saved again. */
const MAX_DEPTH = 200

/** Parses a file's text and decodes it. */
export function parseFile<T>(text: string, decode: (record: PlainRecord) => T): T {
  let value: unknown
  try {
    value = JSON.parse(text.charCodeAt(0) === 0xfeff ? text.slice(1) : text)
  } catch (error) {
    throw new DecodeError('', `not JSON (${(error as Error).message})`)
  }
  return decode(readRecord(value))
}

/** Adds a path in front of whatever the reading finds wrong. */
export function readAt<T>(path: string, read: () => T): T {
  try {
    return read()
  } catch (error) {
    throw within(path, error)
  }
}

export function readRecord(value: unknown): PlainRecord {
  if (!isRecord(value)) throw new DecodeError('', value === undefined ? 'missing' : 'not a record')
  return value
}

export function readId(record: PlainRecord, name = 'id'): string {
  const value = record[name]
  if (value === undefined) throw new DecodeError(`.${name}`, 'missing')
  if (typeof value !== 'string' || !value) throw new DecodeError(`.${name}`, 'not an id')
  return tidyId(value)
}

/** UUIDs are kept in upper case; older files may hold other ids. */
export function tidyId(id: string): string {
  return isUuid(id) ? id.toUpperCase() : id
}

export function readText(record: PlainRecord, name: string): string {
  const value = record[name]
  if (typeof value === 'string') return value
  if (value === undefined) return ''
  throw new DecodeError(`.${name}`, 'not a text')
}

export function readWhole(record: PlainRecord, name: string, missing = 0): number {
  const value = record[name]
  if (isWhole(value)) return value || 0
  if (value === undefined) return missing
  throw new DecodeError(`.${name}`, 'not a whole number')
}

export function readFlag(record: PlainRecord, name: string, missing = false): boolean {
  const value = record[name]
  if (typeof value === 'boolean') return value
  if (value === undefined) return missing
  throw new DecodeError(`.${name}`, 'not true or false')
}

/** The stored list itself when nothing in it had to change: those of ten years are not copied. */
export function readList<T>(record: PlainRecord, name: string, read: (value: unknown) => T): T[] {
  const value = record[name]
  if (value === undefined) return []
  if (!Array.isArray(value)) throw new DecodeError(`.${name}`, 'not a list')
  let result: unknown[] = value
  let i = 0
  try {
    for (; i < value.length; i++) {
      const item = read(value[i])
      if (item === value[i]) continue
      if (result === value) result = value.slice()
      result[i] = item
    }
  } catch (error) {
    throw within(`.${name}[${i}]`, error)
  }
  return result as T[]
}

/** Records under free keys. The name "__proto__" is dropped wherever it stands. */
export function readTable<T>(record: PlainRecord, name: string, read: (value: unknown) => T): Record<string, T> {
  const value = record[name]
  if (value === undefined) return {}
  if (!isRecord(value)) throw new DecodeError(`.${name}`, 'not a record')
  const result: Record<string, T> = {}
  let key = ''
  try {
    for (key of Object.keys(value)) if (key !== '__proto__') result[key] = read(value[key])
  } catch (error) {
    throw within(`.${name}.${key}`, error)
  }
  return result
}

export function readTexts(record: PlainRecord, name: string): string[] {
  return readList(record, name, (value) => {
    if (typeof value !== 'string') throw new DecodeError('', 'not a text')
    return value
  })
}

export function isWhole(value: unknown): value is number {
  return typeof value === 'number' && Number.isSafeInteger(value)
}

export function isText(value: unknown): value is string {
  return typeof value === 'string'
}

export function isFlag(value: unknown): value is boolean {
  return typeof value === 'boolean'
}

/** Copies the optional members of the right type; all others are dropped. */
export function readOptional(
  record: PlainRecord,
  checks: ReadonlyMap<string, (value: unknown) => boolean>,
  into: object,
): void {
  for (const name in record) {
    const check = checks.get(name)
    if (check?.(record[name])) (into as Record<string, unknown>)[name] = record[name]
  }
}

/**
 * A value whose members are not known here, fit to be kept: numbers beyond JSON become null, "__proto__" is dropped. The
 * value itself comes back when it was fit already.
 */
export function readFree(value: unknown, depth = 0): unknown {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null
  if (typeof value !== 'object' || value === null) return value
  if (depth >= MAX_DEPTH) throw new DecodeError('', 'nested too deeply')
  if (Array.isArray(value)) {
    for (let i = 0; i < value.length; i++) {
      const fit = readFree(value[i], depth + 1)
      if (fit !== value[i]) value[i] = fit
    }
    return value
  }
  const record = value as Record<string, unknown>
  for (const key in record) {
    if (key === '__proto__') delete record[key]
    else {
      const fit = readFree(record[key], depth + 1)
      if (fit !== record[key]) record[key] = fit
    }
  }
  return record
}

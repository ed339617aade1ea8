// JSON values and their one canonical text: compact, object keys in code-unit order, absent members left out.

export type PlainRecord = Readonly<Record<string, unknown>>

/** What a text holds; null when there is none, or it is no JSON. */
export function jsonOrNull(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return null
  }
}

export function isRecord(value: unknown): value is PlainRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/**
 * The same value always gives the same text, on every device. Numbers that JSON cannot hold become null, and the name
 * "__proto__" is never written.
 */
export function canonicalJson(value: unknown): string {
  return value === undefined ? 'null' : write(value)
}

/** The text is joined by hand: keys that look like whole numbers come first in every object, however it was built. */
function write(value: unknown): string {
  switch (typeof value) {
    case 'string':
      return JSON.stringify(value)
    case 'number':
      return Number.isFinite(value) ? String(value) : 'null'
    case 'boolean':
      return value ? 'true' : 'false'
    case 'object':
      break
    default:
      return 'null'
  }
  if (value === null) return 'null'
  if (Array.isArray(value)) {
    // Lists of plain values read the same either way, and this is much the faster one.
    if (!value.some((item) => typeof item === 'object' && item !== null)) return JSON.stringify(value)
    let text = '['
    for (let i = 0; i < value.length; i++) text += i ? ',' + write(value[i]) : write(value[i])
    return text + ']'
  }
  const record = value as Record<string, unknown>
  let text = ''
  for (const key of Object.keys(record).sort()) {
    const member = record[key]
    if (member === undefined || typeof member === 'function' || key === '__proto__') continue
    text += (text ? ',' : '') + JSON.stringify(key) + ':' + write(member)
  }
  return '{' + text + '}'
}

/** The UTF-8 length of the canonical text; an absent value counts as an empty object. */
export function canonicalByteLength(value: unknown): number {
  return value === undefined ? 2 : utf8Length(canonicalJson(value))
}

export function utf8Length(text: string): number {
  let bytes = text.length
  for (let i = 0; i < text.length; i++) {
    const unit = text.charCodeAt(i)
    if (unit < 0x80) continue
    // Half of a pair counts two, so that the whole character counts four.
    bytes += unit < 0x800 || isHalfOfPair(text, i, unit) ? 1 : 2
  }
  return bytes
}

function isHalfOfPair(text: string, index: number, unit: number): boolean {
  if (unit >= 0xd800 && unit < 0xdc00) return isLow(text.charCodeAt(index + 1))
  if (isLow(unit)) {
    const before = text.charCodeAt(index - 1)
    return before >= 0xd800 && before < 0xdc00
  }
  return false
}

function isLow(unit: number): boolean {
  return unit >= 0xdc00 && unit < 0xe000
}

/** A copy that shares nothing with the value. Absent members and the name "__proto__" are left out. */
export function deepCopy<T>(value: T): T {
  return copy(value) as T
}

function copy(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(copy)
  const result: Record<string, unknown> = {}
  for (const [key, member] of Object.entries(value))
    if (member !== undefined && key !== '__proto__') result[key] = copy(member)
  return result
}

/** What is no list counts as an empty one. */
export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

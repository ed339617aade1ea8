// Ids. What a person makes gets a random one; what follows from something else gets a name-based one, so that every
// device derives the same id. All are written in upper case.

import { hex, sha1, sha256Hex, utf8Bytes } from './digest.ts'

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i

export function isUuid(value: unknown): value is string {
  return typeof value === 'string' && value.length === 36 && UUID.test(value)
}

/** The one thing in the rules that is not derived from their arguments; rules get such ids handed in. */
export function randomUuid(): string {
  const { crypto } = globalThis as unknown as { crypto: { getRandomValues(bytes: Uint8Array): Uint8Array } }
  return uuidOf(crypto.getRandomValues(new Uint8Array(16)), 4)
}

/** The name-based UUID (version 5). Fails when the namespace is no UUID. */
export function uuidV5(namespace: string, name: string): string {
  if (!isUuid(namespace)) throw new Error(`not a UUID: ${namespace}`)
  const digits = namespace.replaceAll('-', '')
  const text = utf8Bytes(name)
  const bytes = new Uint8Array(16 + text.length)
  for (let i = 0; i < 16; i++) bytes[i] = parseInt(digits.slice(i * 2, i * 2 + 2), 16)
  bytes.set(text, 16)
  return uuidOf(sha1(bytes).subarray(0, 16), 5)
}

/** Sixteen bytes as a UUID of that version; the bytes are changed. */
export function uuidOf(bytes: Uint8Array, version: number): string {
  bytes[6] = (bytes[6]! & 0x0f) | (version << 4)
  bytes[8] = (bytes[8]! & 0x3f) | 0x80
  return hex(bytes)
    .toUpperCase()
    .replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** The copy of a task that was carried on to a later day. */
export function carryTaskId(taskId: string): string {
  return uuidV5(taskId, 'carry')
}

/** A task that cannot keep its id on the day to which its page is moved. */
export function movedTaskId(taskId: string, day: string): string {
  return uuidV5(taskId, `moved/${day}`)
}

/** What a repeating task writes on one day. */
export function occurrenceTaskId(ruleId: string, day: string): string {
  return uuidV5(ruleId, `occ/${day}`)
}

/** A day's copy of a saved D-day. */
export function ddayCopyId(savedId: string, day: string): string {
  return uuidV5(savedId, `dday/${day}`)
}

/** The memo pad that a task was moved to. */
export function taskPadId(taskId: string): string {
  return uuidV5(taskId, 'pad')
}

/** The task made from one line of a memo pad; another text of the pad makes other tasks. */
export function padLineTaskId(padId: string, day: string, text: string, line: number): string {
  return uuidV5(padId, `task/${day}/${sha256Hex(text).slice(0, 16)}/${line}`)
}

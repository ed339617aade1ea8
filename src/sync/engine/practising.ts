// While a person types the digits of a new device, its workers open a made-up record again and again: the browser then has fast code
// ready for what they do, and the group's first hundreds of records take a part of the time.
import { type RecordKeys, ridOf, sealBody } from './records.ts'
import { KEY_BYTES } from './sealing.ts'
import type { RecordText } from './tasks.ts'

const ROUNDS = 400
/** A slow device has better things to do. */
const MOST_MS = 500

const STAMP = '1'.repeat(32)
/** Hangul among them, as most planners have it. */
const WORDS = '\uc0b0\ucc45 walk'
const fieldsOf = (values: object) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, [value, STAMP]]))

export function practise(open: (keys: RecordKeys, sealed: RecordText) => unknown): void {
  const end = performance.now() + MOST_MS
  const keys = { bodies: new Uint8Array(KEY_BYTES), ids: new Uint8Array(KEY_BYTES) }
  const id = (at: number) => `00000000-0000-4000-8000-00000000000${at}`
  const places = Array.from({ length: 8 }, (_, at) => at)
  const tasks = places.map((row) => [id(row), { a: STAMP, f: fieldsOf({ text: WORDS, mark: 1, cat: 2, row }) }])
  const hours = Object.fromEntries(places.map((at) => [`s0${at}`, places.slice(2)]))
  const f = fieldsOf({ ...hours, m0: WORDS, comment: WORDS })
  const k = `d/${id(0)}/2025-01-01`
  const rid = ridOf(keys.ids, k)
  const sealed = sealBody(keys.bodies, rid, { v: 1, k, s: { f, c: { tasks: Object.fromEntries(tasks) } } })
  for (let round = 0; round < ROUNDS && performance.now() < end; round++) open(keys, [rid, sealed])
}

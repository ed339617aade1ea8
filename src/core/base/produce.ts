// Edits of immutable records. An edit gets a working copy that it may change like any object; the result is a new record that
// shares everything that stayed the same with the old one, and is the old one itself when nothing changed.
//
//   const next = produce(data, (draft) => { draft.days[day].comment = 'rain' })
//
// It is our own because the libraries for this count a change that was taken back as an edit, which would leave empty undo steps.
// Records are plain objects and lists of plain values, as in the planner's files.
import { copyTable, noteWritten, withOpenKeys } from './tables.ts'

/** A record as an edit sees it: everything in it may be changed. */
export type Draft<T> = T extends (...args: never[]) => unknown
  ? T
  : T extends object
    ? { -readonly [K in keyof T]: Draft<T[K]> }
    : T

/** The record after the edit. */
export function produce<T extends object>(record: T, edit: (draft: Draft<T>) => unknown): T {
  return produceWith(record, edit).record
}

/** The record after the edit, and what the edit answered. */
export function produceWith<T extends object, R>(record: T, edit: (draft: Draft<T>) => R): { record: T; result: R } {
  const run: Run = { open: true, drafts: 0, done: new WeakSet() }
  const root = startDraft(record, run, false)
  try {
    const result = edit(root as Draft<T>)
    return { record: settle(root, run) as T, result: settle(result, run) as R }
  } finally {
    run.open = false
  }
}

/**
 * A working copy as it stands now, as an immutable record; the very record it was made from while it is unchanged. Rules that keep
 * what they computed for a record ask with this, so that a half-done edit never ends up in what they keep. A new record that was put
 * into the working copy is from then on changed only through the working copy.
 */
export function settled<T>(value: T): T {
  const draft = draftOf(value)
  return draft ? (settle(value, draft.run) as T) : value
}

/** What a working copy was made from; any other value as it is. */
export function beforeEdit<T>(value: T): T {
  return (draftOf(value)?.base ?? value) as T
}

/** Keeps what was computed for a record with that record. A working copy is looked at as it stands now. */
export function remembered<Key extends object, Result>(
  compute: (record: Key) => Result,
): ((record: Key) => Result) & { /** For what is known already. */ know(record: Key, value: Result): void } {
  const results = new WeakMap<Key, { value: Result }>()
  const look = (record: Key) => {
    const key = settled(record)
    let known = results.get(key)
    if (!known) results.set(key, (known = { value: compute(key) }))
    return known.value
  }
  return Object.assign(look, { know: (record: Key, value: Result) => void results.set(record, { value }) })
}

/** One `produce` call. */
interface Run {
  open: boolean
  /** Working copies handed out; while only the root was, new values cannot hold any. */
  drafts: number
  /** Records that came out of working copies of stored ones: nothing in them is open to change any more. */
  readonly done: WeakSet<object>
}

type Bag = Record<PropertyKey, unknown>

const drafts = new WeakMap<object, DraftHandler>()

function draftOf(value: unknown): DraftHandler | undefined {
  return typeof value === 'object' && value !== null ? drafts.get(value) : undefined
}

function startDraft(record: object, run: Run, isNew: boolean): object {
  const handler = new DraftHandler(record as Bag, run, isNew)
  const proxy = new Proxy<object>(Array.isArray(record) ? [] : {}, handler)
  drafts.set(proxy, handler)
  run.drafts++
  return proxy
}

class DraftHandler implements ProxyHandler<object> {
  readonly base: Bag
  readonly run: Run
  /** Made from a value that the edit itself put there; it may hold working copies anywhere. */
  readonly isNew: boolean
  /** Made by the first write. */
  copy: Bag | null = null
  /** The copy was given out as a snapshot: the next write makes another. */
  shared = false
  /** Members that were written, of an object; lists are compared whole. */
  readonly written = new Set<PropertyKey>()
  /** Working copies of members, with the value each was made from. */
  readonly members = new Map<PropertyKey, { value: object; draft: object }>()

  constructor(base: Bag, run: Run, isNew: boolean) {
    this.base = base
    this.run = run
    this.isNew = isNew
  }

  get now(): Bag {
    return this.copy ?? this.base
  }

  writable(): Bag {
    if (!this.run.open) throw new Error('A working copy was changed after its edit had ended')
    return this.ownCopy()
  }

  /** For a member to come or go. */
  openCopy(): Bag {
    return (this.copy = withOpenKeys(this.writable()))
  }

  ownCopy(): Bag {
    if (!this.copy || this.shared) this.copy = shallowCopy(this.now)
    this.shared = false
    return this.copy
  }

  get(_target: object, key: PropertyKey): unknown {
    const source = this.now
    const value = source[key]
    if (typeof value !== 'object' || value === null || drafts.has(value) || !Object.hasOwn(source, key)) return value
    const known = this.members.get(key)
    if (known?.value === value) return known.draft
    const draft = startDraft(value, this.run, this.isNew || this.written.has(key))
    this.members.set(key, { value, draft })
    return draft
  }

  set(_target: object, key: PropertyKey, value: unknown): boolean {
    const known = this.members.get(key)
    // Writing back what was read is no change: `day.tasks = day.tasks`.
    if (known && known.draft === value && this.now[key] === known.value) return true
    if (Object.is(this.now[key], value) && Object.hasOwn(this.now, key) && !known) return true
    const copy = Object.hasOwn(this.now, key) && key !== '__proto__' ? this.writable() : this.openCopy()
    if (key === '__proto__')
      Object.defineProperty(copy, key, { value, writable: true, enumerable: true, configurable: true })
    else copy[key] = value
    this.members.delete(key)
    this.written.add(key)
    return true
  }

  deleteProperty(_target: object, key: PropertyKey): boolean {
    if (!Object.hasOwn(this.now, key)) return true
    delete this.openCopy()[key]
    this.members.delete(key)
    this.written.add(key)
    return true
  }

  has(_target: object, key: PropertyKey): boolean {
    return key in this.now
  }

  ownKeys(): (string | symbol)[] {
    return Reflect.ownKeys(this.now)
  }

  getOwnPropertyDescriptor(target: object, key: PropertyKey): PropertyDescriptor | undefined {
    if (!Object.hasOwn(this.now, key)) return undefined
    const isLength = Array.isArray(target) && key === 'length'
    return { value: this.get(target, key), writable: true, enumerable: !isLength, configurable: !isLength }
  }

  defineProperty(target: object, key: PropertyKey, descriptor: PropertyDescriptor): boolean {
    return 'value' in descriptor && this.set(target, key, descriptor.value)
  }

  /** The record as it stands; the old one when all members came out the same. */
  outcome(): Bag {
    for (const [key, { value, draft }] of this.members) {
      if (this.now[key] !== value) continue
      const member = drafts.get(draft)!.outcome()
      if (member === value) continue
      this.ownCopy()[key] = member
      this.written.add(key)
      // Whoever still holds the working copy of the member goes on with it.
      this.members.set(key, { value: member, draft })
    }
    const { copy } = this
    if (!copy) return this.base
    const keys = Array.isArray(copy) ? Object.keys(copy) : this.written
    for (const key of keys) {
      const value = copy[key]
      if (value === this.base[key]) continue
      const plain = settle(value, this.run)
      if (plain === value) continue
      this.ownCopy()[key] = plain
      if (draftOf(value)) this.members.set(key, { value: plain as object, draft: value as object })
    }
    if (this.sameAsBase()) return this.base
    this.shared = true
    if (!this.isNew) {
      this.run.done.add(this.copy!)
      noteWritten(this.copy!, this.base, this.written)
    }
    return this.copy!
  }

  sameAsBase(): boolean {
    const copy = this.copy!
    const { base } = this
    if (Array.isArray(copy) && Array.isArray(base)) {
      return copy.length === base.length && copy.every((value, at) => Object.is(value, base[at]))
    }
    for (const key of this.written) {
      if (Object.hasOwn(copy, key) !== Object.hasOwn(base, key) || !Object.is(copy[key], base[key])) return false
    }
    return true
  }
}

function shallowCopy(record: Bag): Bag {
  return Array.isArray(record) ? (record.slice() as unknown as Bag) : copyTable(record)
}

/** A value without working copies in it. New values are searched, as they may hold some. */
function settle(value: unknown, run: Run): unknown {
  if (typeof value !== 'object' || value === null) return value
  const draft = drafts.get(value)
  if (draft) return draft.outcome()
  if (run.drafts <= 1 || run.done.has(value) || Object.isFrozen(value) || !isPlain(value)) return value
  const bag = value as Bag
  for (const key of Object.keys(bag)) {
    const member = bag[key]
    const plain = settle(member, run)
    if (plain !== member) bag[key] = plain
  }
  return value
}

function isPlain(value: object): boolean {
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === Array.prototype || prototype === null
}

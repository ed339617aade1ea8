// A task can stand on the same day of several planners. Its copies have the same id and agree on text, mark and strike; each
// remembers what they last agreed on, so that an edit of one of them shows.
import { produce, settled } from '../base/produce.ts'
import { parseIso, toIsoSeconds } from '../calendar/local-dates.ts'
import { compareText, trimSpaces } from '../base/text.ts'
import { sharedEnds } from '../base/text-changes.ts'
import { editedKeys, entriesOf, keysOf } from '../base/tables.ts'
import type { BookEntry, DayKey, Mark, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { josa } from '../texts/josa.ts'
import { sharedTaskText } from './shared-texts.ts'

/** What the copies last agreed on. */
export interface SharedFields {
  readonly st: string
  readonly sm?: Mark
  /** Raised whenever they agree on something new. */
  readonly sv?: number
}

/** Null when the task stands in one planner only. One that took the emptied line of a shared task has an empty `st`. */
export function sharedFieldsOf(task: Task | null | undefined): SharedFields | null {
  if (typeof task?.st !== 'string' || !task.st) return null
  const { st, sm, sv } = task
  return {
    st,
    ...(Number.isInteger(sm) && sm! >= 0 && sm! <= 4 ? { sm: sm as Mark } : {}),
    ...(Number.isInteger(sv) && sv! >= 1 ? { sv } : {}),
  }
}

export function isSharedTask(task: Task | null | undefined): boolean {
  return sharedFieldsOf(task) !== null
}

/** `after` but for what its tasks remember of their copies, which no page shows. */
export const withCopiesOf = (before: PlannerData, after: PlannerData): PlannerData =>
  produce(after, ({ days }) => {
    for (const day of editedKeys(before.days, after.days))
      for (const [at, task] of days[day]?.tasks.entries() ?? []) {
        const was = before.days[day]?.tasks[at]
        if (was?.text === task.text) Object.assign(task, { id: was.id, st: was.st, sm: was.sm, sv: was.sv, sx: was.sx })
      }
  })

/** All that copies have in common; everything else is each planner's own. */
export interface SharedCopy extends SharedFields {
  readonly text: string
  readonly mark: Mark
  readonly cx?: boolean
  readonly sx?: boolean
}

export function sharedCopyOf(task: Task | null | undefined): SharedCopy | null {
  const fields = sharedFieldsOf(task)
  if (!task || !fields) return null
  const { text, mark, cx, sx } = task
  return {
    text,
    mark,
    ...fields,
    ...(typeof cx === 'boolean' ? { cx } : {}),
    ...(typeof sx === 'boolean' ? { sx } : {}),
  }
}

const COPY_FIELDS = ['text', 'mark', 'st', 'sm', 'sv', 'cx', 'sx'] as const

export function sameSharedCopy(one: SharedCopy, other: SharedCopy): boolean {
  return COPY_FIELDS.every((name) => one[name] === other[name])
}

/** Whether somebody has written or marked anything in a copy since. */
export function isCopyAsItWas(copy: Task, earlier: Task): boolean {
  return copy.text === earlier.text && copy.mark === earlier.mark && (copy.dt ?? '') === (earlier.dt ?? '')
}

/** Whether a line that was written anew still says the same, but for a slip or something added. */
export function saysTheSame(old: string, now: string): boolean {
  // Of a syllable that has one other letter the rest counts.
  const lettersOf = (text: string) => [...trimSpaces(text).toLowerCase().normalize('NFD')]
  const was = lettersOf(old)
  const [start, end] = sharedEnds(was, lettersOf(now))
  return (start + end) * 4 >= was.length * 3
}

/** Names a task across planners. */
export function sharedKey(day: DayKey, id: string): string {
  return `${day}|${id.toUpperCase()}`
}

export function splitSharedKey(key: string): [day: DayKey, id: string] {
  const at = key.indexOf('|')
  return [key.slice(0, at), key.slice(at + 1)]
}

/** The shared tasks of a planner by key, or those of some days. */
export function sharedCopiesOf(
  data: PlannerData,
  days: Iterable<DayKey> = keysOf(data.days),
): ReadonlyMap<string, SharedCopy> {
  const copies = new Map<string, SharedCopy>()
  for (const day of days)
    for (const task of Object.hasOwn(data.days, day) ? data.days[day]!.tasks : []) {
      const copy = sharedCopyOf(task)
      if (copy) copies.set(sharedKey(day, task.id), copy)
    }
  return copies
}

/** The oldest planner first: where two disagree, its word counts. */
export function plannersInOrder<Entry extends Pick<BookEntry, 'id' | 'created'>>(entries: readonly Entry[]): Entry[] {
  const age = ({ created }: Entry) => {
    const time = parseIso(created)
    return time ? toIsoSeconds(time) : created
  }
  return entries.toSorted((a, b) => compareText(age(a), age(b)) || compareText(a.id.toUpperCase(), b.id.toUpperCase()))
}

/** Unties every task from other planners, for a planner that was imported as a new one. */
export function stripSharedFields(data: PlannerDraft): boolean {
  let stripped = false
  for (const [day, record] of entriesOf(settled<PlannerData>(data).days))
    record.tasks.forEach((task, at) => {
      if (task.st === undefined && task.sm === undefined && task.sv === undefined && task.sx === undefined) return
      const own = data.days[day]!.tasks[at]!
      delete own.st
      delete own.sm
      delete own.sv
      delete own.sx
      stripped = true
    })
  return stripped
}

/** Which shared tasks each planner holds, and in what state: kept beside the planners, as most of them are closed. */
export class SharedTaskIndex {
  readonly #books = new Map<string, Map<string, SharedCopy>>()
  readonly #holders = new Map<string, Set<string>>()

  /** Takes in a planner's shared tasks, or those of some of its days; answers the keys that changed. */
  set(book: string, entries: ReadonlyMap<string, SharedCopy>, days?: ReadonlySet<DayKey>): string[] {
    const known = this.#books.get(book) ?? new Map<string, SharedCopy>()
    this.#books.set(book, known)
    const gone = [...known.keys()].filter((key) => !entries.has(key) && (!days || days.has(splitSharedKey(key)[0])))
    const changed = [...entries].filter(([key, copy]) => {
      const before = known.get(key)
      return !before || !sameSharedCopy(before, copy)
    })
    for (const key of gone) {
      known.delete(key)
      this.#leave(book, key)
    }
    for (const [key, copy] of entries) {
      known.set(key, copy)
      this.#holders.set(key, (this.#holders.get(key) ?? new Set()).add(book))
    }
    return [...gone, ...changed.map(([key]) => key)]
  }

  /** Forgets a planner; answers the keys that it held. */
  drop(book: string): string[] {
    const keys = [...(this.#books.get(book)?.keys() ?? [])]
    this.#books.delete(book)
    for (const key of keys) this.#leave(book, key)
    return keys
  }

  has(book: string): boolean {
    return this.#books.has(book)
  }

  bookIds(): string[] {
    return [...this.#books.keys()]
  }

  keys(): string[] {
    return [...this.#holders.keys()]
  }

  holders(key: string): string[] {
    return [...(this.#holders.get(key) ?? [])]
  }

  copy(book: string, key: string): SharedCopy | null {
    return this.#books.get(book)?.get(key) ?? null
  }

  #leave(book: string, key: string): void {
    const holders = this.#holders.get(key)
    holders?.delete(book)
    if (!holders?.size) this.#holders.delete(key)
  }
}

/** The planners that hold a task of the open one too, for the marks beside it. Both by shared key and in planner order. */
export interface SharedOthers {
  readonly others: Readonly<Record<string, readonly number[]>>
  readonly names: Readonly<Record<string, readonly string[]>>
}

/** The one empty list for tasks that stand alone. */
export const NO_OTHERS: readonly number[] = Object.freeze([])

/** The cover colours of the other planners that hold the task. */
export function othersOf({ others }: SharedOthers, day: DayKey, id: string): readonly number[] {
  const key = sharedKey(day, id)
  return Object.hasOwn(others, key) ? others[key]! : NO_OTHERS
}

export function plannerLabel(name: string): string {
  return name.trim() ? name : sharedTaskText('untitled')
}

/** What the marks beside a shared task say. */
export function alsoInText(names: readonly string[]): string {
  return `${sharedTaskText('dotsPrefix')}: ${names.join(' · ')}`
}

/** What is asked before a shared task is removed. */
export function sharedTaskRemoveNote(text: string, names: readonly string[]): string {
  const task = text.trim()
  return sharedTaskText('removeNote', {
    task: task ? sharedTaskText('thatTask', { task, josa: josa(task, '은', '는') }) : sharedTaskText('thisTask'),
    planners: names.length ? sharedTaskText('otherNamed', { names: names.join(' · ') }) : sharedTaskText('others'),
  })
}

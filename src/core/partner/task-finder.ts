// Finds the tasks that a batch of events speaks of. Its tables are made at first need: most events name their item, whose task
// still stands on its day, and then nothing goes through the planner.
import { compareText } from '../base/text.ts'
import { entriesOf } from '../base/tables.ts'
import { taskOn } from '../edits/day.ts'
import { extEntries, extRecord } from '../records/ext-bag.ts'
import type { DayKey, ExtRecord, PlannerData } from '../records/types.ts'
import { PARTNER_ITEMS, partnerItemOfTask } from '../tasks/partner-locks.ts'
import { normaliseTitle, titleKeysOfTask } from './day-words.ts'
import { PARTNER_MARKS } from './marks.ts'

interface Candidate {
  readonly key: string
  readonly task: string
  readonly day: string
}

const inOrder = (a: Candidate, b: Candidate) => compareText(a.day, b.day) || compareText(a.key, b.key)

/** `before` is the planner as the batch found it; what the batch adds is told. */
export class TaskFinder {
  readonly #before: PlannerData
  readonly #made: (Candidate & { readonly text: string })[] = []
  readonly #days = new Map<string, DayKey>()
  #walked = false
  #titles: Map<string, Candidate[]> | null = null
  /** By task, the keys of the events that completed it. */
  #completions: Map<string, Set<string>> | null = null

  constructor(before: PlannerData) {
    this.#before = before
  }

  itemOf(task: string): ExtRecord | null {
    const key = partnerItemOfTask(this.#before, task)
    return key === null ? null : extRecord(this.#before, PARTNER_ITEMS, key)
  }

  dayOf(task: string): DayKey | undefined {
    const planned = this.itemOf(task)?.d
    if (typeof planned === 'string' && taskOn(this.#before, planned, task)) return planned
    if (!this.#days.has(task) && !this.#walked) {
      this.#walked = true
      for (const [day, { tasks }] of entriesOf(this.#before.days)) for (const { id } of tasks) this.#days.set(id, day)
    }
    return this.#days.get(task)
  }

  /** One of that day, else the first that the partner has not completed yet. */
  byTitle(title: string, day: DayKey | undefined): string | undefined {
    const candidates = this.#titleTable().get(normaliseTitle(title)) ?? []
    const open = ({ task }: Candidate) => !this.#completionTable().get(task)?.size
    return (candidates.find((candidate) => candidate.day === day) ?? candidates.find(open))?.task
  }

  noteTask(made: Candidate & { readonly text: string }): void {
    this.#days.set(made.task, made.day)
    if (this.#titles) this.#list(made, made.text)
    else this.#made.push(made)
  }

  noteMark(key: string, { t, pm, done, s }: ExtRecord): void {
    if (typeof t !== 'string') return
    const table = this.#completionTable()
    const keys = table.get(t) ?? new Set()
    if (pm === true && (done === true || s === 'completed')) table.set(t, keys.add(key))
    else keys.delete(key)
  }

  #completionTable(): Map<string, Set<string>> {
    if (!this.#completions) {
      this.#completions = new Map()
      for (const [key, mark] of extEntries(this.#before, PARTNER_MARKS)) this.noteMark(key, mark)
    }
    return this.#completions
  }

  #titleTable(): Map<string, Candidate[]> {
    if (this.#titles) return this.#titles
    this.#titles = new Map()
    for (const [key, { t, d }] of extEntries(this.#before, PARTNER_ITEMS)) {
      if (typeof t !== 'string') continue
      const text = taskOn(this.#before, this.dayOf(t) ?? '', t)?.text
      if (text !== undefined) this.#list({ key, task: t, day: String(d) }, text)
    }
    for (const made of this.#made) this.#list(made, made.text)
    return this.#titles
  }

  #list(candidate: Candidate, text: string): void {
    for (const title of titleKeysOfTask(text)) {
      const listed = this.#titles!.get(title) ?? []
      listed.splice(listed.findLastIndex((other) => inOrder(other, candidate) < 0) + 1, 0, candidate)
      this.#titles!.set(title, listed)
    }
  }
}

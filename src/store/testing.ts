// A folder in memory and a clock set by hand, for tests of the store.
import type { TextInPieces } from '../bridge/records.ts'
import { libraryToText } from '../core/records/library.ts'
import { bookToText, emptyPlannerData, parseBookText } from '../core/records/planner.ts'
import type { BookEntry, PlannerData, PlannerDraft } from '../core/records/types.ts'
import { createPlannerStore } from './planner-store.ts'
import type { StorageAdapter } from './types.ts'

export const bookId = (n: number): string => `A0000000-0000-4000-8000-${String(n).padStart(12, '0')}`

export function bookEntry(n: number, change: Partial<BookEntry> = {}): BookEntry {
  const start = new Date(2026, 2, 1).toISOString().replace('.000', '')
  return { id: bookId(n), name: `플래너 ${n}`, start, created: start, cover: 0, ...change }
}

/** Planner data with a motto that tells it apart. */
export function plannerWith(motto: string, edit: (data: PlannerDraft) => void = () => {}): PlannerData {
  const data = emptyPlannerData()
  data.prefs.mottoText = motto
  edit(data)
  return data
}

export class Folder implements StorageAdapter {
  readonly files = new Map<string, string>()
  /** Files that cannot be read, written or deleted. */
  readonly broken = new Set<string>()
  /** Damaged files, which can neither be written nor deleted. */
  readonly locked = new Set<string>()
  /** What was asked for, in order. */
  readonly log: string[] = []
  /** While set, writes and reads do not end. */
  #gate: Promise<void> = Promise.resolve()
  #open = () => {}

  close(): void {
    this.open()
    this.#gate = new Promise((resolve) => {
      this.#open = resolve
    })
  }

  open(): void {
    this.#open()
    this.#gate = Promise.resolve()
  }

  async #use(what: string, name: string): Promise<void> {
    this.log.push(`${what} ${name}`)
    await this.#gate
    if (this.broken.has(name)) throw new Error(`${name} is broken`)
    if (this.locked.has(name) && what !== 'read') throw new Error(`${name} is locked`)
  }

  async #read(name: string) {
    try {
      await this.#use('read', name)
    } catch (error) {
      return { status: 'unreadable', error: (error as Error).message, quarantined: null } as const
    }
    if (this.locked.has(name)) return { status: 'unreadable', error: 'damaged', quarantined: `${name}.copy` } as const
    const text = this.files.get(name)
    return text === undefined ? ({ status: 'missing' } as const) : ({ status: 'ok', text } as const)
  }

  readLibrary = () => this.#read('library')
  readBook = (id: string) => this.#read(id)
  listBooks = async () => [...this.files.keys()].filter((name) => name !== 'library')

  /** Writes arrive in the order in which they were sent. */
  #sent: Promise<void> = Promise.resolve()
  #left = false

  async writeBook(id: string, text: string | TextInPieces): Promise<void> {
    if (this.#left) return new Promise(() => {})
    const asked = this.#use('write', id)
    const written = this.#sent.then(async () => {
      await asked
      const content = typeof text === 'string' ? text : text.pieces.join('')
      if (typeof text === 'string' || !this.#left) this.files.set(id, content)
    })
    this.#sent = written.catch(() => {})
    await written
  }
  /** The window is gone: texts that it sent still arrive, but nothing that it sent in pieces. */
  async leave(): Promise<void> {
    this.#left = true
    this.open()
    await this.#sent
  }
  /** The last of those that came beside a planner's file. */
  edits = ''
  keepEdits = async (_: string, edits: string): Promise<void> => void (this.edits = edits)
  writeLibrary = (text: string) => this.writeBook('library', text)

  async deleteBook(id: string): Promise<void> {
    await this.#use('delete', id)
    this.files.delete(id)
  }

  planner(n: number): PlannerData | null {
    const text = this.files.get(bookId(n))
    return text === undefined ? null : parseBookText(text)
  }
}

/** Timers that run when the test lets time pass. */
export function handClock(start = new Date(2026, 2, 2, 9).getTime()) {
  let now = start
  let count = 0
  const timers = new Map<number, { at: number; run: () => void }>()
  return {
    surroundings: {
      now: () => now,
      newId: () => bookId(900_000 + ++count),
      after(milliseconds: number, run: () => void) {
        const timer = ++count
        timers.set(timer, { at: now + milliseconds, run })
        return () => void timers.delete(timer)
      },
    },
    /** Lets time pass, and everything that waits for nothing but the folder. */
    async pass(milliseconds: number): Promise<void> {
      const end = now + milliseconds
      for (;;) {
        const [next] = [...timers].filter(([, { at }]) => at <= end).sort(([, a], [, b]) => a.at - b.at)
        if (!next) break
        timers.delete(next[0])
        now = next[1].at
        next[1].run()
        await settle()
      }
      now = end
      await settle()
    },
  }
}

/** Lets promises that wait for nothing else run to their end. */
export async function settle(): Promise<void> {
  for (let turn = 0; turn < 5; turn++) await new Promise((resolve) => setTimeout(resolve))
}

/** A store over a folder with these planners; the first is open. */
export async function loadedStore(
  planners: readonly PlannerData[],
  entries = planners.map((_, n) => bookEntry(n + 1)),
) {
  const folder = new Folder()
  planners.forEach((data, n) => folder.files.set(entries[n]!.id, bookToText(data)))
  folder.files.set('library', libraryToText({ books: entries, activeID: entries[0]!.id, sampleSeeded: true }))
  const clock = handClock()
  const store = createPlannerStore(clock.surroundings)
  await store.load(folder)
  folder.log.length = 0
  return { folder, clock, store }
}

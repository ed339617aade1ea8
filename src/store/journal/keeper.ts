// Holds the open planner's journal of page work and keeps its file up to date.

import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { UndoJournalService } from '../../bridge/members/undo-journal.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { holdsLostWords } from '../../core/journal/apply.ts'
import { type EntryState, makeEntry, type PageWork } from '../../core/journal/entry.ts'
import {
  addEntry,
  emptyJournal,
  readJournal,
  type RedateJournal,
  setEntryState,
  stepFiles,
  trimJournal,
  withoutLarge,
} from '../../core/journal/journal.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { SyncView } from '../../core/sync/view.ts'
import { plannerStore } from '../planner-store.ts'
import { syncViewStore } from '../shared/sync-view.ts'

const journalStore = createStore<{ readonly file: RedateJournal | null }>(() => ({ file: null }))

/** Without one the journal lasts as long as the window. */
let service: UndoJournalService | null = null
/** The read that is under way. Until it has ended nothing is written, since that would replace what is stored. */
let reading: object | null = null
/** The large step in each further file, as far as it is known. */
const largeSteps = new Map<string, string>()

export const useJournal = (): RedateJournal | null => useStore(journalStore, ({ file }) => file)

export function currentJournal(): RedateJournal | null {
  const book = plannerStore.getState().dataOf?.toUpperCase()
  if (journalStore.getState().file?.book !== book) {
    reading = null
    journalStore.setState({ file: book ? emptyJournal(book) : null })
    if (book && service) void load(service, book)
  }
  return journalStore.getState().file
}

/** Answers the id of the entry; null when the step gets none. */
export function recordEntry(work: PageWork, before: PlannerData, after: PlannerData): string | null {
  const journal = currentJournal()
  const now = new Date()
  const entry = makeEntry(work, before, after, randomUuid(), toIsoSeconds(now))
  if (!journal || !entry) return null
  change(addEntry(journal, entry, now.getTime(), (older) => holdsLostWords(before, older)))
  return entry.id
}

export function markEntry(id: string, state: EntryState): void {
  const journal = currentJournal()
  if (journal) change(setEntryState(journal, id, state))
}

/** For planners that were replaced whole: their steps fit nothing any more. */
export function clearAllJournals(): void {
  const open = currentJournal()
  reading = null
  if (open) journalStore.setState({ file: emptyJournal(open.book) })
  for (const { id } of plannerStore.getState().library.books) save(emptyJournal(id))
}

/** The answer ends it. */
export function startRedateJournal(files: UndoJournalService | null = getBridge().undoJournal ?? null): () => void {
  // Page work that was done before it starts is in there.
  const open = currentJournal()
  service = files
  largeSteps.clear()
  if (open && service) void load(service, open.book)
  const stops = [
    plannerStore.subscribe((state, before) => {
      if (state.dataOf !== before.dataOf) currentJournal()
      // A library that is being read, or could not be, lacks planners that are still there.
      const known = [state, before].every(({ status, libraryUnreadable }) => status === 'ready' && !libraryUnreadable)
      if (state.library === before.library || !known) return
      for (const { id } of before.library.books)
        if (!state.library.books.some((book) => book.id === id)) save(emptyJournal(id))
    }),
    syncViewStore.subscribe((view, before) => {
      if (hasJoined(view) && !hasJoined(before)) clearAllJournals()
    }),
  ]
  return () => {
    for (const stop of stops) stop()
    service = reading = null
    journalStore.setState({ file: null })
  }
}

const hasJoined = ({ flow }: SyncView) => (flow?.kind === 'join' || flow?.kind === 'restore') && flow.stage === 'done'

async function load(files: UndoJournalService, book: string): Promise<void> {
  const read = (reading = {})
  const text = await files.read(book).catch(() => null)
  const stored = await withLarge(files, readJournal(text, book))
  if (reading !== read) return
  reading = null
  const made = journalStore.getState().file!.entries
  const file = made.reduceRight((all, entry) => addEntry(all, entry, Date.now()), trimJournal(stored, Date.now()))
  journalStore.setState({ file })
  if (file !== stored || (text !== null && !file.entries.length)) save(file)
}

/** A large step whose file is missing is left out. */
async function withLarge(files: UndoJournalService, journal: RedateJournal): Promise<RedateJournal> {
  if (journal.entries.every(({ file }) => file === undefined)) return journal
  const names = stepFiles(journal.book)
  const whole = journal.entries.map(async (entry) => {
    const name = names[entry.file ?? -1]
    if (!name) return entry
    const [step] = readJournal(await files.read(name).catch(() => null), name).entries
    if (step?.id !== entry.id) return []
    largeSteps.set(name, step.id)
    return { ...step, state: entry.state }
  })
  return { ...journal, entries: (await Promise.all(whole)).flat() }
}

function change(file: RedateJournal): void {
  if (file === journalStore.getState().file) return
  journalStore.setState({ file })
  if (!reading) save(file)
  // After a sudden end the journal would tell of a step that the planner doesn't have.
  void plannerStore.saveNow()
}

function save(journal: RedateJournal): void {
  if (!service) return
  for (const [file, name] of stepFiles(journal.book).entries()) {
    const entries = journal.entries.filter((entry) => entry.file === file)
    const id = entries[0]?.id ?? ''
    if (largeSteps.get(name) === id) continue
    largeSteps.set(name, id)
    write({ ...emptyJournal(name), entries }, () => largeSteps.delete(name))
  }
  write(withoutLarge(journal))
}

function write(journal: RedateJournal, onFailure = () => {}): void {
  const { book, entries } = journal
  const work = entries.length ? service?.write(book, JSON.stringify(journal)) : service?.remove(book)
  work?.catch((error: unknown) => {
    onFailure()
    console.error(`[undo] the page work of ${book} could not be written`, error)
  })
}

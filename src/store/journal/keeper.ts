// Holds the open planner's journal of page work and keeps its file up to date.

import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { UndoJournalService } from '../../bridge/members/undo-journal.ts'
import { randomUuid } from '../../core/base/ids.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { type EntryState, makeEntry, type PageWork } from '../../core/journal/entry.ts'
import {
  addEntry,
  emptyJournal,
  readJournal,
  type RedateJournal,
  setEntryState,
  trimJournal,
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
  change(addEntry(journal, entry, now.getTime()))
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
  if (reading !== read) return
  reading = null
  const made = journalStore.getState().file!.entries
  const stored = readJournal(text, book)
  const file = made.reduceRight((all, entry) => addEntry(all, entry, Date.now()), trimJournal(stored, Date.now()))
  journalStore.setState({ file })
  if (file !== stored || (text !== null && !file.entries.length)) save(file)
}

function change(file: RedateJournal): void {
  if (file === journalStore.getState().file) return
  journalStore.setState({ file })
  if (!reading) save(file)
  // After a sudden end the journal would tell of a step that the planner doesn't have.
  void plannerStore.saveNow()
}

function save(file: RedateJournal): void {
  const work = file.entries.length ? service?.write(file.book, JSON.stringify(file)) : service?.remove(file.book)
  work?.catch((error: unknown) => console.error(`[undo] the page work of ${file.book} could not be written`, error))
}

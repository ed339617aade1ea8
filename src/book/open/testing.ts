// The open book in the document of a test.
import { vi } from 'vitest'
import type { BookEntry } from '../../core/records/types.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { directorOf } from './use-turns.ts'

/** A part of a turn may be over before the next look of the usual kind. */
export const closely = { interval: 8 }

export function openSample(patch: Partial<BookEntry> = {}): void {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook({ ...entry, ...patch }, data)
}

export const showSampleDay = () => navStore.getState().set({ day: sampleDay, front: null, slot: 0 })
export const bookElement = () => document.querySelector<HTMLElement>('.tb-openbook')
export const director = () => directorOf(bookElement())!

/** The name of what lies open, once nothing turns any more. */
export async function atRest(): Promise<string> {
  const rests = () => bookElement() && !director().busy() && !bookElement()!.matches('.turning')
  do {
    await vi.waitUntil(rests, closely)
    await new Promise((drawn) => setTimeout(drawn, 20))
  } while (!rests())
  return bookElement()!.ariaLabel!.replace(' 펼침', '')
}

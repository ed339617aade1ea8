// Changes of pens that wait for an answer about the past. They lie on the disk until then: after a sudden end they are asked about anew.
import type { PenPendingChange } from '../../core/pens/new-pen.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { keptForm } from '../../ui/state/form.ts'

/** By the ids of the pens. */
export type PenChanges = Readonly<Record<number, PenPendingChange>>

const nameOf = (book: string) => `pens planner ${book}`
const keptIn = (book: string) => keptForm(nameOf(book), (name) => name === `pens settings ${book}`)
const none: PenChanges = {}

export function keepPenChanges(book: string | null, changes: PenChanges): void {
  if (book === null) return
  const kept = keptIn(book)
  if (Object.keys(changes).length > 0) kept.hold(changes)
  else kept.forget()
}

export const keptPenChanges = (book: string): PenChanges => keptIn(book).begin(none)

/** For every window. */
export const usePenChanges = (book: string | null): PenChanges =>
  useShared(({ forms }) => (forms?.[nameOf(book ?? '')] as PenChanges | undefined) ?? none)

// Changes of pens that wait for an answer about the past. They lie on the disk until then: after a sudden end they are asked about anew.
import type { PenPendingChange } from '../../core/pens/new-pen.ts'
import { keptForm } from '../../ui/state/form.ts'

type PenChanges = Readonly<Record<number, PenPendingChange | null>>

/** Where they are asked about; each keeps its own. */
const places = ['planner', 'settings'] as const
const keptIn = (place: (typeof places)[number], book: string) => keptForm(`pens ${place} ${book}`)

export function keepPenChanges(place: (typeof places)[number], book: string | null, changes: PenChanges): void {
  if (book === null) return
  const kept = keptIn(place, book)
  if (Object.values(changes).some(Boolean)) kept.hold(changes)
  else kept.forget()
}

export function takeKeptPenChanges(book: string): PenChanges {
  const all = places.map((place) => {
    const kept = keptIn(place, book)
    const changes = kept.begin<PenChanges>({})
    kept.forget()
    return changes
  })
  return Object.assign({}, ...all)
}

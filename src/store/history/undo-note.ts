// Which pads and stickers stood in the planner just before an undo: those that come back by it are not shown as new ones.
import type { HasExt } from '../../core/records/ext-bag.ts'
import type { PlannerData } from '../../core/records/types.ts'

const NOTE_MS = 1000
const NAMESPACES = /^(?:pad|deco)-\d{4}-\d{2}$/

let note: { readonly data: HasExt; readonly at: number; ids?: ReadonlySet<string> } | null = null

export function notePadsBefore(data: PlannerData, now: number): void {
  note = { data, at: now }
}

/** The ids of the pads and stickers from before the last undo or redo, for a second after it. */
export function recentUndoPadIds(now: number = Date.now()): ReadonlySet<string> | null {
  if (!note || now - note.at > NOTE_MS) return null
  note.ids ??= padIds(note.data)
  return note.ids
}

function padIds({ ext = {} }: HasExt): ReadonlySet<string> {
  const names = Object.keys(ext).filter((ns) => NAMESPACES.test(ns))
  return new Set(names.flatMap((ns) => Object.keys(ext[ns]!)))
}

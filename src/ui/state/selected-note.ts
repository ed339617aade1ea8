// The timetable note that is picked to be moved, copied or removed, and the short hint shown beside a note.
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../core/records/types.ts'
import { storeHook } from './store-hook.ts'

export interface SelectedNote {
  readonly day: DayKey
  readonly id: string
  /** The stored cell at which the words begin that are typed now; without it they go on with the note. */
  readonly next?: number | undefined
}

export interface NoteHint {
  readonly id: string
  readonly text: string
  readonly serial: number
}

export interface NoteSelection {
  readonly sel: SelectedNote | null
  readonly hint: NoteHint | null
}

export const noteSelectionStore = createStore<NoteSelection>(() => ({ sel: null, hint: null }))
const useNoteSelection = storeHook(noteSelectionStore)

export const selectedNote = () => noteSelectionStore.getState().sel
export const hasNoteSelection = (state = noteSelectionStore.getState()) => state.sel !== null || state.hint !== null
export const useNoteHint = () => useNoteSelection((state) => state.hint)
export const useSelectedNoteId = (day: DayKey) =>
  useNoteSelection((state) => (state.sel?.day === day ? state.sel.id : null))

export function selectNote(sel: SelectedNote): void {
  noteSelectionStore.setState({ sel })
  addEventListener('pointerdown', clearOnPressElsewhere, true)
}

export function clearNoteSelection(): void {
  if (noteSelectionStore.getState().sel === null) return
  noteSelectionStore.setState({ sel: null })
  removeEventListener('pointerdown', clearOnPressElsewhere, true)
}

const KEEPS_SELECTION = '[data-timetable], [role="menu"], [data-keep-focus], [aria-modal="true"]'

function clearOnPressElsewhere(event: PointerEvent): void {
  if (document.querySelector('[role="menu"]')) return
  if (!(event.target instanceof Element && event.target.closest(KEEPS_SELECTION))) clearNoteSelection()
}

let serial = 0

/** Shows a few words beside a note for 1.6 s, such as why it can't go there. */
export function showNoteHint(id: string, text: string): void {
  const hint = { id, text, serial: ++serial }
  noteSelectionStore.setState({ hint })
  setTimeout(() => {
    if (noteSelectionStore.getState().hint === hint) noteSelectionStore.setState({ hint: null })
  }, 1600)
}

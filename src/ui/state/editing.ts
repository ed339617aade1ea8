// The one field that is being written on paper, named by its edit key.
import { useEffect } from 'react'
import { createStore } from 'zustand/vanilla'
import type { DayKey } from '../../core/records/types.ts'
import { blurTextField } from '../input/focus.ts'
import { editedTaskId } from '../../store/edit-keys.ts'
import { clearNoteSelection } from './selected-note.ts'
import { storeHook } from './store-hook.ts'

export interface EditState {
  readonly key: string | null
}

/** May refuse a new edit key: while a pen is writing, a finger must not open a field. */
export type EditGate = (key: string, reason: string) => boolean
export type EditKeyListener = (previous: string | null, next: string | null) => void

export const editStore = createStore<EditState>(() => ({ key: null }))
const useEdit = storeHook(editStore)
export const useEditKey = () => useEdit((state) => state.key)
export const useIsEditing = (key: string) => useEdit((state) => state.key === key)
/** The id of the task of that day that is being written. */
export const useEditedTask = (day: DayKey) => useEdit((state) => editedTaskId(day, state.key))

let gate: EditGate | null = null
export function setEditGate(next: EditGate | null): void {
  gate = next
}

export function beginEdit(key: string, reason = 'other'): void {
  if (editStore.getState().key === key || gate?.(key, reason) === false) return
  editStore.setState({ key })
}

/** Ends writing on paper. What was typed is kept: the field commits it when it loses the focus. */
export function endEdit(): void {
  clearNoteSelection()
  editStore.setState({ key: null })
  blurTextField()
}

let outlastsTurn = false

/** For a text whose caret runs onto the next page and turns it. */
export const letEditOutlastTurn = (on: boolean): void => void (outlastsTurn = on)

export function endEditForTurn(): void {
  if (!outlastsTurn) endEdit()
}

/** Ends the edit of this field; another one that has begun in the meantime goes on. */
export function endEditIf(key: string): void {
  if (editStore.getState().key === key) endEdit()
}

/** Ends the edit when its field goes away, such as on another page. */
export function useEditEndsWithField(key: string): void {
  useEffect(() => whileShown(key, () => endEditIf(key)), [key])
}

const shown = new Set<string>()

/**
 * For the effect of a field or a page that is written on: `gone` runs once it is shown no more. Another handwriting or another first
 * day of the week draws it anew, and whoever writes there goes on.
 */
export function whileShown(name: string, gone: () => void): () => void {
  shown.add(name)
  return () => {
    shown.delete(name)
    queueMicrotask(() => {
      if (!shown.has(name)) gone()
    })
  }
}

export function endTaskEditsOfDay(day: DayKey): void {
  if (editedTaskId(day, editStore.getState().key) !== null) endEdit()
}

const first = new Set<EditKeyListener>()
const others = new Set<EditKeyListener>()

/** Listens to changes of the edit key. Those that come `first` settle the text that was being typed. */
export function onEditKeyChange(listener: EditKeyListener, options: { first?: boolean } = {}): () => void {
  const group = options.first ? first : others
  group.add(listener)
  return () => void group.delete(listener)
}

editStore.subscribe((state, previous) => {
  if (state.key === previous.key) return
  if (state.key !== null) clearNoteSelection()
  for (const listener of [...first, ...others]) {
    try {
      listener(previous.key, state.key)
    } catch (error) {
      console.error('editing listener failed', error)
    }
  }
})

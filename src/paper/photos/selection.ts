// The photo that is picked on the paper. Only one thing is picked or written at a time.
import { createStore } from 'zustand/vanilla'
import { endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { clearPadSelection, padSelectionStore } from '../pads/selection.ts'

export const photoSelectStore = createStore<{ readonly id: string | null }>(() => ({ id: null }))
export const usePhotoSelection = storeHook(photoSelectStore)

export function selectPhoto(id: string): void {
  endEdit()
  clearPadSelection()
  photoSelectStore.setState({ id })
}

/** With an id, only when it is that photo. */
export function clearPhotoSelection(id = photoSelectStore.getState().id): void {
  if (id !== null && photoSelectStore.getState().id === id) photoSelectStore.setState({ id: null })
}

padSelectionStore.subscribe(({ sel }) => sel && clearPhotoSelection())
onEditKeyChange((_, key) => key !== null && clearPhotoSelection())

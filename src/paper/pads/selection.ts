// The pad or sticker that is picked on the paper, and the short hint shown on it. It is let go when the window turns to anything else.
import { createStore } from 'zustand/vanilla'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { parsePadEditKey } from '../../store/edit-keys.ts'
import { editStore, onEditKeyChange } from '../../ui/state/editing.ts'
import { clearOnBack } from '../../ui/input/back-targets.ts'
import { leavePageEvents, typeAheadEvents } from '../../ui/input/events.ts'
import { clearNoteSelection, noteSelectionStore } from '../../ui/state/selected-note.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface PaperItemRef {
  readonly kind: 'pad' | 'deco'
  readonly bookId: string
  readonly ns: string
  readonly id: string
}

interface PadSelection {
  readonly sel: PaperItemRef | null
  readonly hint: { readonly id: string; readonly text: string } | null
}

export const padSelectionStore = createStore<PadSelection>(() => ({ sel: null, hint: null }))
export const usePadSelection = storeHook(padSelectionStore)

export const selectedPad = () => padSelectionStore.getState().sel
export const editedPad = () => parsePadEditKey(editStore.getState().key)
export const hasPadSelection = ({ sel, hint } = padSelectionStore.getState()) => sel !== null || hint !== null

type Named = Pick<PaperItemRef, 'ns' | 'id'>
export const samePad = (a: Named | null, b: Named | null): boolean => !!a && !!b && a.ns === b.ns && a.id === b.id

export function selectPad(sel: PaperItemRef): void {
  if (samePad(selectedPad(), sel) && selectedPad()?.bookId === sel.bookId) return
  clearNoteSelection()
  padSelectionStore.setState({ sel, hint: null })
  addEventListener('pointerdown', clearOnPressElsewhere, true)
}

export function clearPadSelection(): void {
  if (!hasPadSelection()) return
  padSelectionStore.setState({ sel: null, hint: null })
  removeEventListener('pointerdown', clearOnPressElsewhere, true)
}

clearOnBack({ store: padSelectionStore, has: () => selectedPad() !== null, clear: clearPadSelection })

export function showPadHint(id: string, text: string, ms = 2400): void {
  const hint = { id, text }
  padSelectionStore.setState({ hint })
  setTimeout(() => {
    if (padSelectionStore.getState().hint === hint) padSelectionStore.setState({ hint: null })
  }, ms)
}

/** Frames and handles are no part of a page's picture. */
export function clearPadMarks(container: Element): void {
  for (const mark of container.querySelectorAll('[data-pad-mark]')) mark.remove()
}

const KEEPS_SELECTION = '[data-paper-pad], [data-pad-hold], [role="menu"], [data-keep-focus], [aria-modal="true"]'

function clearOnPressElsewhere({ target }: PointerEvent): void {
  if (document.querySelector('[role="menu"]')) return
  if (!(target instanceof Element && target.closest(KEEPS_SELECTION))) clearPadSelection()
}

// The field in which it waits for letters goes along.
typeAheadEvents.on(clearPadSelection)
// It would take the first letters that are meant for the next page, which may lie there much later.
leavePageEvents.on(clearPadSelection)
noteSelectionStore.subscribe(({ sel }, before) => sel && sel !== before.sel && clearPadSelection())
navStore.subscribe((now, before) => {
  if ((['day', 'week', 'front', 'slot'] as const).some((name) => now[name] !== before[name])) clearPadSelection()
})
sharedStore.subscribe((now, before) => {
  if (now.kind !== before.kind || (now.ext.deskHome === true && before.ext.deskHome !== true)) clearPadSelection()
})
plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && clearPadSelection())
onEditKeyChange((_, key) => {
  const pad = parsePadEditKey(key)
  const bookId = plannerStore.getState().dataOf
  if (pad && bookId) selectPad({ kind: 'pad', bookId, ...pad })
  else if (key !== null) clearPadSelection()
})

/** The camera and the desk of the touch forms leave presses there to the layer; those on a picked photo, too. */
export function insideSelectedPaperPad(element: Element | null): boolean {
  if (element?.closest('[data-paper-photo][data-pad-hold]')) return true
  const selected = selectedPad()
  return selected !== null && element?.closest<HTMLElement>('[data-paper-pad]')?.dataset.paperPad === selected.id
}

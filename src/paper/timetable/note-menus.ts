// The menus of notes, of markers and of free cells.

import { markerRemoveLabel } from '../../core/timetable/marker-texts.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { currentMarkerCatalog } from '../../store/shared/markers.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { unlessEscaped } from '../../ui/overlays/until-escape.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { clearNoteSelection, selectedNote } from '../../ui/state/selected-note.ts'
import { copyTimetableNote, pasteNoteAtSlot, pasteOffered, type PasteTarget, pasteWouldWork } from './note-clipboard.ts'

export function timetableNoteMenu(planner: PlannerStore, day: DayKey, id: string): MenuItem[] {
  const copy = (cut: boolean) => () => void copyTimetableNote(planner, day, id, { cut, fromMenu: true })
  const remove = () => {
    if (selectedNote()?.id === id) clearNoteSelection()
    planner.removeNote(day, id)
  }
  return [
    { label: noteTexts('copy'), onSelect: copy(false) },
    { label: noteTexts('cut'), onSelect: copy(true) },
    { kind: 'separator' },
    { label: noteTexts('remove'), danger: true, onSelect: remove },
  ]
}

export function markerMenu(planner: PlannerStore, day: DayKey, id: string, marker: string): MenuItem[] {
  const label = markerRemoveLabel(currentMarkerCatalog(), marker)
  return [{ label, danger: true, onSelect: () => planner.removeNote(day, id) }]
}

/**
 * Offers to paste into a cell. A long press must answer at once and goes by what is known; a right click can wait for the clipboard
 * to be read. Answers whether the menu is shown already.
 */
export function offerPasteMenu(
  planner: PlannerStore,
  target: PasteTarget,
  longPress: boolean,
  show: (items: readonly MenuItem[]) => void,
): boolean {
  const items = [{ label: noteTexts('pasteHere'), onSelect: () => void pasteNoteAtSlot(planner, target) }]
  if (longPress || isTouchForm()) {
    const offered = pasteOffered(planner, target.day)
    if (offered) show(items)
    return offered
  }
  void unlessEscaped(pasteWouldWork(planner, target)).then((works) => works && show(items))
  return false
}

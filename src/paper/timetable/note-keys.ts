// What keys do to timetable notes: they move, write and remove the picked one, and copy and paste.

import { graphemesOf } from '../../core/lettering/breaks.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import { planNoteMove } from '../../core/timetable/notes.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { pageThere } from '../../ui/input/gate.ts'
import { hasPlaceForWord, tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import { mouseRests } from '../../ui/input/titles.ts'
import { beginEdit } from '../../ui/state/editing.ts'
import {
  clearNoteSelection,
  type SelectedNote,
  selectedNote,
  selectNote,
  showNoteHint,
} from '../../ui/state/selected-note.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'
import { copyTimetableNote, isCopiedNote, notePasteTarget, pasteNoteAtSlot, textNoteOf } from './note-clipboard.ts'
import { translate } from '../../core/texts/translate.ts'

/** A plain key for the picked note; true when it was taken. */
export function handleNoteKey(key: string): boolean {
  const picked = selectedNote()
  if (!picked) return false
  const { day, id } = picked
  const note = textNoteOf(plannerStore, day, id)
  if (!note) {
    clearNoteSelection()
    return false
  }
  const step = arrows[key]
  if (step) moveNote(picked, step)
  else if (key === 'Enter') beginEdit(noteEditKey(day, id), 'key')
  else if (key === 'Home' || key === 'End')
    beginEdit(noteEditKey(day, id), 'key', key === 'Home' ? 0 : note.text.length)
  else if (key === 'Delete' || key === 'Backspace') {
    clearNoteSelection()
    // Whoever writes goes on there: with other words, or behind a last letter that was wrong.
    if (sharedStore.getState().tool === 'note') {
      plannerStore.updateNoteText(day, id, key === 'Delete' ? '' : withoutLast(note.text))
      beginEdit(noteEditKey(day, id), 'key')
    } else {
      plannerStore.removeNote(day, id)
      tellWhoTypesOn(translate('글 전체를 지웠어요. Ctrl+Z 로 되돌려요.'))
    }
  } else if (key === 'Escape') clearNoteSelection()
  else return false
  return true
}

const withoutLast = (text: string) => graphemesOf(text).slice(0, -1).join('')

const arrows: Readonly<Record<string, { readonly rows: number; readonly columns: number }>> = {
  ArrowLeft: { rows: 0, columns: -1 },
  ArrowRight: { rows: 0, columns: 1 },
  ArrowUp: { rows: -1, columns: 0 },
  ArrowDown: { rows: 1, columns: 0 },
}

function moveNote({ day, id }: SelectedNote, step: { rows: number; columns: number }): void {
  const note = textNoteOf(plannerStore, day, id)!
  const { notes } = plannerStore.getState().day(day)
  const plan = planNoteMove(note, notes, step, getTimetableClock())
  if (plan.blocked) showNoteHint(id, noteTexts('blocked'))
  else if (!plan.unchanged) plannerStore.moveNote(day, id, plan.span)
  // What is typed next goes on with it, wherever it was pressed.
  selectNote({ day, id })
}

/**
 * On a page that was just asked for, too. Keys that have brought a text may lead it on. After a menu they are commands as before: the next arrow
 * is meant for the page.
 */
async function pasteWhenThere(): Promise<void> {
  await pageThere()
  const target = notePasteTarget()
  const done = target && (await pasteNoteAtSlot(plannerStore, target))
  if (done && 'pasted' in done) selectNote({ day: target.day, id: done.pasted })
}

/** True for words that have a place on the page, where somebody points at a cell or has copied them as a note. */
export function takePastedNote(words: string): boolean {
  const isPointed = !mouseRests() && (notePasteTarget()?.at ?? null) !== null
  if (!isPointed && !isCopiedNote(words)) return false
  void pasteWhenThere()
  return true
}

/** Ctrl with the key of this code; true when the key must go no further. */
export function handleTimetableClipboardKeys(code: string): boolean {
  if (code === 'KeyV') {
    // Which of both the words are for shows once they are there.
    if (!hasPlaceForWord()) void pasteWhenThere()
    // A key that is taken makes no paste event, and only that event carries a picture.
    return false
  }
  const picked = selectedNote()
  if (!picked) return false
  const { day, id } = picked
  if (code === 'KeyA' && textNoteOf(plannerStore, day, id)) {
    beginEdit(noteEditKey(day, id), 'key', 'all')
    return true
  }
  if (code !== 'KeyC' && code !== 'KeyX') return false
  if (copyTimetableNote(plannerStore, day, id, { cut: code === 'KeyX' })) return true
  clearNoteSelection()
  return false
}

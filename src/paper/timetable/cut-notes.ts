// Texts that were cut from a timetable and lie nowhere yet. They are on the disk: what ends the program takes what is in somebody's hand, too.
import { cutToLength } from '../../core/lettering/cut.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import { dayWithWeekday } from '../../core/texts/dates.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import { isEditable } from '../../store/kernel.ts'
import { plannerStore, type PlannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { keptForm } from '../../ui/state/form.ts'

interface CutNote {
  readonly book: string | null
  readonly day: DayKey
  readonly note: DayNote
}

const hand = keptForm('cutNotes')
const inHand = (): readonly CutNote[] => hand.begin<{ notes: readonly CutNote[] }>({ notes: [] }).notes
const keep = (notes: readonly CutNote[]) => (notes.length > 0 ? hand.hold({ notes }) : hand.forget())
const othersThan = (cut: CutNote) => inHand().filter(({ note }) => note.id !== cut.note.id)
const take = (cut: CutNote) => keep([...othersThan(cut), cut])
const letGo = (cut: CutNote) => keep(othersThan(cut))

export const hasCutNotes = (): boolean => inHand().length > 0

/** Whoever takes the step back has it on its page again, and no longer in the hand. */
export function cutIntoHand(planner: PlannerStore, day: DayKey, note: DayNote): void {
  const cut = { book: planner.getState().dataOf, day, note }
  take(cut)
  planner.cutNote(day, note.id)
  planner.addCrossEffect({ undo: () => letGo(cut), redo: () => take(cut) })
}

/** For a text whose pasting was the last step. Undo takes it into the hand again. */
export function takeFromHand(planner: PlannerStore, text: string): void {
  const cut = inHand().findLast(({ note }) => note.text === text)
  if (!cut) return
  letGo(cut)
  planner.addCrossEffect({ undo: () => take(cut), redo: () => letGo(cut) })
}

const stands = (planner: PlannerStore, { day, note }: CutNote) =>
  planner
    .getState()
    .day(day)
    .notes.some(({ id }) => id === note.id)

/** The same text as it stands where it was cut. */
function putBack(planner: PlannerStore, cut: CutNote): CutNote {
  if (stands(planner, cut)) return cut
  const { day, note } = cut
  return { ...cut, note: { ...note, id: planner.pasteNote(day, [note.start, note.end], note.text) } }
}

/** The planner may be read elsewhere while the program is closed. The next start tells what came back. */
export function putBackForClosing(planner: PlannerStore): void {
  const { dataOf } = planner.getState()
  keep(inHand().map((cut) => (cut.book === dataOf ? putBack(planner, cut) : cut)))
}

/** What was in the hand as the program ended comes back once its planner is open, with a word: the person may have written it anew. */
export function bringBackCutNotes(planner = plannerStore): () => void {
  const earlier = new Set(inHand().map(({ note }) => note.id))
  const bringBack = () => {
    const { dataOf } = planner.getState()
    const here = inHand().filter(({ book, note }) => book === dataOf && earlier.has(note.id))
    if (here.length === 0 || !isEditable(planner.getState())) return
    for (const cut of here) {
      putBack(planner, cut)
      letGo(cut)
    }
    tell(here)
  }
  bringBack()
  return planner.subscribe((now, before) => {
    // Not in the middle of what opens the planner.
    if (now.dataOf !== before.dataOf || now.blocked !== before.blocked) queueMicrotask(bringBack)
  })
}

/** So many of them are named, each with its first words. */
const TOLD = { notes: 3, letters: 40 }

function tell(notes: readonly CutNote[]): void {
  const places = notes
    .slice(0, TOLD.notes)
    .map(
      ({ day, note: { start, text } }) =>
        `${dayWithWeekday(day)} ${standardClock.displayClock(start)} ‘${cutToLength(text, TOLD.letters)}’`,
    )
  const more = notes.length > TOLD.notes ? ', …' : ''
  showInfo(noteTexts('cutIsBack', { notes: places.join(', ') + more }))
}

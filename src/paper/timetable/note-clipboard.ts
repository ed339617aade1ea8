// Copies, cuts and pastes timetable notes. The text also goes to the system's clipboard, and one from another program can be pasted.

import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import { bookHasDay } from '../../core/calendar/period.ts'
import { isSkipped } from '../../core/page-plan/hidden-days.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import { noteTexts } from '../../core/timetable/note-texts.ts'
import { type NoteClip, noteClip, noteClipFromText, planNotePaste } from '../../core/timetable/notes.ts'

import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore, type PlannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { copyText } from '../../ui/input/copying.ts'
import { cutWords } from '../../ui/input/limits.ts'
import { inform } from '../../ui/overlays/inform.ts'
import { showToast } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { clearNoteSelection, selectedNote, showNoteHint } from '../../ui/state/selected-note.ts'
import { getTimetableClock } from '../../ui/state/timetable-clock.ts'
import { cutIntoHand, takeFromHand } from './cut-notes.ts'

// The timetables on screen, and the cell that the pointer rests on

export type TimetablePage = 'daily' | 'weekly'

/** With a sign of each that was registered: one that comes may do so before the same one has gone. */
const pages = new Map<string, symbol>()
let pointed: { readonly page: TimetablePage; readonly day: DayKey; readonly slot: number } | null = null

const keyOf = (page: TimetablePage, day: DayKey) => `${page}|${day}`

/** Answers the function that takes the timetable away again. */
export function registerTimetablePage(page: TimetablePage, day: DayKey): () => void {
  const key = keyOf(page, day)
  const sign = Symbol(key)
  pages.set(key, sign)
  return () => {
    if (pages.get(key) === sign) pages.delete(key)
    forgetPointedSlot(page, day)
  }
}

export function rememberPointedSlot(page: TimetablePage, day: DayKey, slot: number): void {
  pointed = { page, day, slot }
}

export function forgetPointedSlot(page: TimetablePage, day: DayKey): void {
  if (pointed?.page === page && pointed.day === day) pointed = null
}

export interface PasteTarget {
  readonly page: TimetablePage
  readonly day: DayKey
  /** The cell as it is shown; null when none is pointed at. */
  readonly at: number | null
}

/** Where a paste by keyboard goes. */
export function notePasteTarget(): PasteTarget | null {
  const { kind } = sharedStore.getState()
  const { front, day, week } = navStore.getState()
  if (kind === 'monthly' || front) return null
  if (pointed?.page === kind && pages.has(keyOf(kind, pointed.day)))
    return { page: kind, day: pointed.day, at: pointed.slot }
  if (kind === 'weekly') return { page: kind, day: week, at: null }
  // With an inserted page in front, the note would land where nobody sees it.
  return pages.has(keyOf(kind, day)) ? { page: kind, day, at: null } : null
}

// The clipboard

interface ClipState {
  readonly clip: NoteClip | null
  /** The system's clipboard could not take the last copy. */
  readonly clipOnly: boolean
  /** Whether the system's clipboard holds text, when that is known. */
  readonly systemText: boolean | null
}

export const timetableClipStore = createStore<ClipState>(() => ({ clip: null, clipOnly: false, systemText: null }))
let writing: Promise<void> | null = null

function putIntoClipboard(clip: NoteClip): void {
  timetableClipStore.setState({ clip, clipOnly: false })
  writing = writeSystemText(clip.text)
}

async function writeSystemText(text: string): Promise<void> {
  const written = await copyText(text)
  if (timetableClipStore.getState().clip?.text !== text) return
  timetableClipStore.setState({ clipOnly: !written, ...(written && { systemText: true }) })
}

/** Whether a paste brings the note that was copied last. */
export function isCopiedNote(text: string): boolean {
  const { clip, clipOnly } = timetableClipStore.getState()
  return clip !== null && (clipOnly || clip.text === text)
}

async function readPasteText(): Promise<string | null> {
  await writing
  const { clip, clipOnly } = timetableClipStore.getState()
  if (clipOnly && clip) return clip.text
  const text = await getBridge()
    .clipboard?.readText()
    .catch(() => null)
  return text ?? null
}

/**
 * Asks whether a long press could offer to paste. Only a press asks, never the focus: it comes just when the program that was copied from
 * closes, and a question that a closing program no longer answers holds up the browser's own pasting for good.
 */
export async function refreshClipboardFlag(): Promise<void> {
  const systemText = await getBridge()
    .clipboard?.hasText()
    .catch(() => null)
  if (typeof systemText === 'boolean') timetableClipStore.setState({ systemText })
}

// Copying

export const textNoteOf = (planner: PlannerStore, day: DayKey, id: string): DayNote | undefined =>
  planner
    .getState()
    .day(day)
    .notes.find((note) => note.id === id && note.kind === 'text')

export interface CopyOptions {
  /** Takes the note away. */
  readonly cut?: boolean
  /** Chosen from a menu, which the touch forms confirm. */
  readonly fromMenu?: boolean
}

/** False when there is no such note. */
export function copyTimetableNote(
  planner: PlannerStore,
  day: DayKey,
  id: string,
  { cut = false, fromMenu = false }: CopyOptions = {},
): boolean {
  const note = textNoteOf(planner, day, id)
  if (!note) return false
  putIntoClipboard(noteClip(note, day))
  if (cut) {
    if (selectedNote()?.id === id) clearNoteSelection()
    cutIntoHand(planner, day, note)
  }
  if (!fromMenu || !isTouchForm()) return true
  if (cut) showToast(noteTexts('cutTouch'), { glyph: 'noteText', undo: planner })
  else showToast(noteTexts('copiedTouch'), { glyph: 'copy' })
  return true
}

// Pasting

/** Days outside of the planner and skipped ones take nothing. */
function canWriteDay(planner: PlannerStore, day: DayKey): boolean {
  const { data, activeBook } = planner.getState()
  return bookHasDay(activeBook(), day) && !isSkipped(data, day)
}

async function pasteClipFor(): Promise<NoteClip | null> {
  const text = await readPasteText()
  const { clip } = timetableClipStore.getState()
  return noteClipFromText(text ?? clip?.text ?? null, clip)
}

/** Whether there is something to paste, as far as is known without reading it. */
export function pasteOffered(planner: PlannerStore, day: DayKey): boolean {
  const { clip, systemText } = timetableClipStore.getState()
  return (clip !== null || systemText === true) && canWriteDay(planner, day)
}

/** Whether a paste would put something there. */
export async function pasteWouldWork(planner: PlannerStore, target: PasteTarget): Promise<boolean> {
  return canWriteDay(planner, target.day) && (await pasteClipFor()) !== null
}

const HINT_MS = 4000

function showPasteHint(): void {
  const id = plannerStore.pushNotice({ level: 'info', message: noteTexts('pointHint') })
  setTimeout(() => plannerStore.dismissNotice(id), HINT_MS)
}

/** The id of the pasted note, or why there is none. */
export async function pasteNoteAtSlot(
  planner: PlannerStore,
  target: PasteTarget,
): Promise<{ pasted: string } | { not: 'nothing' | 'pointHint' | 'closed' | 'blocked' }> {
  const clip = await pasteClipFor()
  if (!clip) return { not: 'nothing' }
  const { day } = target
  const { notes } = planner.getState().day(day)
  const plan = planNotePaste(notes, clip, target, getTimetableClock())
  if ('refused' in plan && plan.refused === 'pointHint') {
    showPasteHint()
    return { not: 'pointHint' }
  }
  if (!canWriteDay(planner, day)) return { not: 'closed' }
  if ('refused' in plan) {
    showNoteHint(plan.by, noteTexts('blocked'))
    return { not: 'blocked' }
  }
  const id = planner.pasteNote(day, plan.span, clip.text)
  takeFromHand(planner, clip.text)
  if (clip.isCut) void inform(cutWords())
  clearNoteSelection()
  return { pasted: id }
}

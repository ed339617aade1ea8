// The record of the field that has the focus, with its caret and the state of an input method: who is writing where. On paper one field at
// a time is written, named by its edit key.
import { useEffect } from 'react'
import { flushSync } from 'react-dom'
import { createStore } from 'zustand/vanilla'
import { isEnding } from '../../core/base/endings.ts'
import { caretAfterStep, linesOf } from '../../core/base/text.ts'
import { MINUTE_MS, PUT_IN_MS, SYLLABLE_MS } from '../../core/base/waits.ts'
import type { DayKey } from '../../core/records/types.ts'
import { keepFieldBehindWindow } from '../input/another-window.ts'
import { endSyllable, isComposing, isEnterKey, syllable } from '../input/composition.ts'
import { leavePageEvents, lostWordsEvents } from '../input/events.ts'
import { blurTextField, focusWhole, isBeneathPanel, isEditableTarget, isOverlayOpen, PICKED } from '../input/focus.ts'
import { ARROW_DELTAS, changesLetters, isLetterKey, undoKeyOf } from '../input/key-code.ts'
import { pressKey } from '../input/keyboard.ts'
import { cutInserted, excessOf, leaveRoomFor, takeWhatFits, tellNoLine } from '../input/limits.ts'
import { clockTimeOf, nowMs } from '../input/motion.ts'
import { pasteWaits, syllableBegins, syllableEnds, waitsForSyllable } from '../input/overtaken.ts'
import { stayBeforeWrap } from '../input/row-end.ts'
import { isTakenOut, keepTakenOut } from '../input/taken-out.ts'
import { putCaret } from '../input/text-height.ts'
import { endTypedAhead, goesAlong, isNobodys, typeAhead } from '../input/type-ahead.ts'
import { areInOneList, editedTaskId, isAmount, parseFieldKey, placeOfEditKey } from '../../store/edit-keys.ts'
import { deviceStore } from './device.ts'
import { unseenStart } from './edit-marks.ts'
import { endNote } from '../overlays/note.ts'
import { clearNoteSelection, selectedNote } from './selected-note.ts'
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

/** Whether somebody writes on that day. What belongs to its week goes by the same name. */
export const isWritingOn = (day: DayKey | null, { key } = editStore.getState()) =>
  placeOfEditKey(key) === day && !/^w[gr]\|/.test(key ?? '')
export const useIsWritingOn = (day: DayKey | null) => useEdit((state) => isWritingOn(day, state))

/** What the window remembers of the writing. It stays when the field is left, until the next one is written. */
interface Writing {
  /** It takes the letters. On paper it goes along from line to line. */
  field: EventTarget | null
  /** The place on paper; null in a window's own fields. */
  key: string | null
  /** The place from which the writing was led there. */
  from: string | null
  /** What stood there when the writing began, so nothing in a new line; null until its field is there. */
  start: string | null
  /** What stands there since something was typed. */
  typed: string | null
  /** Typed before the field was there, and not taken by the page yet. */
  ahead: string | null
  /**
   * Where the caret goes when the field comes, by default to the end. "all" is for a text that is typed over, not typed on, as is a chosen part
   * of it; "next" for words of their own behind the text: they begin a new line of its list, or a blank parts them. "below" is for a line of
   * their own in the same text.
   */
  caret: number | readonly [start: number, end: number] | 'all' | 'next' | 'below' | null
  /**
   * Of a line in a list: begins a free one. False where none is left, undefined for a text that only goes on. Whoever `isLed` to the list from
   * another text may go on behind it.
   */
  newLine: ((isLed: boolean) => boolean | undefined) | undefined
  /** A syllable is half made. */
  readonly composing: boolean
  /** Where the last letter has left the caret. */
  end: number | null
  /** It took something out. */
  deletes: boolean
  /** Its text changes by what the person does there at this moment, not because others have written. */
  isOwnChange: boolean
  /** When the last key went into the field, unless the person has pressed elsewhere or moved on since. */
  at: number
}

export const writing: Writing = {
  field: null,
  key: null,
  from: null,
  start: null,
  typed: null,
  ahead: null,
  caret: null,
  newLine: undefined,
  get composing() {
    return syllable.isOpen
  },
  end: null,
  deletes: false,
  isOwnChange: false,
  at: -Infinity,
}

/** The page answers before anything else can happen. */
function noteOwnChange(): void {
  writing.isOwnChange = true
  setTimeout(() => void (writing.isOwnChange = false))
}

const LEADS_ON = ['Enter', 'Tab', 'ArrowUp', 'ArrowDown']
const BACK = 'Shift+Tab'

/** The last key, if it leads to another text. Nobody has put the caret there: the next word stays apart from what is written. */
let leadsOn: string | null = null

/**
 * Whoever goes through a list by its arrows, or back to a text, adds to the line that they come to, as to a note that they have picked. Any other
 * way the next word is an entry of its own.
 */
let addsToLine = false

/** A key has led to this text from one that is no line of the same list. */
let isLed = false

/**
 * The text behind which somebody begins words of their own, as Enter has led to it, or they went below its end. It holds until they put the caret
 * somewhere or rub something out, and so again once those words are taken back.
 */
let apart: {
  readonly field: EventTarget
  readonly text: string
  readonly isLast?: boolean
  /** Its last line was ended with Enter. */
  readonly isEnded?: boolean
} | null = null

/** Words that follow are taken back without those before. */
function standApart(field: HTMLTextAreaElement, { isLast = false, isEnded = false, adds = false } = {}): void {
  apart = { field, text: field.value, isLast, isEnded }
  addsToLine = adds
  writing.end = null
}

/**
 * Whoever has gone below the end of a text. One that takes any number of lines gets the next one with its first letter, and a list one that is
 * free. Elsewhere on paper none is left.
 */
export const beginBelow = (field: HTMLTextAreaElement): void => standApart(field, { isLast: true })

/** Whoever has come back to a text as a whole: words of their own follow it. */
export function beginNext(field: HTMLTextAreaElement): void {
  if (writing.composing) endSyllable(field)
  putCaret(field, field.value.length)
  standApart(field)
}

/**
 * Whoever begins within what somebody else is just writing there, and has not seen it, goes behind it, into a line of their own where there is one:
 * their sentences would be cut into each other. A line break that they begin with makes that line itself. An amount has no room for two.
 */
function beginBesideOthers(breaksLine = false): void {
  const { key, typed } = writing
  const field = writing.field as HTMLTextAreaElement
  const { value, selectionStart: at, selectionEnd } = field
  const isWords = key !== null && !isAmount(key)
  const from = isWords && typed === null && at === selectionEnd ? unseenStart(key, value) : null
  if (from === null || (from > 0 && at <= from)) return
  const gap = field.enterKeyHint === 'enter' ? '\n' : ' '
  field.setRangeText(breaksLine || value.endsWith(gap) ? '' : gap, value.length, value.length)
  putCaret(field, field.value.length)
}

/** Texts that were left in a new line below their words, by their place. It is not stored, but whoever comes back to the end begins there. */
const endedTexts = new Set<string>()
const endedText = (text: string) => `${writing.key}\n${text.trimEnd()}`

/** Before the writing goes on elsewhere. */
function noteLineEnd(): void {
  const { typed } = writing
  if (typed?.endsWith('\n')) endedTexts.add(endedText(typed))
  else if (typed) endedTexts.delete(endedText(typed))
}

/** Whether the last line of the text that is written was ended with Enter, though that shows no more. */
export const isLineEnded = (text: string): boolean => /[^\n]$/.test(text) && endedTexts.has(endedText(text))

/** Behind a blank of their own nobody has to be led back. */
function meetRowEnd(field: EventTarget | null, inputType?: string): void {
  if (field !== writing.field || !(field instanceof HTMLTextAreaElement)) return
  if (field.selectionStart < field.selectionEnd || field.selectionEnd !== writing.end) stayBeforeWrap(field, inputType)
}

const isApart = (text: string): boolean => apart?.field === writing.field && apart?.text === text

const ONE_LINE = ':is(input, .kit-line):not([type="search"])'

/** A window's own field has as many lines as it says. */
const takesLine = (field: HTMLElement, text: string) =>
  !field.matches(ONE_LINE) && linesOf(text).length < Number(field.dataset.lines ?? Infinity)

const BELONGS_TO_WORD = /^[\s.,:;!?…)\]}%~]/

/** Whoever adds a digit to a line that ends in a number goes on with that number, also with a time or a date: "10:" and "30". */
const isInNumber = (typed: string, before: string) => addsToLine && /^\d/.test(typed) && /\d[:/~-]?$/.test(before)

/** What parts the next words from the text before them: nothing where they go on with it. */
export function gapFor(typed: string, before: string): string {
  if (isApart(before) && apart!.isEnded) return '\n'
  if (!isApart(before) || BELONGS_TO_WORD.test(typed) || !/\S$/.test(before)) return ''
  if (writing.key === null && takesLine(writing.field as HTMLTextAreaElement, before)) return '\n'
  return isAmount(writing.key) || isInNumber(typed, before) ? '' : ' '
}

/** Where the next word stands apart from the text before it, for as long as it is typed. */
let seam: { readonly field: EventTarget; readonly before: string; readonly gap: string } | null = null

/** For a word that a blank has parted from the text `before` it. */
export function followWord(before: string): void {
  seam = { field: writing.field!, before, gap: ' ' }
  fitSeam()
}

/** An ending of the last word stands right behind that, until another letter makes a word of it. So nobody has to know when it is whole. */
function fitSeam(goesOn = false): void {
  const field = writing.field as HTMLTextAreaElement
  if (seam?.field !== field) return
  const { before, gap } = seam
  seam = null
  if (!field.value.startsWith(before + gap)) return
  const typed = field.value.slice(before.length + gap.length)
  const [word] = /^[\p{L}\p{M}\p{N}'’-]*/u.exec(typed)!
  const next = !goesOn && isEnding(word, before) ? '' : ' '
  if (next !== gap) field.setRangeText(next, before.length, before.length + gap.length, typed ? 'preserve' : 'end')
  if (word === typed) seam = { field, before, gap: next }
}

/** The letters of a syllable are left alone until it is whole, and then its field is told. */
function endSeam({ target: field }: Event): void {
  const { value } = field as HTMLTextAreaElement
  if (field === writing.field) fitSeam()
  if ((field as HTMLTextAreaElement).value !== value) field!.dispatchEvent(new InputEvent('input', { bubbles: true }))
}

/** Nothing was typed behind the text yet, and what will be is no part of its last words. */
export const isForOwnWords = (): boolean => writing.caret === 'next' || writing.caret === 'below'

/** Whoever has put the caret somewhere goes on with what is written. */
function meanText(field: EventTarget | null): void {
  if (apart?.field === field) apart = null
  if (isForOwnWords() && field === writing.field) writing.caret = null
}

function followCaret(): void {
  const field = writing.field as HTMLTextAreaElement | null
  // An input method has it in front of the syllable.
  if (field && !writing.composing && field.selectionStart < field.value.length) meanText(field)
}

/** Whoever has corrected a line of a list and writes on begins the next one: the field goes along to it. False where no line is left. */
function beginNewLine(): boolean | undefined {
  const { newLine } = writing
  if (addsToLine || apart?.isEnded) return undefined
  // Wherever the words go, they stay apart there, too.
  leadsOn = 'Tab'
  return (newLine && flushSync(() => newLine(isLed))) ?? (apart?.isLast ? false : undefined)
}

/**
 * A new line or a blank comes with the first letter and goes with it: until then nothing has changed, and undo takes back what was done
 * before.
 */
function partWords(typed = ''): void {
  followCaret()
  const field = writing.field as HTMLTextAreaElement
  const at = field.value.length - typed.length
  const gap = gapFor(typed, field.value.slice(0, at))
  if (!gap) return
  const isBegun = beginNewLine()
  if (isBegun) {
    field.setRangeText(typed, field.value.length, field.value.length, 'end')
    // Behind a full list that may be a text. An input method that has begun a syllable would lose its place later.
    return partWords(typed)
  }
  field.setRangeText(gap, at, at, typed ? 'preserve' : 'end')
  if (isBegun === false && gap === ' ') tellNoLine(field)
  if (gap === ' ') followWord(field.value.slice(0, at))
}

/** It may lead to the next line, which then is another text. */
function followArrow({ key, target }: KeyboardEvent): void {
  const field = target as HTMLTextAreaElement
  const way = ARROW_DELTAS[key]?.[1]
  // In a password or a search each sign counts.
  if (!way || field !== writing.field || !field.type.startsWith('text')) return
  if (field.selectionStart !== field.value.length) return
  const isOneLine = writing.key === null && field.matches(ONE_LINE)
  if (way > 0 && !isOneLine) beginBelow(field)
  else standApart(field, { adds: true })
}

/** The field of a place is there. One that is only drawn anew goes on with what it was. */
export function writeIn(
  field: EventTarget,
  text: string,
  ahead: string | null = null,
  key = editStore.getState().key,
): void {
  const goesOn = key !== null && key === writing.key && writing.start !== null
  if (!goesOn) noteLineEnd()
  Object.assign(writing, { field, ahead }, !goesOn && { key, start: text, typed: ahead })
  if (!goesOn) {
    apart = isForOwnWords() ? { field, text, isEnded: writing.caret === 'below' && /[^\n]$/.test(text) } : null
    beginRuns(field, text)
  }
  if (ahead !== null) runsOf.get(field)?.undo.push(text)
}

/** Words that were begun in another line go on in the one that was just opened. */
export const goOnWith = (typed: string | null): void => void Object.assign(writing, { start: '', typed })

/** Whoever goes through written lines comes to the next one; a new line is followed by a free one. */
export const wasWritten = (): boolean => !!writing.start?.trim()

/** Since the last letter. */
let presses = 0

/** For a press that comes straight from writing: the text at this place is the one that was written. */
export const isJustWritten = (key: string): boolean => writing.key === key && writing.typed !== null && presses === 1

/** Whoever has only come back to a field, or taken back all that was typed there, has nothing of theirs in it. */
export const isChanged = (field: EventTarget | null): boolean =>
  field === writing.field && isEditableTarget(field) && writing.typed !== null && writing.typed !== writing.start

/** Once the syllable that is being made is whole, and its field has heard of it. The next one begins right behind it. */
export function afterSyllable(run: () => void): void {
  if (!writing.composing && !isTakenOut()) return run()
  const listening = new AbortController()
  const { signal } = listening
  let late: ReturnType<typeof setTimeout> | undefined
  const stop = () => {
    listening.abort()
    clearTimeout(late)
  }
  const whole = () => {
    stop()
    queueMicrotask(run)
  }
  /** Where it was rubbed out, nothing follows, or the next one. */
  const awaitIt = () => {
    late = setTimeout(() => {
      stop()
      afterSyllable(run)
    }, PUT_IN_MS)
  }
  addEventListener('compositionend', ({ data }) => (data ? whole() : awaitIt()), { signal })
  addEventListener('input', (input) => (input as InputEvent).isComposing || whole(), { signal })
  if (!writing.composing) awaitIt()
}

/** A text that is written in a field with all of its words. */
export const TAKES_WHOLE_SYLLABLES = 'data-whole-syllables'

/** A field that is given other words would drop one that is half made. */
export async function wholeSyllable(): Promise<void> {
  const end = setTimeout(() => endSyllable(document.activeElement as HTMLElement), SYLLABLE_MS)
  await new Promise<void>(afterSyllable)
  clearTimeout(end)
}

const runs = new Set<() => void>()

/** Called before a letter that does not go on with the last ones, as a plain text box parts what its undo takes back. */
export function onNewRun(listener: () => void): () => void {
  runs.add(listener)
  return () => void runs.delete(listener)
}

const BREAKS_RUN = /Paste|Drop|Cut|Break|Paragraph|Replacement/
/** A run of its own: what is typed after it is taken back first. */
const IS_RUN = /Paste|Drop/
let wasRun = false

/** When the last letter came. */
let letterAt = Infinity

/** What the undo keys of one field lead back and forth to: its text before each run. */
interface Runs {
  readonly undo: string[]
  readonly redo: string[]
  /** What the last letter has left. Another text has been written elsewhere since. */
  left: string
}

const runsOf = new WeakMap<EventTarget, Runs>()
function beginRuns(field: EventTarget, text: string): void {
  runsOf.set(field, { undo: [], redo: [], left: text })
  leaveRoomFor(field, text)
  lately = []
}

/** What follows goes on with them, also if they were typed before the field was there. */
export function lettersAreIn(field: HTMLTextAreaElement): void {
  writing.end = field.selectionEnd
  const own = runsOf.get(field)
  if (own) own.left = field.value
}

/**
 * On paper the planner keeps them, but for a card that hands its words over later. A field that only waits for a letter, as that of a picked
 * note, has none.
 */
const hasOwnRuns = (field: EventTarget | null): field is HTMLTextAreaElement =>
  field === writing.field &&
  isEditableTarget(field) &&
  (writing.key === null || (field as Element).hasAttribute('data-own-undo'))

/**
 * The browser's own steps part a run at each syllable and wherever the page takes something away, and no longer fit once the page has set
 * the text: they would bring back words that were rubbed out long ago. True when something was taken back or done again.
 */
function stepRun(event: Event, way: 'undo' | 'redo'): boolean {
  const { target: field } = event
  const runs = hasOwnRuns(field) && runsOf.get(field)
  if (!runs) return false
  const [from, to] = way === 'undo' ? [runs.undo, runs.redo] : [runs.redo, runs.undo]
  // A full field has refused letters.
  while (from.at(-1) === runs.left) from.pop()
  // What others have written since stays.
  const text = field.value === runs.left ? from.pop() : undefined
  // A key that takes back nothing here may do so in the planner. The browser's own step comes as another event.
  if (text !== undefined || event.type !== 'keydown') event.preventDefault()
  if (text === undefined) return false
  to.push(runs.left)
  // Fields for dates and numbers have no caret.
  const { selectionEnd: at } = field
  const caret = typeof at === 'number' ? caretAfterStep(runs.left, at, text) : null
  leaveRoomFor(field, text)
  field.select()
  // What comes again is parted already.
  const parted = apart
  apart = seam = null
  document.execCommand(text ? 'insertText' : 'delete', false, text)
  apart = parted
  if (caret !== null) putCaret(field, caret)
  wasRun = true
  return true
}

function followRun(event: Event, inputType: string): void {
  const { target } = event
  if (target !== writing.field) return
  const { selectionStart, selectionEnd } = target as HTMLTextAreaElement
  const deletes = inputType.startsWith('delete')
  const goesOn = writing.composing || (selectionStart === writing.end && selectionEnd === writing.end)
  // Words that follow later are taken back without those from before, the last syllable of which may have stayed open.
  const hasRested = clockTimeOf(event) - letterAt > MINUTE_MS
  letterAt = clockTimeOf(event)
  const isNew = wasRun || hasRested || !goesOn || BREAKS_RUN.test(inputType) || (deletes && !writing.deletes)
  if (writing.typed !== null && isNew) for (const listener of runs) listener()
  writing.deletes = deletes
  wasRun = IS_RUN.test(inputType)
  if (!hasOwnRuns(target)) return
  if (!writing.composing && runsOf.get(target)?.left !== target.value) beginRuns(target, target.value)
  const { undo, redo } = runsOf.get(target)!
  if (isNew || !undo.length) undo.push(target.value)
  redo.length = 0
}

/** A command of another window may be heard so long after letters that were typed behind it. */
const HEARD_WITHIN_MS = 3000

/** When the last key was pressed, since the last press of the hand. A busy window puts its letter in later. */
let keyAt: number | null = null

/** What stood in the field before each of its last letters. */
let lately: readonly { readonly at: number; readonly text: string }[] = []

function noteLetter(event: Event): void {
  const { value: text, selectionEnd } = event.target as HTMLTextAreaElement
  // Fields for dates and numbers have no caret.
  if (event.target !== writing.field || typeof selectionEnd !== 'number') return
  const at = keyAt ?? clockTimeOf(event)
  lately = [...lately.filter((letter) => letter.at > at - HEARD_WITHIN_MS), { at, text }]
}

/** Of a text whose last letters were taken back. */
export interface TakenBack {
  readonly words: string
  /** False once somebody writes elsewhere. */
  putBack(): boolean
}

/** What the person did at that time came before all that was typed since. Null where there is none. */
export function takeBackSince(at: number): TakenBack | null {
  const field = writing.field as HTMLTextAreaElement
  const before = lately.find((letter) => letter.at > at)?.text
  if (field !== document.activeElement || before === undefined) return null
  if (writing.composing) endSyllable(field)
  const { value, selectionEnd: end } = field
  const write = (text: string, caret: number) => {
    field.setRangeText(text, 0, field.value.length)
    putCaret(field, caret)
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  }
  // A syllable that was open has changed with them.
  let start = 0
  while (start < end - Math.max(0, value.length - before.length) && value[start] === before[start]) start++
  write(before, before.length - (value.length - end))
  const taken = lately
  lately = []
  return {
    words: value.slice(start, end),
    putBack() {
      const goesOn = field === document.activeElement && field.value === before
      if (goesOn) {
        write(value, end)
        lately = taken
      }
      return goesOn
    },
  }
}

/** They belong to the words that are typed. */
export const BESIDE_LETTERS: readonly string[] = [' ', 'Enter', 'Tab', 'Backspace', 'Delete']

/** How far the person has scrolled a panel since the last key. */
let scrolled: { readonly panel: Element; readonly top: number } | null = null

/** The press that ends a syllable brings its field back into sight, and would go to what lies there then. */
function stayScrolled(): void {
  if (scrolled) scrolled.panel.scrollTop = scrolled.top
  scrolled = null
}

/** What is picked asks only whether a letter is pressed. */
const ANY_LETTER = { key: 'Process', code: 'KeyA', keyCode: 229, shiftKey: false }

/**
 * A picked note or pad is written from the press of a letter on. An input method that answers when its key is up already has kept that press
 * from the page, and words that are pasted or dictated have none.
 */
function beginPicked({ target }: Event): void {
  if (target instanceof Element && target.matches(PICKED)) pressKey(target, ANY_LETTER)
}

/** Heard before anything else in the window. */
const heard: { readonly [Type in keyof WindowEventMap]?: (event: WindowEventMap[Type]) => void } = {
  focusin({ target }) {
    noteLineEnd()
    if (target === writing.field || !isEditableTarget(target)) return
    const { value: start } = target as HTMLTextAreaElement
    Object.assign(writing, { field: target, key: null, start, typed: null, end: null, newLine: undefined })
    if (runsOf.get(target!)?.left !== start) beginRuns(target!, start)
  },
  // A field that goes away in mid-syllable tells nothing else. Whoever rests in the next one would pass for writing there.
  focusout: () => void (syllable.isOpen = false),
  beforeinput(event) {
    noteOwnChange()
    if (pasteWaits(event)) return event.stopImmediatePropagation()
    // As a menu asks for it.
    if (event.inputType.startsWith('history')) {
      // The browser goes to whatever was written last, and the next letters would follow.
      if (isBeneathPanel(event.target as Element)) event.preventDefault()
      else stepRun(event, event.inputType === 'historyUndo' ? 'undo' : 'redo')
      return
    }
    // What is pasted beside a picked note becomes one of its own.
    if (event.data && !(selectedNote() && event.inputType === 'insertFromPaste')) beginPicked(event)
    followCaret()
    const { target, data } = event
    if (!writing.composing) meetRowEnd(target, event.inputType)
    const breaksLine = event.inputType === 'insertLineBreak'
    if (target === writing.field && (data || breaksLine) && !writing.composing) beginBesideOthers(breaksLine)
    // A full line has no room for a letter of the next one.
    const { value: before } = target as HTMLTextAreaElement
    if (target === writing.field && data && gapFor(data, before)) beginNewLine()
    followRun(event, event.inputType)
    noteLetter(event)
    takeWhatFits(event)
  },
  input(event) {
    noteOwnChange()
    // Until the syllable is whole nobody else hears of what finds no room.
    if (writing.composing && excessOf(event as InputEvent) > 0) return event.stopImmediatePropagation()
    const { data } = event as InputEvent
    const field = event.target === writing.field ? (event.target as HTMLTextAreaElement) : null
    // What was told about a text that was cut is not about a shorter one in its place, nor does it outlast an undo. An input method takes a
    // syllable out to put it in as a whole.
    const isShorter = !writing.composing && field && field.value.length < (runsOf.get(field)?.left.length ?? 0)
    if (isShorter) endNote(field)
    if (field && data) partWords(data)
    if (field && !writing.composing) fitSeam()
    cutInserted(event as InputEvent)
    if (!field) return
    writing.typed = field.value
    presses = 0
  },
  compositionstart(event) {
    beginPicked(event)
    syllableBegins(event)
    meetRowEnd(event.target)
    followRun(event, 'insertCompositionText')
    if (event.target === writing.field) {
      beginBesideOthers()
      partWords()
      fitSeam(true)
    }
    syllable.isOpen = true
  },
  scroll({ target: panel }) {
    const isAround = writing.composing && panel instanceof Element && panel !== writing.field
    if (isAround) scrolled = { panel, top: panel.scrollTop }
  },
  compositionend(event) {
    syllable.isOpen = false
    stayScrolled()
    endSeam(event)
    syllableEnds(event)
  },
  keydown(event) {
    const { key, target } = event
    noteOwnChange()
    keyAt = clockTimeOf(event)
    if (changesLetters(key)) return
    scrolled = null
    interrupted = null
    isLeft = isEditableTarget(target) && !event.ctrlKey && !event.metaKey && !event.altKey
    if (waitsForSyllable(event)) return event.stopImmediatePropagation()
    if (!isLetterKey(event) && !isComposing(event) && key !== 'Backspace') seam = null
    leadsOn = key === 'Tab' && event.shiftKey ? BACK : LEADS_ON.includes(key) ? key : null
    // With Alt it moves the line, and the word in it goes on.
    if (isLeft) followArrow(event)
    const way = isComposing(event) ? null : undoKeyOf(event)
    if (way) endNote()
    if (way && stepRun(event, way)) return event.stopImmediatePropagation()
    // A field that got another text in mid-syllable has told nobody. A key that has waited knows nothing of the syllable after it.
    if (event.isTrusted && !isComposing(event)) syllable.isOpen = false
    // Also where the caret stands there already.
    const isEnd = key === 'End' && target instanceof HTMLTextAreaElement && isLineEnded(target.value)
    if (isEnd && (event.ctrlKey || event.metaKey)) standApart(target, { isEnded: true })
    else if (!isEnd && /^(End|ArrowRight|Backspace|Delete)$/.test(key)) meanText(target)
    // Behind a text on paper that has no next line.
    const isDone = writing.key !== null && isEnterKey(event) && (target as HTMLElement).enterKeyHint === 'done'
    if (key === 'Escape' || key in ARROW_DELTAS || isDone) writing.at = -Infinity
    // Whoever has looked something up goes on with what was found.
    else if (isEditableTarget(target) && !(target as Element).matches('[type="search"]'))
      writing.at = isLetterKey(event) || BESIDE_LETTERS.includes(key) ? nowMs() : -Infinity
  },
  pointerdown({ target }) {
    presses++
    meanText(target)
    // The press ends it.
    if (!writing.composing) seam = null
    leadsOn = null
    isLeft = false
    interrupted = keyAt = null
    writing.at = -Infinity
  },
  // As on a button that takes the last step back.
  click: noteOwnChange,
  blur: ({ target }) => void (target === window && (writing.at = -Infinity)),
}

/** Once the page has taken the letter or the syllable, and perhaps cut or rewritten the text. */
function noteTaken({ target }: Event): void {
  if (target === writing.field) queueMicrotask(() => lettersAreIn(target as HTMLTextAreaElement))
}

/**
 * A window's field of one line is done with Enter, also where that was refused: what is typed on is no part of a name, a time or an amount. One
 * that is empty now waits for the next.
 */
function endLine(event: KeyboardEvent): void {
  const field = event.target as HTMLInputElement
  if (!isEnterKey(event) || !isEditableTarget(field) || !field.matches(ONE_LINE)) return
  // The key still has to send its form.
  if (event.defaultPrevented ? field === document.activeElement && field.value : !field.form) field.blur()
}

type LineField = HTMLInputElement | HTMLTextAreaElement

/** Up and down are of no use in one line. From one of several fields that stand in a column they lead to the next, as Tab does. */
function leadDownColumn(event: KeyboardEvent): void {
  const { key, target, defaultPrevented, altKey, ctrlKey, metaKey, shiftKey } = event
  const way = ARROW_DELTAS[key]?.[1]
  const field = target as LineField
  if (!way || defaultPrevented || altKey || ctrlKey || metaKey || shiftKey || isComposing(event)) return
  // In one for times and numbers they count.
  if (!isEditableTarget(field) || !field.matches(ONE_LINE) || field.selectionStart === null) return
  const left = (each: Element) => Math.round(each.getBoundingClientRect().left)
  const panel = field.closest('[role="dialog"]') ?? document
  const column = [...panel.querySelectorAll<LineField>(ONE_LINE)].filter(
    (each) => isEditableTarget(each) && !each.disabled && each.checkVisibility() && left(each) === left(field),
  )
  const next = column[column.indexOf(field) + way]
  // The browser would put the caret in front of its words.
  if (next || way < 0) event.preventDefault()
  if (next) focusWhole(next)
}

if (typeof document !== 'undefined') {
  keepFieldBehindWindow()
  keepTakenOut()
  for (const [type, listener] of Object.entries(heard)) addEventListener(type, listener as EventListener, true)
  for (const type of ['input', 'compositionend']) addEventListener(type, noteTaken)
  addEventListener('keydown', endLine)
  addEventListener('keydown', leadDownColumn)
  document.addEventListener('selectionchange', followCaret)
}

let gate: EditGate | null = null
export function setEditGate(next: EditGate | null): void {
  gate = next
}

export function beginEdit(key: string, reason = 'other', caret: Writing['caret'] = leadsOn ? 'next' : null): void {
  const { key: from } = editStore.getState()
  if (from === key || gate?.(key, reason) === false) return
  const isInList = areInOneList(from, key)
  const isPicked = leadsOn === null && parseFieldKey(key)?.kind === 'note'
  addsToLine = isPicked || leadsOn === BACK || (leadsOn !== null && leadsOn in ARROW_DELTAS && isInList)
  isLed = leadsOn !== null && !areInOneList(from ?? writing.key, key)
  noteLineEnd()
  // First, as the field may come at once.
  Object.assign(writing, { key, from, start: null, typed: null, caret, newLine: undefined })
  editStore.setState({ key })
}

/** A place on paper in which somebody writes, or has written until a panel took the keys. */
export interface LeftWriting {
  readonly key: string
  readonly caret: number | 'next' | 'below'
  readonly times: number
}

/** How often all places were left for good. The next planner may have the same ones. */
let timesLeft = 0

/** The program has ended it, and the person has done nothing since. */
let interrupted: LeftWriting | null = null
/** The person has left it by a key of their own in the field, such as Enter or Escape, or for something else to write: what that ends is ended. */
let isLeft = false

/** For a press on something else to write. The field may stay until that has one, and take its first letters. */
export const leaveWriting = (): void => void (isLeft = true)

/** A soft keyboard that has gone does not come back by itself. */
function writtenNow(): LeftWriting | null {
  const { key } = editStore.getState()
  const { activeElement: field } = document
  if (key === null || field !== writing.field || deviceStore.getState().keyboard.visible) return null
  return { key, caret: (field as HTMLTextAreaElement).selectionEnd, times: timesLeft }
}

/** For a panel that is about to take the keys: the writing that it interrupts. */
export const interruptedWriting = (): LeftWriting | null => writtenNow() ?? interrupted

/** The place may be gone by now. */
export function goOnWriting({ key, caret, times }: LeftWriting): void {
  if (editStore.getState().key !== null || times !== timesLeft) return
  flushSync(() => beginEdit(key, 'other', caret))
  if (document.activeElement !== writing.field) endEditIf(key)
}

/** For whoever turns away from what was asked for, before it has come or without an answer: what follows is no part of that. */
export function turnBackTo(left: LeftWriting | null): void {
  endTypedAhead()
  if (left) queueMicrotask(() => isNobodys() && goOnWriting(left))
}

/** Ends writing on paper. What was typed is kept: the field commits it when it loses the focus. */
export function endEdit(letGo: () => void = blurTextField): void {
  interrupted = isLeft && !isOverlayOpen() ? null : (writtenNow() ?? interrupted)
  clearNoteSelection()
  editStore.setState({ key: null })
  letGo()
}

/**
 * Before something opens that is written at once: a field that has the letters goes along to it, as it does to the next line. Where there is
 * none, one is there before the form is drawn, so that an input method hears of it in time. `keep` gets the words of whoever begins something
 * else before the form is there; without it they are told that these went nowhere.
 */
export const endEditForForm = (keep: (words: string) => void = () => void lostWordsEvents.emit()): void =>
  endEdit(() => {
    const { activeElement, body } = document
    // What is searched is no text that has to end first.
    const isFree = activeElement === body || activeElement!.matches('[type="search"]')
    if (isFree || goesAlong.has(activeElement!)) typeAhead().orElse((words) => words && keep(words))
    else blurTextField()
  })

/** Writing ends with its planner. */
export function leavePlanner(): void {
  timesLeft++
  if (editStore.getState().key !== null) endEdit()
}

/** Whoever has begun to write in another window does not come back to what was written or picked here, whatever gives this one the keys again. */
export function leaveForWindow(): void {
  timesLeft++
  endEdit()
}

let outlastsTurn = false

/** For a text whose caret runs onto the next page and turns it. */
export const letEditOutlastTurn = (on: boolean): void => void (outlastsTurn = on)

export function endEditForTurn(): void {
  leavePageEvents.emit()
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
  // That was its place in this text.
  else writing.caret = null
  for (const listener of [...first, ...others]) {
    try {
      listener(previous.key, state.key)
    } catch (error) {
      console.error('editing listener failed', error)
    }
  }
})

// The guard against shortcuts by accident. It remembers what the hands did last. After a command by key the next letter is one at once. After
// all else, such as a press on paper, a page that was opened or a line that has ended, a letter may begin a word: it is a command only if no
// other follows. Whoever has just written is still writing, and whose words go nowhere is told so once for each line of them: no blank and no
// Enter of theirs presses a button. Combinations with Ctrl and Alt go on working.
import { translate } from '../../core/texts/translate.ts'
import { movedBeyond, pressSlop } from '../../core/timetable/strokes.ts'
import { isAmount } from '../../store/edit-keys.ts'
import { inform, keepInformed } from '../overlays/inform.ts'
import {
  BESIDE_LETTERS,
  goOnWriting,
  interruptedWriting,
  type LeftWriting,
  TAKES_WHOLE_SYLLABLES,
  wholeSyllable,
  writing,
} from '../state/editing.ts'
import { isTouchForm } from '../state/device.ts'
import { isComposing } from './composition.ts'
import { isTaken, lostWordsEvents, pasteEvents } from './events.ts'
import { isEditableTarget, isOverlayOpen, PICKED } from './focus.ts'
import { changesLetters, isLetterKey, keyCodeOf } from './key-code.ts'
import { keepPasted, pasteWords, takesLetters, typeKept } from './keyboard.ts'
import { nowMs } from './motion.ts'
import {
  arePressLetters,
  beginAhead,
  endTypedAhead,
  FOR_NOBODY,
  HAS_WORDS,
  isNobodys,
  isReadyField,
  restAgain,
  typeAhead,
} from './type-ahead.ts'

const PAUSE_MS = 2000

/** Also where no field takes the letters. */
export const isStillWriting = (withinMs = PAUSE_MS): boolean => nowMs() - writing.at < withinMs

/** What lies over all places to write, each with the words for what leads back to them. */
let covers: readonly (() => string)[] = []

const noPlace = () => covers.at(-1)?.() ?? translate('쓰고 싶은 곳을 먼저 눌러 주세요.')

/** For what keeps the page from the hands for a while. Returns a function that ends it. */
export function coverPlaces(reason: () => string): () => void {
  const change = (next: typeof covers) => {
    covers = next
    // Whoever is typing is told of the page as it is now.
    tellWhoTypesOn()
  }
  change([...covers, reason])
  return () => {
    change(covers.filter((each) => each !== reason))
    void import('../overlays/toast.ts').then(({ endInfo }) => endInfo(reason()))
  }
}

interface Nowhere {
  readonly reason: string
  /** For a row of several fields, or behind one: what comes after a Tab is the rest of the same entry, and no part of the next text. */
  readonly isEntry?: boolean
  /** Writes the word in the text that Enter or Esc has ended, if that takes more, or on the page that was opened. False where that is gone. */
  readonly writeOn?: () => boolean
  /** As a line of its own. */
  readonly isBelow?: boolean
  /** A phone has no field that could hold a letter until a second one follows: none is a command there. */
  readonly atOnce?: boolean
  /** Of the line that is being typed, or of those before it. */
  told?: 'this line' | 'lines before'
  /** Letters have followed each other there. One alone may have been a command that came too soon. */
  hasWords?: boolean
}

interface Letter {
  /** When it was typed. A busy window hears of the next key much later. */
  readonly at: number
  readonly code: string
  readonly inField: boolean
  /** By a command, by what has the focus, or by a field that was ready for it. */
  isAnswered(): boolean
}

/** The last one, until a key or a press leads elsewhere. */
let letter: Letter | null = null

/**
 * Whether a key belongs to words that no field takes. However long somebody thinks, only what they do ends them. Wherever the focus is by now, it
 * presses no button then: right behind a letter that nobody has answered, that one is enough. Whoever has filled a field may confirm that with
 * Enter, also where the field is gone.
 */
const goesOn = ({ key, timeStamp }: KeyboardEvent): boolean =>
  nowhere?.hasWords === true ||
  (letter !== null && timeStamp - letter.at < PAUSE_MS && !letter.isAnswered() && (!letter.inField || key === ' '))

/** Why a word that begins now goes nowhere; null while the hands give commands by key. */
let nowhere: Nowhere | null = null

export const hasPlaceForWord = (): boolean => nowhere?.writeOn !== undefined

/** The hands have done something after which a word may follow. If it does, and no field takes it, this is said. */
export const tellWhoTypesOn = (reason = noPlace(), isEntry = false): void => void (nowhere = { reason, isEntry })

const goOnIn = (left: LeftWriting | null): void =>
  void (nowhere = { reason: noPlace(), ...(left && { writeOn: () => writeOn(left), isBelow: left.caret === 'below' }) })

/** For a press that opens a page to write on, or brings its line near: `begin` opens a text for the word that follows. */
export const wordBegins = (begin: () => void): void =>
  void (nowhere = { reason: noPlace(), writeOn: () => (begin(), true), atOnce: isTouchForm() })

/** For Enter that ends a text of several lines: whoever types on at once goes on with it, on a new one. */
export function goOnBelow(): void {
  const left = interruptedWriting()
  goOnIn(left && { ...left, caret: 'below' })
}

/** Esc may have been for an input method or a selection: whoever types on at once goes on where they were. */
function goOnThere(field: HTMLTextAreaElement): void {
  const left = interruptedWriting()
  const isAtEnd = left?.caret === field.value.length
  // No digit may join an amount.
  goOnIn(left && !isAmount(left.key) ? { ...left, caret: isAtEnd ? 'next' : left.caret } : null)
}

/** False where the words have no text to go on with. */
function writeOn(left: LeftWriting): boolean {
  // The first letter waits there, perhaps as a syllable that is being made.
  const ahead = heldField() ? typeAhead() : null
  // A text that does not go on with that field is given its letters.
  ahead?.orElse((words) => queueMicrotask(() => takesLetters() && typeKept(words)))
  const place = `[${TAKES_WHOLE_SYLLABLES}][data-writing-place="${CSS.escape(left.key)}"]`
  if (!ahead || !writing.composing || !document.querySelector(place)) return resume(left)
  void wholeSyllable().then(() => (ahead.waits() && resume(left)) || refuseToWrite())
  return true
}

function resume(left: LeftWriting): boolean {
  goOnWriting(left)
  const goesOn = document.activeElement === writing.field
  if (!goesOn) endTypedAhead()
  return goesOn
}

/** It has the first letter of a word for the text that was left. */
function heldField(): HTMLTextAreaElement | null {
  const field = document.activeElement as HTMLTextAreaElement | null
  return nowhere?.writeOn && field?.dataset.waitingField === HAS_WORDS ? field : null
}

/** A letter that may begin a word stays in the field that has the keys while nothing is written. Where there is none, the word would lose it. */
function holdFirst(event: KeyboardEvent): void {
  if (!isReadyField(event.target)) return tellWhoTypesOn()
  const field = event.target as HTMLTextAreaElement
  field.dataset.waitingField = HAS_WORDS
  if (!isComposing(event)) field.value += event.key
}

/** Whoever asks for a place to write types on at once, also where none is left. */
export function refuseToWrite(reason = noPlace(), isEntry = false): void {
  tellWhoTypesOn(reason, isEntry)
  typeNowhere()
}

function typeNowhere(event?: KeyboardEvent): void {
  const [key, at, code] = event ? [event.key, event.timeStamp, keyCodeOf(event)] : ['', nowMs(), '']
  const hasPaused = !isStillWriting()
  writing.at = nowMs()
  nowhere ??= { reason: noPlace() }
  const isNext =
    event && isLetterKey(event) && !letter?.inField && letter?.isAnswered() === false && letter.code !== code
  if (key === 'Enter') nowhere.hasWords = false
  // Without a key they were taken out of a field.
  else if (isNext || (!event && letter?.inField)) nowhere.hasWords = true
  // Whoever means to press a button by these, again and again, is heard after the pause.
  if (key !== 'Enter' && key !== ' ') letter = { at, code, inField: false, isAnswered: () => false }
  if (key === 'Enter' && nowhere.told) nowhere.told = 'lines before'
  else if (nowhere.told === 'this line' && !hasPaused) void keepInformed(nowhere.reason)
  else {
    nowhere.told = 'this line'
    void inform(nowhere.reason)
  }
}

/** In a word the next letter comes sooner, also from a slow hand. */
const NEXT_LETTER_MS = 400

/** A letter that is a command if it stays alone. */
let first: {
  readonly code: string
  readonly run: () => boolean
  readonly timer: ReturnType<typeof setTimeout>
} | null = null

/** Runs the command of a letter, unless that begins a word. `command` answers false if it has none. */
export function runUnlessWord(event: KeyboardEvent, command: () => boolean): void {
  let isAnswered = false
  const code = keyCodeOf(event)
  letter = { at: event.timeStamp, code, inField: false, isAnswered: () => isAnswered }
  const run = () => {
    isAnswered = command()
    if (isAnswered) nowhere = null
    return isAnswered
  }
  if (nowhere === null) return void run()
  first = { code, run, timer: setTimeout(runFirst, NEXT_LETTER_MS) }
}

/** For a letter that comes before the page does, which a word is meant for. Without a `command` it does nothing where it stays alone. */
export function waitForWord(event: KeyboardEvent, command = () => false): void {
  // A gallery that still leaves hides the next letters of the word from `onKey`.
  if (isStillWriting()) return typeNowhere(event)
  if (!nowhere?.writeOn) tellWhoTypesOn()
  runUnlessWord(event, command)
}

/** The next letter is here, but has to wait until another window has answered. Until then no time tells what the first one is. */
export const keepFirst = (): void => clearTimeout(first?.timer)

/** Also for one that stands in a text by now. */
export function takeFirst() {
  const taken = first
  first = null
  clearTimeout(taken?.timer)
  return taken
}

function runFirst(): void {
  const field = heldField()
  // What the command opens gets no letter from it.
  if (field) field.dataset.waitingField = FOR_NOBODY
  const isOver = takeFirst()?.run() ?? true
  if (!field) return
  if (isOver) restAgain(field)
  // A slow hand may go on with it.
  else field.dataset.waitingField = HAS_WORDS
}

/** For what lies over the page and has no use for the key. A word that is kept from the page goes nowhere, and is told of. */
export function keepFromPage(event: KeyboardEvent): void {
  event.preventDefault()
  event.stopImmediatePropagation()
  if (isLetterKey(event)) waitForWord(event)
}

/** Follows all keys and presses of the window, before anything else takes them. */
export function followWriting(): void {
  // Whoever has just opened the window may begin with a word.
  tellWhoTypesOn()
  addEventListener('keydown', onKey, true)
  addEventListener('pointerdown', onPress, true)
  addEventListener('pointerup', onLift, true)
  // It turns pages.
  addEventListener('wheel', () => tellWhoTypesOn(), { capture: true, passive: true })
  addEventListener('paste', onPaste)
  addEventListener('beforeinput', onInsert, true)
  lostWordsEvents.on(() => refuseToWrite())
}

/** Words that come at once, without the letters of a keyboard, go where typed ones would. False where those have no place. */
export function beginWith(words: string): boolean {
  if (!nowhere?.writeOn?.()) return false
  // A field that is taken as it is keeps no signs for what comes later.
  if (!beginAhead(arePressLetters() ? keepPasted(words) : words)) pasteWords(words)
  return true
}

function onPaste(event: ClipboardEvent): void {
  const { target, clipboardData, defaultPrevented } = event
  const words = clipboardData?.getData('text/plain') ?? ''
  if (defaultPrevented || isEditableTarget(target) || document.querySelector(PICKED)) return
  if (hasPlaceForWord() && (isTaken(pasteEvents, words) || (words.trim() && beginWith(words))))
    return event.preventDefault()
  // A timetable takes them, or says where.
  if (!words.trim() || document.querySelector('[data-timetable]:not([inert] *)')) return
  // So may others yet.
  setTimeout(() => event.defaultPrevented || typeNowhere())
}

/** A voice or a table of signs writes without keys. A letter alone has one that was heard, and may be a command. */
function onInsert(event: InputEvent): void {
  const { target, data, inputType } = event
  if (inputType !== 'insertText' || !data || data.length < 2) return
  if (!isReadyField(target) || !isNobodys(target as HTMLElement)) return
  event.preventDefault()
  if (!beginWith(data)) typeNowhere()
}

/** Ctrl+V brings words, and is no command that ends the place for them. */
const isPaste = (event: KeyboardEvent) => /^(Control|Meta)$/.test(event.key) || keyCodeOf(event) === 'KeyV'

function endWords(): void {
  letter = null
  delete nowhere?.hasWords
}

let press: PointerEvent | null = null

function onPress(event: PointerEvent): void {
  runFirst()
  endWords()
  press = event
}

/**
 * Paper looks as if one could write on all of it, also on what was just chosen or made in a panel. Whoever drags over paper paints or moves
 * something, and takes the next pen by key.
 */
function onLift(event: PointerEvent): void {
  const on = press?.target instanceof Element ? press.target : null
  const from = { x: press?.clientX ?? 0, y: press?.clientY ?? 0 }
  const drags = movedBeyond(from, { x: event.clientX, y: event.clientY }, pressSlop(event.pointerType))
  // Whoever has marked a line by hand goes on in words as often as with another tool.
  if (on?.closest('[data-ink-surface]:not([data-ink-surface=""])'))
    tellWhoTypesOn(translate('필기 도구를 들고 있어요. Esc 를 누르면 글을 쓸 수 있어요.'))
  else if (drags && on?.closest('[data-page-pos]')) nowhere = null
  else if (on?.closest('[data-timetable]'))
    tellWhoTypesOn(translate('타임테이블에는 ‘글씨’를 고른 다음 칸을 눌러 적어 주세요.'))
  else if (on?.matches('[data-desk-spread]:has([data-memo-page])'))
    tellWhoTypesOn(translate('이 쪽에는 메모지를 붙여요. 쓰려면 메모지를 눌러 주세요.'))
  else tellWhoTypesOn()
}

/**
 * A menu goes to its rows by letter, and the gallery finds pages. Other panels are like a page: they may have commands by letter, but not for
 * whoever is still writing.
 */
function goesByLetters(): boolean {
  const panel = [...document.querySelectorAll('[role="menu"], [aria-modal="true"]')].at(-1)
  if (!panel?.matches('[role="menu"], :has([type="search"])')) return false
  return ![...panel.querySelectorAll(':is(textarea, input):not([type="search"])')].some(isEditableTarget)
}

/** Beside it the page can be used. */
const isInCard = (target: EventTarget | null) => target instanceof Element && target.closest('[role="dialog"]') !== null

/** Up and down lead on to a line as well. */
const COMMANDS: readonly string[] = ['Escape', 'ArrowLeft', 'ArrowRight']

/** There Enter leads from line to line, as long as there are any. */
const isInList = (field: EventTarget | null) => (field as HTMLElement).enterKeyHint === 'next'

function onKey(event: KeyboardEvent): void {
  const { key, target, ctrlKey, metaKey } = event
  if (changesLetters(key)) return
  const [isLetter, hasField, isCombined] = [isLetterKey(event), isEditableTarget(target), ctrlKey || metaKey]
  // Whoever presses one key again and again is impatient, unless a new line begins with a word such as "eels".
  const isAgain = keyCodeOf(event) === first?.code && (event.repeat || !nowhere?.isBelow)
  const isWord = !hasField && (key === ' ' || (isLetter && !isAgain))
  if (!isWord) runFirst()
  else if (takeFirst()) writing.at = nowMs()

  const isBeside = BESIDE_LETTERS.includes(key) && (key !== 'Tab' || nowhere?.isEntry)
  const isWords = isLetter || (isBeside && !isCombined && !event.altKey)
  const isNowhere = isWords && !hasField && (goesOn(event) || (isLetter && (isStillWriting() || nowhere?.atOnce)))
  // What is picked and waits for its first letter takes it.
  if (isNowhere && !document.querySelector(PICKED) && !goesByLetters()) {
    // The key goes on into that text, and no further.
    if (nowhere?.writeOn?.()) return event.stopPropagation()
    typeNowhere(event)
    // What the keys had reached on paper, such as the mark of a task: Tab leads on from the text, and not to the next mark.
    if (target instanceof HTMLElement && target.closest('[data-page-kind]')) target.blur()
    event.preventDefault()
    return event.stopImmediatePropagation()
  }
  if (isLetter && !hasField && nowhere?.writeOn) holdFirst(event)
  const isReady = target instanceof Element && target.matches('[data-waiting-field]')
  if (isLetter) {
    const isAnswered = () => isReady || event.defaultPrevented
    letter = { at: event.timeStamp, code: keyCodeOf(event), inField: hasField, isAnswered }
    // Other words begin, on a page or over a dialog.
    delete nowhere?.told
  } else if (hasField || /^(Escape|Arrow)/.test(key)) endWords()

  // In a panel they are keys of its own, and whoever closes it may write next.
  const isForPage = COMMANDS.includes(key) && !isOverlayOpen() && !isInCard(target)
  if (isForPage && key === 'Escape' && hasField) goOnThere(target as HTMLTextAreaElement)
  else if (isForPage) nowhere = null
  else if (hasField) {
    const isFull = isStillWriting() && isInList(target)
    // A row of several fields has its own words for that.
    const full = (target as Element).closest<HTMLElement>('[data-entry]')?.dataset.entry
    tellWhoTypesOn(isFull ? (full ?? translate('여기에는 더 쓸 줄이 없어요.')) : undefined, full !== undefined)
  }
  // What it leads to may be pressed by the next key. Whoever does not look writes on behind it.
  else if (key === 'Tab') tellWhoTypesOn(nowhere?.reason, nowhere?.isEntry)
  // They make things, find them and take them back.
  else if (isCombined && !isPaste(event)) tellWhoTypesOn(nowhere?.reason, nowhere?.isEntry)
  else if (key === 'Enter') nowhere ??= { reason: noPlace() }
}

// The guard against shortcuts by accident. Whoever has just written is still writing. Where a field is gone from under the fingers, as
// after the Enter in a last line, letters and digits are no commands until the person presses somewhere, presses Escape or an arrow, or
// pauses. Combinations with Ctrl and Alt go on working.
import { translate } from '../../core/texts/translate.ts'
import { movedBeyond, pressSlop } from '../../core/timetable/strokes.ts'
import { BESIDE_LETTERS, writing } from '../state/editing.ts'
import { isEditableTarget, isOverlayOpen, TYPED_AHEAD } from './focus.ts'
import { isLetterKey, keyCodeOf } from './key-code.ts'
import { nowMs } from './motion.ts'

const PAUSE_MS = 2000

/** Also where no field takes the letters. */
export const isStillWriting = (): boolean => nowMs() - writing.at < PAUSE_MS

/** Letters have gone nowhere, and the person was told: keys such as Enter belong to them. */
let told = false
let why: string | null = null

/** For an edit that ends with a better reason than that there is no other line. */
export const tellWhoTypesOn = (reason: string): void => void (why = reason)

/** Whoever asks for a place to write types on at once, also where none is left. */
export function refuseToWrite(reason: string): void {
  writing.at = nowMs()
  told = true
  void say(reason)
}

/** Somebody writes where no field has the keys. The rest of the words are no commands either. */
export function writesWithoutField(): void {
  writing.at = nowMs()
  why =
    hasJustCome() && onTimetable
      ? translate('타임테이블에는 ‘글씨’를 고른 다음 칸을 눌러 적어 주세요.')
      : translate('쓰고 싶은 곳을 먼저 눌러 주세요.')
}

/** In a word the next letter comes sooner, also from a slow hand. */
const NEXT_LETTER_MS = 400

/** A letter that is a command if it stays alone. */
let first: { readonly code: string; readonly run: () => void; readonly timer: ReturnType<typeof setTimeout> } | null =
  null
let commandAt = -Infinity
let cameAt = -Infinity
/** By a press there. */
let onTimetable = false

/** The person has found, made or taken back something, or was led to another page, and may begin to write at once. */
export function cameToPage(byTimetable = false): void {
  cameAt = nowMs()
  onTimetable = byTimetable
}

export const hasJustCome = (): boolean => nowMs() - cameAt < PAUSE_MS

/** Runs the command of a letter unless it turns out to begin a word. */
export function runUnlessWord(event: KeyboardEvent, run: () => void): void {
  runFirst()
  first = { code: keyCodeOf(event), run, timer: setTimeout(runFirst, NEXT_LETTER_MS) }
}

/** Whoever gives commands by key goes on so on the page to which they lead. */
export function commandsByKey(): void {
  commandAt = nowMs()
  cameAt = -Infinity
}

export const isLedByKey = (): boolean => nowMs() - commandAt < PAUSE_MS

function runFirst(): void {
  const letter = first
  first = null
  clearTimeout(letter?.timer)
  letter?.run()
}

/** Follows all keys of the window, before anything else takes them as commands. */
export function followWriting(): void {
  addEventListener('keydown', onKey, true)
  addEventListener('pointerdown', onPress, true)
  addEventListener('pointerup', onLift, true)
}

/** What the last press was on. */
let pressed: Element | null = null
let pressedAt = { x: 0, y: 0 }

function onPress({ target, clientX: x, clientY: y }: PointerEvent): void {
  runFirst()
  commandAt = -Infinity
  pressed = target instanceof Element ? target : null
  pressedAt = { x, y }
}

/**
 * Paper looks as if one could write on all of it, also on what was just chosen or made in a panel. Whoever drags over paper paints or moves
 * something.
 */
function onLift({ pointerType, clientX: x, clientY: y }: PointerEvent): void {
  const drags = movedBeyond(pressedAt, { x, y }, pressSlop(pointerType))
  if (!drags || !pressed?.closest('[data-page-pos]')) cameToPage(!!pressed?.closest('[data-timetable]'))
}

/** The field that is kept ready for a press takes no letters yet. */
const PICKED = `[data-waiting-field]:not([${TYPED_AHEAD}])`

function onKey(event: KeyboardEvent): void {
  const { key, target, ctrlKey, metaKey, altKey } = event
  if (first && key !== 'Shift') {
    // Whoever presses one key again and again is impatient.
    if (!isLetterKey(event) || isEditableTarget(target) || keyCodeOf(event) === first.code) runFirst()
    else {
      clearTimeout(first.timer)
      first = null
      writesWithoutField()
      return swallow(event)
    }
  }
  if (key === 'Escape') cameAt = -Infinity
  if (ctrlKey || metaKey) commandAt = -Infinity
  // They make things and take them back.
  if (ctrlKey || metaKey || key === 'Enter') cameToPage()
  if (isEditableTarget(target) || !isStillWriting()) {
    told = false
    why = null
    return
  }
  const isWritten = isLetterKey(event) || (told && BESIDE_LETTERS.includes(key) && !ctrlKey && !metaKey && !altKey)
  // What is picked and waits for its first letter takes it; menus and dialogs have keys of their own.
  if (!isWritten || document.querySelector(PICKED) || isOverlayOpen()) return
  swallow(event)
}

function swallow(event: KeyboardEvent): void {
  event.preventDefault()
  event.stopImmediatePropagation()
  writing.at = nowMs()
  if (!told) void say(why ?? translate('여기에는 더 쓸 줄이 없어요.'))
  told = true
}

const say = async (reason: string) => (await import('../overlays/toast.ts')).showInfo(reason)

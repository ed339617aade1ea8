// The buffer for letters before a field has mounted. Who asks for something new to write on types at once. Until its field is there, one
// that nobody sees takes the keys, and then goes on as that field: an input method drops the syllable that it composes when the focus comes
// to another one. For the same reason the field that was written in until now is taken, if it can go along.
import { translate } from '../../core/texts/translate.ts'
import { arePartsLoading } from '../first-need.tsx'
import { endSyllable, isComposing, syllable } from './composition.ts'
import { typeAheadEvents } from './events.ts'
import { FOR_PRESS, isEditableTarget, PRESS_OPENS, PRESS_WAITS, TYPED_AHEAD } from './focus.ts'
import { isEditingKey, keepKey, keepPasted, KEPT_KEY } from './keyboard.ts'
import { nowMs } from './motion.ts'

/** On the busiest computer. Nothing that was asked for takes longer, unless it does not come. */
export const COMES_WITHIN_MS = 15_000

export interface TypedAhead {
  /** Until its field is there, or the person begins something else. */
  waits(): boolean
  /** Hears the words if the person begins something else, or has by now. */
  orElse(take: (words: string) => void): void
  /** Its letters so far. The field waits on with none. */
  takeWords(): string
}

/** Fields that no view needs back: they go where the writing goes on. */
export const goesAlong = new WeakSet<Element>()

interface Waiting extends TypedAhead {
  readonly field: HTMLTextAreaElement
  readonly since: number
  hear(event: KeyboardEvent): void
  stop(): void
  leave(): void
}

let waiting: Waiting | null = null

export const typesAhead = (): boolean => waiting !== null

/** Before any panel does. */
export const followTypedAhead = (): void => addEventListener('keydown', (event) => waiting?.hear(event), true)

/** How long ago what comes now was asked for. */
export const askedAgoMs = (): number => (waiting ? nowMs() - waiting.since : 0)

/** Letters are there, and their field is not. */
export const haveLettersToWait = (): boolean => Boolean(waiting?.field.value)

/** Those that come now belong to a press that still waits. */
export const arePressLetters = (): boolean => waiting?.field.getAttribute(TYPED_AHEAD) === PRESS_WAITS

/** What comes up from now on was asked for by that press, or after it. False where no press has letters that wait. */
export function offerLetters(to = FOR_PRESS): boolean {
  const areKept = arePressLetters()
  if (waiting?.field.getAttribute(TYPED_AHEAD)) waiting.field.setAttribute(TYPED_AHEAD, to)
  return areKept
}

const isCombined = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && (ctrlKey || metaKey || altKey)

/**
 * What a press opens has the letters behind it in the field as it is: an input method may be in the middle of a syllable. Keys among them are for
 * a text that is there.
 */
const haveOpened = (): boolean =>
  waiting?.field.getAttribute(TYPED_AHEAD) === PRESS_OPENS && !KEPT_KEY.test(waiting.field.value)

/** For what was asked for before a press: its person has begun something else since. */
const overtaken: TypedAhead = { waits: () => false, orElse: (take) => take(''), takeWords: () => '' }

/** Of words that come late, but were typed first. False where nothing waits for any. */
export function beginAhead(words: string): boolean {
  if (waiting) waiting.field.value = words + waiting.field.value
  return waiting !== null
}

/**
 * `gaveUp` hears that no field has come. With `intoText` its field may have a text already: all other keys wait with the letters, to be pressed
 * there. Nobody may take such words as they are.
 */
export function typeAhead(gaveUp: () => void = () => {}, intoText = false): TypedAhead {
  if (!intoText && arePressLetters()) return overtaken
  const before = waiting?.field
  const goesOn = !intoText && haveOpened()
  if (goesOn) waiting!.stop()
  else waiting?.leave()
  const field = goesOn ? before! : takeWrittenField(hide)
  if (before !== field) before?.remove()
  field.setAttribute(TYPED_AHEAD, intoText ? PRESS_WAITS : '')
  field.focus({ preventScroll: true })
  typeAheadEvents.emit()

  const listening = new AbortController()
  const { signal } = listening
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    timer = setTimeout(() => {
      // Its code is still on its way, as right after a start.
      if (arePartsLoading()) return wait()
      endTypedAhead()
      gaveUp()
    }, COMES_WITHIN_MS)
  }
  wait()
  const put = (what: string) => field.setRangeText(what, field.selectionStart, field.selectionEnd, 'end')
  const onPaste = (event: ClipboardEvent) => {
    event.preventDefault()
    put(keepPasted(event.clipboardData?.getData('text/plain') ?? ''))
  }
  if (intoText) field.addEventListener('paste', onPaste, { signal })
  let left: string | null = null
  let take: ((words: string) => void) | null = null
  const own: Waiting = {
    field,
    since: nowMs(),
    hear(event) {
      if (event.target !== field) return
      if (isCombined(event) && !isEditingKey(event)) offerLetters()
      // A panel, such as a menu, has keys of its own.
      if (arePressLetters()) event.stopImmediatePropagation()
      // The browser's own way would lead out of it, and the letters that follow nowhere.
      const isKept = event.key === 'Tab' || (intoText && isEditingKey(event))
      if (!isKept || isComposing(event)) return
      event.preventDefault()
      put(intoText ? keepKey(event) : '\t')
      // What follows is for the page.
      if (event.key === 'Escape') endTypedAhead()
    },
    waits: () => waiting === own,
    orElse(next) {
      if (left === null) take = next
      else next(left)
    },
    takeWords() {
      const words = field.value
      field.value = ''
      return words
    },
    stop() {
      waiting = null
      clearTimeout(timer)
      listening.abort()
    },
    leave() {
      own.stop()
      left = field.value
      take?.(left)
    },
  }
  waiting = own
  const onFocus = ({ target }: FocusEvent) => target !== field && isEditableTarget(target) && endTypedAhead()
  addEventListener('focusin', onFocus, { signal })
  // Presses that have waited come before the newest one, and after what the one before them has opened.
  const onPress = ({ isTrusted }: PointerEvent) => (isTrusted || !intoText) && endTypedAhead()
  addEventListener('pointerdown', onPress, { capture: true, signal })
  return own
}

/** Out of its place, empty and without its look; a new one if it cannot go along. */
export function takeWrittenField(dress = strip): HTMLTextAreaElement {
  const written = document.activeElement
  const isTaken = written instanceof HTMLTextAreaElement && goesAlong.has(written) && 'moveBefore' in document.body
  const field = isTaken ? written : document.createElement('textarea')
  // It belongs to the text before. The input method would write it once more, into the next one.
  if (isTaken && syllable.isOpen && field.dataset.waitingField !== HAS_WORDS) endSyllable(field)
  dress(field)
  if (isTaken) document.body.moveBefore(field, null)
  else document.body.append(field)
  return field
}

function strip(field: HTMLTextAreaElement): void {
  if (field.dataset.waitingField !== HAS_WORDS) field.value = ''
  for (const name of field.getAttributeNames()) field.removeAttribute(name)
  goesAlong.add(field)
}

function hide(field: HTMLTextAreaElement): void {
  strip(field)
  // Were it fixed, the browser would draw the whole page anew as it comes and as it goes.
  field.style.cssText = 'position: absolute; top: 0; left: 0; width: 1px; height: 1px; opacity: 0; pointer-events: none'
  // Whoever doesn't see what comes hears that something does.
  field.ariaLabel = translate('여는 중')
  // As on paper: a change of it ends the syllable.
  field.spellcheck = false
  field.tabIndex = -1
  field.setAttribute(TYPED_AHEAD, '')
}

/** Of a ready field whose letters belong to what is asked for next. */
export const HAS_WORDS = 'words'

/** Of one that has the keys while nothing is written. A press has it for its letters. */
export const FOR_NOBODY = 'nobody'

/** Whether the window has its keys for itself, and whoever needs them may take them. */
export const isNobodys = (holder = document.activeElement): boolean =>
  !holder || holder === document.body || (holder as HTMLElement).dataset.waitingField === FOR_NOBODY

const READY = `[${TYPED_AHEAD}][data-waiting-field]`

export const isReadyField = (target: EventTarget | null): boolean => target instanceof Element && target.matches(READY)

/**
 * For whoever may press soon and write at once, while the page is too busy to answer: an input method composes only what is typed after
 * it has heard of a field. Until the press all keys stay the window's. What is answered takes the field away if nothing was begun.
 */
export function readyField(
  field = document.createElement('textarea'),
  holds = '',
): { readonly field: HTMLTextAreaElement; end(): void } {
  hide(field)
  field.dataset.waitingField = holds
  if (!field.isConnected) document.body.append(field)
  return { field, end: () => isReadyField(field) && field.remove() }
}

/** While nothing is written. All that comes before a press is no word: a syllable would go on in the text that is pressed. */
export function restingField(): HTMLTextAreaElement {
  const { field } = readyField(undefined, FOR_NOBODY)
  const listening = new AbortController()
  const { signal } = listening
  const drop = () => void (isNobodys(field) && restAgain(field))
  field.addEventListener('input', drop, { signal })
  // The menu of a field, by its key.
  field.addEventListener('contextmenu', (event) => isNobodys(field) && event.preventDefault(), { signal })
  const hold = (holds: string) => {
    if (!isReadyField(field)) return listening.abort()
    field.dataset.waitingField = holds
    drop()
  }
  addEventListener('pointerdown', () => hold(''), { capture: true, signal })
  // A quick hand has begun a word for what it has pressed by then.
  const rest = () => field.dataset.waitingField === HAS_WORDS || hold(FOR_NOBODY)
  addEventListener('pointerup', () => setTimeout(rest), { capture: true, signal })
  return field
}

/** Its letters were no words. False if it has gone along with them. */
export function restAgain(field: HTMLTextAreaElement): boolean {
  if (!isReadyField(field)) return false
  field.dataset.waitingField = FOR_NOBODY
  if (syllable.isOpen && field === document.activeElement) endSyllable(field)
  field.value = ''
  return true
}

/** For a press that begins to write, before the page answers it. What takes no letters leaves the keys to the window. */
export function readyForPress(): void {
  const { activeElement } = document
  if (isEditableTarget(activeElement) || isReadyField(activeElement)) return
  const { field, end } = readyField()
  field.focus({ preventScroll: true })
  addEventListener('pointerup', () => setTimeout(end), { capture: true, once: true })
}

/** For whoever types the letters again in a text of its own, and goes on with the field: an input method hears of another one late. */
export const leaveTypedAhead = (): void => waiting?.leave()

/** What was typed belongs to what was asked for, and nothing more does. */
export function endTypedAhead(): void {
  const field = waiting?.field
  waiting?.leave()
  field?.remove()
}

/** For whoever goes on with it as a field of its own. */
export function takeAheadField(): HTMLTextAreaElement | null {
  const ready = document.activeElement
  if (!waiting && isReadyField(ready)) {
    const field = ready as HTMLTextAreaElement
    field.dataset.waitingField = ''
    hide(field)
    return field
  }
  if (arePressLetters()) return null
  const field = waiting?.field ?? null
  waiting?.stop()
  return field
}

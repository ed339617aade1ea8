// Keys that letters have overtaken. An input method puts in its syllable before it leaves a key such as Enter to the page. On a busy computer
// the letters typed after that key may come first, and it finds their syllable open: it is heard once that ends, before its letters are in.
import { SYLLABLE_MS } from '../../core/base/waits.ts'
import { endSyllable, isInputMethods, syllable, takeOut } from './composition.ts'
import { keyCodeOf } from './key-code.ts'
import { isEditingKey, pressKey } from './keyboard.ts'
import { fitSyllable, SPILL } from './limits.ts'

let keys: readonly KeyboardEvent[] = []
let begun = 0

/** An input method may still do so itself. */
const ENDS_MS = 150

const isOvertaken = ({ timeStamp }: Event): boolean => timeStamp < begun

const isHeard = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  !ctrlKey && !metaKey && !altKey && (key.length === 1 || /^(Enter|Escape|Tab|Arrow(Up|Down))$/.test(key))

export const syllableBegins = ({ timeStamp }: Event): void => void (begun = timeStamp)

/** Nothing is marked meanwhile that could be copied. What is pasted waits by itself. */
const isCommand = (event: KeyboardEvent) =>
  (event.ctrlKey || event.metaKey) &&
  !event.altKey &&
  (event.key.length === 1 || event.key === 'Enter' || isEditingKey(event)) &&
  !/^Key[CVX]$/.test(keyCodeOf(event))

/**
 * Ctrl ends the syllable: the input method takes it out and then puts it in whole, which a busy one does after the command is heard. What
 * is done before that, such as an undo, does not know of the syllable, which then stands alone.
 */
function onceWhole(act: () => void): void {
  const listening = new AbortController()
  const finish = () => {
    listening.abort()
    clearTimeout(late)
    if (syllable.isOpen) endSyllable(document.activeElement as HTMLElement)
    act()
  }
  const late = setTimeout(finish, SYLLABLE_MS)
  const { signal } = listening
  // Its field hears of it first.
  const whole = () => queueMicrotask(() => signal.aborted || finish())
  addEventListener('compositionend', ({ data }) => data && whole(), { signal })
  addEventListener('input', (input) => !(input as InputEvent).isComposing && whole(), { signal })
  // A full field refuses it.
  addEventListener(SPILL, whole, { signal })
}

/** True for a key that nobody is to hear yet. */
export function waitsForSyllable(event: KeyboardEvent): boolean {
  if (!event.isComposing || isInputMethods(event)) return false
  if (isCommand(event)) onceWhole(() => pressKey(document.activeElement ?? document.body, event))
  else if (isHeard(event)) pressAtItsEnd(event)
  else return false
  event.preventDefault()
  return true
}

/** True for pasted words that nobody is to hear of yet: they would stand behind the caret, and the next letters before them. */
export function pasteWaits(event: InputEvent): boolean {
  const { inputType, data, isTrusted } = event
  if (!isTrusted || inputType !== 'insertFromPaste' || !data || !syllable.isOpen) return false
  event.preventDefault()
  onceWhole(() => {
    const again = new InputEvent('beforeinput', { inputType, data, bubbles: true, cancelable: true })
    if (document.activeElement?.dispatchEvent(again)) document.execCommand('insertText', false, data)
  })
  return true
}

function pressAtItsEnd(event: KeyboardEvent): void {
  const field = event.target as HTMLElement
  keys = [...keys.filter(({ target }) => target === field), event]
  const finish = () => void (keys.includes(event) && endSyllable(field))
  // One that was pressed in the middle of the syllable ends it.
  setTimeout(finish, isOvertaken(event) ? SYLLABLE_MS : ENDS_MS)
}

export function syllableEnds(event: CompositionEvent): void {
  const { data, target } = event
  const waiting = keys.filter((key) => key.target === target)
  keys = []
  // One that is left in the middle is in by now.
  const isIn = data !== '' && waiting.some(isOvertaken)
  // It is judged where it belongs.
  if (isIn) takeOut(target as HTMLTextAreaElement, data)
  else fitSyllable(event)
  const press = () => waiting.forEach((key) => pressKey(target as Element, key))
  // The syllable in which Escape was pressed is taken out, too, and put in next: the field has to be there still.
  if (data === '' && waiting.length > 0 && !waiting.some(isOvertaken)) return onceWhole(press)
  press()
  if (isIn) document.execCommand('insertText', false, data)
}

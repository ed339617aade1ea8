// A soft keyboard pastes from a strip of its own, which comes to the page like a letter. It is answered like any other paste, so that a list
// goes down the lines and an address becomes a link.
import { pasteWords } from '../../ui/input/keyboard.ts'

/** No key writes this. */
const IS_PASTED = /.\n|\n.|\t|^\w+:\/\/\S/

export function answerKeyboardPastes(): () => void {
  const listening = new AbortController()
  addEventListener('beforeinput', onInput, { capture: true, signal: listening.signal })
  return () => listening.abort()
}

function onInput(event: InputEvent): void {
  const { inputType, data, target } = event
  if (inputType !== 'insertText' || !data || !IS_PASTED.test(data)) return
  event.preventDefault()
  // Until the keyboard's own step is over nobody would hear what is written in its place.
  setTimeout(() => pasteWords(data, target!))
}

// A syllable that ends with a key such as Ctrl is taken out by some input methods, which put it in whole before they hand on that key. When a
// second one is pressed at the same moment, as for Ctrl+Alt, they forget to: it is put in here.
import { isInputMethods } from './composition.ts'

const ENDS_SYLLABLE = /^(Alt|Control|Meta)/

/** Heard before anything that these keys do. */
export function keepTakenOut(): void {
  let endedBy = ''
  let syllable = ''
  let takenOut: EventTarget | null = null
  const hear = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    addEventListener(type, listener, true)
  hear('compositionupdate', ({ data }) => void (syllable = data || syllable))
  hear('compositionend', ({ data, target }) => void (takenOut = !data && ENDS_SYLLABLE.test(endedBy) ? target : null))
  hear('input', () => void (takenOut = null))
  hear('keydown', (event) => {
    if (isInputMethods(event)) endedBy = event.code
    else if (event.code === endedBy && takenOut && event.target === takenOut)
      document.execCommand('insertText', false, syllable)
  })
}

// A syllable that ends with a key such as Ctrl, or as its window goes to the back, is taken out by some input methods, which put it in whole next.
// When a second such key is pressed at the same moment, as for Ctrl+Alt, they forget to; on a busy computer the window is in the back before they
// do, and takes no more letters. It is put in here.
import { PUT_IN_MS } from '../../core/base/waits.ts'
import { isInputMethods } from './composition.ts'
import { nowMs } from './motion.ts'

const ENDS_SYLLABLE = /^(Alt|Control|Meta)/

/** What its person has rubbed out stays out: nobody is in another window that soon. */
const AT_ONCE_MS = 200

let takenOut: { readonly from: EventTarget | null; readonly at: number } | null = null

/** It may still be put in. */
export const isTakenOut = (): boolean => takenOut !== null && nowMs() - takenOut.at < PUT_IN_MS

/** Heard before anything that these keys do. */
export function keepTakenOut(): void {
  let endedBy = ''
  let syllable = ''
  const hear = <Type extends keyof WindowEventMap>(type: Type, listener: (event: WindowEventMap[Type]) => void) =>
    addEventListener(type, listener, true)
  const putIn = () => void document.execCommand('insertText', false, syllable)
  hear('compositionupdate', ({ data }) => void (syllable = data || syllable))
  hear('compositionend', ({ data, target, timeStamp }) => {
    takenOut = data ? null : { from: target, at: timeStamp }
  })
  hear('input', () => void (takenOut = null))
  hear('keydown', (event) => {
    if (isInputMethods(event)) endedBy = event.code
    else if (event.code === endedBy && ENDS_SYLLABLE.test(endedBy) && event.target === takenOut?.from) putIn()
  })
  hear('blur', ({ target, timeStamp }) => {
    if (target !== window || takenOut?.from !== document.activeElement) return
    if (timeStamp - takenOut.at < AT_ONCE_MS) putIn()
  })
}

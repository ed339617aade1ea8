// The guard against shortcuts by accident. Whoever has just written is still writing. Where a field is gone from under the fingers, as
// after the Enter in a last line, letters and digits are no commands until the person presses somewhere, presses Escape or an arrow, or
// pauses. Combinations with Ctrl and Alt go on working.
import { translate } from '../../core/texts/translate.ts'
import { BESIDE_LETTERS, writing } from '../state/editing.ts'
import { isEditableTarget, isOverlayOpen } from './focus.ts'
import { isLetterKey } from './key-code.ts'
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

/** Follows all keys of the window, before anything else takes them as commands. */
export const followWriting = (): void => addEventListener('keydown', onKey, true)

function onKey(event: KeyboardEvent): void {
  const { key, target, ctrlKey, metaKey, altKey } = event
  if (isEditableTarget(target) || !isStillWriting()) {
    told = false
    why = null
    return
  }
  const isWritten = isLetterKey(event) || (told && BESIDE_LETTERS.includes(key) && !ctrlKey && !metaKey && !altKey)
  // What is picked and waits for its first letter takes it; menus and dialogs have keys of their own.
  if (!isWritten || document.querySelector('[data-waiting-field]') || isOverlayOpen()) return
  event.preventDefault()
  event.stopImmediatePropagation()
  writing.at = nowMs()
  if (!told) void say(why ?? translate('여기에는 더 쓸 줄이 없어요.'))
  told = true
}

const say = async (reason: string) => (await import('../overlays/toast.ts')).showInfo(reason)

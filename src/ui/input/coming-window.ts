// The gate to another window of the program. Whoever asks for one types on at once, before the display has given it the keyboard: the letters are no
// part of the text before, and no commands here.
import { isTouchForm } from '../state/device.ts'
import { endEdit, goOnWriting, interruptedWriting } from '../state/editing.ts'
import { refuseToWrite } from './still-writing.ts'
import { endTypedAhead, haveLettersToWait, isNobodys, type TypedAhead, typeAhead } from './type-ahead.ts'

let last: { readonly ahead: TypedAhead; readonly goBack: () => void } | null = null

/**
 * Before the window is asked for. Its person comes back to what was written, also by the answer: for when none comes after all. `turnAway` hears Esc
 * until it is there, for one that Esc would close.
 */
export function awaitWindow(turnAway?: () => void): () => void {
  // There it is a sheet over the page.
  if (isTouchForm()) return () => {}
  // The code that asks for it may have come only now.
  if (last?.ahead.waits()) return last.goBack
  const before = document.activeElement as HTMLElement
  const writing = interruptedWriting()
  const comeBack = () => {
    if (!isNobodys()) return
    if (writing) goOnWriting(writing)
    else if (before.isConnected) before.focus({ preventScroll: true })
  }
  let ahead!: TypedAhead
  endEdit(() => (ahead = typeAhead(comeBack)))
  ahead.orElse((words) => words && refuseToWrite())
  // The window that comes may hide what is said then.
  if (ahead.waits() && haveLettersToWait()) refuseToWrite()
  else document.activeElement!.addEventListener('input', () => ahead.waits() && refuseToWrite(), { once: true })
  const onBlur = () => {
    if (!ahead.waits()) return
    endTypedAhead()
    addEventListener('focus', comeBack, { once: true })
  }
  addEventListener('blur', onBlur, { once: true })
  const goBack = () => {
    if (!ahead.waits()) return
    endTypedAhead()
    comeBack()
  }
  const onKey = (event: KeyboardEvent) => {
    if (!ahead.waits()) return removeEventListener('keydown', onKey, true)
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopImmediatePropagation()
    goBack()
    turnAway!()
  }
  if (turnAway) addEventListener('keydown', onKey, true)
  last = { ahead, goBack }
  return goBack
}

/** For a window in which a file is chosen. */
export function throughWindow<Answer>(choose: () => Promise<Answer>): Promise<Answer> {
  const goBack = awaitWindow()
  return choose().finally(goBack)
}

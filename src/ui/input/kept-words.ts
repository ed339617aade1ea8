// The letters that are typed behind a press or a key that waits for its page. They go wherever that leads.
import { arePartsLoading } from '../first-need.tsx'
import { endEdit, wholeSyllable } from '../state/editing.ts'
import { nextFrame } from '../state/waiting.ts'
import { hasLetters, takesLetters, typeKept } from './keyboard.ts'
import { refuseToWrite } from './still-writing.ts'
import { beginAhead, endTypedAhead, type TypedAhead, typeAhead } from './type-ahead.ts'

export interface KeptWords {
  hasAny(): boolean
  /** The letters typed from now on are no more its own. */
  close(): void
  /** They are again. What was sent meanwhile may have taken the field along. */
  listen(): Promise<void>
  /** Nothing is there for them. */
  refuse(): void
  /** Into what has opened by now, or opens late. Where nothing does, `focus` gives the keys to what was pressed. */
  goOn(focus?: () => void): Promise<void>
}

export function keepWords(): KeptWords {
  let ahead: TypedAhead
  let words = ''
  /** False until there is a field for them. */
  const handOn = () => {
    if (!takesLetters()) return false
    typeKept(words)
    words = ''
    return true
  }
  /** The person still types for it, while one before it is sent. */
  let isInterrupted = false
  let isSent = false
  const keepLetters = () => {
    ahead = typeAhead(undefined, true)
    endEdit()
    ahead.orElse((typed) => {
      words += typed
      // A line on paper goes on with the field that has the letters. Any other that gets the focus comes late.
      if (isSent) queueMicrotask(handOn)
    })
  }
  keepLetters()
  return {
    hasAny: () => words !== '',
    async listen() {
      if (!isInterrupted) return
      await wholeSyllable()
      if (!ahead.waits()) keepLetters()
      beginAhead(words)
      words = ''
    },
    close() {
      isInterrupted = ahead.waits()
      if (isInterrupted) words += ahead.takeWords()
    },
    refuse() {
      if (ahead.waits()) endTypedAhead()
      if (hasLetters(words)) refuseToWrite()
    },
    async goOn(focus) {
      if (handOn()) return
      isSent = true
      await nextFrame()
      // The code of what it opens may come only now.
      do await nextFrame()
      while ((ahead.waits() || words) && arePartsLoading())
      if (ahead.waits()) endTypedAhead()
      else if (!words) return
      // Unless what it opens has it by now.
      if (document.activeElement === document.body) focus?.()
      if (!handOn()) typeOn(words)
    },
  }
}

/** Into whatever has the keys by now. */
export const typeOn = (words: string) =>
  queueMicrotask(() => (hasLetters(words) && !takesLetters() ? refuseToWrite() : typeKept(words)))

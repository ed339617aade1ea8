// The key buffer of the start: keys that are pressed while the planner shows but does not listen yet. On a busy computer that may last a
// second or two. A field has the focus meanwhile: without one an input method composes nothing, and Korean words would be Latin letters.
import { isTouchForm } from '../state/device.ts'
import { HAS_WORDS, readyField } from './type-ahead.ts'

let kept: KeyboardEvent[] = []
let ready: ReturnType<typeof readyField> | null = null

/** With Ctrl the browser has keys of its own for finding, new windows, tabs and printing. */
const ofBrowser = /^(Digit.|Key[FNPT])$/

function keep(event: KeyboardEvent): void {
  if (event.defaultPrevented) return
  kept.push(event)
  if (!event.ctrlKey && !event.metaKey) return
  // The words that follow are those of what it asks for.
  if (ready) ready.field.value = ''
  if (event.ctrlKey && ofBrowser.test(event.code)) event.preventDefault()
}

export function keepEarlyKeys(): void {
  addEventListener('keydown', keep)
  if (isTouchForm()) return
  ready = readyField()
  ready.field.dataset.waitingField = HAS_WORDS
  ready.field.focus({ preventScroll: true })
}

interface EarlyKeys {
  readonly keys: readonly KeyboardEvent[]
  /** It may stay for a while. */
  readonly ready: ReturnType<typeof readyField> | null
}

/** For whoever listens from now on. */
export function takeEarlyKeys(): EarlyKeys {
  removeEventListener('keydown', keep)
  const early = { keys: kept, ready }
  kept = []
  ready = null
  return early
}

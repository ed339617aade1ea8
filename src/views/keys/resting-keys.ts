// The field that has the keys while nothing is written. An input method that was on before a press composes the first letter behind it, also
// where the page is too busy to say that somebody writes.
import { focusField } from '../../paper/fields/field-focus.ts'
import { whenStarted } from '../../ui/after-start.ts'
import { isInUse } from '../../ui/input/focus.ts'
import { isPageComing } from '../../ui/input/gate.ts'
import { HAS_WORDS, isNobodys, isReadyField, type readyField, restingField } from '../../ui/input/type-ahead.ts'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { nextFrame, pause } from '../../ui/state/waiting.ts'

let resting: HTMLTextAreaElement | null = null

/** Nobody waits for the next look whether a first letter is still held. */
const HELD_MS = 500

/** What an input method takes there may be a command. */
export const isResting = (target: EventTarget | null): boolean => isReadyField(target) && target === resting

/** A start goes on behind its first page, and may keep a key waiting, and with it the field that it asks for. */
export async function readyForStart(early: ReturnType<typeof readyField>): Promise<void> {
  resting = early.field
  // What was typed until now is answered first. A letter that may begin a word stays.
  await Promise.resolve()
  if (isReadyField(resting) && !resting.value) resting.dataset.waitingField = ''
  await whenStarted()
  await new Promise((idle) => requestIdleCallback(idle))
  while (isReadyField(resting) && resting.dataset.waitingField === HAS_WORDS) await pause(HELD_MS)
  early.end()
  await rest()
}

async function rest(): Promise<void> {
  if (document.activeElement === document.body && !isInUse()) {
    if (!resting?.isConnected || !isReadyField(resting)) resting = restingField()
    focusField(resting)
  }
  // However long somebody looks at the page: a screen reader finds that there.
  while (isPageComing()) await nextFrame()
  if (resting && isNobodys(resting)) resting.ariaLabel = document.title
}

/**
 * An input method that answers when its key is up already has kept the press of it from the page. It comes right before the letter then: as a
 * command, or as the beginning of a word.
 */
function pressWithLetter(signal: AbortSignal): void {
  const held = new Set<string>()
  let unheard: string | null = null
  const early = { capture: true, signal }
  const onDown = ({ code }: KeyboardEvent) => {
    held.add(code)
    unheard = null
  }
  const onUp = ({ code }: KeyboardEvent) => void (unheard = held.delete(code) ? null : code)
  const onLetter = ({ target }: Event) => {
    const code = unheard
    unheard = null
    if (code === null || !isResting(target)) return
    const press = { key: 'Process', code, keyCode: 229, bubbles: true, cancelable: true }
    target!.dispatchEvent(new KeyboardEvent('keydown', press))
    held.delete(code)
  }
  addEventListener('keydown', onDown, early)
  addEventListener('keyup', onUp, early)
  addEventListener('input', onLetter, early)
}

/** As soon as a field is left, before the page is drawn anew. Returns a function that ends it. */
export function restKeys(): () => void {
  if (isTouchForm()) return () => {}
  const listening = new AbortController()
  pressWithLetter(listening.signal)
  // A finger or a pen would bring the soft keyboard.
  const soon = (event: Event) =>
    /touch|pen/.test((event as PointerEvent).pointerType) || queueMicrotask(() => void rest())
  // What is taken from the page loses the keys without telling.
  const types = ['focusout', 'keyup', 'click'] as const
  for (const type of types) addEventListener(type, soon, { signal: listening.signal })
  // A panel may fade for a while after the key that closes it.
  const panels = new MutationObserver(() => void rest())
  panels.observe(overlayPlace(), { childList: true })
  return () => {
    panels.disconnect()
    listening.abort()
  }
}

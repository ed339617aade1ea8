// What a person does in a window before its own code listens: on a slow computer it stands blank for many seconds, and people begin to type.
import type { keyCodeOf } from '../core/base/key-code.ts'

export interface FirstKey {
  readonly event: KeyboardEvent
  /** What was typed behind a key that asks for something, or from the first of all keys on. */
  words: string | null
}

export interface FirstKeys {
  /** It has the letters, and the focus: without one an input method composes nothing, and Korean words would be Latin letters. */
  readonly field: HTMLTextAreaElement | null
  /** All of them, in their order. From now on others listen. */
  take(): readonly FirstKey[]
}

/** Under this name the page finds what the host has kept before the page's own scripts ran. */
export const firstKeysName = 'quillmoorFirstKeys'

/** Stands on its own, without imports: its source is part of the script that runs before the page. A touch form has no field. */
export function keepFirstKeys(hasField: boolean, codeOf: typeof keyCodeOf): FirstKeys {
  const keys: FirstKey[] = []
  const listening = new AbortController()
  const { signal } = listening
  const field = hasField ? document.createElement('textarea') : null
  let asked: FirstKey | null = null
  const endWords = () => void (asked && field && (asked.words = field.value))

  /** With Ctrl the browser has keys of its own for finding, new windows, tabs and printing. */
  const ofBrowser = /^(Digit.|Key[FNPT])$/
  /** These change what is being typed. */
  const ofField = /^(Key[ACSVXYZ]|Arrow.*|Backspace|Delete|Home|End|Control.*|Meta.*|Shift.*)$/
  function keep(event: KeyboardEvent): void {
    if (event.defaultPrevented) return
    const key: FirstKey = { event, words: null }
    keys.push(key)
    const isForField = (!event.ctrlKey && !event.metaKey) || ofField.test(codeOf(event))
    if (asked && isForField) return
    // The words that follow are those of what it asks for.
    endWords()
    if (field) field.value = ''
    asked = key
    if (event.ctrlKey && ofBrowser.test(codeOf(event))) event.preventDefault()
  }
  addEventListener('keydown', keep, { signal })

  if (field) {
    field.dataset.waitingField = 'words'
    field.spellcheck = false
    field.style.cssText =
      'position: absolute; top: 0; left: 0; width: 1px; height: 1px; opacity: 0; pointer-events: none'
    const place = () => {
      if (field.isConnected || !document.body) return
      document.body.append(field)
      field.focus({ preventScroll: true })
    }
    place()
    document.addEventListener('readystatechange', place, { signal })
    // A press on the blank page would take the letters from it.
    addEventListener('mousedown', (event) => event.preventDefault(), { signal })
  }
  return {
    field,
    take() {
      listening.abort()
      endWords()
      return keys
    },
  }
}

/**
 * The browser hands on what comes before the first frame, for the sake of the keys. A press is meant for what is seen, except in the palette,
 * where each thing has its place. It counts when the hand pressed: a busy page may hear of it much later, and draw its second frame later still.
 * Stands on its own, too.
 */
export function ignoreUnseen(): void {
  const listening = new AbortController()
  let drawnAt = Infinity
  const drop = (event: Event) => {
    if (event.timeStamp >= drawnAt) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const type of ['pointerdown', 'pointerup', 'mousedown', 'mouseup', 'click', 'dblclick', 'contextmenu', 'wheel'])
    addEventListener(type, drop, { capture: true, passive: false, signal: listening.signal })
  requestAnimationFrame(() => {
    drawnAt = performance.now()
    requestAnimationFrame(() => listening.abort())
  })
}

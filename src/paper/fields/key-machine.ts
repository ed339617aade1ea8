// What Enter, Escape and the arrow keys do in a text field on paper. A syllable that is being composed is never cut off: an arrow
// pressed in the middle of it first lets the field finish the syllable, and leaves the field right after.
import { type KeyboardEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { isComposing } from '../../ui/input/composition.ts'
import { afterSyllable, endEdit } from '../../ui/state/editing.ts'

export type TextField = HTMLInputElement | HTMLTextAreaElement

/** Where the keys of a field lead. */
export interface TaskKeyOptions {
  /** Enter in a field with text; without it Enter ends the edit. */
  readonly onSubmit?: () => void
  /** Enter in an empty field; without it Enter ends the edit. */
  readonly onBlank?: () => void
  /** Whether an arrow key leaves the field from where the caret stands. */
  readonly canMove?: (down: boolean, field: TextField) => boolean
  readonly move?: (down: boolean) => void
  /** Backspace in an empty field. */
  readonly rubOut?: () => void
  /** Moves what is written, not the caret. */
  readonly step?: (down: boolean) => void
  /** Shift+Enter breaks the line. */
  readonly multiline?: boolean
}

export interface FieldKey {
  readonly key: string
  readonly composing: boolean
  readonly shift?: boolean
  readonly alt?: boolean
  readonly ctrl?: boolean
  readonly meta?: boolean
}

export interface FieldKeyContext extends Pick<TaskKeyOptions, 'onSubmit' | 'onBlank' | 'move' | 'multiline'> {
  readonly value: string
  readonly canMove?: (down: boolean) => boolean
  readonly end: () => void
}

export type KeyAnswer = 'native' | 'handled'

/** Input methods send an arrow once more after the syllable that it ended. */
const REPEAT_MS = 150

export function taskKeyMachine(now: () => number = Date.now, whenWhole = afterSyllable) {
  /** Waits for the syllable. */
  let waiting: { readonly down: boolean; readonly run: (down: boolean) => void } | null = null
  let last: { readonly down: boolean; readonly at: number } | null = null

  function go(): void {
    if (!waiting) return
    const { down, run } = waiting
    waiting = null
    last = { down, at: now() }
    run(down)
  }

  function arrow(event: FieldKey, { canMove, move }: FieldKeyContext): KeyAnswer {
    if (event.shift || event.alt || event.ctrl || event.meta) return 'native'
    const down = event.key === 'ArrowDown'
    if (!event.composing) {
      if (waiting?.down === down) go()
      const isRepeat = last?.down === down && now() - last.at < REPEAT_MS
      last = null
      if (isRepeat) return 'handled'
    }
    if (!move || !canMove?.(down)) return 'native'
    if (event.composing) {
      waiting = { down, run: move }
      whenWhole(go)
      return 'native'
    }
    move(down)
    return 'handled'
  }

  return {
    keyDown(event: FieldKey, context: FieldKeyContext): KeyAnswer {
      if (event.key === 'ArrowUp' || event.key === 'ArrowDown') return arrow(event, context)
      if (event.composing || (event.key !== 'Escape' && event.key !== 'Enter')) return 'native'
      if (event.key === 'Enter') {
        if (context.multiline && event.shift) return 'native'
        const goOn = context.value === '' ? context.onBlank : context.onSubmit
        if (goOn) {
          goOn()
          return 'handled'
        }
      }
      context.end()
      return 'handled'
    },
    reset: (): void => void (waiting = null),
  }
}

/** One for all fields of the window: a composition that ends in one field is followed into the next. */
export const taskKeys = taskKeyMachine()

/** Whether the key moves what is written one line down (true) or up (false); null for other keys. */
export function taskStepKey({ key, composing, alt, ctrl, meta, shift }: FieldKey): boolean | null {
  const asked = alt && !composing && (shift ? !ctrl && !meta : ctrl !== meta)
  return asked && (key === 'ArrowDown' || key === 'ArrowUp') ? key === 'ArrowDown' : null
}

const rubsOutLine = ({ key, altKey, ctrlKey, metaKey }: KeyboardEvent, value: string): boolean =>
  key === 'Backspace' && value === '' && !altKey && !ctrlKey && !metaKey

/** A held key takes at most so long to its second step. */
const LET_GO_MS = 500

/** A keyboard on the screen, whose keys have no code, sends a press of its own for each step. Only a pause tells that its key was let go. */
const isHeld = ({ repeat, code, timeStamp }: KeyboardEvent, last: number): boolean =>
  repeat || (code === '' && timeStamp - last < LET_GO_MS)

type AnyKeyEvent = KeyboardEvent | globalThis.KeyboardEvent

function fieldKeyOf(event: AnyKeyEvent): FieldKey {
  const { key, shiftKey: shift, altKey: alt, ctrlKey: ctrl, metaKey: meta } = event
  return { key, composing: isComposing(event), shift, alt, ctrl, meta }
}

/** Down from the last line of a text, where one more is free. True when the key is answered. */
export const stepsBelow = (event: AnyKeyEvent, canMove: () => boolean, move: () => void): boolean =>
  event.key === 'ArrowDown' &&
  taskKeys.keyDown(fieldKeyOf(event), { value: '', end: endEdit, canMove, move }) === 'handled'

/** The key handlers of a field with this text. */
export function useTaskKeys(options: TaskKeyOptions, value: string) {
  useEffect(() => () => taskKeys.reset(), [])
  const rubbedOut = useRef(0)
  useLayoutEffect(() => void (rubbedOut.current = performance.now()), [value])
  return {
    onKeyDown(event: KeyboardEvent) {
      const { key } = event
      const field = event.target as TextField
      const pressed = fieldKeyOf(event)
      const { onSubmit, onBlank, move, multiline, canMove, step, rubOut } = options
      const down = step ? taskStepKey(pressed) : null
      if (down !== null) {
        event.preventDefault()
        return step?.(down)
      }
      if (rubOut && !pressed.composing && rubsOutLine(event, value)) {
        event.preventDefault()
        const last = rubbedOut.current
        rubbedOut.current = event.timeStamp
        // Held down to rub out a text, the key stops at its line.
        return isHeld(event, last) ? undefined : rubOut()
      }
      const answer = taskKeys.keyDown(pressed, {
        value,
        end: endEdit,
        ...(onSubmit && { onSubmit }),
        ...(onBlank && { onBlank }),
        ...(move && { move }),
        ...(multiline && { multiline }),
        ...(canMove && { canMove: (way: boolean) => canMove(way, field) }),
      })
      if (answer === 'native') return
      event.preventDefault()
      if (key === 'Escape') event.stopPropagation()
    },
  }
}

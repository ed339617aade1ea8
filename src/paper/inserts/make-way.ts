// Two people may begin to write in the same free line of a list. Whoever learns of the other goes on in the next free one.
import { useLayoutEffect, useRef } from 'react'
import { useEditMark } from '../../ui/state/edit-marks.ts'
import { useIsEditing } from '../../ui/state/editing.ts'
import { isSyllableHalfMade } from '../fields/field-focus.ts'

interface MakingWay {
  readonly fieldKey: string
  readonly value: string
  /** Takes along what was typed here, and answers the field in which it goes on; null where no line is free. */
  readonly moveOn: (typed: string) => string | null
}

/** The field that somebody has moved on to, with what was typed so far: that line may turn out to be taken, too. */
let movedOn: { readonly fieldKey: string | null; readonly typed: string } | null = null

/** The effects run before the next key can arrive. */
export function useMakingWay({ fieldKey, value, moveOn }: MakingWay) {
  const editing = useIsEditing(fieldKey)
  const marked = useEditMark(fieldKey) !== null
  /** Null where nobody has to make way: a line that was written already is corrected together. */
  const typed = useRef<string | null>(null)
  const latest = useRef({ value, moveOn })
  useLayoutEffect(() => void (latest.current = { value, moveOn }))
  useLayoutEffect(() => {
    if (!editing) typed.current = null
    else if (movedOn?.fieldKey === fieldKey) typed.current = movedOn.typed
    else typed.current = latest.current.value.trim() === '' ? '' : null
    if (editing) movedOn = null
  }, [editing, fieldKey])
  useLayoutEffect(() => {
    const arrived = typed.current === '' && value.trim() !== ''
    if (!editing || typed.current === null || !(marked || arrived)) return
    const leave = () => {
      const own = typed.current
      typed.current = null
      if (own !== null) movedOn = { typed: own, fieldKey: latest.current.moveOn(own) }
    }
    if (!isSyllableHalfMade()) return leave()
    // It is finished where it was begun.
    const whole = () => void setTimeout(leave)
    addEventListener('compositionend', whole, { once: true })
    return () => removeEventListener('compositionend', whole)
  }, [editing, marked, value])
  return {
    /** Hears each text that is typed here. */
    noteTyped(text: string) {
      if (typed.current !== null) typed.current = text
    },
    /** Whether the line had words already when the writing in it began. */
    wasWritten: () => typed.current === null,
  }
}

// Two people may begin to write in the same free line of a list. Whoever learns of the other goes on in the next free one.
import { useLayoutEffect, useRef } from 'react'
import { createStore } from 'zustand/vanilla'
import { selectOnce } from '../../ui/state/caret.ts'
import { othersLineIn } from '../../ui/state/edit-marks.ts'
import { beginEdit, useIsEditing } from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { isSyllableHalfMade } from '../fields/field-focus.ts'
import { hasFilledNewLine } from '../fields/paper-field.tsx'
import { ownWritingPlace } from '../fields/reading-order.ts'

interface MakingWay {
  readonly fieldKey: string
  readonly value: string
  /** Of a line that has several fields: its name, and what stands in all of them. They make way together, or none of them. */
  readonly line?: { readonly name: string; readonly text: string } | undefined
  /** Of a list whose lines are records of their own: the one that stands here. Two that were begun on one line both stay. */
  readonly record?: string | undefined
  /** Answers the field in which the writing goes on; null where no line is free. */
  readonly moveOn: (record: string | undefined) => string | null
}

/** The field that somebody has moved on to, with what was typed so far: that line may turn out to be taken, too. */
let movedOn: { readonly fieldKey: string | null; readonly typed: string } | null = null

/** For a line that is about to be opened with words that were begun in another. */
export const goesOnIn = (fieldKey: string, typed: string): void => void (movedOn = { fieldKey, typed })

/** The new line that somebody is writing here, and the fields of it in which they have. What stands in the others has just arrived. */
let ownLine: { readonly name: string; readonly fields: readonly string[] } | null = null

/** The record that was made by what is being typed. */
const madeStore = createStore<{ readonly id: string | undefined }>(() => ({ id: undefined }))
const useMade = storeHook(madeStore)

/** The effects run before the next key can arrive. */
export function useMakingWay({ fieldKey, value, line, record, moveOn }: MakingWay) {
  const lineText = line?.text ?? value
  const lineName = line?.name
  const editing = useIsEditing(fieldKey)
  /** Null where nobody has to make way: a line that was written already is corrected together. */
  const typed = useRef<string | null>(null)
  /** The line had words in another field, which this one must not leave behind. */
  const isBegun = useRef(false)
  const made = useMade(({ id }) => (editing ? id : undefined))
  const latest = useRef({ value, lineText, moveOn })
  useLayoutEffect(() => void (latest.current = { value, lineText, moveOn }))
  useLayoutEffect(() => {
    if (!editing) return void (typed.current = null)
    const isSame = movedOn?.fieldKey === fieldKey
    if (!isSame) madeStore.setState({ id: undefined })
    const { value: there } = latest.current
    if (isSame && lineName) ownLine = { name: lineName, fields: [fieldKey] }
    const isOwn = lineName !== undefined && ownLine?.name === lineName && latest.current.lineText.trim() !== ''
    const hasArrived = isOwn && !ownLine!.fields.includes(fieldKey)
    // The line was free for whoever was about to press it.
    const isNew = there.trim() === '' || hasArrived || othersLineIn(fieldKey, there) !== null
    typed.current = isSame ? movedOn!.typed : isNew ? '' : null
    isBegun.current = isOwn || (there.trim() === '' && latest.current.lineText.trim() !== '')
    movedOn = null
  }, [editing, fieldKey, lineName])
  useLayoutEffect(() => {
    if (!editing || typed.current === null) return
    // The first letter makes it, and undo takes it away.
    if (typed.current && record !== made && !(record && made)) return madeStore.setState({ id: record })
    const arrived = typed.current ? record !== made : (isBegun.current ? value : lineText).trim() !== ''
    if (!arrived) return
    // What is typed takes its place, and does not run together with it.
    if (isBegun.current) return selectField()
    const leave = () => {
      const own = typed.current
      typed.current = null
      if (own !== null) movedOn = { typed: own, fieldKey: latest.current.moveOn(made) }
    }
    if (!isSyllableHalfMade()) return leave()
    // It is finished where it was begun.
    const whole = () => void setTimeout(leave)
    addEventListener('compositionend', whole, { once: true })
    return () => removeEventListener('compositionend', whole)
  }, [editing, value, lineText, record, made])
  return {
    /** The record that is being written. Another one may stand here by now, while a syllable is still finished. */
    made,
    /** Hears each text that is typed here. */
    noteTyped(text: string) {
      if (typed.current !== null) {
        typed.current = text
        if (lineName)
          ownLine = { name: lineName, fields: [...(ownLine?.name === lineName ? ownLine.fields : []), fieldKey] }
      }
      if (!text) madeStore.setState({ id: undefined })
    },
    /** Whether the line had words already when the writing in it began. */
    wasWritten: () => typed.current === null,
  }
}

function selectField(): void {
  const { activeElement } = document
  if (activeElement instanceof HTMLTextAreaElement && !isSyllableHalfMade()) activeElement.select()
}

/** For an amount: a key that leads to one selects it, so that nothing is typed on at its end. */
export function beginTypingOver(fieldKey: string, reason?: string): void {
  selectOnce(fieldKey)
  beginEdit(fieldKey, reason)
}

/** The place of a line in a list: Tab goes from a new line to a free one, as Enter does. `nextFree` answers that field. */
export const linePlace = (fieldKey: string, nextFree: () => string | null, open = beginEdit) =>
  ownWritingPlace({
    open: () => open(fieldKey, 'key'),
    step(down) {
      const next = down && hasFilledNewLine() ? nextFree() : null
      if (next) beginEdit(next, 'key')
      return next !== null
    },
  })

// Resolves a conflict on one line. Two people may begin to write in the same free line of a list. Whoever learns of the other goes on in
// the next free one.
import { useLayoutEffect, useRef } from 'react'
import { createStore } from 'zustand/vanilla'
import { noteLineGoes } from '../../ui/input/gate.ts'
import { isUnseenLine } from '../../ui/state/edit-marks.ts'
import {
  afterSyllable,
  beginEdit,
  endEdit,
  goOnWith,
  useIsEditing,
  wasWritten,
  writing,
} from '../../ui/state/editing.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { hasFilledNewLine } from '../../ui/controls/paper-field.tsx'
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

/**
 * The new line that somebody is writing here, and the fields of it in which they have. What stands in the others has just arrived, for as long as
 * they go from one to the next: whoever comes back has seen it.
 */
let ownLine: { readonly name: string; readonly fields: readonly string[] } | null = null
/** The field of a line that was written last. */
let lastKey: string | null = null

/** The record that was made by what is being typed. */
const madeStore = createStore<{ readonly id: string | undefined }>(() => ({ id: undefined }))
const useMade = storeHook(madeStore)

/** The effects run before the next key can arrive. */
export function useMakingWay({ fieldKey, value, line, record, moveOn }: MakingWay) {
  const lineText = line?.text ?? value
  const lineName = line?.name
  const editing = useIsEditing(fieldKey)
  /** The line had words in another field, which this one must not leave behind. */
  const isBegun = useRef(false)
  const made = useMade(({ id }) => (editing && writing.typed ? id : undefined))
  const latest = useRef({ value, lineText, moveOn })
  useLayoutEffect(() => void (latest.current = { value, lineText, moveOn }))
  useLayoutEffect(() => {
    if (!editing) return
    const { value: there, lineText: written } = latest.current
    // Words that were begun in another line have their record already.
    if (!writing.typed) {
      madeStore.setState({ id: undefined })
      if (writing.from !== lastKey) ownLine = null
    } else if (lineName && !wasWritten()) ownLine = { name: lineName, fields: [fieldKey] }
    lastKey = fieldKey
    const isOwn = lineName !== undefined && ownLine?.name === lineName && written.trim() !== ''
    const hasArrived = isOwn && !ownLine!.fields.includes(fieldKey)
    if (hasArrived || isUnseenLine(fieldKey, there)) writing.start = ''
    isBegun.current = isOwn || written.trim() !== there.trim()
  }, [editing, fieldKey, lineName])
  useLayoutEffect(() => {
    // A line that was written already is corrected together.
    if (!editing || wasWritten()) return
    const { typed } = writing
    // The first letter makes it, and undo takes it away.
    if (typed && record !== made && !(record && made)) return madeStore.setState({ id: record })
    const arrived = typed ? record !== made : (isBegun.current ? value : lineText).trim() !== ''
    if (!arrived) return
    // What is typed takes its place, and does not run together with it.
    if (isBegun.current) return selectField()
    // A syllable is finished where it was begun.
    afterSyllable(() => {
      if (writing.key !== fieldKey || wasWritten()) return
      const { typed: own } = writing
      noteLineGoes()
      if (!latest.current.moveOn(made)) writing.start = latest.current.value
      // Below a title their first words are yet to be parted from the text there.
      else if (own || writing.caret !== 'below') goOnWith(own)
    })
  }, [editing, fieldKey, value, lineText, record, made])
  return {
    /** The record that is being written. Another one may stand here by now, while a syllable is still finished. */
    made,
    /** The line itself is free as long as nothing stands there. */
    newLine: () => !latest.current.lineText.trim() || latest.current.moveOn(undefined) !== null,
    /** Hears each text that is typed here. */
    noteTyped(text: string) {
      const own = ownLine && ownLine.name === lineName ? ownLine.fields : []
      const isNew = own.length > 0 || !latest.current.lineText.trim()
      if (lineName && !wasWritten() && isNew) ownLine = { name: lineName, fields: [...own, fieldKey] }
      if (!text) madeStore.setState({ id: undefined })
    },
  }
}

function selectField(): void {
  const { activeElement } = document
  if (activeElement instanceof HTMLTextAreaElement && !writing.composing) activeElement.select()
}

/** For an amount: a key that leads to one selects it, so that nothing is typed on at its end. */
export const beginTypingOver = (fieldKey: string, reason?: string) => beginEdit(fieldKey, reason, 'all')

/**
 * The place of a line in a list, with its box: Tab goes from a new line to a free one, as Enter does. `nextFree` answers that field, also behind a
 * press in the line, when it `isWritten` no more; undefined leads on as the page is read. Where none is left it leads on to what stands below
 * the list, unless the next line would be lost there: then the writing `ends`, and who types on is told.
 */
export const linePlace = (
  fieldKey: string,
  nextFree: (isWritten: boolean) => string | null | undefined,
  { open = beginEdit, ends = false } = {},
) =>
  ownWritingPlace({
    open: () => open(fieldKey, 'key'),
    step(down, left) {
      const isWritten = left === undefined
      if (!down || (isWritten && !hasFilledNewLine())) return false
      const next = nextFree(isWritten)
      if (next === undefined) return false
      if (next) beginEdit(next, 'key')
      else if (ends) endEdit()
      return next !== null || ends
    },
  })

// The time from the first key in a pad to leaving it. Every change is stored at once, and all of them are one undo step.
import { normalizePad } from '../../core/pads/records.ts'
import type { PadCaret } from '../../core/pads/text-region.ts'
import { padText } from '../../core/pads/texts.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import type { WritingEnd } from '../../store/actions/pads.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { typeAhead, typesAhead } from '../../ui/input/type-ahead.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { padEditKey } from '../../store/edit-keys.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, editStore, endEditIf } from '../../ui/state/editing.ts'
import { type PaperItemRef, selectPad } from './selection.ts'

interface Session {
  readonly target: PaperItemRef
  /** The pad as it was last seen, to make it anew if it is deleted meanwhile. */
  last: ExtRecord
  /** The words that the writing began with. Alone they do not bring a deleted pad back. */
  start: string
  saved: string
  readonly scope: string
  caret: PadCaret | null
}

const sessions = new Map<string, Session>()
let begun = 0

const keyOf = ({ ns, id }: PaperItemRef) => padEditKey(ns, id)

/** The record, while its planner is the open one. */
export function recordOf({ bookId, ns, id }: PaperItemRef): ExtRecord | null {
  const { data, dataOf } = plannerStore.getState()
  return dataOf === bookId ? extRecord(data, ns, id) : null
}

/** Enough for a field that is not on the pad: the page goes on showing the pad as it lies. */
export function beginPadSession(pad: PaperItemRef, caret: PadCaret | null = null): boolean {
  const record = pad.kind === 'pad' ? recordOf(pad) : null
  if (!record) return false
  const key = keyOf(pad)
  const running = editStore.getState().key === key ? sessions.get(key) : undefined
  const saved = normalizePad(record).text
  sessions.set(key, { target: pad, last: record, start: saved, saved, scope: `${key}#${++begun}`, ...running, caret })
  return true
}

/** "next" where no word was pressed: those that follow begin a line of their own. */
export function beginPadWriting(pad: PaperItemRef, caret: PadCaret | 'next' | null = null): boolean {
  const isNext = caret === 'next'
  if (!beginPadSession(pad, isNext ? null : caret)) return false
  const key = keyOf(pad)
  beginEdit(key, 'other', isNext ? caret : undefined)
  selectPad(pad)
  if (editStore.getState().key !== key) sessions.delete(key)
  return sessions.has(key)
}

/**
 * Its person types already, and may have begun something else since: then it has the words, and nothing more. A soft keyboard comes only with
 * the pad's own field.
 */
export function beginNewPadWriting(
  pad: PaperItemRef,
  ahead = isTouchForm() || typesAhead() ? undefined : typeAhead(),
): void {
  if (!ahead || ahead.waits()) beginPadWriting(pad)
  ahead?.orElse((words) => beginPadSession(pad) && endPadWriting(pad, words))
}

/** Where the press that began the writing fell; answered once. */
export function takePadCaret(pad: PaperItemRef): PadCaret | null {
  const session = sessions.get(keyOf(pad))
  const caret = session?.caret ?? null
  if (session) session.caret = null
  return caret
}

export function savePadDraft(pad: PaperItemRef, text: string): WritingEnd | 'none' {
  const key = keyOf(pad)
  const session = sessions.get(key)
  if (!session) return 'none'
  const record = recordOf(pad)
  if (record && text === session.saved) return 'unchanged'
  if (!record && (text === session.start || !text.trim())) return 'discarded'
  session.last = record ?? session.last
  const { last, scope } = session
  const end = plannerStore.pads.endWriting(pad.bookId, { ns: pad.ns, id: pad.id, last, text }, { scope })
  if (end === 'patched' || end === 'unchanged') session.saved = text
  if (end === 'kept') {
    showInfo(padText('keptDraft'))
    dropPadWriting(pad)
  }
  return end
}

/** The field shows words that came from elsewhere: typing the old ones again is a change. */
export function adoptPadText(pad: PaperItemRef, text: string): void {
  const session = sessions.get(keyOf(pad))
  if (!session || session.saved === text) return
  session.start = text
  session.saved = text
}

/** Leaves the focus where it is. */
export function endPadWriting(pad: PaperItemRef, text: string): void {
  savePadDraft(pad, text)
  sessions.delete(keyOf(pad))
  if (editStore.getState().key === keyOf(pad)) editStore.setState({ key: null })
}

/** Before a pad is taken away on purpose: its words must not come back as a new one. */
export function dropPadWriting(pad: PaperItemRef): void {
  sessions.delete(keyOf(pad))
  endEditIf(keyOf(pad))
}

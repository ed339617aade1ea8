// What is typed on paper makes steps of the planner, run by run as a plain text box has them. So the undo keys mean the same in a field
// as everywhere else: first what was typed or done last, whatever has cut, composed or joined the text meanwhile.
import { flushSync } from 'react-dom'
import { caretAfterStep } from '../../core/base/text.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { putCaret } from '../../ui/input/text-height.ts'
import { beginEdit, editStore, onNewRun, writing } from '../../ui/state/editing.ts'
import { isModalOpen, undoKeyOf } from './key-rules.ts'

const placeNow = () => editStore.getState().key
const dataNow = () => plannerStore.getState().data

/** The place whose letters have reached the planner. Some fields hand over their words only after a while. */
let stored: string | null = null
let beforeLetter = dataNow()

function noteStored(): void {
  if (dataNow() !== beforeLetter) stored = placeNow()
}

/** Null where the field itself takes back what was typed. */
function writtenField(target: EventTarget | null, way: 'undo' | 'redo'): HTMLTextAreaElement | null {
  const place = placeNow()
  if (place === null || target !== writing.field || isModalOpen()) return null
  const field = target as HTMLTextAreaElement
  const isAtStart = field.value === writing.start && (way === 'undo' || plannerStore.getState().canRedo)
  return place === stored || isAtStart ? field : null
}

function onKey(event: KeyboardEvent): void {
  const way = undoKeyOf(event)
  const field = way && !isComposing(event) && writtenField(event.target, way)
  if (!field) return
  event.preventDefault()
  event.stopImmediatePropagation()
  step(way)
}

/** A menu asks for it, too. */
function onBeforeInput(event: InputEvent): void {
  const way = event.inputType === 'historyUndo' ? 'undo' : event.inputType === 'historyRedo' ? 'redo' : null
  const field = way && writtenField(event.target, way)
  if (!field) return
  event.preventDefault()
  step(way)
}

/** What was done there is seen as it changes, and whoever types on does so there. Not on another page, which may yet have to open. */
function writeAt(place: string | null): void {
  const isThere = place !== null && document.querySelector(`:not([inert] *)[data-writing-place=${CSS.escape(place)}]`)
  if (isThere && place !== placeNow()) flushSync(() => beginEdit(place))
}

function step(way: 'undo' | 'redo'): void {
  const place = plannerStore.nextPlace(way)
  writeAt(place)
  const field = writing.field as HTMLTextAreaElement
  const { value: before, selectionEnd } = field
  const written = placeNow()
  if (!flushSync(plannerStore[way])) return
  // A line that has come back.
  writeAt(place)
  plannerStore.endRun()
  // The way back leads through the planner, too.
  stored = placeNow()
  // The page shows the new text first.
  queueMicrotask(() => {
    const { value } = field
    // The same field may have gone on to that line.
    if (value === before || document.activeElement !== field || placeNow() !== written) return
    putCaret(field, caretAfterStep(before, selectionEnd, value))
  })
}

/** The answer ends it. */
export function followUndoInFields(): () => void {
  const listening = new AbortController()
  const first = { capture: true, signal: listening.signal }
  addEventListener('input', () => void (beforeLetter = dataNow()), first)
  addEventListener('input', noteStored, { signal: listening.signal })
  addEventListener('beforeinput', onBeforeInput, first)
  addEventListener('keydown', onKey, first)
  const stop = onNewRun(plannerStore.endRun)
  return () => {
    listening.abort()
    stop()
  }
}

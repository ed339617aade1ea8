// The field in which a pad is written.
import { type KeyboardEvent, type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { alignOf, padFillRows } from '../../core/lettering/ruled-text.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { PAD_LIMITS } from '../../core/pads/records.ts'
import {
  addRowsBelow,
  emptyRowsBelow,
  keptWords,
  leadsBelowPad,
  type PadWords,
  type RowsBelow,
  withoutRowsBelow,
} from '../../core/pads/text-region.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { isComposing, isEnterKey, isEscapeKey } from '../../ui/input/composition.ts'
import { isOverlayOpen } from '../../ui/input/focus.ts'
import { asksForEnd } from '../../ui/input/key-code.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { putCaret } from '../../ui/input/text-height.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { padEditKey } from '../../store/edit-keys.ts'
import { endEditIf, whileShown, writing } from '../../ui/state/editing.ts'
import { alignShortcutOf, setAlignTarget } from '../fields/align-target.ts'
import { BARE_FIELD, focusField } from '../fields/field-focus.ts'
import { stepsBelow } from '../fields/key-machine.ts'
import { setPlace } from '../fields/reading-order.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { setPadAlign } from './changing.ts'
import { clearPadSelection, type PaperItemRef } from './selection.ts'
import { padRows, padTextBoxStyle } from './text-box.ts'
import { askToTasks } from './to-tasks.ts'
import { adoptPadText, beginPadSession, endPadWriting, savePadDraft, takePadCaret } from './writing.ts'
import { useHand } from '../text/use-hand-font.ts'

export interface PadTextEditorProps {
  /** The same object for as long as it is the same pad. */
  readonly pad: PaperItemRef
  readonly read: PadWords
  readonly k: number
  readonly face?: string | undefined
  /**
   * The pad is only picked: the field has the keys but cannot be seen, and the first letter begins the writing. An input method
   * composes only in a field that had the focus before the key went down.
   */
  readonly waiting?: boolean
  readonly label?: string
}

/**
 * `base` is the text itself and `fill` the number of empty rows added below it: 'ab' with 2 gives
 * the value 'ab' and two line breaks.
 */
const draftOf = (base: string, fill = 0): RowsBelow => ({ value: base + '\n'.repeat(fill), base, fill })
const FRESH_PRESS_MS = 1000

/**
 * The draft is held twice: as state for drawing, and in `typed` for effects and handlers that need
 * the newest value before the next render. What is saved is neither of them but `words`, the part
 * that `keptWords` leaves.
 */
export function PadTextEditor({
  pad,
  read,
  k,
  face,
  waiting = false,
  label = paperPadText('field'),
}: PadTextEditorProps) {
  const field = useRef<HTMLTextAreaElement>(null)
  const [draft, showDraft] = useState(() => draftOf(read.text))
  const typed = useRef(draft)
  const caret = useRef<number | null>(null)
  // With no press so far the time since then is infinite, so a mouse press does not count as
  // fresh.
  const pressedAt = useRef(-Infinity)
  const key = padEditKey(pad.ns, pad.id)
  const align = alignOf(read.al)
  const hand = useHand()
  const words = useLatest(() => keptWords(typed.current, read, hand.id, face))

  // `typed` is set before the state, because `change` reads `words` right afterwards and would
  // otherwise save the text before the last letter.
  const setDraft = useLatest((next: RowsBelow, caretAt: number | null = null) => {
    typed.current = next
    caret.current = caretAt
    showDraft(next)
  })
  // Runs after every render. The caret waits until the field really shows the new value, as a
  // position in the added rows does not exist before that.
  useLayoutEffect(() => {
    if (caret.current !== null && field.current?.value === typed.current.value) {
      putCaret(field.current, caret.current)
      caret.current = null
    }
  })

  // An undo, or another device.
  useLayoutEffect(() => {
    // One's own writing comes back as `read.text` and equals `words`, so nothing happens. During
    // composition the field is left alone, since a new value would break it off.
    if (writing.composing || read.text === words.current()) return
    adoptPadText(pad, read.text)
    // The empty rows that the writer had opened below the text are kept under the new text.
    setDraft.current(draftOf(read.text, emptyRowsBelow(typed.current.value)))
  }, [read.text, pad, setDraft, words])

  // Runs again when `waiting` ends. The same field then goes over to writing and keeps the focus
  // it already has.
  useLayoutEffect(() => {
    const area = field.current!
    const pressed = waiting ? null : takePadCaret(pad)
    const text = words.current()
    if (pressed || waiting) setDraft.current(draftOf(text, pressed?.fill), pressed?.caret ?? text.length)
    // A field that only waits does not take the focus from an open overlay; one that is written in
    // does.
    if (document.activeElement !== area && !(waiting && isOverlayOpen())) focusField(area, area.value.length)
    if (waiting) return
    // Whoever goes on here after a panel has only the field.
    beginPadSession(pad)
    // The words are read when the writing ends, not now, so the last letters are included.
    return whileShown(key, () => endPadWriting(pad, words.current()))
  }, [waiting, pad, key, setDraft, words])

  useEffect(() => {
    if (waiting) return
    const leave = () => {
      endEditIf(key)
      // It would take the next words for a line of its own.
      clearPadSelection()
      return true
    }
    setPlace(field.current!.parentElement!, { open() {}, step: leave })
  }, [waiting, key])

  useEffect(() => {
    // The returned function takes the target away again when the field goes or its values change.
    if (!waiting) return setAlignTarget({ key, align, set: (next) => setPadAlign(pad, next) })
  }, [waiting, key, align, pad])

  useEffect(() => {
    // A hidden page may be closed without any further event, so this is the last sure moment to
    // save.
    const save = () => document.hidden && void plannerStore.saveNow()
    document.addEventListener('visibilitychange', save)
    return () => document.removeEventListener('visibilitychange', save)
  }, [])

  function change(value: string): void {
    if (waiting) return
    setDraft.current({ ...typed.current, value })
    savePadDraft(pad, words.current())
  }

  // Worked out only when a key or a press asks for it, since breaking the lines means measuring in
  // the document.
  const region = () => padRows(read, k, hand, face)
  const goBelow = useLatest((rows: number) => {
    const next = addRowsBelow(draft, rows)
    setDraft.current(next, next.caret)
  })
  const isAbove = () => leadsBelowPad(draft.value, region(), field.current!.selectionEnd, hand.id)

  function onKeyDown(event: KeyboardEvent): void {
    if (waiting) return
    // Comes before the check for composition, so `stepsBelow` sees those keys too. The flush draws
    // the new row and puts the caret there within the same key press.
    if (stepsBelow(event, isAbove, () => flushSync(() => goBelow.current(1)))) return event.preventDefault()
    if (isComposing(event)) return
    const chosen = alignShortcutOf(event)
    // Null when there are no added rows to leave, and then the key is tried against the other
    // cases.
    const atEnd = asksForEnd(event) ? withoutRowsBelow(draft) : null
    if (atEnd) setDraft.current(atEnd, atEnd.caret)
    else if (chosen) setPadAlign(pad, chosen)
    else if (isEscapeKey(event)) endEditIf(key)
    else if (isEnterKey(event) && (event.ctrlKey || event.metaKey)) askToTasks(pad)
    else return
    // Reached only by keys that were used here; the rest returned above and keep their usual
    // effect.
    event.preventDefault()
    event.stopPropagation()
  }

  /** Below the text the writing goes on at the pressed row. */
  function onMouseDown(event: MouseEvent<HTMLElement>): void {
    // `pointerdown` comes before `mousedown` and notes the time. A press held back for 1000 ms or
    // longer no longer adds rows.
    if (event.button !== 0 || writing.composing || nowMs() - pressedAt.current >= FRESH_PRESS_MS) return
    const area = event.currentTarget
    const { top, width } = area.getBoundingClientRect()
    const rows = region()
    // Turns window pixels into the pad's own measure by taking out the zoom and then `k`. With
    // `rows.top` 10, a press 40 below the edge, zoom 2 and `k` 0.5 this gives 10 + 40 / 2 / 0.5 =
    // 50. The 1 stands in when the field has no width.
    const y = rows.top + (event.clientY - top) / (width / area.offsetWidth || 1) / k
    const more = padFillRows(draft.value, rows, y, PAD_LIMITS.textScalars, hand.id)
    // Without rows to add, the browser sets the caret itself.
    if (!more) return
    event.preventDefault()
    goBelow.current(more)
  }

  return (
    <PaperField
      field={field}
      attributes={{
        'data-paper-pad-text': pad.id,
        'data-waiting-field': waiting ? '' : undefined,
        'aria-label': label,
        'data-limit': `${PAD_LIMITS.textScalars}`,
      }}
      value={draft.value}
      breaks
      scrolls
      newLine={() => {
        goBelow.current(1)
        return true
      }}
      onChange={change}
      onKeyDown={onKeyDown}
      onPointerDown={(event) => {
        event.stopPropagation()
        pressedAt.current = nowMs()
      }}
      onMouseDown={onMouseDown}
      onBlur={() =>
        void setTimeout(() => {
          // During the blur the new focus is not settled yet, so this looks a moment later. A
          // field that has the focus again, or is gone, does not end the edit here.
          if (field.current && document.activeElement !== field.current) endEditIf(key)
        })
      }
      style={{
        ...BARE_FIELD,
        ...padTextBoxStyle(read.look, read.sz, k, { face, tsz: read.tsz, al: read.al, hand }),
        overflow: 'visible',
        ...(waiting ? { opacity: 0, pointerEvents: 'none' } : { pointerEvents: 'auto', userSelect: 'text' }),
      }}
    />
  )
}

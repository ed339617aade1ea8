// Writing on a card of the links box.

import { type KeyboardEvent, useEffect, useId, useLayoutEffect, useRef, useState } from 'react'
import { normaliseDayLink } from '../../core/links/links.ts'
import { linkText } from '../../core/links/texts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Size } from '../../core/base/rect.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { keepWritingKeys } from '../../ui/input/focus.ts'
import { goOnBelow } from '../../ui/input/still-writing.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEditIf } from '../../ui/state/editing.ts'
import { useHandOver } from '../../ui/state/hand-over.ts'
import { useFieldFocus } from '../fields/field-focus.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { useHand } from '../text/use-hand-font.ts'
import { useCardTextFit } from './link-card.tsx'

interface LinkEditorProps {
  readonly editKey: string
  readonly text: string
  readonly size: Size
  readonly isStored: (text: string) => boolean
  /** With what it has handed over or taken in last. */
  readonly onSave: (text: string, was: string) => void
  /** Tab leads to the next card (1) or back (-1). */
  readonly onStep: (step: 1 | -1) => void
}

export function LinkEditor({ editKey, text: start, size, isStored, onSave, onStep }: LinkEditorProps) {
  const hand = useHand()
  const [text, setText] = useState(start)
  const [known, setKnown] = useState(start)
  // In another handwriting the field is a new one, and the words of the one before it are stored only after it has come. Those of another
  // device may take this place, while these here lie in the next one.
  if (known !== start) {
    setKnown(start)
    if (text === known && !isStored(text)) setText(start)
  }
  const { px, lines, lineHeight } = useCardTextFit(text, size)
  const field = useRef<HTMLTextAreaElement>(null)
  const leave = useFieldFocus(field, editKey)
  const { keep, settle, begun } = useDraft(text, start, onSave)
  const end = () => endEditIf(editKey)

  const onKeyDown = (event: KeyboardEvent) => {
    keepWritingKeys(event)
    if (isComposing(event)) return
    const blank = !text.trim()
    if (event.key === 'Escape' && blank) settle(begun)
    if (event.key === 'Tab' && (event.shiftKey || !blank)) {
      keep()
      onStep(event.shiftKey ? -1 : 1)
    }
    if (event.key !== 'Escape' && event.key !== 'Tab' && (event.key !== 'Enter' || event.shiftKey)) return
    event.preventDefault()
    // An address stays one.
    if (event.key === 'Enter' && normaliseDayLink(text) === null) goOnBelow()
    end()
  }
  return (
    <div className="ln-face ln-note ln-editing" onPointerDown={stop} onMouseDown={stop} onClick={stop}>
      <span className="ln-tape" />
      <PaperField
        field={field}
        className="ln-words"
        attributes={{
          'aria-label': linkText('link'),
          placeholder: linkText('placeholder'),
          'data-own-undo': '',
        }}
        value={text}
        breaks
        onChange={setText}
        onKeyDown={onKeyDown}
        onPaste={(event) => {
          const pasted = event.clipboardData.getData('text/plain').trim()
          if (text || normaliseDayLink(pasted) === null) return
          event.preventDefault()
          settle(pasted)
          end()
        }}
        onBlur={() => {
          keep()
          leave()
        }}
        style={{
          width: (size.width - 36) * 0.95,
          height: lines.length * lineHeight,
          fontFamily: hand.stack,
          fontSize: px,
          lineHeight: `${lineHeight}px`,
          color: PAPER_INK.text,
          caretColor: PAPER_INK.pen,
        }}
      />
      <span className="ln-hint">
        {linkText(normaliseDayLink(text) !== null ? 'enterLink' : isTouchForm() ? 'enterTextTouch' : 'enterText')}
      </span>
    </div>
  )
}

const stop = (event: { stopPropagation(): void }) => event.stopPropagation()

/** Hands the text over when the field is left in any way, and only when it differs. */
function useDraft(text: string, start: string, onSave: LinkEditorProps['onSave']) {
  const planner = usePlanner()
  const draft = useRef({ text, saved: start, onSave })
  const run = useId()
  useLayoutEffect(() => {
    Object.assign(draft.current, { text, onSave }, text === start && { saved: start })
  })
  const [{ keep, settle, begun }] = useState(() => ({
    /** What stood there before anything was typed. A pause in the typing may have stored more. */
    begun: start,
    keep() {
      const now = draft.current
      const was = now.saved
      if (now.text.trim() === was.trim()) return
      now.saved = now.text
      planner.inRun(run, () => now.onSave(now.text, was))
    },
    /** That counts, whatever the field holds. */
    settle(settled: string) {
      const now = draft.current
      if (settled !== now.saved) planner.inRun(run, () => now.onSave(settled, now.saved))
      now.saved = now.text
    },
  }))
  useHandOver(keep)
  // The writing may go on after a save, so a card that was rubbed out is not removed yet: the next one would move into its place.
  useEffect(() => planner.holdDraft(() => void (draft.current.text.trim() && keep())), [planner, keep])
  return { keep, settle, begun }
}

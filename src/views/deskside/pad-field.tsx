// The field in which a pad of the column is written.
import { type MouseEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { useStore } from 'zustand'
import { padFillRows } from '../../core/lettering/ruled-text.ts'
import type { DrawnPad, WrittenFromPaper } from '../../core/pads/desk/records.ts'
import { PAD_SIDE } from '../../core/pads/geometry.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { PAD_LIMITS } from '../../core/pads/records.ts'
import { leadsBelowPad } from '../../core/pads/text-region.ts'
import { BARE_FIELD } from '../../paper/fields/field-focus.ts'
import { stepsBelow } from '../../paper/fields/key-machine.ts'
import { MoreText } from '../../ui/controls/more-text.tsx'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { isComposing } from '../../ui/input/composition.ts'
import { asksForEnd } from '../../ui/input/key-code.ts'
import { tellFull } from '../../ui/input/limits.ts'
import { putCaret } from '../../ui/input/text-height.ts'
import { endNote } from '../../ui/overlays/note.ts'
import { padRows, padTextBoxStyle } from '../../paper/pads/text-box.ts'
import { writing as typing } from '../../ui/state/editing.ts'
import type { PadWriter } from './writer.ts'
import { useHand } from '../../paper/text/use-hand-font.ts'

/**
 * What is shown comes from the writer's store and not from the pad. Keys go to the writer, which
 * sends them on; a changed pad comes back through follow, which decides whether it replaces the
 * words here.
 */
export function DeskPadField({ pad, writer }: { readonly pad: DrawnPad; readonly writer: PadWriter }) {
  const { look, sz, s, tsz, al } = pad
  // Scale from the base side of this size to the drawn one: a pad drawn twice as wide gives 2.
  const k = s / PAD_SIDE[sz]
  const hand = useHand()
  const writing = useStore(writer.store, (state) => state.writing)
  // Between the end of the writing and the removal of the field there is no writing, and the field
  // is then empty.
  const { value = '', caret } = writing ?? {}
  const field = useRef<HTMLTextAreaElement>(null)
  useLayoutEffect(() => field.current!.focus({ preventScroll: true }), [])
  useLayoutEffect(() => {
    // A syllable that is being composed would end.
    if (!typing.composing) writer.follow(pad)
  }, [pad, writer])
  // Typing clears the caret in the store, so this acts only after the writer itself placed it, and
  // after the new value is in the field.
  useLayoutEffect(() => {
    // What was typed ahead is already further.
    if (caret !== undefined && field.current!.value === value) putCaret(field.current!, caret)
  }, [caret, value])

  const region = padRows(pad, k, hand)
  // Asked at the moment of the key press, because the selection lives in the element and causes no
  // drawing.
  const isAbove = () => leadsBelowPad(value, region, field.current!.selectionEnd, hand.id)

  /** Below the text the writing goes on at the pressed row. */
  function onMouseDown(event: MouseEvent<HTMLElement>): void {
    if (event.button !== 0 || typing.composing) return
    // Screen pixels become units of the unscaled pad: at a k of 2, a press 60px below the field's
    // top lies 30 units below the region's top.
    const y = region.top + (event.clientY - event.currentTarget.getBoundingClientRect().top) / k
    const more = padFillRows(value, region, y, PAD_LIMITS.textScalars, hand.id)
    // With no rows to add, the press is left to the browser, which puts the caret into the text as
    // usual.
    if (!more) return
    // The browser would otherwise set its own caret for the same press, after the writer has added
    // the rows.
    event.preventDefault()
    writer.addLines(more)
  }

  return (
    <PaperField
      field={field}
      attributes={{
        'aria-label': paperPadText('field'),
        'data-limit': `${PAD_LIMITS.textScalars}`,
      }}
      value={value}
      breaks
      scrolls
      onChange={writer.type}
      onMouseDown={onMouseDown}
      onKeyDown={(event) => {
        // The key for the end first leaves the empty rows below the text. If there are none,
        // leaveLines gives false and the key keeps its usual effect. The other keys go to
        // stepsBelow, whose added row is drawn at once by flushSync.
        const isDone = asksForEnd(event)
          ? !isComposing(event) && writer.leaveLines()
          : stepsBelow(event, isAbove, () => flushSync(() => writer.addLines(1)))
        if (isDone) event.preventDefault()
      }}
      style={{
        ...BARE_FIELD,
        ...padTextBoxStyle(look, sz, k, { tsz, al, hand }),
        overflow: 'visible',
      }}
    />
  )
}

/** Its field, which has the keyboard, is in the planner window. */
export function WordsFromPaper({ pad, written }: { readonly pad: DrawnPad; readonly written: WrittenFromPaper }) {
  const { look, sz, s, tsz, al } = pad
  const { text, from, to, refused } = written
  const hand = useHand()
  const caret = useRef<HTMLElement>(null)
  // Scrolls before the paint, so the words are not seen at the old position first.
  useLayoutEffect(() => showRows(caret.current!), [text, from, to])
  // Refused is a count: going from 1 to 2 tells it again, and 0 takes the note away. Other changes
  // of the text leave the note as it is.
  useEffect(() => {
    const words = caret.current!.parentElement!
    if (refused) tellFull(words)
    else endNote(words)
  }, [refused])
  return (
    <div style={{ ...padTextBoxStyle(look, sz, s / PAD_SIDE[sz], { tsz, al, hand }), overflow: 'visible' }}>
      <div className="ds-words" data-scroller="">
        {text.slice(0, from)}
        <mark ref={caret} data-caret={from === to ? '' : undefined}>
          {text.slice(from, to)}
        </mark>
        {text.slice(to)}
        {/* Without it a last row that is empty has no height. */}
        <br />
      </div>
      <MoreText />
    </div>
  )
}

/** As far as a field would scroll. The browser takes a caret for a point, and shows no more than the upper edge of its row. */
function showRows(mark: HTMLElement): void {
  const words = mark.parentElement!
  // Must be a length in pixels; a line height of 'normal' would give NaN here and spoil every step
  // below.
  const row = parseFloat(getComputedStyle(words).lineHeight)
  // The mark's box need not begin exactly at the edge of its row, so both edges are rounded to
  // whole rows, counted from the top of the words.
  const top = Math.round(mark.offsetTop / row) * row
  const bottom = Math.round((mark.offsetTop + mark.offsetHeight) / row) * row
  // With rows of 20 in a view of 100, a caret in the sixth row has top 100 and bottom 120, so the
  // view scrolls to 20. Back in the first row the top is 0 and pulls it to 0. If the marked part
  // is higher than the view, its top wins.
  words.scrollTop = Math.min(top, Math.max(words.scrollTop, bottom - words.clientHeight))
}

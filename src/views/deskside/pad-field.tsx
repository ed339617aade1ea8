// The field in which a pad of the column is written.
import { type MouseEvent, useLayoutEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { padFillRows } from '../../core/lettering/ruled-text.ts'
import type { DrawnPad } from '../../core/pads/desk/records.ts'
import { PAD_SIDE } from '../../core/pads/geometry.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { PAD_LIMITS } from '../../core/pads/records.ts'
import { brokenAtWords, padTextRegion } from '../../core/pads/text-region.ts'
import { BARE_FIELD } from '../../paper/fields/field-focus.ts'
import { padTextBoxStyle } from '../../paper/pads/text-box.ts'
import { useComposition } from '../../ui/input/composition.ts'
import type { PadWriter } from './writer.ts'
import { useHand } from '../../paper/text/use-hand-font.ts'

export function DeskPadField({ pad, writer }: { readonly pad: DrawnPad; readonly writer: PadWriter }) {
  const { look, sz, s, tsz, al } = pad
  const k = s / PAD_SIDE[sz]
  const hand = useHand()
  const writing = useStore(writer.store, (state) => state.writing)
  const { value = '', caret } = writing ?? {}
  const field = useRef<HTMLTextAreaElement>(null)
  const { flag, handlers } = useComposition()
  useLayoutEffect(() => field.current!.focus({ preventScroll: true }), [])
  useLayoutEffect(() => void (caret !== undefined && field.current!.setSelectionRange(caret, caret)), [caret])

  /** Below the text the writing goes on at the pressed row. */
  function onMouseDown(event: MouseEvent<HTMLTextAreaElement>): void {
    if (event.button !== 0 || flag.current) return
    const region = padTextRegion(look, sz, undefined, tsz)
    const y = region.top + (event.clientY - event.currentTarget.getBoundingClientRect().top) / k
    const more = padFillRows(brokenAtWords(value, region, hand.id), region, y, PAD_LIMITS.textScalars, hand.id)
    if (!more) return
    event.preventDefault()
    writer.addLines(more)
  }

  return (
    <textarea
      ref={field}
      aria-label={paperPadText('field')}
      value={value}
      maxLength={PAD_LIMITS.textScalars}
      spellCheck={false}
      {...handlers}
      onChange={(event) => writer.type(event.target.value)}
      onMouseDown={onMouseDown}
      style={{
        ...BARE_FIELD,
        ...padTextBoxStyle(look, sz, k, { tsz, al, hand, field: true }),
        overflow: 'hidden auto',
      }}
    />
  )
}

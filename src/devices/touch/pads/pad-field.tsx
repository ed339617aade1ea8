// A pad's words in a field of a sheet. Every change is stored at once, so whatever closes the sheet loses nothing.
import { type RefObject, useEffect, useState } from 'react'
import { padLookColors } from '../../../core/art/look-facts.ts'
import { handFontSize } from '../../../core/lettering/current-font.ts'
import { PAD_LIMITS } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import type { PaperItemRef } from '../../../paper/pads/selection.ts'
import { adoptPadText, beginPadSession, endPadWriting, savePadDraft } from '../../../paper/pads/writing.ts'
import { useHand } from '../../../paper/text/use-hand-font.ts'
import { useLatest } from '../../../ui/overlays/floating.tsx'
import { TextArea } from '../../../ui/controls/text-area.tsx'

interface PadFieldProps {
  /** Null until the first letter has made one. */
  readonly pad: PaperItemRef | null
  readonly stored: string
  readonly look: string | null
  readonly rows: number
  readonly size: number
  readonly ref?: RefObject<HTMLTextAreaElement | null>
  /** Told of words that have no pad yet. */
  readonly onFirst?: (text: string) => void
  /** The pad was deleted elsewhere, and its words have become a new one. */
  readonly onKept?: () => void
}

export function PadField({ pad, stored, look, rows, size, ref, onFirst, onKept }: PadFieldProps) {
  const hand = useHand()
  const [draft, setDraft] = useState({ value: stored, stored })
  // Lines that became tasks, an undo, another device.
  if (draft.stored !== stored) setDraft({ value: stored, stored })
  const typed = useLatest(draft.value)
  const end = useLatest(() => pad && endPadWriting(pad, typed.current))
  useEffect(() => () => void end.current(), [end])

  function change(value: string): void {
    setDraft({ value, stored })
    if (!pad) return onFirst?.(value)
    adoptPadText(pad, stored)
    const saved = savePadDraft(pad, value)
    if (saved === 'kept') onKept?.()
    else if (saved === 'none' && beginPadSession(pad)) savePadDraft(pad, value)
  }
  return (
    <TextArea
      ref={ref}
      className="tp-field"
      aria-label={sideText('side.pad')}
      rows={rows}
      value={draft.value}
      data-limit={PAD_LIMITS.textScalars}
      spellCheck={false}
      style={{ background: padLookColors(look).bg, fontFamily: hand.stack, fontSize: handFontSize(size, hand) }}
      onChange={({ target }) => change(target.value)}
      // The quick writer outlasts its pad, so its writing must stay open to make the pad anew.
      onBlur={() => onFirst || end.current()}
    />
  )
}

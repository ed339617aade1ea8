// What a ruled field is given, and the rows and the size that a text gets in it.
import type { MouseEvent } from 'react'
import type { HandFont } from '../../core/lettering/hand-fonts.ts'
import { fitTitle, INSERT_TITLE_REGION, type WritingRegion } from '../../core/page/regions.ts'
import type { AmountKeyboard } from '../../core/ledger/money.ts'
import type { LineAlign } from '../../core/lettering/ruled-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { pressedRooms, type Words } from '../../core/lettering/words-on-rows.ts'
import { measuredWidth } from '../../core/lettering/wrap.ts'

export type RuledSlots = Pick<WritingRegion, 'top' | 'pitch' | 'count' | 'left' | 'width' | 'fs' | 'cell'>

export interface RuledTextFieldProps {
  readonly value: string
  /** Shown in place of the value. */
  readonly shown?: string
  /** It holds an amount and no words: a new one takes its place. */
  readonly isValue?: boolean
  /** The alignment comes with the first character, when it was chosen before that. */
  readonly onChange: (text: string, align?: LineAlign) => void
  /** Takes the text without the line breaks at its end when the field is left. */
  readonly onTrim?: (text: string) => void
  readonly fieldKey: string
  readonly slots: RuledSlots
  /** In characters. */
  readonly max: number
  readonly interactive: boolean
  /** A letter for each paragraph. */
  readonly al?: string
  /** Without it the field has no alignments. */
  readonly onAlign?: (align: LineAlign) => void
  readonly oneLine?: boolean
  /** Shown on one line, shrunk and cut to fit. */
  readonly fitOneLine?: boolean
  /** The title of an inserted page. */
  readonly title?: boolean
  /** Whether a longer text still finds its place. */
  readonly fits?: (text: string) => boolean
  readonly onEscape?: () => void
  /** The soft keyboard that it brings up; the usual one without it. */
  readonly keyboard?: AmountKeyboard
  /** Where Enter goes on writing in a field of one line, from a written line or a new one. Without such a field it ends the edit. */
  readonly nextKey?: (written: boolean) => string | null
  /** Of a line in a list: begins a free one for words of their own. */
  readonly newLine?: () => boolean | undefined
  /** Only so many rows can be pressed. */
  readonly hitRows?: number
  /** Only its words can be pressed, and the paper around them, but not these words of others. */
  readonly beside?: readonly Words[]
  /** Free paper above the first row: whoever presses there means that row. */
  readonly freeAbove?: number
  readonly ellipsis?: boolean
  readonly placeholder?: string
  readonly label: string
  readonly faint?: boolean
  readonly ink?: string
  readonly onContextMenu?: (event: MouseEvent<HTMLElement>) => void
}

/** Scale of a text that shrinks onto one line. */
export const ONE_LINE_FLOOR = 0.4

/** The rows, the scale of the writing and whether it is cut, for a text in the field. */
export function ruledFieldSlots(
  { title, fitOneLine, slots }: Pick<RuledTextFieldProps, 'title' | 'fitOneLine' | 'slots'>,
  text: string,
  hand: HandFont,
): { readonly slots: RuledSlots; readonly scale: number; readonly clip: boolean } {
  if (title) return titleFieldSlots(text, hand)
  if (!fitOneLine) return { slots, scale: 1, clip: false }
  const { scale, truncated } = TextFit.oneLineFit(text, slots.fs, slots.width, ONE_LINE_FLOOR, hand.id)
  return { slots, scale, clip: truncated }
}

export function titleFieldSlots(text: string, hand: HandFont) {
  const { left, width, one, two } = INSERT_TITLE_REGION
  const linesAt = (size: number) => TextFit.lineRanges(text, size, width, hand.id).length
  const { mode, fs, ellipsis } = fitTitle(text, measuredWidth(text, one.fs, hand.id), linesAt)
  const { top, pitch, count } = mode === 'one' ? one : two
  return { slots: { top, pitch, count, left, width, fs }, scale: 1, clip: ellipsis ?? false }
}

/** Cuts the rows of a field down to where a press means it. A text that is scrolled is pressed anywhere. */
export function pressedPart(
  { beside, al = '' }: Pick<RuledTextFieldProps, 'beside' | 'al'>,
  text: string,
  slots: RuledSlots,
  hand: HandFont,
): { readonly clipPath?: string } {
  const rooms = beside && pressedRooms(text, al, slots, beside, hand.id)
  if (!rooms || rooms.length > slots.count) return {}
  const { left, top } = slots
  const path = rooms.map(({ x0, x1, y0, y1 }) => `M${x0 - left} ${y0 - top}H${x1 - left}V${y1 - top}H${x0 - left}Z`)
  return { clipPath: `path('${path.join('')}')` }
}

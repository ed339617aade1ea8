// The date at the top of a day, with a highlighter stroke under it.

import { memo } from 'react'
import { dateStyleParts, type DateStyle } from '../../core/calendar/date-texts.ts'
import { DailyPageGeometry as P, headerBoxInner, paperHeaderGeometry } from '../../core/daily/layout.ts'
import { highlightStroke } from '../../core/lettering/hand-shapes.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import type { Language } from '../../core/texts/translate.ts'
import { handStyleOf, PageDrawing, type DayColour } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'
import { PageDateButton } from './date-button.tsx'

const box = headerBoxInner(P.dateBox)
const size = paperHeaderGeometry.dateFont
/**
 * Space between letters at full size, in page units. It shrinks together with the letters.
 */
const tracking = 2

export interface DailyDateHeaderProps {
  readonly day: DayKey
  readonly dateStyle: DateStyle
  readonly language: Language
  readonly colour: DayColour
  /** A press on the date opens the menu of the page. */
  readonly movable?: boolean
  readonly kept?: boolean
}

/**
 * Measures the date first and places everything by that result, so the button, the highlighter
 * stroke and the letters share one left edge, width and scale.
 */
export const DailyDateHeader = memo(function DailyDateHeader(props: DailyDateHeaderProps) {
  const hand = useHand()
  const { day, dateStyle, language, colour, movable = false, kept = false } = props
  const { pre, wd, post } = dateStyleParts(day, dateStyle, language)
  const text = pre + wd + post
  // The spacing is added once per character, so 12 characters add 24. Spreading the text counts
  // whole code points and not UTF-16 halves.
  const natural = TextFit.width(text, size, hand.id) + tracking * [...text].length
  // Shrinks a date that is too wide and leaves a short one at its size. A natural width of 500 in
  // a box of 400 gives 0.8 and fills the box, while one of 300 keeps 1 and is centred with 50 to
  // either side.
  const scale = Math.min(1, box.width / natural)
  const px = size * hand.scale * scale
  const width = natural * scale
  const left = box.x + (box.width - width) / 2
  const top = box.y + (box.height - px) / 2
  // The middle term is half of what the font's own height exceeds its size by. With an ascender of
  // 0.9, a descender of -0.3 and 50 px it is 5, so the stroke starts 27 below the top.
  const band = {
    x: left - 10 * scale,
    y: top + px + ((hand.ascender - hand.descender - 1) * px) / 2 - 28 * scale,
    width: width + 20 * scale,
    height: 24 * scale,
  }

  // The letters are drawn over the button and let pointer events through, so a press on them
  // reaches it.
  return (
    <>
      {movable && <PageDateButton day={day} kept={kept} place={{ x: left, y: top, width, height: px }} />}
      <PageDrawing style={{ mixBlendMode: 'multiply' }}>
        <path d={highlightStroke(band, false, false)} fill={hexWithAlpha(colour.tint, 0.78)} />
      </PageDrawing>
      <div
        style={{
          position: 'absolute',
          left,
          top,
          ...handStyleOf(hand, px),
          letterSpacing: tracking * scale,
          pointerEvents: 'none',
        }}
      >
        {pre}
        <span style={{ color: colour.accent }}>{wd}</span>
        {post}
      </div>
    </>
  )
})

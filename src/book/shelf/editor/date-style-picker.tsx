// The eight ways in which the open planner may write its dates, each shown on today's. A choice does not wait for "save".
import { type CSSProperties, useState } from 'react'
import { DATE_STYLE_NAMES, DATE_STYLE_TITLE } from '../../../core/calendar/date-style.ts'
import { DATE_STYLES, type DateStyle, dateStyleParts } from '../../../core/calendar/date-texts.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import { currentLanguage } from '../../../core/texts/translate.ts'
import { useFontsVersion } from '../../../paper/text/canvas-measurers.ts'
import { fitFontSize, handFontStyle } from '../../../paper/text/hand-samples.ts'
import { useHandFontId } from '../../../paper/text/use-hand-font.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { requestCommand } from '../../../ui/commands.ts'
import { Radios } from '../../../ui/controls/radios.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { useToday } from '../../../ui/state/today.ts'

/**
 * Offers the date styles as radio buttons, each drawn in the reader's handwriting font with
 * today's date. A pick goes through useDateStyleChoice, which sends the command at once and shows
 * the pick before the mirror confirms it. The same parts of a date feed both the drawn sample and
 * its spoken label, so the two cannot differ.
 */
export const dateStyleTitle = (): string => DATE_STYLE_TITLE[currentLanguage()]

export function DateStylePicker({ cover }: { readonly cover: number }) {
  const [current, choose] = useDateStyleChoice()
  const today = useToday()
  const font = useHandFontId()
  // Its value is not used. The call redraws the samples when the fonts change, because their sizes
  // depend on measured text.
  useFontsVersion()
  const language = currentLanguage()
  const size = isTouchForm() ? 22 : 19
  const partsOf = (style: DateStyle) => dateStyleParts(today, style, language)
  return (
    <Radios
      className="pe-styles"
      label={dateStyleTitle()}
      style={{ '--pe-accent': paletteColour(cover).accent } as CSSProperties}
      options={DATE_STYLES}
      value={current}
      onPick={choose}
      buttonOf={(style) => {
        // The label joins the parts into one text, as the drawn sample splits the date around an
        // <em>.
        const { pre, wd, post } = partsOf(style)
        return { 'aria-label': `${DATE_STYLE_NAMES[style][language]}: ${pre}${wd}${post}` }
      }}
      draw={(style) => {
        const { pre, wd, post } = partsOf(style)
        // The whole date is measured as one text, and a long one may get a smaller font. The line
        // height still comes from `size`, 19 * 1.25 = 23.75 pixels or 27.5 for 22, so the rows
        // stay equally high.
        const fontSize = fitFontSize(font, pre + wd + post, size)
        return (
          <>
            <span style={{ ...handFontStyle(font, size), fontSize, lineHeight: `${size * 1.25}px` }}>
              {pre}
              <em>{wd}</em>
              {post}
            </span>
            <small>{DATE_STYLE_NAMES[style][language]}</small>
          </>
        )
      }}
    />
  )
}

/** The answer comes before the mirror does: a choice stands until the mirror has it, or it was refused. */
function useDateStyleChoice() {
  const kept = useMirror((mirror) => mirror.dateStyle)
  const [pending, setPending] = useState<DateStyle | null>(null)
  // Set while drawing, which React allows for a component's own state: it draws again at once with
  // null. From then on a change of the mirror from elsewhere shows through, which a pending choice
  // would hide.
  if (pending === kept) setPending(null)
  const choose = (style: DateStyle) => {
    setPending(style)
    // Success leaves the choice pending until the mirror catches up. A refusal clears it, and the
    // buttons fall back to the kept style.
    void requestCommand('prefs.dateStyle.set', { style }).then(({ ok }) => ok || setPending(null))
  }
  return [pending ?? kept, choose] as const
}

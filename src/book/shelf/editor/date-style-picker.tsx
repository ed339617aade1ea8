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
import { radioKeys, radioTabIndex } from '../../../ui/input/radio-keys.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { useToday } from '../../../ui/state/today.ts'

export const dateStyleTitle = (): string => DATE_STYLE_TITLE[currentLanguage()]

export function DateStylePicker({ cover }: { readonly cover: number }) {
  const [current, choose] = useDateStyleChoice()
  const today = useToday()
  const font = useHandFontId()
  useFontsVersion()
  const language = currentLanguage()
  const size = isTouchForm() ? 22 : 19
  const chosen = DATE_STYLES.indexOf(current)
  return (
    <div
      className="pe-styles"
      role="radiogroup"
      aria-label={dateStyleTitle()}
      style={{ '--pe-accent': paletteColour(cover).accent } as CSSProperties}
      onKeyDown={(event) => radioKeys(event, chosen, (index) => choose(DATE_STYLES[index]!))}
    >
      {DATE_STYLES.map((style, index) => {
        const { pre, wd, post } = dateStyleParts(today, style, language)
        const name = DATE_STYLE_NAMES[style][language]
        const fontSize = fitFontSize(font, pre + wd + post, size)
        return (
          <button
            key={style}
            type="button"
            role="radio"
            className="qm-ui"
            aria-checked={index === chosen}
            aria-label={`${name}: ${pre}${wd}${post}`}
            tabIndex={radioTabIndex(index, chosen)}
            onClick={() => choose(style)}
          >
            <span style={{ ...handFontStyle(font, size), fontSize, lineHeight: `${size * 1.25}px` }}>
              {pre}
              <em>{wd}</em>
              {post}
            </span>
            <small>{name}</small>
          </button>
        )
      })}
    </div>
  )
}

/** The answer comes before the mirror does: a choice stands until the mirror has it, or it was refused. */
function useDateStyleChoice() {
  const kept = useMirror((mirror) => mirror.dateStyle)
  const [pending, setPending] = useState<DateStyle | null>(null)
  if (pending === kept) setPending(null)
  const choose = (style: DateStyle) => {
    setPending(style)
    void requestCommand('prefs.dateStyle.set', { style }).then(({ ok }) => ok || setPending(null))
  }
  return [pending ?? kept, choose] as const
}

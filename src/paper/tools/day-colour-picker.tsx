// The touch forms' picker for the colour of a day, or of all days on a week and a month.

import type { CSSProperties } from 'react'
import { CATEGORY_PALETTE, paletteColourName } from '../../core/page/colours.ts'
import { dayColorHint } from '../../core/page/day-colour.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayWithWeekday } from '../../core/texts/dates.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { translate } from '../../core/texts/translate.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { clearDayColor, setDayColor, setDefaultColor, useDayColor } from './day-colour.ts'
import './day-colour-picker.css'

/**
 * Draws the palette as a radio group, with a choice of day above it when several days are in view
 * and up to two further actions below. Nothing is kept here: useDayColor supplies the state, each
 * choice goes out as a command or a change of the navigation store, and the marks move once that
 * state changes. Whether a colour is set for the day or as the default is decided in setDayColor
 * by the state's daily flag.
 */
const text = textTable({
  whichDay: ['어느 날', 'Which day'],
  standard: ['기본', 'Default'],
  makeStandard: ['이 컬러를 기본으로', 'Make This the Default'],
})

interface DayColourPickerProps {
  /** A class of the form that shows it. */
  readonly root?: string
  /** The days of two pages side by side. */
  readonly days?: readonly DayKey[]
}

/**
 * Days are offered only in the daily view and when there is more than one. Choosing the day
 * already in front changes nothing, while another day also resets front to null.
 */
export function DayColourPicker({ root = '', days = [] }: DayColourPickerProps) {
  const colour = useDayColor()
  // The check mark follows current, the note follows def, and a dayTheme of null means that the
  // day has no colour of its own. With def 3, choosing 3 in the daily view clears the day's
  // colour, while choosing 5 stores 5 on the day.
  const { daily, day, def, dayTheme, current, title } = colour
  // Returns the attributes that every radio button here shares, to be spread onto it.
  const radio = (checked: boolean, choose: () => void) => ({
    type: 'button' as const,
    role: 'radio',
    className: checked ? 'qm-ui on' : 'qm-ui',
    'aria-checked': checked,
    // The tick comes with each press, even on the option that is already chosen.
    onClick: () => {
      hapticFeedback.tick()
      choose()
    },
  })
  return (
    <div className={`dc-picker ${root}`}>
      {daily && days.length > 1 && (
        <div className="dc-days" role="radiogroup" aria-label={text('whichDay')}>
          {days.map((one) => (
            <button
              key={one}
              {...radio(one === day, () => one !== day && navStore.getState().set({ day: one, front: null }))}
            >
              {dayWithWeekday(one)}
            </button>
          ))}
        </div>
      )}
      <h2>{title}</h2>
      <p>{dayColorHint(daily, day)}</p>
      <div className="dc-grid" role="radiogroup" aria-label={title}>
        {CATEGORY_PALETTE.map(({ id, accent }) => (
          <button
            key={id}
            {...radio(id === current, () => setDayColor(colour, id))}
            aria-label={id === def ? `${paletteColourName(id)} · ${text('standard')}` : undefined}
            style={{ '--dot': accent } as CSSProperties}
          >
            <i>{id === current && <KitIcon name="checkmark" size={14} />}</i>
            <span>
              {paletteColourName(id)} {id === def && <small>{text('standard')}</small>}
            </span>
          </button>
        ))}
      </div>
      {daily && current !== def && (
        <button
          type="button"
          className="qm-ui dc-action"
          onClick={() => {
            hapticFeedback.tap()
            // Sends the default only; no command for the day's own colour goes with it.
            setDefaultColor(current)
          }}
        >
          <KitIcon name="star" size={15} />
          {text('makeStandard')}
        </button>
      )}
      {daily && dayTheme !== null && (
        <button type="button" className="qm-ui dc-action" onClick={() => clearDayColor(day)}>
          <KitIcon name="undo" size={15} />
          {translate('이 날은 기본 컬러 따르기')}
        </button>
      )}
    </div>
  )
}

// Choosing the days of a repeat: of a week, of a month or of a year. Tasks and D-days choose them alike.
import { useState } from 'react'
import { pad2 } from '../../core/base/text.ts'
import { weekdayLongNames, weekdayShortNames } from '../../core/calendar/date-texts.ts'
import { longestMonth } from '../../core/calendar/months.ts'
import { isoWeekdayOrder } from '../../core/calendar/weeks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { parseMonthDay } from '../../core/repeats/rules.ts'
import { dayChoiceText } from '../../core/repeats/texts.ts'
import { monthDayLabel } from '../../core/texts/dates.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { showPickerOnClick } from '../../ui/controls/dates.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { AnswerButton, Help } from './controls.tsx'

/**
 * Offers the days of a repeat as chips and lists, but the chosen ones belong to the parent: it
 * passes `chosen`, and a press hands a whole new array to `onChange`. Weekdays and days of the
 * month are numbers that share one toggling chip, with -1 for the last day of a month. Days of the
 * year are "MM-DD" texts, and their chooser keeps only the state of its two lists. A date picked
 * there enters `chosen` with “Add”, or at once as long as it replaces the single date that is
 * there.
 */
interface ChoiceProps<Value> {
  readonly chosen: readonly Value[]
  readonly onChange: (chosen: readonly Value[]) => void
}

const upTo = (last: number) => Array.from({ length: last }, (_, index) => index + 1)
/**
 * A day above this is missing from at least one month, which is why the grid explains those days.
 */
const SHORTEST_MONTH = 28

interface ChipProps extends ChoiceProps<number> {
  readonly value: number
  readonly text: string
  readonly label: string
  readonly help?: string | undefined
}

function RepeatChip({ value, text, label, help, chosen, onChange }: ChipProps) {
  const on = chosen.includes(value)
  return (
    <button
      type="button"
      className="qm-ui rp-chip"
      aria-pressed={on}
      aria-label={label}
      title={help}
      data-chip={value}
      onClick={() => {
        hapticFeedback.tick()
        // A new day goes to the end, so the array is in the order of pressing: [1, 3] becomes [1,
        // 3, 2] after a press on 2.
        onChange(on ? chosen.filter((other) => other !== value) : [...chosen, value])
      }}
    >
      {text}
    </button>
  )
}

export function WeekdayChips(props: ChoiceProps<number>) {
  // Both lists are read at `day % 7`: weekday 7 takes the entry at 0, the days 1 to 6 take their
  // own index.
  const [short, long] = [weekdayShortNames(), weekdayLongNames()]
  return (
    <div className="rp-chips">
      {isoWeekdayOrder(useWeekStart()).map((day) => (
        <RepeatChip key={day} {...props} value={day} text={short[day % 7]!} label={long[day % 7]!} />
      ))}
    </div>
  )
}

export function MonthDayGrid(props: ChoiceProps<number>) {
  const helpFor = (d: number) => (d > SHORTEST_MONTH ? dayChoiceText('lastDayHelp', { d }) : undefined)
  // The smallest chosen day above 28, since the search goes through the days in order: with [31,
  // 29] it is 29. One written help is enough for several late days, and -1 never counts as late.
  const late = upTo(31).find((day) => day > SHORTEST_MONTH && props.chosen.includes(day))
  const last = dayChoiceText('lastDay')
  return (
    <>
      <div className="rp-chips month">
        {upTo(31).map((d) => (
          <RepeatChip
            key={d}
            {...props}
            value={d}
            text={String(d)}
            label={dayChoiceText('monthDay', { d })}
            help={helpFor(d)}
          />
        ))}
        <RepeatChip {...props} value={-1} text={last} label={last} />
      </div>
      {late && <Help>{helpFor(late)}</Help>}
    </>
  )
}

/**
 * Cuts the day to what the month can have, so month 2 with day 31 gives "02-29". The padding to
 * two digits makes sorting as text the same as sorting by calendar.
 */
const yearDay = (month: number, day: number) => `${pad2(month)}-${pad2(Math.min(day, longestMonth(month)))}`

/**
 * The lists show the month and the day of `first` until others are picked. The one date that is there by itself then goes along: nobody who
 * wants a single one looks for “Add”. With that, the day on which a task `stands` comes back beside the other.
 */
export function YearDayChooser(props: ChoiceProps<string> & { readonly first: DayKey; readonly stands?: boolean }) {
  const { chosen, onChange, first, stands } = props
  const [month, setMonth] = useState(Number(first.slice(5, 7)))
  // What was asked for, even if the month is too short for it. From day 31, a change to April
  // shows 30, and a change on to May shows 31 again.
  const [wanted, setDay] = useState(Number(first.slice(8)))
  const [isAdding, setAdding] = useState(false)
  /** The date that has gone along. */
  const [left, setLeft] = useState<string | null>(null)
  const day = Math.min(wanted, longestMonth(month))
  const picked = yearDay(month, wanted)
  const pick = (nextMonth: number, nextDay: number) => {
    setMonth(nextMonth)
    setDay(nextDay)
    // `picked` is still the date from before this change. Only if it is the sole chosen date does
    // it move with the lists; after “Add”, or with other dates, the lists merely prepare the next
    // one.
    if (isAdding || chosen.length !== 1 || chosen[0] !== picked) return
    // The first date is kept through further changes: "03-10" moved to "04-10" and then to "04-12"
    // leaves "03-10" here.
    setLeft(left ?? picked)
    onChange([yearDay(nextMonth, nextDay)])
  }
  return (
    <>
      <div className="rp-row">
        <NumberSelect
          label={dayChoiceText('month')}
          value={month}
          last={12}
          nameOf={(m) => dayChoiceText('monthName', { m })}
          onChange={(m) => pick(m, wanted)}
        />
        <NumberSelect
          label={dayChoiceText('day')}
          value={day}
          last={longestMonth(month)}
          nameOf={(d) => dayChoiceText('dayName', { d })}
          onChange={(d) => pick(month, d)}
        />
        <span />
        <AnswerButton
          title={dayChoiceText('addHelp')}
          onClick={() => {
            setAdding(true)
            // `isAdding` is still the value of this render, so it is false on the first press
            // although it was just set. In the example above, that press gives ["03-10", "04-12"];
            // later presses bring nothing back.
            const own = stands && !isAdding && left && chosen.includes(picked) ? [left] : []
            // The set drops a date that is already chosen, so adding it twice changes nothing.
            onChange([...new Set([...own, ...chosen, picked])].sort())
          }}
        >
          {dayChoiceText('add')}
        </AnswerButton>
      </div>
      {chosen.length > 0 && (
        <div className="rp-dates">
          {chosen.map((value) => {
            const date = monthDayLabel(...parseMonthDay(value)!)
            const label = dayChoiceText('removeDate', { date })
            return (
              <button
                key={value}
                type="button"
                className="qm-ui rp-chip"
                title={label}
                aria-label={label}
                onClick={() => onChange(chosen.filter((other) => other !== value))}
              >
                {date}
                <KitIcon name="close" size={10} />
              </button>
            )
          })}
        </div>
      )}
      {[picked, ...chosen].includes('02-29') && <Help>{dayChoiceText('addHelp')}</Help>}
    </>
  )
}

/**
 * The options run from 1 to `last`, so `value` has to lie within them; the chooser therefore
 * passes the cut day and not the wanted one.
 */
interface NumberSelectProps {
  readonly label: string
  readonly value: number
  readonly last: number
  readonly nameOf: (value: number) => string
  readonly onChange: (value: number) => void
}

/** Its words lie over the system's own list. */
function NumberSelect({ label, value, last, nameOf, onChange }: NumberSelectProps) {
  return (
    <label className="rp-select">
      <span aria-hidden>{nameOf(value)}</span>
      <KitIcon name="chevronUpDown" size={12} />
      <select
        aria-label={label}
        value={value}
        onClick={showPickerOnClick}
        onChange={(event) => onChange(Number(event.target.value))}
      >
        {upTo(last).map((option) => (
          <option key={option} value={option}>
            {nameOf(option)}
          </option>
        ))}
      </select>
    </label>
  )
}

// A month to pick a day from, by pointer or by the arrow keys.
import { type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { weekdayShortNames } from '../../core/calendar/date-texts.ts'
import { addDaysToKey, civilOfKey } from '../../core/calendar/day-key.ts'
import { addMonthsToKey, isSameMonth, monthWeeks } from '../../core/calendar/months.ts'
import { weekdayOrder } from '../../core/calendar/weeks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayWithWeekday, monthLabel } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { isEnterKey } from '../input/composition.ts'
import { isTouchForm } from '../state/device.ts'
import { useToday } from '../state/today.ts'
import { KitButton } from './buttons.tsx'
import './month-calendar.css'

/** What a calendar says of a day beside its date. */
export interface CalendarDay {
  /** Why it can't be picked. */
  readonly off?: string | false
  /** In place of that, until it is pressed. */
  readonly note?: string | undefined
  readonly className?: string | undefined
}

interface MonthCalendarPickerProps {
  readonly value: DayKey | null
  /** A day of the month that is shown first. */
  readonly from?: DayKey
  /** Colour of the chosen day and of today. */
  readonly accent: string
  readonly onChange: (day: DayKey) => void
  /** A day was meant that can't be picked, and so the one picked before is not. */
  readonly onRefused?: () => void
  readonly dayOf?: (day: DayKey) => CalendarDay
  /** Shows this many whole weeks, with the days of the months around. */
  readonly weeks?: number
}

const plainDay = (): CalendarDay => ({})

export const calendarKeySteps: Readonly<Record<string, (day: DayKey) => DayKey>> = {
  ArrowLeft: (day) => addDaysToKey(day, -1),
  ArrowRight: (day) => addDaysToKey(day, 1),
  ArrowUp: (day) => addDaysToKey(day, -7),
  ArrowDown: (day) => addDaysToKey(day, 7),
  PageUp: (day) => addMonthsToKey(day, -1),
  PageDown: (day) => addMonthsToKey(day, 1),
}

export function MonthCalendarPicker(props: MonthCalendarPickerProps) {
  const { value, accent, onChange, onRefused, dayOf = plainDay, weeks } = props
  const weekStart = useWeekStart()
  const today = useToday()
  // The day that has the focus, or gets it next. Its month is the one shown.
  const [at, setAt] = useState(value ?? props.from ?? today)
  const [refused, setRefused] = useState<DayKey | null>(null)
  const days = useRef<HTMLDivElement>(null)
  const byKey = useRef(false)
  useLayoutEffect(() => {
    if (byKey.current) days.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus()
    byKey.current = false
  }, [at])

  const onKeyDown = (event: KeyboardEvent) => {
    // Enter picks the day; on the picked one it means whatever the calendar stands in.
    if (isEnterKey(event) && at !== value) event.stopPropagation()
    const step = calendarKeySteps[event.key]
    if (!step) return
    event.preventDefault()
    byKey.current = true
    goTo(step(at))
  }
  const goTo = (day: DayKey) => {
    setRefused(null)
    setAt(day)
  }
  const pick = (day: DayKey) => {
    if (dayOf(day).off) {
      setRefused(day)
      return onRefused?.()
    }
    goTo(day)
    onChange(day)
  }
  const [year, month] = civilOfKey(at)!
  const weekdays = weekdayShortNames()
  const turn = (by: -1 | 1) => (
    <KitButton
      kind="icon"
      icon={by < 0 ? 'chevronLeft' : 'chevronRight'}
      title={by < 0 ? translate('이전 달') : translate('다음 달')}
      onClick={() => goTo(addMonthsToKey(at, by))}
    />
  )
  return (
    <div className="qm-month" style={{ '--month-accent': accent } as CSSProperties}>
      <div className="qm-month-head">
        <strong aria-live="polite">{monthLabel(year, month)}</strong>
        {turn(-1)}
        {turn(1)}
      </div>
      <div ref={days} className={`qm-month-days ${isTouchForm() ? 'touch' : ''}`} onKeyDown={onKeyDown}>
        {weekdayOrder(weekStart).map((weekday) => (
          <span key={weekday} aria-hidden>
            {weekdays[weekday]}
          </span>
        ))}
        {monthWeeks(at, weekStart, weeks).map((day) => {
          const inMonth = isSameMonth(day, at)
          if (!inMonth && !weeks) return <i key={day} />
          const { off = false, note = off || undefined, className = '' } = dayOf(day)
          return (
            <button
              key={day}
              type="button"
              className={`qm-ui ${inMonth ? '' : 'other'} ${className}`}
              tabIndex={day === at ? 0 : -1}
              data-autofocus={day === at ? '' : undefined}
              title={note}
              aria-label={note ? `${dayWithWeekday(day)}, ${note}` : dayWithWeekday(day)}
              aria-pressed={day === value}
              aria-current={day === today ? 'date' : undefined}
              aria-disabled={off !== false}
              onClick={() => pick(day)}
            >
              {Number(day.slice(8))}
            </button>
          )
        })}
      </div>
      {props.dayOf && (
        <p className="qm-month-refused" role="status">
          {refused && dayOf(refused).off}
        </p>
      )}
    </div>
  )
}

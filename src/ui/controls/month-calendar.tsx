// A month to pick a day from, by pointer or by the arrow keys.
import { type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { weekdayShortNames } from '../../core/calendar/datetexts.ts'
import { addDaysToKey, civilOfKey } from '../../core/calendar/daykey.ts'
import { addMonthsToKey, isSameMonth, monthWeeks } from '../../core/calendar/months.ts'
import { weekdayOrder } from '../../core/calendar/weeks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayWithWeekday, monthLabel } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { useWeekStart } from '../../store/week-start.ts'
import { useToday } from '../state/today.ts'
import { KitButton } from './buttons.tsx'
import './month-calendar.css'

interface MonthCalendarPickerProps {
  value: DayKey
  /** Colour of the chosen day and of today. */
  accent: string
  onChange: (day: DayKey) => void
  /** The first and the last day that can be picked. */
  min?: DayKey | undefined
  max?: DayKey | undefined
}

const steps: Readonly<Record<string, (day: DayKey) => DayKey>> = {
  ArrowLeft: (day) => addDaysToKey(day, -1),
  ArrowRight: (day) => addDaysToKey(day, 1),
  ArrowUp: (day) => addDaysToKey(day, -7),
  ArrowDown: (day) => addDaysToKey(day, 7),
  PageUp: (day) => addMonthsToKey(day, -1),
  PageDown: (day) => addMonthsToKey(day, 1),
}

export function MonthCalendarPicker({ value, accent, onChange, min = '', max }: MonthCalendarPickerProps) {
  const weekStart = useWeekStart()
  const today = useToday()
  // The day that has the focus, or gets it next. Its month is the one shown.
  const [at, setAt] = useState(value)
  const days = useRef<HTMLDivElement>(null)
  const byKey = useRef(false)
  useLayoutEffect(() => {
    if (byKey.current) days.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus()
    byKey.current = false
  }, [at])

  const onKeyDown = (event: KeyboardEvent) => {
    const step = steps[event.key]
    if (!step) return
    event.preventDefault()
    byKey.current = true
    setAt(step(at))
  }
  const [year, month] = civilOfKey(at)!
  const weekdays = weekdayShortNames()
  const isOff = (day: DayKey) => day < min || (max !== undefined && day > max)
  return (
    <div className="qm-month" style={{ '--month-accent': accent } as CSSProperties}>
      <div className="qm-month-head">
        <strong aria-live="polite">{monthLabel(year, month)}</strong>
        <KitButton
          kind="icon"
          icon="chevronLeft"
          title={translate('이전 달')}
          onClick={() => setAt(addMonthsToKey(at, -1))}
        />
        <KitButton
          kind="icon"
          icon="chevronRight"
          title={translate('다음 달')}
          onClick={() => setAt(addMonthsToKey(at, 1))}
        />
      </div>
      <div ref={days} className="qm-month-days" onKeyDown={onKeyDown}>
        {weekdayOrder(weekStart).map((weekday) => (
          <span key={weekday} aria-hidden>
            {weekdays[weekday]}
          </span>
        ))}
        {monthWeeks(at, weekStart).map((day) =>
          isSameMonth(day, at) ? (
            <button
              key={day}
              type="button"
              className="qm-ui"
              tabIndex={day === at ? 0 : -1}
              data-autofocus={day === at ? '' : undefined}
              aria-label={dayWithWeekday(day)}
              aria-pressed={day === value}
              aria-current={day === today ? 'date' : undefined}
              aria-disabled={isOff(day)}
              onClick={() => !isOff(day) && onChange(day)}
            >
              {Number(day.slice(8))}
            </button>
          ) : (
            <i key={day} />
          ),
        )}
      </div>
    </div>
  )
}

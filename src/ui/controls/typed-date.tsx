// The field of a date chip on the desktop. The day is typed as people write it, or picked on a month that a press unfolds: the system's own
// calendar has another look, language and first day of the week.
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { addDaysToKey, isDayKey } from '../../core/calendar/day-key.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { dayFieldText, parseDayText } from '../../core/calendar/typed-day.ts'
import type { DayKey } from '../../core/records/types.ts'
import { isEnterKey } from '../input/composition.ts'
import { takePress } from '../input/gate.ts'
import { pressKey } from '../input/keyboard.ts'
import { endNote } from '../overlays/note.ts'
import { AnchoredPopover } from '../overlays/popovers.tsx'
import type { DateFieldProps } from './dates.tsx'
import { useUnreadTold } from './unread.ts'
import { calendarKeySteps, MonthCalendarPicker } from './month-calendar.tsx'

const MONTH_WIDTH = 280

const rectOf = (field: HTMLElement): Rect => field.parentElement!.getBoundingClientRect()
const today = (): DayKey => formatDayKey(new Date())
/** In December "1/7" is the coming January, and in January "12/20" the past December. */
const halfYearBefore = (day: DayKey): DayKey => addDaysToKey(day || today(), -182)

/** What takes its form, which would go on with a day that nobody has seen come back. */
const TAKES_FORM = 'button:is([type="submit"], [class*="primary"])'

/** A blank also parts the words of a date. */
const unfolds = ({ key, altKey }: KeyboardEvent, isTyping: boolean) =>
  key === 'F4' || (key === ' ' && !isTyping) || (key === 'ArrowDown' && altKey)

/**
 * What is typed is that day at once, and never another one: while it is none, the day from before stays. Whoever leaves such words is told so,
 * and sees that day again.
 */
export function TypedDate(props: DateFieldProps) {
  const {
    value,
    onChange,
    onClear,
    onEnter,
    ariaLabel,
    from = '',
    min = '',
    max = '9999-12-31',
    disabled,
    says,
  } = props
  const [typed, setTyped] = useState<string | null>(null)
  const [before, setBefore] = useState(value)
  const [anchor, setAnchor] = useState<Rect | null>(null)
  const field = useRef<HTMLInputElement>(null)
  const month = useRef<HTMLDivElement>(null)
  /** What its owner was given last may come back late. */
  const given = useRef(value)

  const isOff = (day: DayKey) => day < min || day > max
  const read = (text: string, last: DayKey): { day: DayKey; fault?: string } => {
    if (!text.trim()) return { day: onClear ? '' : last }
    const near = halfYearBefore(last)
    const day = parseDayText(text, min || (from > near ? from : near), today())
    return day && !isOff(day) ? { day } : { day: last, fault: dayFieldText(day ? 'outside' : 'unread') }
  }
  const write = (text: string) => {
    const last = typed === null ? value : before
    if (typed === null) setBefore((given.current = value))
    endNote(field.current)
    setTyped(text)
    // Whoever goes on by the keyboard needs the month no longer.
    setAnchor(null)
    const { day } = read(text, last)
    if (day === given.current) return
    given.current = day
    if (day) onChange(day)
    else onClear?.()
  }

  const { fault } = read(typed ?? '', before)
  const isUnread = fault !== undefined
  useEffect(() => {
    if (!isUnread) return
    const hold = (press: PointerEvent) => {
      if (!(press.target as Element).closest(TAKES_FORM)) return
      takePress(press)
      field.current!.blur()
    }
    addEventListener('pointerdown', hold, true)
    return () => removeEventListener('pointerdown', hold, true)
  }, [isUnread])

  /** As when a press in another window leads away from it or closes its form, which then takes the day from before. */
  const tellUnread = useUnreadTold(field, fault)

  const unfold = (event: { preventDefault(): void }) => {
    event.preventDefault()
    setAnchor(rectOf(field.current!))
  }
  const pick = (day: DayKey) => {
    setAnchor(null)
    setTyped(null)
    endNote(field.current)
    onChange(day)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const isEnter = isEnterKey(event)
    if (isEnter && onEnter) event.preventDefault()
    if (anchor && (isEnter || (event.key in calendarKeySteps && !event.altKey))) {
      // An open month has these keys, though its field keeps the focus for whoever types the day.
      event.preventDefault()
      event.stopPropagation()
      if (isEnter) return value ? pick(value) : setAnchor(null)
      const day = month.current!.querySelector<HTMLElement>('[tabindex="0"]')!
      day.focus()
      return pressKey(day, event.nativeEvent)
    }
    if (event.key === 'Tab') setAnchor(null)
    if (isEnter) onEnter?.()
    else if (unfolds(event, typed !== null)) unfold(event)
    else if (typed === null && /^(Backspace|Delete)$/.test(event.key)) write('')
  }
  return (
    <>
      <input
        ref={field}
        className={typed === null ? '' : 'typed'}
        value={typed ?? ''}
        disabled={disabled}
        spellCheck={false}
        autoComplete="off"
        aria-label={says}
        aria-invalid={isUnread}
        onClick={unfold}
        onKeyDown={onKeyDown}
        onChange={({ target }) => write(target.value)}
        onBlur={() => {
          tellUnread()
          setTyped(null)
        }}
      />
      {anchor && (
        <AnchoredPopover anchor={anchor} width={MONTH_WIDTH} label={ariaLabel} onClose={() => setAnchor(null)}>
          <div
            ref={month}
            className="kit-date-month"
            onKeyDown={(event) => isEnterKey(event) && event.stopPropagation()}
          >
            <MonthCalendarPicker
              value={isDayKey(value) ? value : null}
              from={min || from || undefined}
              accent="var(--kit-accent)"
              dayOf={(day) => ({ off: isOff(day) && dayFieldText('outside') })}
              onChange={pick}
            />
          </div>
        </AnchoredPopover>
      )}
    </>
  )
}

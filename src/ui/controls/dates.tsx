// A date as a chip: its words lie over a date field that can be typed in.
import { type CSSProperties, type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { bridgeKind } from '../../bridge/current.ts'
import type { Rect } from '../../core/base/rect.ts'
import { formatDateWithWeekday, formatYmd } from '../../core/calendar/date-texts.ts'
import { civilOfKey, isDayKey } from '../../core/calendar/day-key.ts'
import { formatDayKey, parseDayKey } from '../../core/calendar/local-dates.ts'
import { dayWithoutYear } from '../../core/calendar/typed-time.ts'
import type { DayKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { KitIcon } from '../icons/icon.tsx'
import { isEnterKey } from '../input/composition.ts'
import { useLatest } from '../overlays/floating.tsx'
import { AnchoredPopover } from '../overlays/popovers.tsx'
import { isTouchForm } from '../state/device.ts'
import { MonthCalendarPicker } from './month-calendar.tsx'
import './fields.css'

interface DateChipProps {
  /** Empty only with `onClear`. */
  value: DayKey
  onChange: (day: DayKey) => void
  /** The date may be taken away; `placeholder` then stands in its place. */
  onClear?: () => void
  placeholder?: string
  /** What the key does in the fields beside it, such as to save their form. */
  onEnter?: () => void
  ariaLabel: string
  min?: DayKey
  max?: DayKey
  /** Words in place of the date. */
  words?: string
  disabled?: boolean
  style?: CSSProperties
}

/** The words for a day; any other value shows as it is. */
export function dateChipWords(value: string): string {
  const day = /^\d{4}-\d{2}-\d{2}$/.test(value) ? civilOfKey(value) : null
  return day ? formatYmd(...day) : value
}

/** Opens the system's picker of a date or time field or a list on a click; the desktop host does so by itself. */
export function showPickerOnClick(press: { readonly currentTarget: EventTarget | null; preventDefault(): void }): void {
  const field = press.currentTarget
  if (bridgeKind() === 'desktop') return
  if (!(field instanceof HTMLInputElement || field instanceof HTMLSelectElement) || field.disabled) return
  if (typeof field.showPicker !== 'function' || ('readOnly' in field && field.readOnly)) return
  try {
    field.showPicker()
    press.preventDefault()
  } catch {
    // The browser refuses without a fresh gesture: the click goes on as usual.
  }
}

interface DateButtonProps {
  /** Null for one that cannot be read. */
  date: DayKey | null
  /** The month that it unfolds is shown. */
  open: boolean
  words?: string
  onClick: () => void
}

/** A date that is picked on a month of the program's own, which its owner shows. */
export function DateButton({ date, open, words, onClick }: DateButtonProps) {
  const day = parseDayKey(date)
  const help = translate('날짜 고르기')
  return (
    <button type="button" className="qm-ui kit-date-button" title={help} aria-expanded={open} onClick={onClick}>
      <KitIcon name="calendar" size={13} />
      {words ?? (day ? formatDateWithWeekday(day) : help)}
    </button>
  )
}

export const DateChip = (props: DateChipProps) => <Chip {...props} look="qm-date-chip" />
export const FlatDateChip = (props: DateChipProps) => <Chip {...props} look="kit-date-chip" />

const MONTH_WIDTH = 280

/** The keys with which the browser would open its calendar. */
const opensPicker = ({ key, altKey }: KeyboardEvent) => key === 'F4' || key === ' ' || (altKey && key === 'ArrowDown')
const writes = ({ key }: KeyboardEvent) => /^(\d|Backspace|Delete|Arrow(Up|Down))$/.test(key)

/** A year is typed from its thousands down, so 2031 passes the year 2. */
const isWholeDate = (typed: string) => typed >= '1000'

/** What was typed since a field was entered, as long as nothing is corrected. */
function keysWith(typed: string, key: string): string {
  if (/^\d$/.test(key)) return typed + key
  if (/^([/.-]|Tab|ArrowRight)$/.test(key)) return `${typed}/`
  return /^(Backspace|Delete|Escape|Arrow.*)$/.test(key) ? '' : typed
}

const isEmptied = ({ value, validity }: HTMLInputElement) => !value && !validity.badInput
/** Without it a year takes six digits. */
const LAST_DAY: DayKey = '9999-12-31'

const firstOfYear = (day: DayKey): DayKey => `${(day || formatDayKey(new Date())).slice(0, 4)}-01-01`

function Chip({
  value,
  onChange,
  onClear,
  placeholder = '',
  onEnter,
  ariaLabel,
  min,
  max,
  words,
  disabled,
  style,
  look,
}: DateChipProps & { look: string }) {
  const text = words ?? (value ? dateChipWords(value) : placeholder)
  const clears = onClear && value && !disabled
  const chip = useRef<HTMLSpanElement>(null)
  // What is half typed must stay in the field: set back to the last date, "0" and "1" would be October.
  const [typed, setTyped] = useState<string | null>(null)
  /** The keys since the field was entered. */
  const keys = useRef('')
  const [anchor, setAnchor] = useState<Rect | null>(null)
  // The system's own calendar has another look, language and first day of the week.
  const ownMonth = look === 'kit-date-chip' && !isTouchForm()
  const unfold = (event: { preventDefault(): void }) => {
    event.preventDefault()
    setAnchor(chip.current!.getBoundingClientRect())
  }
  const enter = useLatest(onEnter)
  const settle = (field: HTMLInputElement) => {
    if (typed === null) return
    setTyped(null)
    const day = isWholeDate(field.value) ? null : dayWithoutYear(keys.current, min ?? firstOfYear(value))
    if (day) onChange(day)
    else if (value && isEmptied(field)) onClear?.()
    else if (!value) field.value = ''
  }
  return (
    <span ref={chip} className={`${look} ${value ? '' : 'empty'}`} style={style}>
      <span aria-hidden>{text}</span>
      {look === 'kit-date-chip' && !clears && <KitIcon name="calendar" size={13} style={{ opacity: 0.55 }} />}
      <input
        type="date"
        className={`${typed === null ? '' : 'typed'} ${ownMonth ? 'own-month' : ''}`}
        value={typed ?? value}
        min={min}
        max={max ?? LAST_DAY}
        disabled={disabled}
        aria-label={`${ariaLabel}: ${text}`}
        onClick={ownMonth ? unfold : showPickerOnClick}
        onFocus={() => void (keys.current = '')}
        onKeyDown={(event) => {
          keys.current = keysWith(keys.current, event.key)
          // Whoever goes on by the keyboard needs the month no longer, which would keep the next keys from the form.
          if (event.key === 'Tab' || isEnterKey(event)) setAnchor(null)
          if (onEnter && isEnterKey(event)) {
            event.preventDefault()
            const field = event.currentTarget
            // The form has to know the day first.
            flushSync(() => settle(field))
            enter.current?.()
          } else if (ownMonth && opensPicker(event)) unfold(event)
          else if (writes(event)) setTyped(event.currentTarget.value)
        }}
        onChange={({ target }) => {
          if (typed !== null) setTyped(target.value)
          if (isWholeDate(target.value)) onChange(target.value)
          else if (isEmptied(target)) onClear?.()
        }}
        onBlur={({ target }) => settle(target)}
      />
      {anchor && (
        <AnchoredPopover anchor={anchor} width={MONTH_WIDTH} label={ariaLabel} onClose={() => setAnchor(null)}>
          <div className="kit-date-month">
            <MonthCalendarPicker
              value={isDayKey(value) ? value : null}
              from={min}
              accent="var(--kit-accent)"
              dayOf={(day) => ({ off: (min !== undefined && day < min) || (max !== undefined && day > max) })}
              onChange={(day) => {
                setAnchor(null)
                onChange(day)
              }}
            />
          </div>
        </AnchoredPopover>
      )}
      {clears && (
        <button type="button" className="qm-ui" aria-label={`${ariaLabel}: ${translate('지우기')}`} onClick={onClear}>
          <KitIcon name="xmark" size={11} />
        </button>
      )}
    </span>
  )
}

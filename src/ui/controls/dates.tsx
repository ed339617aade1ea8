// A date as a chip: its words lie over the field that takes it.
import { type CSSProperties, useLayoutEffect, useRef } from 'react'
import { bridgeKind } from '../../bridge/current.ts'
import { formatYmd } from '../../core/calendar/date-texts.ts'
import { civilOfKey } from '../../core/calendar/day-key.ts'
import type { DayKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { KitIcon } from '../icons/icon.tsx'
import { isTouchForm } from '../state/device.ts'
import { TypedDate } from './typed-date.tsx'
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
  /** Days that are typed without their year come after this one, where `min` does not say it. */
  from?: DayKey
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

export const DateChip = (props: DateChipProps) => <Chip {...props} look="qm-date-chip" />
export const FlatDateChip = (props: DateChipProps) => <Chip {...props} look="kit-date-chip" />

export interface DateFieldProps extends DateChipProps {
  says: string
}

interface PickedFieldProps extends Pick<DateChipProps, 'value' | 'onClear' | 'min' | 'max' | 'disabled'> {
  type: 'date' | 'time'
  onChange: (value: string) => void
  says: string
}

/** So far only a part of the year is typed. */
const YEAR_BEGUN = /^0\d{3}-/

/**
 * The system's own field for a date or a time. On a hardware keyboard it is typed part by part, and is empty in between: nobody may put a value
 * back into it meanwhile.
 */
export function PickedField({ type, value, onChange, onClear, min, max, disabled, says }: PickedFieldProps) {
  const field = useRef<HTMLInputElement>(null)
  const show = () => {
    if (field.current!.value !== value) field.current!.value = value
  }
  useLayoutEffect(show, [value])
  const take = ({ value: typed, validity }: HTMLInputElement) => {
    if (!typed) return validity.badInput || onClear?.()
    if (!YEAR_BEGUN.test(typed)) onChange(typed)
  }
  return (
    <input
      ref={field}
      defaultValue={value}
      {...{ type, min, max, disabled }}
      aria-label={says}
      onClick={showPickerOnClick}
      onChange={({ target }) => void take(target)}
      onBlur={show}
    />
  )
}

const PickedDate = (props: DateFieldProps) => <PickedField {...props} type="date" />

function Chip(props: DateChipProps & { look: string }) {
  const { value, onClear, placeholder = '', ariaLabel, words, disabled, style, look } = props
  const text = words ?? (value ? dateChipWords(value) : placeholder)
  const clears = onClear && value && !disabled
  const Field = isTouchForm() ? PickedDate : TypedDate
  return (
    <span className={`${look} ${value ? '' : 'empty'}`} style={style}>
      <span aria-hidden>{text}</span>
      {look === 'kit-date-chip' && !clears && <KitIcon name="calendar" size={13} style={{ opacity: 0.55 }} />}
      <Field {...props} says={`${ariaLabel}: ${text}`} />
      {clears && (
        <button type="button" className="qm-ui" aria-label={`${ariaLabel}: ${translate('지우기')}`} onClick={onClear}>
          <KitIcon name="xmark" size={11} />
        </button>
      )}
    </span>
  )
}

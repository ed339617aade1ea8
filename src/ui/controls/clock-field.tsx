// A time that is typed as people write it.
import { useRef, useState } from 'react'
import { clockFieldText, parseClockText } from '../../core/calendar/typed-time.ts'
import { isEnterKey } from '../input/composition.ts'
import { HOLDS_VALUE } from '../input/values.ts'
import { useUnreadKept } from './unread.ts'
import './fields.css'

interface ClockFieldProps {
  /** "HH:MM", or what was typed in its place. */
  readonly value: string
  readonly onChange: (typed: string) => void
  readonly onEnter: () => void
  readonly label: string
  /** Stands for no time; without it there must be one. */
  readonly placeholder?: string
  /** How a time reads while nobody writes it. */
  readonly wordsOf?: (time: string) => string
  /** Why the time that was read is of no use. */
  readonly refusal?: string | false
}

/** What cannot be read stays as it was typed, and is said once the field is left: it must never become another time. */
export function ClockField({
  value,
  onChange,
  onEnter,
  label,
  placeholder,
  wordsOf = (time) => time,
  refusal,
}: ClockFieldProps) {
  const [typing, setTyping] = useState(false)
  const time = parseClockText(value)
  const unread = time === null && !(placeholder && !value.trim())
  const fault = unread ? clockFieldText('unread') : refusal
  const said = !typing && fault
  const field = useRef<HTMLInputElement>(null)
  useUnreadKept(field, fault || undefined)
  return (
    <>
      <input
        ref={field}
        className="qm-ui kit-field"
        aria-label={label}
        aria-invalid={!!said}
        value={typing || time === null ? value : wordsOf(time)}
        placeholder={placeholder}
        spellCheck={false}
        autoComplete="off"
        {...HOLDS_VALUE}
        onBlur={() => {
          setTyping(false)
          const left = time ?? value.trim()
          if (left !== value) onChange(left)
        }}
        onKeyDown={(event) => {
          if (!isEnterKey(event)) return
          // What has the focus next must not take the same key.
          event.preventDefault()
          setTyping(false)
          onEnter()
        }}
        onChange={({ target }) => {
          setTyping(true)
          onChange(target.value)
        }}
      />
      {said && (
        <p role="alert" className="kit-unread">
          {said}
        </p>
      )}
    </>
  )
}

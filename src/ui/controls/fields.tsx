// One-line text fields. They hand over their text while it is typed, on Enter and when they are left.
import { SYLLABLE_MS } from '../../core/base/waits.ts'
import { type CSSProperties, type InputHTMLAttributes, useEffect, useRef, useState } from 'react'
import { isEnterKey } from '../input/composition.ts'
import { useLatest } from '../overlays/floating.tsx'
import { isTouchForm } from '../state/device.ts'
import { writing } from '../state/editing.ts'
import { LIVE_COMMIT_MS, resolveFieldCommit } from './field-rules.ts'
import './fields.css'

export interface TextFieldProps {
  value: string
  /** Called only with a text that differs from the value. */
  onCommit: (text: string) => void
  /** Also while typing; otherwise only on Enter and on leaving the field. */
  live?: boolean
  /** As many characters as are stored of it. */
  maxLength: number
  placeholder?: string
  label?: string
  disabled?: boolean
  autoFocus?: boolean
  /** After the text was handed over. */
  onEnter?: (text: string) => void
  onBlur?: (text: string) => void
  type?: 'text' | 'search' | 'password' | 'email' | 'url'
  inputMode?: InputHTMLAttributes<HTMLInputElement>['inputMode']
  style?: CSSProperties
}

export const TextField = (props: TextFieldProps) => <Field {...props} look="qm-field" />
export const FlatTextField = (props: TextFieldProps) => <Field {...props} look="kit-field" />

function Field(props: TextFieldProps & { look: string }) {
  const { value, onCommit, live = true, maxLength, label, look, onEnter, onBlur, type = 'text', ...rest } = props
  const [typed, setTyped] = useState<string | null>(null)
  const last = useRef(value)
  const before = useRef(value)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const hand = (text: string) => {
    before.current = value
    last.current = text
    onCommit(text)
  }
  const latest = useLatest({ value, hand, typed, live })
  const settle = (text: string) => {
    clearTimeout(timer.current)
    const { commit, shown } = resolveFieldCommit(text, value, last.current, before.current)
    if (commit !== null) hand(commit)
    return shown
  }
  const later = (text: string) => {
    clearTimeout(timer.current)
    const give = () => text !== latest.current.value && latest.current.hand(text)
    // Whoever pauses in mid-syllable may be done.
    timer.current = setTimeout(give, writing.composing ? SYLLABLE_MS : LIVE_COMMIT_MS)
  }

  // Neither a sheet that closes over a half-typed field nor a phone that is put away and then ends the program may lose the text.
  useEffect(() => {
    const giveNow = () => {
      clearTimeout(timer.current)
      const { typed: text, value: current, live: open, hand: give } = latest.current
      if (open && text !== null && text !== last.current && text !== current) give(text)
    }
    const onAway = () => document.hidden && giveNow()
    addEventListener('visibilitychange', onAway, true)
    return () => {
      removeEventListener('visibilitychange', onAway, true)
      giveNow()
    }
  }, [latest])

  return (
    <input
      className={`qm-ui ${look}`}
      type={type}
      value={typed ?? value}
      data-limit={maxLength}
      aria-label={label}
      spellCheck={false}
      autoComplete="off"
      {...rest}
      onFocus={() => {
        last.current = value
        before.current = value
      }}
      onChange={(event) => {
        const text = event.target.value
        setTyped(text)
        if (live) later(text)
      }}
      onKeyDown={(event) => {
        if (!isEnterKey(event)) return
        const text = event.currentTarget.value
        setTyped(settle(text))
        onEnter?.(text)
      }}
      onBlur={(event) => {
        const text = event.target.value
        settle(text)
        setTyped(null)
        onBlur?.(text)
      }}
    />
  )
}

interface FormFieldProps extends Pick<TextFieldProps, 'value' | 'maxLength' | 'placeholder' | 'autoFocus' | 'style'> {
  label: string
  onChange: (text: string) => void
  onEnter: () => void
  onBlur?: () => void
}

/** A field of a form that answers every letter, such as with a button that needs a name. */
export function FormField({ label, maxLength, onChange, onEnter, ...rest }: FormFieldProps) {
  return (
    <input
      className={`qm-ui ${isTouchForm() ? 'qm-field' : 'kit-field'}`}
      aria-label={label}
      data-limit={maxLength}
      spellCheck={false}
      autoComplete="off"
      {...rest}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter') return
        // The Enter that ends a syllable must not send the form.
        event.preventDefault()
        if (isEnterKey(event)) onEnter()
      }}
    />
  )
}

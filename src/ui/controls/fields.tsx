// One-line text fields. They hand over their text while it is typed, on Enter and when they are left.
import {
  type CSSProperties,
  type InputHTMLAttributes,
  type KeyboardEvent,
  type RefObject,
  useCallback,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { withoutBreaks } from '../../core/base/text.ts'
import { isEnterKey } from '../input/composition.ts'
import { useLatest } from '../overlays/floating.tsx'
import { isTouchForm } from '../state/device.ts'
import { writing } from '../state/editing.ts'
import { LIVE_COMMIT_MS, resolveFieldCommit } from './field-rules.ts'
import { PaperField } from './paper-field.tsx'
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
  /** It is written at once, from then on: letters that were typed before come into it. */
  autoFocus?: boolean
  /** What is typed first takes the place of its text. */
  selects?: boolean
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
  const { value, onCommit, live = true, look, onEnter, onBlur, ...rest } = props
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
    const { commit, shown } = resolveFieldCommit(text, value, last.current, before.current)
    if (commit !== null) hand(commit)
    return shown
  }
  const giveNow = useCallback(
    (isLeft: boolean) => {
      clearTimeout(timer.current)
      timer.current = undefined
      const { typed: text, value: current, live: open, hand: give } = latest.current
      if ((open || isLeft) && text !== null && text !== last.current && text !== current) give(text)
    },
    [latest],
  )

  // Neither a sheet that closes over a half-typed field nor a phone that is put away and then ends the program may lose the text.
  useEffect(() => {
    const onAway = () => document.hidden && giveNow(true)
    addEventListener('visibilitychange', onAway, true)
    return () => {
      removeEventListener('visibilitychange', onAway, true)
      giveNow(true)
    }
  }, [giveNow])

  return (
    <Line
      className={look}
      value={typed ?? value}
      {...rest}
      onFocus={() => {
        last.current = value
        before.current = value
      }}
      onChange={(text) => {
        setTyped(text)
        // Not only after a pause: whoever writes on without one would lose all of it in a sudden end.
        timer.current ??= setTimeout(() => giveNow(false), LIVE_COMMIT_MS)
      }}
      onKeyDown={(event) => {
        if (!isEnterKey(event)) return
        const field = event.target as HTMLInputElement | HTMLTextAreaElement
        setTyped(settle(field.value))
        onEnter?.(field.value)
        // An `<input>` is left by itself.
        if (field instanceof HTMLTextAreaElement) field.blur()
      }}
      onBlur={(text) => {
        settle(text)
        setTyped(null)
        onBlur?.(text)
      }}
    />
  )
}

interface FormFieldProps extends Omit<LineProps, 'className' | 'onKeyDown'> {
  className?: string
  label: string
  onEnter: () => void
}

/** A field of a form that answers every letter, such as with a button that needs a name. */
export function FormField({ className = isTouchForm() ? 'qm-field' : 'kit-field', onEnter, ...rest }: FormFieldProps) {
  return (
    <Line
      className={className}
      {...rest}
      onKeyDown={(event) => {
        if (event.key !== 'Enter') return
        // The Enter that ends a syllable must not send the form.
        event.preventDefault()
        if (isEnterKey(event) && !event.repeat) onEnter()
      }}
    />
  )
}

interface LineProps extends Pick<
  TextFieldProps,
  'value' | 'placeholder' | 'disabled' | 'autoFocus' | 'selects' | 'style' | 'type' | 'inputMode'
> {
  label?: string | undefined
  maxLength?: number | undefined
  /** Its look. */
  className: string
  field?: RefObject<HTMLElement | null> | undefined
  /** What else it is known by. */
  attributes?: Readonly<Record<string, string | undefined>>
  onChange: (text: string) => void
  onKeyDown: (event: KeyboardEvent) => void
  onFocus?: () => void
  onBlur?: (text: string) => void
}

function Line({ autoFocus = false, selects = false, label, maxLength, attributes, ...rest }: LineProps) {
  const [begins, begin] = useState(autoFocus)
  if (autoFocus && !begins) begin(true)
  const known = { 'aria-label': label, 'data-limit': maxLength?.toString(), ...attributes }
  if (begins) return <FirstLine {...rest} selects={selects} attributes={known} />
  const { className, field, onChange, onBlur, ...plain } = rest
  return (
    <input
      ref={field as RefObject<HTMLInputElement | null>}
      className={`qm-ui ${className}`}
      spellCheck={false}
      autoComplete="off"
      {...known}
      {...plain}
      onChange={({ target }) => onChange(target.value)}
      onBlur={({ target }) => onBlur?.(target.value)}
    />
  )
}

/** Goes on with the field that has the letters as its form opens, which an `<input>` cannot: an input method would drop them. */
function FirstLine({
  className,
  selects,
  placeholder,
  disabled,
  style,
  attributes,
  field,
  onChange,
  onBlur,
  ...rest
}: LineProps & Pick<Required<LineProps>, 'selects' | 'attributes'>) {
  const own = useRef<HTMLTextAreaElement>(null)
  useImperativeHandle(field, () => own.current!, [])
  const [replaces] = useState(selects)
  useLayoutEffect(() => void Object.assign(own.current!.style, style), [style])
  useLayoutEffect(() => {
    own.current!.focus({ preventScroll: true })
    if (replaces && writing.ahead === null) own.current!.select()
  }, [replaces])
  return (
    <PaperField
      {...rest}
      field={own}
      inForm={replaces ? 'replaces' : 'goes on'}
      style={{ display: 'contents' }}
      attributes={{
        ...attributes,
        class: `qm-ui kit-line ${className}`,
        rows: '1',
        placeholder,
        disabled: disabled ? '' : undefined,
        // On a computer an input method would begin anew.
        enterkeyhint: isTouchForm() ? 'done' : undefined,
      }}
      breaks={false}
      onChange={(text) => onChange(withoutBreaks(text))}
      onBlur={() => {
        // Its beginning shows again.
        own.current!.scrollLeft = 0
        onBlur?.(own.current!.value)
      }}
    />
  )
}

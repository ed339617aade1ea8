// The text field of the sync pane. The owner of a code rewrites it at every key; the field keeps the caret where it was, and shows a
// syllable as it is while that is being composed.
import { useLayoutEffect, useRef, useState } from 'react'
import { hangulToQwerty } from '../../../core/base/hangul-keys.ts'
import { caretIndexFor, countCodeChars } from '../../../core/sync/pane/typed-codes.ts'
import { FormField } from '../../../ui/controls/fields.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { tellFull } from '../../../ui/input/limits.ts'
import { writing } from '../../../ui/state/editing.ts'

export interface CodeInputProps {
  readonly id: string
  readonly value: string
  readonly onChange: (text: string) => void
  /** Plain text when absent. */
  readonly kind?: 'code' | 'digits'
  readonly onEnter?: () => void
  /** Sees a pasted text before the field cuts it short; true takes it. */
  readonly onPaste?: (text: string) => boolean
  readonly placeholder?: string
  readonly maxLength?: number
  /** As many letters and digits as the code has, whatever stands between them. */
  readonly symbols?: number
  readonly autoFocus?: boolean
  /** Of plain text: what is typed first takes its place. */
  readonly selects?: boolean
  readonly invalid?: boolean
  readonly disabled?: boolean
  readonly describedBy?: string | undefined
}

interface OwnProps {
  readonly label: string
  readonly className: string
  /** The keys that were meant for a code were those of Hangul. */
  readonly onHangul?: () => void
}

export function CodeInput(props: CodeInputProps & OwnProps) {
  const { id, label, value, placeholder, disabled, maxLength, invalid, describedBy, onChange, onEnter } = props
  if (props.kind || !props.autoFocus) return <CodeField {...props} />
  return (
    <FormField
      autoFocus
      selects={props.selects ?? false}
      className={`${props.className} sy-input`}
      {...{ label, value, placeholder, disabled, maxLength, onChange }}
      attributes={{ id, 'aria-invalid': invalid ? 'true' : undefined, 'aria-describedby': describedBy }}
      onEnter={() => onEnter?.()}
    />
  )
}

function CodeField(props: CodeInputProps & OwnProps) {
  const { id, value, kind, symbols = Infinity, onChange, onEnter, onPaste, onHangul } = props
  const input = useRef<HTMLInputElement>(null)
  const [draft, setDraft] = useState<string | null>(null)
  const [typed, setTyped] = useState<{ readonly beforeCaret: string; readonly isCut: boolean } | null>(null)

  const readKeys = (text: string) => (kind === 'code' ? hangulToQwerty(text) : text)

  function settle({ value: text, selectionStart }: HTMLInputElement): void {
    const read = readKeys(text)
    setDraft(null)
    setTyped({
      beforeCaret: readKeys(text.slice(0, selectionStart ?? text.length)).toUpperCase(),
      isCut: countCodeChars(kind === 'digits' ? read.replace(/\D/g, '') : read) > symbols,
    })
    if (read !== text) onHangul?.()
    onChange(read)
  }

  useLayoutEffect(() => {
    const field = input.current
    if (!typed || !field || field !== document.activeElement) return
    const { beforeCaret, isCut } = typed
    if (isCut) tellFull(field)
    // Counting alone would put the caret in front of a hyphen that was just typed.
    const at = field.value.startsWith(beforeCaret)
      ? beforeCaret.length
      : caretIndexFor(field.value, countCodeChars(beforeCaret))
    field.setSelectionRange(at, at)
  }, [typed])

  return (
    <input
      ref={input}
      id={id}
      className={`qm-ui ${props.className} sy-input ${kind ?? ''}`}
      value={draft ?? value}
      placeholder={props.placeholder}
      data-limit={props.maxLength}
      disabled={props.disabled}
      autoFocus={props.autoFocus}
      aria-label={props.label}
      aria-invalid={props.invalid || undefined}
      aria-describedby={props.describedBy}
      inputMode={kind === 'digits' ? 'numeric' : undefined}
      autoCapitalize={kind === 'code' ? 'characters' : 'off'}
      autoComplete="off"
      autoCorrect="off"
      enterKeyHint="done"
      spellCheck={false}
      onCompositionEnd={({ currentTarget }) => kind && settle(currentTarget)}
      onBlur={({ currentTarget }) => draft !== null && settle(currentTarget)}
      onChange={({ currentTarget }) => {
        if (kind && !writing.composing) return settle(currentTarget)
        // Its owner knows the last letter of a code that way, too.
        onChange(readKeys(currentTarget.value))
        if (kind) setDraft(currentTarget.value)
      }}
      onPaste={(event) => onPaste?.(event.clipboardData.getData('text')) && event.preventDefault()}
      onKeyDown={(event) => {
        if (!isEnterKey(event)) return
        // Else the same press would click the button that the next step focuses.
        event.preventDefault()
        // Whoever has only half of a code goes on with it.
        event.stopPropagation()
        onEnter?.()
      }}
    />
  )
}

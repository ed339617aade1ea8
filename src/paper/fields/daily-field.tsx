// The fields in which tasks and short texts of the daily page are written.
import { type CSSProperties, useEffect, useLayoutEffect, useRef } from 'react'
import { handBaselineNow, handFontSize } from '../../core/lettering/current-font.ts'
import { useHand } from '../text/use-hand-font.ts'
import { FIELD_STYLE, fieldHeight, useFieldFocus } from './field-focus.ts'
import { type TaskKeyOptions, useTaskKeys } from './key-machine.ts'

interface FieldProps {
  readonly fieldKey: string
  readonly value: string
  readonly onChange: (text: string) => void
  readonly x: number
  /** The baseline of the first line. */
  readonly baseline: number
  readonly width: number
  readonly size: number
  readonly align?: CSSProperties['textAlign']
  readonly label?: string
  readonly keys?: TaskKeyOptions
}

export interface TaskTextFieldProps extends FieldProps {
  readonly height: number
  /** As far as the field may grow. */
  readonly maxHeight: number
  readonly line: number
  readonly singleLine?: boolean
}

export function TaskTextField(props: TaskTextFieldProps) {
  const hand = useHand()
  const { fieldKey, value, onChange, x, baseline, width, size, align = 'left', label, keys = {} } = props
  const { height, maxHeight, line, singleLine = false } = props
  const field = useRef<HTMLTextAreaElement>(null)
  const leave = useFieldFocus(field, fieldKey)
  const handlers = useTaskKeys(keys, value)
  const px = handFontSize(size, hand)

  useLayoutEffect(() => {
    const area = field.current!
    area.style.height = `${height}px`
    const fitted = fieldHeight(area.scrollHeight, height, line, maxHeight)
    area.style.height = `${fitted.height}px`
    area.style.overflow = fitted.scrolls ? 'hidden auto' : 'hidden'
    if (!fitted.scrolls) area.scrollTop = 0
  })
  useEffect(() => {
    const area = field.current!
    // The Enter that ends a syllable reaches some fields as a line break, without a key of its own.
    const onInput = (event: InputEvent) => {
      if (event.inputType === 'insertLineBreak' || event.inputType === 'insertParagraph') event.preventDefault()
    }
    if (!keys.multiline) area.addEventListener('beforeinput', onInput)
    return () => area.removeEventListener('beforeinput', onInput)
  }, [keys.multiline])

  return (
    <textarea
      ref={field}
      data-daily-field={fieldKey}
      value={value}
      aria-label={label}
      spellCheck={false}
      wrap={singleLine ? 'off' : 'soft'}
      enterKeyHint="next"
      onChange={(event) => onChange(event.target.value)}
      onBlur={leave}
      onScroll={({ currentTarget: area }) => {
        // Lines stay on the ruling.
        if (area.scrollTop % line > 0.5) area.scrollTop = Math.round(area.scrollTop / line) * line
      }}
      onPointerDown={(event) => event.stopPropagation()}
      {...handlers}
      style={{
        ...FIELD_STYLE,
        left: x,
        top: baseline - ((line - px) / 2 + handBaselineNow(hand) * px),
        width,
        fontFamily: hand.stack,
        fontSize: px,
        lineHeight: `${line}px`,
        textAlign: align,
        scrollbarWidth: 'none',
        ...(singleLine && { whiteSpace: 'pre' }),
      }}
    />
  )
}

/** One line, such as the tag of a memo. */
export function DailyFieldInput({
  max,
  fieldKey,
  value,
  onChange,
  x,
  baseline,
  width,
  size,
  align = 'left',
  label,
  keys = {},
}: FieldProps & { readonly max?: number }) {
  const hand = useHand()
  const field = useRef<HTMLInputElement>(null)
  const leave = useFieldFocus(field, fieldKey)
  const handlers = useTaskKeys(keys, value)
  const px = handFontSize(size, hand)
  return (
    <input
      ref={field}
      data-daily-field={fieldKey}
      value={value}
      maxLength={max}
      aria-label={label}
      spellCheck={false}
      onChange={(event) => onChange(event.target.value)}
      onBlur={leave}
      onPointerDown={(event) => event.stopPropagation()}
      {...handlers}
      style={{
        ...FIELD_STYLE,
        left: x,
        top: baseline - handBaselineNow(hand) * px,
        width,
        height: px,
        fontFamily: hand.stack,
        fontSize: px,
        lineHeight: `${px}px`,
        textAlign: align,
      }}
    />
  )
}

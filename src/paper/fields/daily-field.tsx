// The fields in which tasks and short texts of the daily page are written.
import { type CSSProperties, useLayoutEffect, useRef } from 'react'
import { withoutBreaks } from '../../core/base/text.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { handBaselineNow, handFontSize } from '../../core/lettering/current-font.ts'
import { useHand } from '../text/use-hand-font.ts'
import { FIELD_STYLE, fieldHeight, useFieldFocus } from './field-focus.ts'
import { type TaskKeyOptions, useTaskKeys } from './key-machine.ts'
import { setPlace } from './reading-order.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'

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
  readonly label: string
  readonly keys?: TaskKeyOptions
}

export interface TaskTextFieldProps extends FieldProps {
  readonly height: number
  /** As far as the field may grow: it never lies on what can be pressed next. */
  readonly maxHeight: number
  readonly line: number
  readonly singleLine?: boolean
  /** Of a line in a list: begins a free one for words of their own. */
  readonly newLine?: (() => boolean | undefined) | undefined
}

/** Stands for a line break in a field of one line, where the browser draws it as a blank: the text keeps its lines. */
const LINE_SEPARATOR = '\u2028'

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

  return (
    <PaperField
      field={field}
      attributes={{ 'data-daily-field': fieldKey, 'aria-label': label, enterkeyhint: 'next' }}
      value={singleLine ? value.replaceAll('\n', LINE_SEPARATOR) : value}
      breaks={keys.multiline ?? false}
      newLine={props.newLine}
      onChange={(text) => onChange(text.replaceAll(LINE_SEPARATOR, '\n'))}
      onBlur={leave}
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
  covers = false,
  keys = {},
  writeOn,
}: FieldProps & {
  readonly max?: number
  /** Where Tab begins the next text; false where it goes on through the page. */
  readonly writeOn?: () => boolean
  /** It lies on other words. */
  readonly covers?: boolean
}) {
  const hand = useHand()
  const field = useRef<HTMLTextAreaElement>(null)
  const leave = useFieldFocus(field, fieldKey)
  const handlers = useTaskKeys(keys, value)
  const px = handFontSize(size, hand)
  useLayoutEffect(() => {
    if (writeOn) setPlace(field.current!.parentElement!, { open() {}, step: (down) => down && writeOn() })
  })
  return (
    <PaperField
      field={field}
      attributes={{
        'data-daily-field': fieldKey,
        'aria-label': label,
        'data-limit': max?.toString(),
        enterkeyhint: 'done',
      }}
      value={value}
      breaks={false}
      onChange={(text) => onChange(withoutBreaks(text))}
      onBlur={leave}
      onPointerDown={(event) => event.stopPropagation()}
      {...handlers}
      style={{
        ...FIELD_STYLE,
        left: x,
        top: baseline - handBaselineNow(hand) * px,
        width,
        height: px,
        ...(covers && { background: PAPER_INK.paper, boxShadow: `0 0 0 ${0.15 * px}px ${PAPER_INK.paper}` }),
        fontFamily: hand.stack,
        fontSize: px,
        lineHeight: `${px}px`,
        textAlign: align,
        whiteSpace: 'pre',
      }}
    />
  )
}

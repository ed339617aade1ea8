// A text of several lines that its component controls. A plain `<textarea value>` has its default text written anew with each letter,
// as one with a `defaultValue` has, and the field's own undo would then take back one letter at a time.
import { type ComponentProps, useImperativeHandle, useLayoutEffect, useRef } from 'react'
import { followBelow, stayOnTop } from '../input/below-words.ts'
import { followMarkAll } from '../input/mark-all.ts'
import { showIn } from '../input/others-words.ts'

interface TextAreaProps extends Omit<ComponentProps<'textarea'>, 'defaultValue'> {
  readonly value: string
}

export function TextArea({ value, ref, onChange, onMouseDown, onKeyDown, ...rest }: TextAreaProps) {
  const own = useRef<HTMLTextAreaElement>(null)
  const latest = useRef(value)
  const show = () => {
    const area = own.current
    if (area === document.activeElement) showIn(area!, latest.current, true)
    else if (area && area.value !== latest.current) area.value = latest.current
  }
  useImperativeHandle(ref, () => own.current!, [])
  useLayoutEffect(() => {
    latest.current = value
    show()
  })
  return (
    <textarea
      {...rest}
      ref={own}
      onMouseDown={(event) => {
        onMouseDown?.(event)
        followBelow(event)
      }}
      onKeyDown={(event) => {
        onKeyDown?.(event)
        followMarkAll(event)
        stayOnTop(event)
      }}
      onChange={(event) => {
        onChange?.(event)
        // What was refused goes again, once the component has taken what was not.
        queueMicrotask(show)
      }}
    />
  )
}

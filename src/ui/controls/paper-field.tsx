// The text field of whatever is written on paper, and of forms. From one line to the next it goes along, with the focus in it: an input
// method begins a syllable before the page has answered the key that led there, and drops it when the focus comes to another field.
import { type HTMLAttributes, type RefObject, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { PUT_IN_MS, SYLLABLE_MS } from '../../core/base/waits.ts'
import { stayOnTop } from '../input/below-words.ts'
import { endSyllable, isComposing, isEnterKey } from '../input/composition.ts'
import { isEditableTarget, TYPED_AHEAD } from '../input/focus.ts'
import { KEPT_KEY, pressKey, typeKept } from '../input/keyboard.ts'
import { cutInserted } from '../input/limits.ts'
import { followMarkAll } from '../input/mark-all.ts'
import { showIn } from '../input/others-words.ts'
import { putCaret } from '../input/text-height.ts'
import { goesAlong, takeAheadField } from '../input/type-ahead.ts'
import { useLatest } from '../overlays/floating.tsx'
import { MoreText } from './more-text.tsx'
import { isTouchForm } from '../state/device.ts'
import { followWord, gapFor, lettersAreIn, wasWritten, writeIn, writing } from '../state/editing.ts'

interface PaperFieldProps extends Omit<HTMLAttributes<HTMLDivElement>, 'onChange'> {
  readonly field: RefObject<HTMLTextAreaElement | null>
  readonly value: string
  readonly onChange: (text: string) => void
  /** Whether Enter breaks the line. */
  readonly breaks: boolean
  /** A long text can be scrolled. */
  readonly scrolls?: boolean
  /** Of the field itself; all else is its frame's, from which it takes its look. */
  readonly attributes: Readonly<Record<string, string | undefined>>
  /**
   * In a form the field has a look of its own, and stays. Letters that were typed before it was there go on
   * with its text, or take its place.
   */
  readonly inForm?: 'goes on' | 'replaces'
  /** Its place stays when the writing goes elsewhere, as to a form that opens over it, and keeps the field. */
  readonly stays?: boolean
  /** Of a line in a list: begins a free one, as `writing` asks for it. */
  readonly newLine?: ((isLed: boolean) => boolean | undefined) | undefined
}

const LOOK =
  'display:block;box-sizing:border-box;width:100%;height:100%;margin:0;padding:0;border:0;outline:0;resize:none;overflow:hidden;' +
  'background:transparent;font:inherit;text-align:inherit;color:inherit;caret-color:inherit;white-space:inherit;field-sizing:inherit;' +
  'word-break:inherit;overflow-wrap:inherit;scrollbar-width:none'

/** Whoever has filled a free line with Tab, too, goes on in a free one: somebody else may just have filled the one below. */
export const hasFilledNewLine = (): boolean => !wasWritten() && !!writing.typed

/** These are the same for all fields: an input method begins anew when one changes, on a busy computer in the middle of the next word. */
const forInputMethod = ({ inputmode }: PaperFieldProps['attributes']) => ({
  spellcheck: 'false',
  // Which keys a soft keyboard shows.
  inputmode: isTouchForm() ? inputmode : undefined,
})

/** Left by one line, and not yet taken by the next. */
const isHandedOn = (field: Element | null): field is HTMLTextAreaElement =>
  field !== null && goesAlong.has(field) && field.parentElement === document.body && !field.hasAttribute(TYPED_AHEAD)

/** `ahead` is what was typed before there was a field for it. */
function enterFrame(
  frame: HTMLElement,
  stays: boolean,
): { readonly area: HTMLTextAreaElement; readonly ahead: string | null } {
  const { activeElement: left } = document
  const typed = isHandedOn(left) ? null : takeAheadField()
  const moved = isHandedOn(left) ? left : typed
  const area = moved ?? document.createElement('textarea')
  if (stays) goesAlong.delete(area)
  else goesAlong.add(area)
  if (moved && 'moveBefore' in frame) frame.moveBefore(moved, null)
  else frame.append(area)
  return { area, ahead: typed ? typed.value || null : moved && writing.ahead }
}

/**
 * What was typed ahead comes to the place that was pressed. A field that is given a text drops the syllable that is being composed, so until
 * that is whole it holds the new words alone. Returns a function that stops it.
 */
function joinAhead(area: HTMLTextAreaElement, text: string, breaks: boolean, tell: (text: string) => void): () => void {
  const place = area.parentElement
  const at = typeof writing.caret === 'number' ? Math.min(writing.caret, text.length) : text.length
  const gap = gapFor(area.value, text)
  const before = text.slice(0, at) + gap
  const leadsOut = breaks ? KEPT_KEY : new RegExp(`\n|${KEPT_KEY.source}`, 'u')
  const isAlone = !text && !leadsOut.test(area.value)
  /** From the first key on that does more than write. */
  let rest = ''
  const join = () => {
    const end = area.value.search(leadsOut)
    const typed = end < 0 ? area.value : area.value.slice(0, end)
    rest = area.value.slice(typed.length)
    const caret = before.length + typed.length
    area.value = before + typed + text.slice(at)
    putCaret(area, caret)
    if (gap === ' ') followWord(text)
    Object.assign(writing, { caret: area.selectionEnd, typed: typed ? area.value : null })
  }
  const joined = () => {
    // It may have gone on to the next line with it.
    if (area.parentElement !== place) return
    writing.ahead = null
    // They push nothing out of a full text.
    const data = area.value.slice(before.length, area.selectionEnd)
    cutInserted({ target: area, data, isComposing: writing.composing })
    tell(area.value)
    lettersAreIn(area)
    if (rest) queueMicrotask(() => typeKept(rest))
  }
  writing.caret = null
  if (isAlone || !writing.composing) {
    // An empty field keeps the syllable, too.
    if (!isAlone) join()
    queueMicrotask(joined)
    return () => {}
  }
  const whole = () => {
    stop()
    join()
    joined()
  }
  const end = setTimeout(() => endSyllable(area), SYLLABLE_MS)
  const stop = () => {
    clearTimeout(end)
    area.removeEventListener('compositionend', whole)
  }
  area.addEventListener('compositionend', whole)
  return stop
}

/** However far a caret below the last row has pulled the text up, it stands on the ruling. */
function keepOnRuling(area: HTMLTextAreaElement): void {
  const line = parseFloat(getComputedStyle(area).lineHeight)
  if (area.scrollTop % line > 0.5) area.scrollTop = Math.round(area.scrollTop / line) * line
}

/**
 * Empty rows in front only bring the text down to where it was begun. They are scrolled away as it needs their room, as far as the caret
 * stays in sight.
 */
function giveWay(area: HTMLTextAreaElement): void {
  const empty = /^\n*/.exec(area.value.slice(0, area.selectionEnd))![0].length
  if (!empty) return
  const above = Math.min(empty * parseFloat(getComputedStyle(area).lineHeight), area.scrollHeight - area.clientHeight)
  if (area.scrollTop < above) area.scrollTop = above
}

function leaveFrame(frame: HTMLElement, field: HTMLTextAreaElement): void {
  if (field.parentElement !== frame) return
  // Browsers that cannot move the focus along begin with a new field.
  if (document.activeElement !== field || !('moveBefore' in field)) return
  document.body.moveBefore(field, null)
  queueMicrotask(() => isHandedOn(field) && field.remove())
}

export function PaperField({
  field,
  value,
  onChange,
  breaks,
  scrolls = false,
  attributes,
  inForm,
  stays = inForm !== undefined,
  newLine,
  ...passed
}: PaperFieldProps) {
  const isInForm = inForm !== undefined
  const [replaces] = useState(inForm === 'replaces')
  const frame = useRef<HTMLDivElement>(null)
  const own = useRef<HTMLTextAreaElement>(null)
  const latest = useRef(value)
  const begins = useLatest(newLine)
  const change = useLatest(onChange)
  /** Nobody is to hear that a syllable was deleted that will be put in again. */
  const takenOut = useRef<ReturnType<typeof setTimeout>>(undefined)
  const settleTakenOut = () => {
    clearTimeout(takenOut.current)
    takenOut.current = undefined
  }
  const tell = () => {
    settleTakenOut()
    change.current(own.current!.value)
  }
  /** It was deleted after all. */
  const tellNow = useLatest(() => void (takenOut.current !== undefined && tell()))
  useLayoutEffect(() => {
    const place = frame.current!
    const settle = () => tellNow.current()
    // Drawn anew, it has its field.
    if (stays && own.current) return settle
    const { area, ahead } = enterFrame(place, stays)
    for (const name of area.getAttributeNames()) area.removeAttribute(name)
    if (!isInForm) area.style.cssText = LOOK
    own.current = area
    if (isInForm) writing.caret = null
    writeIn(area, latest.current, ahead, isInForm ? null : undefined)
    writing.newLine = (isLed) => begins.current?.(isLed)
    if (ahead && area.value !== ahead) area.value = ahead
    const text = replaces || writing.caret === 'all' ? '' : latest.current
    const stop = ahead ? joinAhead(area, text, breaks, (joined) => change.current(joined)) : undefined
    return () => {
      stop?.()
      settle()
      if (!stays) leaveFrame(place, area)
    }
  }, [breaks, change, begins, tellNow, isInForm, stays, replaces])
  useImperativeHandle(field, () => own.current!, [])
  useLayoutEffect(() => {
    const area = own.current!
    // From some input methods Enter comes as a line break, without a key of its own.
    const onInput = (event: InputEvent) => {
      const isLetter = event.inputType === 'insertText' && event.data !== '\n'
      if (isLetter || !/^insert(Text|LineBreak|Paragraph)$/.test(event.inputType)) return
      event.preventDefault()
      pressKey(area)
    }
    if (!breaks) area.addEventListener('beforeinput', onInput)
    return () => area.removeEventListener('beforeinput', onInput)
  }, [breaks])
  const isAhead = () => writing.field === own.current && writing.ahead !== null
  const show = () => {
    if (!isAhead() && takenOut.current === undefined) showIn(own.current!, latest.current, breaks)
  }
  useLayoutEffect(() => {
    const area = own.current!
    latest.current = value
    if (area.parentElement !== frame.current) return
    if (!isInForm) area.style.overflow = scrolls ? 'hidden auto' : 'hidden'
    const enterkeyhint = breaks ? 'enter' : undefined
    for (const [name, text] of Object.entries({ enterkeyhint, ...attributes, ...forInputMethod(attributes) }))
      if (text === undefined) area.removeAttribute(name)
      else if (area.getAttribute(name) !== text) area.setAttribute(name, text)
    show()
    if (breaks) giveWay(area)
  })
  return (
    <div
      ref={frame}
      {...passed}
      onKeyDown={(event) => {
        passed.onKeyDown?.(event)
        followMarkAll(event)
        if (!isInForm) stayOnTop(event)
      }}
      onKeyDownCapture={(event) => {
        // Its line break is no second one.
        if (!breaks && isEnterKey(event) && isEditableTarget(event.target)) event.preventDefault()
        if (!isComposing(event)) tellNow.current()
      }}
      onBlurCapture={() => tellNow.current()}
      // Its letters tell of the field, unless they find no room: nobody is to hear of those.
      onCompositionStartCapture={settleTakenOut}
      onScrollCapture={() => scrolls || keepOnRuling(own.current!)}
      onInput={(event) => {
        const { value: typed } = event.target as HTMLTextAreaElement
        const { inputType, data } = event.nativeEvent as InputEvent
        settleTakenOut()
        if (isAhead()) writing.ahead = typed
        // Of one that found no room nobody has heard.
        else if (inputType === 'insertCompositionText' && !data && typed !== latest.current)
          takenOut.current = setTimeout(tell, PUT_IN_MS)
        else onChange(typed)
        // What was refused goes again, once the page has taken what was not.
        queueMicrotask(() => own.current!.parentElement === frame.current && show())
      }}
    >
      {scrolls && <MoreText />}
    </div>
  )
}

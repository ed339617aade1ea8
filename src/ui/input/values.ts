// Fields that hold a value and no words, such as an amount, a time or a number. A new value takes the place of the old one: the press that
// opens such a field selects it, as a key does that leads there. The next press puts the caret.
import { writing } from '../state/editing.ts'
import { asksForAll } from './mark-all.ts'

/** `shown` is what stands there while nobody writes, where that is another text, such as +12,000원. */
export const holdsValue = (shown = '') => ({ 'data-holds-value': shown })
export const HOLDS_VALUE = holdsValue()

export const valueField = (target: EventTarget | null) =>
  target instanceof Element && target.matches('[data-holds-value]') ? (target as HTMLInputElement) : null

/** No value begins with these. Whoever has 12,000 there and types "+3000" goes on with it. */
const GOES_ON = /^[\s,+*/=]/

/** The plain field that has the focus, before somebody else sets its text: that puts the caret at its end. */
let last: { readonly field: HTMLInputElement; readonly value: string; readonly isWhole: boolean } | null = null

/** What is typed next takes the place of the new text, as of the one that was selected. */
function staySelected(): void {
  const { activeElement: field } = document
  if (!(field instanceof HTMLInputElement)) return void (last = null)
  const { value, selectionStart, selectionEnd } = field
  const isSet = last?.field === field && last.value !== value && writing.typed === null
  if (isSet && (last!.isWhole || valueField(field))) field.select()
  last = { field, value, isWhole: isSet ? last!.isWhole : selectionStart === 0 && selectionEnd === value.length }
}

/** The press that gives a field the focus puts the caret, too. */
let pressed: HTMLInputElement | null = null
let isPressing = false
/** The field in which somebody has selected all of it themselves: anything takes its place. */
let chosen: EventTarget | null = null

/** The field in which one was writing also gets the focus back, such as behind a syllable that was ended: its words go on. */
const goesOn = (target: EventTarget | null) => !isPressing && target === writing.field && writing.typed !== null

if (typeof document !== 'undefined') {
  const options = { capture: true }
  addEventListener('mousedown', () => void ([pressed, isPressing] = [null, true]), options)
  addEventListener(
    'pointerdown',
    ({ target, pointerType }) => {
      const field = target === document.activeElement ? valueField(target) : null
      // On what is selected a finger's press would ask for a menu, and put no caret.
      if (pointerType === 'touch') field?.setSelectionRange(field.value.length, field.value.length)
    },
    options,
  )
  addEventListener('keydown', (event) => void (asksForAll(event) && (chosen = event.target)), options)
  addEventListener(
    'focusin',
    ({ target }) => {
      chosen = null
      pressed = goesOn(target) ? null : valueField(target)
      pressed?.select()
    },
    options,
  )
  addEventListener('selectionchange', staySelected, options)
  addEventListener(
    'mouseup',
    () => {
      const isUntouched = pressed === document.activeElement && writing.typed === null
      // Whoever has dragged over a part of it means that part.
      if (pressed && isUntouched && pressed.selectionStart === pressed.selectionEnd) pressed.select()
      ;[pressed, isPressing] = [null, false]
    },
    options,
  )
  addEventListener(
    'beforeinput',
    ({ target, data, inputType }) => {
      const field = valueField(target)
      // What is pasted takes its place with its blanks, and an input method holds a place of its own.
      const isKey = inputType === 'insertText' && data && !writing.composing
      if (!field || !isKey || field === chosen || writing.typed !== null || !GOES_ON.test(data)) return
      const { value, selectionStart, selectionEnd } = field
      const isWhole = selectionStart === 0 && selectionEnd === value.length
      // Income may be written with its sign.
      const isSign = [value, field.dataset.holdsValue!].some((text) => text.startsWith(data))
      if (isWhole && !isSign) field.setSelectionRange(value.length, value.length)
    },
    options,
  )
}

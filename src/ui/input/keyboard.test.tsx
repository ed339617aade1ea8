/*
 * Sends scripted keys to a form with one field and a textarea behind it, and reads both values,
 * because a scripted keydown has no default action and pressKey must supply it.
 */
import { expect, test } from 'vitest'
import { pressKey, typeWords } from './keyboard.ts'

const fields = () => [...document.querySelectorAll<HTMLTextAreaElement | HTMLInputElement>('input, textarea')]

test.each([
  ['Enter breaks a line', 'textarea', 'Enter', ['ab\n', '']],
  ['Enter sends a form', 'input', 'Enter', ['ab', 'sent']],
  ['a digit is put in', 'input', '7', ['ab7', '']],
  ['Tab leads on', 'input', 'Tab', ['ab', '!']],
])('a key that nobody answers does what the browser would: %s', (_, kind, key, values) => {
  document.body.innerHTML = `<form><${kind}></${kind}></form><textarea></textarea>`
  const [first, second] = fields()
  document.querySelector('form')!.addEventListener('submit', (event) => {
    event.preventDefault()
    second!.value = 'sent'
  })
  first!.focus()
  typeWords('ab')
  pressKey(first!, { key, code: '', keyCode: 0, shiftKey: false })
  // Tab alone has moved the focus here, so the "!" shows which field has the keys now.
  if (document.activeElement !== first) typeWords('!')
  expect(fields().map(({ value }) => value)).toEqual(values)
})

/*
 * Types into a field that bears the attributes of HOLDS_VALUE and checks what the keys replace. A
 * press selects the whole value, so digits take its place; a sign, an ended syllable or a value
 * set by script each change what happens next.
 */
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { endSyllable } from './composition.ts'
import { HOLDS_VALUE } from './values.ts'

function valueField(): HTMLInputElement {
  document.body.innerHTML = '<input value="9">'
  const field = document.querySelector('input')!
  for (const name of Object.keys(HOLDS_VALUE)) field.setAttribute(name, '')
  return field
}

test('the press that comes back to a value selects it again, and the next one puts the caret', async () => {
  const field = valueField()
  await userEvent.click(field)
  await userEvent.keyboard('5000{Enter}')
  await userEvent.click(field)
  await userEvent.keyboard('7000')
  await userEvent.click(field)
  await userEvent.keyboard('{End}0')
  expect(field.value).toBe('70000')
})

test('a value goes on behind a syllable that was ended for its person', async () => {
  const field = valueField()
  await userEvent.click(field)
  await userEvent.keyboard('3만')
  // Were the value selected anew here, 5천 would take the place of 3만.
  endSyllable(field)
  await userEvent.keyboard('5천')
  expect(field.value).toBe('3만5천')
})

test('what begins no value goes on with the one that a press has selected, and takes the place of one that its person has', async () => {
  const field = valueField()
  await userEvent.click(field)
  await userEvent.keyboard('+45')
  expect(field.value).toBe('9+45')
  // Without the focus, the next click is again one that comes to the value.
  field.blur()
  await userEvent.click(field)
  await userEvent.keyboard('{Control>}a{/Control}+45')
  expect(field.value).toBe('+45')
})

// The amount is typed over although End has undone its selection; the name, without the
// attributes, is selected by Ctrl+A.
test.each([
  ['an amount', true, '{End}'],
  ['a name', false, '{Control>}a{/Control}'],
])('%s that somebody else sets while it is about to be typed over is typed over, too', async (_, isValue, keys) => {
  const field = valueField()
  if (!isValue) for (const name of Object.keys(HOLDS_VALUE)) field.removeAttribute(name)
  await userEvent.click(field)
  await userEvent.keyboard(keys)
  field.value = '11000'
  // A value set by script leaves the caret behind it, at 5. A start of 0 tells that 9000 will not
  // land behind 11000.
  await expect.poll(() => field.selectionStart).toBe(0)
  await userEvent.keyboard('9000')
  expect(field.value).toBe('9000')
})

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
  endSyllable(field)
  await userEvent.keyboard('5천')
  expect(field.value).toBe('3만5천')
})

/*
 * Types digits into a date or time field in a real browser and checks each value that its owner is
 * told, in order, as well as what the field shows at the end.
 */
import { useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { PickedField } from './dates.tsx'

type Case = [type: 'date' | 'time', before: string, keys: string, taken: string[]]

// In the first row `01` sets the month, `1` the day to 01 and `14` to 14; the year's four digits
// bring a single report. An empty date reports nothing until it is whole.
test.each<Case>([
  ['date', '2027-11-04', '01142027', ['2027-01-04', '2027-01-01', '2027-01-14', '2027-01-14']],
  ['date', '', '01142027', ['2027-01-14']],
  ['time', '08:30', '0945', ['09:30', '09:04', '09:45']],
])('a %s over "%s" is typed as %s on a hardware keyboard', async (type, before, keys, taken) => {
  const given: string[] = []
  function Form() {
    const [value, setValue] = useState(before)
    const take = (next: string) => {
      given.push(next)
      setValue(next)
    }
    // Clearing goes through `take` as well, so an empty value reported between two keys would show
    // up in `given`.
    return <PickedField type={type} value={value} says="day" onChange={take} onClear={() => take('')} />
  }
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  flushSync(() => root.render(<Form />))
  const field = document.querySelector('input')!
  field.focus()
  await userEvent.keyboard(keys)
  expect({ given, shown: field.value }).toEqual({ given: taken, shown: taken.at(-1) })
})

/*
 * Lets a second writer change the value of a text area while somebody is typing in it, and checks
 * that the next letters land where the first writer was and that both texts survive.
 */
import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { TextArea } from './text-area.tsx'

/**
 * Set by the mounted `Pad`. It renders synchronously, so the other's text is in place before the
 * next key.
 */
let othersWrite: (text: string) => void
function Pad() {
  const [value, setValue] = useState('milk')
  useEffect(() => {
    othersWrite = (text) => flushSync(() => setValue(text))
  }, [])
  return <TextArea value={value} onChange={({ target }) => setValue(target.value)} />
}

// After Enter the field holds `milk` and an empty line. The other's `eggs` must not share that
// line: `soy ` gets it, and `eggs` moves below. With all selected, only the selected `milk` is
// replaced, not the `eggs` that came later.
test.each([
  ['at its place', '{Home}', 'milk\neggs', 'soy milk\neggs'],
  ['in the line that was just begun', '{End}{Enter}', 'milk\neggs', 'milk\nsoy \neggs'],
  ['over what is selected', '{Control>}a{/Control}', 'milk\neggs', 'soy \neggs'],
])('whoever writes in a text that somebody else changes goes on %s', async (_, keys, theirs, both) => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  flushSync(() => root.render(<Pad />))
  const field = document.querySelector('textarea')!
  await userEvent.click(field)
  await userEvent.keyboard(keys)
  // Lets a task pass, so that the other's change does not come in the same one as the last key.
  await new Promise((done) => setTimeout(done))
  othersWrite(theirs)
  await userEvent.keyboard('soy ')
  expect(field.value).toBe(both)
})

/*
 * Checks in a browser that half-written text survives in the shared store, but not once it was
 * taken or given up. A form of one field runs on `useForm`, whose timer copies the text to the
 * store, and whatever is made of it lands in one list. Both tests type, wait for the store, then
 * compare store and list, as text must not lie in both.
 */
import { createRoot } from 'react-dom/client'
import { flushSync } from 'react-dom'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { sharedStore } from '../../store/shared/view-state.ts'
import { keptForm, useForm } from './form.ts'
import { lendForms, takeFormsBack } from './hand-over.ts'
import { pause } from './waiting.ts'

const taken: string[] = []

function NameForm({ close }: { close: () => void }) {
  const [kept] = useState(() => keptForm('name'))
  const [fields, setFields] = useState(() => kept.begin({ name: '' }, 'name'))
  const form = useForm({
    kept,
    entered: () => fields,
    opened: { name: '' },
    // `push` answers with the new length, so this form never refuses to be taken.
    take: () => taken.push(fields.name) > 0,
    keep: () => void taken.push(fields.name),
    close,
  })
  return (
    <>
      <input autoFocus value={fields.name} onChange={({ target }) => setFields({ name: target.value })} />
      <button onClick={form.giveUp}>cancel</button>
      <button onClick={() => form.leave() && form.close()}>save</button>
    </>
  )
}

const held = () => sharedStore.getState().forms

test('what a form holds is kept while it is open, and comes back unless it was taken or given up', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const open = () => flushSync(() => root.render(<NameForm close={() => root.render(null)} />))
  const field = () => document.querySelector('input')!
  const press = (name: string) =>
    userEvent.click([...document.querySelectorAll('button')].find((each) => each.textContent === name)!)

  open()
  await userEvent.type(field(), 'dentist')
  await expect.poll(held).toEqual({ name: { name: 'dentist' } })
  // Read before "cancel", which empties the store.
  const onDisk = held()!
  await press('cancel')
  expect([held(), taken]).toEqual([{}, []])

  // As after a power cut.
  sharedStore.setState({ forms: onDisk })
  open()
  // `begin` ends the kept word with one space, so "at 9" makes "dentist at 9".
  expect(field().value).toBe('dentist ')
  await userEvent.type(field(), 'at 9')
  await expect.poll(held).toEqual({ name: { name: 'dentist at 9' } })
  await press('save')
  expect([held(), taken]).toEqual([{}, ['dentist at 9']])
  root.unmount()
})

test('what was taken as the app was put away does not come back as a form, should the system end it there', async () => {
  // The list outlives a test and still holds "dentist at 9".
  taken.length = 0
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<NameForm close={() => {}} />))
  await userEvent.type(document.querySelector('input')!, 'dentist')
  await expect.poll(held).toEqual({ name: { name: 'dentist' } })
  // Keeps the text at once and returns the way to undo that.
  lendForms((keep) => (keep(), () => void taken.pop()))
  // Longer than `HOLD_MS`, so the timer fires meanwhile and must not write the text back.
  await pause(1500)
  expect([held(), taken]).toEqual([{}, ['dentist']])
  takeFormsBack()
  await expect.poll(held).toEqual({ name: { name: 'dentist' } })
  expect(taken).toEqual([])
  root.unmount()
})

/*
 * Checks what Ctrl+V writes after a copy, both when there was something to copy and when there was
 * not. After an empty copy the first paste writes nothing and a notice is raised; the second paste
 * brings what the clipboard held before. The first test presses real keys and reads the second
 * field, the other sends a made-up key event and looks whether it was taken.
 */
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { getBridge } from '../../bridge/current.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { copyText, followCopies } from './copying.ts'

followCopies()

const [copy, cut, paste] = ['c', 'x', 'v'].map((key) => () => userEvent.keyboard(`{Control>}${key}{/Control}`))
const field = (at: number) => document.querySelectorAll('textarea')[at]!
function mark(start: number, end: number): void {
  field(0).focus()
  field(0).setSelectionRange(start, end)
}
/**
 * Clears the marking in the field first, so that no marked words are left to be copied instead.
 */
function focusOn(name: 'i' | 'b'): void {
  mark(0, 0)
  document.querySelector(name)!.focus()
}
const told = () => plannerStore.getState().notices.length > 0

/** `once` and `twice`: what Ctrl+V has written then. */
test.each([
  ['marked words', () => mark(6, 9), copy, { once: 'new', twice: 'newnew', told: false }],
  ['marked words that are cut', () => mark(6, 9), cut, { once: 'new', twice: 'newnew', told: false }],
  ['a text in which nothing is marked', () => mark(6, 6), copy, { once: '', twice: 'older', told: true }],
  ['something picked, as a photo', () => focusOn('i'), copy, { once: '', twice: 'older', told: true }],
  ['something picked that has words', () => focusOn('b'), copy, { once: 'pad', twice: 'padpad', told: false }],
])('copying %s', async (_, pick, take, expected) => {
  document.body.innerHTML =
    '<textarea>older new</textarea><textarea></textarea><i tabindex="0">photo</i><b tabindex="0">pad</b>'
  document.querySelector('b')!.addEventListener('copy', (event) => {
    event.clipboardData!.setData('text/plain', 'pad')
    event.preventDefault()
  })
  // Gives the clipboard a known older text, which shows up again wherever the copy under test
  // takes nothing.
  mark(0, 5)
  await copy!()
  // Notices from this preparation must not count for the copy under test.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  pick()
  await take!()
  const isTold = await vi.waitFor(() => (expect(told()).toBe(expected.told), told()))
  field(1).focus()
  await paste!()
  const once = field(1).value
  await paste!()
  expect({ once, twice: field(1).value, told: isTold }).toEqual(expected)
})

test('what was copied from a menu or in another program since then is pasted at once', async () => {
  document.body.innerHTML = '<textarea>older</textarea><textarea></textarea>'
  vi.spyOn(getBridge().clipboard!, 'writeText').mockResolvedValue(true)
  const isTaken = async (meanwhile: () => unknown) => {
    mark(2, 2)
    await copy!()
    await meanwhile()
    // `dispatchEvent` answers false when the default was prevented, so true here means that the
    // paste was held back.
    return !field(1).dispatchEvent(
      new KeyboardEvent('keydown', { key: 'v', code: 'KeyV', ctrlKey: true, bubbles: true, cancelable: true }),
    )
  }
  // The cases run one after another, as they share the page and the clipboard. A copy from a menu
  // and a changed clipboard let the paste through; a mere return of the focus does not.
  expect([
    await isTaken(() => {}),
    await isTaken(() => copyText('link')),
    await isTaken(() => dispatchEvent(new Event('focus'))),
    await isTaken(() => navigator.clipboard.dispatchEvent(new Event('clipboardchange'))),
  ]).toEqual([true, false, true, false])
})

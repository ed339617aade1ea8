/*
 * Presses points of a small paragraph whose lines the browser breaks, and checks the place in the
 * text that comes back, marked by a bar.
 */
import { expect, test } from 'vitest'
import { caretUnderPress } from './caret-under-press.ts'

test.each([
  ['behind the last word of a row', 130, 12, 'aaaa bbbb| cccc dddd'],
  ['in front of the next one', 1, 36, 'aaaa bbbb |cccc dddd'],
  ['in front of a word', 61, 12, 'aaaa |bbbb cccc dddd'],
  ['behind all words', 130, 36, 'aaaa bbbb cccc dddd|'],
])('a press %s writes there', (_, clientX, clientY, written) => {
  const text = written.replace('|', '')
  // The second has a line break that `text` lacks: the place must still count in `text`, not in
  // what is shown.
  for (const shown of [text, 'aaaa bbbb \ncccc dddd']) {
    document.body.innerHTML = `<p style="font: 20px/24px monospace; width: 12ch; margin: 0; white-space: pre-wrap">${shown}</p>`
    Object.assign(document.body.style, { margin: 0 })
    const at = caretUnderPress({ clientX, clientY }, document.querySelector('p')!, text)
    expect(`${text.slice(0, at)}|${text.slice(at)}`).toBe(written)
  }
})

/*
 * Draws the words of a pad that is written elsewhere into a real page and checks what the reader
 * sees of them. The first test measures the scroll position in rows while text and caret change,
 * then the arrows for hidden words; the second follows the note about a full pad. Both remove
 * their page content when they finish.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import type { DrawnPad } from '../../core/pads/desk/records.ts'
import { WordsFromPaper } from './pad-field.tsx'
import './side.css'

test('a pad that is written from the planner window shows the whole row of its caret, and where more words follow', async () => {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  onTestFinished(() => (root.unmount(), place.remove()))
  const pad = { id: 'a', sz: 'm', look: null, s: 240 } as DrawnPad
  const show = (text: string, at = text.length) => {
    flushSync(() => root.render(<WordsFromPaper pad={pad} written={{ id: 'a', text, from: at, to: at, refused: 0 }} />))
    const words = place.querySelector('.ds-words')!
    const row = parseFloat(getComputedStyle(words).lineHeight)
    return { first: words.scrollTop / row, rows: Math.round(words.clientHeight / row) }
  }
  const arrows = () => Array.from(place.querySelectorAll('.qm-more-text span'), ({ className }) => className)
  // An empty text is drawn first only to learn how many rows fit.
  const { rows } = show('')
  // With 5 rows this is four lines, so one more 'a' fills the pad exactly and nothing scrolls.
  const full = 'a\n'.repeat(rows - 1)
  expect(show(`${full}a`).first).toBe(0)
  expect(arrows()).toEqual([])
  expect(show(`${full}a\n`).first).toBeCloseTo(1, 1)
  expect(show(`${full}a\na`).first).toBeCloseTo(1, 1)
  expect(show(`${full}a\na\n\n`).first).toBeCloseTo(3, 1)
  // Position 2 is the start of the second row, so the view moves up just far enough to make that
  // row the first.
  expect(show(`${full}a\na\n\n`, 2).first).toBeCloseTo(1, 1)
  await expect.poll(arrows).toEqual(['above', 'below'])
})

test('what found no room in a pad that is written from the planner window is told at the pad, until it is made shorter', async () => {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  onTestFinished(() => (root.unmount(), place.remove()))
  const pad = { id: 'a', sz: 'm', look: null, s: 240 } as DrawnPad
  const isTold = () => document.querySelector('.qm-note') !== null
  for (const refused of [0, 1, 2, 0]) {
    flushSync(() => root.render(<WordsFromPaper pad={pad} written={{ id: 'a', text: 'a', from: 1, to: 1, refused }} />))
    await expect.poll(isTold).toBe(refused > 0)
  }
})

/*
 * Two buttons share one spot in a real browser, and a click there shows which of them
 * `yieldToPage` lets have the press: first while the question is unread, then after it could be
 * read.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { readWhatCame } from '../input/testing.ts'
import { yieldToPage } from './unasked.ts'

test('a press that comes together with a question is for what lies beneath it, and only a later one is for the question', async () => {
  const pressed: string[] = []
  const at = { position: 'fixed', top: 40, left: 40, width: 200, height: 60 } as const
  createRoot(document.body.appendChild(document.createElement('div'))).render(
    <>
      <button type="button" style={at} onClick={() => pressed.push('page')} />
      <button type="button" id="answer" style={at} onClick={() => pressed.push('answer')} />
    </>,
  )
  await expect.poll(() => document.querySelector('#answer')).not.toBeNull()
  const answer = document.querySelector<HTMLElement>('#answer')!
  const question = { isOpen: () => !answer.hidden, putOff: () => void (answer.hidden = true) }
  const click = () => userEvent.click(document.body, { position: { x: 100, y: 60 }, force: true })

  const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0)
  onTestFinished(() => frames.mockRestore())
  const isUnread = yieldToPage(question)
  await click()
  expect([pressed, isUnread()]).toEqual([['page'], false])

  frames.mockRestore()
  // The first press hid the answer through `putOff` and ended its own listener, so the second
  // round needs both anew.
  answer.hidden = false
  const isRead = yieldToPage(question)
  await readWhatCame()
  await click()
  expect([pressed, isRead()]).toEqual([['page', 'answer'], true])
})

/*
 * Types letters right after a visit to the palette and checks which of them end up as commands. A
 * fake bus collects the planner's questions, and the test answers each by hand. Listeners and
 * visit counter are shared by both rows.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { BusMessage } from '../../bridge/records.ts'
import { followOthers } from './other-windows.ts'
import { followWriting, runUnlessWord, tellWhoTypesOn } from './still-writing.ts'
import { restingField } from './type-ahead.ts'

const asked: BusMessage[] = []
let hear: (message: BusMessage) => void = () => {}
/**
 * Taking the question out leaves one per letter; its own `at` goes back, since an answer with
 * another time is ignored.
 */
const answer = () => hear({ ...asked.pop()!, type: 'input.answered', from: 'palette' })

let ran: string[] = []
let visits = 0
followOthers({ post: (message) => void asked.push(message), on: (listener) => ((hear = listener), () => {}) })
followWriting()
addEventListener('keydown', (event) => {
  if (event.defaultPrevented) return
  runUnlessWord(event, () => ran.push(event.key) > 0)
  event.preventDefault()
})

test.each([
  ['is a command where it stays alone', '', 'w'],
  ['is none where the next one is here, but waits for the palette', 'e', ''],
])('a letter that is typed after a press in the palette %s', async (_, next, commands) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const field = restingField()
  onTestFinished(() => field.remove())
  field.focus()
  ran = []
  tellWhoTypesOn()
  for (const letter of ['w', ...next]) {
    // A new number makes it a new visit: one already asked about may raise no question.
    document.cookie = `hand=palette.${++visits}`
    await userEvent.keyboard(letter)
    expect(asked).toHaveLength(1)
    // It is busy with the second one for longer than anybody takes to the next letter.
    if (letter === next) vi.advanceTimersByTime(2000)
    // Even after 2000 ms the limit of 3000 has not run out, so this answer releases the second
    // letter.
    answer()
  }
  vi.advanceTimersByTime(2000)
  expect(ran.join()).toBe(commands)
})

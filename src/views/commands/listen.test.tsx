import { expect, onTestFinished, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import type { BusMessage } from '../../bridge/records.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { pause } from '../../ui/state/waiting.ts'
import { listenCommands } from './listen.ts'

const input = () => cdp() as unknown as { send(method: string, params: object): Promise<void> }

/**
 * Leaves the syllable open with the caret behind it, since nothing commits the text.
 */
const compose = (text: string) =>
  input().send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })

/** Pressed a minute ago, and only heard now. */
async function hearLate(letters: string): Promise<void> {
  // The protocol counts in seconds, so the milliseconds are divided by 1000 before 60 are taken
  // off.
  const timestamp = Date.now() / 1000 - 60
  for (const text of letters)
    await input().send('Input.dispatchKeyEvent', { type: 'keyDown', text, key: text, timestamp })
}

const write = () => userEvent.keyboard('write')
const goOn = () => userEvent.keyboard(' to anna')
/**
 * `left` is the text expected at the end. If it is 'write to anna', nothing was taken out, and the
 * test expects no notice.
 */
const cases: [how: string, before: () => Promise<void>, behind: () => Promise<void>, command: string, left: string][] =
  [
    ['at its end', write, goOn, 'nav.today', 'write'],
    ['within it', write, () => userEvent.keyboard('{ArrowLeft}{ArrowLeft}et'), 'nav.today', 'write'],
    ['in a syllable that is still open', () => compose('유'), () => compose('윶'), 'nav.today', '유'],
    ['before the memo page', write, goOn, 'nav.memoPage', 'write'],
    ['before the drawer', write, goOn, 'ui.decorate', 'write'],
    ['and the command leads nowhere', write, goOn, 'deskside.collapse', 'write to anna'],
    ['but for what a busy window has heard late', write, () => hearLate(' to anna'), 'nav.today', 'write to anna'],
  ]
test.each(cases)(
  'what was typed behind a command of another window is no part of the text before, %s',
  async (_, before, behind, command, left) => {
    plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
    // Notices are counted at the end, so older ones have to go first.
    for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
    let hear = (_message: BusMessage) => {}
    const on = (listener: typeof hear) => {
      hear = listener
      return () => {}
    }
    const post = vi.fn()
    // This bus has no `postPrivate`, so each answer arrives at `post`.
    installBridge({ ...createBrowserBridge(), bus: { post, on } })
    const stop = listenCommands()
    const field = document.body.appendChild(document.createElement('textarea'))
    onTestFinished(() => [stop, () => field.remove(), () => installBridge(null)].forEach((end) => end()))
    await userEvent.click(field)
    await before()
    const at = Date.now()
    // Keeps the keys that follow clearly later than `at`.
    await pause(20)
    await behind()
    // The `rid` asks for an answer, and its arrival shows that the command has been run.
    hear({ type: command, payload: {}, rid: 'asked', at })
    await vi.waitFor(() => expect(post).toHaveBeenCalled())
    await expect.poll(() => plannerStore.getState().notices.length).toBe(left === 'write to anna' ? 0 : 1)
    expect(field.value).toBe(left)
  },
)

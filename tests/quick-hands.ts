// A person's hands wait for no answer, and what is told is read in time. On a busy machine a test's hands would be slower than both.
import type { Page } from 'playwright'

/** Types without a pause, which would end a word. */
export const typeAtOnce = ({ keyboard }: Page, words: string): Promise<unknown> =>
  Promise.all(
    [...words]
      .map((letter) => (letter === '\n' ? 'Enter' : letter))
      .flatMap((key) => [keyboard.down(key), keyboard.up(key)]),
  )

/** Whatever the page would do after that long by itself, such as taking a notice away, it leaves. */
export const holdTimers = (page: Page, heldMs: number): Promise<void> =>
  page.evaluate((held) => {
    const { setTimeout: start } = window
    window.setTimeout = ((run: () => void, ms?: number, ...rest: unknown[]) =>
      ms === held ? 0 : start(run, ms, ...rest)) as typeof setTimeout
  }, heldMs)

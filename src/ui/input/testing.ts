import { onTestFinished, vi } from 'vitest'
import { cdp } from 'vitest/browser'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import type { BusMessage } from '../../bridge/records.ts'
import { nextFrame, pause } from '../state/waiting.ts'
import { sharePresses } from './gate.ts'

/** Gives the test a back button. A press answers whether anything took it. */
export function fakeBackButton(): () => boolean {
  const handlers = new Set<() => boolean>()
  const never = () => () => {}
  function onBack(handler: () => boolean) {
    handlers.add(handler)
    return () => void handlers.delete(handler)
  }
  installBridge({ ...createBrowserBridge(), app: { onBack, onPause: never, onResume: never } })
  onTestFinished(() => installBridge(null))
  return () => [...handlers].reverse().some((handler) => handler())
}

/** What has come by itself takes no press before a person can have read it. */
export async function readWhatCame(): Promise<void> {
  await nextFrame()
  await nextFrame()
  await pause(700)
}

/** Keeps what would be done after `held` milliseconds, so that a slow machine has time until then. Answers what does it. */
export function holdTimer(held: number): () => void {
  const { setTimeout: start } = window
  let end = () => {}
  const timers = vi
    .spyOn(window, 'setTimeout')
    .mockImplementation(((run: () => void, ms?: number, ...rest: unknown[]) =>
      ms === held ? void (end = run) : start(run, ms, ...rest)) as typeof setTimeout)
  onTestFinished(() => timers.mockRestore())
  return () => end()
}

/** Returns what the hand does in a palette, what answers for that, and what happens if nothing does for too long. */
export function besidePalette() {
  const giveUp = holdTimer(3000)
  const heard: ((message: BusMessage) => void)[] = []
  let asked = 0
  sharePresses({ post: ({ at = 0 }) => void (asked = at), on: (listener) => (heard.push(listener), () => {}) }, 'main')
  return {
    async visit() {
      const pressed = Date.now()
      document.cookie = `hand=palette.${pressed}`
      await pause(20)
      return pressed
    },
    answer: () => heard.forEach((hear) => hear({ type: 'input.answered', from: 'palette', at: asked })),
    giveUp,
  }
}

/** A test's page stands in a frame, which may be drawn smaller. */
export function standAtOrigin(): void {
  const { screenX, screenY } = window
  Object.assign(window, { screenX: 0, screenY: 0 })
  onTestFinished(() => void Object.assign(window, { screenX, screenY }))
  for (const axis of ['X', 'Y'] as const) {
    const onScreen = vi.spyOn(MouseEvent.prototype, `screen${axis}`, 'get')
    onScreen.mockImplementation(function (this: MouseEvent) {
      return this[`client${axis}`]
    })
    onTestFinished(() => onScreen.mockRestore())
  }
}

/** What an input method under Linux does, key by key: "-" takes the syllable out, to put in whole what comes next. */
export async function compose(keys: string): Promise<void> {
  const input = cdp() as unknown as { send(method: string, what: object): Promise<void> }
  let isOut = false
  for (const key of keys.split(' ')) {
    const text = key === '-' ? '' : key
    if (isOut) await input.send('Input.insertText', { text })
    else await input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    isOut = !text
  }
}

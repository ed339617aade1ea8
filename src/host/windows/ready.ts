// What opens by itself, some time after it was asked for. Whoever writes by then keeps the keyboard: a notice in the planner window opens it.
import { randomUUID } from 'node:crypto'
import type { ReadyToOpen } from '../../bridge/members/window.ts'
import { THOUGHT_MS } from '../../core/base/waits.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Host } from '../services/host.ts'

/** A page that is too busy to answer may be taking letters. */
const ANSWER_MS = 1000

export interface ReadyThings {
  /** Whether somebody writes in the program. What was typed before `since` has led to what is ready. */
  isWriting(since?: Date): Promise<boolean>
  /** Answers whether the person wants it opened. `withdrawn` hears what takes the notice away. */
  tell(words: Omit<ReadyToOpen, 'id'>, withdrawn?: (withdraw: () => void) => void): Promise<boolean>
}

export function serveReadyThings({ bridge, clock, desktop, windows }: Host): ReadyThings {
  const listening = new WeakSet<DesktopWindow>()
  const asked = new Map<DesktopWindow, Set<(writes: boolean) => void>>()
  const waiting = new Map<string, { readonly ready: ReadyToOpen; readonly end: (open: boolean) => void }>()

  function show(planner = windows.of('main')): void {
    if (planner)
      bridge.push(
        planner,
        'window.onReady',
        Array.from(waiting.values(), ({ ready }) => ready),
      )
  }

  bridge.serve({
    'window.onAskWriting': ({ window }) => void listening.add(window),
    'window.answerWriting': ({ window }, writes) => asked.get(window)?.forEach((answer) => answer(writes)),
    'window.onReady': ({ window }) => show(window),
    'window.takeReady': (_, id, open) => waiting.get(id)?.end(open),
  })

  return {
    async isWriting(since) {
      const window = desktop.windows.focused()
      if (!window || !listening.has(window)) return false
      const withinMs = since ? Math.min(THOUGHT_MS, clock.now().getTime() - since.getTime()) : THOUGHT_MS
      const answers = asked.get(window) ?? new Set()
      asked.set(window, answers)
      return new Promise((done) => {
        const stop = clock.after(ANSWER_MS, () => answer(true))
        function answer(writes: boolean): void {
          stop()
          answers.delete(answer)
          done(writes)
        }
        answers.add(answer)
        bridge.push(window, 'window.onAskWriting', withinMs)
      })
    },
    tell: (words, withdrawn) =>
      new Promise((done) => {
        const ready = { ...words, id: randomUUID() }
        const end = (open: boolean) => {
          if (waiting.delete(ready.id)) show()
          done(open)
        }
        waiting.set(ready.id, { ready, end })
        withdrawn?.(() => end(false))
        show()
      }),
  }
}

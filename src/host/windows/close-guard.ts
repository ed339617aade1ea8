// Closing a window whose page may still hold something: the page is asked first, for a while.
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Clock } from '../start/clock.ts'

export interface CloseGuard {
  /** Asks the page; true when it has closed the window in time. */
  ask(): Promise<boolean>
  /** The page is done: the window closes. */
  done(): void
  /** While off, the window closes without asking. */
  on: boolean
}

interface Guarded {
  clock: Clock
  waitMs: number
  askPage: () => void
  /** What happens when the page does not answer in time. */
  late: () => void
}

export function guardClosing(window: DesktopWindow, { clock, waitMs, askPage, late }: Guarded): CloseGuard {
  let answer: { promise: Promise<boolean>; settle(closed: boolean): void } | null = null
  const guard: CloseGuard = {
    on: true,
    ask() {
      if (window.destroyed()) return Promise.resolve(true)
      if (!answer) {
        let settle!: (closed: boolean) => void
        const promise = new Promise<boolean>((done) => (settle = done))
        const stop = clock.after(waitMs, () => {
          answer = null
          settle(false)
        })
        answer = { promise, settle: (closed) => (stop(), (answer = null), settle(closed)) }
        askPage()
      }
      return answer.promise
    },
    done: () => window.destroy(),
  }
  window.on('closeAsked', ({ hold }) => {
    if (!guard.on) return
    hold()
    // A second press on the close button while the page works changes nothing.
    if (!answer) void guard.ask().then((closed) => closed || late())
  })
  window.on('closed', () => answer?.settle(true))
  return guard
}

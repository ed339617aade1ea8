// Closing a window whose page may still hold something: the page is asked first, for a while.
import type { Clock } from '../../services/clock.ts'
import type { DesktopWindow } from '../desktop/contract.ts'

/** What the page did when it was asked; "late" when it did nothing in time. */
export type Outcome = 'closed' | 'stays' | 'late'

export interface CloseGuard {
  ask(): Promise<Outcome>
  /** The page was asked, and has not answered yet. */
  isAsked(): boolean
  /** The page is done: the window closes. */
  done(): void
  /** The page has asked the user, who stays. */
  stay(): void
  /** The page is still at work: its time begins anew. */
  wait(): void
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
  let answer: { promise: Promise<Outcome>; settle(outcome: Outcome): void; wait(): void } | null = null
  const guard: CloseGuard = {
    on: true,
    ask() {
      if (window.destroyed()) return Promise.resolve('closed')
      if (!answer) {
        let resolve!: (outcome: Outcome) => void
        const promise = new Promise<Outcome>((done) => (resolve = done))
        const settle = (outcome: Outcome) => {
          stop()
          answer = null
          resolve(outcome)
        }
        const late = () => clock.after(waitMs, () => settle('late'))
        let stop = late()
        const wait = () => {
          stop()
          stop = late()
        }
        answer = { promise, settle, wait }
        askPage()
      }
      return answer.promise
    },
    isAsked: () => answer !== null,
    done: () => window.destroy(),
    stay: () => answer?.settle('stays'),
    wait: () => answer?.wait(),
  }
  window.on('closeAsked', ({ hold }) => {
    if (!guard.on) return
    hold()
    // A second press on the close button while the page works changes nothing.
    if (!answer) void guard.ask().then((outcome) => outcome === 'late' && late())
  })
  window.on('closed', () => answer?.settle('closed'))
  return guard
}

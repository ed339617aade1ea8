// One after the other: whatever changes the shape of the planner's window waits for the change that runs.
import { type Rect } from '../../core/base/rect.ts'
import { frameAt } from '../../core/window/motion.ts'
import { sameFrame } from '../../core/window/rects.ts'
import type { Clock } from '../../services/clock.ts'

const FRAME_MS = 1000 / 60

export interface WindowChanges {
  /** Runs the change when those before it have ended. */
  queue<T>(change: () => Promise<T>): Promise<T>
  /** Runs it once nothing else does; after so many milliseconds it is given up. */
  soon(change: () => Promise<void>, withinMs: number): Promise<void>
  running(): boolean
  /** The change that runs takes no more time: its windows jump to where they were going. */
  finish(): void
  /** For use within a change. `sooner` ends it before its time. */
  pause(ms: number, sooner?: Promise<unknown>): Promise<void>
  glide(to: Rect, ms: number): Promise<void>
}

export interface Glided {
  frame(): Rect
  /** Puts the window and what belongs to it there. */
  place(frame: Rect): void
  reducedMotion(): boolean
}

export function createChanges(clock: Clock, window: Glided): WindowChanges {
  let last: Promise<unknown> = Promise.resolve()
  let count = 0
  let hurried = false
  let hurry = () => {}

  function queue<T>(change: () => Promise<T>): Promise<T> {
    count++
    const result = last.then(change)
    const settled = () => {
      count--
      if (count === 0) hurried = false
    }
    last = result.then(settled, settled)
    return result
  }
  /** Ends after the time, or at once when everything is to finish. */
  const pause = (ms: number, sooner?: Promise<unknown>) =>
    new Promise<void>((done) => {
      if (hurried || ms <= 0) return done()
      const stop = clock.after(ms, done)
      const end = () => {
        stop()
        done()
      }
      hurry = end
      void sooner?.then(end)
    })

  return {
    queue,
    async soon(change, withinMs) {
      let late = false
      const stop = clock.after(withinMs, () => (late = true))
      await queue(async () => {
        stop()
        if (!late) await change()
      })
    },
    running: () => count > 0,
    finish() {
      if (count === 0) return
      hurried = true
      hurry()
    },
    pause,
    async glide(to, ms) {
      const from = window.frame()
      const length = window.reducedMotion() ? 0 : ms
      const start = clock.now().getTime()
      // Steps follow the time that has passed, so that a slow one does not stretch the way.
      for (let elapsed = 0; elapsed < length && !hurried && !sameFrame(from, to);) {
        await pause(Math.min(FRAME_MS - (elapsed % FRAME_MS), length - elapsed))
        elapsed = clock.now().getTime() - start
        if (elapsed < length && !hurried) window.place(frameAt(from, to, elapsed, length))
      }
      window.place(to)
    },
  }
}

// Living with a shell that may lack any call, and fail in any other.
import type { Listen } from '../../bridge/rule.ts'
import { messageOf } from '../../core/base/errors.ts'
import type { Clock } from '../../services/clock.ts'
import { errorCode } from '../../services/data/failures.ts'

export const isMissing = (error: unknown): boolean => errorCode(error) === 'UNIMPLEMENTED'

/** For a call whose outcome changes nothing here. */
export const send = (call: Promise<unknown>): void => void call.catch(() => {})

/** No field of the answer is there when the call failed. */
export async function answerOf<Answer extends object>(call: Promise<Answer>): Promise<Partial<Answer>> {
  return (await call.catch(() => null)) ?? {}
}

/** A handler of failures. A call that the shell lacks is none. */
export const logAs =
  (start: string) =>
  (error: unknown): void => {
    if (!isMissing(error)) console.warn(`${start}: ${messageOf(error)}`)
  }

export interface Announcer<Args extends unknown[]> {
  readonly on: Listen<Args>
  tell(...args: Args): void
}

export function announcer<Args extends unknown[] = []>(): Announcer<Args> {
  const listeners = new Set<(...args: Args) => void>()
  return {
    on(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    tell(...args) {
      for (const listener of Array.from(listeners))
        try {
          listener(...args)
        } catch (error) {
          console.error('[phone] a listener failed', error)
        }
    },
  }
}

export const pageClock: Clock = {
  now: () => new Date(),
  after(ms, work) {
    const timer = setTimeout(work, ms)
    return () => clearTimeout(timer)
  },
  every(ms, work) {
    const timer = setInterval(work, ms)
    return () => clearInterval(timer)
  },
}

// The time of the computer.
import type { Clock } from '../../services/clock.ts'

let stopped = false

/** The process may outlive its host, to wait for the one that is started anew: no backup or reminder of the old one runs then. */
export const stopSystemClock = (): void => void (stopped = true)

export const systemClock: Clock = {
  now: () => new Date(),
  after(ms, work) {
    const timer = setTimeout(() => stopped || work(), ms)
    timer.unref()
    return () => clearTimeout(timer)
  },
  every(ms, work) {
    const timer = setInterval(() => stopped || work(), ms)
    timer.unref()
    return () => clearInterval(timer)
  },
}

// Messages between the windows of the program.
import { getBridge } from '../../bridge/current.ts'
import type { BusMessage } from '../../bridge/records.ts'

export const busPost = (type: string, payload?: unknown): void => getBridge().bus.post({ type, payload })

const ASK_EVERY_MS = 250
const MOST_ASKS = 40

/** Asks the planner window until it has answered: it may not listen yet. Returns a function that stops it. */
export function askUntil(answered: () => boolean, request: string): () => void {
  let asks = 0
  const timer = setInterval(() => {
    if (answered() || ++asks > MOST_ASKS) clearInterval(timer)
    else busPost(request)
  }, ASK_EVERY_MS)
  busPost(request)
  return () => clearInterval(timer)
}

/** Hears every message of the other windows. Returns a function that stops it. */
export const busListen = (listener: (message: BusMessage) => void): (() => void) => getBridge().bus.on(listener)

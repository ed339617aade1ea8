// Messages between the windows of the program.
import { getBridge } from '../../bridge/current.ts'
import type { BusMessage } from '../../bridge/records.ts'

export const busPost = (type: string, payload?: unknown): void => getBridge().bus.post({ type, payload })

/** Hears every message of the other windows. Returns a function that stops it. */
export const busListen = (listener: (message: BusMessage) => void): (() => void) => getBridge().bus.on(listener)

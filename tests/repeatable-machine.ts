// A machine for tests on which a second run goes as the first did: chance comes from a seed, and time passes with the turns of the
// event loop.
import nodeCrypto from 'node:crypto'
import { syncBuiltinESMExports } from 'node:module'
import sodium from 'libsodium-wrappers-sumo'
import { vi } from 'vitest'

const TIMERS = ['Date', 'performance', 'setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] as const
const START = Date.UTC(2026, 2, 2, 9)

/** In place of the one whose messages come by a way that no turn rules. */
class TurnChannel {
  readonly port1 = { onmessage: null as (() => void) | null, close() {} }
  readonly port2 = { postMessage: () => void setImmediate(() => this.port1.onmessage?.()), close() {} }
}

/** `chance` gives numbers from 0 up to 1. What loads on first need must be there already. The answer brings the real machine back. */
export function onRepeatableMachine(chance: () => number, msPerTurn: number): () => void {
  const fill = <Bytes extends ArrayBufferView>(bytes: Bytes): Bytes => {
    new Uint8Array(bytes.buffer, bytes.byteOffset, bytes.byteLength).forEach((_, at, all) => {
      all[at] = chance() * 256
    })
    return bytes
  }
  vi.useFakeTimers({ toFake: [...TIMERS], now: START })
  const { now } = performance
  let isOver = false
  let [skewMs, owedMs] = [0, 0]
  const spies = [
    vi.spyOn(Math, 'random').mockImplementation(chance),
    vi.spyOn(crypto, 'getRandomValues').mockImplementation(fill as typeof crypto.getRandomValues),
    vi.spyOn(nodeCrypto, 'randomBytes').mockImplementation(((count: number) => fill(Buffer.alloc(count))) as never),
    vi.spyOn(sodium, 'crypto_kdf_keygen').mockImplementation((() => fill(new Uint8Array(32))) as never),
    // Now and then a slice of long work is over in the middle of it.
    vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + (skewMs += chance() < 0.02 ? 10 : 0)),
  ]
  syncBuiltinESMExports()
  vi.stubGlobal('MessageChannel', TurnChannel)
  const turn = () => {
    if (isOver) return
    owedMs += msPerTurn
    if (owedMs >= 1) vi.advanceTimersByTime(Math.floor(owedMs))
    owedMs %= 1
    setImmediate(turn)
  }
  turn()
  return () => {
    isOver = true
    for (const spy of spies) spy.mockRestore()
    syncBuiltinESMExports()
    vi.unstubAllGlobals()
    vi.useRealTimers()
  }
}

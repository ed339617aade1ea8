// What random tests of sync share: the seeds that are asked for, chance, and a machine on which each seed goes as it did before.
import sodium from 'libsodium-wrappers-sumo'
import { afterAll, beforeAll, vi } from 'vitest'
import { onRepeatableMachine } from '../../tests/repeatable-machine.ts'
import { endDevices, groupOf } from './testing.ts'

const { SYNC_SEED, SYNC_SEEDS = '12', SYNC_FIRST = '1' } = process.env
export const seeds = SYNC_SEED
  ? [Number(SYNC_SEED)]
  : Array.from({ length: Number(SYNC_SEEDS) }, (_, at) => at + Number(SYNC_FIRST))

export function prepareRandomRuns(): void {
  // It is made slow on purpose, and would take most of the time here.
  beforeAll(async () => {
    await sodium.ready
    // Its type is that of the form that gives text.
    const quick = (length: number, code: string | Uint8Array, salt: Uint8Array) =>
      sodium.crypto_generichash(length, code, salt) as never
    vi.spyOn(sodium, 'crypto_pwhash').mockImplementation(quick)
  })
  // What loads on first need takes the real machine's time.
  beforeAll(async () => {
    await Promise.all([import('../store/files/load-notice.ts'), groupOf(1)])
    endDevices()
  })
  afterAll(() => void vi.restoreAllMocks())
}

/** A second run of a seed goes as the first did. */
export async function repeatably(seed: number, msPerTurn: number, run: (seed: number) => Promise<void>): Promise<void> {
  const leave = onRepeatableMachine(randomOf(seed + 0.5).next, msPerTurn)
  try {
    await run(seed)
  } finally {
    endDevices()
    leave()
  }
}

export type Random = ReturnType<typeof randomOf>

export function randomOf(seed: number) {
  let state = seed * 2_654_435_761
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  const below = (count: number) => Math.floor(next() * count)
  return {
    next,
    below,
    chance: (share: number) => next() < share,
    pick: <T>(list: readonly T[]) => list[below(list.length)],
  }
}

// Chance that repeats itself.

/** Numbers from 0 to below 1, the same ones for the same seed. */
export function mulberry32(seed: number): () => number {
  let state = seed | 0
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

/**
 * A linear congruential generator of 64 bits. Each call steps it and answers a whole number below the one given. It reckons in two
 * halves of 32 bits: with big numbers the grain of the paper would take longer than the rest of a page.
 */
export function congruentialDraws(seed: bigint): (below: number) => number {
  let [high, low] = [Number(seed >> 32n) | 0, Number(seed & 0xffff_ffffn) | 0]
  return (below) => {
    const [upper, lower] = [low >>> 16, low & 0xffff]
    const middle = upper * 0x7f2d + ((lower * 0x7f2d) >>> 16)
    const carried = upper * 0x4c95 + (middle >>> 16) + ((lower * 0x4c95 + (middle & 0xffff)) >>> 16)
    // Times 0x5851f42d4c957f2d, and 0x14057b7ef767814f more.
    const sum = (Math.imul(low, 0x4c957f2d) >>> 0) + 0xf767814f
    high =
      (Math.imul(high, 0x4c957f2d) + Math.imul(low, 0x5851f42d) + carried + 0x14057b7e + (sum >= 2 ** 32 ? 1 : 0)) | 0
    low = sum | 0
    return (high >>> 1) % below
  }
}

/** Numbers from 0 to below 1, in steps of 0.00001. */
export function xorshift32(seed: number): () => number {
  let state = seed | 0 || 1
  return () => {
    state ^= state << 13
    state ^= state >>> 17
    state ^= state << 5
    return ((state >>> 0) % 100_000) / 100_000
  }
}

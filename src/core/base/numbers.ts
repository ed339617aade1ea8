// Numbers kept within bounds, and found by halving.

/** The lower bound wins where the bounds cross, as for a thing that is larger than its room. */
export const clamp = (value: number, least: number, most: number): number => Math.max(Math.min(value, most), least)

export const clamp01 = (value: number): number => clamp(value, 0, 1)

/** From 0 at `from` to 1 at `to`, starting and ending gently. */
export function smoothstep(from: number, to: number, x: number): number {
  const t = clamp01((x - from) / (to - from))
  return t * t * (3 - 2 * t)
}

export const degToRad = (degrees: number): number => (degrees * Math.PI) / 180

export const twoDecimals = (value: number): number => Math.round(value * 100) / 100

/** The largest count up to `most` that passes a test which holds for every smaller one; 0 when none does. */
export function largestWhere(most: number, passes: (count: number) => boolean): number {
  let low = 0
  let high = most
  while (low < high) {
    const middle = Math.ceil((low + high) / 2)
    if (passes(middle)) low = middle
    else high = middle - 1
  }
  return low
}

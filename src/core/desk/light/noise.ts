// Patterns that are the same on every device. All give values from 0 to below 1.

export function latticeHash(x: number, y: number, z = 0): number {
  let hash = (Math.imul(x, 374_761_393) + Math.imul(y, 668_265_263) + Math.imul(z, 1_442_695_041)) | 0
  hash = Math.imul(hash ^ (hash >>> 13), 1_274_126_177)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}

export function valueNoise(x: number, y: number, seed = 0): number {
  const column = Math.floor(x)
  const row = Math.floor(y)
  const across = eased(x - column)
  const upper = latticeHash(column, row, seed) * (1 - across) + latticeHash(column + 1, row, seed) * across
  const lower = latticeHash(column, row + 1, seed) * (1 - across) + latticeHash(column + 1, row + 1, seed) * across
  return upper + (lower - upper) * eased(y - row)
}

export function fractalNoise(x: number, y: number, octaves = 4, seed = 0): number {
  let sum = 0
  let total = 0
  for (let octave = 0, amplitude = 0.5, frequency = 1; octave < octaves; octave++, amplitude /= 2, frequency *= 2.03) {
    sum += amplitude * valueNoise(x * frequency, y * frequency, seed + 17 * octave)
    total += amplitude
  }
  return sum / total
}

/** The remainder that is never negative, so that a pattern has no seam at 0. */
export const wrap = (value: number, period: number): number => value - period * Math.floor(value / period)

const eased = (t: number) => t * t * (3 - 2 * t)

// No pad hangs quite straight. Its tilt follows from its id, so that every window and device shows the same.
import { sha256Hex } from '../base/digest.ts'

/** Kept, since every opening of a page asks again. */
const tilts = new Map<string, number>()

/** Degrees, from -1.5 to 1.5. */
export function padTilt(id: string): number {
  let tilt = tilts.get(id)
  if (tilt === undefined) tilts.set(id, (tilt = ((Number.parseInt(sha256Hex(id).slice(0, 8), 16) % 301) - 150) / 100))
  return tilt
}

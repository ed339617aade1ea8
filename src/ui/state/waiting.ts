// Waiting in a window: for a frame, a time, or several stores at once where a moment's delay does not matter.

const LOOK_EVERY_MS = 80

export const nextFrame = (): Promise<number> => new Promise(requestAnimationFrame)

export const pause = (ms: number): Promise<void> => new Promise((over) => setTimeout(over, ms))

/** False when the time ran out first. It is counted in looks, so that a stalled window does not use it up. */
export async function waitUntil(holds: () => boolean, limitMs: number): Promise<boolean> {
  for (let looks = 0; !holds(); looks++) {
    if (looks * LOOK_EVERY_MS >= limitMs) return false
    await pause(LOOK_EVERY_MS)
  }
  return true
}

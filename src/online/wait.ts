// Waiting for several stores at once, where a moment's delay does not matter.

const LOOK_EVERY_MS = 120

/** False when the time is over first. */
export async function waitUntil(holds: () => boolean, timeoutMs: number): Promise<boolean> {
  const until = performance.now() + timeoutMs
  while (!holds()) {
    if (performance.now() > until) return false
    await new Promise((look) => setTimeout(look, LOOK_EVERY_MS))
  }
  return true
}

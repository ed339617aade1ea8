// The clipboard, and secrets that leave it again.
import { onLockEngaged } from '../lock/gate.ts'
import type { Host } from './host.ts'

/**
 * Serves the clipboard and remembers at most one copied secret. The timer, the lock and `clear`
 * all end in `clearSecret`.
 */
const usualMs = 60_000
const leastMs = 5_000
const mostMs = 600_000

export interface CopiedSecret {
  /** Clears it before its time; null when there is none. Never fails. */
  clear(): Promise<void> | null
}

export function serveClipboard({ bridge, clock, desktop }: Host): CopiedSecret {
  const { clipboard } = desktop
  let secret: { text: string; forget: () => void } | null = null

  async function clearSecret(): Promise<void> {
    if (!secret) return
    const { text, forget } = secret
    // Taken out before the first await, so a second call finds null and a secret copied meanwhile
    // keeps its own timer.
    secret = null
    forget()
    // What the user has copied since then stays.
    if ((await clipboard.readText()) === text) await clipboard.writeText('')
  }
  onLockEngaged(() => void clearSecret())

  bridge.serve({
    'clipboard.readText': () => clipboard.readText(),
    'clipboard.writeText': (_, text) => clipboard.writeText(text),
    'clipboard.hasText': async () => Boolean((await clipboard.readText())?.trim()),
    async 'shell.copySecret'(_, text, clearAfterMs = usualMs) {
      if (text === '') return false
      if (!(await clipboard.writeSecret(text)) && !(await clipboard.writeText(text))) return false
      // The older timer is stopped, or it would clear the new secret too early.
      secret?.forget()
      // Held between the two limits: 1,000 becomes 5,000, and 3,600,000 becomes 600,000.
      const wait = Math.min(mostMs, Math.max(leastMs, clearAfterMs))
      secret = { text, forget: clock.after(wait, () => void clearSecret()) }
      return true
    },
  })
  return { clear: () => secret && clearSecret().catch(() => console.warn('[clipboard] a secret was not cleared')) }
}

// Runs the commands about the usage statistics.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { usageCommands } from '../../bridge/commands/usage.ts'
import { setUsageConsent, setUsageEnabled } from '../../online/usage/consent.ts'

/**
 * Loads the tracker's module on first use; later calls get the same module from the import cache.
 */
const tracker = async () => (await import('../../online/usage/tracker.ts')).usageTracker()

/**
 * Consent and the switch go through a module that is loaded from the start. The preview, the new
 * number and the deletion load theirs only when asked for.
 */
export const usageHandlers: Handlers<typeof usageCommands> = {
  'usage.consent': ({ answer }) => setUsageConsent(answer),
  'usage.pingSwitched': ({ on }) => setUsageEnabled(on),
  'usage.preview': async () => ({ ok: true, value: await (await tracker()).previewJson() }),
  'usage.newNumber': async () => (await import('../../online/usage/identity.ts')).newStatsNumber(),
  'usage.delete': async () => ({ ok: await (await tracker()).requestDeletion() }),
}

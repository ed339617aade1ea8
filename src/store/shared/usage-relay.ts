// How a window without the tracker has its usage counted: through the local storage, which tells the planner window of a change.
import { attachUsageSink, USAGE_KEYS, type UsageSink } from '../../core/usage/usage.ts'
import { storedText, storeText } from '../device/device-choice.ts'

export const RELAYED_CALLS = ['count', 'stage', 'firstUse', 'error', 'view', 'pageEdit', 'perf'] as const

const hasConsent = () => storedText(USAGE_KEYS.consent) === 'yes'

export function relayUsage(): void {
  const relay =
    (name: string) =>
    (...values: unknown[]) => {
      if (!hasConsent()) return
      // Taken away at once: nothing stays behind, and the same call again is a change again.
      storeText(USAGE_KEYS.relay, JSON.stringify([name, values]))
      storeText(USAGE_KEYS.relay, null)
    }
  attachUsageSink(
    Object.fromEntries(RELAYED_CALLS.map((name) => [name, relay(name)])) as Record<keyof UsageSink, () => void>,
  )
}

const KINDS = new Map(
  Object.entries({
    ios: 'ios',
    iphone: 'ios',
    ipados: 'ipados',
    ipad: 'ipados',
    mac: 'mac',
    macos: 'mac',
    android: 'android',
    windows: 'win',
    win: 'win',
  }),
)

/** For the week's report: how many devices sync, and of which kinds. */
export function noteSyncDevices(platforms: readonly string[]): void {
  if (!hasConsent()) return
  const kinds: Record<string, number> = {}
  for (const kind of platforms.flatMap((name) => KINDS.get(name.toLowerCase()) ?? []))
    kinds[kind] = (kinds[kind] ?? 0) + 1
  storeText(USAGE_KEYS.syncDevices, JSON.stringify({ n: platforms.length, kinds }))
}

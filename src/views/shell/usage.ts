// The usage statistics of the planner window. In a build without a receiver nothing of them is loaded.
import { getBridge } from '../../bridge/current.ts'
import { attachUsageSink } from '../../core/usage/usage.ts'
import { followUsageConsent, refreshUsageGate, usageConsentStore } from '../../online/usage/consent.ts'
import { holdPromptAfterFirstRun } from '../../online/usage/quiet-first-run.ts'
import { readTutorialFlags } from '../../store/tours/tutorial-flags.ts'
import { deviceFlagsStore, loadDeviceFlags } from '../../store/tours/device-flags.ts'

export function startUsageStats(): (() => void) | undefined {
  if (getBridge().snap.active) return
  const stops = [followUsageConsent(), holdPromptAfterFirstRun()]
  let stopped = false
  async function start() {
    usageConsentStore.setState({ tourDone: await isTourDone() })
    await refreshUsageGate()
    const offered = usageConsentStore.getState().host
    if (!offered?.flag && !offered?.qa) return attachUsageSink(null)
    const { startCounting } = await import('./usage-counting.ts')
    if (!stopped) stops.push(startCounting())
  }
  start().catch((error: unknown) => console.warn('[usage] did not start', error))
  return () => {
    stopped = true
    for (const stop of stops) stop()
  }
}

/** Without the welcome's window, it is the device that knows. */
async function isTourDone(): Promise<boolean> {
  if (getBridge().tutorial) return (await readTutorialFlags()).tourDone
  await loadDeviceFlags()
  return deviceFlagsStore.getState().onboardingDone === true
}

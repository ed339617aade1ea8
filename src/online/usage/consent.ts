// The person's answer to the usage statistics, and what follows from it in this window.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { UsageHostInfo } from '../../bridge/members/usage.ts'
import { CLOSED_GATE, type UsageConsent, type UsageGate, usageGate } from '../../core/usage/gate.ts'
import { USAGE_KEYS } from '../../core/usage/usage.ts'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

interface ConsentState {
  readonly host: UsageHostInfo | null
  readonly consent: UsageConsent
  /** The daily ping is switched on; `pinged` when there is somebody to receive it. */
  readonly ping: boolean
  readonly pinged: boolean
  readonly state: UsageGate
  readonly tourDone: boolean
  /** The question waits: for the end of the first run, or for the next start. */
  readonly held: boolean
}

export const usageConsentStore = createStore<ConsentState>(() => ({
  host: null,
  consent: 'unasked',
  ping: true,
  pinged: false,
  state: CLOSED_GATE,
  tourDone: false,
  held: false,
}))
export const useUsageConsent = storeHook(usageConsentStore)
export const shouldPromptUsage = ({ state, held }: ConsentState): boolean => state.prompt && !held

const wipeListeners = new Set<() => void>()

/** For the tracker, which would write back what it holds in memory. */
export const onUsageWiped = (listener: () => void): void => void wipeListeners.add(listener)

export function wipeUsageState(): void {
  for (const key of [USAGE_KEYS.state, USAGE_KEYS.syncDevices, USAGE_KEYS.relay]) storeText(key, null)
  for (const listener of wipeListeners) listener()
}

let asked = 0

export async function refreshUsageGate(): Promise<void> {
  const turn = ++asked
  const { shell } = getBridge()
  const host = (await shell.usage?.().catch(() => null)) ?? null
  const offered = host !== null && (host.flag || host.qa)
  const daily = offered ? await shell.telemetry?.().catch(() => null) : null
  const ping = daily?.enabled === true
  // What was read may be older than a switch that was turned meanwhile.
  if (turn !== asked) return
  const stored = storedText(USAGE_KEYS.consent)
  const consent = stored === 'yes' || stored === 'no' ? stored : 'unasked'
  const today = todayKey()
  const firstDay = storedText(USAGE_KEYS.firstDay) ?? today
  if (offered) storeText(USAGE_KEYS.firstDay, firstDay)
  const { tourDone } = usageConsentStore.getState()
  const state = host ? usageGate({ ...host, ping, consent, tourDone, firstDay, today }) : CLOSED_GATE
  usageConsentStore.setState({ host, ping, pinged: ping && daily.hasReceiver, consent, state })
  if (!state.collect) forget()
}

function forget(): void {
  usageConsentStore.setState(({ state }) => ({ state: { ...state, collect: false, send: false } }))
  wipeUsageState()
  getBridge()
    .shell.usageEvents?.({ watch: false })
    .catch(() => {})
}

/** A no holds before anybody has been asked anything. */
export async function setUsageConsent(answer: 'yes' | 'no'): Promise<void> {
  storeText(USAGE_KEYS.consent, answer)
  await setUsageEnabled(answer === 'yes')
}

/** The daily ping was switched, and the statistics go with it. */
export async function setUsageEnabled(on: boolean): Promise<void> {
  if (!on) forget()
  await refreshUsageGate()
}

/** Follows the answer that another window stores, until the answer is called. */
export function followUsageConsent(): () => void {
  const onStorage = ({ key, newValue }: StorageEvent) => {
    if (key === USAGE_KEYS.consent || key === null) void setUsageEnabled(newValue === 'yes')
  }
  addEventListener('storage', onStorage)
  return () => removeEventListener('storage', onStorage)
}

// What the desktop remembers of the welcome and of its tour, and the ways into and out of the welcome's window.
import { getBridge } from '../../bridge/current.ts'
import type { TutorialFlags } from '../../bridge/records.ts'
import { onboardingDoneFlags } from '../../core/tours/touch/flags.ts'
import { deviceFlagsStore, loadDeviceFlags, setDeviceFlags } from './device-flags.ts'
import { mergeLocalRecord, readLocalRecord } from './local-record.ts'

const LOCAL_KEY = 'quillmoor:tutorialFlags'

/** After an error nothing starts by itself. */
const ALL_DONE: TutorialFlags = { onboardingDone: true, tourDone: true, returnBook: null, onboardingOpen: false }

const queryValue = (name: string) => new URLSearchParams(globalThis.location?.search).get(name)

export const tutorialsOff = (): boolean => queryValue('tutorials') === 'off'
/** The planner window was opened in the welcome's place, for the link of a plan. */
export const openedForPartnerLink = (): boolean => queryValue('plink') === '1'

export async function readTutorialFlags(): Promise<TutorialFlags> {
  const { snap, tutorial } = getBridge()
  if (snap.active) return ALL_DONE
  if (tutorial) return tutorial.flags().catch(() => ALL_DONE)
  const { onboardingDone, tourDone, returnBook } = readLocalRecord(LOCAL_KEY)
  return {
    onboardingDone: onboardingDone === true,
    tourDone: tourDone === true,
    returnBook: typeof returnBook === 'string' ? returnBook : null,
    onboardingOpen: false,
  }
}

export function writeTutorialFlags(patch: Partial<Omit<TutorialFlags, 'onboardingOpen'>>): void {
  const { snap, tutorial } = getBridge()
  if (snap.active) return
  if (tutorial) tutorial.setFlags(patch)
  else mergeLocalRecord(LOCAL_KEY, patch)
}

export function openOnboardingWindow(): void {
  const { snap, tutorial } = getBridge()
  if (snap.active) return
  if (tutorial) tutorial.openOnboarding()
  else open(`${location.pathname}?view=onboarding`, 'quillmoor-onboarding')
}

/** With `open` false the planner window stays shut, and the welcome comes back at the next start. */
export async function finishFirstRun(how: { open?: boolean } = {}): Promise<boolean> {
  const { tutorial } = getBridge()
  if (tutorial) return tutorial.finishOnboarding(how).catch(() => false)
  writeTutorialFlags({ onboardingDone: true })
  close()
  return true
}

const firstRunListeners = new Set<() => void>()
let firstRunDone = false

export function signalFirstRunDone(): void {
  firstRunDone = true
  for (const listener of Array.from(firstRunListeners)) listener()
}

/** Whoever comes after the signal is told at once. */
export function onFirstRunDone(listener: () => void): () => void {
  firstRunListeners.add(listener)
  if (firstRunDone) listener()
  return () => void firstRunListeners.delete(listener)
}

/** A planner was made (`created`) or opened from the link of a plan: neither the welcome nor a tour comes after that. */
export async function markOnboardingDone(created = false): Promise<void> {
  try {
    if (getBridge().tutorial) {
      const { onboardingDone } = await readTutorialFlags()
      if (!onboardingDone || openedForPartnerLink()) writeTutorialFlags({ onboardingDone: true, tourDone: true })
    } else {
      await loadDeviceFlags()
      const { onboardingDone, status } = deviceFlagsStore.getState()
      if (onboardingDone !== true) await setDeviceFlags(onboardingDoneFlags(status))
    }
    if (created) signalFirstRunDone()
  } catch (error) {
    console.warn('[first run] not marked as done', error)
  }
}

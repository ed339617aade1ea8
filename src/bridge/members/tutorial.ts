// The welcome window and what is remembered of the tours.
import { flag, maybe, record } from '../checks.ts'
import type { TutorialFlags } from '../records.ts'
import { all, call, closedWhileLocked, event, send, type Listen, type RulesOf } from '../rule.ts'

export interface TutorialService {
  flags(): Promise<TutorialFlags>
  /**
   * `onboardingOpen` is not among the keys: a view reads it through `flags` but cannot set it
   * here.
   */
  setFlags(flags: Partial<Pick<TutorialFlags, 'onboardingDone' | 'tourDone' | 'returnBook'>>): void
  openOnboarding(): void
  finishOnboarding(how: { open?: boolean }): Promise<boolean>
  handOver(): Promise<boolean>
  wizardSize(on: boolean): void
  /**
   * `why` can be missing, so a listener has to test for it before it reads `partner`.
   */
  onCloseRequest: Listen<[why?: { partner: true }]>
}

/**
 * The neutral answer of `flags` has `onboardingDone` and `tourDone` true: a view that gets it
 * finds neither the welcome nor the tour still to do.
 */
export const tutorialRules: RulesOf<TutorialService> = {
  flags: call(all, [], { onboardingDone: true, tourDone: true, returnBook: null, onboardingOpen: false }),
  setFlags: send(['main', 'settings', 'onboarding'], [record({ onboardingDone: maybe(flag), tourDone: maybe(flag) })]),
  openOnboarding: send(['main', 'settings'], [], closedWhileLocked),
  finishOnboarding: call(['onboarding'], [maybe(record({ open: maybe(flag) }))], false),
  handOver: call(['onboarding'], [], false),
  wizardSize: send(['onboarding'], [flag]),
  onCloseRequest: event('onboarding'),
}

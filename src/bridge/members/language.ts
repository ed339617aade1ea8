// The language of the program.
import { oneOf } from '../checks.ts'
import type { LanguageChoice, LanguageState } from '../records.ts'
import { all, call, type RulesOf } from '../rule.ts'

export interface LanguageService {
  get(): Promise<LanguageState>
  /** Shows after the next start. */
  set(choice: LanguageChoice): Promise<void>
  restart(): Promise<void>
}

/**
 * Reading is open to all callers, changing and restarting to three windows. The neutral state
 * pairs the choice `system` with `ko` shown, so `shown` cannot be worked out from `choice`.
 */
export const languageRules: RulesOf<LanguageService> = {
  get: call(all, [], { choice: 'system', shown: 'ko', system: [] }),
  set: call(['main', 'settings', 'onboarding'], [oneOf('system', 'ko', 'en')], undefined),
  restart: call(['main', 'settings', 'onboarding'], [], undefined),
}

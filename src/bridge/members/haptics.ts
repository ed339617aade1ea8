// What a device lets its owner feel. Only a phone or a tablet has it.
import { oneOf } from '../checks.ts'
import { mayBeAbsent, type RulesOf, send } from '../rule.ts'

export interface HapticsService {
  impact(style: 'light' | 'medium'): void
  selection(): void
  notification?(type: 'success' | 'warning'): void
  /** Warms the engine before a gesture. */
  prepare?(): void
}

export const hapticsRules: RulesOf<HapticsService> = {
  impact: send(['main'], [oneOf('light', 'medium')]),
  selection: send(['main']),
  notification: mayBeAbsent(send(['main'], [oneOf('success', 'warning')])),
  prepare: mayBeAbsent(send(['main'])),
}

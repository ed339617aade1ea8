// What a view that is only pictured needs.
import { send, value, type RulesOf } from '../rule.ts'

export interface SnapService {
  readonly active: boolean
  ready(): void
}

export const snapRules: RulesOf<SnapService> = {
  active: value(),
  ready: send(['snap']),
}

// The window that draws the binding rings beside the paper.
import type { RingsLayout } from '../records.ts'
import { event, type Listen, type RulesOf } from '../rule.ts'

export interface RingsService {
  onLayout: Listen<[layout: RingsLayout]>
}

export const ringsRules: RulesOf<RingsService> = {
  onLayout: event('rings'),
}

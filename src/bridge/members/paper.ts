// The edit menu of a field on the paper.
import { oneOf } from '../checks.ts'
import type { TextAlign } from '../records.ts'
import { event, send, type Listen, type RulesOf } from '../rule.ts'

export interface PaperService {
  /** The alignment of the field being written, for its edit menu; null without one. */
  editAlign(align: TextAlign | null): void
  onAlign: Listen<[align: TextAlign]>
}

export const paperRules: RulesOf<PaperService> = {
  editAlign: send(['main', 'compose'], [oneOf('l', 'c', 'r', null)]),
  onAlign: event('main', 'compose'),
}

// Links that the system hands to the program.
import { event, type Listen, type RulesOf } from '../rule.ts'

export interface AddLinksService {
  on: Listen<[link: string]>
}

export const addLinksRules: RulesOf<AddLinksService> = {
  on: event('main'),
}

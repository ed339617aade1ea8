// The planner window's requests for the study plans of partners.
import type { PartnerResponse } from '../../core/partner/api.ts'
import { text } from '../checks.ts'
import { call, event, type Listen, type RulesOf } from '../rule.ts'

export interface PartnerService {
  get(address: string): Promise<PartnerResponse>
  post(address: string, body: string): Promise<PartnerResponse>
  /** Whether this run may use the sandbox and a server of its own. */
  qa(): Promise<boolean>
  onTick: Listen<[]>
}

export const partnerRules: RulesOf<PartnerService> = {
  get: call(['main'], [text], { status: 0 }),
  post: call(['main'], [text, text], { status: 0 }),
  qa: call(['main'], [], false),
  onTick: event('main'),
}

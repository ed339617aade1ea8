// A window's requests for the plans of partners: the host makes those that the rules allow, and no others.
import type { PartnerService } from '../../bridge/members/partner.ts'
import { askPublisher } from '../../bridge/web/ask-publisher.ts'
import { mayAskPartner, NO_ANSWER, partnerRequest, partnerResponse } from '../../core/partner/api.ts'
import type { Line } from '../publisher.ts'

/** A hidden window's own timers are slowed down, so the host tells it the time this often. */
export const PARTNER_TICK_MS = 30_000

export function partnerProxy(line: Line, qa: boolean): Omit<PartnerService, 'onTick'> {
  async function ask(address: string, body?: string) {
    if (!mayAskPartner(address, body, qa)) return NO_ANSWER
    const { status, bytes, header } = await askPublisher(line, address, partnerRequest(body))
    return partnerResponse(status, bytes && new TextDecoder().decode(bytes), header('retry-after'))
  }
  return { get: (address) => ask(address), post: ask, qa: async () => qa }
}

// The planner window's way to the plans of partners.
import { PARTNER_TICK_MS, partnerProxy } from '../../services/partner/proxy.ts'
import { plainRequests } from '../../services/publisher.ts'
import type { Host } from '../services/host.ts'

export function servePartner({ bridge, clock, desktop }: Host): void {
  const proxy = partnerProxy({ request: plainRequests, clock }, !desktop.program.facts.packaged)
  let ticking = false
  bridge.serve({
    'partner.get': (_, address) => proxy.get(address),
    'partner.post': (_, address, body) => proxy.post(address, body),
    'partner.qa': proxy.qa,
    'partner.onTick'() {
      // The first subscriber starts the one timer, which then runs on. Its ticks are broadcast, so
      // a timer for each subscriber would bring every window several ticks in the same period.
      if (!ticking) clock.every(PARTNER_TICK_MS, () => bridge.broadcast('partner.onTick', []))
      ticking = true
    },
  })
}

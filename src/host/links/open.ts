// Links that leave the program. The system gets each checked address as one argument, never through a shell.
import { normaliseDayLink } from '../../core/links/links.ts'
import { describeLink, isAllowedAppLink } from '../../services/links/app-links.ts'
import type { Host } from '../services/host.ts'

export function serveLinks({ bridge, desktop, snapshots }: Host): void {
  const open = (address: string | null, given: string) => {
    if (snapshots) return
    if (address === null) return console.warn(`[links] refused ${describeLink(given)}`)
    // Nobody waits for the browser; one that does not start has told the user itself.
    desktop.outside.openAddress(address).catch(() => {})
  }
  const openAllowed = (address: string) => open(isAllowedAppLink(address) ? address : null, address)
  desktop.on('linkAsked', ({ address }) => openAllowed(address))
  bridge.serve({
    'shell.openExternal': (_, address) => openAllowed(address),
    'links.open': (_, text) => open(normaliseDayLink(text), text),
  })
}

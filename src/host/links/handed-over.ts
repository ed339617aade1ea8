// Links that the program is started or called with go to the planner window, once it listens and the app is not locked.
import { LinkQueue } from '../../services/links/handed-over.ts'
import { runWhenUnlocked } from '../lock/gate.ts'
import type { Host } from '../services/host.ts'

export interface HandedOverLinks {
  queueAddLink(link: string): void
}

export function serveHandedOverLinks({ bridge }: Host): HandedOverLinks {
  const queue = new LinkQueue()
  bridge.serve({
    'addLinks.on'({ window }) {
      window.on('closed', () => queue.deliverTo(null))
      queue.deliverTo((link) => bridge.push(window, 'addLinks.on', link))
    },
  })
  return { queueAddLink: (link) => runWhenUnlocked(() => queue.add(link)) }
}

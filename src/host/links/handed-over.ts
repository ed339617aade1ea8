// Links that the program is started or called with; they wait here until the planner window takes them.
import type { Host } from '../services/host.ts'

const mostWaiting = 5

export interface HandedOverLinks {
  queueAddLink(link: string): void
}

export function serveHandedOverLinks({ bridge, windows }: Host): HandedOverLinks {
  let waiting: string[] = []
  let listening = false

  function deliver(): void {
    const planner = windows.of('main')
    if (!planner || !listening) return
    const links = waiting
    waiting = []
    for (const link of links) bridge.push(planner, 'addLinks.on', link)
  }
  bridge.serve({
    'addLinks.on'({ window }) {
      listening = true
      window.on('closed', () => void (listening = false))
      deliver()
    },
  })
  return {
    queueAddLink(link) {
      waiting = [...waiting, link].slice(-mostWaiting)
      deliver()
    },
  }
}

// The services' line to the publisher, for the news, the partners' plans, the ping and the usage reports alike.
import { askPublisher, fetchRequests } from '../bridge/web/ask-publisher.ts'
import type { Clock } from './clock.ts'
import type { RequestFunction } from '../bridge/web/request.ts'

export interface Line {
  readonly request: RequestFunction
  readonly clock: Clock
}

/** The status of a report's receiver; nothing else of its answer is read. */
export async function postJson(line: Line, address: string, body: string): Promise<number> {
  const headers = { 'Content-Type': 'application/json', 'User-Agent': 'Quillmoor' }
  return (
    await askPublisher(line, address, { headers, body, mostBytes: 0, patienceMs: 10_000, readsBody: () => false })
  ).status
}

export const plainRequests = fetchRequests()

/** The address if it is one of a receiver on this computer, or on the one that runs an emulator. */
export function localReceiver(address: string | undefined): string | null {
  const url = webAddress(address)
  return url && ['localhost', '127.0.0.1', '[::1]', '10.0.2.2'].includes(url.hostname) ? url.href : null
}

export function webAddress(text: string | undefined): URL | null {
  try {
    const url = new URL(text?.trim() ?? '')
    return /^https?:$/.test(url.protocol) && !url.username && !url.password ? url : null
  } catch {
    return null
  }
}

// The open planner's file is on its way while the planner window still loads its code.
import type { Bridge } from '../../bridge/contract.ts'
import { handedId } from '../../bridge/port.ts'

/** What lies in the file; nobody has looked at it yet. */
interface OpenFile {
  readonly id: string | null
  readonly content: unknown
}

let ahead: Promise<OpenFile | null> | null = null

export function readPlannerAhead({ openBookFile }: Bridge['storage']): void {
  if (!openBookFile) return
  async function read(address: string) {
    const file = await fetch(address)
    return file.ok ? { id: file.headers.get(handedId), content: await file.json() } : null
  }
  // What goes wrong here goes wrong again in the real reading, which says it.
  ahead = read(openBookFile).catch(() => null)
}

/** Only once: later the file may have been written. */
export async function takeReadAhead(id: string): Promise<unknown> {
  const first = ahead
  ahead = null
  const file = await first
  return file?.id === id ? file.content : undefined
}

// The open planner's file is on its way while the planner window still loads its code.
import { hostPort } from '../../bridge/client.ts'

let ahead: Promise<{ id: string | null; content: unknown } | null> | null = null

export function readPlannerAhead(): void {
  async function read() {
    const file = await hostPort()?.takeOpenBook()
    return file ? { id: file.id, content: JSON.parse(new TextDecoder().decode(file.bytes)) } : null
  }
  // What goes wrong here goes wrong again in the real reading, which says it.
  ahead = read().catch(() => null)
}

/** Only once: later the file may have been written. */
export async function takeReadAhead(id: string): Promise<unknown> {
  const first = ahead
  ahead = null
  const file = await first
  return file?.id === id ? file.content : undefined
}

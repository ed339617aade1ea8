// The list of planners and the file of the open one are on their way while the planner window still loads its code.
import { hostPort } from '../../bridge/client.ts'
import type { Bridge } from '../../bridge/contract.ts'
import type { Shelf } from '../../store/types.ts'

let ahead: Promise<{ id: string | null; content: unknown } | null> | null = null
let shelf: Shelf | null = null

export function readPlannerAhead({ storage }: Bridge): void {
  async function read() {
    const file = await hostPort()?.takeOpenBook()
    return file ? { id: file.id, content: JSON.parse(new TextDecoder().decode(file.bytes)) } : null
  }
  // What goes wrong here goes wrong again in the real reading, which says it.
  ahead = read().catch(() => null)
  const [library, ids] = [storage.readLibrary(), storage.listBooks()]
  // Whoever takes the list hears of it.
  for (const each of [library, ids]) each.catch(() => {})
  shelf = { readLibrary: () => library, listBooks: () => ids }
}

/** Only once: later the file may have been written. */
export async function takeReadAhead(id: string): Promise<unknown> {
  const first = ahead
  ahead = null
  const file = await first
  return file?.id === id ? file.content : undefined
}

/** Only once, too. */
export function takeShelfAhead(): Shelf | undefined {
  const first = shelf
  shelf = null
  return first ?? undefined
}

// The open planner's file is asked for while the planner window still loads its code.
import type { Bridge } from '../../bridge/contract.ts'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'

type Storage = Bridge['storage']

let ahead: Promise<{ id: string; file: Awaited<ReturnType<Storage['readBook']>> } | null> | null = null

export function readPlannerAhead(storage: Storage): void {
  async function read() {
    const listed = await storage.readLibrary()
    const library = listed.status === 'ok' ? jsonOrNull(listed.text) : null
    const id = isRecord(library) && library.activeID
    return typeof id === 'string' ? { id, file: await storage.readBook(id) } : null
  }
  // What goes wrong here goes wrong again in the real reading, which says it.
  ahead = read().catch(() => null)
}

/** Only the first reading of a planner is answered by it. */
export function withReadAhead(storage: Storage): Storage {
  if (!ahead) return storage
  return {
    ...storage,
    async readBook(id) {
      const first = ahead
      ahead = null
      const known = await first
      return known?.id === id ? known.file : storage.readBook(id)
    },
  }
}

/** Once the store has loaded, the file may be written. */
export const forgetReadAhead = (): void => void (ahead = null)

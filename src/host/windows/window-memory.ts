// Keeps where the planner's window was left. It is no planner's data: a damaged file is simply written anew.
import { readFileSync } from 'node:fs'
import { isRecord } from '../../core/base/json.ts'
import { readWindowMemory, type WindowMemory } from '../../core/window/state.ts'
import { messageOf } from '../../core/base/errors.ts'
import { Queues } from '../../services/data/pending.ts'
import { atomicWriteNow } from '../data/write.ts'
import type { Host } from '../services/host.ts'

const writeAfterMs = 400

export interface WindowMemoryFile {
  get(): WindowMemory
  set(next: WindowMemory): void
  /** Writes what waits, as when the window closes. */
  flush(): void
}

export function openWindowMemory({ clock, folder, pending }: Host): WindowMemoryFile {
  const path = folder.file('windows')
  /** What later versions may have put there stays. */
  let others: Record<string, unknown> = {}
  try {
    const stored: unknown = JSON.parse(readFileSync(path, 'utf8'))
    if (isRecord(stored)) others = stored
  } catch {
    // None yet, or unreadable: the window opens as at the first start.
  }
  let memory = readWindowMemory(others)
  let stop: (() => void) | null = null
  const queue = new Queues()

  function flush(): void {
    if (!stop) return
    stop()
    stop = null
    const text = JSON.stringify({ ...others, ...memory })
    const written = queue.run(path, () => atomicWriteNow(path, text))
    void pending
      .track(written)
      .catch((error: unknown) => console.warn(`[window] its place was not kept: ${messageOf(error)}`))
  }
  return {
    get: () => memory,
    set(next) {
      memory = next
      stop?.()
      stop = clock.after(writeAfterMs, flush)
    },
    flush,
  }
}

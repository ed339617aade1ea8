// The worker for what would hold the window up. The one for records ends once it has rested for a while.
import { slicer } from '../../store/slices.ts'
import { type RecordText, type Tasks, tasks } from './tasks.ts'

/** What is less is done before a worker would have begun. Each record costs something, however short it is. */
const LEAST = { records: 10, characters: 2 ** 16 }
/** A first import asks again and again; the edits of a day are no reason to keep the library's memory. */
const REST_MS = 10_000

export const hasWorkers = typeof Worker !== 'undefined'

interface Asked {
  answer(result: unknown): void
  fail(error: Error): void
}

/** It answers in the order in which it is asked. */
export class SealingWorker {
  readonly #worker = new Worker(new URL('./sealing-worker.ts', import.meta.url), { type: 'module' })
  readonly #asked: Asked[] = []
  #hasEnded = false

  constructor() {
    this.#worker.onmessage = ({ data }) => this.#asked.shift()?.answer(data)
    this.#worker.onerror = (event) => {
      event.preventDefault()
      this.end(event.message)
    }
  }

  get isResting(): boolean {
    return this.#asked.length === 0
  }

  ask<Name extends keyof Tasks>(name: Name, ...given: Parameters<Tasks[Name]>): Promise<ReturnType<Tasks[Name]>> {
    return new Promise((answer, fail) => {
      if (this.#hasEnded) throw new Error('the worker of sync has ended')
      this.#asked.push({ answer: answer as Asked['answer'], fail })
      this.#worker.postMessage([name, ...given])
    })
  }

  end(why = 'ended'): void {
    this.#hasEnded = true
    this.#worker.terminate()
    for (const { fail } of this.#asked.splice(0)) fail(new Error(`the worker of sync: ${why}`))
  }
}

let worker: SealingWorker | null = null
let rest: ReturnType<typeof setTimeout> | undefined

function retire(own: SealingWorker): void {
  own.end()
  if (worker === own) worker = null
}

export async function inWorker<Name extends 'seal' | 'open'>(
  name: Name,
  key: Uint8Array,
  records: readonly RecordText[],
): Promise<ReturnType<Tasks[Name]>> {
  const characters = records.reduce((sum, [, text]) => sum + text.length, 0)
  const isLittle = records.length < LEAST.records && characters < LEAST.characters
  if (!hasWorkers || isLittle) return inSlices(name, key, records)
  clearTimeout(rest)
  let own: SealingWorker | null = null
  try {
    own = worker ??= new SealingWorker()
    return (await own.ask<'seal' | 'open'>(name, key, records)) as ReturnType<Tasks[Name]>
  } catch {
    // It may not start, and the system may end it when memory is short. Sync goes on without it.
    if (own) retire(own)
    return inSlices(name, key, records)
  } finally {
    if (own && worker === own && own.isResting) rest = setTimeout(retire, REST_MS, own)
  }
}

async function inSlices<Name extends 'seal' | 'open'>(
  name: Name,
  key: Uint8Array,
  records: readonly RecordText[],
): Promise<ReturnType<Tasks[Name]>> {
  const slice = slicer()
  const results: unknown[] = []
  for (const record of records) {
    results.push(...tasks[name](key, [record]))
    if (slice.isUp()) await slice.next()
  }
  return results as ReturnType<Tasks[Name]>
}

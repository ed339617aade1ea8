// The workers for what would hold the window up. Those for records end once they have rested for a while.
import { slicer } from '../../store/slices.ts'
import { exchange, type ServerAnswer, type ServerRequest } from './exchange.ts'
import type { RecordKeys } from './records.ts'
import { type RecordText, type Tasks, tasks } from './tasks.ts'

/** What is less is done before a worker would have begun. Each record costs something, however short it is. */
const LEAST = { records: 10, characters: 2 ** 16 }
/** A first import asks again and again; the edits of a day are no reason to keep the library's memory. */
const REST_MS = 10_000
/** A person types the digits of a new device meanwhile. */
const REST_BEFORE_JOIN_MS = 60_000

/** A first import and a join have enough for two. More get no more done: they and the window wait for each other's memory. */
const MOST_WORKERS = 2
/** The second joins in after so many characters. */
const CHARACTERS_EACH = 2 ** 20
/** The window stands still while it hands a message over, and while it takes the answer. */
const MESSAGE_CHARACTERS = 2 ** 17

type RecordTask = 'seal' | 'open' | 'openNew'

export const hasWorkers = typeof Worker !== 'undefined'

/** The window and whatever else runs keep a core each. */
const spareCores = () => Math.max(1, Math.min(MOST_WORKERS, navigator.hardwareConcurrency - 2))

interface Asked {
  answer(result: unknown): void
  fail(error: Error): void
}

/** It answers in the order in which it is asked. */
export class WorkerBeside {
  readonly #worker: Worker
  readonly #asked: Asked[] = []
  #hasEnded = false

  constructor(worker: Worker) {
    this.#worker = worker
    this.#worker.onmessage = ({ data }) => this.#asked.shift()?.answer(data)
    this.#worker.onerror = (event) => {
      event.preventDefault()
      this.end(event.message)
    }
  }

  get isResting(): boolean {
    return this.#asked.length === 0
  }

  ask<Name extends keyof Tasks>(
    name: Name,
    ...given: Parameters<Tasks[Name]>
  ): Promise<Awaited<ReturnType<Tasks[Name]>>> {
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

export const sealingWorker = () =>
  new WorkerBeside(new Worker(new URL('./sealing-worker.ts', import.meta.url), { type: 'module' }))
const exchangeWorker = () =>
  new WorkerBeside(new Worker(new URL('./exchange-worker.ts', import.meta.url), { type: 'module' }))

let workers: readonly WorkerBeside[] = []
/** Its answers would wait for what is being sealed. */
let courier: WorkerBeside | null = null
/** Since the workers last rested. */
let charactersDone = 0
let rest: ReturnType<typeof setTimeout> | undefined

function retire(...gone: readonly WorkerBeside[]): void {
  for (const own of gone) own.end()
  workers = workers.filter((own) => !gone.includes(own))
  if (courier && gone.includes(courier)) courier = null
}

function restLater(restMs = REST_MS): void {
  clearTimeout(rest)
  rest = setTimeout(() => {
    const all = [...workers, ...(courier ? [courier] : [])]
    if (!all.every((own) => own.isResting)) return
    retire(...all)
    charactersDone = 0
  }, restMs)
}

/** A first import or a join is about to begin: what it needs loads while the server, or a person, is asked. */
export function wakeWorkers({ beforeJoin = false } = {}): void {
  if (!hasWorkers) return
  try {
    courier ??= exchangeWorker()
    while (workers.length < spareCores()) workers = [...workers, sealingWorker()]
    if (beforeJoin) for (const own of workers) own.ask('practise').catch(() => {})
  } catch {
    // Whoever needs one tries again, and does without it.
  }
  restLater(beforeJoin ? REST_BEFORE_JOIN_MS : REST_MS)
}

const charactersOf = (records: readonly RecordText[]) => records.reduce((sum, [, text]) => sum + text.length, 0)

export async function inWorker<Name extends RecordTask>(
  name: Name,
  keys: RecordKeys,
  records: readonly RecordText[],
): Promise<ReturnType<Tasks[Name]>> {
  const characters = charactersOf(records)
  const isLittle = records.length < LEAST.records && characters < LEAST.characters
  if (!hasWorkers || isLittle) return inSlices(name, keys, records)
  clearTimeout(rest)
  const count = Math.max(workers.length, Math.min(spareCores(), 1 + Math.floor(charactersDone / CHARACTERS_EACH)))
  charactersDone += characters
  const slice = slicer()
  const asked: Promise<ReturnType<Tasks[Name]>>[] = []
  try {
    const messages = Math.max(count, Math.ceil(characters / MESSAGE_CHARACTERS))
    for (const [at, share] of shares(records, messages, characters).entries()) {
      asked.push(inOneWorker(at % count, name, keys, share))
      // It is passed on when its turn comes.
      asked.at(-1)!.catch(() => {})
      if (slice.isUp()) await slice.next()
    }
    return (await Promise.all(asked)).flat() as ReturnType<Tasks[Name]>
  } finally {
    restLater()
  }
}

/** In their order, about as many characters in each. */
function shares(records: readonly RecordText[], count: number, characters: number): RecordText[][] {
  const result: RecordText[][] = [[]]
  let before = 0
  for (const record of records) {
    if (before >= (result.length * characters) / count) result.push([])
    result.at(-1)!.push(record)
    before += record[1].length
  }
  return result
}

async function inOneWorker<Name extends RecordTask>(
  at: number,
  name: Name,
  keys: RecordKeys,
  records: readonly RecordText[],
): Promise<ReturnType<Tasks[Name]>> {
  let own = workers[at]
  try {
    if (!own) workers = [...workers, (own = sealingWorker())]
    return (await own.ask<RecordTask>(name, keys, records)) as ReturnType<Tasks[Name]>
  } catch {
    // It may not start, and the system may end it when memory is short. Sync goes on without it.
    if (own) retire(own)
    return inSlices(name, keys, records)
  }
}

/** For a long request or answer: on a busy machine the window would stand still for up to a second. */
export async function exchangeBeside(request: ServerRequest): Promise<ServerAnswer> {
  if (!hasWorkers) return exchange(request)
  clearTimeout(rest)
  const answer = await askCourier(request).finally(restLater)
  if ('fault' in answer) throw new Error(answer.fault)
  return answer
}

async function askCourier(request: ServerRequest): Promise<Awaited<ReturnType<Tasks['exchange']>>> {
  let own = courier
  try {
    own ??= courier = exchangeWorker()
    return await own.ask('exchange', request)
  } catch {
    // The server may have had it already: then it answers with the version that it holds.
    if (own) retire(own)
    return exchange(request)
  }
}

async function inSlices<Name extends RecordTask>(
  name: Name,
  keys: RecordKeys,
  records: readonly RecordText[],
): Promise<ReturnType<Tasks[Name]>> {
  const slice = slicer()
  const results: unknown[] = []
  for (const record of records) {
    results.push(...tasks[name](keys, [record]))
    if (slice.isUp()) await slice.next()
  }
  return results as ReturnType<Tasks[Name]>
}

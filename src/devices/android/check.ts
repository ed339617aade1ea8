// Tests whether a text is a whole file of its kind. A long one goes to a worker slice by slice, so that typing goes on.
import { findFault, type TextCheck } from '../../services/data/faults.ts'
import { Queues } from '../../services/data/pending.ts'
import { slicer } from '../../store/slices.ts'
import type { CheckMessage } from './check-worker.ts'
import { lengthOf, slicesOf } from './files.ts'

/** Is checked sooner than a worker starts. */
const SMALL_LENGTH = 128 * 1024

/** Its memory is given back when nothing was saved for so long. */
const REST_MS = 30_000

const turns = new Queues()
let worker: Worker | null = null
let rest: ReturnType<typeof setTimeout> | undefined

export const checkText: TextCheck = async (kind, text, book) => {
  if (lengthOf(text) <= SMALL_LENGTH) return findFault(kind, text, book)
  // A worker that cannot run must not keep a planner from being saved.
  return turns.run('worker', () => askWorker(kind, text, book)).catch(() => findFault(kind, text, book))
}

const askWorker: TextCheck = async (kind, whole, book) => {
  clearTimeout(rest)
  const own = (worker ??= new Worker(new URL('./check-worker.ts', import.meta.url), { type: 'module' }))
  const answer = new Promise<string | null>((told, failed) => {
    own.onmessage = ({ data }: MessageEvent<string | null>) => told(data)
    own.onerror = (event) => {
      event.preventDefault()
      retire()
      failed(new Error('the check was broken off'))
    }
  })
  const hand = async () => {
    const slice = slicer()
    for (const { text, last } of slicesOf(whole)) {
      await slice.next()
      own.postMessage({ text, ...(last && { end: { kind, book } }) } satisfies CheckMessage)
    }
  }
  const [fault] = await Promise.all([answer, hand()])
  rest = setTimeout(retire, REST_MS)
  return fault
}

function retire(): void {
  worker?.terminate()
  worker = null
}

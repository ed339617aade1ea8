// Tests whether a text is a whole file of its kind. Large texts are tested in a worker, because the host's loop also moves
// the windows.
import { existsSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Worker } from 'node:worker_threads'
import { wholeText } from '../../bridge/records.ts'
import { type FileKind, findFault, type TextCheck } from '../../services/data/faults.ts'

const smallText = 256 * 1024
const restMs = 30_000

interface Job {
  answer(fault: string | null): void
  fail(error: Error): void
}

export const checkText: TextCheck = async (kind, given, book) => {
  const text = wholeText(given)
  const own = text.length < smallText ? null : theWorker()
  if (!own) return findFault(kind, text, book)
  return new Promise<string | null>((answer, fail) =>
    own.ask({ answer, fail }, [kind, new TextEncoder().encode(text), book]),
  )
}

/** A large text is about to be written: the worker starts while it is made. */
export const expectLargeText = (): void => void theWorker()?.restLater()

/** Beside the built program lies the worker; run from its sources, the program has none. */
function theWorker(): CheckWorker | null {
  const script = join(dirname(fileURLToPath(import.meta.url)), 'check-worker.mjs')
  return (worker ??= existsSync(script) ? startWorker(script) : null)
}

let worker: CheckWorker | null = null

/** The text goes over as bytes: a long string would be copied for the worker, which holds the host up for several times as long. */
export type Question = readonly [kind: FileKind, text: Uint8Array<ArrayBuffer>, book: string | undefined]

interface CheckWorker {
  ask(job: Job, question: Question): void
  /** Ends it when nothing is asked for a while. */
  restLater(): void
}

function startWorker(script: string): CheckWorker {
  const thread = new Worker(script)
  const jobs: Job[] = []
  let rest: NodeJS.Timeout | undefined
  const self: CheckWorker = {
    ask(job, question) {
      clearTimeout(rest)
      // Only while it works does it keep the program from ending.
      thread.ref()
      jobs.push(job)
      thread.postMessage(question, [question[1].buffer])
    },
    restLater() {
      if (jobs.length > 0) return
      clearTimeout(rest)
      thread.unref()
      rest = setTimeout(() => {
        retire()
        void thread.terminate()
      }, restMs).unref()
    },
  }
  const retire = () => {
    if (worker === self) worker = null
  }
  const breakOff = (error: Error) => {
    retire()
    for (const job of jobs.splice(0)) job.fail(error)
  }
  thread.on('message', (fault: string | null) => {
    jobs.shift()?.answer(fault)
    self.restLater()
  })
  thread.on('error', breakOff)
  thread.on('exit', () => breakOff(new Error('the check of a file was broken off')))
  return self
}

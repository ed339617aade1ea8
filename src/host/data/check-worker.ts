// The worker of check.ts.
import { parentPort } from 'node:worker_threads'
import { findFault } from '../../services/data/faults.ts'
import type { Question } from './check.ts'

/**
 * With `ignoreBOM` a leading byte order mark stays in the text.
 */
const decoder = new TextDecoder('utf-8', { ignoreBOM: true })

// `check.ts` pairs answers with questions by their order alone.
parentPort?.on('message', ([kind, text, book]: Question) =>
  parentPort?.postMessage(findFault(kind, decoder.decode(text), book)),
)

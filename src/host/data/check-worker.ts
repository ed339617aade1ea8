// The worker of check.ts.
import { parentPort } from 'node:worker_threads'
import { type FileKind, findFault } from '../../services/data/faults.ts'

parentPort?.on('message', ([kind, text, book]: [FileKind, string, string | undefined]) =>
  parentPort?.postMessage(findFault(kind, text, book)),
)

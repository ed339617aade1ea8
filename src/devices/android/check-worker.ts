// The worker of check.ts.
import { type FileKind, findFault } from '../../services/data/faults.ts'

export interface CheckMessage {
  readonly text: string
  /** Comes with the last slice. */
  readonly end?: { readonly kind: FileKind; readonly book?: string }
}

const slices: string[] = []

addEventListener('message', ({ data: { text, end } }: MessageEvent<CheckMessage>) => {
  slices.push(text)
  if (end) postMessage(findFault(end.kind, slices.splice(0).join(''), end.book))
})

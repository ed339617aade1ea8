// What a worker does for the window, and the window itself where it has none.
import { messageOf } from '../../core/base/errors.ts'
import { exchange, type ServerAnswer, type ServerRequest } from './exchange.ts'
import { openText, sealBody } from './records.ts'
import { stretchNow } from './sealing.ts'

/** A record's id, with its body as JSON or with its sealed text. */
export type RecordText = readonly [rid: string, text: string]

export const tasks = {
  stretch: stretchNow,
  seal: (key: Uint8Array, bodies: readonly RecordText[]): string[] =>
    bodies.map(([rid, text]) => sealBody(key, rid, JSON.parse(text))),
  /** The bodies as JSON, or why one does not open. */
  open: (key: Uint8Array, sealed: readonly RecordText[]): (string | { readonly fault: string })[] =>
    sealed.map(([rid, text]) => {
      try {
        return openText(key, rid, text)
      } catch (error) {
        return { fault: messageOf(error) }
      }
    }),
  /** The answer, or why none came. */
  exchange: (request: ServerRequest): Promise<ServerAnswer | { readonly fault: string }> =>
    exchange(request).catch((error: unknown) => ({ fault: messageOf(error) })),
}

export type Tasks = typeof tasks

// What a worker does for the window, and the window itself where it has none.
import { messageOf } from '../../core/base/errors.ts'
import { canonicalJson } from '../../core/base/json.ts'
import { answerOrFault } from './exchange.ts'
import { packBeside, unpackBeside } from './packing.ts'
import { openPacked, openText, sealBody, sealPacked, utf8Of } from './records.ts'
import { stretchNow } from './sealing.ts'

/** A record's id, with its body as JSON or with its sealed text. */
export type RecordText = readonly [rid: string, text: string]

/** The body as JSON, or why it does not open. */
export type Opened = string | { readonly fault: string }

const faultOf = (error: unknown) => ({ fault: messageOf(error) })

export const tasks = {
  stretch: stretchNow,
  seal: (key: Uint8Array, bodies: readonly RecordText[]): string[] =>
    bodies.map(([rid, text]) => sealBody(key, rid, JSON.parse(text))),
  open: (key: Uint8Array, sealed: readonly RecordText[]): Opened[] =>
    sealed.map(([rid, text]) => {
      try {
        return openText(key, rid, text)
      } catch (error) {
        return faultOf(error)
      }
    }),
  exchange: answerOrFault,
}

export type Tasks = typeof tasks

/** The same in a worker, which may wait for the browser to pack and unpack. */
export const workerTasks = {
  ...tasks,
  async seal(key: Uint8Array, bodies: readonly RecordText[]): Promise<string[]> {
    const texts: string[] = []
    for (const [rid, text] of bodies) {
      const packed = await packBeside(canonicalJson(JSON.parse(text)))
      texts.push(sealPacked(key, rid, packed))
    }
    return texts
  },
  async open(key: Uint8Array, sealed: readonly RecordText[]): Promise<Opened[]> {
    const openOne = async ([rid, text]: RecordText) => utf8Of(await unpackBeside(openPacked(key, rid, text)))
    const bodies: Opened[] = []
    for (const record of sealed) bodies.push(await openOne(record).catch(faultOf))
    return bodies
  },
}

// What a worker does for the window, and the window itself where it has none.
import { messageOf } from '../../core/base/errors.ts'
import { canonicalJson } from '../../core/base/json.ts'
import { answerOrFault } from './exchange.ts'
import { type TextsOfRecord, textsOfRecord } from './new-records.ts'
import { packBeside } from './packing.ts'
import { practise } from './practising.ts'
import { openText, readBody, type RecordKeys, ridOf, sealBody, sealPacked } from './records.ts'
import { stretchNow } from './sealing.ts'

/** A record's id, with its body as JSON or with its sealed text. */
export type RecordText = readonly [rid: string, text: string]

export const tasks = {
  stretch: stretchNow,
  seal: ({ bodies: key }: RecordKeys, bodies: readonly RecordText[]): string[] =>
    bodies.map(([rid, text]) => sealBody(key, rid, JSON.parse(text))),
  /** The bodies as JSON, or why one does not open. None has another id. */
  open: ({ bodies: key, ids }: RecordKeys, sealed: readonly RecordText[]): (string | { readonly fault: string })[] =>
    sealed.map(([rid, text]) => {
      try {
        const opened = openText(key, rid, text)
        return hasOtherId(ids, rid, opened) ? { fault: 'the record has another id' } : opened
      } catch (error) {
        return { fault: messageOf(error) }
      }
    }),
  /** For a device that has none of them yet. */
  openNew: (keys: RecordKeys, sealed: readonly RecordText[]): (string | TextsOfRecord | { readonly fault: string })[] =>
    sealed.map((record) => openNew(keys, record) ?? tasks.open(keys, [record])[0]!),
  /** What a worker does for the first time takes many times as long as later. */
  practise: (): void => practise(openNew),
  exchange: answerOrFault,
}

export type Tasks = typeof tasks

function openNew({ bodies: key, ids }: RecordKeys, [rid, text]: RecordText): TextsOfRecord | null {
  try {
    const texts = textsOfRecord(openText(key, rid, text))
    return texts && ridOf(ids, texts.k) === rid ? texts : null
  } catch {
    return null
  }
}

function hasOtherId(ids: Uint8Array, rid: string, text: string): boolean {
  try {
    return ridOf(ids, readBody(text).k) !== rid
  } catch {
    // Whoever reads it finds out why it is none.
    return false
  }
}

/** The same in a worker, which may wait for the browser to pack. */
export const workerTasks = {
  ...tasks,
  async seal({ bodies: key }: RecordKeys, bodies: readonly RecordText[]): Promise<string[]> {
    const texts: string[] = []
    for (const [rid, text] of bodies) {
      const packed = await packBeside(canonicalJson(JSON.parse(text)))
      texts.push(sealPacked(key, rid, packed))
    }
    return texts
  },
}

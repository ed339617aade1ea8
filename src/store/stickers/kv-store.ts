// Texts by their keys, in a database that all windows share. Where that fails they last as long as the window.
import { openObjectStore } from '../../bridge/object-store.ts'

export interface KvStore {
  get(key: string): Promise<string | null>
  set(key: string, text: string): Promise<void>
}

export function stickerKvStore(inStore = openObjectStore('quillmoor-stickers', 'kv')): KvStore {
  /** Only what could not be written, and so is newer than what the database has. */
  const unwritten = new Map<string, string>()
  return {
    async get(key) {
      const text: unknown =
        unwritten.get(key) ?? (await inStore('readonly', (texts) => texts.get(key)).catch(() => null))
      return typeof text === 'string' ? text : null
    },
    async set(key, text) {
      await inStore('readwrite', (texts) => texts.put(text, key)).then(
        () => unwritten.delete(key),
        () => unwritten.set(key, text),
      )
    },
  }
}

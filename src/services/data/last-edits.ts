// The last edits of the open planner, beside its file. That of ten years takes a slow computer longer than a person pauses; they are a few
// records, and on the disk at once. Should the program end before the file has them, whoever reads that
// next finds them in it.
import { messageOf } from '../../core/base/errors.ts'
import { isRecord, jsonOrNull } from '../../core/base/json.ts'
import { withBookEdits } from '../../core/records/book-edits.ts'
import { findFile, textOrNull } from './files.ts'
import { bookPath, dataFiles } from './names.ts'
import type { Reading } from './read.ts'

export interface KeptEdits {
  readonly id: string
  readonly text: string
}

const path = dataFiles.lastEdits

/** They go with the planner's file as it is now, and with no other. */
export async function writeEdits({ files }: Reading, { id, text }: KeptEdits): Promise<void> {
  const book = bookPath(id)
  const base = await files.stat(await findFile(files, book))
  if (base) await files.writeAtomic(path, JSON.stringify({ book, size: base.size, mtime: base.mtime, edits: text }))
}

/** Into that planner's file, which lies at `found`. Nothing may write it meanwhile. */
export async function putEditsIn({ files, check, locked }: Reading, book: string, found: string): Promise<void> {
  const kept = jsonOrNull(await textOrNull(files, path))
  if (!isRecord(kept) || kept.book !== book) return
  try {
    const base = await files.stat(found)
    if (base?.size === kept.size && base?.mtime === kept.mtime) {
      const text = withBookEdits((await textOrNull(files, found)) ?? '', String(kept.edits))
      const fault = await check('book', text)
      if (fault !== null) throw new Error(fault)
      await files.writeAtomic(found, text)
      locked.know(found, await files.stat(found))
    }
    await files.remove(path)
  } catch (error) {
    console.warn(`[storage] the last edits were not put in: ${messageOf(error)}`)
  }
}

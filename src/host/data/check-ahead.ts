// The open planner's file is tested while the browser comes up: with ten years in it, its window would wait for that.
import { parseLibraryText } from '../../core/records/library.ts'
import type { TextCheck } from '../../services/data/faults.ts'
import { bookPath, dataFiles } from '../../services/data/names.ts'
import type { DiskFiles } from './disk-files.ts'

/** It only looks. The file is read again when it is asked for, and the verdict counts if it still holds the same text. */
export function checkAhead(files: DiskFiles, check: TextCheck): TextCheck {
  async function checkOpenPlanner() {
    const library = await files.readText(dataFiles.library)
    const id = library.status === 'ok' && parseLibraryText(library.text).activeID
    const book = id ? await files.readAhead(bookPath(id)) : null
    return book?.status === 'ok' ? { text: book.text, fault: await check('book', book.text) } : null
  }
  // Whatever goes wrong here goes wrong again in the real reading, which says it.
  let ahead: Promise<{ text: string; fault: string | null } | null> | null = checkOpenPlanner().catch(() => null)
  return async (kind, text, book) => {
    if (kind !== 'book') return check(kind, text, book)
    const known = await ahead
    ahead = null
    return known?.text === text ? known.fault : check(kind, text, book)
  }
}

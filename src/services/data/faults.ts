// What makes a text no file of its kind.
import { type TextInPieces, wholeText } from '../../bridge/records.ts'
import { deepJson } from '../../core/base/deep-json.ts'
import { messageOf } from '../../core/base/errors.ts'
import { isRecord } from '../../core/base/json.ts'
import { parseLibraryText } from '../../core/records/library.ts'
import { parseBookText } from '../../core/records/planner.ts'

export type FileKind = 'library' | 'book' | 'shared' | 'journal' | 'json'

/** `findFault`, run wherever a host can do so without holding up its windows. */
export type TextCheck = (kind: FileKind, text: string | TextInPieces, book?: string) => Promise<string | null>

const readers: Record<FileKind, (text: string, book?: string) => unknown> = {
  library: parseLibraryText,
  book: parseBookText,
  shared: parseSharedSettings,
  journal(text, book) {
    let journal: unknown
    try {
      journal = JSON.parse(text)
    } catch {
      throw new Error('undo record is not JSON')
    }
    const sound =
      isRecord(journal) &&
      journal.v === 1 &&
      typeof journal.book === 'string' &&
      journal.book.toUpperCase() === book?.toUpperCase() &&
      Array.isArray(journal.entries)
    if (!sound) throw new Error('not an undo record of this planner')
  },
  json: (text) => JSON.parse(text),
}

/** Null when the text is sound. A journal has to belong to the planner given. */
export function findFault(kind: FileKind, text: string | TextInPieces, book?: string): string | null {
  try {
    readers[kind](wholeText(text), book)
    return null
  } catch (error) {
    // The parser quotes what stands around the fault, and no log may hold what somebody wrote.
    return messageOf(error).replace(/(?:Unexpected token .*|".*") is not valid JSON/s, 'Unexpected token in JSON')
  }
}

export function parseSharedSettings(text: string): Record<string, unknown> {
  const settings: unknown = JSON.parse(text)
  if (!isRecord(settings)) throw new Error('shared settings: not an object')
  return settings
}

/** The pen sets among the shared settings as a text of their own; null when there are none. */
export function penSetsOnly(text: string): string | null {
  try {
    const sets = Object.entries(parseSharedSettings(text)).filter(([key]) => key.startsWith('penset.'))
    return sets.length > 0 ? deepJson(Object.fromEntries(sets)) : null
  } catch {
    return null
  }
}

// The content of the library file: the planners on the shelf and which of them is open.

import { canonicalJson, type PlainRecord } from '../base/json.ts'
import type { Draft } from '../base/produce.ts'
import { pick, readTime } from './day.ts'
import { isText, parseFile, readFlag, readId, readList, readRecord, readText, readWhole, tidyId } from './reading.ts'
import type { BookEntry, Library } from './types.ts'

export function emptyLibrary(): Draft<Library> {
  return { books: [], sampleSeeded: false }
}

/**
 * An `activeID` that is empty or not a text is left out instead of failing the file. Whether it
 * names one of the books is not checked here.
 */
export function parseLibraryText(text: string): Library {
  return parseFile(text, (record) => ({
    books: readList(record, 'books', decodeBookEntry),
    ...(isText(record.activeID) && record.activeID ? { activeID: tidyId(record.activeID) } : {}),
    sampleSeeded: readFlag(record, 'sampleSeeded'),
  }))
}

export function decodeBookEntry(value: unknown): BookEntry {
  const record = readRecord(value)
  const start = readTime(record, 'start')
  // A missing `created` takes the value of `start`; one that is present but not a date text
  // throws, as a missing `start` does.
  const entry: Draft<BookEntry> = {
    id: readId(record),
    name: readText(record, 'name'),
    start,
    created: record.created === undefined ? start : readTime(record, 'created'),
    cover: readWhole(record, 'cover'),
  }
  if (isText(record.end)) entry.end = record.end
  // `sampleKind` is kept only beside an `isSample` that is exactly `true`, so
  // `{"isSample":1,"sampleKind":"diary"}` loses both.
  if (record.isSample === true) {
    entry.isSample = true
    if (isText(record.sampleKind)) entry.sampleKind = record.sampleKind
  }
  return entry
}

/**
 * Whatever is not named here is dropped on writing. A new field needs its place here as well as in
 * `decodeBookEntry`, or it is lost at the next save.
 */
const entryFields = ['id', 'name', 'start', 'end', 'created', 'cover', 'isSample', 'sampleKind']

export const encodeBookEntry = (entry: BookEntry): PlainRecord => pick(entry, entryFields)

export function encodeLibrary(library: Library): PlainRecord {
  return {
    ...pick(library, ['activeID', 'sampleSeeded']),
    books: library.books.map(encodeBookEntry),
  }
}

export function libraryToText(library: Library): string {
  return canonicalJson(encodeLibrary(library))
}

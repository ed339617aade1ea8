import type { BookEntry } from '../records/types.ts'

/** One planner that is no sample always stays. */
export const mayDelete = (books: readonly BookEntry[], id: string): boolean =>
  books.some((book) => !book.isSample && book.id.toUpperCase() !== id.toUpperCase())

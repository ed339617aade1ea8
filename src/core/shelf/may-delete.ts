import type { BookEntry } from '../records/types.ts'

/** One planner that is no sample and can be read always stays. `damaged` has the ids of those that cannot: their files stay anyway. */
export function mayDelete(
  books: readonly BookEntry[],
  id: string,
  damaged: Readonly<Record<string, unknown>>,
): boolean {
  const others = books.filter((book) => book.id.toUpperCase() !== id.toUpperCase())
  if (isDamagedIn(damaged, id)) return others.length > 0
  return others.some((book) => !book.isSample && !isDamagedIn(damaged, book.id))
}

export const isDamagedIn = (damaged: Readonly<Record<string, unknown>>, id: string): boolean =>
  Object.keys(damaged).some((each) => each.toUpperCase() === id.toUpperCase())

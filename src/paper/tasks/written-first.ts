import type { ReactElement } from 'react'

/**
 * The task that is being written as the first of its day's elements; on paper each has its place whatever their order is. React
 * never moves the first one, and a field that is moved loses the syllable that is being composed in it.
 */
export function writtenFirst(
  rows: readonly (ReactElement | null)[],
  written: string | null,
): readonly (ReactElement | null)[] {
  const own = rows.find((row) => row?.key === written)
  return own ? [own, ...rows.filter((row) => row !== own)] : rows
}

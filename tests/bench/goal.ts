// Whether the figures of a row reach its goal.
import type { Goal } from './bench.ts'

/** The figures are those of 1, 3 and 10 years, or a single one. A figure that is no number reaches nothing. */
export function holds({ most, mostAtTenYears = most, growth }: Goal, figures: readonly number[]): boolean {
  return figures.every((figure, size) => {
    const limit = (size === 2 ? mostAtTenYears : most) ?? Infinity
    return figure <= limit && (growth === undefined || size === 0 || figure <= growth * figures[0]!)
  })
}

export function goalText({ most, mostAtTenYears, growth }: Goal): string {
  return [
    most !== undefined && `≤ ${most}`,
    mostAtTenYears !== undefined && `10 y ≤ ${mostAtTenYears}`,
    growth !== undefined && `≤ ${growth} × 1 y`,
  ]
    .filter(Boolean)
    .join(', ')
}

// What a measurement is. A folder adds its own as `NAME.bench.ts` with a list of them as its default export.
import type { FullPlanner } from './full-planner.ts'

export interface Bench {
  /** What the user waits for, such as "open a planner". */
  readonly name: string
  /** "×" compares with a plain piece of work done in the same run. */
  readonly unit?: 'ms' | 'MB' | '×' | 'components'
  /** The figure has nothing to do with the planner: it is taken once. */
  readonly anyPlanner?: true
  /** How often it is measured; the median counts. */
  readonly runs?: number
  /** Gives one figure. What only prepares stays outside of `timed`. */
  measure(planner: FullPlanner): number | Promise<number>
}

/** How many milliseconds the work takes. */
export async function timed(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

// What a measurement is. A subject adds its own as `NAME.bench.ts` with a list of them as its default export; what they run in a
// page lies beside it as `NAME.bench-page.ts`.
import type { FullPlanner } from './full-planner.ts'

/** Everything that a goal names has to hold. */
export interface Goal {
  /** The highest figure that holds, in the row's unit. */
  readonly most?: number
  /** In place of `most` for the planner of ten years. */
  readonly mostAtTenYears?: number
  /** The most that three and ten years may cost, as a multiple of one year. */
  readonly growth?: number
}

export interface Bench {
  /** What the user waits for, such as "open a planner". */
  readonly name: string
  /** "×" compares with a plain piece of work done in the same run. What is counted is the same each time, so it is taken once. */
  readonly unit?: 'ms' | 'MB' | 'KB' | '×' | 'components' | 'count'
  /** A row without one is there to compare others with. */
  readonly goal?: Goal
  /** The figure has nothing to do with the planner: it is taken for one size only. */
  readonly anyPlanner?: true
  /** How often it is measured; the median counts. Give 1 to a row that takes a median by itself. */
  readonly runs?: number
  /** Gives one figure. What only prepares stays outside of `timed`. A row that misses is taken again, with the next number. */
  measure(planner: FullPlanner, take: number): number | Promise<number>
}

/** For rows that all take their figures from one walk through the program. */
export function figuresOf<Figures extends Readonly<Record<string, number>>>(
  walk: (planner: FullPlanner) => Promise<Figures>,
) {
  const walks = new Map<string, Promise<Figures>>()
  return (name: keyof Figures) => ({
    runs: 1,
    async measure(planner: FullPlanner, take: number) {
      const walked = `${planner.years} years, ${take}`
      if (!walks.has(walked)) walks.set(walked, walk(planner))
      return (await walks.get(walked)!)[name]!
    },
  })
}

/** How many milliseconds the work takes. */
export async function timed(work: () => unknown): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

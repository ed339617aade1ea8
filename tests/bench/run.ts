// Runs the measurements, prints their medians side by side and says which goals hold.
import type { Bench } from './bench.ts'
import { type FullPlanner, fullPlanner } from './full-planner.ts'
import { goalText, holds } from './goal.ts'
import { closePages } from './page.ts'

const sizes = [1, 3, 10]
const files = import.meta.glob<readonly Bench[]>(['../../src/**/*.bench.ts', './*.bench.ts'], {
  eager: true,
  import: 'default',
})

/** A row that takes this long starts a program or a page of its own each time: a first run would warm nothing for the next. */
const STARTS_ANEW_MS = 500

const subjectOf = (file: string) => /([^/]+)\.bench\.ts$/.exec(file)![1]!

/** A word names a subject by its file or one of its folders; any other word chooses the rows whose names hold it. */
function choose(wanted: readonly string[]): Bench[] {
  const names = (file: string, word: string) => subjectOf(file) === word || file.includes(`/${word}/`)
  const words = wanted.filter((word) => !Object.keys(files).some((file) => names(file, word)))
  return Object.entries(files).flatMap(([file, rows]) =>
    wanted.length === 0 || wanted.some((word) => names(file, word))
      ? rows
      : rows.filter(({ name }) => words.some((word) => name.includes(word))),
  )
}

export async function runBenches(wanted: readonly string[]): Promise<void> {
  const chosen = choose(wanted)
  if (chosen.length === 0)
    throw new Error(`There is no such measurement. The subjects are: ${Object.keys(files).map(subjectOf).join(', ')}`)
  const planners = sizes.map(fullPlanner)
  const width = Math.max(...chosen.map(({ name }) => name.length))
  const print = (name: string, figures: readonly string[], ratio: string, verdict: string) => {
    const columns = sizes.map((_, size) => (figures[size] ?? '').padStart(16))
    console.log(`${name.padEnd(width)}${columns.join('')}${ratio.padStart(12)}  ${verdict}`.trimEnd())
  }
  const head = planners.map(({ years, text }) => `${years} y, ${(text.length / 1e6).toFixed(1)} MB`)
  print('full planner of', head, '10 y : 1 y', 'goal')
  const count = { holds: 0, misses: 0 }
  for (const bench of chosen) {
    const { name, unit = 'ms', anyPlanner, goal } = bench
    const takeAll = async (take: number) => {
      const all: number[] = []
      for (const planner of anyPlanner ? planners.slice(0, 1) : planners)
        all.push(await measured(bench, planner, take).catch((error: unknown) => (console.error(name, error), NaN)))
      return all
    }
    const first = await takeAll(0)
    // One page or start may be slow by chance.
    const isMissed = goal && !isCounted(bench) && !holds(goal, first)
    const takes = isMissed ? [first, await takeAll(1), await takeAll(2)] : [first]
    const medians = first.map((_, size) => medianOf(takes.map((take) => take[size]!)))
    const figures = medians.map(
      (value) => `${value >= 100 || value % 1 === 0 ? Math.round(value) : value.toPrecision(3)} ${unit}`,
    )
    const ratio = anyPlanner || !medians[0] ? '' : (medians.at(-1)! / medians[0]).toFixed(1)
    const verdict = goal && (holds(goal, medians) ? 'holds' : 'misses')
    if (verdict) count[verdict]++
    print(name, figures, ratio, goal ? `${verdict} ${goalText(goal)}` : '')
  }
  await closePages()
  console.log(`${count.holds} hold, ${count.misses} miss`)
}

const isCounted = ({ unit }: Bench) => unit === 'components' || unit === 'count'
const medianOf = (figures: readonly number[]) => figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)]!

async function measured(bench: Bench, planner: FullPlanner, take: number): Promise<number> {
  const { runs = 7 } = bench
  const start = performance.now()
  const first = await bench.measure(planner, take)
  if (runs === 1 || isCounted(bench)) return first
  // In this process the first run also compiles and fills caches.
  const figures = performance.now() - start > STARTS_ANEW_MS ? [first] : []
  while (figures.length < runs) figures.push(await bench.measure(planner, take))
  return medianOf(figures)
}

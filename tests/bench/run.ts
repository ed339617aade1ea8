// Runs the measurements and prints their medians side by side.
import type { Bench } from './bench.ts'
import { fullPlanner } from './full-planner.ts'

const sizes = [1, 3, 10]
const files = import.meta.glob<readonly Bench[]>(['../../src/**/*.bench.ts', './*.bench.ts'], {
  eager: true,
  import: 'default',
})

/** Takes words; only measurements whose names hold one of them are run. */
export async function runBenches(wanted: readonly string[]): Promise<void> {
  const all = Object.values(files).flat()
  const chosen = all.filter(({ name }) => wanted.length === 0 || wanted.some((word) => name.includes(word)))
  if (chosen.length === 0)
    throw new Error(`There is no such measurement. There are: ${all.map(({ name }) => name).join(', ')}`)
  const planners = sizes.map(fullPlanner)
  const width = Math.max(...chosen.map(({ name }) => name.length))
  const head = planners.map(({ years, text }) => `${years} y, ${(text.length / 1e6).toFixed(1)} MB`)
  console.log(
    ['full planner of'.padEnd(width), ...head.map((each) => each.padStart(16)), '10 y : 1 y'.padStart(12)].join(''),
  )
  for (const { name, unit = 'ms', runs = 7, anyPlanner, measure } of chosen) {
    const medians: number[] = []
    for (const planner of anyPlanner ? planners.slice(0, 1) : planners) {
      // The first run also compiles and fills caches.
      await measure(planner)
      const figures: number[] = []
      for (let run = 0; run < runs; run++) figures.push(await measure(planner))
      medians.push(figures.toSorted((a, b) => a - b)[Math.floor(runs / 2)]!)
    }
    const figures = medians.map((value) =>
      `${value >= 100 ? Math.round(value) : value.toPrecision(3)} ${unit}`.padStart(16),
    )
    const ratio = anyPlanner ? '' : (medians.at(-1)! / medians[0]!).toFixed(1).padStart(12)
    console.log([name.padEnd(width), ...figures, ratio].join(''))
  }
}

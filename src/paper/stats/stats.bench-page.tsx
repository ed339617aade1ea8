// Draws the statistics of a planner in which every day is painted; see `stats.bench.ts`.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { computeBookStats } from '../../core/stats/compute.ts'
import { waitPaperFonts } from '../text/font-waits.ts'
import '../text/fonts.css'
import { StatsDashboard } from './dashboard.tsx'
import { StatsHits } from './hits.tsx'

/** Milliseconds until the page is laid out on the planner's last day; the median of many times. */
export async function drawing(years: number): Promise<number> {
  const { data } = fullPlanner(years)
  const today = Object.keys(data.days).at(-1)!
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const times: number[] = []
  for (let round = 0; round < 31; round++) {
    await new Promise(requestAnimationFrame)
    const start = performance.now()
    const stats = computeBookStats(data, today)
    flushSync(() =>
      root.render(
        <div key={round}>
          <StatsDashboard data={data} stats={stats} />
          <StatsHits data={data} stats={stats} onPress={() => {}} />
        </div>,
      ),
    )
    document.body.getBoundingClientRect()
    times.push(performance.now() - start)
    if (round === 0) await waitPaperFonts()
  }
  return times.toSorted((a, b) => a - b)[15]!
}

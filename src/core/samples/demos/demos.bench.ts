// What the wizard waits for between two frames when it first shows a template.
import { type Bench, timed } from '../../../../tests/bench/bench.ts'
import { DEMO_KINDS } from './catalogue.ts'

export default DEMO_KINDS.map((kind) => ({
  name: `build the ${kind} demo`,
  anyPlanner: true,
  async measure() {
    const { buildDemoPlanner } = await import('./build.ts')
    return timed(() => buildDemoPlanner(kind, new Date(2026, 5, 1)))
  },
})) satisfies Bench[]

// What partners' plans and the usage statistics cost beside a full planner.
import { type Bench, timed } from '../../tests/bench/bench.ts'
import type { FullPlanner } from '../../tests/bench/full-planner.ts'
import { runInPage } from '../../tests/bench/page.ts'
import { produce } from '../core/base/produce.ts'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { applyPartnerEvents } from '../core/partner/apply-events.ts'
import { buildPartnerPlanner } from '../core/partner/build.ts'
import type { PartnerEvent } from '../core/partner/events.ts'
import { SAMPLE_PLAN_CODE, samplePlan } from '../core/partner/sample-plan.ts'
import type { PlannerData } from '../core/records/types.ts'

const inPage = (name: string) => (planner: FullPlanner) =>
  runInPage('/src/online/online.bench-page.tsx', name, planner.years)

function withPlan({ data, day }: FullPlanner): PlannerData {
  const order = { code: SAMPLE_PLAN_CODE, sandbox: false, start: null, created: `${day}T00:00:00Z`, today: day }
  return produce(data, buildPartnerPlanner(samplePlan(day), order).prepare)
}

const applying = (data: PlannerData, events: readonly PartnerEvent[]) =>
  timed(() => produce(data, (draft) => applyPartnerEvents(draft, events, 540)))

function oneEvent(planner: FullPlanner): Promise<number> {
  const at = `${planner.day}T01:00:00Z`
  const event = {
    key: 'k',
    itemId: 'l0',
    kind: 'lecture',
    status: 'completed',
    at,
    startedAt: `${planner.day}T00:20:00Z`,
    endedAt: at,
  }
  return applying(withPlan(planner), [event])
}

async function manyByTitle(planner: FullPlanner): Promise<number> {
  const [data, { day }] = [withPlan(planner), planner]
  const { title } = samplePlan(day).days[0]!.items.at(-1)!
  const events = Array.from({ length: 5000 }, (_, n) => {
    return {
      key: `k${n}`,
      kind: 'quiz',
      status: 'completed',
      at: `${day}T01:00:00Z`,
      title,
      date: addDaysToKey(day, n % 21),
    }
  })
  const many = await applying(data, events)
  return many / (await applying(data, events.slice(0, 500)))
}

export default [
  {
    name: 'online: planner files read by a round of polling and a tick',
    unit: 'count',
    goal: { most: 0 },
    measure: inPage('filesRead'),
  },
  {
    name: 'online: a keystroke with statistics, to one without',
    unit: '×',
    goal: { most: 1.05 },
    runs: 1,
    measure: inPage('typing'),
  },
  { name: 'online: apply one event of a partner', goal: { growth: 1.5 }, measure: oneEvent },
  { name: 'online: 5,000 events by title, to 500', unit: '×', goal: { most: 12 }, measure: manyByTitle },
] satisfies Bench[]

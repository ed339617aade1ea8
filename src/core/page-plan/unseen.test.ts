/*
 * Checks unseenWriting with one planner that holds several kinds of writing, going from one set of
 * looks to another. The same moves are made with a new planner, where nothing may be reported.
 */
import { expect, test } from 'vitest'
import { newPlannerData } from '../records/planner.ts'
import type { PlannerData } from '../records/types.ts'
import type { PagePlan } from './page-plan.ts'
import { unseenWriting } from './unseen.ts'

/**
 * The month record has an empty next, so monthBudget is missing from the answers even when the
 * ledger look goes.
 */
const data: PlannerData = {
  ...newPlannerData(),
  weeks: { '2026-03-02': { goal: '산책', review: '', stars: 0 } },
  ext: {
    'wdia-2026-03': { '2026-03-02': { text: '첫눈' } },
    'mev-2026-03': { E: { s: '2026-03-19', text: '만남' } },
    'month-2026-03': { memo: { text: '봄' } },
    'pad-2026-03': { P: { text: '우유', loc: { at: 'd:2026-03-03', on: 'page', pg: 'w', x: 0, y: 0 } } },
    lgr: {
      RENT: { k: 'sub', name: '월세' },
      'w-2026-03-02': { k: 'lw', one: '아꼈다' },
      'm-2026-03': { k: 'lm', next: '' },
    },
  },
}

/**
 * Names are expected in the order of the table in unseen.ts. In the last case a ledger page in
 * base still shows payments, so only events are lost.
 */
const cases: [from: Partial<PagePlan>, to: Partial<PagePlan>, unseen: string][] = [
  [{ w: 'both' }, { w: 'todo' }, 'diary'],
  [{ w: 'both' }, { w: 'diary' }, 'goals'],
  [{ w: 'both' }, { w: 'none' }, 'goals diary onWeeks'],
  [{ w: 'todo' }, { w: 'both' }, ''],
  [{ w: 'ledger' }, { w: 'todo' }, 'weekBudget payments'],
  [{ m: 'events' }, { m: 'todo' }, 'events'],
  [{ m: 'events' }, { m: 'ledger' }, 'monthPlan'],
  [{ m: 'events' }, { m: 'ledger', mv: 'sum' }, 'events monthPlan'],
  [{ m: 'ledger' }, { m: 'todo' }, 'events payments'],
  [{ m: 'ledger' }, { m: 'todo', base: ['ledger'] }, 'events'],
]
test.each(cases)('from %o to %o', (from, to, unseen) => {
  const usual = { w: 'todo', m: 'todo' } as const
  expect(unseenWriting(data, { ...usual, ...from }, { ...usual, ...to }).join(' ')).toBe(unseen)
  expect(unseenWriting(newPlannerData(), { ...usual, ...from }, { ...usual, ...to })).toEqual([])
})

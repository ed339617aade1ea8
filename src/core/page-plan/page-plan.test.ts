/*
 * Checks that page plans and presets turn into the expected rules. Rows of two tables become a
 * plan or a preset call, told boils the resulting bag down to short entries, and these are
 * compared whole and in order. A separate test covers the limit of rules and what isPagePlan
 * refuses.
 */
import { expect, test } from 'vitest'
import type { ExtBag } from '../records/types.ts'
import { isPagePlan, layoutFromPlan, type PagePlan } from './page-plan.ts'
import { type CompositionPresetName, presetToRules } from './presets.ts'

const now = '2026-03-01T00:00:00Z'
const ids = Array.from({ length: 12 }, (_, n) => `R${n}`)
const plain: PagePlan = { base: Array(7).fill('daily'), off: [], w: 'todo', m: 'todo', inserts: [] }

/** Each rule as "order kind level.side" with what else it says. */
function told({ layout = {}, looks }: ExtBag): unknown[] {
  // The ids, on and t stay out of the comparison. What is left in more, such as wd, n or hide, is
  // part of it; the entry with hide has no k and shows as that object alone.
  const rules = Object.values(layout).map(({ k, place, on: _on, t: _t, o, ...more }) => {
    const { every, at } = (place ?? {}) as Record<string, string>
    return [...(k ? [`${String(o)} ${String(k)} ${every}.${at}`] : []), ...(Object.keys(more).length ? [more] : [])]
  })
  return looks ? [...rules, looks.pages] : rules
}

/**
 * Faces take the first orders and inserts follow as listed: tasks 0, diary 1, then 2 to 4.
 * Weekdays 4, 2, 2 come out sorted and single as 2, 4. In the last row nothing remains; its place
 * "constructor" is a name that plain objects inherit, so a bare lookup would find something.
 */
const cases: [name: string, plan: Partial<PagePlan>, rules: unknown[]][] = [
  ['the plain planner needs none', {}, []],
  [
    'a notebook: faces of the weekend, pages after some days and at the end',
    {
      base: ['daily', 'daily', 'daily', 'daily', 'daily', 'tasks', 'diary'],
      inserts: [
        { card: 'mplan', place: 'monthFirst' },
        { card: 'lined', place: 'wdAfter', wd: [4, 2, 2] },
        { card: 'grid', place: 'bookEnd', n: 10 },
      ],
    },
    [
      ['0 tasks day.base', { wd: [6] }],
      ['1 diary day.base', { wd: [7] }],
      ['2 mplan month.before'],
      ['3 note day.after', { wd: [2, 4] }],
      ['4 note book.after', { look: 'grid', n: 10 }],
    ],
  ],
  [
    'a budget follows the span that it stands at, and the weekend is off',
    { off: [7, 6], m: 'ledger', mv: 'sum', inserts: [{ card: 'ledger', place: 'weekBefore' }] },
    [['0 ledgerw week.before'], [{ hide: [6, 7] }], { w: 'todo', m: 'ledger', mv: 'sum', t: now }],
  ],
  [
    'seven days off, no day chosen, and what is not known here',
    {
      off: [1, 2, 3, 4, 5, 6, 7],
      inserts: [
        { card: 'quote', place: 'wdAfter', wd: [] },
        { card: 'later' as 'quote', place: 'bookEnd' },
        { card: 'quote', place: 'constructor' as 'bookEnd' },
      ],
    },
    [],
  ],
]
for (const [name, plan, rules] of cases)
  test(`a plan becomes rules: ${name}`, () =>
    expect(told(layoutFromPlan({ ...plain, ...plan }, { ids, now }).ext)).toEqual(rules))

test('a plan keeps to the limit of rules; a message that is no plan is refused', () => {
  const inserts = Array.from({ length: 15 }, () => ({ card: 'quote', place: 'dayAfter' }) as const)
  // Fifteen inserts ask for a rule each and twelve fit, which leaves 3 dropped.
  expect(layoutFromPlan({ ...plain, inserts }, { ids, now }).dropped).toBe(3)
  expect([plain, { ...plain, base: ['daily'] }, { ...plain, off: 6 }, null].map(isPagePlan)).toEqual([
    true,
    false,
    false,
    false,
  ])
})

/**
 * Undefined keeps the preset's own weekend; false adds hide to basic, and true takes it away from
 * work.
 */
const presets: [preset: CompositionPresetName, weekendIncluded: boolean | undefined, rules: unknown[]][] = [
  ['basic', undefined, []],
  ['basic', false, [[{ hide: [6, 7] }]]],
  ['work', undefined, [['0 wplan week.before'], [{ hide: [6, 7] }]]],
  ['work', true, [['0 wplan week.before']]],
  ['study', undefined, [['0 wplan week.before'], ['1 note book.after', { n: 20 }]]],
]
for (const [preset, weekendIncluded, rules] of presets)
  test(`the preset ${preset}, weekends ${weekendIncluded ?? 'as it has them'}`, () =>
    expect(told(presetToRules({ preset, weekendIncluded, ids, now }))).toEqual(rules))

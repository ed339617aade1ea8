/*
 * Checks how a plan of pages becomes rules in a planner's layout and is read back from there. A
 * typical case goes one round: `planFromLayout` reads the plan, a change is laid over it, and
 * `plannedData` gets the result with the data and the plan it began from. The expectations then
 * look at the rules that are left and at the codes of what was refused. Later tests cover merging
 * edits, replacing a pick, page order and summary texts. Today is fixed and the id counter is
 * shared, so made ids depend on the order of the tests and no expectation names one.
 */
import { describe, expect, test } from 'vitest'
import { produceWith } from '../base/produce.ts'
import { comesWithEnd, INSERT_PLACES } from '../inserts/places.ts'
import { newPlannerData } from '../records/planner.ts'
import type { DayKey, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import { defaultEndDate, limitBreaches, plannedData } from './draft.ts'
import { setBaseFace } from './operations.ts'
import { dayInPeriod, dayPageOrder } from './page-order.ts'
import { type BaseFace, INSERT_CARDS, type PagePlan } from './page-plan.ts'
import { INSERT_CARD_IDS, planInsertFromCard, withInsertPick } from './placements.ts'
import { planFromLayout, rebasePlan, samePagePlan } from './read-plan.ts'
import { listPagePlanRules } from './rules.ts'
import { pagePositions } from './sequence.ts'
import { defaultPagePlan, TEMPLATE_IDS, templatePlan } from './templates.ts'
import { daysSummary } from './wizard-texts.ts'

/**
 * A Wednesday, weekday 3 where Monday is 1 and Sunday 7.
 */
const today = '2026-03-04'
let ids = 0
const stamps = { today, now: '2026-03-04T09:00:00Z', newId: () => `R${++ids}` }
const planner = (layout: Record<string, ExtRecord>): PlannerData => ({ ...newPlannerData(), ext: { layout } })
const rule = (k: string, every: string, at: string, more: ExtRecord = {}) => ({ k, place: { every, at }, ...more })
const made = (plan: PagePlan) => plannedData(plan, null, stamps).data
const read = (data: PlannerData) => planFromLayout(data, today).plan
/**
 * A plan that was read names the stored rule behind each insert; a template does not, so this has
 * to go before the two are compared.
 */
const unruled = (plan: PagePlan) => ({ ...plan, inserts: plan.inserts.map(({ rule: _rule, ...insert }) => insert) })
/**
 * One line for each rule without its id: "note day.after 12 start" is a note after Mondays and
 * Tuesdays with no first day, and "all" stands for a rule without weekdays.
 */
const rulesOf = (data: PlannerData) =>
  listPagePlanRules(data).map(
    ({ k, every, at, wd, from }) => `${k} ${every}.${at} ${wd?.join('') ?? 'all'} ${from ?? 'start'}`,
  )

function arrange(data: PlannerData, change: (plan: PagePlan) => Partial<PagePlan>) {
  const from = read(data)
  return plannedData({ ...from, ...change(from) }, { data, from }, stamps)
}

const adding =
  (...inserts: PagePlan['inserts']) =>
  (plan: PagePlan) => ({ inserts: [...plan.inserts, ...inserts] })
/**
 * `base` holds a face for each weekday from index 0, Monday. `with` copies it, so the plan that
 * was read stays as it was for comparison.
 */
const onMonday = (face: BaseFace) => (plan: PagePlan) => ({ base: plan.base.with(0, face) })
/**
 * Exactly as many rules as a planner takes; the case below with one more is refused.
 */
const twelve = planner(
  Object.fromEntries(Array.from({ length: 12 }, (_, o) => [`Q${o}`, rule('quote', 'year', 'before', { o })])),
)

test('a budget month that is chosen again has the pages that the plan shows, not those of the last time', () => {
  const earlier = made({ ...templatePlan('ledger'), mv: 'sum', mc: 'amt' })
  const between = arrange(earlier, () => ({ m: 'todo' })).data
  expect(read(arrange(between, () => ({ m: 'ledger' })).data)).toMatchObject({ m: 'ledger', mv: 'two', mc: 'sched' })
})

test('every template and every card is read back from the planner that was made with it', () => {
  const allCards = { ...defaultPagePlan, inserts: INSERT_CARD_IDS.map((card) => planInsertFromCard(card)) }
  for (const plan of [...TEMPLATE_IDS.map(templatePlan), allCards])
    expect(samePagePlan(unruled(read(made(plan))), plan)).toBe(true)
})

test('rules that no card shows are counted, and outlast a change of something else', () => {
  const layout = {
    off: rule('diary', 'day', 'after', { on: false }),
    noDays: rule('cornell', 'day', 'after', { wd: [] }),
    weekly: rule('ledgerw', 'week', 'before'),
    newer: rule('atlas', 'month', 'before'),
    broken: { k: 7, place: 'x' },
    retired: rule('wsum', 'week', 'after'),
    ended: rule('diary', 'day', 'after', { to: '2026-03-03' }),
  }
  // Five of the seven records are counted as advanced, and none of them alters the plan that is
  // shown.
  expect(planFromLayout(planner(layout), today)).toEqual({ plan: defaultPagePlan, advanced: 5 })
  // The change adds a rule for Monday. `toMatchObject` lets that one pass but fails if any of the
  // seven records is lost or altered, even the malformed one.
  expect(arrange(planner(layout), onMonday('diary')).data.ext.layout).toMatchObject(layout)
})

describe('arranging a planner', () => {
  const lined = planner({ A: rule('note', 'day', 'after', { wd: [1, 2] }) })
  const full = planner(
    Object.fromEntries([0, 1, 2, 3].map((o) => [`D${o}`, rule('diary', 'day', 'after', { wd: [3], o })])),
  )
  // Each case has a name, the planner, the change, the rules expected afterwards and the codes of
  // refusal, none if left out. Adding weekday 5 to the lined note of 1 and 2 gives one rule for
  // 125 that keeps its open start, while a grid gets its own rule from today. Where a change is
  // refused, the expected rules are those from before it.
  const cases: [string, PlannerData, (plan: PagePlan) => Partial<PagePlan>, rules: string[], refused?: string[]][] = [
    [
      'gives chosen weekdays one rule from today on',
      planner({}),
      adding(planInsertFromCard('cornell')),
      [`cornell day.after 13 ${today}`],
    ],
    [
      'widens a rule that is alike',
      lined,
      adding({ card: 'lined', place: 'wdAfter', wd: [5] }),
      ['note day.after 125 start'],
    ],
    [
      'does not widen one of another look',
      lined,
      adding({ card: 'grid', place: 'wdAfter', wd: [5] }),
      ['note day.after 12 start', `note day.after 5 ${today}`],
    ],
    ['removes the rule of a pick', lined, () => ({ inserts: [] }), []],
    [
      'gives all days one face with one rule',
      planner({}),
      () => ({ base: templatePlan('diary').base }),
      [`diary day.base all ${today}`],
    ],
    [
      'leaves past days their face',
      made(templatePlan('diary')),
      onMonday('daily'),
      ['diary day.base all start', `daily day.base 1 ${today}`],
    ],
    [
      'keeps one rule for two changes on one day',
      arrange(planner({}), onMonday('tlog')).data,
      onMonday('diary'),
      [`diary day.base 1 ${today}`],
    ],
    [
      'does not widen a face that is switched off',
      planner({ A: rule('diary', 'day', 'base', { on: false, wd: [2], from: today }) }),
      onMonday('diary'),
      [`diary day.base 2 ${today}`, `diary day.base 1 ${today}`],
    ],
    ['refuses a fifth page on a day', full, adding(planInsertFromCard('ledger')), rulesOf(full), ['bundle']],
    ['refuses a thirteenth rule', twelve, adding(planInsertFromCard('wplan')), rulesOf(twelve), ['rules']],
    ['passes over a card of a later version', planner({}), adding({ card: 'atlas' as never, place: 'dayAfter' }), []],
  ]
  test.each(cases.map(([name, ...rest]) => ({ name, rest })))(
    '$name',
    ({ rest: [data, change, rules, refused = []] }) => {
      const planned = arrange(data, change)
      // The refusals are compared twice, as `plannedData` reports them and as `limitBreaches`
      // derives them from its result, so the two have to agree.
      expect([rulesOf(planned.data), planned.refused, limitBreaches(planned)]).toEqual([rules, refused, refused])
    },
  )

  test('moves the only day that shows', () => {
    // Only Monday shows before and only Sunday after, so the old and the new set of shown days
    // have nothing in common. `holidays` is not part of the change and has to survive it.
    const { data, refused } = arrange(planner({ weekend: { hide: [2, 3, 4, 5, 6, 7], holidays: true } }), () => ({
      off: [1, 2, 3, 4, 5, 6],
    }))
    expect([data.ext.layout!.weekend, refused]).toEqual([{ hide: [1, 2, 3, 4, 5, 6], holidays: true }, []])
  })

  test('leaves today’s faces alone when another one is refused', () => {
    const { Q0: _first, ...eleven } = twelve.ext.layout!
    // Eleven quotes and the tasks face make twelve rules. A diary on Monday alone would need a
    // thirteenth, as the tasks face still holds Tuesday.
    const data = planner({ ...eleven, A: rule('tasks', 'day', 'base', { wd: [1, 2], from: today }) })
    const { record, result } = produceWith(data, (draft) =>
      setBaseFace(draft as PlannerDraft, { face: 'diary', weekday: 1 }, { ...stamps, id: 'B' }),
    )
    // The same object has to come back, which shows that Monday was not already taken from the
    // tasks rule when the refusal came.
    expect([result, record === data]).toEqual(['rules', true])
  })
})

test('after edits of single rules only the person’s own changes are laid over the planner’s plan', () => {
  // A pick with a `rule` is already stored in the planner; one without it, like the grid below, is
  // new.
  const pick = (card: 'wplan' | 'mplan' | 'mtask' | 'quote' | 'diary') => ({ ...planInsertFromCard(card), rule: card })
  const from = { ...defaultPagePlan, inserts: [pick('wplan'), pick('mplan'), pick('mtask')] }
  const edited: PagePlan = {
    ...from,
    w: 'diary',
    off: [7],
    inserts: [pick('wplan'), pick('mplan'), planInsertFromCard('grid')],
  }
  // Meanwhile the week plan was switched off, a quote was added and Monday lost its face.
  const fresh = { ...from, ...onMonday('tasks')(from), inserts: [pick('mplan'), pick('mtask'), pick('quote')] }
  // The task card goes because the person removed it, and the grid comes because the person added
  // it. The week plan stays away although the edited plan still lists it, since the person did not
  // touch it. The quote and Monday's new face are kept.
  expect(rebasePlan(from, edited, fresh)).toEqual({
    ...fresh,
    w: 'diary',
    off: [7],
    inserts: [pick('mplan'), pick('quote'), planInsertFromCard('grid')],
  })
})

test('a day keeps one ledger', () => {
  const two = {
    ...defaultPagePlan,
    inserts: [planInsertFromCard('ledger'), planInsertFromCard('diary'), planInsertFromCard('ledger')],
  }
  // The pick at index 2 is replaced and the other ledger, at index 0, gives way to it. The
  // weekdays come out sorted, and `n` is not carried over.
  expect(withInsertPick(two, { card: 'ledger', place: 'wdAfter', wd: [5, 2], n: 3 }, 2).inserts).toEqual([
    planInsertFromCard('diary'),
    { card: 'ledger', place: 'wdAfter', wd: [2, 5] },
  ])
})

test('the page order marks days off and stays inside the planner', () => {
  const book = { start: '2026-03-05', end: '2026-03-09' }
  const data = made({
    ...templatePlan('work'),
    inserts: [planInsertFromCard('wplan'), { card: 'grid', place: 'wdAfter', wd: [5] }],
  })
  // Today lies a day before the book, and fourteen days would run past its end; the order still
  // covers only the 5th to the 9th.
  const order = dayPageOrder(data, book, { first: dayInPeriod(book, today), days: 14, weekStart: 1 })
  // Slot -1 is a page before the day, 0 the day itself and 1 a page after it. The 5th is a
  // Thursday, yet the week plan comes before it, as the book opens in mid-week. Saturday and
  // Sunday keep their entries, marked as off.
  expect(
    order.map(({ day, slot, kind, look, hidden }) => `${day.slice(8)} ${slot} ${hidden ? 'off' : (look ?? kind)}`),
  ).toEqual([
    '05 -1 wplan',
    '05 0 daily',
    '06 0 daily',
    '06 1 grid',
    '07 0 off',
    '08 0 off',
    '09 -1 wplan',
    '09 0 daily',
  ])
})

test('the days are summed up by their pages, and an end is offered three months on', () => {
  expect([daysSummary(defaultPagePlan, 1), daysSummary(templatePlan('work'), 7)]).toEqual([
    '기본 플래너',
    '월 · 화 · 수 · 목 · 금요일 체크리스트 · 일 · 토요일 쉬어요',
  ])
  // Three months from 1 January is 1 April, and the end is the day before. From 30 November one
  // arrives at 30 February, which runs over to 2 March, so the end is 1 March.
  expect(['2026-01-01', '2026-11-30'].map(defaultEndDate)).toEqual(['2026-03-31', '2027-03-01'])
})

test('every page that can be chosen comes, in a new planner and in one that is arranged; only the back of a book needs an end', () => {
  // Tells whether anything but the days' own pages turns up, be it beside a day or at the back of
  // the book.
  const comes = (data: PlannerData, end?: DayKey) => {
    const book = { start: '2026-03-01', ...(end && { end }) }
    const { positions, back } = pagePositions(data, book, { from: today, to: '2026-04-05', weekStart: 1 })
    return back.length > 0 || positions.some(({ k }) => k !== 0)
  }
  const picks = INSERT_CARD_IDS.flatMap((card) =>
    INSERT_CARDS[card].places.map((place) => planInsertFromCard(card, { place })),
  )
  for (const end of ['2026-04-05', undefined])
    for (const pick of picks) {
      const planners = [made({ ...defaultPagePlan, inserts: [pick] }), arrange(planner({}), adding(pick)).data]
      // Only a place that comes with the end fails to appear, and only when the book has none.
      const can = end !== undefined || !comesWithEnd(INSERT_PLACES[pick.place])
      // The pick and the end are on both sides so that a failure names the combination.
      expect([pick, end, ...planners.map((data) => comes(data, end))]).toEqual([pick, end, can, can])
    }
})

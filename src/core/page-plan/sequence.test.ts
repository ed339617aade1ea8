/*
 * Checks the order of a planner's pages by building small planners and comparing what stands
 * before, in and after a day's place. Each scenario starts from `planner()`, edits it through
 * `produce` and reads the result with `pagesAroundDay`, mostly as the compact text that `pages()`
 * makes. Writing follows one path: a promised page is picked from that answer, `requestInsertPage`
 * turns it into a target, and a write function stores it in the same draft. The last scenarios
 * compare numbered pages with positions, and remembered answers with freshly built ones.
 */
import { expect, test } from 'vitest'
import { uuidV5 } from '../base/ids.ts'
import { produce } from '../base/produce.ts'
import { findPlanPage, requestInsertPage } from '../inserts/pages.ts'
import { writeInsertField } from '../inserts/fields.ts'
import { writeInsertTask } from '../inserts/insert-tasks.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { changedPages } from './changed-pages.ts'
import { setHiddenWeekdays, setPagePlanRule, type PagePlanRule } from './rules.ts'
import { datedSequenceOf, insertAtSlot, pagePositions, pagesAroundDay, writtenPagesOfRule } from './sequence.ts'

const ID = '0F8FAD5B-D9CB-469F-A165-70867728950E'
const WEEK_RULE = '11111111-D9CB-469F-A165-70867728950E'
const DIARY_RULE = '22222222-D9CB-469F-A165-70867728950E'
/**
 * Two whole weeks, from a Monday to a Sunday, so with weeks starting on Monday no week is cut off
 * at either end.
 */
const book = { start: '2026-03-02', end: '2026-03-15', id: ID }
const now = new Date('2026-03-02T09:00:00Z')

const rule = (k: string, every: string, at: string, more: object = {}) =>
  ({ k, place: { every, at }, o: 0, t: '', ...more }) as PagePlanRule

/**
 * `edit` runs last in the same draft, so it can replace or remove any of the standard rules by
 * using their ids.
 */
function planner(edit: (data: PlannerDraft) => void = () => {}): PlannerData {
  return produce(emptyPlannerData() as PlannerData, (data) => {
    setPagePlanRule(data, 'book', rule('note', 'book', 'before', { n: 2 }))
    setPagePlanRule(data, 'month', rule('mplan', 'month', 'before'))
    setPagePlanRule(data, WEEK_RULE, rule('wplan', 'week', 'before'))
    // Mondays and Fridays: within the book these are March 2, 6, 9 and 13.
    setPagePlanRule(data, DIARY_RULE, rule('diary', 'day', 'after', { wd: [1, 5] }))
    setPagePlanRule(data, 'end', rule('cornell', 'book', 'after'))
    // No expected list holds this kind, because `promises` drops the rules of retired kinds.
    setPagePlanRule(data, 'retired', rule('wsum', 'week', 'after'))
    edit(data)
  })
}

/** "note mplan | daily | diary" */
function pages(data: PlannerData, day: string): string {
  const { before, main, after } = pagesAroundDay(data, book, day, 1)
  // A trailing 2 marks the second page of a diary, a trailing * a page kept behind the present
  // one.
  const names = (list: readonly { kind: string; kept?: true; part?: 2 }[]) =>
    list.map((page) => page.kind + (page.part ?? '') + (page.kept ? '*' : '')).join(' ')
  return [names(before), main?.kind ?? '', names(after)].join('|')
}

test('pages stand around the first and last shown day of their span', () => {
  const data = planner()
  // March 1 lies outside the book. March 2 has no shown day before it, so every span opens there,
  // the widest in front: book, month, week. March 9 opens only a week, and March 15 has no day
  // after it, so the book's back page follows.
  expect(['2026-03-01', '2026-03-02', '2026-03-03', '2026-03-09', '2026-03-15'].map((day) => pages(data, day))).toEqual(
    ['||', 'note note mplan wplan||diary', '||', 'wplan||diary', '||cornell'],
  )
  // The pages of the week, month and book move on to Tuesday, the first day shown, while Monday's
  // diary is bound to its weekday and goes.
  const withoutMondays = planner((draft) => setHiddenWeekdays(draft, [1]))
  expect(['2026-03-02', '2026-03-03'].map((day) => pages(withoutMondays, day))).toEqual([
    '||',
    'note note mplan wplan||',
  ])
})

test('writing makes a promised page real, under the same id on every device', () => {
  const data = planner()
  // Slot -1 is the page nearest to the day, here the week's page.
  const entry = insertAtSlot(pagesAroundDay(data, book, '2026-03-09', 1), -1)!
  expect(entry).toMatchObject({ blank: true, rule: WEEK_RULE, at: 'w:2026-03-09', pos: 'before' })
  const written = produce(data, (draft) => {
    writeInsertField(draft, requestInsertPage(draft, entry), 'd1', '장보기', now, 'random', 'Asia/Seoul')
    // The stored record below has no such field: a name that the page does not know leaves no
    // trace.
    writeInsertField(draft, requestInsertPage(draft, entry), 'evil', 'x', now, 'random', 'Asia/Seoul')
  })
  const id = uuidV5(WEEK_RULE, 'page/w:2026-03-09/before')
  expect(written.ext['ins-2026-03']).toEqual({
    [id]: { k: 'wplan', at: 'w:2026-03-09', pos: 'before', t: '2026-03-02T09:00:00Z', r: WEEK_RULE, d1: '장보기' },
  })
  expect(findPlanPage(written, entry)?.id).toBe(id)
  expect(writtenPagesOfRule(written, WEEK_RULE)).toBe(1)
  // A written page outlives its rule.
  const ruleless = produce(written, (draft) => setPagePlanRule(draft, WEEK_RULE, null))
  expect(pages(ruleless, '2026-03-09')).toBe('wplan||diary')
  // With neither a rule nor writing to hold it, the page leaves the day.
  const emptied = produce(ruleless, (draft) => {
    writeInsertField(draft, requestInsertPage(draft, { ...entry, page: id }), 'd1', '', now, 'random')
  })
  expect(pages(emptied, '2026-03-09')).toBe('||diary')
  // `toBe` asks for the very same planner: writing nothing on a blank page must not store a
  // record.
  expect(
    produce(data, (draft) => void writeInsertField(draft, requestInsertPage(draft, entry), 'd1', '', now, 'r')),
  ).toBe(data)
})

test('what was written for a rule takes the place that a new rule promises to such a page', () => {
  const shown = (data: PlannerData) => {
    const { before, main, after } = pagesAroundDay(data, book, '2026-03-06', 1)
    return [...before, ...(main ? [main] : []), ...after].map(({ kind, blank }) => `${kind}${blank ? ' blank' : ''}`)
  }
  const changed = (at: string, ...kinds: string[]) => {
    const old = planner((draft) => setPagePlanRule(draft, DIARY_RULE, rule('diary', 'day', at)))
    const written = produce(old, (draft) => {
      // A page of a base rule stands in the day's place, slot 0; one of an after rule is the first
      // behind it, slot 1.
      const entry = insertAtSlot(pagesAroundDay(draft, book, '2026-03-06', 1), at === 'base' ? 0 : 1)!
      writeInsertField(draft, requestInsertPage(draft, entry), 'text', '첫눈', now, 'random', 'Asia/Seoul')
    })
    return produce(written, (draft) => {
      setPagePlanRule(draft, DIARY_RULE, null)
      kinds.forEach((kind, o) => setPagePlanRule(draft, `new ${o}`, rule(kind, 'day', at, { o: o + 9 })))
    })
  }
  // Each stored page is taken over once, so of two new diary rules the second stays blank. A rule
  // of another kind takes nothing, and the old page follows it. In the last case the old diary
  // comes first: it is stored on the before side, and without its rule it no longer counts as a
  // page in the day's place.
  const cases: [data: PlannerData, shown: string[]][] = [
    [changed('after', 'diary'), ['diary']],
    [changed('after', 'quote', 'diary'), ['quote blank', 'diary']],
    [changed('after', 'diary', 'diary'), ['diary', 'diary blank']],
    [changed('after', 'quote'), ['quote blank', 'diary']],
    [changed('base', 'diary'), ['diary']],
    [changed('base', 'ledger'), ['diary', 'ledger blank']],
  ]
  expect(cases.map(([data]) => shown(data))).toEqual(cases.map(([, pages]) => pages))
})

test('written pages at the back keep their order when fewer are wanted, whichever was written first', () => {
  const grid = (id: string, n: number) => (data: PlannerDraft) =>
    setPagePlanRule(data, id, rule('note', 'book', 'after', { n, look: 'grid' }))
  const numbers = (data: PlannerData) => pagesAroundDay(data, book, book.end, 1).after.map(({ kind, at }) => kind + at)
  let data = produce(planner(), grid(WEEK_RULE, 6))
  // Page 5 is written first, then 2, then 4. By time they would come as 5, 2, 4, so only sorting
  // by their numbers gives the expected order.
  for (const [order, place] of [5, 2, 4].entries())
    data = produce(data, (draft) => {
      const page = pagesAroundDay(draft, book, book.end, 1).after.find(
        ({ kind, at }) => kind + at === `noteb:${place}`,
      )!
      const later = new Date(now.getTime() + order * 60_000)
      writeInsertField(draft, requestInsertPage(draft, page), 'text', '첫눈', later, 'random', 'Asia/Seoul')
    })
  const none = produce(data, (draft) => setPagePlanRule(draft, WEEK_RULE, null))
  // Without the rule, the kept notes follow the cornell page. With one page wanted, they follow
  // that note and stay in front of cornell. The new rule for three takes over page 2, and 4 and 5
  // line up behind its third.
  const cases = [none, produce(data, grid(WEEK_RULE, 1)), produce(none, grid(DIARY_RULE, 3))]
  const kept = ['noteb:2', 'noteb:4', 'noteb:5']
  expect(cases.map(numbers)).toEqual([
    ['cornellb:1', ...kept],
    ['noteb:1', ...kept, 'cornellb:1'],
    ['noteb:1', 'noteb:2', 'noteb:3', 'noteb:4', 'noteb:5', 'cornellb:1'],
  ])
})

test('a page written before the day was changed stays behind the new one', () => {
  const swap = rule('quote', 'day', 'before', { swap: true, from: '2026-03-04', to: '2026-03-04' })
  const data = planner((draft) => {
    setPagePlanRule(draft, 'swap', swap)
    const day = emptyDay()
    day.comment = '비'
    draft.days['2026-03-04'] = day
  })
  expect(pages(data, '2026-03-04')).toBe('|quote|daily*')
  const onlyLink = planner((draft) => {
    setPagePlanRule(draft, 'swap', swap)
    // A link alone counts as writing on the daily page, even without a day record.
    draft.ext.links = { '2026-03-04': { links: [{ u: 'https://example.org' }] } }
  })
  expect(pages(onlyLink, '2026-03-04')).toBe('|quote|daily*')
  const entry = pagesAroundDay(data, book, '2026-03-04', 1).main!
  const back = produce(data, (draft) => {
    writeInsertTask(draft, requestInsertPage(draft, entry), 0, ' a \n b ', now, { page: 'p', task: 't' }, 'Asia/Seoul')
    setPagePlanRule(draft, 'swap', null)
  })
  // The task points to the id promised for the swapped page, not to the spare id 'p', and its line
  // break has become a space.
  expect(back.ext['ins-2026-03']!.t).toMatchObject({ k: 'task', text: ' a b ', in: entry.id })
  // The middle is empty because the daily page is the day's own again.
  expect(pages(back, '2026-03-04')).toBe('||quote*')
  const more = produce(back, (draft) => void (draft.ext['ins-2026-03']!.t!.text = 'c'))
  expect(changedPages(back, more)).toEqual([[`i:${entry.id}`, `i:${entry.id}`]])
})

test('an edit elsewhere gives the same pages again, down to the object', () => {
  const data = planner()
  const later = produce(data, (draft) => void (draft.days['2026-03-03'] = { ...emptyDay(), comment: 'x' }))
  // The comment changes whether March 3 is written, so the answers are built anew; `sameAsBefore`
  // then finds equal text and returns the earlier object.
  expect(pagesAroundDay(later, book, '2026-03-02', 1)).toBe(pagesAroundDay(data, book, '2026-03-02', 1))
})

test('numbers and positions name the same pages', () => {
  const data = planner((draft) => setHiddenWeekdays(draft, [7]))
  const sequence = datedSequenceOf(data, book, '2026-03-15', 1)
  const { positions, front, back } = pagePositions(data, book, { from: book.start, to: book.end, weekStart: 1 })
  // Positions leave out the book's own pages: 12 shown days and 7 inserted pages, then 2 in front
  // and 1 at the back, make 22.
  expect(sequence.count).toBe(positions.length + front.length + back.length)
  for (let page = 0; page < sequence.count; page++) {
    const { index, slot } = sequence.at(page)
    expect(sequence.of(index, slot)).toBe(page)
  }
  // Index 6 is March 8, a hidden Sunday.
  expect(sequence.of(6, 0)).toBe(-1)
  expect(positions.filter(({ k }) => k).map(({ d, k, kind }) => `${d} ${k} ${kind}`)).toEqual([
    '2026-03-02 -2 mplan',
    '2026-03-02 -1 wplan',
    '2026-03-02 1 diary',
    '2026-03-06 1 diary',
    '2026-03-09 -1 wplan',
    '2026-03-09 1 diary',
    '2026-03-13 1 diary',
  ])
})

test('a planner whose start cannot be read counts its last days only', () => {
  const pages = datedSequenceOf(emptyPlannerData(), { start: 'soon', end: '2026-03-15' }, '2026-03-15', 1)
  // The walk includes both its ends, so it counts one day more than `MAX_WALK_DAYS`, with one page
  // each as there is no page plan.
  expect(pages.count).toBe(100_002)
  expect(pages.of(pages.at(pages.count - 1).index, 0)).toBe(pages.count - 1)
})

test('the pages follow every edit, also when the answers of the state before it are kept', () => {
  const [days, swapped] = [['2026-03-04', '2026-03-05', '2026-03-06', '2026-03-07'], '2026-03-05']
  let state = planner((data) => {
    setHiddenWeekdays(data, [4, 6])
    setPagePlanRule(data, 'swap', rule('note', 'day', 'base', { from: swapped, to: swapped }))
  })
  let seed = 7
  // A fixed seed repeats the same edits on each run, and the products stay small enough for exact
  // integers.
  const pick = (limit: number) => (seed = (seed * 48_271) % 2_147_483_647) % limit
  const states = Array.from({ length: 300 }, () => {
    const day = days[pick(days.length)]!
    const edit = pick(5)
    state = produce(state, (data) => {
      const record = (data.days[day] ??= emptyDay() as (typeof data.days)[string])
      if (edit === 0) delete data.days[day]
      else if (edit === 1) record.comment = ['', '비', '맑음'][pick(3)]!
      else if (edit === 2) record.theme = pick(2) ? 3 : undefined
      else if (edit === 3) record.tasks = pick(2) ? [{ id: ID, text: `${pick(9)}`, mark: 0, row: 0 }] : []
      else setPagePlanRule(data, 'more', pick(2) ? rule('quote', 'day', 'after') : null)
    })
    // Asking after every edit lets each state build on the answers kept from the one before.
    return { state, shown: days.map((one) => pages(state, one)) }
  })
  // Guards the comparison below, which would prove little if the edits hardly changed the pages.
  expect(new Set(states.map(({ shown }) => shown.join())).size).toBeGreaterThan(4)
  // A clone is a new object, so no answers are stored under it yet.
  for (const { state, shown } of states) expect(days.map((one) => pages(structuredClone(state), one))).toEqual(shown)
})

/*
 * Checks what compositionView tells of planners built in memory, with a fixed day as today so that
 * the example week stays the same. The planner helper turns one page plan into layout rules in the
 * extension bag, then lets a test change the draft. The tests look at the example week and the
 * rules, at the list of written pages, and at when the key of the cover changes.
 */
import { expect, test } from 'vitest'
import { produce } from '../../core/base/produce.ts'
import { setCommentIn } from '../../core/edits/day.ts'
import { layoutFromPlan, type PagePlan } from '../../core/page-plan/page-plan.ts'
import type { PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { compositionView } from './composition-view.ts'
import { bookEntry, bookId, plannerWith } from '../testing.ts'

/**
 * The third base entry shows on Wednesday 4 March, the insert behind the daily page of Friday 6
 * March, and the days off are 7 and 8 March.
 */
const plan: PagePlan = {
  base: ['daily', 'daily', 'tasks', 'daily', 'daily', 'daily', 'daily'],
  off: [6, 7],
  w: 'todo',
  m: 'todo',
  inserts: [{ card: 'grid', place: 'wdAfter', wd: [5] }],
}
const today = '2026-03-04'

function planner(more: (data: PlannerDraft) => void = () => {}): PlannerData {
  return plannerWith('하나', (data) => {
    data.ext = layoutFromPlan(plan, { ids: ['A', 'B'], now: '2026-03-01T00:00:00Z' }).ext as PlannerDraft['ext']
    more(data)
  })
}

test('an arranged planner is told by its rules, its days off and a week of its pages', () => {
  const view = compositionView(planner(), bookEntry(1), today)
  // Object.values spreads whichever optional member a page has, so the third column is a face, a
  // look or the hidden flag.
  expect(view.preview.map(({ day, kind, ...more }) => [day.slice(8), kind, ...Object.values(more)])).toEqual([
    ['02', 'daily'],
    ['03', 'daily'],
    ['04', 'daily', 'tasks'],
    ['05', 'daily'],
    ['06', 'daily'],
    ['06', 'note', 'grid'],
    ['07', 'daily', true],
    ['08', 'daily', true],
  ])
  // Days 2 to 5 come before the start and drop out instead of turning hidden, which removes the
  // first four pages.
  const begun = compositionView(planner(), { ...bookEntry(1), start: '2026-03-06' }, today)
  expect(begun.preview).toEqual(view.preview.slice(4))
  expect(view.rules.map(({ id, k, base, written }) => [id, k, base, written])).toEqual([
    ['A', 'tasks', true, 0],
    ['B', 'note', false, 0],
  ])
  expect(view).toMatchObject({ weekendOn: true, weekendIncluded: false, weekendWritten: 0, hide: [6, 7], coverKey: '' })
  // It goes to other windows as a message.
  expect(structuredClone(view)).toEqual(view)
})

test('written pages are listed by how they begin, and written days off are counted', () => {
  const page = (k: string, at: string, more: object) => ({ k, at, pos: 'after', t: '', ...more })
  const data = planner((draft) => {
    draft.ext['ins-2026-03'] = {
      [bookId(1)]: page('diary', 'd:2026-03-02', { text: '\n  비가 왔다\n그리고' }),
      [bookId(2)]: page('note', 'd:2026-03-06', { title: '  ', text: '가'.repeat(50), r: 'B' }),
      [bookId(3)]: page('note', 'd:2026-03-03', { title: '장보기', text: '우유' }),
      [bookId(4)]: page('note', 'd:2026-03-03', {}),
    }
    // 8 March is a Sunday and off, so its comment makes weekendWritten 1.
    setCommentIn(draft, '2026-03-08', '일요일')
  })
  const view = compositionView(data, bookEntry(1), today)
  // Notes come before the diary, and 3 March before 6 March. The blank title gives way to the
  // text, cut from 50 characters to 40, and the page without writing is left out.
  expect(view.written.map(({ k, text }) => [k, text])).toEqual([
    ['note', '장보기'],
    ['note', '가'.repeat(40)],
    ['diary', '비가 왔다'],
  ])
  expect(view.rules[1]!.written).toBe(1)
  expect(view.weekendWritten).toBe(1)
})

test('the key of a cover changes with what is drawn on it, and with nothing else', () => {
  const plain = planner((data) => void (data.ext.cover = { title: { size: 80 } }))
  const keyOf = (change: (data: PlannerDraft) => void) =>
    compositionView(
      produce(plain, (data) => change(data as PlannerDraft)),
      bookEntry(1),
      today,
    ).coverKey
  const key = keyOf(() => {})
  expect(key).toMatch(/^[0-9a-f]{12}$/)
  expect(keyOf((data) => void (data.prefs.mottoText = '둘'))).toBe(key)
  expect(keyOf((data) => void (data.ext['ins-2026-03'] = {}))).toBe(key)
  expect(keyOf((data) => void (data.ext.cover!.title = { size: 90 }))).not.toBe(key)
  expect(keyOf((data) => void (data.ext.photo = { P: { w: 1 } }))).not.toBe(key)
})

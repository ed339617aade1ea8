/*
 * Checks the bookkeeping that keeps painted pens readable after they leave the list in use:
 * swapping whole sets, deleting single pens, and listing shared sets. Planner edits go through
 * produce, so earlier states stay at hand for comparison. Ids and times are passed in, which makes
 * the results exact. The library tests work on a plain settings object instead.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { effectivePens, nextPenId, rememberKnownPen, restingPens, retirePen } from './pens.ts'
import {
  activePenSetOf,
  applyPenSet,
  readPenSets,
  removePenSetIn,
  restoreRetiredPen,
  switchPenSetIn,
} from './pen-sets.ts'
import { deleteSharedPenSet, readSharedPenSets, saveSharedPenSet } from './shared-pen-sets.ts'

const planner = (edit: (data: PlannerDraft) => void) => produce(emptyPlannerData() as PlannerData, edit)
const study = { id: 'S', name: '공부', pens: [{ name: '국어', hex: 'AABBCC', counts: true }], t: '' }

test('switching sets back and forth keeps every pen that painted something', () => {
  // The cell is painted with 1000 before a pen has that id. The applied set gets the block that
  // starts there, so its only pen is the one in this cell.
  const start = planner((data) => {
    const day = emptyDay()
    day.slots[0] = 1000
    data.days['2026-03-01'] = day
  })
  let ids = 0
  const makeId = () => `made-${++ids}`
  const switched = produce(start, (data) => void applyPenSet(data, study, 'own', '이전 펜', makeId, 'now'))
  expect(switched.prefs.categories).toEqual([{ id: 1000, name: '국어', hex: 'AABBCC', counts: true }])
  expect(readPenSets(switched).map((set) => [set.name, set.base, set.pens.length])).toEqual([
    ['이전 펜', 0, 7],
    ['공부', 1000, 1],
  ])
  // Applying the set that is already in use must write nothing, hence the same object.
  expect(produce(switched, (data) => void applyPenSet(data, study, 'again', '', makeId, 'now'))).toBe(switched)
  const back = produce(switched, (data) => void switchPenSetIn(data, 'made-1', '이전 펜', makeId))
  expect(back.prefs.categories).toEqual(start.prefs.categories)
  expect(activePenSetOf(back)?.id).toBe('made-1')
  const removed = produce(back, (data) => {
    // The set in use cannot be removed; the other one can.
    expect(removePenSetIn(data, 'made-1')).toBe(false)
    expect(removePenSetIn(data, 'own')).toBe(true)
  })
  expect(effectivePens(removed).at(-1)).toEqual({ ...study.pens[0], id: 1000, retired: true })
})

test('a deleted pen rests until it is taken up again, and its id is never given away', () => {
  const data = planner((draft) => {
    const [gone, replaced] = draft.prefs.categories.splice(5, 2)
    retirePen(draft, gone!)
    // Any whole number as next marks the pen as replaced, which keeps 6 out of the resting pens.
    retirePen(draft, replaced!, 9)
    // Pen 5 is now both retired and known, yet must be listed once.
    rememberKnownPen(draft, gone!)
    rememberKnownPen(draft, { id: 20, name: '먼 펜', hex: '000000', counts: true })
  })
  expect(restingPens(data).map((pen) => pen.id)).toEqual([5, 20])
  // Known pens count too: the highest id in block 0 is 20, so 21 follows.
  expect(nextPenId(data)).toBe(21)
  const restored = produce(data, (draft) => {
    expect([restoreRetiredPen(draft, 6), restoreRetiredPen(draft, 5, 0)]).toEqual([false, true])
  })
  expect(restored.prefs.categories[0]).toMatchObject({ id: 5, name: '개인' })
  // A new day touches none of the four values that the list is remembered for.
  expect(effectivePens(produce(data, (draft) => void (draft.days.x = emptyDay())))).toBe(effectivePens(data))
})

test('the library lists each set once and deletes it for good', () => {
  const pens = [{ name: '펜', hex: 'aabbcc', counts: true }]
  let settings = saveSharedPenSet({ other: 1 }, 'b', ' 세트 ', pens, 't')!
  settings = saveSharedPenSet(settings, 'a', '세트', pens, 't')!
  // Both sets have the same content once the name is trimmed, so the lower id wins unless the
  // other is being edited.
  expect([null, 'b'].map((edited) => readSharedPenSets(settings, edited).map((set) => set.id))).toEqual([['a'], ['b']])
  expect(saveSharedPenSet(settings, 'c', '  ', pens, 't')).toBeNull()
  // The twin gets a mark as well, or it would appear in the list as soon as the first is gone.
  expect(deleteSharedPenSet(settings, 'a', 'u')).toEqual({
    other: 1,
    'penset.a': { del: 1, t: 'u' },
    'penset.b': { del: 1, t: 'u' },
  })
})

/*
 * Checks the pen edits against one planner whose day is painted with pens 0 and 6. The edits run
 * through produce, which leaves that shared planner as it was, so the cases do not disturb one
 * another. What is compared is the ids in list order, or the edit's own answer.
 */
import { expect, test } from 'vitest'
import { produce, produceWith } from '../base/produce.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { setSlotsIn } from './day.ts'
import { addPenIn, editPenIn, movePensIn, penUsedInDay, removePenIn, updatePenIn } from './pens.ts'

const DAY = '2026-03-02'
const painted = produce(emptyPlannerData() as PlannerData, (data) => {
  setSlotsIn(
    data,
    DAY,
    Array.from({ length: 144 }, (_, slot) => (slot < 3 ? 0 : slot < 5 ? 6 : -1)),
  )
})
const names = (data: PlannerData) => data.prefs.categories.map((pen) => pen.id)

test('a pen that changes from today on leaves painted days in their colour', () => {
  const { record, result } = produceWith(painted, (data) => editPenIn(data, 0, { hex: '#ff0000' }, 'forward'))
  expect([result, names(record)]).toEqual([7, [7, 1, 2, 3, 4, 5, 6]])
  expect(record.ext['pens-retired']).toEqual({ 0: { name: '집중 업무', hex: '8EDCD2', counts: true, next: 7 } })
  // Slots 0 to 2 still give 3 × 10 = 30 minutes after pen 0 has left the list. The 20 minutes of
  // pen 6 are missing from the total because its time does not count.
  expect([penUsedInDay(record, DAY), penUsedInDay(record, DAY, 6)]).toEqual([30, 20])
  // No slot is painted with pen 1, so it changes in place and keeps its id.
  expect(produceWith(painted, (data) => editPenIn(data, 1, { name: '회의' }, 'forward')).result).toBe(1)
})

test('a planner has one to twelve pens, and none gets the id of an earlier one', () => {
  const fill = (data: PlannerDraft) => Array.from({ length: 6 }, () => addPenIn(data))
  expect(produceWith(painted, fill).result).toEqual([7, 8, 9, 10, 11, null])
  // The call for pen 6 changes nothing, as it is the only one left by then.
  const last = produce(painted, (data) => [0, 1, 2, 3, 4, 5, 6].forEach((id) => removePenIn(data, id)))
  expect(names(last)).toEqual([6])
  expect(produceWith(last, (data) => addPenIn(data)).result).toBe(7)
})

test('a colour that cannot be read does not reach the planner', () => {
  // Compares identity: an edit that changes nothing must give back the very same object.
  expect(produce(painted, (data) => updatePenIn(data, 1, { hex: 'red' }))).toBe(painted)
})

/**
 * In the first row two moved pens stood before place 3, so they go in at 3 - 2 = 1 of the
 * remaining five. The second shows that list order wins over the order of the places.
 */
const moves: [places: number[], to: number, order: number[]][] = [
  [[0, 1], 3, [2, 0, 1, 3, 4, 5, 6]],
  [[6, 0], 99, [1, 2, 3, 4, 5, 0, 6]],
  [[9], 0, [0, 1, 2, 3, 4, 5, 6]],
]
for (const [places, to, order] of moves)
  test(`pens at ${places} moved to ${to} stand as ${order}`, () =>
    expect(names(produce(painted, (data) => movePensIn(data, places, to)))).toEqual(order))

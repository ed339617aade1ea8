import { expect, test } from 'vitest'
import { startTextWidth, timetableMenuHoverRect, timetableRuleShift } from './head.ts'

test('the heavy rule of the timetable begins behind the start hour', () => {
  expect([startTextWidth('9시'), startTextWidth(null), timetableRuleShift(null)]).toEqual([25, 0, 19])
  expect(Math.round(timetableRuleShift('9시'))).toBe(50)
  const plain = timetableMenuHoverRect(null)
  expect(Math.round((plain.x + plain.width) * 10) / 10).toBe(957.7)
})

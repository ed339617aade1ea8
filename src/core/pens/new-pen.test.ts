/*
 * Pins down that a new pen avoids the colours and names in use, and that a pending change keeps
 * only what differs from the pen.
 */
import { expect, test } from 'vitest'
import { mergePendingPenChange, newPenName, pickNewPenColour } from './new-pen.ts'

test('a new pen looks and is called like no other', () => {
  expect(pickNewPenColour([])).toBe('B9E4A8')
  expect(pickNewPenColour(['#b9e4a8'])).toBe('F5A7BA')
  expect(newPenName(['새 형광펜', '새 형광펜 3'])).toBe('새 형광펜 2')
})

test('a change that leads back to the pen as it is waits for nothing', () => {
  const pen = { name: '공부', hex: 'AABBCC' }
  const pending = mergePendingPenChange(pen, null, { name: '독서' })
  expect(pending).toEqual({ name: '독서' })
  expect(mergePendingPenChange(pen, pending, { hex: '#112233' })).toEqual({ name: '독서', hex: '112233' })
  // The patch replaces the pending name, and #aabbcc equals AABBCC once normalised.
  expect(mergePendingPenChange(pen, pending, { name: '공부', hex: '#aabbcc' })).toBeNull()
})

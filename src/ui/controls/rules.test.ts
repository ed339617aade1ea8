/*
 * Checks the rules for leaving a field, swiping a row and placing a floating panel with its tail.
 * The functions get plain strings and numbers, so nothing is rendered, and the expected results
 * follow from the sizes given here.
 */
import { describe, expect, test } from 'vitest'
import { swipeRowState } from '../lists/swipe.ts'
import { placeAtPoint, placeBeside } from '../overlays/place.ts'
import { tailOf } from '../overlays/tail.ts'
import { resolveFieldCommit } from './field-rules.ts'

describe('leaving a field', () => {
  // `commit` is what the owner is to be told, null for nothing; `shown` is what the field displays
  // afterwards. In the third row the value is neither `last` nor `before`, so it came from
  // elsewhere and wins. In the fourth it still equals `before`, so the typed text stays.
  const cases: [
    name: string,
    typed: string,
    value: string,
    last: string,
    before: string,
    commit: string | null,
    shown: string,
  ][] = [
    ['hands over new text', 'new', 'old', 'old', 'old', 'new', 'new'],
    ['hands over nothing twice', 'new', 'new', 'new', 'old', null, 'new'],
    ['shows what came from outside when nothing was typed', 'mine', 'theirs', 'mine', 'old', null, 'theirs'],
    ['keeps the typed text while its owner has not taken it yet', 'mine', 'old', 'mine', 'old', null, 'mine'],
    ['hands over nothing that is the value already', 'same', 'same', 'typed before', 'old', null, 'same'],
  ]
  for (const [name, typed, value, last, before, commit, shown] of cases)
    test(name, () => expect(resolveFieldCommit(typed, value, last, before)).toEqual({ commit, shown }))
})

describe('a row swiped to the left', () => {
  const cases: [name: string, position: number, speed: number, full: boolean, state: string][] = [
    ['deletes beyond half its width', -180, 0, true, 'delete'],
    ['only opens there without the full swipe', -180, 0, false, 'open'],
    ['opens past half of its actions', -45, 0, true, 'open'],
    ['opens with a quick flick', -10, -0.6, true, 'open'],
    ['closes otherwise', -30, -0.4, true, 'closed'],
  ]
  // The row is 300 wide and its actions 80: -180 lies beyond half the row (150), -45 past half the
  // actions (40). At -10 only the speed of -0.6 opens it, while -0.4 at -30 is too slow.
  for (const [name, position, speed, full, state] of cases)
    test(name, () => expect(swipeRowState(position, 300, 80, speed, full)).toBe(state))
})

describe('a floating panel', () => {
  const room = { width: 800, height: 600 }
  const size = { width: 200, height: 150 }
  test('opens at the pointer, and to its other side near the edges', () => {
    expect(placeAtPoint({ x: 100, y: 100 }, size, room)).toEqual({ x: 100, y: 100 })
    // From 790 a width of 200 would end at 990, outside the 800, so the panel ends at the pointer:
    // 790 - 200 = 590, and likewise 590 - 150 = 440.
    expect(placeAtPoint({ x: 790, y: 590 }, size, room)).toEqual({ x: 590, y: 440 })
  })
  test('stays in the window when it is larger than the room', () => {
    expect(placeAtPoint({ x: 400, y: 300 }, { width: 900, height: 700 }, room)).toEqual({ x: 8, y: 8 })
  })
  test('changes sides only where there is more room', () => {
    const anchor = { x: 300, y: 500, width: 40, height: 40 }
    // Below, it would start at 500 + 40 + 10 = 550 and end at 700, past the 600. Above, it starts
    // at 500 - 10 - 150 = 340. Centred on the anchor, x is 300 + 20 - 100 = 220.
    expect(placeBeside(anchor, size, { placement: 'below' }, room)).toEqual({ x: 220, y: 340, placement: 'above' })
    expect(placeBeside({ ...anchor, y: 200 }, size, { placement: 'below' }, room)).toMatchObject({ y: 250 })
  })
  test('keeps its tail on its edge when the window pushed it aside', () => {
    const below = { x: 0, y: 0, placement: 'below' } as const
    const under = (x: number) => tailOf({ x: x - 10, y: 0, width: 20, height: 20 }, below, size)
    // The anchor's middle is `x`. At 100 the tail points right at it; at -30 that would be off the
    // panel, so it stops at 17 and the start value shrinks from 24 to 4.
    expect(under(100)).toEqual({ along: 100, start: 24, end: 24 })
    expect(under(-30)).toEqual({ along: 17, start: 4, end: 24 })
  })
})

/*
 * Checks the picker's steps as plain state: each call takes a state and returns the next one, and
 * `chosenTime` tells what closing would store. Times are minutes of the day in steps of ten, up to
 * 1440 for midnight at its end.
 */
import { expect, test } from 'vitest'
import {
  chosenTime,
  lastFor,
  openTimePicker,
  readTyped,
  startAt,
  stepTime,
  takesRange,
  typeTime,
  unreadTime,
} from './picker.ts'
import { DAY_MINUTES, type TimeLogEntry } from './time-log.ts'

const nine: TimeLogEntry = { s: 540, e: 600 }

test('no time changes because its picker was opened', () => {
  const changed: TimeLogEntry[] = []
  // An end below its start is a range over midnight, so these pairs are tried too.
  for (let s = 0; s < DAY_MINUTES; s += 10)
    for (let e = 10; e <= DAY_MINUTES; e += 10) {
      if (s === e) continue
      const open = openTimePicker({ s, e }, nine)
      if (JSON.stringify(chosenTime(open)) !== JSON.stringify({ s, e })) changed.push({ s, e })
    }
  expect(changed).toEqual([])
})

test('only what a person typed is read as text', () => {
  const open = openTimePicker(null, nine)
  expect(chosenTime(open)).toEqual(nine)
  expect(chosenTime(typeTime(open, '9'))).toBe('9')
  expect(chosenTime(typeTime(open, ''))).toEqual(nine)
  expect([open, typeTime(open, '10-11'), typeTime(open, 'abc')].map(takesRange)).toEqual([true, true, false])
  // With an earlier time a blank text is kept, as it clears that time; without one the offered
  // range stands.
  expect(chosenTime(typeTime(openTimePicker(nine, nine), ''))).toBe('')
  for (const [unread, why] of [
    ['abc', 'format'],
    ['25:00', 'format'],
    ['9-25', 'range'],
  ] as const) {
    // On the way its first digits were a time.
    const typed = typeTime(typeTime(open, unread[0]!), unread)
    expect([readTyped(typed).range, chosenTime(lastFor(typed, 60)), unreadTime(typed)]).toEqual([nine, unread, why])
  }
  for (const start of ['16:00', '오후 4시', '16시부터']) {
    const typed = typeTime(openTimePicker(nine, nine), start)
    expect([chosenTime(typed), takesRange(typed)]).toEqual([start, false])
    // A start alone counts: 16:00 is 960, so its end becomes 1020 until a button moves it.
    expect(chosenTime(lastFor(typed, 30))).toEqual({ s: 960, e: 990 })
    expect(chosenTime(stepTime(typed, 'endHour', 1))).toEqual({ s: 960, e: 1080 })
  }
})

test('the end follows the start until it was chosen, and the day ends at midnight', () => {
  const open = openTimePicker(null, nine)
  expect(startAt(open, 877).range).toEqual({ s: 870, e: 930 })
  expect(startAt(lastFor(open, 120), 877).range).toEqual({ s: 870, e: 660 })
  const late = openTimePicker(null, { s: 1380, e: 1440 })
  expect(lastFor(late, 120).range.e).toBe(DAY_MINUTES)
  // From 24:00 the hour wraps to 0, which is raised to 10, the earliest end; the minutes do not
  // move there.
  expect([stepTime(late, 'endHour', 1).range.e, stepTime(late, 'endMinute', 1).range.e]).toEqual([10, DAY_MINUTES])
})

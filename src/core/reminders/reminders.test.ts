/*
 * Checks the path of a reminder from its written form to the list of what rings. Texts are parsed,
 * offered as quick choices or as the picker's start, and then judged against a fixed "now", a
 * device and a mode. Times go in and come out as texts, so the expectations read like stored data
 * and no test depends on the clock of the machine.
 */
import { expect, test } from 'vitest'
import type { Task } from '../records/types.ts'
import {
  defaultReminderTime,
  parseReminder,
  quickReminderChoices,
  reminderKey,
  remindersDue,
  reminderState,
  reminderTimeText,
} from './reminders.ts'

/**
 * The "!" only quiets the type checker: a mistyped time would come through as null, so pass valid
 * ones.
 */
const at = (text: string) => parseReminder(text)!
const task = (id: string, rm: string, more: Partial<Task> = {}): Task => ({ id, text: '약', mark: 0, rm, ...more })

test('only real times of the calendar are reminders', () => {
  // In order: a full form with a device, a 29 February outside a leap year, hour 24, an "@"
  // without a device, and nothing at all.
  const texts = ['2026-02-28T23:59@windows.0a1b2c3d', '2026-02-29T09:00', '2026-02-28T24:00', '2026-02-28T09:00@', '']
  expect(texts.map((text) => parseReminder(text) !== null)).toEqual([true, false, false, false, false])
  expect(reminderKey(at(texts[0]!))).toBe(texts[0])
})

/**
 * 10:03 and an hour is 11:03, which goes up to 11:05. At 23:30 the evening is no longer offered,
 * as that stops at 20:30, and the task's day is already tomorrow, so its morning is not listed
 * twice.
 */
const offers: [now: string, day: string, times: string[]][] = [
  ['2026-03-02T10:03', '2026-03-09', ['2026-03-02T11:05', '2026-03-02T21:00', '2026-03-03T09:00', '2026-03-09T09:00']],
  ['2026-12-31T23:30', '2027-01-01', ['2027-01-01T00:30', '2027-01-01T09:00']],
]
for (const [now, day, times] of offers)
  test(`at ${now} the times for a task of ${day} are ${times.join(', ')}`, () => {
    expect(quickReminderChoices(at(now), day).map(({ value }) => reminderTimeText(value))).toEqual(times)
  })

test('the picker starts with the present reminder, else in the morning of a later day, else in an hour', () => {
  const now = at('2026-03-02T23:30')
  const start = (day: string, current = null as string | null) =>
    reminderKey(defaultReminderTime(now, day, current === null ? null : at(current)))
  // The first start crosses midnight. The last keeps the present time but drops its device, since
  // a new pick belongs to no device yet.
  expect([start('2026-03-02'), start('2026-03-04'), start('2026-03-04', '2026-03-03T08:00@mac.1')]).toEqual([
    '2026-03-03T00:30',
    '2026-03-04T09:00',
    '2026-03-03T08:00',
  ])
})

test('what is done, struck, past or of another device does not ring', () => {
  const now = at('2026-03-02T09:00')
  const states = [
    task('a', '2026-03-02T09:01'),
    task('b', '2026-03-02T09:00'),
    task('c', '2026-03-03T09:00@mac.1'),
    task('d', '2026-03-03T09:00', { mark: 1 }),
    task('e', '2026-03-03T09:00', { cx: true }),
    task('f', '2026-03-03T09:00', { text: ' \u0085' }),
  ]
  // "b" is for exactly now, and only a later time is still to ring. "f" has a text of nothing but
  // space characters.
  expect(states.map((each) => reminderState(each, now, 'windows.1').kind)).toEqual([
    'here',
    'none',
    'elsewhere',
    'none',
    'none',
    'none',
  ])
  const planners: Parameters<typeof remindersDue>[0] = [
    { id: 'Q', days: { '2026-03-09': { tasks: states } } },
    { id: 'P', days: { '2026-03-02': { tasks: [task('x', '2026-03-02T09:01'), task('y', '2026-03-02T09:05')] } } },
  ]
  // Q is passed first, yet at 09:01 both planners have a task and P sorts before Q. The limit of 2
  // then cuts off "y" at 09:05.
  expect(remindersDue(planners, now, 'windows.1', 'owner', 2).map(({ id }) => id)).toEqual(['rm.P.X', 'rm.Q.A'])
})

test('what was carried on while it was partly done rings once, from where it stands now', () => {
  const time = '2026-03-05T09:00'
  const days = {
    '2026-03-02': { tasks: [task('a', time)] },
    '2026-03-03': { tasks: [task('b', time, { carriedFrom: 'A' })] },
  }
  const due = remindersDue([{ id: 'P', days }], at('2026-03-02T09:00'), 'windows.1')
  // Both copies are due at the same time, but "b" names "A" as its source, which takes "a" out.
  expect(due.map(({ id }) => id)).toEqual(['rm.P.B'])
})

// Nights on which clocks change, where people live.
import { onTestFinished, expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import {
  parseReminder,
  quickReminderChoices,
  reminderAtOf,
  reminderDate,
  reminderTimeText,
} from '../../core/reminders/reminders.ts'

/**
 * Moves the browser itself to another time zone through its debugging protocol, so Date follows
 * it. The zone holds for the session and is therefore lifted when the test ends.
 */
async function liveIn(timezoneId: string): Promise<void> {
  const session = cdp() as { send(method: string, parameters: object): Promise<unknown> }
  await session.send('Emulation.setTimezoneOverride', { timezoneId })
  onTestFinished(() => void session.send('Emulation.setTimezoneOverride', { timezoneId: '' }))
}

/**
 * In Los Angeles 02:00 becomes 03:00 in March, so an hour after 01:30 reads 03:30. In November
 * 01:40 comes twice, and the choice must move on to 02:40 instead of repeating it. Kathmandu shows
 * rounding: 23:28 gives 00:30, not 00:28.
 */
const nights: [zone: string, now: string, inAnHour: string][] = [
  ['America/Los_Angeles', '2028-03-12T01:30', '2028-03-12T03:30'],
  ['America/Los_Angeles', '2028-11-05T00:40', '2028-11-05T01:40'],
  ['America/Los_Angeles', '2028-11-05T01:40', '2028-11-05T02:40'],
  ['America/Santiago', '2027-09-04T23:30', '2027-09-05T01:30'],
  ['Asia/Kathmandu', '2028-02-29T23:28', '2028-03-01T00:30'],
]
for (const [zone, now, next] of nights)
  test(`an hour after ${now} in ${zone} it is ${next}`, async () => {
    await liveIn(zone)
    // The first quick choice is the one in an hour.
    expect(reminderTimeText(quickReminderChoices(parseReminder(now)!, now.slice(0, 10))[0]!.value)).toBe(next)
  })

// Before its moment a reminder counts as still to come, so a change of the day in between never takes it off the list.
const rings: [zone: string, asked: string, at: string][] = [
  ['Europe/Berlin', '2027-03-28T02:45', '2027-03-28T03:00'],
  ['Europe/Berlin', '2027-03-28T03:45', '2027-03-28T03:45'],
  ['Europe/Berlin', '2027-10-31T02:45', '2027-10-31T02:45'],
  ['Australia/Lord_Howe', '2027-10-03T02:10', '2027-10-03T02:30'],
  ['America/Santiago', '2027-09-05T00:20', '2027-09-05T01:00'],
]
for (const [zone, asked, at] of rings)
  test(`a reminder for ${asked} in ${zone} rings at ${at}`, async () => {
    await liveIn(zone)
    // Goes from text to a Date and back. A time that the clocks skip, such as 02:45 in Berlin,
    // must come out as the first minute after the gap, 03:00.
    expect(reminderTimeText(reminderAtOf(reminderDate(parseReminder(asked)!)))).toBe(at)
  })

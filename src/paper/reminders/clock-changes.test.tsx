// Nights on which clocks change, where people live.
import { onTestFinished, expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { parseReminder, quickReminderChoices, reminderTimeText } from '../../core/reminders/reminders.ts'

const nights: [zone: string, now: string, inAnHour: string][] = [
  ['America/Los_Angeles', '2028-03-12T01:30', '2028-03-12T03:30'],
  ['America/Los_Angeles', '2028-11-05T00:40', '2028-11-05T01:40'],
  ['America/Los_Angeles', '2028-11-05T01:40', '2028-11-05T02:40'],
  ['America/Santiago', '2027-09-04T23:30', '2027-09-05T01:30'],
  ['Asia/Kathmandu', '2028-02-29T23:28', '2028-03-01T00:30'],
]
for (const [timezoneId, now, next] of nights)
  test(`an hour after ${now} in ${timezoneId} it is ${next}`, async () => {
    const session = cdp() as { send(method: string, parameters: object): Promise<unknown> }
    await session.send('Emulation.setTimezoneOverride', { timezoneId })
    onTestFinished(() => void session.send('Emulation.setTimezoneOverride', { timezoneId: '' }))
    expect(reminderTimeText(quickReminderChoices(parseReminder(now)!, now.slice(0, 10))[0]!.value)).toBe(next)
  })

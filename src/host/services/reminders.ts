// Reminders of tasks as notifications of the desktop; where it shows none, as notices of the planner window.
import type { ReminderRecord } from '../../bridge/contract.ts'
import { isRecord } from '../../core/base/json.ts'
import { reminderPickerText } from '../../core/reminders/picker-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import type { ReadyThings } from '../windows/ready.ts'
import type { Host } from './host.ts'

const mostOfPlanner = 100
/** The planner window sends its list anew every hour, so what lies further ahead comes back. */
const furthestMs = 2 ** 31 - 1
/** Timers stand still while the computer sleeps; the time of day does not. */
const lookMs = 30_000

export function serveReminders({ bridge, clock, desktop, windows, snapshots }: Host, ready: ReadyThings): void {
  if (!desktop.can.notifications || snapshots) return
  const armed = new Map<string, ReminderRecord>()
  const shown = new Map<string, ReminderRecord>()
  let stopTimer = () => {}

  async function ring(record: ReminderRecord): Promise<void> {
    const { id, title, body } = record
    if (await desktop.notify({ id, title: title || 'Quillmoor', body })) return
    const text = [reminderPickerText('title'), title, body].filter(Boolean).join(' · ')
    if (await ready.tell({ text, button: translate('열기') })) openDay(record)
  }

  function openDay({ book, day }: ReminderRecord): void {
    const planner = windows.of('main')
    if (!planner) return
    windows.bringUp('main')
    bridge.push(planner, 'reminders.onOpen', { book, day })
  }

  function ringDue(): void {
    const now = clock.now().getTime()
    for (const record of armed.values()) {
      if (record.at > now) continue
      armed.delete(record.id)
      shown.set(record.id, record)
      void ring(record)
    }
    stopTimer()
    const next = Math.min(...Array.from(armed.values(), ({ at }) => at))
    if (Number.isFinite(next)) stopTimer = clock.after(next - now, ringDue)
  }
  clock.every(lookMs, ringDue)

  desktop.on('notificationClicked', ({ id }) => {
    const record = shown.get(id)
    if (record) openDay(record)
  })

  bridge.offer({ 'reminders.device': 'windows' })
  bridge.serve({
    'reminders.openSettings': async () => void (await desktop.outside.openSystemSettings('notifications')),
    'reminders.schedule'(_, book, records) {
      // What fell due while the computer slept is missing in the new list, and rings first.
      ringDue()
      const now = clock.now().getTime()
      const wanted = new Map<string, ReminderRecord>()
      for (const record of records.slice(0, mostOfPlanner)) {
        if (!isReminderOf(book, record)) continue
        // One that passed before this start rings late; one that rang a moment ago may still be on the list.
        const rang = shown.get(record.id)?.at === record.at
        if (!rang && record.at - now <= furthestMs) wanted.set(record.id, record)
      }
      for (const id of armed.keys()) if (id.startsWith(`rm.${book}.`) && !wanted.has(id)) armed.delete(id)
      for (const [id, record] of wanted) armed.set(id, record)
      ringDue()
    },
    'reminders.onOpen': () => {},
  })
}

const textUpTo = (value: unknown, most: number) => typeof value === 'string' && value.length <= most

function isReminderOf(book: string, record: unknown): record is ReminderRecord {
  if (!isRecord(record) || !textUpTo(record.id, 100)) return false
  const id = record.id as string
  const start = `rm.${book}.`
  return (
    id.startsWith(start) &&
    /^[0-9a-f-]{1,40}$/i.test(id.slice(start.length)) &&
    /^\d{4}-\d{2}-\d{2}$/.test(String(record.day)) &&
    textUpTo(record.task, 40) &&
    record.task !== '' &&
    textUpTo(record.title, 400) &&
    textUpTo(record.body, 200) &&
    textUpTo(record.sig, 600) &&
    Number.isFinite(record.at)
  )
}

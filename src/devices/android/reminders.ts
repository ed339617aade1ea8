// Reminders as notifications that the system keeps and shows, also while the app does not run.
import type { LocalNotificationSchema } from '@capacitor/local-notifications'
import type { RemindersService } from '../../bridge/members/reminders.ts'
import type { ReminderPermission, ReminderRecord } from '../../bridge/records.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { textTable } from '../../core/texts/text-table.ts'
import { Queues } from '../../services/data/pending.ts'
import { LinkQueue } from '../../services/links/handed-over.ts'
import { answerOf, logAs, send } from './calls.ts'
import { LocalNotifications, QuillmoorNative } from './plugins.ts'

const CHANNEL = 'reminders'
const channelText = textTable({ name: ['미리 알림', 'Reminders'], about: ['할 일 미리 알림', 'Task reminders'] })

/**
 * A word that isn't in this table, or a missing one, is reported as unsupported by permissionOf.
 */
const permissions: Partial<Record<string, ReminderPermission['permission']>> = {
  granted: 'authorized',
  denied: 'denied',
  prompt: 'notDetermined',
  'prompt-with-rationale': 'notDetermined',
}

export function phoneReminders(): RemindersService {
  const turns = new Queues()
  // A tap that starts the app is told once, long before a planner listens.
  const taps = new LinkQueue<{ book: string; day: string }>()
  // Set only after the channel was made, so a failed attempt is repeated at the next schedule.
  let hasChannel = false

  send(
    LocalNotifications.addListener('localNotificationActionPerformed', (action) => {
      // The extra is what notificationOf put in, but it comes back through the system without a
      // checked type. A tap without a text for the book or a proper day is dropped.
      const { book, day } = action?.notification?.extra ?? {}
      if (typeof book === 'string' && isDayKey(day)) taps.add({ book, day })
    }),
  )

  async function makeChannel(): Promise<void> {
    if (hasChannel) return
    await LocalNotifications.createChannel({
      id: CHANNEL,
      name: channelText('name'),
      description: channelText('about'),
      importance: 4,
      visibility: 1,
      vibration: true,
    })
    hasChannel = true
  }

  // Compares what the system still holds with the records: what matches stays untouched, the rest
  // is cancelled, and what is new or changed is set.
  async function schedule(book: string, records: readonly ReminderRecord[]): Promise<void> {
    const { notifications: pending = [] } = await answerOf(LocalNotifications.getPending())
    // The dot after the book matters: without it book A1 would also claim the reminders of A12.
    // Case is ignored on both sides.
    const isOwn = ({ extra }: (typeof pending)[number]) =>
      String(extra?.rid).toUpperCase().startsWith(`RM.${book.toUpperCase()}.`)
    // A planner that was brought in from a backup has the tasks of the one beside it: each rings once, for the planner opened last.
    const isTwin = ({ extra }: (typeof pending)[number]) =>
      records.some(({ task, at }) => task === extra?.task && at === extra.at)
    const own = pending.filter((one) => isOwn(one) || isTwin(one))
    const wanted = new Map(records.map((record) => [record.id, record]))
    // The filter also empties wanted: delete answers true for a match, which keeps the
    // notification and takes its record off the list. With r1 unchanged, r2 moved and r3 new, r2
    // is outdated, and r2 and r3 remain to be set. A twin has another rid, so it is outdated as
    // well.
    const outdated = own.filter(({ extra: { rid, sig, at } }) => {
      const record = wanted.get(rid)
      return !(record && record.sig === sig && record.at === at && wanted.delete(rid))
    })
    // Must come before scheduling: a changed reminder keeps its rid and so its number, and a later
    // cancel would remove the new one. A failure is only logged and the rest goes on.
    if (outdated.length > 0)
      await LocalNotifications.cancel({ notifications: outdated.map(({ id }) => ({ id })) }).catch(
        logAs('[reminders] cancel'),
      )

    // Filtered only after the cancelling, so an empty or wholly past list still clears what was
    // pending.
    const fresh = [...wanted.values()].filter(({ at }) => at > Date.now())
    if (fresh.length === 0) return
    const { permission, exactAlarms } = await permissionOf(LocalNotifications.checkPermissions())
    // Old reminders are gone by now even without permission; only setting new ones needs it.
    if (permission !== 'authorized') return
    await makeChannel().catch(logAs('[reminders] channel'))
    const notifications = fresh.map((record) => notificationOf(record, exactAlarms))
    await LocalNotifications.schedule({ notifications }).catch(logAs('[reminders] schedule'))
  }

  return {
    device: 'android',
    // Only looks, while request may make the system ask the person.
    permission: () => permissionOf(LocalNotifications.checkPermissions()),
    request: () => permissionOf(LocalNotifications.requestPermissions()),
    openSettings(which) {
      const opening =
        which === 'exactAlarm'
          ? LocalNotifications.changeExactNotificationSetting()
          : QuillmoorNative.openNotificationSettings()
      opening.catch(logAs('[reminders] settings'))
    },
    // One after the other: two runs at once would start from the same pending list and undo each
    // other's work.
    schedule: (book, records) => turns.run('schedule', () => schedule(book, records)),
    onOpen(listener) {
      taps.deliverTo(listener)
      return () => taps.deliverTo(null)
    },
  }
}

async function permissionOf(asked: Promise<{ display: string }>): Promise<ReminderPermission> {
  const { display = '' } = await answerOf(asked)
  // A system that doesn't name this right is taken to grant it.
  const { exact_alarm: exact = 'granted' } = await answerOf(LocalNotifications.checkExactNotificationSetting())
  return { permission: permissions[display] ?? 'unsupported', exactAlarms: exact === 'granted' }
}

/**
 * The extra is the memory for later: schedule compares rid, sig, at and task, and a tap reads book
 * and day.
 */
function notificationOf(record: ReminderRecord, exactAlarms: boolean): LocalNotificationSchema {
  const { id: rid, sig, at, book, day, task, title, body } = record
  return {
    id: notificationId(rid),
    title: title || 'Quillmoor',
    body,
    channelId: CHANNEL,
    smallIcon: 'ic_stat_reminder',
    iconColor: '#5A4AA0',
    schedule: { at: new Date(at), allowWhileIdle: true },
    // An exact one without the right to it would open the system's settings in the person's face.
    isExactNotification: exactAlarms,
    extra: { rid, sig, at, book, day, task },
  }
}

/** FNV-1a, cut down to the positive numbers that the system takes. */
function notificationId(text: string): number {
  // The same rid gives the same number in every run of the app, so no table of numbers has to be
  // stored.
  let hash = 0x811c9dc5
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 0x01000193)
  // The unsigned shift drops the sign and leaves 31 bits, at most 2147483647. An empty text gives
  // 1083068130, and a zero becomes 1.
  return hash >>> 1 || 1
}

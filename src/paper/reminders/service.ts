// Keeps the host informed of the reminders it has to ring, in every planner of the library.
import { getBridge } from '../../bridge/current.ts'
import type { ReminderPermission, ReminderRecord } from '../../bridge/records.ts'
import { sha256Hex } from '../../core/base/digest.ts'
import { messageOf } from '../../core/base/errors.ts'
import { entriesOf } from '../../core/base/tables.ts'
import { CLOCK_LOOK_MS, HOUR_MS } from '../../core/base/waits.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import {
  dueReminders,
  type DueReminder,
  missedReminders,
  parseReminder,
  type ReminderDays,
  reminderDate,
  remindersDue,
  type ReminderTime,
  reminderTimeText,
} from '../../core/reminders/reminders.ts'
import { notificationTitle, reminderText, reminderWhen } from '../../core/reminders/texts.ts'
import { taskDayLabel } from '../../core/texts/dates.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { usageCount, usageSettingChanged } from '../../core/usage/usage.ts'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { openOwnPage } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { whenAppReady } from '../../store/shared/app-ready.ts'
import { tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import { hasCalendarLink } from '../calendar-link/state.ts'
import { reminderNow, reminderStore, showReminders } from './state.ts'

const SOON_MS = 1000
/** The host takes no longer one. */
const LONGEST_SIGNATURE = 600

type Service = NonNullable<ReturnType<typeof getBridge>['reminders']>

const service = (): Service | null => getBridge().reminders ?? null

/** Days without a reminder are left out. A task that stands in the device's calendar rings by the calendar's alert. */
function reminderDaysOf(data: PlannerData): ReminderDays {
  const kept = entriesOf(data.days).flatMap(([day, { tasks }]) => {
    const own = tasks.filter((task) => task.rm && !hasCalendarLink(data, task.id))
    return own.length ? [[day, { tasks: own }] as const] : []
  })
  return Object.fromEntries(kept)
}

export function reminderRecordOf({ id, value, book, day, task, text }: DueReminder): ReminderRecord {
  const signature = [reminderTimeText(value), text, currentLanguage()].join('|')
  return {
    id,
    at: reminderDate(value).getTime(),
    title: notificationTitle(text),
    body: reminderText('body', { date: taskDayLabel(day) }),
    book,
    day,
    task,
    sig: signature.length > LONGEST_SIGNATURE ? sha256Hex(signature) : signature,
  }
}

const missedRecordOf = (reminder: DueReminder, now: ReminderTime): ReminderRecord => ({
  ...reminderRecordOf(reminder),
  body: reminderText('missed', { when: reminderWhen(reminder.value, now.day) }),
})

/** Set while changes wait for the host. */
let timer: ReturnType<typeof setTimeout> | undefined
/** The reminder days of planners that are not open, by their id in upper case. */
const known = new Map<string, ReminderDays>()
/** Planners that the host has a list of. */
const scheduled = new Set<string>()
/** A newer run ends the older ones. */
let run = 0
/** When a computer's program was last seen running before this start, until what it missed has been handed over. */
let awakeUntil: ReminderTime | null = null
const AWAKE_KEY = 'quillmoor.reminder.awake'
let zone = ''

/** Reminders stand in local time: in another time zone the host has to ring them at other moments. */
function lookAtClock(): void {
  const minute = reminderTimeText(reminderNow())
  if (minute !== reminderStore.getState().minute) {
    reminderStore.setState({ minute })
    storeText(AWAKE_KEY, minute)
  }
  const before = zone
  zone = Intl.DateTimeFormat().resolvedOptions().timeZone
  if (before && zone !== before) syncRemindersSoon(0)
}

export function syncRemindersSoon(delay = SOON_MS): void {
  if (!reminderStore.getState().available) return
  clearTimeout(timer)
  timer = setTimeout(syncNow, delay)
}

function syncNow(): void {
  clearTimeout(timer)
  timer = undefined
  void syncReminders()
}

export async function syncReminders(): Promise<void> {
  const reminders = service()
  const { available, device } = reminderStore.getState()
  const planner = plannerStore.getState()
  if (!reminders || !available || planner.status !== 'ready') return
  if (reminders.device === 'windows') return syncAllPlanners(reminders)
  if (planner.dataOf === null) return
  const due = dueReminders(planner.dataOf, reminderDaysOf(planner.data), reminderNow(), device)
  await schedule(reminders, planner.dataOf, due.map(reminderRecordOf))
}

async function syncAllPlanners(reminders: Service): Promise<void> {
  const own = ++run
  const planners: { id: string; days: ReminderDays }[] = []
  for (const { id } of plannerStore.getState().library.books) {
    const days = await remindersOf(id)
    if (own !== run) return
    // Of a planner that cannot be read now, the host keeps what it has.
    if (days) planners.push({ id, days })
  }
  const listed = new Set(plannerStore.getState().library.books.map(({ id }) => id))
  for (const id of known.keys()) if (![...listed].some((book) => book.toUpperCase() === id)) known.delete(id)

  const now = reminderNow()
  const { device } = reminderStore.getState()
  const missed = awakeUntil ? missedReminders(planners, awakeUntil, now, device) : []
  const due = remindersDue(planners, now, device)
  const lists = new Map<string, ReminderRecord[]>()
  for (const id of scheduled) if (!listed.has(id)) lists.set(id, [])
  for (const { id } of planners) lists.set(id, [])
  for (const reminder of missed) lists.get(reminder.book)?.push(missedRecordOf(reminder, now))
  for (const reminder of due) lists.get(reminder.book)?.push(reminderRecordOf(reminder))
  for (const [id, list] of lists) {
    if (own !== run) return
    if (!(await schedule(reminders, id, list))) continue
    if (listed.has(id)) scheduled.add(id)
    else scheduled.delete(id)
  }
  awakeUntil = null
}

async function remindersOf(id: string): Promise<ReminderDays | null> {
  const { dataOf, data } = plannerStore.getState()
  if (id.toUpperCase() === dataOf?.toUpperCase()) return reminderDaysOf(data)
  const kept = known.get(id.toUpperCase())
  if (kept) return kept
  const other = await plannerStore.peekBook(id, { needle: '"rm"' }).catch(() => null)
  const days = other && reminderDaysOf(other)
  if (days) known.set(id.toUpperCase(), days)
  return days
}

async function schedule(reminders: Service, book: string, records: readonly ReminderRecord[]): Promise<boolean> {
  try {
    await reminders.schedule(book, records)
    return true
  } catch (error) {
    console.error(`[reminders] ${messageOf(error)}`)
    return false
  }
}

const unsupported: ReminderPermission = { permission: 'unsupported', exactAlarms: true }

export async function refreshReminderPermission(): Promise<ReminderPermission> {
  const permission = (await service()?.permission()) ?? unsupported
  const before = reminderStore.getState().permission
  reminderStore.setState({ permission })
  if (before.permission !== permission.permission) syncRemindersSoon(0)
  return permission
}

export async function requestReminderPermission(): Promise<ReminderPermission> {
  const reminders = service()
  if (!reminders) return unsupported
  usageSettingChanged('reminders')
  const permission = await reminders.request()
  reminderStore.setState({ permission })
  syncRemindersSoon(0)
  return permission
}

/** A notification was clicked: the page with its task is shown. */
async function openReminderTarget({ book, day }: { book: string; day: DayKey }): Promise<void> {
  usageCount('reminder.tap')
  await whenAppReady()
  const { dataOf, library } = plannerStore.getState()
  if (dataOf !== book && library.books.some(({ id }) => id === book)) await plannerStore.activate(book)
  openOwnPage(day)
  tellWhoTypesOn()
}

/** Runs in the planner window, where the system shows notifications. */
export function startReminders(): () => void {
  const reminders = service()
  if (!reminders) return () => {}
  const hide = showReminders()
  awakeUntil = parseReminder(storedText(AWAKE_KEY))
  lookAtClock()

  const stops = [
    plannerStore.subscribe((state, before) => {
      if (state.dataOf !== before.dataOf)
        for (const id of [state.dataOf, before.dataOf]) if (id !== null) known.delete(id.toUpperCase())
      const changed =
        state.data !== before.data ||
        state.dataOf !== before.dataOf ||
        state.status !== before.status ||
        state.library.books !== before.library.books
      if (changed) syncRemindersSoon()
    }),
    plannerStore.subscribeBookWritten((id, data) => {
      if (id === plannerStore.getState().dataOf) return
      known.set(id.toUpperCase(), reminderDaysOf(data))
      syncRemindersSoon()
    }),
    // A phone runs no timer any more once the app is put away.
    getBridge().app?.onPause(() => timer !== undefined && syncNow()),
    reminders.onOpen((target) => void openReminderTarget(target)),
    // In the background no timer ran, and notifications may have been allowed in the system's settings.
    getBridge().app?.onResume(() => {
      lookAtClock()
      void refreshReminderPermission()
      syncRemindersSoon()
    }),
  ]
  const look = setInterval(lookAtClock, CLOCK_LOOK_MS)
  const hour = setInterval(() => void syncReminders(), HOUR_MS)
  void refreshReminderPermission().then(() => syncReminders())

  return () => {
    for (const stop of stops) stop?.()
    clearInterval(look)
    clearInterval(hour)
    clearTimeout(timer)
    run++
    known.clear()
    scheduled.clear()
    hide()
  }
}

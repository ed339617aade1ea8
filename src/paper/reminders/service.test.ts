/*
 * Runs the reminder service against a fake host and an in-memory library, and checks which records
 * reach the host. `start` installs the bridge, loads the planners and starts the service, then
 * returns a live map of the last list per planner. The fake calls itself `windows`, which leads
 * `syncReminders` through every planner in the library and not just the open one. The service
 * keeps its state in module variables, so the cleanup after a test has to stop it before the next
 * one starts.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { useBridge } from '../../bridge/current.ts'
import type { Bridge } from '../../bridge/contract.ts'
import type { ReminderPermission, ReminderRecord } from '../../bridge/records.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { setFeatureFlags } from '../../store/shared/features.ts'
import { emptyDay } from '../../core/records/day.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { startReminders, syncReminders } from './service.ts'
import { reminderStore } from './state.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookId, bookEntry, Folder, plannerWith, settle } from '../../store/testing.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText } from '../../core/records/planner.ts'

/**
 * Far in the future, so that under the real clock these reminders are still to come. The expected
 * body texts depend on it being a Monday.
 */
const DAY = '2099-03-02'
const taskId = (n: number) => `B0000000-0000-4000-8000-${String(n).padStart(12, '0')}`
/**
 * Task n rings at minute n of the hour: with 60 tasks and `09` that is 09:00 to 09:59. Ids start
 * at 0 in each planner, so two planners filled this way share them.
 */
const withTasks =
  (count: number, hour: string, text = '약 먹기') =>
  (data: PlannerDraft) => {
    const tasks = Array.from({ length: count }, (_, n) => {
      const minute = String(n % 60).padStart(2, '0')
      return { id: taskId(n), text, mark: 0, row: n, rm: `${DAY}T${hour}:${minute}` }
    })
    data.days[DAY] = { ...emptyDay(), tasks } as PlannerDraft['days'][string]
  }

let resume = () => {}
let putAway = () => {}
let permission: ReminderPermission
let stop = () => {}
/** The host takes nothing for this planner. */
let busy = ''
afterEach(() => {
  stop()
  busy = ''
  setFeatureFlags(false)
  useBridge(null)
})

async function start(
  planners: readonly ((data: PlannerDraft) => void)[],
  heard?: (records: readonly ReminderRecord[]) => void,
) {
  // A later hand-over replaces the planner's list, so tests clear the map to see only what comes
  // next.
  const lists = new Map<string, readonly ReminderRecord[]>()
  permission = { permission: 'authorized', exactAlarms: true }
  const reminders: Bridge['reminders'] = {
    device: 'windows',
    permission: async () => permission,
    request: async () => permission,
    openSettings() {},
    async schedule(book, records) {
      // Throws before the list is stored, so a refused planner leaves no trace in the map.
      if (book === busy) throw new Error('busy')
      lists.set(book, records)
      heard?.(records)
    },
    onOpen: () => () => {},
  }
  const onResume = (listener: () => void) => {
    resume = listener
    return () => {}
  }
  const onPause = (listener: () => void) => {
    putAway = listener
    return () => {}
  }
  // The bridge has to stand before `startReminders`, which does nothing when there is no reminder
  // service.
  useBridge({ reminders, app: { onResume, onPause } } as Bridge)
  const folder = new Folder()
  const entries = planners.map((_, n) => bookEntry(n + 1))
  planners.forEach((edit, n) => folder.files.set(bookId(n + 1), bookToText(plannerWith(`${n}`, edit))))
  // Planner 1 is the open one, so edits through `plannerStore` land there; the others are read
  // from their files.
  folder.files.set('library', libraryToText({ books: entries, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  stop = startReminders()
  await settle()
  // The start sets off a run of its own. A newer run ends older ones, so awaiting this one makes
  // sure the lists are complete.
  await syncReminders()
  return lists
}

test('the soonest reminders of all planners are handed over, and end with their task', async () => {
  const lists = await start([withTasks(60, '10'), withTasks(60, '09'), () => {}])
  const counts = () => [1, 2, 3].map((n) => lists.get(bookId(n))?.length)
  // 100 places go by time across planners: the 60 at 09 come first, and 40 remain for those at 10.
  // Equal task ids at different hours both count. The empty planner gets an empty list, not none.
  expect(counts()).toEqual([40, 60, 0])
  expect(lists.get(bookId(2))![0]).toMatchObject({
    title: '약 먹기',
    body: '3월 2일 (월) 할 일',
    day: DAY,
    task: taskId(0),
  })

  plannerStore.setMark(DAY, taskId(0), 1)
  await syncReminders()
  expect(lists.get(bookId(1))!.map(({ task }) => task)).not.toContain(taskId(0))
})

test('a planner and a backup of it that was brought in beside it ring once', async () => {
  const lists = await start([withTasks(2, '09'), withTasks(3, '09')])
  // Tasks 0 and 1 have the same id and minute in both planners and stay with the first; only task
  // 2, at 09:02, is left for the second.
  expect([1, 2].map((n) => lists.get(bookId(n))!.map(({ task }) => task))).toEqual([
    [taskId(0), taskId(1)],
    [taskId(2)],
  ])
})

test('a task that another device sent to the calendar does not ring twice', async () => {
  setFeatureFlags(true)
  const lists = await start([
    (data) => {
      withTasks(2, '09')(data)
      extSet(data, 'callink', taskId(0), { st: 'on' })
    },
  ])
  expect(lists.get(bookId(1))!.map(({ task }) => task)).toEqual([taskId(1)])
})

test('in another time zone the reminders are handed over anew, for the same hour there', async () => {
  // Only intervals are faked, and before the start, so that the service's clock look can be driven
  // by hand while its timeouts and the polling below run on.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  const lists = await start([withTasks(1, '09')])
  lists.clear()
  const zone = vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions')
  zone.mockReturnValue({ timeZone: 'Asia/Kathmandu' } as Intl.ResolvedDateTimeFormatOptions)
  onTestFinished(() => {
    zone.mockRestore()
    vi.useRealTimers()
  })
  vi.advanceTimersByTime(20_000)
  await expect.poll(() => lists.get(bookId(1))?.length).toBe(1)
})

test('what passed while the program was closed is told at the next start, and only then', async () => {
  const stored = new Map([['quillmoor.reminder.awake', '2099-03-02T08:59']])
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  })
  // Months count from 0, so this is 2 March, 09:01. The last sign of life is 08:59, which makes
  // 09:00 and 09:01 missed and 09:02 still to come.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2099, 2, 2, 9, 1) })
  onTestFinished(() => {
    vi.useRealTimers()
    vi.unstubAllGlobals()
  })
  const handed: unknown[] = []
  const lists = await start([withTasks(3, '09')], (records) =>
    handed.push(records.map(({ task, body }) => [task, body])),
  )
  const [passed, now, coming] = [0, 1, 2].map((n) => taskId(n))
  // The first hand-over is looked at because later runs replace the list without the missed ones.
  expect(handed[0]).toEqual([
    [passed, '지나간 알림 · 오늘 오전 9:00'],
    [now, '지나간 알림 · 오늘 오전 9:01'],
    [coming, '3월 2일 (월) 할 일'],
  ])
  await syncReminders()
  expect(lists.get(bookId(1))!.map(({ task }) => task)).toEqual([coming])
  expect(stored.get('quillmoor.reminder.awake')).toBe('2099-03-02T09:01')
})

test('what was changed in the system’s settings is known on coming back', async () => {
  await start([() => {}])
  permission = { permission: 'denied', exactAlarms: true }
  resume()
  await expect.poll(() => reminderStore.getState().permission.permission).toBe('denied')
})

test('a reminder that was set just before the app is put away is handed over at once', async () => {
  const lists = await start([withTasks(1, '09')])
  // Faked only after the start, so that the service's one-second delay is still pending when
  // `putAway` is called; pausing hands over only while such a timer waits.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  plannerStore.setReminder(DAY, taskId(0), `${DAY}T11:00`)
  putAway()
  await vi.waitFor(() => expect(new Date(lists.get(bookId(1))![0]!.at).getHours()).toBe(11))
})

test('a long task rings as well', async () => {
  const lists = await start([withTasks(1, '09', '아주 긴 할 일 '.repeat(200))])
  // The text has 1800 characters, so the signature would pass 600 and is replaced by its hash.
  const [record] = lists.get(bookId(1))!
  expect(record!.title).toMatch(/^아주 긴 할 일 .{60,70}…$/)
  expect(record!.sig.length).toBeLessThanOrEqual(600)
})

test('a failed planner does not keep the others silent', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const lists = await start([withTasks(1, '09'), withTasks(1, '10')])
  lists.clear()
  busy = bookId(1)
  await syncReminders()
  // The refusal for planner 1 is caught and logged, and the loop goes on to planner 2.
  expect([...lists.keys()]).toEqual([bookId(2)])
  expect(log).toHaveBeenCalledWith('[reminders] busy')
  log.mockRestore()
})

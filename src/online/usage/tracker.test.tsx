/*
 * Runs the usage tracker against a browser bridge whose shell is replaced, a folder in memory and
 * a clock that is set by hand. Before each test two planners full of a marker text are loaded and
 * consent is given, so every test starts with a tracker that may collect. What the tracker posts
 * lands in `posted`, and `status` decides how the receiver answers. The tests then compare the
 * posts with the preview and the stored state, through wipes, deletions and failures.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge as installBridge } from '../../bridge/current.ts'
import { produce } from '../../core/base/produce.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText } from '../../core/records/planner.ts'
import { buildDemoPlanner } from '../../core/samples/demos/build.ts'
import { USAGE_KEYS } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, bookId, Folder } from '../../store/testing.ts'
import { setUsageConsent, setUsageEnabled } from './consent.ts'
import { newStatsNumber, setStatsUserIdProvider } from './identity.ts'
import { UsageTracker } from './tracker.ts'

const INSTALL = '3f2b8c1e-7a54-4d09-9c66-52e1b0a7d843'
/**
 * Stands for everything a person writes; finding it in a post or in the stored state means that
 * content got out.
 */
const MARKER = 'zzsecret'
const DAY_MS = 86_400_000

let posted: string[]
/**
 * May answer with a promise, so that a test can keep a post hanging.
 */
let status: () => number | Promise<number>
let ping: boolean
let tracker: UsageTracker
let folder: Folder

/** The marker stands in every text of the planner, and in every name by which a record points to something. */
const marked = produce(buildDemoPlanner('deco', new Date(2026, 2, 2)).data, function mark(record: object) {
  // Goes down through lists and nested records. The check for a value comes first because null is
  // an 'object' too.
  for (const [name, value] of Object.entries(record))
    if (value && typeof value === 'object') mark(value)
    else if (
      typeof value === 'string' &&
      /^(text|name|title|comment|goal|review|memo|mottoText|look|k|sz|mk|dt)$/.test(name)
    )
      Object.assign(record, { [name]: value + MARKER })
})

beforeEach(async () => {
  // Only Date is faked, so timers and promises run on. Months count from 0: this is noon on
  // Sunday, 8 March 2026, and one day later a new week has begun.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 8, 12) })
  localStorage.clear()
  ;[posted, status, ping] = [[], () => 204, true]
  const bridge = createBrowserBridge()
  const shell = {
    ...bridge.shell,
    usage: async () => ({ flag: true, qa: false, target: 'mock' as const, region: 'KR' }),
    // `ping` is read at each call, so a test can switch it after the bridge is installed.
    telemetry: async () => ({ enabled: ping, installId: INSTALL, lastPingDay: '', hasReceiver: true }),
    async usagePost(batch: string) {
      posted.push(batch)
      return status()
    },
  }
  installBridge({ ...bridge, shell })
  folder = new Folder()
  const books = [1, 2].map((n) => bookEntry(n, { name: MARKER }))
  for (const { id } of books) folder.files.set(id, bookToText(marked))
  folder.files.set('library', libraryToText({ books, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  tracker = new UsageTracker()
  // Comes last, because it asks the installed bridge whether statistics are offered at all.
  await setUsageConsent('yes')
})
afterEach(() => vi.useRealTimers())

const reports = () => posted.flatMap((batch) => JSON.parse(batch))
const stored = () => localStorage.getItem(USAGE_KEYS.state)
/**
 * Every report has a fresh `rid`, so it is blanked before two of them are compared.
 */
const withoutId = (report: object) => ({ ...report, rid: '' })

test('what arrives is what the preview showed, and holds nothing that was written', async () => {
  await tracker.tick()
  tracker.active()
  // From here to the view, the marker is given where the tracker expects names.
  tracker.count(`sticker.place/${MARKER}/${MARKER}`)
  tracker.pageEdit(MARKER, bookId(1))
  tracker.error(MARKER)
  tracker.view(MARKER)
  // Emptied after the first tick, so that the check below shows that a second one on the same day
  // does not touch the folder.
  folder.log.length = 0
  await tracker.tick()
  expect(folder.log).toEqual([])
  const { today, week } = JSON.parse(await tracker.previewJson())
  // Two planners are loaded, and the report gives a range in place of the number.
  expect(week.st['app.books']).toBe('2-5')

  vi.setSystemTime(Date.now() + DAY_MS)
  await tracker.tick()
  expect(reports().map(({ k }) => k)).toEqual(['week', 'day', 'week'])
  // After the first week's report come the day and the week that the preview had shown.
  expect([withoutId(reports()[1]), reports()[2].st]).toEqual([withoutId(today), week.st])
  expect([...posted, stored()].join()).not.toMatch(new RegExp(`${MARKER}|${bookId(1)}`, 'i'))
})

test.each([
  ['a no', () => setUsageConsent('no')],
  ['switching the ping off', () => setUsageEnabled((ping = false))],
  ['a new number', newStatsNumber],
])('%s empties the tracker, also in the middle of a tick', async (_, wipe) => {
  let fail = (_status: number) => {}
  // Keeps the post open until `fail` is called, which puts the wipe between sending and answer.
  status = () => new Promise((answer) => (fail = answer))
  tracker.count('task.add')
  const ticking = tracker.tick()
  await vi.waitUntil(() => posted.length)
  await wipe()
  fail(500)
  await ticking
  // Would write back whatever the tracker still held, so the null below shows that its memory is
  // empty too.
  tracker.save()
  expect([stored(), JSON.parse(await tracker.previewJson())]).toMatchObject([null, { today: null, queued: [] }])
})

test('a deletion names both ids and ends them; one that fails changes nothing', async () => {
  // The id shows its epoch: 32 zeros for epoch 0, 32 ones for epoch 1.
  setStatsUserIdProvider((epoch) => String(epoch).repeat(32))
  status = () => 500
  expect(await tracker.requestDeletion()).toBe(false)
  status = () => 200
  expect(await tracker.requestDeletion()).toBe(true)
  await tracker.tick()
  const wish = { s: 2, k: 'delete', iid: INSTALL, uid: '0'.repeat(32) }
  // The refused and the accepted request carry the same ids. Only the report after them has a new
  // install number and epoch 1.
  expect(reports()).toMatchObject([wish, wish, { iid: expect.not.stringMatching(INSTALL), uid: '1'.repeat(32) }])
})

test('after a failure it waits an hour, and after a 410 a month', async () => {
  const tickAfter = async (ms: number) => {
    vi.setSystemTime(Date.now() + ms)
    tracker.count('task.add')
    await tracker.tick()
    return posted.length
  }
  status = () => 500
  // The second attempt comes after 3,000,000 ms, which is 50 minutes, so still only one post.
  expect([await tickAfter(0), await tickAfter(3_000_000)]).toEqual([1, 1])
  status = () => 410
  // Another 700,000 ms make 3,700,000, just over the hour, and the second post goes out and gets
  // the 410. After 29 days there is still no third.
  expect([await tickAfter(700_000), await tickAfter(29 * DAY_MS)]).toEqual([2, 2])
  // What was counted during the long pause is not kept.
  expect(JSON.parse(stored()!).c).toEqual({})
  // 29 and 2 days make 31, and the month is over.
  expect(await tickAfter(2 * DAY_MS)).toBe(3)
})

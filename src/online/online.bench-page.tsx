// Polls, ticks, types and applies events beside a full planner; see `online.bench.ts`.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../tests/bench/full-planner.ts'
import { createBrowserBridge } from '../bridge/browser.ts'
import { useBridge as installBridge } from '../bridge/current.ts'
import { produce } from '../core/base/produce.ts'
import { randomUuid } from '../core/base/ids.ts'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { applyPartnerEvents } from '../core/partner/apply-events.ts'
import { buildPartnerPlanner } from '../core/partner/build.ts'
import type { PartnerEvent } from '../core/partner/events.ts'
import { SAMPLE_PLAN_CODE, samplePlan } from '../core/partner/sample-plan.ts'
import { libraryToText } from '../core/records/library.ts'
import type { DayKey, PlannerData } from '../core/records/types.ts'
import { PageFace } from '../paper/page-face.tsx'
import { plannerStore } from '../store/planner-store.ts'
import { bookEntry, Folder } from '../store/testing.ts'
import { pollAll } from './partner/polling.ts'
import { setUsageConsent } from './usage/consent.ts'
import { usageTracker } from './usage/tracker.ts'
import { startTracking } from './usage/tracking.ts'

/**
 * Installs a bridge with fixed answers for usage and telemetry, then gives consent, so that the
 * tracker runs in the page without a real host. The bridge has to be in place before the consent
 * is set.
 */
async function agree(): Promise<void> {
  const bridge = createBrowserBridge()
  const record = { enabled: true, installId: randomUuid().toLowerCase(), lastPingDay: '', hasReceiver: false }
  const usage = async () => ({ flag: false, qa: true, target: null, region: null })
  installBridge({ ...bridge, shell: { ...bridge.shell, usage, telemetry: async () => record } })
  await setUsageConsent('yes')
}

/**
 * Counts the reads of planner files in one forced round of polling together with one tick. Two
 * books share the same full text, so the load has more than the active planner to deal with.
 */
export async function filesRead(years: number): Promise<number> {
  const [folder, { text }, books] = [new Folder(), fullPlanner(years), [bookEntry(1), bookEntry(2)]]
  for (const { id } of books) folder.files.set(id, text)
  folder.files.set('library', libraryToText({ books, activeID: books[0]!.id, sampleSeeded: true }))
  await plannerStore.load(folder)
  await agree()
  // The first tick of a week makes its report, and reads them all.
  await usageTracker().tick()
  // Drops what the load and the first tick have logged, so that only the round below is counted.
  folder.log.length = 0
  // Both run at once, as they may in the app, and their reads end up in the same log.
  await Promise.all([pollAll('force'), usageTracker().tick()])
  return folder.log.filter((line) => line.startsWith('read')).length
}

const ROUNDS = 15
const KEYS = 20

/**
 * The middle of the sorted results, which a single slow round cannot shift far. `rounds` must be
 * odd: 15 gives index 7, while 4 would give 1.5 and so undefined.
 */
const medianOf = (measure: () => number, rounds = ROUNDS) =>
  Array.from({ length: rounds }, measure).toSorted((a, b) => a - b)[(rounds - 1) / 2]!

/**
 * Answers a ratio, not a time: what typing costs with tracking on, divided by what it costs with
 * it off. 1 means that counting keys costs nothing.
 */
export async function typing(years: number): Promise<number> {
  const { entry, data, day } = fullPlanner(years)
  plannerStore.useMemoryBook(entry, data)
  await agree()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // `flushSync` puts the page in the document before the clock starts, so its first render is not
  // measured.
  flushSync(() => root.render(<PageFace kind="daily" day={day} week={day} front={null} />))
  const field = document.body.appendChild(document.createElement('textarea'))
  const { id } = data.days[day]!.tasks[0]!
  // The planner's window listens for keys in any case, which costs more than counting them.
  addEventListener('keydown', () => {}, true)
  // Times 20 keys. Each one sends a keydown, writes the task's text and renders at once. The text
  // starts again at one letter in every run, so all runs do the same work.
  function type(): number {
    const start = performance.now()
    for (let key = 1; key <= KEYS; key++) {
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }))
      flushSync(() => plannerStore.setTaskText(day, id, 'a'.repeat(key)))
      // Reading a rectangle makes the browser finish the layout, which brings that cost inside the
      // measured time.
      document.body.getBoundingClientRect()
    }
    return performance.now() - start
  }
  // Before and after, so that neither side gains from coming second.
  return medianOf(() => {
    const before = type()
    const stop = startTracking()
    // Two runs with tracking stand between two without. If the outer ones take 10 ms each and the
    // inner ones 21 ms together, the result is 21 / 20 = 1.05.
    const counted = type() + type()
    stop()
    // The second plain run happens here, after `stop()`; moving it above that call would count
    // keys in it too.
    return counted / (before + type())
  }, 101)
}

/**
 * The planner with the sample plan worked into it, beginning on `day`, so that the events have a
 * plan to meet.
 */
function withPlan(data: PlannerData, day: DayKey): PlannerData {
  const order = { code: SAMPLE_PLAN_CODE, sandbox: false, start: null, created: `${day}T00:00:00Z`, today: day }
  return produce(data, buildPartnerPlanner(samplePlan(day), order).prepare)
}

/**
 * Each poll is applied to the result of the one before. The planner is an argument, so building it
 * with `withPlan` is over before the clock starts.
 */
function applyingMs(data: PlannerData, ...polls: (readonly PartnerEvent[])[]): number {
  const start = performance.now()
  for (const events of polls) data = produce(data, (draft) => applyPartnerEvents(draft, events, 540))
  return performance.now() - start
}

/** They come one after the other: the first one of a plan also makes the table of marks, and the clock of a page is too coarse for one. */
export function oneEvent(years: number): number {
  const { data, day } = fullPlanner(years)
  const at = `${day}T01:00:00Z`
  const lecture = { itemId: 'l0', kind: 'lecture', status: 'completed', at, startedAt: `${day}T00:20:00Z`, endedAt: at }
  // Twenty polls of one event each. They report the same lecture, but the keys `k0` to `k19` keep
  // them distinct.
  const polls = Array.from({ length: 20 }, (_, n) => [{ ...lecture, key: `k${n}` }])
  // Divided by the 20 polls, this is the time for one event. Every round starts from a freshly
  // prepared planner.
  return medianOf(() => applyingMs(withPlan(data, day), ...polls) / polls.length, 31)
}

/**
 * Answers how much longer 5,000 events take than 500. The events carry a title and a date but no
 * `itemId`, so they have to be matched by those.
 */
export function manyByTitle(years: number): number {
  const { data, day } = fullPlanner(years)
  const { title } = samplePlan(day).days[0]!.items.at(-1)!
  const events = Array.from({ length: 5000 }, (_, n) => {
    // Spreads the events over 21 days: number 20 falls 20 days after `day`, and number 21 is back
    // on `day`.
    const date = addDaysToKey(day, n % 21)
    return { key: `k${n}`, kind: 'quiz', status: 'completed', at: `${day}T01:00:00Z`, title, date }
  })
  return medianOf(() => {
    // Both sides start from the same prepared planner, so the ratio depends on the number of
    // events alone.
    const planner = withPlan(data, day)
    return applyingMs(planner, events) / applyingMs(planner, events.slice(0, 500))
  }, 5)
}

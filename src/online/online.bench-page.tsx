// Polls, ticks and types beside a full planner; see `online.bench.ts`.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../tests/bench/full-planner.ts'
import { createBrowserBridge } from '../bridge/browser.ts'
import { useBridge as installBridge } from '../bridge/current.ts'
import { randomUuid } from '../core/base/ids.ts'
import { libraryToText } from '../core/records/library.ts'
import { PageFace } from '../paper/page-face.tsx'
import { plannerStore } from '../store/planner-store.ts'
import { bookEntry, Folder } from '../store/testing.ts'
import { pollAll } from './partner/polling.ts'
import { setUsageConsent } from './usage/consent.ts'
import { usageTracker } from './usage/tracker.ts'
import { startTracking } from './usage/tracking.ts'

async function agree(): Promise<void> {
  const bridge = createBrowserBridge()
  const record = { enabled: true, installId: randomUuid().toLowerCase(), lastPingDay: '', hasReceiver: false }
  const usage = async () => ({ flag: false, qa: true, target: null, region: null })
  installBridge({ ...bridge, shell: { ...bridge.shell, usage, telemetry: async () => record } })
  await setUsageConsent('yes')
}

export async function filesRead(years: number): Promise<number> {
  const [folder, { text }, books] = [new Folder(), fullPlanner(years), [bookEntry(1), bookEntry(2)]]
  for (const { id } of books) folder.files.set(id, text)
  folder.files.set('library', libraryToText({ books, activeID: books[0]!.id, sampleSeeded: true }))
  await plannerStore.load(folder)
  await agree()
  // The first tick of a week makes its report, and reads them all.
  await usageTracker().tick()
  folder.log.length = 0
  await Promise.all([pollAll('force'), usageTracker().tick()])
  return folder.log.filter((line) => line.startsWith('read')).length
}

const ROUNDS = 15
const KEYS = 20

export async function typing(years: number): Promise<number> {
  const { entry, data, day } = fullPlanner(years)
  plannerStore.useMemoryBook(entry, data)
  await agree()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<PageFace kind="daily" day={day} week={day} front={null} />))
  const field = document.body.appendChild(document.createElement('textarea'))
  const { id } = data.days[day]!.tasks[0]!
  function type(): number {
    const start = performance.now()
    for (let key = 1; key <= KEYS; key++) {
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', bubbles: true }))
      flushSync(() => plannerStore.setTaskText(day, id, 'a'.repeat(key)))
      document.body.getBoundingClientRect()
    }
    return performance.now() - start
  }
  // Before and after, so that neither side gains from coming second.
  const ratios = Array.from({ length: ROUNDS }, () => {
    const before = type()
    const stop = startTracking()
    const counted = type() + type()
    stop()
    return counted / (before + type())
  })
  return ratios.toSorted((a, b) => a - b)[(ROUNDS - 1) / 2]!
}

// The real host for tests: on a folder of its own, with the recorded desktop and a clock set by hand.
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setPadScales } from '../../core/pads/geometry.ts'
import { setLanguage } from '../../core/texts/translate.ts'
import { createHandClock } from '../../services/clock.ts'
import { AppSettings } from '../../services/data/app-settings.ts'
import { PendingWork } from '../../services/data/pending.ts'
import { PlannerFiles } from '../../services/data/planners.ts'
import { createHostBridge } from '../bridge/calls.ts'
import { ViewWindows } from '../bridge/windows.ts'
import { checkText } from '../data/check.ts'
import {
  createRecordedDesktop,
  type RecordedDesktop,
  type RecordedOptions,
  type RecordedWindow,
} from '../desktop/recorded.ts'
import { DataFolder } from '../data/folder.ts'
import { installLockGate } from '../lock/gate.ts'
import { runHost } from '../main.ts'
import { serveBus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'
import { serveSharedState } from '../services/shared-state.ts'
import { servePlannerWindow } from '../windows/planner.ts'
import { isRecord } from '../../core/base/json.ts'
import { claimInstance } from './instance.ts'

export interface TestHostOptions extends RecordedOptions {
  args?: string[]
  env?: Record<string, string>
  /** The content of app-settings.json. */
  settings?: unknown
  /** The content of window-state.json. */
  windowState?: unknown
  /** The folder is empty, and the welcome opens in the planner's place. */
  newOwner?: boolean
}

const since = '2026-01-01T00:00:00Z'
const ownPlanner = { id: '0B1C2D3E-0000-4000-8000-0000000000FF', name: 'Days', start: since, created: since, cover: 0 }

export async function startTestHost({
  args = [],
  env = {},
  settings = {},
  windowState,
  newOwner,
  ...options
}: TestHostOptions = {}) {
  const root = await mkdtemp(join(tmpdir(), 'host-'))
  await writeFile(
    join(root, 'app-settings.json'),
    JSON.stringify(isRecord(settings) && !newOwner ? { onboardingDone: true, ...settings } : settings),
  )
  if (windowState) await writeFile(join(root, 'window-state.json'), JSON.stringify(windowState))
  if (!newOwner) await writeFile(join(root, 'library.json'), JSON.stringify({ books: [ownPlanner] }))
  const clock = createHandClock('2026-03-01T09:00:00')
  const desktop = createRecordedDesktop(options)
  await runHost({
    dataFolder: root,
    args,
    env: { QUILLMOOR_NO_NEWS: '1', ...env },
    clock,
    startDesktop: async () => desktop,
  })
  const planner = desktop.windows.all()[0]!
  await settled()
  await drawViews(desktop)
  const veil = drawVeils(planner)
  return {
    root,
    veil,
    clock,
    desktop,
    planner,
    open: async (view: string) => desktop.windows.open({ view: { view } }),
    heard,
    /** As the program's later starts do: null once this one has heard of their arguments. */
    startAgain: (...again: string[]) => claimInstance(new DataFolder(root), again),
    async end() {
      desktop.program.quit()
      planner.send('window.close')
      while (!desktop.notes.some(({ asked }) => asked === 'program.end')) await settled()
      installLockGate(null)
      setLanguage('ko')
      setPadScales({})
      await rm(root, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}

/** The parts of a host that has no window yet, for what no view asks for so far. */
export async function createTestParts() {
  const root = await mkdtemp(join(tmpdir(), 'host-'))
  const folder = new DataFolder(root)
  const clock = createHandClock('2026-03-01T09:00:00')
  const desktop = createRecordedDesktop()
  const windows = new ViewWindows(desktop)
  const bridge = createHostBridge({ windows: () => windows.all() })
  const pending = new PendingWork()
  const settings = await AppSettings.load(folder.files, pending)
  const planners = new PlannerFiles({ files: folder.files, pending, now: clock.now, check: checkText })
  const shared = { desktop, bridge, windows, clock, folder, pending, settings, planners }
  const host: Host = { ...shared, language: 'ko', env: {}, snapshots: false }
  const bus = serveBus(host)
  const planner = servePlannerWindow(host, { bus, shared: serveSharedState(host), attach: () => {} })
  desktop.serveViews(bridge)
  return {
    ...host,
    clock,
    desktop,
    bus,
    planner,
    find: (view: string) => desktop.windows.all().find((window) => window.view() === view),
    async end() {
      await pending.idle()
      await rm(root, { recursive: true, force: true })
    },
  }
}

/** Planner and palette have drawn themselves and say so, as their views do. */
export async function drawViews({ windows }: RecordedDesktop): Promise<void> {
  for (const window of windows.all()) {
    const { width, height } = window.bounds()
    if (window.view() === 'main') window.send('window.reportViewport', width, height)
    if (window.view() === 'rings') window.listen('rings.onLayout')
    if (window.view() === 'palette') window.send('palette.setSize', 90, 560, { edge: 'right', shrunk: false })
  }
  await settled()
}

/** The planner covers its page when it is told to, and says so; a slow one only when `drawn` is called. */
function drawVeils(planner: RecordedWindow) {
  const veil = { slow: false, drawn: () => planner.send('window.covered') }
  const { push } = planner
  planner.push = (name, value) => {
    push(name, value)
    const [message] = value as [{ type?: string; payload?: { phase?: string } }?]
    if (message?.type === 'window.morph' && message.payload?.phase === 'out' && !veil.slow) veil.drawn()
  }
  return veil
}

/** A press on the planner's own close button; its page has nothing left to save. */
export function closePlanner(planner: RecordedWindow): void {
  planner.send('window.close')
  planner.send('window.close')
}

/** What a window has heard under one name. */
export const heard = (window: RecordedWindow, name: string) =>
  window.pushed.filter(([pushed]) => pushed === name).map(([, args]) => (args as unknown[])[0])

export type TestHost = Awaited<ReturnType<typeof startTestHost>>

/** Lets everything run that waits for nothing but its turn. */
export const settled = () => new Promise((done) => setTimeout(done, 20))

// The host from start to end, one step a line.
import { version } from '../core/version.ts'
import { createHostBridge } from './bridge/calls.ts'
import { ViewWindows } from './bridge/windows.ts'
import { DataFolder } from './data/folder.ts'
import { PendingWork } from './data/pending.ts'
import { PlannerFiles } from './data/planners.ts'
import { UndoJournal } from './data/undo-journal.ts'
import type { Desktop } from './desktop/contract.ts'
import { snapFolder, takeSnapshots } from './snap/run.ts'
import type { Clock } from './start/clock.ts'

export interface HostSurroundings {
  /** The data folder's path. */
  dataFolder: string
  args: readonly string[]
  env: Readonly<Record<string, string | undefined>>
  clock: Clock
  /** Starts the window system once the folder is this program's own. */
  startDesktop(folder: DataFolder): Promise<Desktop>
}

/** Starts everything; ends once the planner window is open. */
export async function runHost({ dataFolder, args, env, clock, startDesktop }: HostSurroundings): Promise<Desktop> {
  const pictures = snapFolder(args)
  const folder = new DataFolder(dataFolder)
  await folder.ensure()
  const pending = new PendingWork()
  const planners = new PlannerFiles({ folder, pending, now: clock.now })
  const journal = new UndoJournal(folder, pending)

  const desktop = await startDesktop(folder)
  const windows = new ViewWindows(desktop)
  const bridge = createHostBridge({ windows: () => windows.all(), snapshots: pictures !== null })
  bridge.offer({
    kind: 'desktop',
    platform: desktop.program.facts.platform,
    version,
    qaBuild: false,
    'snap.active': ({ view }) => view === 'snap' || view === 'print',
  })
  bridge.serve({
    'storage.readLibrary': () => planners.readLibrary(),
    'storage.readBook': (_, id) => planners.readBook(id),
    'storage.listBooks': () => planners.listBooks(),
    'storage.writeLibrary': (_, text) => planners.writeLibrary(text),
    'storage.writeBook': (_, id, text) => planners.writeBook(id, text),
    'storage.deleteBook': (_, id) => planners.deleteBook(id),
    'storage.readShared': () => planners.readShared(),
    'storage.writeShared': (_, text, revision) => planners.writeShared(text, revision),
    'undoJournal.read': (_, id) => journal.read(id),
    'undoJournal.write': (_, id, text) => journal.write(id, text),
    'undoJournal.remove': (_, id) => journal.remove(id),
  })
  desktop.serveViews(bridge)

  if (pictures !== null) {
    const failed = await takeSnapshots(pictures, { desktop, bridge, only: env.SNAP_ONLY })
    await desktop.program.end(failed > 0 ? 1 : 0)
    return desktop
  }

  const end = async () => {
    await Promise.race([pending.idle(), new Promise<void>((done) => clock.after(5000, done))])
    await desktop.program.end()
  }
  desktop.on('quitting', () => void end())
  desktop.on('windowsGone', () => void end())

  const planner = await desktop.windows.open({ view: { view: 'main' }, title: 'Quillmoor' })
  planner.show()
  return desktop
}

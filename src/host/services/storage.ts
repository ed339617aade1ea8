// The bridge's way to the data folder: planners, shared settings, undo journals and what synchronising keeps.
import { hostname, userInfo } from 'node:os'
import { sameJson } from '../../core/base/same.ts'
import { parseLibraryText } from '../../core/records/library.ts'
import { dataFiles } from '../../services/data/names.ts'
import type { PlannerFiles } from '../../services/data/planners.ts'
import { SyncSettingsFile } from '../../services/data/sync.ts'
import { UndoJournal } from '../../services/data/undo-journal.ts'
import type { Caller } from '../bridge/calls.ts'
import { asciiJson } from '../data/ascii-json.ts'
import { checkText, expectLargeText } from '../data/check.ts'
import { SyncFiles } from '../data/sync-files.ts'
import type { Host } from './host.ts'

/** Whoever goes on without the settings has a planner: the welcome and the tour do not begin again. */
const introduced = { onboardingDone: true, plannerTourDone: true }

export function serveStorage({
  bridge,
  clock,
  desktop,
  folder,
  planners,
  pending,
  settings,
  snapshots,
  windows,
}: Host): void {
  /** Two windows that write planners would overwrite each other's: the first run does so only without a planner window. */
  const own = ({ view }: Caller): PlannerFiles => {
    if (view === 'onboarding' && windows.of('main')) throw new Error('the planner window holds the planners')
    return planners
  }
  async function openBookId() {
    const library = await folder.files.readText(dataFiles.library)
    return library.status === 'ok' ? parseLibraryText(library.text).activeID : undefined
  }
  async function openBookFile() {
    const id = await openBookId()
    if (!id) return null
    // Asked for first: what is written meanwhile makes this the older one.
    const version = await planners.bookInfo(id)
    const bytes = await planners.passOn(id, folder.files.readBytes)
    return bytes && { id, version, bytes: asciiJson(bytes) }
  }
  /** Ten years take long to read, and the browser still comes up. */
  let ahead = snapshots ? null : openBookFile().catch(() => null)
  bridge.offerOpenBook(async () => {
    const file = await ahead
    ahead = null
    if (!file || file.id !== (await openBookId())) return openBookFile()
    return sameJson(file.version, await planners.bookInfo(file.id)) ? file : openBookFile()
  })
  bridge.serve({
    'storage.readLibrary': (caller) => own(caller).readLibrary(),
    'storage.readBook': (caller, id) => own(caller).readBook(id),
    'storage.listBooks': (caller) => own(caller).listBooks(),
    'storage.writeLibrary': (caller, text) => own(caller).writeLibrary(text),
    'storage.writeBook': (caller, id, text) => own(caller).writeBook(id, String(text)),
    'storage.keepEdits': (caller, id, edits) => own(caller).keepEdits(id, edits),
    'storage.prepareBook': (caller, id, text) => own(caller).prepareBook(id, String(text)),
    'storage.deleteBook': (caller, id) => own(caller).deleteBook(id),
    'storage.readShared': () => planners.readShared(),
    'storage.writeShared': (_, text, revision) => planners.writeShared(text, revision),
    async 'storage.setAside'(_, file) {
      if (file !== 'settings') return planners.setAside(file as 'library' | 'shared')
      await settings.startAnew(clock.now)
      await settings.set(introduced)
      return null
    },
    'storage.settingsDamaged': () => !settings.canWrite && !snapshots,
    'storage.dataDir': () => folder.root,
    'storage.revealDataDir': async () => void (await desktop.outside.openFile(folder.root)),
    'storage.snapshotNow': () => planners.backups.snapshotNow(),
    'shell.bookFileInfo': (_, id) => planners.bookInfo(id),
    'shell.listBackups': () => planners.backups.list(),
    'shell.readBackupBook': (_, day, id) => planners.backups.readBook(day, id),
  })

  // Pictures of the views must not depend on what somebody undid here once.
  const journal = snapshots ? null : new UndoJournal(folder.files, pending, checkText)
  bridge.serve({
    'undoJournal.read': (_, id) => journal?.read(id) ?? null,
    'undoJournal.write': (_, id, text) => journal?.write(id, text),
    'undoJournal.remove': (_, id) => journal?.remove(id),
  })
}

export function serveSync({ bridge, desktop, env, folder, pending, windows }: Host): void {
  const files = new SyncFiles(folder, pending, desktop.secrets)
  const settings = new SyncSettingsFile(folder.files, pending)
  bridge.offer({ 'sync.envUrl': env.QUILLMOOR_SYNC_URL?.trim() ?? '' })
  bridge.serve({
    'sync.getCredentials': () => files.getCredentials(),
    'sync.setCredentials'(_, credentials) {
      // What the group has is about to be written.
      if (credentials) expectLargeText()
      return files.setCredentials(credentials)
    },
    'sync.deviceInfo': () => ({ hostname: hostname(), username: userName() }),
    'sync.readSettings': () => settings.read(),
    'sync.writeSettings': (_, text) => settings.write(text),
    'sync.onPower': () => {},
  })
  const tell = (what: 'sleep' | 'wake') => {
    const planner = windows.of('main')
    if (planner) bridge.push(planner, 'sync.onPower', what)
  }
  desktop.on('suspend', () => tell('sleep'))
  desktop.on('resume', () => tell('wake'))
}

function userName(): string {
  try {
    return userInfo().username
  } catch {
    // A user without an entry in the system's list has no name.
    return ''
  }
}

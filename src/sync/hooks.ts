// The little of sync that the planner window needs while it starts. The controller follows once the planner is there, and the engine
// only on a device that syncs.
import type { CommandResult, PayloadOf } from '../bridge/commands/command.ts'
import type { SyncCommandName, syncCommands } from '../bridge/commands/sync.ts'
import { getBridge } from '../bridge/current.ts'
import { translate } from '../core/texts/translate.ts'
import { catchUpGate } from '../store/shared/catch-up-gate.ts'
import type { StorageAdapter } from '../store/types.ts'
import type { SyncController } from './controller/controller.ts'
import type { ChangeHint } from './engine/types.ts'

let controller: SyncController | null = null
let starting: Promise<typeof import('./controller/window.ts')> | null = null

export const currentSyncController = (): SyncController | null => controller

/** Whether this device is in a group. If so, what writes itself into the planner waits for the first pull. */
export async function holdUiForLaunch(): Promise<boolean> {
  const { sync, snap } = getBridge()
  if (!sync || sync.unavailable || snap.active) return false
  const read = await sync.getCredentials().catch(() => null)
  if (read?.credentials) catchUpGate.holdForLaunch()
  return !!read?.credentials
}

/** Tells of every write. What sync writes itself goes past it, to the plain storage. */
export function reportingBackend(backend: StorageAdapter, report: (change: ChangeHint) => void): StorageAdapter {
  return {
    readLibrary: () => backend.readLibrary(),
    readBook: (id) => backend.readBook(id),
    listBooks: async () => (await backend.listBooks?.()) ?? [],
    writeLibrary: (text) => backend.writeLibrary(text).then(() => report({ library: true })),
    writeBook: (id, text) => backend.writeBook(id, text).then(() => report({ bookId: id })),
    keepEdits: (id, edits) => backend.keepEdits(id, edits),
    deleteBook: (id) => backend.deleteBook(id).then(() => report({ deletedBooks: [id] })),
  }
}

export const syncReportingBackend = (backend: StorageAdapter): StorageAdapter =>
  reportingBackend(backend, (change) => controller?.saved(change))

/** Once for each window, after the planner has been loaded. */
export function startSyncInWindow(): void {
  starting ??= import('./controller/window.ts').then((wiring) => {
    controller = wiring.startController()
    return wiring
  })
  starting.catch((error: unknown) => console.error('[sync] did not start', error))
}

export async function runSyncCommand<Name extends SyncCommandName>(
  name: Name,
  payload: PayloadOf<(typeof syncCommands)[Name]>,
): Promise<CommandResult> {
  await starting
  return controller?.run(name, payload) ?? { ok: false, message: translate('동기화는 플래너 창에서만 쓸 수 있어요.') }
}

/** The shared settings have lost their file: a group brings them back. False where there is none. */
export function bringBackShared(): boolean {
  controller?.saved({ library: true })
  return syncNowIfGrouped()
}

/** A full cycle now, where there is a group; the answer says whether there is. */
export function syncNowIfGrouped(): boolean {
  if (controller?.inGroup) void controller.run('sync.now', {})
  return controller?.inGroup ?? false
}

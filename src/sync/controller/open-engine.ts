// Makes the engine over this window's store. All that only a device in a group needs is loaded with this file.
import { SyncEngine } from '../engine/engine.ts'
import { DatabaseSyncStorage } from '../engine/storage.ts'
import { HttpTransport } from '../engine/transport.ts'
import type { CredentialStore } from '../engine/types.ts'
import { createSyncHost } from './adapter.ts'
import { attachLiveHooks } from './live-hooks.ts'
import type { Session } from './session.ts'

export async function openEngine(
  { deps, platform, log, yielding }: Session,
  url: string,
  credentials: CredentialStore,
) {
  const engine = await SyncEngine.open({
    host: createSyncHost(deps, yielding),
    transport: new HttpTransport({ baseUrl: url }),
    storage: new DatabaseSyncStorage(),
    credentials,
    platform,
    log,
    ...deps.engineOptions?.(url),
  })
  return { engine, attach: () => attachLiveHooks(engine, deps.store, deps) }
}

// Makes the engine over this window's store. All that only a device in a group needs is loaded with this file.
import { mergeTexts } from '../../core/joint-text/merge-texts.ts'
import { mergeWords } from '../../core/joint-text/merge-words.ts'
import { joinTextsBy } from '../../core/merge/planner.ts'
import { SyncEngine } from '../engine/engine.ts'
import { SpareStorage } from '../engine/spare-storage.ts'
import { DatabaseSyncStorage } from '../engine/storage.ts'
import { HttpTransport } from '../engine/transport.ts'
import type { CredentialStore } from '../engine/types.ts'
import { createSyncHost } from './adapter.ts'
import { LeftPages } from './left-page.ts'
import { attachLiveHooks } from './live-hooks.ts'
import type { Session } from './session.ts'

// Runs once, when this module is loaded, and so before `openEngine` can make an engine that merges
// texts.
joinTextsBy({ long: mergeTexts, line: mergeWords })

/**
 * The hooks are not attached here: the caller gets `attach` and decides when edits begin to reach
 * the engine.
 */
export async function openEngine(session: Session, url: string, credentials: CredentialStore) {
  const { deps, platform, log, yielding } = session
  const leftPages = new LeftPages(deps.store, deps)
  // `storage` is taken out of the options because it has to be wrapped below. The others are
  // spread last and so replace a default of the same name.
  const { storage = new DatabaseSyncStorage(), ...options } = deps.engineOptions?.(url) ?? {}
  const engine = await SyncEngine.open({
    host: createSyncHost(deps, yielding, leftPages),
    transport: new HttpTransport({ baseUrl: url }),
    storage: new SpareStorage(storage, {
      read: () => session.settings.unstored,
      write: (unstored) => session.saveSettings({ unstored }),
    }),
    credentials,
    platform,
    log,
    ...options,
  })
  // The engine is in the middle of a step.
  engine.on((event) => {
    // `follow` may call the engine again through `liveEdit`, so it waits until the code that sent
    // this event has returned.
    if (event.type === 'status' && event.status.state === 'idle') queueMicrotask(() => leftPages.follow(engine))
  })
  return { engine, attach: () => attachLiveHooks(engine, deps.store, deps) }
}

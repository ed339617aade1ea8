// What the parts of the controller share: the view that it publishes, this device's settings, and the engine once there is one.
import type { Bridge } from '../../bridge/contract.ts'
import { isRecord } from '../../core/base/json.ts'
import { sameJson } from '../../core/base/same.ts'
import { isText } from '../../core/records/reading.ts'
import { suggestDeviceName, type SyncPlatform } from '../../core/sync/device-names.ts'
import { chooseSyncServer, reachableServer, type ServerChoice } from '../../core/sync/server-choice.ts'
import { INITIAL_SYNC_VIEW, isShutOut, type SyncView } from '../../core/sync/view.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import type { CatchUpGate } from '../../store/shared/catch-up-gate.ts'
import type { SyncEngine } from '../engine/engine.ts'
import { SyncEngineError } from '../engine/errors.ts'
import type { EngineOptions, SyncLog } from '../engine/types.ts'
import type { AdapterParts } from './adapter.ts'
import type { EditKeySource } from './live-hooks.ts'
import { Yielding } from './yielding.ts'

/** Changes that come this close together are published as one. */
const PUBLISH_MS = 30

export interface SyncControllerDeps extends AdapterParts, EditKeySource {
  readonly bridge: Pick<Bridge, 'kind' | 'platform' | 'sync'> & {
    readonly lock?: Pick<NonNullable<Bridge['lock']>, 'confirmSensitive'>
  }
  readonly gate: CatchUpGate
  publish(view: SyncView): void
  /** In place of the window's own transport, storage and timing. */
  readonly engineOptions?: (url: string) => Partial<EngineOptions>
  /** How often two devices that are being paired ask the server. */
  readonly pollIntervalMs?: number
}

export interface SyncSettings {
  readonly deviceName?: string
  /** The server of this device's group: its token goes to no other. */
  readonly groupUrl?: string
  readonly override?: string
  readonly recoveryPending?: boolean
  /** What the engine's database refused. */
  readonly unstored?: string
}

export class Session {
  readonly deps: SyncControllerDeps
  readonly store: PlannerStore
  readonly log: SyncLog
  readonly platform: SyncPlatform
  readonly yielding: Yielding
  view: SyncView = { ...INITIAL_SYNC_VIEW, ready: true }
  settings: SyncSettings = {}
  suggestedName: string
  engine: SyncEngine | null = null
  /** The server that the engine was made for. */
  engineUrl = ''
  disposed = false
  readonly #timers = new Set<() => void>()
  #cancelPublish: (() => void) | null = null
  #published: SyncView | null = null

  constructor(deps: SyncControllerDeps) {
    this.deps = deps
    this.store = deps.store
    this.log = deps.log
    this.platform = syncPlatformOf(deps.bridge)
    this.yielding = new Yielding(deps.store, deps.backend)
    this.suggestedName = suggestDeviceName({}, this.platform)
  }

  /** The engine, while it is in a group that still has it. */
  get syncing(): SyncEngine | null {
    return this.engine?.inGroup && !isShutOut(this.engine.status.state) ? this.engine : null
  }

  inGroupEngine(): SyncEngine {
    if (!this.engine?.inGroup) throw new SyncEngineError('not-in-group')
    return this.engine
  }

  get buildUrl(): string {
    return reachableServer(this.deps.bridge.sync?.envUrl)
  }

  server(inGroup = this.view.inGroup): ServerChoice {
    const { groupUrl, override } = this.settings
    const envUrl = this.deps.bridge.sync?.envUrl
    return chooseSyncServer({ groupUrl: inGroup ? groupUrl : null, override, envUrl, buildUrl: this.buildUrl })
  }

  async readSettings(): Promise<void> {
    try {
      const stored: unknown = JSON.parse((await this.deps.bridge.sync?.readSettings()) || '{}')
      if (!isRecord(stored)) return
      const textOf = (value: unknown) => (isText(value) ? value : undefined)
      this.settings = {
        deviceName: textOf(stored.deviceName),
        groupUrl: textOf(stored.groupUrl),
        override: textOf(stored.override),
        unstored: textOf(stored.unstored),
        recoveryPending: stored.recoveryPending === true || undefined,
      }
    } catch (error) {
      this.log('warn', 'the settings were not read', error)
    }
  }

  /** False when they could not be written; they hold until the next start then. */
  async saveSettings(patch: SyncSettings): Promise<boolean> {
    this.settings = { ...this.settings, ...patch }
    this.patch({})
    try {
      await this.deps.bridge.sync?.writeSettings(JSON.stringify(this.settings))
      return true
    } catch (error) {
      this.log('warn', 'the settings were not saved', error)
      return false
    }
  }

  /**
   * Runs a step after which these settings must be true, wherever the program ends: they are on the disk before it begins. They are
   * taken back only when its failure shows that it did nothing.
   */
  async withSettingsAhead<T>(
    patch: SyncSettings,
    step: () => Promise<T>,
    didNothing: (error: unknown) => boolean,
  ): Promise<T> {
    const before = Object.fromEntries(
      Object.keys(patch).map((name) => [name, this.settings[name as keyof SyncSettings]]),
    )
    const isSaved = await this.saveSettings(patch)
    try {
      if (!isSaved) throw new SyncEngineError('save-failed')
      return await step()
    } catch (error) {
      if (!isSaved || didNothing(error)) await this.saveSettings(before)
      throw error
    }
  }

  /** Makes, joins or restores a group. */
  entering<T>(patch: SyncSettings, enter: () => Promise<T>): Promise<T> {
    if (this.engine?.inGroup) return Promise.reject(new SyncEngineError('already-in-group'))
    const settings = { groupUrl: this.engineUrl, recoveryPending: undefined, ...patch }
    return this.withSettingsAhead(settings, enter, () => !this.engine?.inGroup)
  }

  patch(fields: Partial<SyncView>): void {
    this.view = { ...this.view, ...fields }
    this.#cancelPublish ??= this.later(PUBLISH_MS, () => this.publishNow({ evenUnchanged: false }))
  }

  publishNow({ evenUnchanged = true } = {}): void {
    this.#cancelPublish?.()
    this.#cancelPublish = null
    const view = this.snapshot()
    if (this.disposed || (!evenUnchanged && sameJson(view, this.#published))) return
    this.#published = view
    this.deps.publish(view)
  }

  snapshot(): SyncView {
    const { deviceName = '', override = '', recoveryPending = false } = this.settings
    return {
      ...this.view,
      deviceName,
      suggestedName: deviceName || this.suggestedName,
      server: { ...this.server(), override },
      recoveryPending: recoveryPending && this.view.inGroup,
      localBooks: this.store
        .getState()
        .userBooks()
        .map(({ name }) => name),
    }
  }

  /** A timer that ends with the controller. The answer cancels it. */
  later(delayMs: number, run: () => void): () => void {
    if (this.disposed) return () => {}
    const cancel = () => {
      clearTimeout(timer)
      this.#timers.delete(cancel)
    }
    const timer = setTimeout(() => {
      cancel()
      run()
    }, delayMs)
    this.#timers.add(cancel)
    return cancel
  }

  dispose(): void {
    this.disposed = true
    for (const cancel of this.#timers) cancel()
    this.yielding.end()
  }
}

const desktops: Readonly<Record<string, SyncPlatform>> = { darwin: 'Mac', linux: 'Linux' }

const syncPlatformOf = ({ kind, platform }: Pick<Bridge, 'kind' | 'platform'>): SyncPlatform =>
  ({ desktop: desktops[platform] ?? 'Windows', phone: 'Android', browser: 'Web' } as const)[kind]

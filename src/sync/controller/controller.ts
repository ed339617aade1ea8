// Owns the engine for the planner window: starts it when there is a group, mirrors it into the view, and runs the commands.
import type { CommandResult, Handlers, PayloadOf, ResultOf } from '../../bridge/commands/command.ts'
import type { SyncCommandName, syncCommands } from '../../bridge/commands/sync.ts'
import type { SyncCredentials } from '../../bridge/records.ts'
import { messageOf } from '../../core/base/errors.ts'
import { suggestDeviceName } from '../../core/sync/device-names.ts'
import { type EngineWarning, isShutOut, MAX_SYNC_WARNINGS, type SyncView } from '../../core/sync/view.ts'
import { warningKey } from '../../core/sync/warning-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageCount, usageError, usageStage } from '../../core/usage/usage.ts'
import { clearEditMarks, markHeld, markRemoteTyping } from '../../ui/state/edit-marks.ts'
import type { SyncEngine } from '../engine/engine.ts'
import type { ChangeHint, SyncEngineEvent } from '../engine/types.ts'
import { lostNotices } from './adapter.ts'
import { CatchUp } from './catch-up.ts'
import { commandHandlers, contextOf, SENSITIVE_SYNC_COMMANDS } from './commands.ts'
import { failureOf, Flows } from './flows.ts'
import type { LiveHooks } from './live-hooks.ts'
import { makeWay } from './make-way.ts'
import { notePairing } from './pair-flow.ts'
import { Session, type SyncControllerDeps } from './session.ts'
import { Waking } from './waking.ts'

/** While nothing can be sent, no status tells how many records wait; it is asked for after a save. */
const COUNT_PENDING_MS = 2500
/**
 * How recent an edit must be, when the hooks are attached, to count as typing still under way.
 */
const TYPING_MS = 5000

/**
 * States without an entry here are not reported as errors.
 */
const usageErrors: Partial<Record<SyncView['state'], string>> = {
  offline: 'sync_net',
  removed: 'sync_auth',
  'group-gone': 'sync_auth',
  error: 'other',
}

type Commands = typeof syncCommands

/**
 * Control comes in three ways: the start, commands through run, and engine events. All of them end
 * in patches of the session's view. The session holds the current engine; at most one is being
 * made at a time, and live hooks exist only while that engine is in a group.
 */
export class SyncController {
  readonly waking: Waking
  /** Never fails. */
  readonly started: Promise<void>
  readonly #session: Session
  readonly #catchUp: CatchUp
  readonly #flows: Flows
  readonly #handlers: Handlers<Commands>
  /**
   * The engine being made, shared by everyone who asks meanwhile; null again once it is there or
   * has failed.
   */
  #loading: Promise<SyncEngine> | null = null
  /**
   * Belongs to the current engine and is set before the first #mirror, which may already need it.
   */
  #attach: (() => LiveHooks) | null = null
  #live: LiveHooks | null = null
  /**
   * Set by accepting a join and cleared by the first status with a sync time, so that the first
   * success is counted once.
   */
  #awaitsFirstSync = false
  /** Only while the engine starts: afterwards it hears of every edit itself. */
  #lastEditAt = -Infinity

  /**
   * The session comes first because the other parts are built on it. The start runs last, when the
   * handlers, the waking and the gate's probe are in place.
   */
  constructor(deps: SyncControllerDeps) {
    this.#session = new Session(deps)
    this.#catchUp = new CatchUp(this.#session)
    this.#flows = new Flows(this.#session, () => this.#ensureEngine())
    this.#handlers = commandHandlers(this.#flows, () => this.#afterLeaving())
    this.waking = new Waking(this.#session, this.#catchUp, () => this.#startEngine())
    deps.gate.setProbe(() => this.waking.noticeFrozenClock())
    this.#session.yielding.begin()
    // Must be subscribed before #start, so that no edit made while the engine loads is missed; the
    // finally below ends it however the start goes.
    const stopNoting = deps.store.subscribeLocalEdits(() => (this.#lastEditAt = Date.now()))
    this.started = this.#start().finally(stopNoting)
  }

  get inGroup(): boolean {
    return this.#session.syncing !== null
  }

  get view(): SyncView {
    return this.#session.snapshot()
  }

  /**
   * These are arrow properties, so they keep their this when handed on as plain callbacks.
   */
  statsUserId = (epoch: number): string | null => this.#session.engine?.statsUserId(epoch) ?? null
  publishNow = (): void => this.#session.publishNow()
  settingsClosed = (): void => this.#flows.settingsClosed()

  /** Never fails: what goes wrong is the answer. */
  async run<Name extends SyncCommandName>(
    name: Name,
    payload: PayloadOf<Commands[Name]>,
  ): Promise<ResultOf<Commands[Name]>> {
    return (await this.#run(name, payload)) as ResultOf<Commands[Name]>
  }

  /** The store has written something. */
  saved(change: ChangeHint): void {
    const session = this.#session
    session.yielding.noteWrite()
    session.engine?.localChanged(change)
    // The view names the planners.
    if (!change.bookId) session.patch({})
    else if (session.view.inGroup && session.view.state !== 'idle')
      session.later(COUNT_PENDING_MS, () => this.#mirror())
  }

  /** What is to be sent before the window closes; null when nothing is. */
  beforeClose(): Promise<unknown> | null {
    const { engine, store } = this.#session
    const { join, flow } = this.#flows
    // An open join that was not accepted is called off rather than left hanging. While it is
    // 'accepting' or 'done' the unsent check below applies instead.
    if (join && flow?.stage !== 'accepting' && flow?.stage !== 'done') return join.reject()
    // Any one of three is enough: records not yet sent, storage behind the engine, or planner
    // edits the store has not saved.
    const waits = engine?.inGroup && (engine.hasUnsent || engine.storageBehind || store.getState().dirty)
    return waits ? this.waking.sendNow(engine) : null
  }

  async dispose(): Promise<void> {
    const session = this.#session
    // The session is disposed first: #followGroup detaches the hooks of an engine still in its
    // group only when it finds the session disposed.
    session.dispose()
    session.deps.gate.setProbe(null)
    this.#catchUp.release()
    this.#followGroup()
    await session.engine?.dispose()
  }

  async #run(name: SyncCommandName, payload: unknown): Promise<CommandResult> {
    const { deps, log } = this.#session
    // A command given during the start waits here, so it sees the final availability and does not
    // race the first engine.
    await this.started
    const { available, unavailableReason } = this.#session.view
    if (!available) return { ok: false, message: unavailableReason }
    const sensitive = SENSITIVE_SYNC_COMMANDS[name]
    const { lock } = deps.bridge
    // A prompt that fails counts as a no. Where the bridge has no lock, the command goes on
    // without asking.
    if (sensitive && lock && !(await lock.confirmSensitive(sensitive).catch(() => false)))
      return { ok: false, code: 'lock-canceled' }
    // Set before the handler runs, because the first status with a sync time may arrive before the
    // handler has finished. The ||= keeps an earlier wait alive when other commands follow.
    this.#awaitsFirstSync ||= name === 'sync.join.accept'
    try {
      return (await this.#handlers[name](payload as never)) ?? { ok: true }
    } catch (error) {
      const failure = failureOf(error, contextOf(name))
      // Failures with a code are expected kinds and are logged as warnings with the code alone;
      // the rest are logged as errors with the whole error.
      log(failure.code ? 'warn' : 'error', `${name} failed`, failure.code ?? error)
      return failure
    } finally {
      // Whoever gets the answer finds the view up to date.
      this.#session.publishNow({ evenUnchanged: false })
    }
  }

  /**
   * Takes the gate's hold first, then reads what is stored, and opens an engine only if there are
   * credentials. Without a usable sync bridge the view is marked unavailable, and the shared steps
   * at the end still run.
   */
  async #start(): Promise<void> {
    const session = this.#session
    const { sync, kind } = session.deps.bridge
    this.#catchUp.takeLaunchHold()
    if (!sync || sync.unavailable) {
      const unavailableReason =
        sync?.unavailable ??
        translate(
          '웹 버전은 동기화 열쇠를 안전하게 둘 곳이 없어서 아직 동기화를 쓸 수 없어요. Windows 앱에서 켜 주세요.',
        )
      session.patch({ available: false, unavailableReason, state: 'off', known: true })
    } else {
      // The three reads do not depend on each other. Without device information the name is
      // suggested from the platform; credentials that could not be read leave the value undefined,
      // so the device starts as if outside a group.
      const [info, credentials] = await Promise.all([
        sync.deviceInfo().catch(() => ({})),
        this.#readCredentials().catch((error: unknown) => session.log('warn', 'the credentials were not read', error)),
        session.readSettings(),
      ])
      session.suggestedName = suggestDeviceName(info, session.platform)
      session.patch({ known: true, inGroup: !!credentials, state: credentials ? 'loading' : 'off' })
      // Shows 'loading' at once, since opening the engine below may take a while.
      session.publishNow()
      if (credentials) await this.#startEngine()
    }
    session.publishNow({ evenUnchanged: false })
    // Has to precede settle, which opens the gate for a device without sync only once the start is
    // done.
    this.#catchUp.startDone = true
    if (!session.engine?.inGroup) session.yielding.end()
    if (kind === 'desktop') this.waking.startHeartbeat()
    // settle reads isPaused from the waking object, so a device that is already paused does not
    // begin a new wait.
    this.#catchUp.settle(this.waking)
  }

  async #readCredentials(): Promise<SyncCredentials | null> {
    const { credentials, secure, problem } = await this.#session.deps.bridge.sync!.getCredentials()
    this.#session.patch({ secure, credsProblem: problem })
    return credentials
  }

  /**
   * Turns a failure into the view's error state instead of throwing, which both the start and the
   * waking rely on.
   */
  async #startEngine(): Promise<void> {
    try {
      await this.#ensureEngine()
    } catch (error) {
      this.#session.log('error', 'sync did not start', error)
      this.#session.patch({ state: 'error', error: messageOf(error) })
    }
  }

  async #ensureEngine(): Promise<SyncEngine> {
    const session = this.#session
    const { url } = session.server()
    // An engine in a group is kept even if the chosen server has changed since. One outside a
    // group is reused only for the same address; otherwise it is replaced.
    if (session.engine && (session.engine.inGroup || session.engineUrl === url)) return session.engine
    if (session.view.inGroup) this.#refuseOtherServer()
    // Callers that arrive during the making get the same promise. Without this, two of them would
    // each open an engine.
    return (this.#loading ??= this.#makeEngine(url).finally(() => (this.#loading = null)))
  }

  /** The token of one server must never go to another. */
  #refuseOtherServer(): void {
    const { groupUrl } = this.#session.settings
    const { source, ignored } = this.#session.server(true)
    if (groupUrl && source !== 'group')
      throw new Error(
        translate('이 컴퓨터의 동기화 그룹은 다른 서버({groupUrl})에 있어요. {0}', {
          groupUrl,
          0: ignored?.reason ?? '',
        }).trim(),
      )
  }

  async #makeEngine(url: string): Promise<SyncEngine> {
    const session = this.#session
    const { deps } = session
    // The old engine is fully closed before the next one opens, so the two never run side by side.
    await session.engine?.dispose()
    session.engine = null
    const { openEngine } = await import('./open-engine.ts')
    const { engine, attach } = await openEngine(session, url, {
      // The server is checked on each read of the credentials, not just when the engine is made,
      // because the settings may have changed in between.
      get: async () => {
        const credentials = await this.#readCredentials()
        if (credentials) this.#refuseOtherServer()
        return credentials
      },
      async set(credentials) {
        await deps.bridge.sync!.setCredentials(credentials)
        session.patch({ credsProblem: null })
      },
    })
    if (session.disposed) return engine
    session.engine = engine
    session.engineUrl = url
    this.#attach = attach
    // The comparison drops late events from an engine that has since been replaced. It needs
    // session.engine to be set already, and listening before start keeps the first events from
    // being lost.
    engine.on((event) => session.engine === engine && this.#onEvent(event))
    engine.start()
    this.waking.engineStarted()
    this.#mirror()
    return engine
  }

  #onEvent(event: SyncEngineEvent): void {
    const session = this.#session
    const editKey = session.deps.editingKey()
    switch (event.type) {
      case 'status':
        // The view is brought up to date before the gate may open, so whoever waited at the gate
        // finds the new state.
        this.#mirror()
        this.#catchUp.note(event.status)
        if (isShutOut(event.status.state)) this.#flows.end()
        return
      case 'devices':
        return session.patch({ devicesRev: session.view.devicesRev + 1 })
      case 'warning':
        return this.#addWarning(event.warning)
      case 'pairing':
        return notePairing(this.#flows, event.pairingId, event.status)
      case 'remote-typing':
        // Without a field being edited here there is nothing to mark.
        return event.editing && editKey !== null ? markRemoteTyping(editKey) : undefined
      case 'held':
        // An event without a time passes that empty value on instead of the key.
        return markHeld(event.at && editKey)
      case 'lost':
        // It stays until it was read: they may not be there just now.
        for (const message of lostNotices(event.lost)) session.deps.store.pushNotice({ level: 'warning', message })
        return
      case 'makes-way':
        // The engine is in the middle of a step.
        return queueMicrotask(
          () => session.engine && makeWay(session.engine, session.deps.store, event.from, session.deps.editingKey),
        )
    }
  }

  /**
   * Copies the engine's status into the view, then brings hooks and usage counts into line with
   * it. It can be called at any time; without an engine it does nothing.
   */
  #mirror(): void {
    const { engine, view: before } = this.#session
    if (!engine) return
    const { state, pending, lastSyncAt, error, live, group } = engine.status
    if (engine.hasImported) this.#session.yielding.end()
    this.#session.patch({
      state,
      pending,
      lastSyncAt,
      error,
      live,
      inGroup: group !== null,
      deviceId: group?.deviceId ?? null,
    })
    // Runs on every mirror, so joining or leaving a group takes effect with the next status.
    this.#followGroup()
    if (live && !before.live) usageCount('sync.realtime')
    // Compared with the view from before the patch, so only a change is reported: going from
    // 'idle' to 'offline' sends 'sync_net', while a second 'offline' sends nothing.
    if (state !== before.state && usageErrors[state]) usageError(usageErrors[state])
    if (!this.#awaitsFirstSync || lastSyncAt === null) return
    this.#awaitsFirstSync = false
    usageStage('sync_link', 'first_ok')
  }

  /** Outside a group an edit costs what it did without sync. */
  #followGroup(): void {
    // The ??= makes repeated calls harmless: hooks are attached once and kept until the group ends
    // or the session is disposed.
    if (this.#session.engine?.inGroup && !this.#session.disposed) this.#live ??= this.#attachHooks()
    else if (this.#live) {
      this.#live.detach()
      this.#live = null
      clearEditMarks()
    }
  }

  /** Someone who began to write right after the start keeps that field's text through the first pull. */
  #attachHooks(): LiveHooks {
    const hooks = this.#attach!()
    // With the last edit 3000 ms ago, 3000 < 5000 holds and the hooks are told of typing. If
    // nothing was edited, the difference from -Infinity is Infinity and they are not.
    if (Date.now() - this.#lastEditAt < TYPING_MS) hooks.typed()
    return hooks
  }

  /**
   * A warning with the same key replaces the earlier one and moves to the front. The list is cut
   * at its end, so the oldest go first when it is full. The time in the id sets a repeated warning
   * apart from one dismissed before.
   */
  #addWarning(warning: EngineWarning): void {
    const at = Date.now()
    const key = warningKey(warning)
    const others = this.#session.view.warnings.filter((known) => warningKey(known) !== key)
    this.#session.patch({ warnings: [{ ...warning, id: `${key}-${at}`, at }, ...others].slice(0, MAX_SYNC_WARNINGS) })
  }

  async #afterLeaving(): Promise<void> {
    const session = this.#session
    // Outside a group no pull will come to open the gate.
    this.#catchUp.release()
    session.patch({
      inGroup: false,
      deviceId: null,
      warnings: [],
      state: 'off',
      pending: 0,
      lastSyncAt: null,
      error: null,
      live: false,
      credsProblem: null,
    })
    // Puts the engine's own status over the values above, if there is an engine, and detaches the
    // live hooks once it is out of the group.
    this.#mirror()
    // With groupUrl gone, #refuseOtherServer no longer ties this device to the old group's server.
    await session.saveSettings({ groupUrl: undefined, recoveryPending: undefined })
  }
}

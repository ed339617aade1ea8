// What each command about sync does.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { SyncCommandName, syncCommands } from '../../bridge/commands/sync.ts'
import type { Day, Week } from '../../core/records/types.ts'
import { cleanDeviceName } from '../../core/sync/device-names.ts'
import { backupFailureText, type SyncErrorContext } from '../../core/sync/error-texts.ts'
import { dayKey, weekKey } from '../../core/sync/keys.ts'
import { chooseSyncServer } from '../../core/sync/server-choice.ts'
import { type HistoryPage, isShutOut, type SyncVersion } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageFirstUse, usageStage } from '../../core/usage/usage.ts'
import type { SyncEngine } from '../engine/engine.ts'
import { emptyBooks } from './empty-planners.ts'
import type { Answer, Flows } from './flows.ts'
import { acceptJoin, restore, startJoin } from './merge-flows.ts'
import { approvePairing, denyPairing, startPairing } from './pair-flow.ts'
import { confirmRecovery, createGroup, makeRecovery, revealRecovery } from './recovery-flow.ts'

/** These hand out the group's key, so the lock may ask who is there. */
export const SENSITIVE_SYNC_COMMANDS: Partial<Record<SyncCommandName, 'link' | 'recovery'>> = {
  'sync.pair.start': 'link',
  'sync.pair.approve': 'link',
  'sync.create': 'recovery',
  'sync.recovery.rotate': 'recovery',
  'sync.recovery.retry': 'recovery',
}

/**
 * Picks which set of error texts a failed command gets, from the start of its name:
 * 'sync.join.accept' gives 'join' and 'sync.pair.deny' gives 'pair'. A name that matches none,
 * such as 'sync.now', gives 'general'. A new command whose name begins with one of the three takes
 * on its texts.
 */
export function contextOf(name: SyncCommandName): SyncErrorContext {
  return (['join', 'restore', 'pair'] as const).find((context) => name.startsWith(`sync.${context}`)) ?? 'general'
}

/**
 * Builds the table that the controller's #run looks commands up in. A handler may return nothing,
 * which #run turns into a plain ok, and may throw, which #run turns into a failure answer.
 * afterLeaving resets the view and the settings once the device is out of its group.
 */
export function commandHandlers(flows: Flows, afterLeaving: () => Promise<void>): Handlers<typeof syncCommands> {
  const { session } = flows
  const { store, deps } = session
  const nameOr = (given = '') => cleanDeviceName(given) || session.snapshot().suggestedName
  // The number itself means nothing; a changed one tells whoever shows the devices to ask for the
  // list again.
  const devicesChanged = () => session.patch({ devicesRev: session.view.devicesRev + 1 })
  const refused = (message: string): Answer => ({ ok: false, message })
  // Gives each request its own id, so that asking for the same page twice still changes the view.
  let historyRequests = 0

  // Shared by the commands that end this device's membership. Running flows are ended before the
  // engine is asked to leave.
  async function leaving(leave: (engine: SyncEngine) => Promise<void>): Promise<void> {
    const engine = session.inGroupEngine()
    flows.end()
    // The clean-up depends on whether the engine is still in the group, not on whether the call
    // succeeded. If leaving throws after membership has ended, the view is still reset and the
    // error still reaches the caller; if membership remains, nothing is reset.
    await leave(engine).finally(() => (engine.inGroup ? undefined : afterLeaving()))
  }

  return {
    'sync.create': ({ deviceName }) => createGroup(flows, nameOr(deviceName)),
    'sync.recovery.rotate': () => makeRecovery(flows, 'rotate'),
    'sync.recovery.retry': () => makeRecovery(flows, flows.flow?.kind === 'recovery' ? flows.flow.reason : 'rotate'),
    'sync.recovery.done': () => confirmRecovery(flows),
    'sync.recovery.reveal': () => revealRecovery(flows),
    'sync.pair.start'({ mode = 'qr' }) {
      usageStage('sync_link', 'start')
      usageFirstUse('sync')
      return startPairing(flows, mode)
    },
    'sync.pair.approve': ({ digits = '' }) => approvePairing(flows, digits),
    'sync.pair.deny': () => denyPairing(flows),
    'sync.join.start'({ code = '', deviceName }) {
      usageStage('sync_link', 'code')
      usageFirstUse('sync')
      return startJoin(flows, code, nameOr(deviceName))
    },
    'sync.join.accept'(wishes) {
      usageStage('sync_link', 'joined')
      return acceptJoin(flows, wishes)
    },
    'sync.restore': ({ code = '', deviceName, ...wishes }) => restore(flows, code, nameOr(deviceName), wishes),
    'sync.emptyBooks': async () => ({
      ok: true,
      data: (await emptyBooks(session)).map(({ entry: { id, name } }) => ({ id, name })),
    }),
    'sync.flow.close': () => flows.end(),
    'sync.now': () => session.inGroupEngine().syncNow(),
    'sync.devices': async () => ({ ok: true, data: await session.inGroupEngine().listDevices() }),
    // The group is told first and the settings are written after it, so a rename that fails there
    // leaves the stored name as it was.
    async 'sync.device.rename'({ name = '' }) {
      const deviceName = cleanDeviceName(name)
      if (!deviceName) return refused(translate('이름을 적어 주세요.'))
      await session.inGroupEngine().renameThisDevice(deviceName)
      await session.saveSettings({ deviceName })
      return devicesChanged()
    },
    async 'sync.device.remove'({ id }) {
      // Removing oneself is leaving: it must go through the same clean-up, or the view would go on
      // showing a group.
      if (id === session.view.deviceId || id === 'me') return leaving((engine) => engine.leaveGroup())
      await session.inGroupEngine().removeDevice(id)
      devicesChanged()
    },
    'sync.leave': () => leaving((engine) => engine.leaveGroup()),
    'sync.wipe': () => leaving((engine) => engine.wipeGroup()),
    // Drops the group on this device. A device that appears shut out asks the server once more
    // first, since forgetting cannot be undone by a later good answer.
    async 'sync.forget'() {
      const { engine } = session
      // Null means there was nothing to ask: no engine, no group, or a state that is not shut out.
      // Then forgetting goes ahead, as it does for any answer other than 'ok' and 'unknown'.
      const answer = engine?.inGroup && isShutOut(engine.status.state) ? await engine.recheck() : null
      if (answer === 'ok')
        return {
          ok: true,
          code: 'reconnected',
          message: translate('서버에 다시 확인해 보니 이 컴퓨터는 그룹에 그대로 있어요. 다시 맞추기 시작했어요.'),
        }
      if (answer === 'unknown')
        return {
          ok: false,
          code: 'offline',
          message: translate('서버에 확인하지 못했어요. 인터넷 연결을 확인하고 다시 눌러 주세요.'),
        }
      flows.end()
      // Without an engine the stored credentials are cleared directly. afterLeaving runs only if
      // this succeeds.
      await (engine ? engine.forgetGroup() : deps.bridge.sync?.setCredentials(null))
      return afterLeaving()
    },
    async 'sync.history'(page) {
      const engine = session.inGroupEngine()
      const key = recordKeyOf(page)
      if (!key) return refused(translate('날짜를 다시 골라 주세요.'))
      return { ok: true, data: (await engine.history(key)) as SyncVersion<Day | Week>[] }
    },
    'sync.history.show': (page) => session.patch({ historyRequest: { ...page, id: ++historyRequests } }),
    // A missing seq is refused, and so is 0, as is a page that yields no key.
    async 'sync.history.restore'({ seq, ...page }) {
      const engine = session.inGroupEngine()
      const key = recordKeyOf(page)
      return key && seq ? engine.restoreVersion(key, seq) : refused(translate('되돌릴 버전을 다시 골라 주세요.'))
    },
    async 'sync.backup'() {
      // The snapshot is made from what is stored, so unsaved edits are written first. If that
      // fails, the newest notice supplies the reason.
      if (!(await store.saveNow())) return refused(backupFailureText(store.getState().notices.at(-1)))
      const folder = await deps.backend.snapshotNow()
      return folder === null ? refused(translate('백업할 플래너가 아직 없어요.')) : { ok: true, value: folder }
    },
    'sync.warning.dismiss': ({ id }) =>
      session.patch({ warnings: session.view.warnings.filter((warning) => warning.id !== id) }),
    async 'sync.server.override'({ url = '' }) {
      if (session.view.inGroup) return refused(translate('동기화를 끈 뒤에만 서버를 바꿀 수 있어요.'))
      // A blank address makes choice null, and the undefined override saved below then takes the
      // setting back. Any other text must come out of chooseSyncServer as the override itself; a
      // fallback to another source means that it was turned down.
      const choice = url.trim() ? chooseSyncServer({ override: url, buildUrl: session.buildUrl }) : null
      if (choice && choice.source !== 'override')
        return refused(choice.ignored?.reason ?? translate('쓸 수 없는 주소예요.'))
      await session.saveSettings({ override: choice?.url })
      return { ok: true, value: session.server().url }
    },
  }
}

/**
 * Null when the planner or the date is missing or empty, which callers answer with a refusal. Any
 * kind other than 'week' is treated as a day.
 */
function recordKeyOf({ bookId, kind, date }: Partial<HistoryPage>): string | null {
  return bookId && date ? (kind === 'week' ? weekKey : dayKey)(bookId, date) : null
}

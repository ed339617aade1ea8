// A made-up group for pictures and tests: a set view, and scripted answers in place of the controller.
import { HOUR_MS } from '../../../core/base/waits.ts'
import { QR_PREFIX, newRecoveryCode } from '../../../core/sync/codes.ts'
import { INITIAL_SYNC_VIEW, type SyncDevice, type SyncView } from '../../../core/sync/view.ts'
import { syncViewStore } from '../../../store/shared/sync-view.ts'
import { type CommandName, type CommandResult, setCommandRunner } from '../../../ui/commands.ts'

/**
 * Sets up a made-up sync group: sample devices, versions and codes, with a runner that answers
 * commands from a script. scriptSync joins them: it installs the runner, fills the shared view
 * store and hands back the log of commands. Runner and store are shared by the whole program, so a
 * set-up lasts beyond the caller. The bytes of the sample code follow a formula (12, 20, 30 and so
 * on), so they come out the same in each run.
 */
export const SAMPLE_CODE = newRecoveryCode((count) =>
  Uint8Array.from({ length: count }, (_, at) => at * at + 7 * at + 12),
)
export const SAMPLE_LINK = `${QR_PREFIX}${'madeUp-'.repeat(6)}x`

/**
 * Paired by position with the platforms below, so both lists must keep the same length.
 */
const names = [
  '서재 PC',
  '하루의 휴대폰',
  'Studio',
  '<b>거실</b> 태블릿',
  null,
  'W'.repeat(120),
  '회사',
  'Work phone',
  'Kiosk',
  null,
]
const platforms = ['Windows', 'Android', 'Mac', 'iPad', 'Windows', 'Windows', 'Windows', 'iPhone', 'Web', null] as const

/**
 * Gives at most ten devices. The one at index 3 was last seen 45 hours ago (3 * 3 * 5); index 9
 * has NaN for an unreadable time.
 */
export const sampleDevices = (count: number): SyncDevice[] =>
  names.slice(0, count).map((name, at) => ({
    id: `device-${at}`,
    name,
    platform: platforms[at]!,
    current: at === 0,
    lastSeen: at === 9 ? Number.NaN : Date.now() - at * at * 5 * HOUR_MS,
    created: Date.now() - (400 - at * 30) * 24 * HOUR_MS,
  }))

/**
 * Newest first: with a count of 6, seq runs from 6 down to 1, and the slots shrink 19, 13, 7, 1,
 * 0, 0.
 */
export const sampleVersions = (count: number) =>
  Array.from({ length: count }, (_, at) => ({
    seq: count - at,
    at: Date.now() - at * at * 2 * HOUR_MS,
    current: at === 0,
    value: {
      tasks: ['아침 달리기', '보고서 마무리', '장보기'].slice(at % 3).map((text, mark) => ({ text, mark })),
      slots: Array.from({ length: Math.max(0, 19 - at * 6) }, () => 0),
      comment: at < 2 ? '차분한 하루' : '',
    },
  }))

export const IN_GROUP: Partial<SyncView> = { inGroup: true, state: 'idle', live: true, deviceName: '서재 PC' }

type Answer = (payload: Record<string, unknown>) => CommandResult | Promise<CommandResult>

/** Answers the commands that were given, as they come. */
export function scriptSync(view: Partial<SyncView>, answers: Partial<Record<CommandName, Answer>> = {}) {
  // The caller gets this same array, so it goes on filling after the return.
  const given: [name: string, payload: unknown][] = []
  const all: Partial<Record<string, Answer>> = {
    'sync.devices': () => ({ ok: true, data: { maxDevices: 10, devices: sampleDevices(2) } }),
    'sync.emptyBooks': () => ({ ok: true, data: [{ id: 'empty', name: '새 플래너' }] }),
    'sync.history': () => ({ ok: true, data: sampleVersions(6) }),
    'sync.recovery.reveal': () => ({ ok: true, value: SAMPLE_CODE }),
    ...answers,
  }
  // Logged before answering, so a command whose answer throws is still recorded. One without an
  // answer succeeds with no data.
  setCommandRunner(async (name, payload) => {
    given.push([name, payload])
    return all[name]?.(payload) ?? { ok: true }
  })
  const server = { ...INITIAL_SYNC_VIEW.server, url: 'https://sync.example.org', source: 'env' } as const
  const own = { suggestedName: '서재 PC', localBooks: ['2026 플래너', '새 플래너'], lastSyncAt: Date.now() }
  // The `true` replaces the whole state, so nothing from an earlier set-up stays; the caller's
  // view is spread last and wins.
  syncViewStore.setState(
    { ...INITIAL_SYNC_VIEW, ready: true, known: true, state: 'off', server, ...own, ...view },
    true,
  )
  return given
}

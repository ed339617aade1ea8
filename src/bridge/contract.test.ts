/*
 * Holds the real rule table against sample calls, first for the form of the arguments and then for
 * who may call, so a loosened check or a widened caller list shows up here.
 */
import { expect, test } from 'vitest'
import { bridgeRules, type BridgeRule, fitArguments, mayCall, type MemberName } from './contract.ts'

const id = '0B1C2D3E-0000-4000-8000-000000000001'

const cases: [name: string, member: MemberName, args: unknown[], fits: boolean][] = [
  ['a planner is named by its id', 'storage.readBook', [id], true],
  ['a path is no planner', 'storage.readBook', ['../app-settings'], false],
  ['a planner text is a text', 'storage.writeBook', [id, { days: {} }], false],
  ['a backup folder cannot lead elsewhere', 'shell.readBackupBook', ['2026-01-01/../..', id], false],
  ['nor can that of a deleted planner', 'shell.readBackupBook', ['deleted/../2026-01-01_101500', id], false],
  ['a planner is read as it was deleted', 'shell.readBackupBook', ['deleted/2026-01-01_101500-2', id], true],
  ['a timed backup is one too', 'shell.readBackupBook', ['2026-01-01_101500', id], true],
  ['a missing option may be left out', 'palette.setSize', [90, 560], true],
  ['no size is endless', 'palette.setSize', [90, Infinity], false],
  ['signing out of sync writes null', 'sync.setCredentials', [null], true],
  ['half a credential is none', 'sync.setCredentials', [{ gid: 'abcdefgh' }], false],
]
// A row that fits must not hold more arguments than its rule has checks, since `fitArguments` cuts
// off the rest and the comparison would fail. Fewer are fine: a check without an argument sees
// undefined, and [90, 560] comes back as it was.
for (const [name, member, args, fits] of cases)
  test(name, () => expect(fitArguments(bridgeRules[member], args)).toEqual(fits ? args : null))

test('the snapshot view reads planners only while the program draws snapshots, and never writes', () => {
  const asks = (member: MemberName, snapshotMode: boolean) =>
    mayCall(bridgeRules[member] as BridgeRule, 'snap', snapshotMode)
  // The first false shows that `snap` is no regular caller of `readBook`; only `snapshots` on that
  // rule lets it in.
  expect([asks('storage.readBook', false), asks('storage.readBook', true), asks('storage.writeBook', true)]).toEqual([
    false,
    true,
    false,
  ])
})

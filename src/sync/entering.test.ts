// A device comes into a group whose planners have the same fields filled. What was here before gives way and lies in a backup; what is
// written from then on is an edit like any other.
import { afterEach, expect, test } from 'vitest'
import { setCommentIn, setMemoIn } from '../core/edits/day.ts'
import { ledgerRowsOf } from '../core/ledger/rows.ts'
import { extPatch, extRecord, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord, PlannerDraft } from '../core/records/types.ts'
import { bookId, plannerWith } from '../store/testing.ts'
import { approve, endDevices, groupOf, settleLines, syncAll, TestDevice } from './testing.ts'

// Lets a device that already has a planner of its own into a group by different ways, and edits it
// at the most awkward moment of each. The tests then sync and look at two places: the page of the
// day, where the group's text must stand, and the backups of the device, where its former text
// must lie. Two further tests set the server back to an earlier state, while a newcomer is being
// asked and while devices are away. Edits count as made after the entry only if they come at the
// moments chosen here, so the order of the steps matters.
afterEach(endDevices)

const DAY = '2026-03-02'
/**
 * Comment and memo get the same text. An edit that touches the comment alone therefore leaves the
 * memo to show whose planner won.
 */
const diary = (text: string) =>
  plannerWith('motto', (data) => [setCommentIn(data, DAY, text), setMemoIn(data, DAY, 0, text)])
const comment = (text: string) => (data: PlannerDraft) => setCommentIn(data, DAY, text)
const pagesOf = (devices: readonly TestDevice[]) =>
  devices.map((device) => [device.file(1)!.days[DAY]!.comment, device.file(1)!.days[DAY]!.memos[0]])
/**
 * The quotes make it match a whole JSON string: a comment that merely contains the text, such as
 * one joined from two, does not count. One file in one backup is enough.
 */
const isBackedUp = ({ backups }: TestDevice, text: string) =>
  backups.some((files) => [...files.values()].some((file) => file.includes(`"${text}"`)))

type Group = Awaited<ReturnType<typeof groupOf>>

/** Its clock is behind, so that what it writes seems older than what the group has. */
async function newcomerOf({ service }: Group): Promise<TestDevice> {
  const newcomer = new TestDevice(service, { 1: diary('mine') })
  // Ten minutes behind, set before the start so that the device has no moment with the right time.
  newcomer.aheadMs = -600_000
  return newcomer.start()
}

/** Each answers the device when it is about to ask the server, or to look at its planners. */
const ways: [name: string, enter: (group: Group, write: (device: TestDevice) => void) => Promise<TestDevice>][] = [
  [
    'it is restored by the recovery code',
    async (group, write) => {
      const device = await newcomerOf(group)
      let asked = 0
      // Writes before the first request only: asked is 0 then and above 0 at each later one, so
      // the edit is not repeated.
      device.line.delay = async () => void (asked++ === 0 && write(device))
      await device.run('sync.restore', { code: group.recoveryCode })
      return device
    },
  ],
  [
    'it joins',
    async (group, write) => {
      const device = await newcomerOf(group)
      await approve(group.devices[0], device)
      // The edit falls into the moment when the credentials are being stored. The comma expression
      // still answers 'lands', so no write fails.
      device.fate = (what) => (what === 'credentials' && write(device), 'lands')
      await device.run('sync.join.accept', {})
      return device
    },
  ],
  [
    'it starts without the records of its engine',
    async (group, write) => {
      const device = await newcomerOf(group)
      await approve(group.devices[0], device)
      await device.run('sync.join.accept', {})
      device.kill()
      // Cleared between kill and start, so the device that starts finds no records, though it had
      // joined before.
      await device.database.clear()
      await device.start()
      write(device)
      return device
    },
  ],
]
for (const [name, enter] of ways)
  test(`what is written while ${name} stands on all devices`, async () => {
    const group = await groupOf(1, { 1: diary('group') })
    const device = await enter(group, (device) => device.edit(comment('meanwhile')))
    const devices = [device, group.devices[0]]
    await syncAll(devices)
    // The group's 'group' replaces 'mine' in both fields. The later 'meanwhile' then meets it in
    // the comment, and the two are joined, the group's line first. The memo was not edited again
    // and stays 'group'.
    expect([pagesOf(devices), isBackedUp(device, 'mine')]).toEqual([
      [
        ['group\nmeanwhile', 'group'],
        ['group\nmeanwhile', 'group'],
      ],
      true,
    ])
  })

test('what was written before a merge that was cut off lies in a backup of its own', async () => {
  const group = await groupOf(1, { 1: diary('group') })
  const device = await newcomerOf(group)
  await approve(group.devices[0], device)
  await device.run('sync.join.accept', {})
  device.edit(comment('meanwhile'))
  // The edit has to be in the file before the next start, since that start is what cuts the merge
  // off.
  await device.store.saveNow()
  await device.start()
  // Memo 1 is empty on both sides, so this edit competes with nothing and must reach the founder,
  // whereas 'meanwhile' gives way.
  device.edit((data) => setMemoIn(data, DAY, 1, 'after the start'))
  await syncAll([device, group.devices[0]])
  expect([pagesOf([device]), isBackedUp(device, 'meanwhile')]).toEqual([[['group', 'group']], true])
  expect(group.devices[0].data.days[DAY]!.memos[1]).toBe('after the start')
})

for (const server of ['goes on', 'is set back to a backup'] as const)
  test(`a device comes into the group as it is by then, when its server ${server} while the person is asked`, async () => {
    // Without automatic syncing, the test itself decides when the member's edits reach the server.
    const setup = await groupOf(1, { 1: diary('group') }, (device) => (device.options = { auto: false }))
    const { service, group, devices } = setup
    const [member] = devices
    // Taken before the edit 'before', so setting back loses that edit on the server while the
    // member still has it.
    const setBack = service.backUpRecords()
    member.edit(comment('before'))
    await member.sync()
    const newcomer = await newcomerOf(setup)
    await approve(member, newcomer)
    // By now it has read the first records.
    await settleLines(200)
    // A copy of the number from before the setback, since group.head itself moves.
    const { head } = group
    if (server !== 'goes on') setBack()
    // Runs at least once, and after a setback until the head has reached its old number again. The
    // newcomer then cannot tell from a lower head that the records it read are outdated.
    for (let at = 0; at === 0 || group.head < head; at++) {
      member.edit(comment(`later ${at}`))
      await member.sync()
    }
    await newcomer.run('sync.join.accept', {})
    await newcomer.sync()
    expect(pagesOf([newcomer])).toEqual(pagesOf([member]))
    // Equal pages alone would also pass if both still showed 'before'.
    expect(pagesOf([newcomer])[0]![0]).toMatch(/^later/)
  })

test('what a device goes on with right after it came back stands there once, though the server was set back to before it was written', async () => {
  const { service, devices, recoveryCode } = await groupOf(3)
  const [away, device, other] = devices
  const [ns, sheet] = ['ins-2026-03', bookId(70)]
  const pay = (fields: ExtRecord) => (data: PlannerDraft) => extPatch(data, ns, sheet, fields)
  // The sheet is made once and synced to all three first, so the rows below are patches to one
  // shared record and not three sheets.
  away.edit((data) => extSet(data, ns, sheet, { k: 'ledger', at: `d:${DAY}`, pos: 'after' }))
  await syncAll(devices)
  const setBack = service.backUpRecords()
  // What this device writes stays unsent until the server has been set back.
  other.line.setUp(false)
  await settleLines()
  other.edit(pay({ li0: 'tea', la0: '300' }))
  // Row 0 is also taken by 'tea' on the other device, rows 1 and 2 are equal, and row 3 has no
  // name: three cases in which a row is hard to recognise again.
  away.edit(pay({ li0: 'milk', la0: '100', li1: 'bus', la1: '5', li2: 'bus', la2: '5', lc3: 'Food', la3: '70' }))
  away.edit(comment('to the sea'))
  await syncAll([away, device])
  await device.run('sync.leave', {})
  away.kill()
  setBack()
  other.line.setUp(true)
  // Its 'tea' reaches the server before the returning device does, so row 0 is already taken there
  // when 'milk' comes back.
  await other.sync()
  await device.run('sync.restore', { code: recoveryCode })
  device.edit(pay({ la0: '200', la1: '6', la3: '80' }))
  device.edit(comment('to the sea and back'))
  await device.sync()
  // Starts last, still holding the old amounts, which must not come back beside the changed ones.
  await away.start()
  await syncAll(devices, 3)
  for (const { data } of devices) {
    const rows = ledgerRowsOf(extRecord(data, ns, sheet)!, null).map(({ name, amount }) => `${name} ${amount}`)
    // Five rows: 'milk' only with 200, one of the two 'bus' rows changed to 6, and the row without
    // a name as ' 80', where the blank follows an empty name. Sorted, because the order of the
    // rows is not what is tested.
    expect(rows.toSorted()).toEqual([' 80', 'bus 5', 'bus 6', 'milk 200', 'tea 300'])
    expect(data.days[DAY]!.comment).toBe('to the sea and back')
  }
})

// The commands of the sync pane, from turning sync on to leaving the group.
import { afterEach, expect, test } from 'vitest'
import { setCommentIn, setMemoIn } from '../core/edits/day.ts'
import { libraryToText } from '../core/records/library.ts'
import { bookToText, emptyPlannerData } from '../core/records/planner.ts'
import { bookEntry, bookId, plannerWith } from '../store/testing.ts'
import {
  approve,
  endDevices,
  flowOf,
  groupOf,
  syncAll,
  SyncService,
  TEST_SERVER,
  TestDevice,
  until,
} from './testing.ts'

// Runs the commands of the sync pane against a test service and reads the outcome from three
// sides: the answer of the command, the view that the device publishes, and what lies in its
// files, credentials and settings. Most flows need two devices, one in the group and one that asks
// to come in, and are moved on by alternating commands between them. Faults are put in through two
// hooks, one on the line for answers of the server and one on writes to the disk. Much of what is
// checked is what a failed command must leave unchanged, so that it can be run again.
afterEach(endDevices)

const DAY = '2026-03-02'
/**
 * The array merely strings the three edits together in one expression. The memo is empty unless
 * given, which leaves room for the other side's memo when two planners are merged.
 */
const diary = (text: string, memo = '') =>
  plannerWith('', (data) => [delete data.prefs.mottoText, setCommentIn(data, DAY, text), setMemoIn(data, DAY, 0, memo)])
const settingsOf = ({ settings }: TestDevice) => JSON.parse(settings ?? '{}') as object

test('the recovery code is shown once, and is in nothing that is published or logged', async () => {
  const device = await new TestDevice(new SyncService(), { 1: diary('a') }).start()
  expect(device.view).toMatchObject({ state: 'off', known: true, suggestedName: 'desk', localBooks: ['플래너 1'] })
  // Two calls at once, as from a double click: the first makes the group and the second is
  // refused. The name is trimmed, from ' 책상\\n' to '책상'.
  const [made, twice] = await Promise.all([
    device.run('sync.create', { deviceName: ' 책상\n' }),
    device.run('sync.create', {}),
  ])
  expect([made, twice.ok, device.view]).toMatchObject([
    { ok: true },
    false,
    { inGroup: true, recoveryPending: true, deviceName: '책상', flow: { stage: 'show' } },
  ])
  // The server's address is on the disk before anything that could be sent to another one.
  expect(device.writes.indexOf('settings')).toBeLessThan(device.writes.indexOf('credentials'))
  const shown = await device.run('sync.recovery.reveal', {})
  // Five blocks of five characters with four hyphens between them, 29 characters in all. The
  // answer is marked private.
  expect(shown).toMatchObject({ value: expect.stringMatching(/^(\w{5}-){4}\w{5}$/), private: true })
  // Closing the settings ends the one chance to see the code, but the reminder that it is still
  // pending stays.
  device.controller.settingsClosed()
  expect([(await device.run('sync.recovery.reveal', {})).ok, device.view.recoveryPending]).toEqual([false, true])
  const told = JSON.stringify([device.published, device.logged, device.settings, device.database.meta])
  // The filter keeps those secrets that occur somewhere in the joined text, so an empty list means
  // that none of the three got out.
  expect(
    [shown.value!, device.credentials!.key, device.credentials!.token].filter((secret) => told.includes(secret)),
  ).toEqual([])
  expect((await device.run('sync.devices', {})).data).toMatchObject({
    maxDevices: 10,
    devices: [{ name: '책상', current: true }],
  })
})

test('a new recovery code whose answer is lost leaves a lasting warning; one that is refused leaves none', async () => {
  const { devices } = await groupOf(1)
  const [device] = devices
  // Answers in place of the server, so no new code is made and nothing has to be warned of. The 90
  // seconds are told as 2 minutes, rounded up.
  device.line.meddle = () => ({ status: 429, headers: { 'retry-after': '90' }, body: '' })
  expect([await device.run('sync.recovery.rotate', {}), device.view.recoveryPending]).toEqual([
    { ok: false, code: 'rate-limited', message: '요청이 너무 많아요. 2분 뒤에 다시 해 주세요.' },
    false,
  ])
  // The request does reach the server, and only its answer is dropped. The device cannot know
  // whether the old code still holds, which is why the warning has to outlast a restart.
  device.line.meddle = (_, pass) => (pass(), null)
  await device.run('sync.recovery.retry', {})
  expect(device.view.flow).toMatchObject({ stage: 'failed', reason: 'rotate' })
  expect((await device.start()).view.recoveryPending).toBe(true)
})

test('a device joins by the code: backed up first, its empty planner let go, and the group wins where both wrote', async () => {
  const { service, devices } = await groupOf(1, { 1: diary('group') })
  // Planner 1 has the same id as the group's and is merged with it. The other two are empty and
  // may be let go.
  const newcomer = await new TestDevice(service, {
    1: diary('mine', 'only mine'),
    2: emptyPlannerData(),
    3: emptyPlannerData(),
  }).start()
  await approve(devices[0], newcomer, 'code')
  expect(flowOf(newcomer, 'join')).toMatchObject({
    groupDevices: [{ name: 'founder', platform: 'Windows' }],
    localBooks: { length: 3 },
  })
  const drop = (await newcomer.run('sync.emptyBooks', {})).data!.map(({ id }) => id)
  expect(drop).toEqual([bookId(2), bookId(3)])
  // The list in drop is now out of date. Planner 3 has to survive although it is still named
  // there, so emptiness must be judged again at the moment of joining.
  await newcomer.store.editBook(bookId(3), (data) => setCommentIn(data, DAY, 'written since'))

  // Without its last edits a backup is none.
  for (const full of ['backup', bookId(1)]) {
    // Fails one write at a time: first the backup itself, then the saving of planner 1, which has
    // to come before it. The edit on the next line makes sure there is something unsaved.
    newcomer.fate = (what) => (what === full ? 'fails' : 'lands')
    newcomer.edit((data) => (data.prefs.mottoText = full))
    expect(await newcomer.run('sync.join.accept', { drop })).toMatchObject({
      code: 'backup-failed',
      message: expect.stringContaining('저장 공간'),
    })
    // Still approved, with three planners and no credentials: nothing has been dropped or joined
    // yet, so the same command can be given again below.
    expect([newcomer.view.flow?.stage, newcomer.shelf.length, newcomer.credentials]).toEqual(['approved', 3, null])
  }
  newcomer.fate = () => 'lands'
  await newcomer.run('sync.join.accept', { drop })
  expect([newcomer.view.flow, newcomer.backups[0]!.get(bookId(1))]).toMatchObject([
    { stage: 'done', backupDir: 'backup 1' },
    expect.stringContaining('"mine"'),
  ])
  // Both wrote the comment, so 'group' stands there. The group's memo was empty, so 'only mine' is
  // taken over. Planner 2 is gone, planner 3 stays.
  await syncAll([newcomer, devices[0]])
  for (const device of [newcomer, devices[0]])
    expect([device.shelf, device.file(1)!.days]).toEqual([[bookId(1), bookId(3)], diary('group', 'only mine').days])
})

/**
 * The last two entries are the stages in which the flows of the member and of the newcomer end;
 * undefined stands for no flow at all. The request that runs out is approved with the right digits
 * a second after ten minutes, so nothing but the time can refuse it.
 */
const endings: [
  name: string,
  end: (member: TestDevice, newcomer: TestDevice, service: SyncService) => unknown,
  member: string | undefined,
  newcomer: string | undefined,
][] = [
  ['is denied', (member) => member.run('sync.pair.deny', {}), 'denied', 'denied'],
  ['is withdrawn', (_, newcomer) => newcomer.controller.settingsClosed(), 'withdrawn', undefined],
  [
    'runs out',
    (member, newcomer, service) => (
      (service.aheadMs = 601_000),
      member.run('sync.pair.approve', { digits: flowOf(newcomer, 'join')?.digits })
    ),
    'expired',
    'expired',
  ],
  [
    'gets three wrong numbers',
    async (member) => {
      // The first two wrong numbers leave the request open with 2 and then 1 tries. The third,
      // after the loop, ends it for both sides, and an empty entry counts as wrong too.
      for (const triesLeft of [2, 1]) {
        expect((await member.run('sync.pair.approve', { digits: '123' })).code).toBe('digits-mismatch')
        expect(member.view.flow).toMatchObject({ stage: 'request', request: { triesLeft, wrong: true } })
      }
      await member.run('sync.pair.approve', { digits: '' })
    },
    'denied',
    'denied',
  ],
]
for (const [name, end, ...stages] of endings)
  test(`a request to join that ${name} lets nobody in`, async () => {
    const { service, group, devices } = await groupOf(1)
    const [member, newcomer] = [devices[0], await new TestDevice(service).start()]
    await member.run('sync.pair.start', {})
    // The code is found inside other text, as when somebody pastes a whole message.
    await newcomer.run('sync.join.start', { code: `Here: ${flowOf(member, 'pair')!.qrText} – quick` })
    // The request reaches the member on its own time, and the endings below act on a request that
    // is already there.
    await until(() => member.view.flow?.stage === 'request')
    await end(member, newcomer, service)
    // Each side learns of the end by itself, so the stages are polled and not read once.
    await expect.poll(() => [member, newcomer].map(({ view }) => view.flow?.stage)).toEqual(stages)
    expect([group.members.length, (await newcomer.run('sync.join.accept', {})).ok]).toEqual([1, false])
  })

test('only the newest recovery code restores; after a failure the dropped planner is back, and open', async () => {
  const { service, group, devices, recoveryCode: old } = await groupOf(1, { 1: diary('group') })
  // Rotating makes the code kept in old useless, and the reveal that follows gives the new one.
  await devices[0].run('sync.recovery.rotate', {})
  const code = (await devices[0].run('sync.recovery.reveal', {})).value!
  const device = new TestDevice(service, { 2: emptyPlannerData() })
  // Put straight into the files before the start: an empty planner that is open, and a sample
  // beside it.
  device.files.set(bookId(9), bookToText(diary('sample')))
  device.files.set(
    'library',
    libraryToText({ books: [bookEntry(2), bookEntry(9, { isSample: true })], activeID: bookId(2), sampleSeeded: true }),
  )
  await device.start()
  // Gives the error code of the answer, undefined when it succeeds. Each try asks to drop planner
  // 2.
  const restore = async (typed: string) => (await device.run('sync.restore', { code: typed, drop: [bookId(2)] })).code

  // One character short is no code at all, while the old one is well formed but unknown to the
  // server.
  expect([await restore(code.slice(1)), await restore(old)]).toEqual(['invalid-code', 'recovery-not-found'])
  // Lets the server do its work but puts another group's id into the answer to a POST. The key
  // then does not fit the group, and the restore fails late, after the server has accepted the
  // code.
  device.line.meddle = ({ method }, pass) => {
    const answer = pass()!
    return method === 'POST' ? { ...answer, body: answer.body.replace(group.id, 'another-group') } : answer
  }
  expect(await restore(code)).toBe('wrong-key')
  // The failed restore has undone itself: planner 2 is on the shelf and open again, and neither
  // credentials nor settings remain.
  expect([device.shelf, device.store.getState().dataOf, device.credentials, settingsOf(device)]).toEqual([
    [bookId(2), bookId(9)],
    bookId(2),
    null,
    {},
  ])

  device.line.meddle = (_, pass) => pass()
  // Fills the group up to ten devices, so that the one coming back can get in only by pushing
  // another out.
  while (group.members.length < 10) group.addDevice('p.Web', 'member', 0)
  // Lower case is accepted as well.
  await restore(code.toLowerCase())
  expect(device.view.flow).toMatchObject({ kind: 'restore', evicted: true })
  await syncAll([device, devices[0]])
  // The sample stays on the device and is not passed on to the group.
  expect([device.shelf, device.data.days, devices[0].shelf]).toEqual([
    [bookId(1), bookId(9)],
    diary('group').days,
    [bookId(1)],
  ])
})

test('an earlier version is restored as an edit, for thirty days', async () => {
  const { service, devices } = await groupOf(2, { 1: diary('first') })
  const page = { bookId: bookId(1), kind: 'day', date: DAY } as const
  // Changes two fields, so that restoring has to take back the memo as well as the comment.
  devices[0].edit((data) => [setCommentIn(data, DAY, 'second'), setMemoIn(data, DAY, 0, 'later')])
  await syncAll(devices)
  const versions = (await devices[1].run('sync.history', page)).data!
  expect(versions).toMatchObject([
    { current: true, value: { comment: 'second' } },
    { current: false, value: { comment: 'first' } },
  ])
  // The versions come newest first, so index 1 is the first text. Restoring it reaches the other
  // device through an ordinary sync.
  await devices[1].run('sync.history.restore', { ...page, seq: versions[1]!.seq })
  await devices[0].sync()
  expect(devices[0].data.days).toEqual(diary('first').days)
  // The server's clock moves on by 31 days, one more than versions can be restored for.
  service.aheadMs = 31 * 86_400_000
  expect((await devices[1].run('sync.history.restore', { ...page, seq: versions[0]!.seq })).message).toContain('30일')
})

test('a device that is removed, or whose group is deleted, keeps its planners and can let the group go', async () => {
  const { devices } = await groupOf(3, { 1: diary('kept') })
  const [first, removed, left] = devices
  await first.run('sync.device.remove', { id: removed.view.deviceId! })
  await until(() => removed.view.state === 'removed')
  // Forgetting needs the server. Without a line it is refused, and the device stays in the group
  // until it can try again.
  removed.line.setUp(false)
  expect([(await removed.run('sync.forget', {})).code, removed.view.inGroup]).toEqual(['offline', true])
  removed.line.setUp(true)
  await removed.run('sync.forget', {})
  await first.run('sync.wipe', {})
  await until(() => left.view.state === 'group-gone')
  await left.run('sync.leave', {})
  // Three ways out, by wiping, being removed and finding the group gone, must leave the same
  // state: no credentials, no records, no address of the group, and the planner as it was.
  for (const device of devices) {
    expect([device.view, device.credentials, device.database.records.size, device.file(1)]).toMatchObject([
      { state: 'off', inGroup: false },
      null,
      0,
      diary('kept'),
    ])
    expect(settingsOf(device)).not.toHaveProperty('groupUrl')
  }
  expect((await first.run('sync.now', {})).code).toBe('not-in-group')
})

test("a group's token goes to no other server", async () => {
  const { devices } = await groupOf(1)
  const [device] = devices
  let requests = 0
  device.kill()
  // Counts the requests, to show that not one is sent.
  device.line.delay = async () => requests++
  device.envUrl = 'https://elsewhere.example'
  await device.start()
  // Coming to the foreground is one more occasion on which a device could ask the server.
  device.controller.waking.foreground()
  const answers = [
    await device.run('sync.now', {}),
    await device.run('sync.create', {}),
    await device.run('sync.server.override', { url: device.envUrl }),
  ]
  // The gate is open although nothing was pulled; otherwise whatever waits for the first pull
  // would wait for good. The error names the group's own server.
  expect([answers.map(({ ok }) => ok), requests, device.gate.caughtUp]).toEqual([[false, false, false], 0, true])
  expect(device.view).toMatchObject({ state: 'error', error: expect.stringContaining(TEST_SERVER) })
})

test('a damaged key is told of in the language of the window, and holds nothing back', async () => {
  const [device] = (await groupOf(1)).devices
  const sound = device.credentials!
  const told = []
  // Four characters of base64url hold three bytes, so 40 characters give 30 bytes and not 32. A
  // length of 41 leaves one character over, which no encoding produces, and a dot is not in the
  // alphabet.
  for (const key of [sound.key.slice(0, 40), sound.key.slice(0, 41), `.${sound.key.slice(1)}`]) {
    device.credentials = { ...sound, key }
    await device.start()
    told.push([device.view.error, device.gate.caughtUp])
  }
  expect(told).toEqual([
    ['그룹 키는 32바이트', true],
    ['base64url 길이가 틀림', true],
    ['base64url 이 아님', true],
  ])
})

test('nothing that hands out the key runs unless the lock confirms who is there', async () => {
  const { devices } = await groupOf(1)
  const [device] = devices
  // The commands below get empty payloads and still answer 'lock-canceled', so the lock is asked
  // before anything else is looked at, and no flow is begun.
  device.isConfirmed = false
  const names = [
    'sync.pair.start',
    'sync.pair.approve',
    'sync.create',
    'sync.recovery.rotate',
    'sync.recovery.retry',
  ] as const
  for (const name of names)
    expect([await device.run(name, {}), device.view.flow]).toEqual([{ ok: false, code: 'lock-canceled' }, null])
})

test('a request for the history ends with the settings, and the next one is a new one', async () => {
  const device = await new TestDevice(new SyncService()).start()
  const page = { bookId: bookId(1), kind: 'day', date: '2026-03-05' } as const
  await device.run('sync.history.show', page)
  device.controller.settingsClosed()
  expect(device.view.historyRequest).toBeNull()
  await device.run('sync.history.show', page)
  // The number goes on counting after the first request was cleared, so asking for the same page
  // again is still seen as new.
  expect(device.view.historyRequest?.id).toBe(2)
})

test('without a server, a device says where to read how to name one', async () => {
  // Object.assign gives back the same device, so the address is replaced before it starts.
  const device = await Object.assign(new TestDevice(new SyncService()), { envUrl: '' }).start()
  expect((await device.run('sync.create', {})).message).toContain('docs/sync.md')
})

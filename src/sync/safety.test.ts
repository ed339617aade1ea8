// Whatever goes wrong on one device or on the server, nothing that was written is lost on any.
import { afterEach, describe, expect, test, vi } from 'vitest'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { setCommentIn, setMemoIn } from '../core/edits/day.ts'
import { extSet } from '../core/records/ext-bag.ts'
import { libraryToText } from '../core/records/library.ts'
import { bookToText, emptyPlannerData } from '../core/records/planner.ts'
import type { PlannerDraft } from '../core/records/types.ts'
import { makeStamp } from '../core/sync/clock.ts'
import { dayKey } from '../core/sync/keys.ts'
import { commentEditKey } from '../store/edit-keys.ts'
import { bookEntry, bookId, plannerWith } from '../store/testing.ts'
import { MemorySyncStorage } from './engine/storage.ts'
import { approve, endDevices, groupOf, settleLines, syncAll, SyncService, TestDevice, until } from './testing.ts'

// Tests end with devices still running, and one of them leaves behind a save whose promise never
// settles. The cleanup therefore hangs on this hook, which also runs after a failed test.
afterEach(endDevices)

const DAY = '2026-03-02'
const NEXT_DAY = addDaysToKey(DAY, 1)
/**
 * The key of planner 1's first day. A device's own records are looked up by it directly, the
 * server's by what keys.rid makes of it.
 */
const KEY = dayKey(bookId(1), DAY)
/**
 * Gives equal content for equal numbers, so a test can call it again to state what a file must
 * hold. written(5, 20) has the comments `day 0` to `day 4` on five days in a row from DAY, and the
 * pads `pad0` to `pad19`.
 */
const written = (days: number, pads = 0) =>
  plannerWith('motto', (data) => {
    for (let at = 0; at < days; at++) setCommentIn(data, addDaysToKey(DAY, at), `day ${at}`)
    for (let at = 0; at < pads; at++) extSet(data, 'pad-2026-03', `pad${at}`, { text: `pad ${at}` })
  })
const comment = (text: string) => (data: PlannerDraft) => setCommentIn(data, DAY, text)
/**
 * Reads device.file, not device.data, so a text counts here once it is stored. A missing planner
 * or day gives undefined instead of throwing, and so shows up as a failed comparison.
 */
const comments = (devices: readonly TestDevice[], n = 1) => devices.map((device) => device.file(n)?.days[DAY]?.comment)
const warningsOf = ({ view }: TestDevice) => view.warnings.map(({ code }) => code)
/**
 * Replaces the list of planners and leaves their files alone: after shelve(device, 1, 2) planner 3
 * still has its file but is not listed. Planner 1 has to be among the numbers, because the list
 * names it as the active one.
 */
const shelve = ({ files }: TestDevice, ...numbers: number[]) =>
  files.set(
    'library',
    libraryToText({ books: numbers.map((n) => bookEntry(n)), activeID: bookId(1), sampleSeeded: true }),
  )

describe('what vanishes from the disk while the program is closed comes back', () => {
  // Planner 1 is big enough to lose twenty of something and still leave a readable file:
  // written(5, 20) lacks `day 5` to `day 24`, and written(25) lacks all twenty pads.
  const planners = { 1: written(25, 20), 2: written(3), 3: written(3) }
  // Each row pairs a loss with the one warning it must raise. Losses that belong together are
  // reported once: two planners gone from the list along with their files give a single
  // `mass-delete-books`.
  const losses: [name: string, lose: (device: TestDevice) => unknown, warning: string][] = [
    ["the open planner's file", ({ files }) => files.delete(bookId(1)), 'book-missing'],
    ["a closed planner's file", ({ files }) => files.delete(bookId(2)), 'book-missing'],
    ['twenty days', ({ files }) => files.set(bookId(1), bookToText(written(5, 20))), 'mass-delete-days'],
    ['twenty pads', ({ files }) => files.set(bookId(1), bookToText(written(25))), 'ext-vanished'],
    ['a planner from the shelf', (device) => shelve(device, 1, 2), 'book-unlisted'],
    [
      'two planners with their files',
      (device) => [shelve(device, 1), device.files.delete(bookId(2)), device.files.delete(bookId(3))],
      'mass-delete-books',
    ],
    ['everything', ({ files }) => files.clear(), 'mass-delete-books'],
  ]
  for (const [name, lose, warning] of losses)
    test(name, async () => {
      const { devices, group } = await groupOf(1, planners)
      const [device] = devices
      // Taken before the loss and compared at the end. A new version on the server raises the
      // head, so an equal head shows that the repair sent nothing, neither deletions nor the
      // restored content.
      const { head } = group
      lose(device)
      await device.start()
      await syncAll(devices)
      expect([1, 2, 3].map((n) => device.file(n))).toEqual(Object.values(planners))
      expect([device.shelf, device.data, warningsOf(device), group.head]).toEqual([
        [1, 2, 3].map(bookId),
        planners[1],
        [warning],
        head,
      ])
    })

  test('the names of planners, when a damaged list was put together anew', async () => {
    const { devices } = await groupOf(2, planners)
    const shelf = devices[0].files.get('library')!
    // Forty characters end in the middle of the JSON, so the list can no longer be parsed, while
    // the planners' files stay whole.
    devices[0].files.set('library', shelf.slice(0, 40))
    await devices[0].start()
    const names = () => devices.map(({ store }) => store.getState().library.books.map(({ name }) => name))
    expect(names()[0]).toContain('되찾은 플래너 1')
    await syncAll(devices)
    await devices[0].store.keepRebuiltList()
    await syncAll(devices)
    // The first entry demands that both devices agree, the second that they agree on the original
    // names. Had the makeshift names spread to the other device, the second would fail.
    expect(names()).toEqual([names()[1], ['플래너 1', '플래너 2', '플래너 3']])
  })

  test('but nineteen days were deleted', async () => {
    const { devices } = await groupOf(2, planners)
    // 25 days less 6 makes nineteen, one fewer than in the `twenty days` row above. That is taken
    // for a wanted deletion: it reaches the other device and raises no warning.
    devices[0].files.set(bookId(1), bookToText(written(6, 20)))
    await devices[0].start()
    await syncAll(devices)
    expect([devices[1].file(1), warningsOf(devices[0])]).toEqual([written(6, 20), []])
  })

  test('together with what was written into the empty planner meanwhile, also without the server', async () => {
    const { devices } = await groupOf(2, planners)
    const [device] = devices
    device.files.delete(bookId(1))
    await device.start()
    // The line is down for both the edit and the sync, so the count below is checked before the
    // new comment can be sent. That comment falls on DAY, one of the 25 restored days, so the
    // count stays 25.
    device.line.setUp(false)
    device.edit(comment('meanwhile'))
    await device.sync()
    expect(Object.keys(device.data.days)).toHaveLength(25)
    device.line.setUp(true)
    await syncAll(devices)
    expect(comments(devices)).toEqual(['meanwhile', 'meanwhile'])
  })
})

test('an unreadable planner is neither written nor sent as empty', async () => {
  const { devices } = await groupOf(2, { 1: written(1), 2: written(3) })
  const [damaged, other] = devices
  // The text breaks off inside the JSON. The edit on the other device then gives this one a newer
  // version to receive, and even so the broken text must stand unchanged at the end.
  damaged.files.set(bookId(2), '{"days":')
  await other.store.editBook(bookId(2), comment('newer'))
  await syncAll(devices)
  // Whoever takes it off the shelf does so on that device alone.
  await damaged.store.activate(bookId(2))
  await damaged.store.deleteBook(bookId(2))
  await syncAll(devices)
  expect([damaged.shelf, other.shelf, warningsOf(damaged)]).toEqual([[bookId(1)], [bookId(1), bookId(2)], []])
  await other.store.deleteBook(bookId(2))
  await syncAll(devices)
  // The three days in the other device's backup show that its copy was whole when it was deleted.
  // It would hold none if the damage had been sent as an empty planner.
  expect([damaged.files.get(bookId(2)), Object.keys(JSON.parse(other.deleted.get(bookId(2))!).days)]).toEqual([
    '{"days":',
    expect.objectContaining({ length: 3 }),
  ])
})

test('a deleted planner goes everywhere, with a notice, and whole among the backups', async () => {
  const { devices } = await groupOf(2, { 1: written(150), 2: written(1) })
  const [deleting, other] = devices
  await deleting.store.deleteBook(bookId(1))
  // The other device looks after the first of two batches.
  let batches = 0
  // The counter rises for `/batch` requests alone, since && skips it for the others. The first
  // batch passes; from the second on null is returned without pass(), so the other device sees a
  // deletion that was sent in part.
  deleting.line.meddle = ({ url }, pass) => (url.endsWith('/batch') && ++batches > 1 ? null : pass())
  await syncAll(devices, 1)
  const { dataOf, notices } = other.store.getState()
  // Planner 1 was the open one on the other device, so dropping it from the shelf is not enough:
  // planner 2 has to be opened in its place, and the person has to be told.
  expect([other.shelf, dataOf, notices.at(-1)?.message]).toEqual([
    [bookId(2)],
    bookId(2),
    '다른 기기에서 지운 플래너라 다른 플래너를 펼쳤어요. 여기서 적은 글은 자동 백업의 ‘지운 플래너’에 있어요.',
  ])
  expect(other.deleted.get(bookId(1))).toBe(bookToText(written(150)))

  // Put back by hand, it stays on that device.
  await other.store.createBook({ id: bookId(1), name: 'back', start: new Date() })
  await syncAll(devices)
  expect([other.shelf.length, deleting.shelf.length, warningsOf(other)]).toEqual([2, 1, ['book-deleted-elsewhere']])
})

describe("another device's work is not undone by a write here", () => {
  // The ways in which one write can end badly. After a failure the device runs on and shows an
  // error; after a death it stops. Both come with the text already stored and without it.
  const mishaps = ['fails', 'fails after landing', 'dies before', 'dies after'] as const
  // `what` has to be the name under which fate sees the write, because it is compared there. The
  // shared settings are edited by setting the file itself, the other places through the device or
  // its store.
  const places: [
    name: string,
    what: string,
    edit: (device: TestDevice, text: string) => unknown,
    read: (device: TestDevice) => unknown,
  ][] = [
    ['the open planner', bookId(1), (device, text) => device.edit(comment(text)), (device) => comments([device])[0]],
    [
      'a closed planner',
      bookId(2),
      ({ store }, text) => store.editBook(bookId(2), comment(text)),
      (device) => comments([device], 2)[0],
    ],
    [
      'the shelf',
      'library',
      ({ store }, text) => store.updateBook(bookId(2), (book) => (book.name = text)),
      ({ files }) => JSON.parse(files.get('library')!).books[1].name,
    ],
    [
      'the shared settings',
      'shared',
      ({ files }, text) => files.set('shared', JSON.stringify({ pens: text })),
      ({ files }) => JSON.parse(files.get('shared')!).pens,
    ],
  ]
  for (const [name, what, edit, read] of places)
    test(`of ${name}, however that ends`, async () => {
      // With auto off, texts travel at the sync calls below, so the mishap strikes the write that
      // is meant.
      const { devices } = await groupOf(
        2,
        { 1: written(1), 2: written(1) },
        (device) => (device.options = { auto: false }),
      )
      const [writer, device] = devices
      for (const mishap of mishaps) {
        await edit(writer, `before it ${mishap}`)
        await writer.sync()
        // Just the write under test is disturbed, while the engine's records still land. Records
        // and file can then disagree: the records know `before it fails` while the file still has
        // the text before that.
        device.fate = (written) => (written === what ? mishap : 'lands')
        // Not awaited, since the promise of a device that dies may not settle. The poll waits for
        // either outcome instead, a stopped device or an error in its view.
        void device.sync()
        await expect.poll(() => !device.isRunning || device.view.error, { interval: 2 }).toBeTruthy()
        // The writer moves on while the device is still in its broken state. If the restarted
        // device took the older text in its file for an edit of its own, that would replace this
        // newer one.
        await edit(writer, `after it ${mishap}`)
        await writer.sync()
        // Has to come before start(), or the restart would meet the same mishap again.
        device.fate = () => 'lands'
        await device.start()
        await syncAll([device, writer])
        expect(devices.map(read)).toEqual([`after it ${mishap}`, `after it ${mishap}`])
      }
    })

  test('of a draft that is followed by another before the save has ended', async () => {
    const { devices } = await groupOf(2, { 1: written(1) })
    const [writer, device] = devices
    writer.edit(comment('a'))
    await expect.poll(() => device.data.days[DAY]!.comment).toBe('a')
    const { writeBook } = device.backend
    // The text reaches the file, but the promise handed to the store never settles. For the store
    // the save is still going on when the next text arrives.
    device.backend.writeBook = (id, text) => writeBook(id, text).then(() => new Promise(() => {}))
    void device.store.saveNow()
    await expect.poll(() => comments([device])).toEqual(['a'])
    writer.edit(comment('ab'))
    // Waiting for the record sets up the state that matters at the restart: the records hold `ab`,
    // the file still holds `a`. Read as a new edit, `a` would win.
    await expect.poll(() => device.database.records.get(KEY)).toContain('"ab"')
    await device.start()
    await syncAll([device, writer])
    expect(comments(devices)).toEqual(['ab', 'ab'])
  })
})

test('what another window wrote here gives way to a later word, also when the program ends before that is saved', async () => {
  const { devices } = await groupOf(2, { 1: written(2) })
  const [device, writer] = devices
  // Written with editBook instead of device.edit, which is how this test plays the other window.
  await device.store.editBook(bookId(1), comment('earlier'))
  await device.store.saveNow()
  device.edit((data) => setCommentIn(data, NEXT_DAY, 'not saved yet'))
  await device.run('sync.now', {})
  await expect.poll(() => writer.data.days[DAY]!.comment).toBe('earlier')
  // From here the planner's file cannot be written. `later` gets as far as the device's memory,
  // the save that should store it ends the program, and the restart finds `earlier` in the file
  // although the writer has long replaced it.
  device.fate = (what) => (what === bookId(1) ? 'dies before' : 'lands')
  writer.edit(comment('later'))
  await until(() => device.data.days[DAY]!.comment === 'later')
  void device.store.saveNow()
  await until(() => !device.isRunning)
  device.fate = () => 'lands'
  await device.start()
  await syncAll(devices)
  expect(comments(devices)).toEqual(['later', 'later'])
})

test('what another window wrote here on a free day stands beside what somebody else begins there', async () => {
  const { devices } = await groupOf(2, { 1: written(1) })
  const [device, writer] = devices
  await device.store.editBook(bookId(1), (data) => setCommentIn(data, NEXT_DAY, 'mine'))
  writer.edit((data) => setCommentIn(data, NEXT_DAY, 'theirs'))
  await until(() => device.data.days[NEXT_DAY]!.comment.includes('theirs'))
  await syncAll(devices)
  // Which text comes first is left open, hence the sort. Both devices must show each text exactly
  // once.
  for (const { data } of devices)
    expect(data.days[NEXT_DAY]!.comment.split('\n').toSorted()).toEqual(['mine', 'theirs'])
})

test('a name that was saved here gives way to a later one, also when the program ends before that is written', async () => {
  const { devices } = await groupOf(2, { 1: written(1) }, (device) => (device.options = { auto: false }))
  const [writer, device] = devices
  const rename = ({ store }: TestDevice, name: string) => store.updateBook(bookId(1), (book) => (book.name = name))
  // The engine looks while the list of planners is still being written.
  await Promise.all([rename(device, 'earlier'), device.run('sync.now', {})])
  await writer.sync()
  await rename(writer, 'later')
  await writer.sync()
  device.edit(comment('unsaved'))
  // The device dies before the list is stored, so its file keeps `earlier` although `later` has
  // been sent. At the restart the old name must not pass for a fresh rename.
  device.fate = (what) => (what === 'library' ? 'dies before' : 'lands')
  void device.run('sync.now', {})
  await until(() => !device.isRunning)
  device.fate = () => 'lands'
  await device.start()
  await syncAll([device, writer])
  expect(devices.map(({ store }) => store.getState().library.books[0]!.name)).toEqual(['later', 'later'])
})

// The long timeout is needed because both tests build a new service and new devices for each write
// at which they cut the sync off.
describe(
  'a first sync that is cut off after any of its writes loses nothing and undoes nothing',
  { timeout: 200_000 },
  () => {
    const planners = { 1: written(60), 2: written(2) }
    /** Runs `begin` until the device dies after so many writes. False when it came to its end before. */
    async function dies(device: TestDevice, after: number, begin: () => Promise<unknown>): Promise<boolean> {
      let [writes, isOver] = [0, false]
      // True for exactly one write: with `after` at 3, two writes land, and the third lands and
      // takes the device down. Writes to files and to the database count alike.
      device.fate = () => (++writes === after ? 'dies after' : 'lands')
      // Not awaited, because `begin` may hang once the device is dead. isOver tells the two
      // endings apart.
      void begin().then(() => (isOver = true))
      await until(() => isOver || !device.isRunning)
      device.fate = () => 'lands'
      return !isOver
    }
    /** An edit reaches everybody, and what was sent once is not sent again after a start. */
    async function isWhole(service: SyncService, writer: TestDevice, other: TestDevice): Promise<void> {
      const devices = [writer, other]
      writer.edit(comment('newer'))
      await syncAll(devices)
      const group = [...service.groups.values()][0]!
      // Read before both devices restart and compared after they have synced again. Any record
      // sent a second time would have raised it.
      const { head } = group
      for (const device of devices) await device.start()
      await syncAll(devices)
      expect([comments(devices), Object.keys(writer.data.days).length]).toEqual([['newer', 'newer'], 60])
      expect([other.file(1), group.head]).toEqual([writer.data, head])
    }

    test('on the device that founds the group', async () => {
      // Each round cuts one write later, so the number of writes need not be known. If founding
      // took 7 writes, rounds 1 to 7 would die, and round 8 would run through, be checked as well
      // and end the loop.
      for (let writes = 1, hasDied = true; hasDied; writes++) {
        const service = new SyncService()
        const [founder, newcomer] = [new TestDevice(service, planners), new TestDevice(service)]
        for (const device of [founder, newcomer]) device.options = { auto: false }
        await Promise.all([founder.start(), newcomer.start()])
        hasDied = await dies(founder, writes, () => founder.run('sync.create', {}).then(() => founder.sync()))
        if (hasDied) await founder.start()
        // A founder that died before its credentials were kept belongs to no group, so there is
        // nothing to check in this round. The loop still goes on to the next write.
        if (!founder.credentials) continue
        await founder.sync()
        await approve(founder, newcomer)
        await newcomer.run('sync.join.accept', {})
        await newcomer.sync()
        await isWhole(service, newcomer, await founder.start())
      }
    })

    test('on a device that joins', async () => {
      for (let writes = 1, hasDied = true; hasDied; writes++) {
        const { service, devices } = await groupOf(1, planners, (device) => (device.options = { auto: false }))
        const newcomer = new TestDevice(service)
        newcomer.options = { auto: false }
        await newcomer.start()
        await approve(devices[0], newcomer)
        hasDied = await dies(newcomer, writes, () => newcomer.run('sync.join.accept', {}).then(() => newcomer.sync()))
        // Written while the newcomer is cut off, so that it comes back to a server that is ahead
        // of what it has pulled.
        devices[0].edit(comment('newer'))
        await devices[0].sync()
        if (hasDied) await newcomer.start()
        // Without credentials the joining did not take hold, and the round ends here.
        if (newcomer.credentials) await isWhole(service, devices[0], newcomer)
      }
    })
  },
)

describe("the engine's own records", () => {
  test('are stored again after a failed write, before the head is', async () => {
    const { devices } = await groupOf(2, { 1: written(1) }, (device) => (device.options = { auto: false }))
    const [writer, device] = devices
    writer.edit(comment('new'))
    await writer.sync()
    let failures = 1
    // `failures--` is reached only when both conditions before it hold. The first database write
    // during a sync therefore fails, and the following ones land.
    device.fate = (what) =>
      what === 'database' && device.view.state === 'syncing' && failures-- > 0 ? 'fails' : 'lands'
    await device.sync()
    expect(device.view.error).toContain('저장 공간')
    // The text has to be asked for again now. Had the head been stored although the record was
    // not, the server would have nothing newer to offer and `new` would be missing.
    await device.start()
    await device.sync()
    expect(comments(devices)).toEqual(['new', 'new'])
  })

  test('that the disk refuses are known after a kill: what was saved then does not replace later words', async () => {
    const { devices } = await groupOf(2, { 1: written(1) })
    const [device, other] = devices
    // Needs `text` in both devices' files before it goes on. The second call finds the device
    // already dead, so kill() has to bear being called again.
    const writeOver = async (text: string) => {
      await expect.poll(() => comments(devices)).toEqual([text, text])
      device.kill()
      device.fate = () => 'lands'
      other.edit(comment(`over ${text}`))
      await other.sync()
      // Puts the device a minute ahead. If it mistook its saved text for a new edit at the start,
      // that edit would get the later stamp and beat the other device's words.
      device.aheadMs += 60_000
      await device.start()
      await syncAll(devices)
      expect(comments(devices)).toEqual([`over ${text}`, `over ${text}`])
    }
    // The planner's file still takes the text while the records do not, so the file is ahead of
    // what the engine has stored.
    device.fate = (what) => (what === 'database' ? 'fails' : 'lands')
    device.edit(comment('refused'))
    await device.store.saveNow()
    // writeOver compares files, so the other device has to save what it received first.
    await other.store.saveNow()
    await writeOver('refused')

    // The person writes on while that is being kept, and the program ends with the save.
    let isWritten = false
    // Used as a hook as well: the first write of the settings changes the comment from `refused`
    // to `written on` in the middle of the save. isWritten stops later settings writes from
    // editing again. The planner's own write then lands and takes the device down.
    device.fate = (what) => {
      if (what === 'settings' && !isWritten) device.edit(comment('written on'))
      isWritten ||= what === 'settings'
      return what === 'database' ? 'fails' : what === bookId(1) ? 'dies after' : 'lands'
    }
    device.edit(comment('refused'))
    void device.store.saveNow()
    await until(() => !device.isRunning)
    await other.store.saveNow()
    await writeOver('written on')

    // What was kept of them counts no longer once the disk has taken newer ones, also when it could not be dropped.
    device.fate = (what) => (what === 'database' ? 'fails' : 'lands')
    device.edit(comment('refused again'))
    await device.store.saveNow()
    // The roles are swapped: the database takes records again and the settings refuse, so what was
    // kept there about `refused again` stays behind.
    device.fate = (what) => (what === 'settings' ? 'fails' : 'lands')
    device.edit(comment('taken'))
    await syncAll(devices)
    await writeOver('taken')
  })

  test("that are damaged are pulled again, and do not replace the server's", async () => {
    const { devices } = await groupOf(2, { 1: written(1) })
    const [other, device] = devices
    // The record is still valid JSON, so parsing does not reveal the damage. `x` holds the number
    // 5, where a deleted day has a stamp.
    device.database.records.set(KEY, device.database.records.get(KEY)!.replace('"state":{', '"state":{"x":5,'))
    await device.start()
    // The edit falls on the damaged day, so that very record has to be sent. The comment `day 0`
    // must survive beside the memo.
    device.edit((data) => setMemoIn(data, DAY, 0, 'memo'))
    await syncAll([device, other])
    expect(other.file(1)!.days[DAY]).toMatchObject({ comment: 'day 0', memos: ['memo', '', ''] })
  })

  test('that are lost with the profile are made anew after a backup, and the group wins', async () => {
    const { devices } = await groupOf(2, { 1: written(1) })
    const [other, device] = devices
    device.kill()
    other.edit(comment('newer'))
    await other.sync()
    await device.database.clear()
    // Empties the list in place, so the single backup expected below is one made from the restart
    // on. It must hold the planner as it was before `newer` arrived.
    device.backups.length = 0
    await device.start()
    await syncAll([device, other])
    expect([comments(devices), device.backups.map((files) => files.get(bookId(1)))]).toEqual([
      ['newer', 'newer'],
      [bookToText(written(1))],
    ])
  })

  test('that are lost do not have older words replace what is typed where nothing stood while they are pulled again', async () => {
    const { devices } = await groupOf(2, { 1: written(1) })
    const [other, device] = devices
    device.kill()
    other.edit((data) => setMemoIn(data, NEXT_DAY, 0, 'older'))
    await other.sync()
    await device.database.clear()
    await device.start()
    // Started without waiting, so that the edit on the next line falls into the pull. The device
    // has no records then and cannot know that `older` exists, so both words are kept.
    const pulling = device.run('sync.now', {})
    device.edit((data) => setMemoIn(data, NEXT_DAY, 0, 'newer'))
    await pulling
    await syncAll([device, other])
    expect(devices.map(({ data }) => data.days[NEXT_DAY]!.memos[0])).toEqual(['older\nnewer', 'older\nnewer'])
  })

  test('of an earlier version are pulled from the start, and what the planner had no place for is applied', async () => {
    const { devices } = await groupOf(1, { 1: plannerWith('motto', (data) => (data.prefs.groupPens = true)) })
    const [device] = devices
    const asked: string[] = []
    // Notes each address and returns what pass() gives, so the requests are watched but not
    // changed.
    device.line.meddle = ({ url }, pass) => (asked.push(url), pass())
    device.files.set(bookId(1), bookToText(plannerWith('motto')))
    const prefs = `p/${bookId(1)}`
    // The file was replaced by one without the setting, and here it is cut out of the stored
    // record too. The server is the one place that still has it, and a pull that went on from the
    // last head would not bring it.
    device.database.records.set(prefs, device.database.records.get(prefs)!.replace(',"x:groupPens":true', ''))
    device.database.meta = JSON.stringify({ ...JSON.parse(device.database.meta!), am: 2, skippedBelow: 1 })
    await device.start()
    await device.sync()
    expect([device.data.prefs.groupPens, asked.some((url) => url.includes('since=0&limit=500'))]).toEqual([true, true])
  })
})

describe('what is written over the blank that a device in the group sent stays', () => {
  // Counts a year as 365 days, so inYears(99) lies 36,135 days ahead.
  const inYears = (years: number) => makeStamp(Date.now() + years * 365 * 86_400_000, 0xffff, 'f'.repeat(16))
  const stamps = { 'that is no stamp': 'z', 'that is the highest': 'f'.repeat(32), 'from far ahead': inYears(99) }
  for (const [name, stamp] of Object.entries(stamps))
    test(`under a stamp ${name}, also once it has left`, async () => {
      const { group, devices } = await groupOf(3, { 1: written(2) })
      const [writer, reader, attacker] = devices
      const { keys } = attacker
      const rid = keys.rid(KEY)
      // Encrypted with the group's own keys, so the other devices can open it, and put straight
      // into the server's list, so no engine gets to correct the stamp. Raising the head makes the
      // others pull it.
      const ct = keys.encryptRecord(rid, { v: 1, k: KEY, s: { c: {}, f: { comment: ['', stamp] } } })
      group.records.get(rid)!.push({ seq: ++group.head, at: Date.now(), ct })
      attacker.kill()
      await syncAll([writer, reader])
      // One text typed in three goes with a sync after each. Every go has to prevail over the
      // planted blank again, and no shorter version may return after a longer one.
      for (const text of ['ne', 'new wo', 'new words']) {
        writer.focus(commentEditKey(DAY))
        writer.edit(comment(text))
        await settleLines()
        writer.focus(null)
        await syncAll([writer, reader])
        expect([writer, reader].map(({ data }) => data.days[DAY]!.comment)).toEqual([text, text])
      }
      await writer.start()
      await syncAll([writer, reader])
      expect(comments([writer, reader])).toEqual(['new words', 'new words'])
    })
})

test('a day that a device in the group marked as deleted is synced on, also when an earlier version took that for true', async () => {
  const { service, group, devices } = await groupOf(2, { 1: written(2) })
  const [first, second] = devices
  const rid = first.keys.rid(KEY)
  // `x` marks the day as deleted at the current time, which is later than the stamps of what was
  // written on it before. The state carries no content of its own.
  const deleted = { c: {}, f: {}, x: makeStamp(Date.now(), 0, 'f'.repeat(16)) }
  const plant = () =>
    group.records
      .get(rid)!
      .push({ seq: ++group.head, at: Date.now(), ct: first.keys.encryptRecord(rid, { v: 1, k: KEY, s: deleted }) })
  plant()
  await syncAll(devices)
  first.edit(comment('goes on'))
  await syncAll(devices)
  expect(comments(devices)).toEqual(['goes on', 'goes on'])

  plant()
  for (const device of devices) {
    device.kill()
    const { records } = device.database
    // Puts the deletion into the device's own records as well, as if it had been accepted. With
    // the planted version's seq a pull finds nothing newer for this day, so on the device its text
    // is left in the planner's file alone.
    records.set(KEY, JSON.stringify({ ...JSON.parse(records.get(KEY)!), seq: group.head, state: deleted }))
    await device.start()
  }
  await syncAll(devices)
  second.edit((data) => setMemoIn(data, DAY, 0, 'as well'))
  await syncAll(devices)
  // Starts without planners, so the day it shows at the end comes from the server. This checks
  // that the version stored there was mended too, not just the two devices.
  const newcomer = await new TestDevice(service).start()
  await approve(first, newcomer)
  await newcomer.run('sync.join.accept', {})
  await newcomer.sync()
  for (const { data } of [...devices, newcomer])
    expect(data.days[DAY]).toMatchObject({ comment: 'goes on', memos: ['as well', '', ''] })
})

describe('a server', () => {
  const pair = () => groupOf(2, { 1: written(2) }, (device) => (device.options = { auto: false }))
  // Adds the newest version of a record that has to exist already; for an unknown rid this throws.
  // The text is stored as given, so tests can plant unreadable ones.
  const plant = ({ group }: Awaited<ReturnType<typeof pair>>, rid: string, ct: string) =>
    group.records.get(rid)!.push({ seq: ++group.head, at: Date.now(), ct })

  for (const meets of ['pull', 'push'] as const)
    test(`that has lost its records gets them again, when a ${meets} finds it out`, async () => {
      const { service, group, devices } = await pair()
      const count = group.records.size
      devices[0].edit(comment('new'))
      // For `pull` the records are gone before the sync begins. For `push` they go right before
      // the first POST, after the pull has still seen the old head, and the conditions keep the
      // POSTs that refill the server from emptying it again.
      if (meets === 'pull') service.forgetRecords()
      else
        devices[0].line.meddle = ({ method }, pass) => (
          method === 'POST' && group.head === count && !devices[0].logged.length && service.forgetRecords(),
          pass()
        )
      await devices[0].sync()
      // By now the server's head is where this device left it.
      await devices[1].start()
      await syncAll(devices)
      expect([group.records.size, comments(devices), Object.keys(devices[1].data.days).length]).toEqual([
        count,
        ['new', 'new'],
        2,
      ])
    })

  for (const [mishap, device] of [
    ['has lost its records', 'a device that was away'],
    ['was set back to a backup', 'a device that was away'],
    ['was set back to a backup', 'a device that was away and could not store it'],
  ])
    test(`that ${mishap}, and was filled past the old count since, gets what only ${device} has`, async () => {
      const { service, group, devices } = await pair()
      const [away, other] = devices
      // Copied before `only here` is written, so setBack() returns the server to a state without
      // it.
      const setBack = service.backUpRecords()
      // Keeps the other device from picking up the memo, so that nobody but `away` can bring it
      // back.
      other.line.setUp(false)
      const before = group.head
      if (device!.endsWith('store it'))
        away.fate = (what) => (what === 'database' && group.head > before ? 'fails' : 'lands')
      away.edit((data) => setMemoIn(data, NEXT_DAY, 0, 'only here'))
      await away.sync()
      away.kill()
      away.fate = () => 'lands'
      other.line.setUp(true)
      // Read before the loss. The loop below runs until the new head is at least two higher, from
      // 10 to 12 for instance, so a lower head cannot give the loss away.
      const { head } = group
      if (mishap === 'has lost its records') service.forgetRecords()
      else setBack()
      // Each writes over the version before it, so that none of the new ones has the number that the first device saw last.
      for (let at = 0; group.head < head + 2; at++) {
        other.edit(comment(`later ${at}`))
        await other.sync()
      }
      await away.start()
      await syncAll([away, other])
      expect([other.file(1), other.data.days[NEXT_DAY]!.memos[0]]).toEqual([away.file(1), 'only here'])
    })

  test('that has lost its records and was filled anew hides nothing from a device that could not store what it found there first', async () => {
    const { service, group, devices } = await pair()
    const [device, other] = devices
    const write = async (text: string) => {
      other.edit(comment(text))
      await other.sync()
    }
    for (const text of ['one', 'two', 'three']) await write(text)
    await device.sync()
    const { head } = group
    service.forgetRecords()
    await other.sync()
    // The device meets the emptied and refilled server here but cannot store what it learns, so
    // after the restart it knows the old head only.
    device.fate = (what) => (what === 'database' ? 'fails' : 'lands')
    await device.sync()
    device.kill()
    device.fate = () => 'lands'
    other.edit((data) => setMemoIn(data, addDaysToKey(DAY, 5), 0, 'new'))
    // Goes on until the new numbers exceed the old head. The memo above went out in the first of
    // these rounds and may have a number below that head, so asking only for what came after it
    // could miss the memo.
    for (let at = 0; group.head <= head; at++) await write(`later ${at}`)
    await device.start()
    await syncAll(devices)
    expect(device.file(1)).toEqual(other.file(1))
  })

  test('that is filled anew after a device was killed in its first pull hides nothing newer from it', async () => {
    // 620 days are more records than the 500 that one page asks for, so the first pull takes
    // several pages.
    const { service, devices } = await groupOf(1, { 1: written(620) }, (device) => (device.options = { auto: false }))
    const [other] = devices
    const newcomer = await new TestDevice(service).start()
    await approve(other, newcomer)
    const { database } = newcomer
    // It stores some records of a page while it still reads the others.
    let ms = 0
    const slow = vi.spyOn(performance, 'now').mockImplementation(() => (ms += 10))
    // Calls the method on the prototype, because database.write is now this very spy and would
    // call itself. The device is killed after a write that leaves more than 50 records, with part
    // of the group's records stored.
    const write = vi.spyOn(database, 'write').mockImplementation(async (changes) => {
      await MemorySyncStorage.prototype.write.call(database, changes)
      if (database.records.size > 50) newcomer.kill()
    })
    void newcomer.run('sync.join.accept', {}).then(() => newcomer.sync())
    await until(() => !newcomer.isRunning)
    // Both have to be gone before the restart, or the next write would find more than 50 records
    // and kill the device again.
    for (const spy of [slow, write]) spy.mockRestore()

    service.forgetRecords()
    other.edit((data) => {
      // Changes every day, so whatever the newcomer stored before it was killed is out of date.
      for (const day of Object.keys(data.days)) setCommentIn(data, day, 'newer')
    })
    await other.sync()
    await newcomer.start()
    await newcomer.sync()
    expect(comments([other, newcomer])).toEqual(['newer', 'newer'])
  })

  test('whose record does not open, or is too new, is not written over until a readable version comes', async () => {
    const setup = await pair()
    const { group, devices } = setup
    const [device, other] = devices
    const { keys } = device
    const rid = keys.rid(KEY)
    // Kept for two uses: its end is replaced to make a record that does not open, and at the end
    // it is planted again as it was.
    const sound = group.records.get(rid)!.at(-1)!.ct
    for (const [ct, warning] of [
      [sound.slice(0, -8) + 'AAAAAAAA', 'undecryptable'],
      [keys.encryptRecord(rid, { v: 9, k: KEY, s: {} }), 'update-required'],
    ]) {
      plant(setup, rid, ct!)
      // Changes two days, one whose record cannot be read and one whose record is sound. The first
      // has to wait without touching the planted version, and the second has to get through to the
      // other device.
      device.edit((data) => [setCommentIn(data, DAY, warning!), setCommentIn(data, '2026-03-03', warning!)])
      await device.sync()
      await device.start()
      await syncAll(devices, 1)
      expect([group.records.get(rid)!.at(-1)!.ct, warningsOf(device), other.data.days['2026-03-03']!.comment]).toEqual([
        ct,
        [warning],
        warning,
      ])
    }
    // An old version, played again, changes nothing here and is mended there.
    plant(setup, rid, sound)
    await syncAll(devices)
    // `update-required` is simply the text typed in the second round. It was held back until now
    // and is sent once a readable version has come.
    expect(comments(devices)).toEqual(['update-required', 'update-required'])
  })

  test('that refuses a write without showing its version is pulled from first', async () => {
    const { devices } = await pair()
    const [device, other] = devices
    other.edit((data) => setMemoIn(data, DAY, 0, 'theirs'))
    await other.sync()
    device.edit(comment('mine'))
    let pulls = 0
    // Two answers are altered. The first page of changes arrives empty, so the memo goes
    // unnoticed, and each 409 loses its `ct`, so the refusal does not show it either. The device
    // has to pull once more before it can merge.
    device.line.meddle = ({ url }, pass) => {
      const answer = pass()!
      if (url.includes('/changes') && pulls++ === 0)
        return { ...answer, body: answer.body.replace(/"changes":\[.*\]/, '"changes":[]') }
      return answer.status === 409 ? { ...answer, body: answer.body.replace(/,"ct":"[^"]*"/, '') } : answer
    }
    await syncAll(devices, 1)
    expect(other.data.days[DAY]).toMatchObject({ comment: 'mine', memos: ['theirs', '', ''] })
  })

  test('whose pages are too long for one answer is asked for shorter ones; a flood is refused, and said', async () => {
    const { devices } = await pair()
    const [device, other] = devices
    other.edit(comment('theirs'))
    await other.sync()
    // The body is 1,048,591 characters long: 2 ** 19 times two characters, and 15 around them. It
    // is served for pages of 500 at first, so shorter ones succeed, and later for every request,
    // which leaves an error as the only way out.
    const flood = { status: 200, headers: {}, body: `{"changes":[${'0,'.repeat(2 ** 19)}0]}` }
    device.line.meddle = ({ url }, pass) => (url.includes('limit=500') ? flood : pass())
    await device.sync()
    expect([device.view.state, comments(devices)]).toEqual(['idle', ['theirs', 'theirs']])
    device.line.meddle = () => flood
    device.edit(comment('mine'))
    await device.sync()
    expect(device.view).toMatchObject({ state: 'error', error: expect.stringContaining('너무 큰 답') })
    device.line.meddle = (_, pass) => pass()
    await syncAll(devices)
    expect(comments(devices)).toEqual(['mine', 'mine'])
  })

  test('whose pages do not advance fails the pull', async () => {
    const { devices } = await pair()
    // Claims that more is to come but stays at seq 1, far below the head of 99. Asking on from
    // there would bring the same page without end.
    const page = { head: 99, more: true, changes: [{ rid: 'r', seq: 1, ct: '' }] }
    devices[0].line.meddle = ({ url }, pass) =>
      url.includes('limit=500') ? { status: 200, headers: {}, body: JSON.stringify(page) } : pass()
    await devices[0].sync()
    expect(devices[0].view.state).toBe('error')
  })

  test('that is full says so, and takes what waits once a planner is deleted', async () => {
    const { service, group, devices } = await groupOf(2, { 1: emptyPlannerData(), 2: written(30) })
    const [device] = devices
    // Sets the limit to exactly what is in use, so not a byte is free. Planner 1 is empty, so its
    // first comment needs a new record, and room for it comes from deleting the thirty days of
    // planner 2.
    service.quotaBytes = group.usedBytes
    device.edit(comment('waits'))
    await device.sync()
    expect(device.view).toMatchObject({ state: 'quota', pending: 1, error: expect.stringContaining('가득') })
    await device.store.deleteBook(bookId(2))
    await syncAll(devices, 1)
    expect([device.view.state, comments(devices)]).toEqual(['idle', ['waits', 'waits']])
  })

  test('gets everything but the record that is too large, and pages of what is many', async () => {
    const { devices } = await groupOf(2, { 1: written(620) })
    // 260,000 random pieces of up to 8 characters, about 2 million in all. Being random, they
    // would hardly shrink if compressed.
    const noise = Array.from({ length: 1_300_000 / 5 }, () => Math.random().toString(36).slice(2, 10)).join('')
    // Both changes are made in one edit, so the refused photo must not hold up the comment beside
    // it.
    devices[0].edit((data) => [extSet(data, 'photo', 'cover', { noise }), setCommentIn(data, DAY, 'small')])
    await syncAll(devices)
    await settleLines()
    expect([devices[0].view.warnings, devices[1].data.ext, comments(devices)]).toMatchObject([
      [{ code: 'record-too-large', kind: 'photo' }],
      {},
      ['small', 'small'],
    ])
    expect(Object.keys(devices[1].data.days)).toHaveLength(620)
  })
})

/*
 * Runs the planner storage against a real temporary folder, once for each host's implementation of
 * the file calls. Each test gets a fresh folder, a clock that moves only by hand and a new
 * PlannerFiles. Calling `start` again replaces that object and its pending work but leaves the
 * folder and the clock, so whatever a later reading finds has come from the disk. Some tests
 * change files behind the program's back, as another computer would, and others swap single disk
 * calls for failing ones. Results are checked through PlannerFiles and also by reading the folder
 * directly, where a leftover file would show up.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { createHandClock, type HandClock } from '../clock.ts'
import { findFault, type TextCheck } from './faults.ts'
import type { DataFiles } from './files.ts'
import { hostsFiles } from './testing.ts'
import { PendingWork } from './pending.ts'
import { PlannerFiles } from './planners.ts'

/**
 * Both ids hold letters, so their lower-case forms are other strings for the same planner. They
 * differ only in the last letter, which the listing test uses to tell them apart.
 */
const first = '0B1C2D3E-0000-4000-8000-00000000000A'
const second = '0B1C2D3E-0000-4000-8000-00000000000B'
/**
 * Lists only the first planner. The second has no entry here, so a test that writes it gets a
 * planner whose name nobody knows.
 */
const library = JSON.stringify({
  books: [{ id: first, name: '내 플래너', start: '2026-01-01T00:00:00Z', created: '2026-01-01T00:00:00Z', cover: 0 }],
  sampleSeeded: true,
})
/**
 * A whole planner in which only the comment varies, so comparing complete texts shows which write
 * won.
 */
const planner = (comment: string) =>
  JSON.stringify({ days: {}, ext: { test: { note: { comment } } }, prefs: {}, weeks: {} })

/**
 * The check runs at once in the same thread; being async, it turns a throw into a rejection and
 * gives the promise that the storage waits for.
 */
const check: TextCheck = async (...question) => findFault(...question)

describe.each(hostsFiles)('on the files of the %s', (_, open) => {
  let root: string
  let clock: HandClock
  let files: PlannerFiles
  let pending: PendingWork

  /** As the next start of the program on the same folder. */
  function start(disk: Partial<DataFiles> = {}): void {
    // Calls given in `disk` replace those of the host one by one; the rest still reach the real
    // folder.
    const data = { ...open(root), ...disk }
    // The work of the run before is not stopped by this. A test that needs it finished must wait
    // for the old `pending` before it starts anew, because the variable then points to the new
    // one.
    pending = new PendingWork()
    files = new PlannerFiles({ files: data, pending, now: clock.now, check })
  }

  // PlannerFiles is built last, since `start` takes both the folder and the clock from the
  // variables set here.
  beforeEach(async () => {
    // Edits that cannot be put into their planner are reported with console.warn, which some tests
    // bring about on purpose.
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    root = await mkdtemp(join(tmpdir(), 'data-folder-'))
    clock = createHandClock('2026-03-01T09:00:00')
    start()
  })
  afterEach(async () => {
    vi.restoreAllMocks()
    await rm(root, { recursive: true, force: true })
  })

  // Writes past the storage, which therefore learns of the change only when it looks at the disk
  // again. The parent folder is made first, so a path may lie in a folder that does not exist yet.
  const put = async (path: string, text: string | Uint8Array) => {
    await mkdir(join(root, path, '..'), { recursive: true })
    await writeFile(join(root, path), text)
  }
  const text = (path: string) => readFile(join(root, path), 'utf8')
  // Sorted because readdir promises no order. Tests compare the whole list, so a forgotten
  // temporary file or an extra copy makes them fail.
  const names = async (path: string) => (await readdir(join(root, path))).toSorted()
  const nextDay = () => clock.pass(24 * 3600 * 1000)

  test('a planner is read as it was written, and one that was never written is missing', async () => {
    expect(await files.readBook(first)).toEqual({ status: 'missing' })
    await files.writeBook(first.toLowerCase(), planner('하나'))
    expect(await files.readBook(first)).toEqual({ status: 'ok', text: planner('하나') })
    // The lower-case id ended up in the upper-case file name, and the list gives upper case as
    // well.
    expect([await names('books'), await files.listBooks()]).toEqual([[`${first}.json`], [first]])
  })

  test('calls that nobody waits for take effect in their order, also for a planner without a file', async () => {
    // Each round begins without a file, since the one before deleted it. A wrong order could come
    // out right by luck, hence the many rounds.
    for (let round = 0; round < 40; round++) {
      const [, , read, , gone] = await Promise.all([
        files.writeBook(first, planner('먼저')),
        files.writeBook(first.toLowerCase(), planner('나중')),
        files.readBook(first),
        files.deleteBook(first),
        files.readBook(first),
      ])
      // The first read must see the second write, not the first, although that write used the id
      // in lower case: both spellings have to share one queue.
      expect([read, gone]).toEqual([{ status: 'ok', text: planner('나중') }, { status: 'missing' }])
    }
  })

  // Only the part of a planner that was edited. Without days, prefs and weeks it is no full
  // planner; it has to be merged into the file.
  const kept = (comment: string) => JSON.stringify({ ext: { test: { note: { comment } } } })

  test('what a run could not write any more is in its planner at the next start, unless that has another file by then', async () => {
    await files.writeBook(first, planner('하나'))
    await files.keepEdits(first, kept('둘'))
    start()
    expect(await files.readBook(second)).toEqual({ status: 'missing' })
    // The edits file noted size and time of the planner file, and both still match, so the first
    // reading merges the edits. The second must give the same text from the merged file, with
    // nothing left to merge.
    expect([await files.readBook(first), await files.readBook(first)]).toEqual(
      Array(2).fill({ status: 'ok', text: planner('둘') }),
    )
    expect(await names('books')).toEqual([`${first}.json`])

    await files.keepEdits(first, kept('셋'))
    // This text is nine bytes longer than the one the edits were noted against (12 for "von
    // anderswo", 3 for "둘"), and no file was on its way then. Neither condition for merging holds,
    // so the edits are dropped.
    await put(`books/${first}.json`, planner('von anderswo'))
    start()
    expect(await files.readBook(first)).toEqual({ status: 'ok', text: planner('von anderswo') })
  })

  test('what a run could not write any more is read also while the disk is full, and goes with a planner that is deleted', async () => {
    const disk = open(root)
    await files.writeBook(first, planner('하나'))
    await files.keepEdits(first, kept('둘'))
    start({
      writeAtomic: async (path, ...content) => {
        // Only the planner's own file finds no room. The small edits file beside it can still be
        // written, which the later `keepEdits` depends on.
        if (path === `books/${first}.json`) throw new Error('ENOSPC: no space left on device')
        return disk.writeAtomic(path, ...content)
      },
    })
    // Passing on hands over the file as it lies on the disk, which lacks the edits that could not
    // be merged. Null makes the caller take the reading that adds them.
    expect(await files.passOn(first, async () => 'the old file')).toBe(null)
    expect(await files.readBook(first)).toEqual({ status: 'ok', text: planner('둘') })
    // Touches another part of the planner than the first edits did. The edits file must now hold
    // both, the older first; if the new one replaced the old, the comment would be gone below.
    await files.keepEdits(first, JSON.stringify({ weeks: { '2026-03-02': { goal: '셋' } } }))
    start()
    // The disk has room again after the restart, so the waiting edits have to go into the planner
    // before it is moved to the deleted ones.
    await files.deleteBook(first)
    expect(await names('books')).toEqual([])
    const [deleted] = await names('backups/deleted')
    expect(JSON.parse(await text(`backups/deleted/${deleted}`))).toMatchObject({
      ext: { test: { note: { comment: '둘' } } },
      weeks: { '2026-03-02': { goal: '셋' } },
    })
  })

  test('edits that come while their planner is being written outlast that, and older ones go with it', async () => {
    await files.writeBook(first, planner('하나'))
    // In the first case nothing comes during the write, so the older edits "alt" must vanish with
    // it. In the second, "셋" arrives while "둘" is being written and must win at the next start.
    for (const [later, found] of [
      [[], '둘'],
      [['셋'], '셋'],
    ] as const) {
      await files.keepEdits(first, kept('alt'))
      await Promise.all([
        files.writeBook(first, planner('둘')),
        ...later.map((each) => files.keepEdits(first, kept(each))),
      ])
      // Once a planner has landed, its edits file is rewritten or removed without anyone waiting
      // for that. Starting earlier could read the edits file in its old state.
      await pending.idle()
      start()
      expect(await files.readBook(first)).toEqual({ status: 'ok', text: planner(found) })
    }
  })

  /** Most hosts have it on the disk by then. */
  const aMoment = () => new Promise((over) => setTimeout(over, 50))
  // The third text is broken JSON: its check fails, so it can never take its place, and that
  // failure must not spoil the later write of a good text.
  const ready: [name: string, prepared: string, written: string][] = [
    ['with the text that was made ready', planner('하나'), planner('하나')],
    ['with another text', planner('하나'), planner('둘')],
    ['after a text that is no planner', '{"days":', planner('하나')],
  ]
  for (const [name, prepared, written] of ready)
    test(`a planner that is made ready has no file until it is written ${name}`, async () => {
      // Replaced by the next line before it is ever wanted. In none of the three cases may this
      // text turn up in the planner's file.
      files.prepareBook(first, planner('früher'))
      files.prepareBook(first, prepared)
      // Gives the prepared text time to reach the disk under a temporary name, so that the next
      // line can show it is neither read nor listed.
      await aMoment()
      expect([await files.readBook(first), await files.listBooks()]).toEqual([{ status: 'missing' }, []])
      await files.writeBook(first, written)
      expect(await text(`books/${first}.json`)).toBe(written)
      // A text that was given up is cleared away without anyone waiting for it, so it may outlast
      // the write for a moment.
      await expect.poll(() => names('books')).toEqual([`${first}.json`])
    })

  test('a planner that was made ready is written also when its text was cleared away meanwhile', async () => {
    files.prepareBook(first, planner('하나'))
    await aMoment()
    // Takes the prepared text and its whole folder away. Landing it must fail then, and the write
    // has to fall back on the text it was given.
    await rm(join(root, 'books'), { recursive: true })
    await files.writeBook(first, planner('하나'))
    expect(await text(`books/${first}.json`)).toBe(planner('하나'))
  })

  test('a backup that finds no room leaves it to the save that it was made for', async () => {
    await files.writeBook(first, planner('하나'))
    nextDay()
    const disk = open(root)
    let isFull = false
    const failIfFull = async () => {
      if (isFull) throw Object.assign(new Error('ENOSPC: no space left on device'), { code: 'ENOSPC' })
    }
    start({
      // Copying fills the disk at once and fails 50 ms later, unless something was removed in
      // between. A save that tries to write during that time fails too, and gets through only
      // after the remains of the backup are gone.
      copyFile: () => ((isFull = true), aMoment().then(failIfFull)),
      remove: (path, recursive) => ((isFull = false), disk.remove(path, recursive)),
      // `mayLand` has to be handed on; without it a prepared text would take its place before it
      // is told to.
      writeAtomic: (path, content, mayLand) =>
        aMoment()
          .then(failIfFull)
          .then(() => disk.writeAtomic(path, content, mayLand)),
    })
    await files.writeBook(first, planner('둘'))
    expect(await text(`books/${first}.json`)).toBe(planner('둘'))
  })

  test('a snapshot holds the write that was asked for just before it, and a second one has a folder of its own', async () => {
    await Promise.all([files.writeBook(first, planner('하나')), files.backups.snapshotNow()])
    await Promise.all([files.writeBook(first, planner('둘')), files.backups.snapshotNow()])
    // The clock stands still, so both snapshots fall on 09:00:00. The second takes the next free
    // second, 090001, instead of mixing with the first.
    const kept = ['2026-03-01_090000', '2026-03-01_090001'].map((name) => files.backups.readBook(name, first))
    expect(await Promise.all(kept)).toEqual([planner('하나'), planner('둘')])
  })

  // Three different ways to be unreadable: text that does not parse, JSON that parses but is no
  // planner, and bytes that are not UTF-8.
  const damaged: [name: string, content: string | Uint8Array][] = [
    ['broken off in the middle', planner('하나').slice(0, -9)],
    ['of another kind', '[1, 2]'],
    ['with bytes that are no text', Buffer.from([0x7b, 0xff, 0xfe, 0x7d])],
  ]
  for (const [name, content] of damaged)
    test(`a planner file ${name} is copied once and neither overwritten nor deleted`, async () => {
      await put(`books/${first}.json`, content)
      const copy = join(root, 'books', `${first}.json.unreadable-20260301-090000.json`)
      expect(await files.readBook(first)).toMatchObject({ status: 'unreadable', quarantined: copy })
      // A second copy would now carry another time in its name. Getting the old name back shows
      // that the same damage is not copied twice.
      clock.pass(5000)
      expect(await files.readBook(first)).toMatchObject({ quarantined: copy })
      await expect(files.writeBook(first, planner('leer'))).rejects.toThrow('refusing to overwrite unreadable file: ')
      await expect(files.deleteBook(first)).rejects.toThrow('refusing to delete unreadable file: ')
      // Compared as bytes, because decoding would hide a change in the file that is not UTF-8.
      expect(await readFile(join(root, 'books', `${first}.json`))).toEqual(Buffer.from(content))
      // It is no planner of its own, neither in the list nor in a backup.
      expect(await files.listBooks()).toEqual([first])
      // The first write of the day also makes the daily backup, so this call is what produces the
      // folder checked next.
      await files.writeLibrary(library)
      expect(await names('backups/2026-03-01/books')).toEqual([`${first}.json`])
    })

  test('a damaged planner that nobody has read is not overwritten by an import either', async () => {
    await put(`books/${first}.json`, '{"days"')
    await expect(files.writeBook(first, planner('neu'))).rejects.toThrow('refusing to overwrite')
    expect(await text(`books/${first}.json`)).toBe('{"days"')
  })

  test('a planner that was passed on unread is checked before it is replaced, and a change since then is kept', async () => {
    const path = `books/${first}.json`
    // The storage hands out a path relative to the data folder and returns what the callback made
    // of it. It does not look at the content, so damaged text comes through unchanged here.
    const passOn = () => files.passOn(first, async (found) => readFile(join(root, found), 'utf8'))
    await put(path, '{"days"')
    expect(await passOn()).toBe('{"days"')
    await expect(files.writeBook(first, planner('neu'))).rejects.toThrow('refusing to overwrite')
    await put(path, planner('여기'))
    start()
    await passOn()
    // Replaces the file after it was passed on. The write that follows must notice this and keep
    // the foreign text in a backup before it replaces it.
    await put(path, planner('다른 컴퓨터에서'))
    await files.writeBook(first, planner('여기서 더'))
    const kept = (await files.backups.list()).map(({ day }) => files.backups.readBook(day, first))
    expect(await Promise.all(kept)).toContain(planner('다른 컴퓨터에서'))
    expect(await text(path)).toBe(planner('여기서 더'))
  })

  test('a planner that was found damaged is not passed on, and can be written again once its file is whole and read', async () => {
    const path = `books/${first}.json`
    await files.writeBook(first, planner('여기'))
    await put(path, '{"days"')
    expect(await files.readBook(first)).toMatchObject({ status: 'unreadable' })
    await put(path, planner('다른 컴퓨터에서'))
    const passed = await files.passOn(first, async (found) => readFile(join(root, found), 'utf8'))
    // Null means that the planner still counts as damaged although its file is whole again;
    // reading it is what must lift that.
    if (passed === null) await files.readBook(first)
    await files.writeBook(first, planner('여기서 더'))
    expect(await text(path)).toBe(planner('여기서 더'))
  })

  test('a planner file in lower case is read and written in its place', async () => {
    await put(`books/${first.toLowerCase()}.json`, planner('하나'))
    expect(await files.readBook(first)).toMatchObject({ status: 'ok' })
    await files.writeBook(first, planner('둘'))
    // Where a file system tells upper from lower case, the usual path finds nothing and the folder
    // has to be searched. Writing to the usual path regardless would leave two files for one
    // planner.
    expect(await names('books')).toEqual([`${first.toLowerCase()}.json`])
  })

  test('a text that is no planner is refused before anything is written', async () => {
    await files.writeBook(first, planner('하나'))
    await expect(files.writeBook(first, '{"days":')).rejects.toThrow()
    // An id goes into a path only if it is a UUID, so this one is refused before any path is made
    // from it.
    await expect(files.writeBook('../app-settings', planner('x'))).rejects.toThrow('invalid book id: ../app-settings')
    expect(await files.readBook(first)).toEqual({ status: 'ok', text: planner('하나') })
  })

  test('the first write of a day keeps what stood there before, for fourteen days', async () => {
    for (let day = 1; day <= 20; day++) {
      await files.writeBook(first, planner(`day ${day}`))
      await files.writeBook(first, planner(`evening ${day}`))
      nextDay()
    }
    const kept = await names('backups')
    // Day n of the loop is n March. After 20 days the newest fourteen are 7 to 20 March, and the
    // backup of the 20th holds "evening 19", the last text before that day's first write.
    expect([kept.length, kept[0], kept.at(-1)]).toEqual([14, '2026-03-07', '2026-03-20'])
    expect(await files.backups.readBook('2026-03-20', first)).toBe(planner('evening 19'))
  })

  const brokenLetter = Buffer.from(planner('good'))
  // One byte is replaced, so length and JSON structure stay as they were; only the decoding can
  // reveal the damage.
  brokenLetter[brokenLetter.indexOf('good')] = 0xff
  for (const [name, content] of [
    ['a planner with a broken letter', brokenLetter],
    ['a planner that has vanished', null],
  ] as const)
    test(`no good backup gives way to copies of ${name}`, async () => {
      await files.writeLibrary(library)
      await files.writeBook(first, planner('good'))
      nextDay()
      await files.backups.backupNow()
      if (content) await put(`books/${first}.json`, content)
      else await rm(join(root, 'books', `${first}.json`))
      for (let day = 0; day < 20; day++) {
        nextDay()
        await files.backups.backupNow()
      }
      const kept = await names('backups')
      // Backups ran from 2 to 22 March. The fourteen newest are 9 to 22 March, and 2 March stays
      // as a fifteenth because it has the last good copy of the planner.
      expect([kept.length, kept[0]]).toEqual([15, '2026-03-02'])
      expect(await files.backups.readBook('2026-03-02', first)).toBe(planner('good'))
      // Once its planner has left the shelf, a file that lies there keeps nothing.
      await files.writeLibrary(library.replace(first, second))
      nextDay()
      await files.backups.backupNow()
      // Now 10 to 23 March are the fourteen newest, and nothing holds 2 March any longer.
      expect((await names('backups'))[0]).toBe('2026-03-10')
    })

  test('while the list of planners is damaged, its last good copy stays, and theirs', async () => {
    await files.writeLibrary(library)
    await files.writeBook(first, planner('good'))
    nextDay()
    await files.backups.backupNow()
    await put('library.json', library.slice(0, 40))
    // The list never knew the second one.
    await put(`books/${second}.json`, planner('new'))
    nextDay()
    await files.backups.backupNow()
    for (const id of [first, second]) await put(`books/${id}.json`, '{"days"')
    // The clock moves after each backup, so these run from 3 to 22 March, the first on a day that
    // already has one.
    for (let day = 0; day < 20; day++, nextDay()) await files.backups.backupNow()
    // 2 March has the last whole list and 3 March the last whole copies of both planners. The
    // ordinary fourteen days begin at 9 March.
    expect((await names('backups')).slice(0, 3)).toEqual(['2026-03-02', '2026-03-03', '2026-03-09'])
  })

  test('a backup that was broken off is no backup, and goes with the next one', async () => {
    // The ending makes the name differ from that of a daily or timed backup, so the listing has to
    // pass it over.
    await put(`backups/2026-02-28.partial/books/${first}.json`, '{"day')
    await files.writeBook(first, planner('하나'))
    expect(await files.backups.list()).toEqual([])
    await files.backups.backupNow()
    expect(await names('backups')).toEqual(['2026-03-01'])
  })

  test("after days with a wrong clock today's backup stays", async () => {
    await files.writeBook(first, planner('하나'))
    clock.set('2031-01-01T09:00:00')
    // Fourteen backups from the future fill the whole allowance. Keeping simply the newest names
    // would throw out the backup of 5 March 2026 as soon as it was made.
    for (let day = 0; day < 14; day++, nextDay()) await files.backups.backupNow()
    clock.set('2026-03-05T09:00:00')
    await files.backups.backupNow()
    expect((await names('backups')).filter((name) => name < '2031')).toEqual(['2026-03-05'])
  })

  test('backups are listed newest first with the names of their planners', async () => {
    await files.writeLibrary(library)
    await files.writeBook(first, planner('하나'))
    await files.writeBook(second, planner('둘'))
    await put('shared-settings.json', JSON.stringify({ 'penset.a': { pens: [] }, 'tmark.meal': { hidden: true } }))
    await files.backups.snapshotNow()
    await files.backups.backupNow()
    const listed = await files.backups.list()
    expect(
      listed.map(({ day, books }) => [day, books.map(({ id, name }) => `${id.at(-1)} ${name}`).toSorted()]),
    ).toEqual([
      ['2026-03-01_090000', ['A 내 플래너', 'B 이름 모를 플래너']],
      ['2026-03-01', ['A 내 플래너', 'B 이름 모를 플래너']],
    ])
    // Only the keys of pen sets go into this file; the other shared setting is left out.
    expect(await text('backups/2026-03-01_090000/pen-sets-backup.json')).toBe('{"penset.a":{"pens":[]}}')
    // This is no valid backup name. The reader gets null instead of an error, and no path leads
    // out of the backup folder.
    expect(await files.backups.readBook('..', first)).toBe(null)
  })

  test('a damaged file is kept under another name once a person goes on without it, and pen sets come from a backup', async () => {
    const sets = '{"penset.a":{"pens":[]}}'
    await put('library.json', library)
    await put('shared-settings.json', sets)
    await files.backups.backupNow()
    for (const path of ['library.json', 'shared-settings.json']) await put(path, '{"x')
    await Promise.all([files.readLibrary(), files.readShared()])
    // Nothing can stand in for the list, so it gives null, whereas the shared settings give the
    // pen sets that the backup has saved.
    expect(await Promise.all([files.setAside('library'), files.setAside('shared')])).toEqual([null, sets])
    await files.writeLibrary(library)
    expect(await files.writeShared(sets, (await files.readShared()).revision)).not.toBe(null)
    const aside = (await names('')).filter((name) => name.includes('.unreadable-'))
    expect([await text('library.json'), ...(await Promise.all(aside.map(text)))]).toEqual([
      library,
      ...aside.map(() => '{"x'),
    ])
  })

  test('deleted planners are kept, fifty of them', async () => {
    for (let count = 0; count < 53; count++) {
      await files.writeBook(first, planner(`${count}`))
      await files.deleteBook(first)
      // The first three deletions share 09:00:00 and each needs its own name; from then on they
      // are a second apart. Rounds 3 to 52 make fifty files from 09:00:01 on, so exactly the three
      // oldest have to go.
      if (count > 1) clock.pass(1000)
    }
    const kept = await names('backups/deleted')
    expect([kept.length, kept[0]]).toEqual([50, `2026-03-01_090001-${first}.json`])
    expect(await files.readBook(first)).toEqual({ status: 'missing' })
  })

  test('a planner that another device has taken from the list before keeps its name as well', async () => {
    await files.writeLibrary(library)
    await files.writeBook(first, planner('하나'))
    // When the planner is deleted, the current list no longer knows it, so its name has to come
    // from what was known earlier.
    await files.writeLibrary('{"books":[],"sampleSeeded":true}')
    await files.deleteBook(first)
    expect((await files.backups.list())[0]).toMatchObject({ day: 'deleted', books: [{ id: first, name: '내 플래너' }] })
  })

  test('a deleted planner leads the list of backups, with its last words, its name and its period', async () => {
    await put('library.json', library)
    await files.writeBook(first, planner('아침'))
    nextDay()
    await files.writeBook(first, planner('저녁'))
    await files.deleteBook(first)
    await put('library.json', '{"books":[],"sampleSeeded":true}')
    const [deleted, ...others] = await files.backups.list()
    const time = '2026-03-02_090000'
    expect(deleted).toMatchObject({
      day: 'deleted',
      books: [{ id: first, name: '내 플래너', deleted: time, entry: { start: '2026-01-01T00:00:00Z' } }],
    })
    expect(others.map(({ day }) => day)).toEqual(['2026-03-02', '2026-03-01'])
    // The daily backup of 2 March was made before that day's write, so only the deleted file has
    // these last words.
    expect(await files.backups.readBook(`deleted/${time}`, first)).toBe(planner('저녁'))
    expect(await files.backups.readBook(`deleted/${time}`, second)).toBe(null)
  })

  // The functions look up `files` when they are called and so work on whatever `start` made last.
  // The shared settings are read within the change, because a write needs the revision it builds
  // on.
  const changes: [path: string, old: string, change: () => Promise<unknown>][] = [
    ['library.json', library, () => files.writeLibrary(library.replace('내', '네'))],
    [`books/${first}.json`, planner('하나'), () => files.writeBook(first, planner('둘'))],
    ['shared-settings.json', '{"a":1}', async () => files.writeShared('{"a":2}', (await files.readShared()).revision)],
  ]

  test('on a full disk everything stays as it was, the reason is said, and nothing is left over', async () => {
    for (const [path, old] of changes) await put(path, old)
    await files.backups.backupNow()
    const full = () => Promise.reject(Object.assign(new Error('ENOSPC: no space left on device'), { code: 'ENOSPC' }))
    start({ writeAtomic: full, copyFile: full })
    // On a new day a change also wants a backup first, so both the copy and the write meet the
    // full disk.
    nextDay()
    for (const change of [...changes.map(([, , each]) => each), () => files.backups.backupNow()])
      await expect(change()).rejects.toThrow('디스크에 남은 공간이 없어요 (ENOSPC)')
    for (const [path, old] of changes) expect(await text(path)).toBe(old)
    // No half-made backup of the second day may remain.
    expect(await names('backups')).toEqual(['2026-03-01'])
  })

  for (const [path, old, change] of changes) {
    // For the settings this is 7 / 2 = 3.5, which slice cuts to 3, leaving an open string. None of
    // the three halves is valid JSON.
    const half = old.slice(0, old.length / 2)
    const stays = async () => {
      await expect(change()).rejects.toThrow('refusing to overwrite unreadable file')
      expect(await text(path)).toBe(half)
    }
    test(`${path} is left alone when it is cut in half at the start`, async () => {
      await put(path, half)
      await stays()
    })
    // The settings are read before each change, which builds on what they hold; the others are whole in the planner window.
    const isReadFirst = path.startsWith('shared')
    test(`${path} is ${isReadFirst ? 'left alone' : 'whole again with the next change'} when it is cut in half while the program runs`, async () => {
      await put(path, old)
      await Promise.all([files.readLibrary(), files.readBook(first), files.readShared()])
      await put(path, half)
      if (isReadFirst) return stays()
      await change()
      expect(await text(path)).not.toBe(half)
      // The damaged text is not lost when it is replaced: it goes into the backup of that day.
      expect(await text(`backups/2026-03-01/${path}`)).toBe(half)
    })
  }

  test('two windows that change the shared settings at once lose nothing', async () => {
    const { revision } = await files.readShared()
    const next = await files.writeShared('{"a":1}', revision)
    // Built on a revision that is no longer current, this write is refused with null and changes
    // nothing. The window has to read again and add its change to what it finds, as the last line
    // does.
    expect(await files.writeShared('{"b":1}', revision)).toBe(null)
    expect(await files.readShared()).toEqual({ status: 'ok', text: '{"a":1}', revision: next })
    expect(await files.writeShared('{"a":1,"b":1}', next!)).not.toBe(null)
  })

  test('a file that cannot be opened is left alone until it can be read again', async () => {
    await files.writeBook(first, planner('하나'))
    start()
    const path = join(root, 'books', `${first}.json`)
    await rm(path)
    // A folder in the file's place makes reading fail without the file being missing. There are no
    // bytes to copy, so no copy is named, but the planner must still count as unreadable and not
    // as new.
    await mkdir(path)
    expect(await files.readBook(first)).toMatchObject({ status: 'unreadable', quarantined: null })
    await expect(files.writeBook(first, planner('둘'))).rejects.toThrow('refusing to overwrite')
    await rm(path, { recursive: true })
    await put(`books/${first}.json`, planner('하나'))
    expect(await files.readBook(first)).toMatchObject({ status: 'ok' })
    await files.writeBook(first, planner('둘'))
    expect(await text(`books/${first}.json`)).toBe(planner('둘'))
  })

  test('what another computer wrote into the folder meanwhile can be brought back from a backup', async () => {
    const path = `books/${first}.json`
    await files.writeBook(first, planner('여기'))
    await files.writeBook(first, planner('여기서 더'))
    await put(path, planner('다른 컴퓨터에서'))
    await files.writeBook(first, planner('여기서 더 더'))
    // One more write on the same day, which must not push the foreign text out of the backup.
    await files.writeBook(first, planner('여기서 끝'))
    const [kept, ...others] = await files.backups.list()
    expect(others).toEqual([])
    expect(await files.backups.readBook(kept!.day, first)).toBe(planner('다른 컴퓨터에서'))
    expect(await text(path)).toBe(planner('여기서 끝'))
  })
})

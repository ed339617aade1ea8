/*
 * Puts planner and list texts into a folder in memory, loads a store from it, and checks what a
 * person would then see: which planner is open, what the list holds and which notices stand. The
 * helper `load` does this for most tests and hands back the folder, the store and the state as it
 * was right after loading. Tests that go on to edit use the store again, then look into the folder
 * to see what was written and what was left alone.
 */
import { expect, test } from 'vitest'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, emptyPlannerData } from '../../core/records/planner.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import { createPlannerStore } from '../planner-store.ts'
import { bookEntry, bookId, Folder, handClock, loadedStore, plannerWith } from '../testing.ts'

/**
 * The day matters: where a list has to be rebuilt, the tests below expect its order and the
 * planner that opens to go with the days written here.
 */
const written = (day: string) =>
  bookToText(plannerWith(day, (data) => void (data.days[day] = { ...emptyDayWith('글'), dayOff: true })))

function emptyDayWith(comment: string) {
  return {
    tasks: [],
    slots: Array<number>(144).fill(-1),
    comment,
    memoTags: ['', '', ''],
    memos: ['', '', ''],
    notes: [],
    ddays: [],
    dayOff: false,
  }
}

/**
 * `files` maps file names to their texts, and `broken` names those that cannot be read, with or
 * without a text. `options` goes to `store.load` as it is: what was read ahead, the entries of a
 * backup, or being in a sync group.
 */
async function load(files: Record<string, string>, broken: readonly string[] = [], options = {}) {
  const folder = new Folder()
  for (const [name, text] of Object.entries(files)) folder.files.set(name, text)
  for (const name of broken) folder.broken.add(name)
  const store = createPlannerStore(handClock().surroundings)
  await store.load(folder, options)
  return { folder, store, state: store.getState() }
}

/**
 * Without an `activeID` the spread adds nothing, so the key is absent rather than present with an
 * undefined value.
 */
const library = (activeID: string | undefined, ...entries: ReturnType<typeof bookEntry>[]) =>
  libraryToText({ books: entries, sampleSeeded: true, ...(activeID && { activeID }) })

// The list names planner 9, which it does not hold. Planner 1 comes first but is a sample, so
// planner 2 opens. The file of planner 1 is not in the folder either, and still no notice tells of
// it.
test('a library that names no planner of its own opens the first that is no sample', async () => {
  const { state } = await load({
    library: library(bookId(9), bookEntry(1, { isSample: true }), bookEntry(2)),
    [bookId(2)]: bookToText(plannerWith('둘')),
  })
  expect(state).toMatchObject({ status: 'ready', dataOf: bookId(2), dirty: false, notices: [] })
})

test('when no planner can be read, a new one opens, everything is reported once and no file is touched', async () => {
  const { folder, store, state } = await load(
    { library: library(bookId(1), bookEntry(1), bookEntry(2, { name: '새 플래너' }), bookEntry(3)) },
    [bookId(1), bookId(2), bookId(3)],
  )
  // Planner 2 has the name 새 플래너 already, and counts although its file cannot be read. So the new
  // one gets a number.
  expect(state.activeBook()).toMatchObject({ name: '새 플래너 2', cover: 1 })
  expect(Object.keys(state.unreadableBooks)).toHaveLength(3)
  expect(state.notices).toHaveLength(1)
  expect(state.notices[0]).toMatchObject({ title: '플래너 파일 3개를 열지 못했어요', action: 'showBackups' })
  expect(state.notices[0]!.message).toContain('새 플래너 ‘새 플래너 2’를 만들어 펼쳤어요')
  await store.activate(bookId(1))
  await store.saveNow()
  // Writes of the list and of the new planner are allowed. The pattern picks names that end in 1,
  // 2 or 3, and ids with 900 in them are passed over.
  expect(folder.log.filter((line) => /^write .*[123]$/.test(line) && !line.includes('900'))).toEqual([])
})

test('what has been read ahead is shown, unless it is damaged: then the file is asked', async () => {
  const files = { library: library(bookId(1), bookEntry(1)), [bookId(1)]: bookToText(plannerWith('글')) }
  const open = async (content: unknown) => {
    const { folder, state } = await load(files, [], { readAhead: async () => content })
    // The motto tells which source won, 앞서 or 글, and the log tells whether the file was asked at
    // all.
    return [state.data.prefs.mottoText, folder.log.includes(`read ${bookId(1)}`)]
  }
  expect(await open(JSON.parse(bookToText(plannerWith('앞서'))))).toEqual(['앞서', false])
  for (const content of [undefined, null, { days: 3 }]) expect(await open(content)).toEqual(['글', true])
})

test('an unreadable list is put together from the planner files for this run and never written', async () => {
  // Valid JSON, but `books` is no array, so the list counts as unreadable rather than lost. That
  // difference decides whether it may be written.
  const files = { library: '{"books": 3}', [bookId(4)]: written('2026-02-10'), [bookId(5)]: written('2026-01-05') }
  const { folder, store, state } = await load(files)
  // Planner 5 comes first although its id is higher, for it holds the earlier day. Planner 4, with
  // the later day, is the one that opens.
  expect(state.library).toMatchObject({
    activeID: bookId(4),
    books: [
      { id: bookId(5), name: '되찾은 플래너 1', cover: 0 },
      { id: bookId(4), name: '되찾은 플래너 2', cover: 1 },
    ],
  })
  const travel = bookEntry(5, { name: '여행', cover: 7 })
  // A second folder and a second store. The edits further down go to the first ones, which had no
  // backup.
  const backedUp = await load(files, [], { backupEntries: async () => new Map([[travel.id, travel]]) })
  expect(backedUp.state.library.books).toContainEqual(travel)
  expect(backedUp.state.notices).toMatchObject([
    { title: '플래너 목록 파일을 열지 못했어요', action: { goOnWithout: 'library' } },
  ])
  store.updateBook(bookId(4), (book) => void (book.name = '봄'))
  store.setComment('2026-03-01', '비')
  // True although the list was held back: while `libraryUnreadable` is set, a save clears the mark
  // of the list without writing it, and the planner is written as usual.
  expect(await store.saveNow()).toBe(true)
  expect(folder.files.get('library')).toBe(files.library)
  expect(folder.planner(4)!.days['2026-03-01']!.comment).toBe('비')
  // From here on the rebuilt list may replace the unreadable file, and the name given before is in
  // it.
  expect(await store.keepRebuiltList()).toBe(true)
  expect(folder.files.get('library')).toContain('"봄"')
})

test('a damaged planner stays on a list that is put together again, and each of them has its notice', async () => {
  const travel = bookEntry(5, { name: '여행' })
  const files = { library: '{"books": 3}', [bookId(4)]: written('2026-02-10'), [bookId(5)]: '{' }
  const backupEntries = async () => new Map([[travel.id, travel]])
  const { state } = await load(files, [], { backupEntries })
  expect(state.library).toMatchObject({ activeID: bookId(4), books: [{ id: bookId(4) }, travel] })
  // Now no planner can be read. The damaged one is still called by its name from the backup, and
  // its notice stands before that of the list.
  const alone = await load({ library: files.library, [bookId(5)]: '{' }, [], { backupEntries })
  expect(alone.state.notices).toMatchObject([
    { title: '‘여행’을 열지 못했어요', action: 'showBackups' },
    { title: '플래너 목록 파일을 열지 못했어요', action: { goOnWithout: 'library' } },
  ])
})

test('with a lost list, a damaged planner that no backup knows is named and stays on it', async () => {
  const files = { library: '{"books": 3}', [bookId(4)]: written('2026-02-10'), [bookId(5)]: '{', [bookId(6)]: '{' }
  const { folder, store, state } = await load(files)
  // A single planner found again has no number in its name; the two found in an earlier test were
  // numbered 1 and 2.
  expect(state.library).toMatchObject({ activeID: bookId(4), books: [{ name: '되찾은 플래너' }, {}, {}] })
  expect(Object.keys(state.unreadableBooks)).toEqual([bookId(5), bookId(6)])
  // With two planners damaged, the notice about the list must not claim that all of them are still
  // there.
  expect(state.notices.map(({ message }) => message)).toEqual([
    expect.stringContaining('열지 못한 플래너: 상한 플래너 1, 상한 플래너 2.'),
    expect.not.stringContaining('모두 그대로 있어요'),
  ])
  await store.keepRebuiltList()
  expect(folder.files.get('library')).toContain(bookId(5))
})

test('where the list is lost without a backup, the sample planner is known again and does not open before an own one', async () => {
  const { book, data } = buildSamplePlanner(new Date(2026, 1, 20), bookId(5), new Date(2026, 1, 20))
  // Just the data of the sample goes into the folder, not its entry. Name, cover, end and the
  // sample mark must therefore be found from the data.
  const { state } = await load({ [bookId(4)]: written('2026-02-10'), [bookId(5)]: bookToText(data) })
  const { name, cover, end, isSample } = book
  expect(state.library).toMatchObject({
    activeID: bookId(4),
    books: [
      { id: bookId(5), name, cover, end, isSample },
      { id: bookId(4), name: '되찾은 플래너' },
    ],
  })
})

test('a lost list is rebuilt as the newest backup has it, and written', async () => {
  const sample = bookEntry(5, { isSample: true })
  const travel = bookEntry(4, { name: '여행', cover: 7 })
  const backupEntries = async () => new Map([sample, travel].map((entry) => [entry.id, entry]))
  const files = { [bookId(4)]: written('2026-02-10'), [bookId(5)]: written('2026-02-20') }
  const { folder, store, state } = await load(files, [], { backupEntries })
  // The sample holds the later day, 20 February against 10 February, and still planner 4 opens.
  // The order of the list is left open here.
  expect(state.library).toMatchObject({ activeID: bookId(4), books: expect.arrayContaining([sample, travel]) })
  // There is no list file that a write could destroy, so the rebuilt list is saved without being
  // asked for.
  await store.saveNow()
  expect(folder.files.get('library')).toContain('여행')
  // Other devices bring the list back, with the right names.
  const grouped = await load(files, [], { inSyncGroup: true })
  // Both planner files are in the folder, yet the list stays empty instead of being filled with
  // made-up names.
  expect(grouped.state).toMatchObject({ libraryCreated: true, library: { books: [] } })
})

test('a planner whose file is missing opens empty, and what is written into it survives when its file comes back', async () => {
  const { store, state } = await load({ library: library(bookId(1), bookEntry(1)) })
  expect(state.missingFiles).toEqual({ [bookId(1)]: true })
  expect(state.notices).toMatchObject([{ title: '‘플래너 1’의 파일을 찾지 못했어요', action: 'showBackups' }])
  store.setComment('2026-03-01', '새 글')
  const restored = plannerWith('옛 다짐', (data) => void (data.days['2026-02-01'] = emptyDayWith('옛 글')))
  // Stands for the file coming back. The day written meanwhile is kept beside the old one, and the
  // motto, which nobody touched, comes from the file.
  await store.syncApplyOpenBook(() => restored)
  const { data } = store.getState()
  expect([data.days['2026-03-01']!.comment, data.days['2026-02-01']!.comment, data.prefs.mottoText]).toEqual([
    '새 글',
    '옛 글',
    '옛 다짐',
  ])
})

test('loading again saves first and keeps the planner in view until the new one is there', async () => {
  const { folder, store } = await loadedStore([plannerWith('하나')])
  store.setComment('2026-03-01', '비')
  // The comment is still unsaved here. If loading read the folder before saving, it would come
  // back without 비.
  await store.load(folder)
  expect(store.getState()).toMatchObject({ dirty: false, canUndo: false })
  expect(store.getState().day('2026-03-01').comment).toBe('비')
})

test('a planner in memory is edited and undone, and nothing is written', async () => {
  const { folder, clock, store } = await loadedStore([plannerWith('하나')])
  store.setComment('2026-03-01', '비')
  store.useMemoryBook(bookEntry(5), emptyPlannerData())
  store.setComment('2026-03-01', '바람')
  // Far longer than the 600 ms pause, so a save planned for the planner in memory would have run
  // by now.
  await clock.pass(5000)
  expect(store.undo()).toBe(true)
  expect(folder.planner(1)!.days['2026-03-01']!.comment).toBe('비')
  expect(folder.planner(5)).toBeNull()
  expect(await store.saveNow()).toBe(true)
})

/*
 * Edits a store over a folder in memory and checks when, in what order and under which name the
 * edits reach the files. Time moves only when a test passes it on the hand clock, or stands still,
 * so the pauses before saving, keeping edits and trying again can be measured to the millisecond.
 * A closed folder holds writes on their way until it is opened, and a name marked as broken makes
 * its file fail. Between the two, tests place an edit, an opening or a deletion in the middle of a
 * save, then read the folder and the state.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { editDayRecord } from '../../core/edits/day.ts'
import { undoLabel } from '../history/labels.ts'
import { bookEntry, bookId, loadedStore, plannerWith, settle } from '../testing.ts'

/**
 * Made anew for each test, as planners 1, 2 and 3. Planner 1 is the one that opens.
 */
const three = () => [plannerWith('하나'), plannerWith('둘'), plannerWith('셋')]
type Loaded = Awaited<ReturnType<typeof loadedStore>>
/**
 * Edits the open planner as a step that undo can take back, and leaves saving to the store.
 */
const write = ({ store }: Pick<Loaded, 'store'>, motto: string) =>
  store.stepEdit(undoLabel('motto'), (data) => void (data.prefs.mottoText = motto))

test('five letters within the pause are saved once, the planner before the library', async () => {
  const { folder, clock, store } = await loadedStore(three())
  for (const letter of ['a', 'ab', 'abc', 'abcd', 'abcde']) {
    write({ store }, letter)
    await clock.pass(300)
  }
  expect(folder.log).toEqual([])
  // The last letter came at 1200 ms and the loop ended at 1500 ms. These 300 ms complete the pause
  // of 600 ms, which began anew with each letter.
  await clock.pass(300)
  expect(folder.log).toEqual([`write ${bookId(1)}`, 'write library'])
  expect(folder.planner(1)!.prefs.mottoText).toBe('abcde')
  expect(store.getState().dirty).toBe(false)
})

test('who writes without a pause is saved every few seconds all the same', async () => {
  const { folder, clock, store } = await loadedStore(three())
  const saved = new Set<string | undefined>()
  for (let letters = 1; letters <= 20; letters++) {
    write({ store }, 'a'.repeat(letters))
    await clock.pass(500)
    saved.add(folder.planner(1)!.prefs.mottoText)
  }
  // Letters 500 ms apart never leave the pause of 600 ms. The file is written all the same after
  // the fourth letter, at 2000 ms, after the eighth at 4000 ms, and so on.
  expect([...saved]).toEqual(['하나', ...[4, 8, 12, 16, 20].map((letters) => 'a'.repeat(letters))])
  await clock.pass(100)
  expect(folder.planner(1)!.prefs.mottoText).toBe('a'.repeat(20))
})

test('who ends the program in the middle of a word finds all but its last letters beside the file', async () => {
  const { folder, clock, store } = await loadedStore(three())
  for (const motto of ['비', '비가', '비가 오']) {
    write({ store }, motto)
    await clock.pass(100)
    // After 100 ms the edits are kept, while the planner itself still waits for its 600 ms.
    // Keeping them does not show in the log.
    expect([JSON.parse(folder.edits).prefs.mottoText, folder.log]).toEqual([motto, []])
  }
})

test('what is written while a large planner is on its way to the disk is kept beside it meanwhile', async () => {
  const { folder, clock, store } = await loadedStore(three())
  // The write of the planner begins but does not land, so its file goes on saying 하나 throughout.
  folder.close()
  for (const motto of ['비', '눈']) {
    write({ store }, motto)
    await clock.pass(600)
    expect([JSON.parse(folder.edits).prefs.mottoText, folder.planner(1)!.prefs.mottoText]).toEqual([motto, '하나'])
  }
  // The file on its way holds what is taken back here.
  for (let step = 0; step < 2; step++) store.undo()
  await clock.pass(600)
  // Compared with the file alone, nothing has changed: both say 하나. But the text on its way says 비
  // and would win once it lands, so the edits must name 하나 as well.
  expect(JSON.parse(folder.edits).prefs.mottoText).toBe('하나')
})

test('a save answers when everything is on the disk, also what was written while it ran', async () => {
  const { folder, store } = await loadedStore(three())
  write({ store }, '처음')
  folder.close()
  // Both calls wait for the same running write instead of starting two.
  const saves = [store.saveNow(), store.saveNow()]
  await settle()
  // The text on its way was made before this edit. `saveNow` goes round again until nothing is
  // unsaved, so both answers wait for a second write.
  write({ store }, '나중')
  folder.open()
  expect(await Promise.all(saves)).toEqual([true, true])
  expect(folder.planner(1)!.prefs.mottoText).toBe('나중')
})

test('what could not be saved stays unsaved, is told once, and is saved by itself once that is possible', async () => {
  const { folder, clock, store } = await loadedStore(three())
  const told = () => store.getState().notices
  folder.broken.add(bookId(1))
  write({ store }, '하나')
  write({ store }, '비')
  expect(await store.saveNow()).toBe(false)
  const [notice] = told()
  store.addToNotice(notice!.id, '닫으면 사라져요')
  const other = store.pushNotice({ level: 'info', message: '다른 말' })
  // Time for a retry every 5 seconds. They fail with a message that is known already, so they
  // neither add a notice nor move the one that stands.
  await clock.pass(60_000)
  expect(told()).toMatchObject([{ id: notice!.id }, { id: other }])
  // Closing and typing tell of the same notice, where it is seen.
  expect(await store.saveNow()).toBe(false)
  // A save that was asked for moves the standing notice to the end. It keeps its id and the words
  // added to it.
  expect(told()).toMatchObject([{ id: other }, { id: notice!.id, message: expect.stringContaining('닫으면') }])
  store.dismissNotice(notice!.id)
  await clock.pass(60_000)
  // The message is remembered after its notice was put away, so the retries stay silent. The edit
  // is still unsaved.
  expect(store.getState()).toMatchObject({ dirty: true, notices: [{ id: other }] })
  expect(await store.saveNow()).toBe(false)
  // This save was asked for and no notice of it stands any more, so a new one is shown.
  expect(told()).toMatchObject([{ id: other }, { level: 'error' }])
  folder.broken.clear()
  // One retry is enough. Its success takes away the notice about saving and leaves the other one.
  await clock.pass(5000)
  expect(folder.planner(1)!.prefs.mottoText).toBe('비')
  expect(store.getState()).toMatchObject({ dirty: false, notices: [{ id: other }] })
  folder.log.length = 0
  await clock.pass(60_000)
  // Success also ends the retries; a minute later nothing more has been written.
  expect(folder.log).toEqual([])
})

test('a hook that never ends holds a save up for a second', async () => {
  const { folder, clock, store } = await loadedStore(three())
  store.setBeforeSave(() => new Promise(() => {}))
  write({ store }, '비')
  // The pause of 600 ms comes first, then the wait for the hook, which ends after 1000 ms. At 1599
  // ms nothing may be written, at 1600 ms the save goes on.
  await clock.pass(600 + 999)
  expect(folder.log).toEqual([])
  await clock.pass(1)
  expect(folder.planner(1)!.prefs.mottoText).toBe('비')
})

test('a window that closes hands over what is unsaved, even while its text is being made', async () => {
  const { folder, store } = await loadedStore(three())
  write({ store }, '비')
  store.saveWithoutWaiting()
  // Looked at without any waiting: both writes must have begun before the call returns. An
  // ordinary save sends the list only after the planner has landed.
  expect(folder.log).toEqual([`write ${bookId(1)}`, 'write library'])
  await settle()
  write({ store }, '바람')
  void store.saveNow()
  // `saveNow` has got no further than its first wait, so the edit still counts as unsaved and is
  // handed over whole.
  store.saveWithoutWaiting()
  await settle()
  expect(folder.planner(1)!.prefs.mottoText).toBe('바람')
})

test('what is written while another planner opens is saved where it belongs', async () => {
  const { folder, store } = await loadedStore(three())
  write({ store }, '비')
  folder.close()
  const opened = store.activate(bookId(2))
  await settle()
  // Planner 1 is still the open one, because opening another waits until everything is saved. This
  // edit therefore belongs to planner 1 and needs a save of its own before planner 2 may open.
  write({ store }, '바람')
  folder.open()
  await opened
  expect(store.getState()).toMatchObject({ dataOf: bookId(2), canUndo: false, library: { activeID: bookId(2) } })
  expect(folder.planner(1)!.prefs.mottoText).toBe('바람')
  expect(folder.planner(2)!.prefs.mottoText).toBe('둘')
})

test('a planner that cannot be saved stays open', async () => {
  const { folder, store } = await loadedStore(three())
  write({ store }, '비')
  folder.broken.add(bookId(1))
  await store.activate(bookId(2))
  expect(store.getState()).toMatchObject({ dataOf: bookId(1), dirty: true })
  // Creating a planner would open it too, so it needs the same save first. When that fails, the
  // shelf keeps its three planners.
  await expect(store.createBook({ name: '새것', start: new Date(2026, 0, 1) })).rejects.toThrow()
  expect(store.getState()).toMatchObject({ dataOf: bookId(1), library: { books: { length: 3 } } })
  folder.broken.clear()
  await store.activate(bookId(2))
  expect(folder.planner(1)!.prefs.mottoText).toBe('비')
})

test('deleting the open planner while it is written to leaves neither its file nor an empty planner behind', async () => {
  const { folder, clock, store } = await loadedStore(three())
  write({ store }, '비')
  folder.close()
  // The id in small letters must find the same planner.
  const deleted = store.deleteBook(bookId(1).toLowerCase())
  await settle()
  // Comes while the deletion waits behind the write. Saving this edit afterwards would bring the
  // deleted file back.
  write({ store }, '바람')
  folder.open()
  expect(await deleted).toBe(true)
  // Long enough for the pause as well as a retry, so a late write would show.
  await clock.pass(5000)
  expect(store.getState()).toMatchObject({ dataOf: bookId(2), library: { activeID: bookId(2), books: { length: 2 } } })
  expect([folder.planner(1), folder.planner(2)!.prefs.mottoText, folder.planner(3)!.prefs.mottoText]).toEqual([
    null,
    '둘',
    '셋',
  ])
})

test('a planner that could not be deleted stays, with what was written in the meantime', async () => {
  const { folder, clock, store } = await loadedStore(three())
  folder.broken.add(bookId(1))
  const deleted = store.deleteBook(bookId(1))
  // Saving is held back while the planner is being deleted. Once the deletion has failed, a new
  // save is planned, or this edit would stay in memory.
  write({ store }, '비')
  expect(await deleted).toBe(false)
  folder.broken.clear()
  // The pause counts from the failed deletion, so 600 ms later the edit is in the file.
  await clock.pass(600)
  expect(store.getState()).toMatchObject({
    dataOf: bookId(1),
    library: { books: { length: 3 } },
    notices: [{ level: 'error' }],
  })
  expect(folder.planner(1)!.prefs.mottoText).toBe('비')
})

test('a damaged planner can leave the shelf, whether it was read before or not, and its file stays', async () => {
  const { folder, store } = await loadedStore(three())
  const damaged = '{"days":{'
  for (const [n, peek] of [
    [2, true],
    [3, false],
  ] as const) {
    // Damaged after loading, so the store does not know of it yet. Peeking at planner 2 makes it
    // known; planner 3 is met for the first time by the deletion.
    folder.files.set(bookId(n), damaged)
    folder.locked.add(bookId(n))
    if (peek) expect(await store.peekBook(bookId(n))).toBe(null)
    expect(Object.hasOwn(store.getState().unreadableBooks, bookId(n))).toBe(peek)
    expect(await store.deleteBook(bookId(n))).toBe(true)
    expect(folder.files.get(bookId(n))).toBe(damaged)
  }
  expect(store.getState()).toMatchObject({ dataOf: bookId(1), library: { books: { length: 1 } }, notices: [] })
})

test('a new planner stands before the samples, ends no earlier than it starts and takes pens from the first own planner', async () => {
  const pens = [{ id: 3, name: '나의 펜', hex: 'ABCDEF', counts: true }]
  const { folder, store } = await loadedStore(
    [plannerWith('예시'), plannerWith('내 것', (data) => void (data.prefs.categories = pens))],
    [bookEntry(1, { isSample: true }), bookEntry(2)],
  )
  // Months count from 0: this starts on 1 June and ends on 1 May. The end is moved to the start.
  const id = await store.createBook({ name: '여름', start: new Date(2026, 5, 1, 13), end: new Date(2026, 4, 1) })
  const { library, data, dataOf } = store.getState()
  expect(dataOf).toBe(id)
  expect(library.books.map((book) => book.name)).toEqual(['여름', '플래너 1', '플래너 2'])
  expect(library.books[0]!.end).toBe(library.books[0]!.start)
  // The sample stands before planner 2 on the shelf but is passed over, so the pens are those of
  // planner 2.
  expect(data.prefs.categories).toEqual(pens)
  expect(folder.files.has(id)).toBe(true)
})

test('a planner with a given id never replaces one that is there', async () => {
  const { folder, store } = await loadedStore(three())
  const make = (n: number) => store.createBook({ id: bookId(n), name: '파트너', start: new Date(2026, 0, 1) })
  // Planner 2 exists and is answered with its id, unchanged. The two calls for 7 run at the same
  // time and make one planner, so three become four.
  expect(await Promise.all([make(2), make(7), make(7)])).toEqual([bookId(2), bookId(7), bookId(7)])
  expect(store.getState().library.books).toHaveLength(4)
  expect(folder.planner(2)!.prefs.mottoText).toBe('둘')
  // A file that no entry in the list names. Creating a planner with its id must take over what it
  // holds, here the motto 셋, instead of starting empty.
  folder.files.set(bookId(8), folder.files.get(bookId(3))!)
  await make(8)
  expect(store.getState().data.prefs.mottoText).toBe('셋')
})

test('another planner is edited in its file, the open one in place without an undo step', async () => {
  const { folder, clock, store } = await loadedStore(three())
  const motto = (text: string) => (data: { prefs: { mottoText?: string } }) => void (data.prefs.mottoText = text)
  write({ store }, '비')
  await store.editBook(bookId(2), motto('두울'))
  await store.editBook(bookId(1).toLowerCase(), (data) => void (data.prefs.defaultTheme = 4))
  expect(folder.planner(2)!.prefs.mottoText).toBe('두울')
  // The label still names the motto: the edit through `editBook` added no step of its own.
  expect(store.getState()).toMatchObject({ undoLabel: '다짐', data: { prefs: { mottoText: '비', defaultTheme: 4 } } })
  store.undo()
  // Undo takes back the motto alone. The theme was set after that step and has to survive it.
  expect(store.getState().data.prefs).toMatchObject({ mottoText: '하나', defaultTheme: 4 })
  // The file does say 셋. With a needle that its text does not hold, the answer is still a planner,
  // but one without the motto.
  expect((await store.peekBook(bookId(3), { needle: '없는 말' }))!.prefs.mottoText).toBeUndefined()
  folder.broken.add(bookId(3))
  expect(await store.editBook(bookId(3), motto('x'))).toBeNull()
  await clock.pass(600)
  expect(folder.planner(1)!.prefs.defaultTheme).toBe(4)
})

test('what was just written in another planner is known without its file, but never when that may hold something else', async () => {
  const { folder, clock, store } = await loadedStore(three())
  const edit = (text: string) => store.editBook(bookId(2), (data) => void (data.prefs.mottoText = text))
  const peek = async () => {
    const known = folder.log.length
    const motto = (await store.peekBook(bookId(2)))?.prefs.mottoText
    // A longer log means that the file was asked.
    return [motto, folder.log.length > known ? 'read' : 'known']
  }
  await edit('두울')
  expect(await peek()).toEqual(['두울', 'known'])
  // What was written is trusted for a while only; after 10 seconds the file is read again.
  await clock.pass(10_000)
  expect(await peek()).toEqual(['두울', 'read'])

  await edit('셋')
  await store.activate(bookId(2))
  write({ store }, '펼쳐서')
  await store.activate(bookId(1))
  // Planner 2 was written as the open planner since that edit. The remembered 셋 would be wrong, so
  // the file has to answer.
  expect(await peek()).toEqual(['펼쳐서', 'read'])

  await edit('지우기 전')
  await store.deleteBook(bookId(2))
  expect(store.lastWritten(bookId(2))).toBeNull()
})

test('a planner that is written, opened or deleted while its long text is read is not answered as it was before', async () => {
  const long = plannerWith('둘', (data) => {
    for (let n = 0; n < 400; n++)
      editDayRecord(data, addDaysToKey('2026-03-01', n), (record) => void (record.comment = '비'))
  })
  // Each day takes longer than the window may stand still.
  let time = 0
  // The time moves on by 10 ms whenever it is asked, so that reading the long planner pauses and
  // leaves room for the changes below.
  vi.spyOn(performance, 'now').mockImplementation(() => (time += 10))
  onTestFinished(() => void vi.restoreAllMocks())
  const { store } = await loadedStore([plannerWith('하나'), long, plannerWith('셋')])
  const peekDuring = async (change: () => Promise<unknown>) => {
    // Not awaited yet: the change runs to its end while the reading is under way, and then the
    // answer is looked at.
    const peeked = store.peekBook(bookId(2))
    await change()
    return (await peeked)?.prefs.mottoText
  }
  const edit = (n: number, text: string) => store.editBook(bookId(n), (data) => void (data.prefs.mottoText = text))
  // Planner 3 is written after planner 2, so the answer must be right even when planner 2 was not
  // the last one written.
  expect(await peekDuring(() => edit(2, '두울').then(() => edit(3, '세엣')))).toBe('두울')
  expect(
    await peekDuring(async () => {
      await store.activate(bookId(2))
      // Not saved yet when the answer is due, so it has to come from the open planner and not from
      // its file.
      write({ store }, '펼쳐서')
    }),
  ).toBe('펼쳐서')
  await store.activate(bookId(1))
  expect(await peekDuring(() => store.deleteBook(bookId(2)))).toBeUndefined()
})

test('an edit of another planner and its opening do not wait for each other for ever', async () => {
  const { folder, store } = await loadedStore(three())
  const edits = [1, 2, 3, 2, 1].map((n) => store.editBook(bookId(n), (data) => void (data.prefs.defaultTheme += 1)))
  // All of these start together. If an edit and an opening waited for each other, this line would
  // never be passed.
  await Promise.all([store.activate(bookId(2)), ...edits, store.activate(bookId(3)), store.deleteBook(bookId(1))])
  await store.saveNow()
  // Two of the five edits are for planner 2. Had both read it before either was written, one would
  // be lost and the theme would be 1.
  expect(folder.planner(2)!.prefs.defaultTheme).toBe(2)
})

test('values that no file could hold are refused where they arrive', async () => {
  const { folder, store } = await loadedStore(three())
  store.setDefaultTheme(2.5)
  store.setTheme('2026-03-01', Infinity)
  store.addNote('2026-03-01', [0.5, 3])
  // Three slots, where the day record has 144.
  store.setSlots('2026-03-01', [1, 2, 3])
  store.updateBook(bookId(1), (book) => Object.assign(book, { cover: 99, start: 'never', end: 'never' }))
  await store.saveNow()
  // Loading again puts the written files before the reader. One refused value in them could make
  // the planner or the list unreadable.
  await store.load(folder)
  expect(store.getState()).toMatchObject({
    notices: [],
    libraryUnreadable: false,
    dataOf: bookId(1),
    data: { days: {} },
  })
  expect(store.getState().activeBook()).toMatchObject({ cover: 0 })
})

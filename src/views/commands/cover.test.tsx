/*
 * Runs the cover commands against a planner store loaded from a test folder, and checks the small
 * books drawn on the page, the requests they make and what reaches the files. `shelfOf` fills the
 * folder, loads it and puts a recorder in front of the real command runner; `showShelf` then draws
 * a miniature for each book of the library. Pictures arrive some time after a change, so the tests
 * poll the page for them. Each test takes its own range of book numbers, because kept pictures and
 * late requests go by the book's id.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { produce } from '../../core/base/produce.ts'
import { setCoverDesignIn } from '../../core/cover/design.ts'
import { coverPhotoOf, setCoverPhotoIn } from '../../core/cover/photo.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, emptyPlannerData } from '../../core/records/planner.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { followCovers } from '../../paper/cover/pictures/service.ts'
import { PlannerMiniature } from '../../paper/cover/planner-miniature.tsx'
import { sampleCover, sampleImage } from '../../paper/cover/sample-covers.ts'
import '../../paper/text/fonts.css'
import { loadHandFontOnce } from '../../paper/text/hand-font-loader.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { bookEntry, bookId, Folder } from '../../store/testing.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { runCommand } from './run.ts'

/**
 * The id is taken off so that a test can give its own: the direct edits use 'p', and a photo sent
 * with the id 'another' has to be refused.
 */
const { id: _, ...photo } = sampleImage(0)

/** Planners from number `first` on; the first is open. Answers the commands that were asked for. */
async function shelfOf(first: number, bags: readonly ExtBag[]) {
  // One book for each bag: `shelfOf(100, [{}, {}])` makes books 100 and 101, with 100 as the open
  // one.
  const books = bags.map((_bag, n) => bookEntry(first + n))
  const folder = new Folder()
  books.forEach(({ id }, n) => folder.files.set(id, bookToText({ ...emptyPlannerData(), ext: bags[n]! })))
  folder.files.set('library', libraryToText({ books, activeID: books[0]!.id, sampleSeeded: true }))
  await plannerStore.load(folder)
  // Emptied after loading, so that the log holds only what is read or written from here on.
  folder.log.length = 0
  const asked: string[] = []
  // The real commands still run; only the names are noted. A request for the whole shelf contains
  // the id of its first book, which tells it from requests of another shelf.
  setCommandRunner((name, payload) => {
    // What an earlier shelf asked for may come late.
    if (JSON.stringify(payload).includes(books[0]!.id)) asked.push(name)
    return runCommand(name, payload)
  })
  onTestFinished(followCovers())
  onTestFinished(() => setCommandRunner(null))
  return { folder, asked }
}

function showShelf(): void {
  // Subscribes to the list of books, so a changed entry is drawn again without a new call of
  // `showShelf`.
  const Shelf = () =>
    usePlannerStore(({ library }) => library.books).map((book) => (
      <PlannerMiniature key={book.id} book={book} width={76} />
    ))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<Shelf />)
  onTestFinished(() => root.unmount())
}

/**
 * Looked up anew at each call. A book with neither photo nor pattern has no such element, so an
 * index counts the covers with art and not the books.
 */
const arts = () => [...document.querySelectorAll<HTMLElement>('.bm-art')]

test('a small book shows the photo or the pattern of its cover as it is now, open or not', async () => {
  await shelfOf(100, [{}, {}])
  showShelf()
  await plannerStore.editBook(bookId(101), (draft) => setCoverPhotoIn(draft, { ...photo, id: 'p' }))
  // Book 100 has no art yet, so the photo of the closed book 101 is the first match. Once 100 gets
  // its pattern below, that one comes first.
  await expect.poll(() => arts()[0]?.getAttribute('src')).toMatch(/^data:image\/jpeg/)
  await plannerStore.editBook(bookId(100), (draft) => setCoverDesignIn(draft, { art: 'pattern', pt: 'base/grid' }))
  await expect.poll(() => arts()[0]?.style.background).toContain('gradient')
  await runCommand('cover.setColor', { id: bookId(101) })
  // Clearing the photo of 101 leaves only the pattern of 100.
  await expect.poll(() => arts().length).toBe(1)
})

test('twenty free covers take one request of each kind and one reading each, and only a changed one is painted again', async () => {
  const { ext } = sampleCover()
  // A picture painted before its handwriting has come is not kept, and would be painted again.
  await expect.poll(() => loadHandFontOnce('cute')).toBe(true)
  // A stored face that can't be parsed must not stop the cover of book 201. The end of the test
  // expects a proper picture under the same key.
  localStorage.setItem(`qm.coverFace1.${bookId(201)}.180`, '{damaged')
  const { folder, asked } = await shelfOf(200, Array<ExtBag>(20).fill(ext))
  showShelf()
  await expect.poll(() => arts().length, { timeout: 60_000 }).toBe(20)
  expect(asked).toEqual(['cover.thumbs', 'cover.faces', 'cover.looks'])
  // Book 200 is open and already in the store. The 19 closed ones are read once each, although
  // three kinds of request ask for them.
  expect(folder.log.filter((line) => line.startsWith('read'))).toHaveLength(19)

  // Watched only from here on, so the first painting of the twenty covers does not count.
  const painted = vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL')
  onTestFinished(() => painted.mockRestore())
  const before = arts()[3]!.getAttribute('src')
  // Index 3 is the fourth book, 203. Only its library entry changes, yet its picture has to differ
  // afterwards.
  plannerStore.updateBook(bookId(203), (entry) => void (entry.name = 'Renamed'))
  await expect.poll(() => arts()[3]!.getAttribute('src')).not.toBe(before)
  await runCommand('cover.faces', { ids: plannerStore.getState().library.books.map(({ id }) => id), w: 180 })
  // All twenty faces were asked for again, so a single painting means that the other 19 came from
  // what was kept.
  expect(painted).toHaveBeenCalledTimes(1)
  expect(localStorage.getItem(`qm.coverFace1.${bookId(201)}.180`)).toContain('data:image/jpeg')
})

test('another device that writes in a planner has its cover asked for only when that has changed', async () => {
  await shelfOf(400, [{}, {}, {}])
  const asked: unknown[] = []
  // Takes the place of the recorder from `shelfOf`, because here the ids of a request matter and
  // not its name.
  setCommandRunner((name, payload) => {
    if (name === 'cover.looks') asked.push((payload as { ids: string[] }).ids)
    return runCommand(name, payload)
  })
  showShelf()
  const [one, other] = [bookId(401), bookId(402)]
  await expect.poll(() => asked).toEqual([[bookId(400), one, other]])
  const data = emptyPlannerData()
  // The first writing heard of makes both planners be asked for. The second round below is
  // measured against this one.
  for (const id of [one, other]) plannerStore.noteBookWritten(id, data)
  await expect.poll(() => asked).toContainEqual([one, other])
  // The runner holds on to this very array, so it is emptied and not replaced.
  asked.length = 0
  // A new object with the same cover: being written again is no reason to ask.
  plannerStore.noteBookWritten(one, { ...data, days: {} })
  plannerStore.noteBookWritten(
    other,
    produce(data, (draft) => setCoverPhotoIn(draft, { ...photo, id: 'p' })),
  )
  await expect.poll(() => asked).toEqual([[other]])
})

test('a photo for a closed planner is checked, and one that cannot be written changes nothing', async () => {
  const { folder } = await shelfOf(300, [{}, {}])
  // The crop reaches beyond the picture on purpose, and `cover: 7` asks for a new colour in the
  // same command.
  const set = (given: object) =>
    runCommand('cover.setPhoto', { id: bookId(301), photo: given, crop: { x: 900, y: 900, s: 900 }, cover: 7 })
  const colour = () => plannerStore.getState().library.books[1]!.cover
  // Each entry spoils one member of a photo that is otherwise accepted, so each must be enough for
  // a refusal. The last one is 4 × 200,001 = 800,004 characters long.
  const misfits = [
    { mime: 'image/png' },
    { w: 1600 },
    { id: 'another' },
    { b64: '%%%%' },
    { b64: 'AAAA' },
    { b64: '/9j/'.repeat(200_001) },
  ]
  for (const misfit of misfits)
    expect(await set({ ...photo, ...misfit })).toMatchObject({ ok: false, message: expect.stringContaining('사진') })

  // Fails once only. The error that `editCover` logs for it is silenced on the next line.
  const write = vi.spyOn(folder, 'writeBook').mockRejectedValueOnce(new Error('disk full'))
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await set(photo)).toEqual({ ok: false, message: '표지를 바꾸지 못했어요.' })
  log.mockRestore()
  write.mockRestore()
  // Book 301 keeps colour 0 and has no photo: the colour may not change when the planner could not
  // be written.
  expect([colour(), coverPhotoOf(folder.planner(301)!)]).toEqual([0, null])

  expect((await set(photo)).ok).toBe(true)
  // The crop is cut to fit: `s` goes from 900 to 750, `x` from 900 to 250 and `y` from 900 to 0.
  expect([colour(), coverPhotoOf(folder.planner(301)!)?.crop]).toEqual([7, { x: 250, y: 0, s: 750 }])
})

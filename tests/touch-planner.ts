// For tests of the touch forms that are not about the first start: an empty planner that has been in use for a month.
import type { Page } from 'playwright'
import { addDays, formatDayKey, startOfDay, toIsoSeconds } from '../src/core/calendar/local-dates.ts'
import { libraryToText } from '../src/core/records/library.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import type { BookEntry, DayKey, ExtBag } from '../src/core/records/types.ts'

const id = '0F8FAD5B-D9CB-469F-A165-70867728950E'
const closedId = '7C9E6679-7425-40DE-944B-E07FC1F90AE7'

export interface Extras {
  readonly ext?: (today: DayKey) => ExtBag
  /** The name of a second planner, which stands on the shelf. */
  readonly closed?: string
}

/** Puts it, or the one given, into the browser's own database and opens it. Answers today. */
export async function givePlanner(
  page: Page,
  given?: { entry: BookEntry; text: string; withSample?: boolean },
  { ext, closed }: Extras = {},
): Promise<DayKey> {
  const today = startOfDay(new Date())
  const start = toIsoSeconds(addDays(today, -30))
  const entry = given?.entry ?? { id, name: 'My days', start, created: start, cover: 4 }
  const files = {
    'library.json': libraryToText({
      books: closed ? [entry, { ...entry, id: closedId, name: closed }] : [entry],
      activeID: entry.id,
      sampleSeeded: !given?.withSample,
    }),
    ...(closed && { [`books/${closedId}.json`]: bookToText(emptyPlannerData()) }),
    [`books/${entry.id}.json`]:
      given?.text ?? bookToText({ ...emptyPlannerData(), ext: ext?.(formatDayKey(today)) ?? {} }),
  }
  // From a page of the same origin in which the program does not run: it would save its own library over this one.
  const address = page.url()
  const blank = new URL('/blank', address).href
  await page.route(blank, (route) =>
    route.fulfill({ contentType: 'text/html', body: '<link rel="icon" href="data:,">' }),
  )
  await page.goto(blank)
  await page.evaluate(
    (texts) =>
      new Promise((stored, failed) => {
        const request = indexedDB.open('quillmoor:files', 1)
        request.onupgradeneeded = () => request.result.createObjectStore('files')
        request.onerror = () => failed(request.error)
        request.onsuccess = () => {
          const writing = request.result.transaction('files', 'readwrite')
          // A planner that no library names would be put back on the shelf, and the notice of it lies over the foot of the page.
          writing.objectStore('files').delete(IDBKeyRange.bound('books/', 'books/\uffff'))
          for (const [name, text] of Object.entries(texts))
            writing.objectStore('files').put({ text, changed: Date.now() }, name)
          writing.oncomplete = () => stored(null)
        }
      }),
    files,
  )
  await page.goto(address)
  return formatDayKey(today)
}

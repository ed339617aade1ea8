// A planner in a browser without a host: its files, and the page that is shown.
import type { Page } from 'playwright'

export const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** Nobody waits that long unless something is wrong. */
export async function until(holds: () => Promise<boolean>, mostMs = 60_000): Promise<boolean> {
  for (const end = Date.now() + mostMs; ; await pause(100)) {
    if (await holds()) return true
    if (Date.now() > end) return false
  }
}

/** What the windows share, and what forms hold that have not been taken yet. */
export const VIEW_STATE = 'view-state.json'

/** The texts of all files in a browser by their names, after what `files` holds was written. */
const filesByName = (page: Page, files: Record<string, string> = {}) =>
  page.evaluate(async (all) => {
    const database = await new Promise<IDBDatabase>((done) => {
      const request = indexedDB.open('quillmoor:files', 1)
      request.onupgradeneeded = () => request.result.createObjectStore('files')
      request.onsuccess = () => done(request.result)
    })
    const work = database.transaction('files', 'readwrite')
    const store = work.objectStore('files')
    for (const [name, text] of Object.entries(all)) store.put({ text, changed: Date.now() }, name)
    const [names, found] = [store.getAllKeys(), store.getAll()]
    await new Promise((done) => (work.oncomplete = done))
    database.close()
    return Object.fromEntries(names.result.map((name, at): [string, string] => [String(name), found.result[at].text]))
  }, files)

/** The same of its planners. */
export async function storedFiles(page: Page, files?: Record<string, string>): Promise<string[]> {
  const { [VIEW_STATE]: _, ...planners } = await filesByName(page, files)
  return Object.values(planners)
}

export const viewState = async (page: Page): Promise<string | undefined> => (await filesByName(page))[VIEW_STATE]

export const inFiles = async (page: Page, files?: Record<string, string>): Promise<string> =>
  (await storedFiles(page, files)).join()

export const shownPage = (page: Page) =>
  page.evaluate(() => {
    const shown = [...document.querySelectorAll('[data-page] [data-page-pos]:not([inert] *)')]
    return shown
      .map((each) => `${each.getAttribute('data-page-pos')} ${JSON.stringify(each.getBoundingClientRect())}`)
      .join()
  })

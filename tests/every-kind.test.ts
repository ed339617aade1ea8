// A planner that holds every kind of record goes all the ways on which something could be left behind.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { sameJson } from '../src/core/base/same.ts'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import { parseLibraryText } from '../src/core/records/library.ts'
import { parseBookText } from '../src/core/records/planner.ts'
import { folderWith } from './bench/planner-folder.ts'
import { everyKindPlanner } from './every-kind.ts'
import { makeFirstPlanner, newDataFolder } from './program.ts'
import { startSyncServer } from './sync-server/listen.ts'
import { pair, startSyncing, type SyncingProgram } from './syncing-program.ts'

/**
 * Two programs and a sync server carry one generated planner, and after each passage the stored
 * file is parsed and compared with the original. The desk exports and imports it, then a laptop
 * with an empty folder is paired and receives it. A day that is moved at the desk, and the undo of
 * that move, have to arrive in both folders. What depends on a save or a sync is polled with
 * `patience`, because the files change some time after the request.
 */
const patience = { timeout: 120_000, interval: 250 }
const read = (folder: string, ...path: string[]) => readFileSync(join(folder, ...path), 'utf8')
const stored = (folder: string, id: string) => parseBookText(read(folder, 'books', `${id}.json`))

async function exported({ ask }: SyncingProgram) {
  return (await ask('data.export')).data as { name: string; text: string }
}

test('every kind of record outlasts export and import, sync, a moved day and its undo, and a restart', async () => {
  const today = formatDayKey(new Date())
  const planner = everyKindPlanner(today)
  const [{ id }, original] = [planner.entry, parseBookText(planner.text)]
  const [server, here, there] = [await startSyncServer(), await folderWith(planner), newDataFolder()]
  const started: SyncingProgram[] = []
  onTestFinished(async () => {
    // Programs end before the server closes and their folders go; allSettled lets the rest be
    // cleared even if one of them fails to end.
    await Promise.allSettled(started.map(({ program }) => program.end()))
    await Promise.all([server.close(), here.remove(), there.remove()])
  })
  // push returns the new length, so the first program gives 1 and is read back at index 0. Being
  // in the list is what gets a program ended after a failed expectation.
  const start = async (folder: string) => started[started.push(await startSyncing(folder, server.url)) - 1]!

  const desk = await start(here.path)
  const file = await exported(desk)
  expect(parseBookText(file.text)).toEqual(original)
  expect((await desk.ask('data.import', file)).ok).toBe(true)
  const copy = () => parseLibraryText(read(here.path, 'library.json')).activeID!
  // Until library.json names another active planner, copy() still gives the old id, and the next
  // line would compare the original with itself.
  await expect.poll(copy, patience).not.toBe(id)
  expect(stored(here.path, copy())).toEqual(original)
  // The copy is active after the import, but what follows reads the file of `id`, so that planner
  // has to be open again.
  await desk.ask('book.activate', { id })

  const laptop = await start(there.path)
  await makeFirstPlanner(laptop.page)
  await desk.ask('sync.create', { deviceName: '책상' })
  await pair(desk, laptop, 'code')
  await laptop.ask('sync.join.accept', { drop: [] })
  const onLaptop = () => stored(there.path, id)
  await expect.poll(onLaptop, patience).toEqual(original)

  // The full day goes back to the empty one before it, and the window follows it past its inserted pages.
  const { page } = desk
  const shown = () => page.locator('[data-page] [data-daily-day]').getAttribute('data-daily-day')
  await page.click('[data-page] [data-page-date]')
  await page.waitForSelector('.pt-row:focus')
  for (const key of ['1', 'ArrowLeft', 'Enter', 'Enter']) await page.keyboard.press(key)
  const before = addDaysToKey(today, -1)
  await expect.poll(shown, patience).toBe(before)
  // The comment of the full day identifies it under its new key.
  await expect.poll(() => onLaptop().days[before]?.comment, patience).toBe(original.days[today]!.comment)
  // The moved planner has no prepared counterpart, so the two folders are compared with each
  // other.
  await expect.poll(() => [onLaptop(), stored(here.path, id)], patience).toSatisfy(([a, b]) => sameJson(a, b))
  expect(JSON.stringify(onLaptop().ext)).not.toContain(`"d:${today}"`)

  await page.keyboard.press('Control+z')
  await expect.poll(() => stored(here.path, id), patience).toEqual(original)
  await expect.poll(onLaptop, patience).toEqual(original)

  // Both have ended before the desk's folder is opened again, so the last export comes from what
  // was stored on disk.
  await Promise.all([laptop.program.end(), desk.program.end()])
  expect(parseBookText((await exported(await start(here.path))).text)).toEqual(original)
})

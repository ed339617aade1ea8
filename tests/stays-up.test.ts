// Nothing that a page, a file or a mistake in the host does ends the program or keeps it from saving.
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { expect, onTestFinished, test } from 'vitest'
import type { HostPort } from '../src/bridge/port.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import { newDataFolder, startProgram, takePlanner } from './program.ts'

declare const quillmoorHost: HostPort

const id = '0B0E7C1A-0000-4000-8000-000000000001'

/**
 * Each frame is well-formed JSON with a wrong shape: a number for a name, an id nested 20,000
 * deep, an object that only has a length, null for a value, and a way that does not exist.
 */
const frames = [
  '{"way":"call","name":7}',
  `{"way":"call","name":"storage.listBooks","id":${'['.repeat(20_000)}${']'.repeat(20_000)}}`,
  '{"way":"send","name":"desk.menu","value":{"length":3}}',
  '{"way":"send","name":"draw.answer","value":null}',
  '{"way":"shout","name":"bus.post"}',
]

test('after bad frames, an uncaught error and a lost rejection the window still saves', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const mistakes = join(folder.path, 'mistakes.mjs')
  // The host loads this module at its start through NODE_OPTIONS. It looks every 20 ms for a file
  // called "now" beside it and makes both mistakes once that exists. With unref the timer does not
  // keep the host running.
  writeFileSync(
    mistakes,
    `import { existsSync } from 'node:fs'
    const timer = setInterval(() => {
      if (!existsSync(new URL('now', import.meta.url))) return
      clearInterval(timer)
      Promise.reject(new Error('a lost rejection'))
      throw new Error('an uncaught error')
    }, 20).unref()`,
  )
  const program = await startProgram(folder.path, { NODE_OPTIONS: `--import=${pathToFileURL(mistakes)}` })
  const window = await program.window('main')
  await window.waitForSelector('[data-page-kind]')
  await window.evaluate((frames) => {
    // The page cannot reach its socket, but it sees it when something is sent.
    const { send } = WebSocket.prototype
    // The first send puts the real method back before it sends anything, so the loop does not call
    // itself. The bad frames go first and the page's own message last, so an answer to the call
    // shows that the host survived them.
    WebSocket.prototype.send = function (own) {
      WebSocket.prototype.send = send
      for (const frame of [...frames, own]) this.send(frame)
    }
    return quillmoorHost.call('storage.listBooks', [])
  }, frames)
  writeFileSync(join(folder.path, 'now'), '')
  // The thrown error is reported first, as a rejection counts as unhandled only after the timer's
  // callback is over.
  await expect.poll(program.output).toMatch(/an uncaught error[^]*a lost rejection/)
  expect(program.output().match(/dropped a frame/g)).toHaveLength(frames.length)

  const planner = bookToText(emptyPlannerData())
  await window.evaluate((args) => quillmoorHost.call('storage.writeBook', args), [id, planner])
  expect(readFileSync(join(folder.path, 'books', `${id}.json`), 'utf8')).toBe(planner)
  expect(await program.end()).toBe(0)
})

test('a planner whose dates are no days opens, and they stay in the file', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const dates = [{ start: '0000-01-01', end: '9999-12-31T23:59:59Z' }, { end: '-000001-01-01T00:00:00Z' }]
  // The odd dates are spread last and replace the plain ones; the second planner keeps its start
  // in 2026. The ids end in 1 and 2, so the first is the active one.
  const books = dates.map((odd, at) => ({
    id: `${id.slice(0, -1)}${at + 1}`,
    name: `Odd ${at}`,
    start: '2026-01-01T00:00:00Z',
    cover: 0,
    ...odd,
  }))
  const library = join(folder.path, 'library.json')
  writeFileSync(library, JSON.stringify({ books, activeID: id, sampleSeeded: true }))
  const program = await startProgram(folder.path)
  const window = await program.window('main')
  await window.locator('[data-page] [data-free-row="0"]').waitFor()
  await takePlanner(window, 1)
  // The file is read anew at each call, so the poll sees the change of the active planner.
  const stored = () => JSON.parse(readFileSync(library, 'utf8'))
  await expect.poll(() => stored().activeID).toBe(books[1]!.id)
  await window.locator('[data-page] [data-free-row="0"]').waitFor()
  expect(await program.end()).toBe(0)
  // Only the first two planners and the fields given above are compared, so the program may add
  // others, but the dates must stand as written.
  expect(stored().books.slice(0, 2)).toMatchObject(books)
})

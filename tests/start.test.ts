/*
 * Starts the built program as a process of its own and checks how it begins, saves, shares a
 * folder with a second start, restarts and ends. Most tests go through the same steps: start on a
 * data folder, wait for a window, act inside its page, then read the files, the output and the
 * exit status. Several of them use one folder in turn, so each must end its program before the
 * next one starts, or that start would find the folder taken.
 */
import { spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import type { HostPort } from '../src/bridge/port.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import { newDataFolder, startProgram } from './program.ts'

const folder = newDataFolder()
afterAll(folder.remove)

declare const quillmoorHost: HostPort

test('what a window saves lies in the data folder and is there at the next start', async () => {
  // The id and the text are handed over as arguments below, because a function given to evaluate
  // runs in the page and cannot see the variables of the test.
  const id = '0B0E7C1A-0000-4000-8000-000000000001'
  // Long enough to be checked beside the host, which still has to end by itself.
  const planner = bookToText({ ...emptyPlannerData(), ext: { test: { note: { text: '글'.repeat(300_000) } } } })
  const first = await startProgram(folder.path)
  const window = await first.window('main')
  await window.evaluate(([id, text]) => quillmoorHost.call('storage.writeBook', [id, text]), [id, planner])
  await window.evaluate(() => localStorage.setItem('quillmoor:test', 'kept'))
  // The file is read only after the host has ended with status 0, so the check is about what
  // outlasts it.
  expect(await first.end()).toBe(0)
  expect(readFileSync(join(folder.path, 'books', `${id}.json`), 'utf8')).toBe(planner)

  const second = await startProgram(folder.path)
  const again = await second.window('main')
  expect(await again.evaluate((id) => quillmoorHost.call('storage.readBook', [id]), id)).toEqual({
    status: 'ok',
    text: planner,
  })
  // The port differs at each start, the address of the windows does not.
  expect(await again.evaluate(() => localStorage.getItem('quillmoor:test'))).toBe('kept')
  expect(await second.end()).toBe(0)
  expect(existsSync(join(folder.path, 'session', 'browser'))).toBe(true)
  expect([first.output(), second.output()]).toEqual(['', ''])
})

// The long path adds two names of 60 letters to the folder's own. That is over 120 characters,
// more than a Unix socket's address can hold.
for (const [kind, place] of [
  ['folder', folder.path],
  ['folder with a path that is too long for a socket', join(folder.path, 'a'.repeat(60), 'b'.repeat(60))],
] as const)
  test(`a second start on the same ${kind} leaves everything to the first`, async () => {
    const first = await startProgram(place)
    await first.window('main')
    // The call waits until the second process has ended, so its status and both outputs are
    // complete when they are compared.
    const second = spawnSync(process.execPath, ['dist/host/host.mjs'], {
      env: { ...process.env, QUILLMOOR_DATA_DIR: place, QUILLMOOR_HEADLESS: '1' },
      encoding: 'utf8',
    })
    expect([second.status, second.stdout, second.stderr]).toEqual([
      0,
      'Quillmoor is open already. Its window comes to the front.\n',
      '',
    ])
    expect(await first.end()).toBe(0)
    // Where no other user could be first, and nothing is left of it.
    expect(existsSync(join(place, 'session', 'host.sock'))).toBe(false)
  })

test('a page can neither leave nor open a window', async () => {
  const program = await startProgram(folder.path)
  const window = await program.window('main')
  const address = window.url()
  // Without a touch before, the browser lets a page go unasked.
  await window.mouse.click(10, 10)
  // With void the page returns nothing, so evaluate does not try to hand back what open gives.
  await window.evaluate(() => void globalThis.open('https://elsewhere.example/secret'))
  await window.evaluate(() => void (location.href = 'https://other.example/secret'))
  // The output names the host of the refused address and has … in place of its path.
  await expect.poll(() => program.output()).toMatch(/refused https:\/\/other.example\/…/)
  expect(program.output()).toMatch(/refused https:\/\/elsewhere.example\/…/)
  // After a reload the page must still stand at its first address, as the only one in its context.
  await window.keyboard.press('F5')
  await window.waitForLoadState()
  expect([window.url(), window.context().pages().length]).toEqual([address, 1])
  expect(await program.end()).toBe(0)
})

test('a host that asks to start anew comes back, and ends with the script that started it', async () => {
  const own = newDataFolder()
  onTestFinished(own.remove)
  const env = { QUILLMOOR_START_MARKS: '1' }
  const program = await startProgram(own.path, env, { launched: true })
  const window = await program.window('main')
  await window.waitForSelector('[data-page-kind]')
  await window.evaluate(() => quillmoorHost.send('shell.openSettings', []))
  const settings = await program.window('settings')
  // The host goes away during this call, so its answer may never come: void keeps evaluate from
  // waiting for it, and catch swallows the failure.
  await settings.evaluate(() => void quillmoorHost.call('language.restart', []).catch(() => {}))
  // The same mark has to appear twice, once for each host, before the page of the second stands.
  // [^]* also matches across line breaks.
  await expect.poll(program.output).toMatch(/the host runs[^]*the host runs[^]*the page stands/)
  process.kill(program.pid, 'SIGTERM')
  expect(await program.ended).toBe(0)
})

test.each(['heard', 'no longer heard'])(
  'taking pictures ends when it is told to, while its output is %s',
  async (how) => {
    const own = newDataFolder()
    onTestFinished(own.remove)
    const pictures = () => readdirSync(own.path).filter((name) => name.endsWith('.png')).length
    const program = await startProgram(own.path, {}, { args: ['--snap', own.path] })
    await expect.poll(program.output).toContain('.png')
    if (how !== 'heard') {
      program.closeOutput()
      const taken = pictures()
      // Two more pictures have to come after the output is closed: with 1 taken, the poll waits
      // for 3. A single one could have been under way already.
      await expect.poll(pictures).toBeGreaterThan(taken + 1)
    }
    process.kill(program.pid, 'SIGTERM')
    // Status 1 and the absent last message show that the run was cut short and had not simply
    // finished.
    expect(await program.ended).toBe(1)
    expect(program.output()).not.toContain('[snap] done')
  },
)

test('a start that asks for the tour begins with it', async () => {
  const program = await startProgram(folder.path, {}, { args: ['--tour'] })
  await (await program.window('main')).waitForSelector('.tour-layer')
  expect(await program.end()).toBe(0)
})

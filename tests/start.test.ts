import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import type { HostPort } from '../src/bridge/port.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import { newDataFolder, startProgram } from './program.ts'

const folder = newDataFolder()
afterAll(folder.remove)

declare const quillmoorHost: HostPort

test('what a window saves lies in the data folder and is there at the next start', async () => {
  const id = '0B0E7C1A-0000-4000-8000-000000000001'
  const planner = bookToText(emptyPlannerData())
  const first = await startProgram(folder.path)
  const window = await first.window('main')
  await window.evaluate(([id, text]) => quillmoorHost.call('storage.writeBook', [id, text]), [id, planner])
  await window.evaluate(() => localStorage.setItem('quillmoor:test', 'kept'))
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

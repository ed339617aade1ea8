// A person starts the program for the first time, writes, leaves, and finds the words again.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { newDataFolder, startProgram } from './program.ts'

const folder = newDataFolder()
afterAll(folder.remove)

test('what is written on the first day stands there at the next start', async () => {
  const first = await startProgram(folder.path)
  const page = await first.window('main')
  await page.locator('[data-share-comment] > div').click()
  await page.keyboard.type('천천히, 꾸준히')
  // Closing must not lose what the pause before saving still holds back.
  expect(await first.end()).toBe(0)
  const planners = readdirSync(join(folder.path, 'books')).map((name) =>
    readFileSync(join(folder.path, 'books', name), 'utf8'),
  )
  expect(planners).toEqual([expect.stringContaining('천천히, 꾸준히')])

  const second = await startProgram(folder.path)
  const again = await second.window('main')
  await again.getByText('천천히, 꾸준히').waitFor()
  expect(await second.end()).toBe(0)
})

// A person starts the program for the first time, writes, leaves, and finds the words again.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { chromium, type Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { findBrowser } from '../scripts/browser.mjs'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

async function write(page: Page): Promise<void> {
  await makeFirstPlanner(page)
  await page.locator('[data-free-row="0"]').click()
  await page.keyboard.type('장보기\n우유')
  await page.locator('[data-share-comment] > div').click()
  await page.keyboard.type('천천히, 꾸준히')
}

async function findAgain(page: Page): Promise<void> {
  // Pages are also pictured for their next turn: only the open one counts.
  const open = page.locator('[data-page]')
  for (const words of ['장보기', '우유', '천천히, 꾸준히']) await open.getByText(words, { exact: true }).waitFor()
}

test('what is written on the first day stands there at the next start', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const first = await startProgram(folder.path)
  await write(await first.window('main'))
  // Closing must not lose what the pause before saving still holds back.
  expect(await first.end()).toBe(0)
  const books = join(folder.path, 'books')
  const planners = readdirSync(books).map((name) => readFileSync(join(books, name), 'utf8'))
  expect(planners.filter((text) => text.includes('우유') && text.includes('천천히, 꾸준히'))).toHaveLength(1)

  const second = await startProgram(folder.path)
  await findAgain(await second.window('main'))
  expect(await second.end()).toBe(0)
})

test('the first Korean letter on paper fetches the rare syllables of the handwriting alone, and only once', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const program = await startProgram(folder.path)
  const page = await program.window('main')
  await makeFirstPlanner(page)
  await page.locator('[data-free-row="0"]').click()
  const fetched = await page.evaluateHandle(() => {
    const families: string[] = []
    document.fonts.addEventListener('loadingdone', ({ fontfaces }) =>
      families.push(...fontfaces.map(({ family }) => family.replaceAll('"', ''))),
    )
    return families
  })
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['하', '루']) {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
    await expect.poll(() => fetched.jsonValue()).toEqual(['Poor Story Rare'])
    await keyboard.send('Input.insertText', { text })
  }
  await expect.poll(() => page.locator('textarea:focus').inputValue()).toBe('하루')
  expect(await fetched.jsonValue()).toEqual(['Poor Story Rare'])
  // While they are fetched, the words around them stay in sight.
  const waits = () => [...document.fonts].flatMap(({ family, display }) => (/ Rare/.test(family) ? [display] : []))
  expect(await page.evaluate(waits)).toEqual(['swap', 'swap'])
  expect(await program.end()).toBe(0)
})

test('without a display any browser shows the planner and keeps it itself', async () => {
  const folder = newDataFolder()
  const program = await startProgram(folder.path, {
    DISPLAY: '',
    WAYLAND_DISPLAY: '',
    QUILLMOOR_HEADLESS: '',
    QUILLMOOR_PORT: '0',
    QUILLMOOR_LANG: 'ko',
  })
  const browser = await chromium.launch({ executablePath: findBrowser() ?? undefined })
  onTestFinished(async () => {
    await browser.close()
    await folder.remove()
  })
  const address = () => /http:\S+/.exec(program.output())?.[0]
  await expect.poll(address).toBeDefined()
  const visitor = await browser.newContext({ locale: 'en-US' })
  const page = await visitor.newPage()
  await page.goto(address()!)
  await page.waitForLoadState('networkidle')
  expect(await page.getAttribute('html', 'lang')).toBe('ko')
  // A second tab would overwrite the first one's pages, whatever its address names.
  const tab = await visitor.newPage()
  for (const query of ['/?view=other', '/']) {
    await tab.addInitScript(() => localStorage.setItem('quillmoor:tutorialFlags', '{"tourDone":true}'))
    await tab.goto(new URL(query, address()).href)
    await tab.getByRole('alert').waitFor()
  }
  // Where the address names no language, the browser's own chooses.
  expect(await tab.getAttribute('html', 'lang')).toBe('en')
  await write(page)
  await page.close({ runBeforeUnload: true })
  await expect.poll(() => page.isClosed()).toBe(true)

  // On a busy machine the browser counts a closed page as open for a moment more.
  const refused = async () => {
    await tab.reload()
    await tab.waitForSelector('[data-page], [role="alert"]')
    return tab.getByRole('alert').count()
  }
  await expect.poll(refused).toBe(0)
  await findAgain(tab)
  expect(readdirSync(folder.path).filter((name) => name !== 'app-settings.json')).toEqual([])
  expect(await program.end()).toBe(0)
})
